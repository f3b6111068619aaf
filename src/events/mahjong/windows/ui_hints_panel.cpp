/*
 * Ties a help button to the level being played. Attach subscribes to the level's updates, which
 * refresh the lock picture, and a press spends one hint or reports through OnNotEnoughHints that
 * there is none. Detach drops both the subscription and the level, after which presses do nothing.
 */
#include "events/mahjong/windows/ui_hints_panel.h"

#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field_buy_hints.h"
#include "progression/inventory/inventory.h"
#include "records/shop/shop.h"
#include "shop/stock_counter.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

UIHintsPanel::UIHintsPanel(Place root, IInventory& inventory, const ConfShopMahjongHint& shop)
    : attention(root["help_btn"]), help_btn(root["help_btn"]), inventory(inventory), shop(shop) {
  // A shop without a currency has no hints to count, so the button is hidden.
  help_btn.Show(shop.currency != 0);
  help_btn.OnPress([this] { OnHelpClick(); });
  auto& counter = UIExtensions::MakeStockCounter(help_btn["help_counter/txt"], shop.currency);
  counter.string_format = "0";
  flight_target = &RewardsFlightTargetStockCounter::Setup(help_btn["image/icon"], counter);
}

void UIHintsPanel::Attach(std::shared_ptr<IHintable> level) {
  hintable = std::move(level);
  on_update = hintable->OnUpdate.Subscribe([this] { UpdateHelpButton(); });
  UpdateHelpButton();
}

void UIHintsPanel::Detach() {
  on_update.Leave();
  hintable.reset();
}

void UIHintsPanel::UpdateHelpButton() {
  // An offer counts as well: with 0 hints but a pack on sale the player isn't locked out, because
  // a press can lead to the purchase.
  const bool can_have_one = inventory.Has(shop.currency, 1) || UIGvntMahjongFieldBuyHints::FindOffer(shop);
  help_btn["image/locked"].Show(!hintable->CanActivateHint() || !can_have_one);
}

void UIHintsPanel::OnHelpClick() {
  if (!hintable || !hintable->CanActivateHint()) return;
  if (!inventory.Has(shop.currency, 1)) return OnNotEnoughHints();
  Sound::PlayOnceAt("sound/ui/mahjong/mahjong_tip_sfx");
  BeforeUseHint();
  hintable->ActivateNewHint();
  inventory.Spend(shop.currency, 1);
  AfterUseHint();
  UpdateHelpButton();
}

}  // namespace game
