/*
 * Opens the greeting with its rush, reward and close callback filled in by init, and hands that
 * same callback on to the race table when OpenTable is called.
 */
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_start_event.h"

#include "competitions/rainbow_rush/rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "ui/ui.h"

namespace game {

void UIRainbowRushStartEvent::Open(RainbowRush& rush, SettledItems welcome_reward, ShowOptions options) {
  // The rush is captured by reference and must outlive the opening; the reward and the callback
  // are held by value.
  const auto init = [&rush, welcome_reward, on_close = std::move(options.on_close)](UIRainbowRushStartEvent& window) {
    window.rush = &rush;
    window.welcome_reward = welcome_reward;
    window.on_close = on_close;
  };
  UI::OpenAsync<UIRainbowRushStartEvent>({.init = init, .wait_other_ui = options.wait_other_ui}).Forget();
}

void UIRainbowRushStartEvent::OpenTable(bool wait_other_ui) {
  UIRainbowRush::Open(*rush, {.on_close = on_close, .wait_other_ui = wait_other_ui});
}

}  // namespace game
