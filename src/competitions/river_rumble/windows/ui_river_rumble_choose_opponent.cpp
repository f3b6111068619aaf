/*
 * Shows the opponents gathering after a contest was joined. Show passes the contest and the others
 * to the window before Start runs; Start adds the player, writes the texts and sets the avatars.
 * The counter stands at 1 until the opening animation sends its event, and then climbs to the full
 * number. The window keeps only a pointer to the contest, which has to live as long as the window.
 */
#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"

#include <algorithm>
#include <cmath>

#include "common/l.h"
#include "competitions/river_rumble/river_rumble.h"
#include "competitions/river_rumble/river_rumble_helper.h"
#include "competitions/river_rumble/windows/ui_river_rumble_player.h"
#include "core/text/format.h"
#include "engine/base/curve.h"
#include "engine/scene/scene.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/ui.h"

namespace game {

void UIRiverRumbleChooseOpponent::Show(RiverRumble& rumble, std::vector<RiverRumbleParticipant> players,
                                       ShowOptions options) {
  const ProtoRiverRumble* const proto = rumble.FindProto();
  // Without its prototype there is no prefab to open, and options.on_close is not called either.
  if (!proto) return;
  const auto init = [&rumble, players = std::move(players)](UIRiverRumbleChooseOpponent& window) {
    window.rr = &rumble;
    window.players = players;
  };
  UI::OpenAsync<UIRiverRumbleChooseOpponent>(
      proto->choose_opponent_ui,
      {.init = init, .and_then = std::move(options.on_close), .wait_other_ui = options.wait_other_ui})
      .Forget();
}

void UIRiverRumbleChooseOpponent::Start() {
  // Leaves before anything reads the first step, which doesn't exist here.
  if (rr->steps.empty()) return CloseSelf();
  rr->SeenChoosePlayers();
  // The step counts only the others: 9 opponents make a target of 10.
  target_players = rr->steps.front().count_players + 1;
  // The player has to be first, as SetAvatars gives the first participant to the front view. This
  // also keeps the list from being empty there.
  players.insert(players.begin(), UIRiverRumbleHelper::MakeOwnParticipant());

  const ProtoRiverRumble& proto = *rr->FindProto();
  const std::string panel = UIRiverRumbleHelper::PANEL;
  Part(panel + "title/text").Write(proto.name());
  Part(panel + "reward_widget/amount").Write(Format("{0:N0}", {proto.reward_gold_amount}));
  Part(panel + "reward_widget/text").Write(proto.ui_choose_opponent_reward_description());
  Part(panel + "description").Write(proto.ui_choose_opponent_choose_description());
  Part(panel + "green_btn/image/text").Write(L::T("Нажмите для продолжения /note on a button"));
  Part(panel + "green_btn").OnPress([this] { CloseSelf(); });
  SetChooseOpponentAmount(1);
  SetAvatars();
  animation_events =
      AddComponentOnce<AnimationEventListner>(Owner()).on_event.Subscribe([this](const std::string& event) {
        if (event == "start_group_opening") PlayAvatars();
        if (event == "show_gold") UIRiverRumbleHelper::PlaySoundAppearGoldPile();
      });
}

// The number is capped at the target, which CountPlayers relies on when it ends one above it.
void UIRiverRumbleChooseOpponent::SetChooseOpponentAmount(std::uint32_t amount) {
  Part(std::string(UIRiverRumbleHelper::PANEL) + "players/counter")
      .Write(Format("{0}/{1}", {std::min(amount, target_players), target_players}));
}

// The player in front, who is drawn last.
void UIRiverRumbleChooseOpponent::SetAvatars() {
  auto views = GetComponentsRecursive<UIRiverRumblePlayer>(Part(std::string(UIRiverRumbleHelper::PANEL) + "players"));
  std::ranges::reverse(views);
  // Views beyond the number of participants repeat the last one: with three participants, a fourth
  // view shows the third again.
  for (std::size_t i = 0; i < views.size(); ++i) views[i]->Init(players[std::min(i, players.size() - 1)]);
}

void UIRiverRumbleChooseOpponent::PlayAvatars() {
  UIRiverRumbleHelper::PlaySoundAppearAvatars();
  if (auto* animator = Part(std::string(UIRiverRumbleHelper::PANEL) + "players")->Get<Animator>())
    animator->SetTrigger("open");
  StartRoutine(CountPlayers());
}

// The counter is fast at first, then ever slower.
Task<void> UIRiverRumbleChooseOpponent::CountPlayers() {
  // 0.08 of 4 seconds is 0.32, so most of the climb happens early and the rest of the time goes
  // into the last few.
  const float smooth_time = DAMP_MULT * ANIM_TIME;
  float missing = float(target_players), speed = 0;
  for (float left = ANIM_TIME; left > 0; co_await NextFrame{}) {
    const float delta = Scenes::Get().clock.delta;
    left -= delta;
    missing = SmoothDamp(missing, 0, speed, smooth_time, delta);
    // SmoothDamp only comes near zero, so the last frame takes the target itself. With a target of
    // 10 the count begins at 1, and the final 10 + 1 is cut to 10.
    const float shown = left > 0 ? float(target_players) - missing : float(target_players);
    SetChooseOpponentAmount(std::uint32_t(std::lrint(shown)) + 1);
  }
}

}  // namespace game
