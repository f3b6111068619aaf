#include "match3/mode/promised_booster.h"

#include <memory>
#include <utility>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/panels/ui_booster_presentation.h"
#include "progression/inventory/inventory.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

Task<void> PresentAtHome(PromisedBooster promised) {
  while (!UIHudElements::HomeIsOpen()) co_await NextFrame{};
  const UI::UIWindowInitializer<UIBoosterPresentation> init = [promised](UIBoosterPresentation& window) {
    window.Init(*promised.booster, promised.amount, true);
  };
  UI::OpenAsync<UIBoosterPresentation>({.pre_init = init}).Forget();
}

// Belongs to its listener of the mode's events, and goes with it.
struct OpenPromise {
  void OnEvent(GameModeM3& mode, const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionStart && std::exchange(started, true)) listening.Leave();
    if (event.e != GameModeM3::Event::SessionEnd) return;
    listening.Leave();
    if (event.arg == GameModeM3::ARG_SESSION_WON || !promised.only_after_win) Grant(mode);
  }

  void Grant(GameModeM3& mode) const {
    GameAnalytics::EventBegin(GameAnalytics::MakeEventBooster<EventGrantTutorialBooster>(promised.booster->id));
    G::self->player_inventory->Add(promised.booster->id, promised.amount);
    GameAnalytics::EventCommit();
    if (!promised.quiet) mode.StartRoutine(PresentAtHome(promised));
  }

  PromisedBooster promised;
  bool started = false;
  Subscription listening;
};

}  // namespace

void PromiseBooster(GameModeM3& mode, PromisedBooster promised) {
  const auto promise = std::make_shared<OpenPromise>();
  promise->promised = promised;
  promise->listening = mode.events.OnEvent.Subscribe(
      [&mode, promise](const GameModeM3::EventData& event) { promise->OnEvent(mode, event); });

  auto* start_window = UI::Find<UIM3LevelDescription>(UI::Any);
  if (!start_window) return;
  start_window->DelegateOnClose.push_back([start_window, promise] {
    if (!start_window->level_started()) promise->listening.Leave();
  });
}

}  // namespace game
