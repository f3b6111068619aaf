/*
 * Opens the offer window and leads its one green button to either use or purchase. Show passes the
 * booster and the callbacks through init, and Start, which needs them, builds the panel. Each way
 * out closes the window, and the callbacks come into play only if the player takes the offer.
 */
#include "match3/mode/start/ui_booster_offer.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/panels/ui_buying_boosters.h"
#include "progression/inventory/inventory.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIBoosterOffer::Show(const M3Booster& booster, M3Boosters& boosters, UseBooster OnUseBooster,
                          BuyBooster OnBuyBooster) {
  // Opening ends after Show has returned, so the lambda copies the booster and the callbacks; the
  // level's boosters are only watched through a Ref, which turns null when they go.
  UI::OpenAsync<UIBoosterOffer>({.init = [=, boosters = Ref(&boosters)](UIBoosterOffer& window) {
    window.OnUseBooster = OnUseBooster;
    window.OnBuyBooster = OnBuyBooster;
    window.booster = booster;
    window.boosters = boosters;
  }}).Forget();
}

void UIBoosterOffer::Start() {
  if (!boosters) return CloseSelf();  // the start window went while it was opening
  const Place panel = Part("pivot_anchor/pivot_anim");
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["title/text"].Write(L::T("Используйте радугу!"));
  panel["text"].Write(L::T("Радуга появится в начале уровня на поле и поможет вам победить!"));
  const Place button = panel["green_btn_anchor/green_btn"];
  button["image/text"].Write(L::T("Использовать"));
  // Asked once: the button keeps this answer for as long as the window is open.
  const bool has_booster = G::self->player_inventory->Has(EnumStock::M3_BOOSTER_RAINBOW, 1);
  button.OnPress([this, has_booster] { has_booster ? OnUse() : OnBuy(); });
  UIBuyingBoosters::ShowPicture(panel, booster);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent(UI_NAME, -1));
}

void UIBoosterOffer::OnUse() {
  GameAnalytics::Event(GameAnalytics::MakeButtonPressedEvent("booster_offer_use_instock", -1));
  if (OnUseBooster) OnUseBooster();
  CloseSelf();
}

void UIBoosterOffer::OnBuy() {
  GameAnalytics::Event(GameAnalytics::MakeButtonPressedEvent("booster_offer_use_notinstock", -1));
  // The level's boosters may have gone since Start; then the tap only closes the offer.
  if (boosters) UIBuyingBoosters::Open(booster, *boosters, OnBuyBooster);
  CloseSelf();
}

bool UIBoosterOffer::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
