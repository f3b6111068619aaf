/*
 * Fills the golden ticket's plate in the bank. Init moves the object under its parent, takes the
 * title from the special offer and the price from the pack, and wires the button to the buy
 * callback. SetupActionCard then sets the card's icon and animation by the state of the multiplier
 * offers.
 */
#include "shop/bank/ui_golden_ticket_plate.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "shop/offers.h"
#include "shop/offers/kinds/special_offer_golden_ticket.h"
#include "ui/ui_extensions.h"

namespace game {

void UIGoldenTicketPlate::Init(const SpecialOfferGoldenTicket& offer, const OfferPtr& pack, SceneObject& parent,
                               const Buy& buy) {
  Owner().SetName("bank_plate_gold_pass");
  Owner().SetParent(&parent, Keep::Local);
  RestoreLocalSettingsToDefault(Owner());
  Owner().SetActive(true);

  SceneObject& plate = GetChild(Owner(), "plate_anim/plate_01");
  UIExtensions::ChildText(plate, "text", offer.sale_conf().title());
  UIExtensions::ChildText(plate, "text_price", pack->local_price);
  UIExtensions::ChildText(plate, "btn/image/text", L::T("Получить"));
  // The handler copies the callback and the pack, since both arrive by reference and a press comes
  // later.
  UIExtensions::ChildButton(plate, "btn", [buy, pack] { buy(pack, false); });
  if (FindChild(plate, "action_card/icon")) SetupActionCard(GetChild(plate, "action_card"));
}

// SetupActionCard shows a card which says that the season's medals count double.
void UIGoldenTicketPlate::SetupActionCard(SceneObject& card) {
  const SpecialOffersManager& offers = *G::self->special_offers;
  const SpecialOffer* multiplier = offers.ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiply);
  // The announcing offer is a fallback, and it lights the card only if it is itself running.
  if (!multiplier) multiplier = offers.ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiplyAnnounce);
  const bool active = multiplier && multiplier->IsRunning();
  GetChild(card, "icon").SetActive(active);

  auto& animator = AsComponent<Animator>(card);
  const char* const motion = active ? "open" : "close";
  // No trigger is set when the animator is already in the motion or in its end state, so calling
  // Init again on an "opened" card does not replay "open".
  if (!animator.IsIn(motion) && !animator.IsIn(active ? "opened" : "closed")) animator.SetTrigger(motion);
}

}  // namespace game
