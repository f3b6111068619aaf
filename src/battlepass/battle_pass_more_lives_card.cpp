/*
 * Runs the card that advertises the golden ticket by its extra lives. Init puts the card where a
 * placeholder stands, fills in its texts and subscribes to purchases. The button only opens the
 * ticket's info; onBuy is called once a purchase of this season's ticket is reported. Update and
 * the handlers dereference battle_pass, so they may run only between Init and Destroy.
 */
#include "battlepass/battle_pass_more_lives_card.h"

#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/tickets/ticket_contents.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers.h"
#include "ui/place.h"

namespace game {

void UIBattlePassMoreLivesCard::Init(SceneObject& place_holder, BattlePass& its_battle_pass,
                                     std::function<void()> on_buy) {
  // Has to be set before FillPlate, which reads the season through it.
  battle_pass = &its_battle_pass;
  onBuy = std::move(on_buy);
  TakePlaceOf(place_holder);
  FillPlate(Place(Owner())["ribbon01/ribbon02_anchor/card_anim/plate_01"]);
  purchases = BillingGameCallbacks::OnPurchase.Subscribe(
      [this](const PurchaseRequest& request) { OnBillingPurchase(request); });
}

// The season may end while the player waits for a life.
void UIBattlePassMoreLivesCard::Update() {
  if (!BattlePassExtensions::SellsTicket(*battle_pass)) Owner().SetActive(false);
}

void UIBattlePassMoreLivesCard::TakePlaceOf(SceneObject& place_holder) {
  // The placeholder gives up the name first, so that the two do not carry it at the same time.
  place_holder.SetName(BATTLE_PASS_CARD_TEMP_NAME);
  Owner().SetName(BATTLE_PASS_CARD_NAME);
  Owner().SetParent(place_holder.Parent(), Keep::Local);
  // A local position is relative to the parent, so it is set after SetParent. The scale is not the
  // placeholder's but one.
  Placement().SetLocalPosition(place_holder.transform.LocalPosition());
  Placement().SetLocalScale(Vec3::One());
  Owner().SetActive(true);
}

void UIBattlePassMoreLivesCard::FillPlate(Place plate) {
  const auto [usual, with_ticket] = TicketContents::GetLives(*battle_pass->GetProto());
  plate["text_title"].Write(BattlePassExtensions::FindTicket(*battle_pass->GetProto())->name());
  plate["text_description_top"].Write(L::T("Больше жизней до конца сезона!"));
  plate["text_description_bottom"].Write(L::T("Доступ к особым наградам"));
  plate["icon_heart_01/icon_heart/text"].Write(Format("{0:N0}", {usual}));
  plate["icon_heart_02/icon_heart/text"].Write(Format("{0:N0}", {with_ticket}));
  plate["green_btn/image/text"].Write(L::T("Подробнее"));
  plate["green_btn"].OnQuietPress([this] { ShowGoldenTicket(); });
  // Find lets a plate do without this element. Its visibility is settled once, when Init fills the
  // plate.
  if (const Place action_card = plate.Find("action_card"))
    action_card.Show(G::self->special_offers->OfferByGroupCheckState(EnumSpecialOfferGroup::BattlePassXMultiplyAnnounce,
                                                                     EnumSpecialOfferState::Running));
}

void UIBattlePassMoreLivesCard::ShowGoldenTicket() {
  ReportBattlePassAction(*battle_pass, "open_vip_ticket_from_more_lives");
  battle_pass->OpenGoldenTicketInfoUI({.wait_other_ui = false});
}

void UIBattlePassMoreLivesCard::OnBillingPurchase(const PurchaseRequest& request) {
  if (BattlePassExtensions::HasBoughtTicket(*battle_pass, request)) onBuy();
}

void UIBattlePassMoreLivesCard::Destroy() {
  battle_pass = nullptr;
  onBuy = nullptr;
  // The handler holds a bare this, so the subscription must end before the card does.
  purchases.Leave();
}

}  // namespace game
