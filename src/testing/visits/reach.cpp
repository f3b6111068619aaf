#include "testing/visits/reach.h"

#include "account/sign_in/ui_attention_restore.h"
#include "account/transfer/ui_account_transfer_guide.h"
#include "engine/base/random.h"
#include "engine/canvas/button.h"
#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "match3/view/ui_m3.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_long_loading_indicator.h"

namespace game {
namespace {

// IsInReach tells whether a tap on the control's middle reaches it, and not something above it.
bool IsInReach(const Selectable& control) {
  const Vec2 point = Harness::ScreenPoint(control.Owner()), size = Screen::Get().Size();
  if (point.x < 0 || point.y < 0 || point.x >= size.x || point.y >= size.y) return false;
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(point, hits);
  const SceneObject* taker = hits.empty() ? nullptr : hits.front().object.Get();
  while (taker && !taker->Get<PointerClickHandler>()) taker = taker->Parent();
  return taker == &control.Owner() && control.IsInteractable();
}

}  // namespace

std::vector<Selectable*> ControlsInReach() {
  std::vector<Selectable*> controls;
  Scenes::Get().Collect(controls);
  std::erase_if(controls, [](const Selectable* control) { return !IsInReach(*control); });
  return controls;
}

// A question may stand over the sign that the player has to wait.
bool IsWaitOver() {
  const bool is_asked =
      UI::Exists<UIAttentionRestore>() || UI::Exists<UIAttentionRestoreConfirmation>() || UI::Exists<UIMessage>();
  return UI::input_enabled() && !UI::in_animation() && (is_asked || !UI::Exists<UILongLoadingIndicator>());
}

// Scenes that a CutsceneStage plays and the guide to another installation lead nowhere, and who has chosen the servers'
// game waits until they give it.
bool IsTheEnd(const PlayedGame& game) {
  const bool waits_for_servers = game.game_mode() == GameMode::Restoring && UI::Exists<UIMessage>();
  return game.Find("projector") || UI::Exists<UIAccountTransferGuide>() || waits_for_servers;
}

void FindTheWayHome(PlayedGame& game) {
  constexpr int MOST_ANSWERS = 40;
  constexpr int PATIENCE = 15;  // seconds until the next answer
  Random random(0);
  for (int answers = 0; !IsTheEnd(game); ++answers) {
    if (UIM3::active && UIM3::active->game_phase && UI::input_enabled() && !UI::HaveOpenWindowOrDialog()) {
      UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
      game.Step(3);
    }
    const auto is_stuck = [until = RunningGame::now() + PATIENCE] { return RunningGame::now() >= until; };
    if (game.ComeHomeUnless(is_stuck)) return;
    game.Require(answers < MOST_ANSWERS, "There is no way home");
    const auto controls = ControlsInReach();
    if (controls.empty()) continue;
    const std::size_t any = std::size_t(random.Range(0, int(controls.size())));
    game.Tap(Harness::ScreenPoint(controls[any]->Owner()));
  }
}

}  // namespace game
