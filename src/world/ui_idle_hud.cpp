/*
 * Looks up the counters and the play button in its layout once, then refreshes the lives and the
 * button on each Update. Coins and stars have counters of their own, while the lives are written
 * here from the inventory and the regenerator. The flight targets tell rewards where to land, and
 * those for coins and stars need the counters that Start makes.
 */
#include "world/ui_idle_hud.h"

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/stock_regenerators.h"
#include "shop/stock_counter.h"
#include "ui/windows/window_class.h"
#include "world/game_mode_idle.h"

namespace game {

void UIIdleHud::Start() {
  money = &UIExtensions::SetupDefaultMoneyCounter(*this, GetChild("ui_safe_area/coins_counter/plate"));
  stars = &UIExtensions::MakeStockCounter(GetChild("ui_safe_area/star_counter/plate/text_counter"),
                                          std::uint32_t(EnumStock::M3_STAR));
  lives = &GetChild<Label>("ui_safe_area/life_counter/plate/text_counter");
  lives_time = &GetChild<Label>("ui_safe_area/life_counter/plate/text_timer");
  play_button = std::make_unique<BtnPlayNextLevel>(
      GetChild("ui_safe_area/play_btn_anchor/play_btn_anim"), *G::self->m3_levels,
      [](LevelSequence* sequence, BonusLevels* bonus) {
        GameModeIdle& idle = *G::self->idle_mode;
        if (bonus)
          idle.PlayM3Bonus(*bonus);
        else
          idle.PlayM3(*sequence);
      },
      true);
  // Fills the labels at once, so that the layout's placeholder texts do not show until the first
  // Update.
  ShowLives();
}

void UIIdleHud::Update() {
  play_button->UpdatePlayTestButton();
  ShowLives();
}

// The amount is written first and replaced by the infinity sign while lives are unlimited. The
// time then shows what is left of that; at the maximum it is a word, and in any other state the
// wait for the next life.
void UIIdleHud::ShowLives() {
  StockRegenerator& regenerator = *G::self->player_lives;
  lives->text = std::to_string(G::self->player_inventory->GetTotalAmount(EnumStock::M3_LIFE));
  switch (regenerator.GetState()) {
    case PeriodicRegenerator::State::Unlimited:
      lives->text = "∞";
      lives_time->text = fmt::FmtTimer(regenerator.SecondsLeftUnlimited());
      break;
    case PeriodicRegenerator::State::Maximum: lives_time->text = L::T("Максимум"); break;
    default: lives_time->text = fmt::FmtTimer(regenerator.SecondsUntilNextRegen());
  }
}

IRewardsFlightTarget* UIIdleHud::GetFlightTargetForCoins() {
  // The target is tied to the counter as well as to the icon.
  return &RewardsFlightTargetStockCounter::Setup(GetChild("ui_safe_area/coins_counter/plate/icon"), *money);
}
IRewardsFlightTarget* UIIdleHud::GetFlightTargetForStar() {
  return &RewardsFlightTargetStockCounter::Setup(GetChild("ui_safe_area/star_counter/plate/icon"), *stars);
}
IRewardsFlightTarget* UIIdleHud::GetFlightTargetForLives(std::uint32_t) {
  // No counter is attached here, since ShowLives reads the amount anew on each Update.
  return &AddComponentOnce<RewardsFlightTargetSimple>(GetChild("ui_safe_area/life_counter/plate/icon"));
}
// Boosters wait behind the play button.
IRewardsFlightTarget* UIIdleHud::GetFlightTargetForM3Boosters(std::uint32_t) {
  return &AddComponentOnce<RewardsFlightTargetSimple>(GetChild("ui_safe_area/play_btn_anchor/play_btn_anim"));
}

void RegisterWorld() {
  WindowClass::Register<UIIdleHud>();
}

}  // namespace game
