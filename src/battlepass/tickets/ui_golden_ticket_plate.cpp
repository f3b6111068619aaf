/*
 * Sets up the ticket's plate in the bank, with title, price and a button that hands the pack to
 * the given callback. A layout may also have an action card, which opens or closes with the offer
 * that multiplies medals.
 */
#include "battlepass/tickets/ui_golden_ticket_plate.h"

#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "shop/offers.h"
#include "ui/place.h"

namespace game {

void UIGoldenTicketPlate::Init(const SpecialOfferGoldenTicket& offer, const OfferPtr& pack, SceneObject& parent,
                               const Buy& buy) {
  // The local settings are reset after the move to the new parent, so the plate sits there without
  // a leftover offset or scale.
  Owner().SetName("bank_plate_gold_pass");
  Owner().SetParent(&parent, Keep::Local);
  RestoreLocalSettingsToDefault(Owner());
  Owner().SetActive(true);

  const Place plate = Place(Owner())["plate_anim/plate_01"];
  plate["text"].Write(offer.sale_conf().title());
  plate["text_price"].Write(pack->local_price);
  plate["btn/image/text"].Write(L::T("Получить"));
  // Callback and pack are captured by value, because the press comes long after Init has returned.
  plate["btn"].OnQuietPress([buy, pack] { buy(pack, false); });
  if (plate.Find("action_card/icon")) SetupActionCard(plate["action_card"]);
}

// SetupActionCard shows a card which says that the season's medals count double.
void UIGoldenTicketPlate::SetupActionCard(Place card) {
  const SpecialOffersManager& offers = *G::self->special_offers;
  const SpecialOffer* multiplier = offers.ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiply);
  // The announcement is only asked when no multiplying offer is active. Either one opens the card
  // only while it is running.
  if (!multiplier) multiplier = offers.ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiplyAnnounce);
  const bool active = multiplier && multiplier->IsRunning();
  card["icon"].Show(active);

  auto& animator = card.As<Animator>();
  const char* const motion = active ? "open" : "close";
  // The trigger is left alone while the card is moving to its state or already there, so a
  // repeated Init does not replay the motion.
  if (!animator.IsIn(motion) && !animator.IsIn(active ? "opened" : "closed")) animator.SetTrigger(motion);
}

}  // namespace game
