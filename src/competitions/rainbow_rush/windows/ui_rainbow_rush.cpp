/*
 * Connects the common race table to one RainbowRush: it answers the table's questions from the
 * rush, loads the rating, and takes the player out of a finished race. The rush has to be set
 * before Start runs, because Start already asks whether the race is over. Leaving is a coroutine
 * that can outlast the window, so it holds Refs and checks them after the wait.
 */
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"

#include <utility>

#include "account/profile/player_profile.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "records/competitions/tournaments.h"
#include "save/game_data.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_spinner.h"
#include "ui/place.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {

void UIRainbowRush::Open(RainbowRush& rush, ShowOptions options) {
  if (G::self->feature_list->IsEnable(EnumFeature::TMNT_WELCOME_ONLY_FOR_NEWBIE))
    G::self->limits->Inc({EnumLimit::reminder_session, rush.info.id}, G::time_stamp());
  const auto init = [&rush, on_close = std::move(options.on_close)](UIRainbowRush& window) {
    window.rush = &rush;
    if (on_close) window.AddCloseCb(on_close);
  };
  UI::OpenAsync<UIRainbowRush>({.init = init, .wait_other_ui = options.wait_other_ui}).Forget();
}

void UIRainbowRush::OpenFromIdleMode(RainbowRush& rush) {
  // The idle HUD is hidden first and comes back through the close callback, however the window is
  // closed.
  UIIdleHudBase::Hide();
  Open(rush, {.on_close = UIIdleHudBase::Show});
}

// State of the race

bool UIRainbowRush::IsCompleted() const {
  return rush->IsCompleted();
}
bool UIRainbowRush::HasWon() const {
  return rush->HasWon();
}
std::uint32_t UIRainbowRush::SecondsLeft() const {
  return rush->RainbowRushSecondsLeft();
}
SettledItems UIRainbowRush::GetFirstPlaceRewards() const {
  return rush->GetFirstPlaceRewards();
}

UIRainbowRaceTable::Row UIRainbowRush::GetOwnRow() const {
  const PlayerProfile& me = *G::self->player_profile;
  // The name stays empty because SetupRow writes a fixed word in the player's own row.
  return {.player_id = G::self->game_data->PLAYER_ID(),
          .score = rush->GetScore(),
          .avatar = me.avatar,
          .avatar_frame = me.avatar_frame};
}

void UIRainbowRush::Load() {
  // The answer may arrive after the window has closed, so both callbacks hold a Ref and then do
  // nothing.
  const auto on_loaded = [window = Ref(this)] {
    if (window) window->OnLoadedNewRating();
  };
  const auto on_error = [window = Ref(this)] {
    if (window) window->ShowErrorLoading();
  };
  rush->UpdateRating({.on_loaded = on_loaded, .on_error = on_error, .shows_spinner = true});
}

void UIRainbowRush::OnLoadedNewRating() {
  std::vector<Row> players;
  for (const RainbowRushRatingItem& item : rush->rating)
    players.push_back({item.name, item.player_id, item.score, item.avatar, item.avatar_frame});
  SetRating(players);
  // Remembers the place the player has now been shown, after the rows are drawn.
  rush->last_place = rush->my_place;
  // A tutorial value of 0 means that there is no lesson to run.
  if (const std::uint32_t lesson = rush->config().tutorial) G::self->tutorial->RunTutorial(lesson);
}

void UIRainbowRush::SetupRow(Place row, const Row& player, std::uint32_t place) {
  // The base draws the row first; the override only adds the conditional reward for that place, if
  // there is one.
  UIRainbowRaceTable::SetupRow(row, player, place);
  ConditionalRewardsUtils::TrySetupRewardToSlot(
      [row] { return row.Find("plate/advent_icon"); },
      [place] { return G::self->conditional_rewards->TryGetRainbowRushReward(place); }, EnumIconDisplayMode(1), nullptr,
      false);
}

// The end

void UIRainbowRush::Leave() {
  // Taking the flag lets one press send the request. A second press, or one before the rating has
  // loaded, merely closes the window.
  if (std::exchange(loaded, false))
    LeaveRace(this, rush).Forget();
  else
    CloseSelf();
}

// The prize is the player's with the servers' answer. The window closes only then: what it leads back to shows whether
// the race is over.
Task<void> UIRainbowRush::LeaveRace(Ref<UIRainbowRush> window, Ref<RainbowRush> rush) {
  // Both values are read before the wait, as the rush may be gone once the answer arrives.
  const bool is_winner = rush->HasWon();
  const SettledItems prize = rush->GetFirstPlaceRewards();  // which may depend on what the player has
  UISpinnerBase::Push();
  const bool has_left = co_await rush->hub.LeaveRace(*rush).ToItsEnd();
  UISpinnerBase::Pop();
  if (window) window->CloseSelf();
  // On failure the window is already closed; the player sees the network error and no prize is
  // announced.
  if (!has_left) {
    UIMaintenance::ShowNetworkError();
    co_return;
  }
  if (!is_winner || !rush) co_return;
  // Only the id is captured, because the callback runs later from the congratulation window and
  // must not depend on the rush.
  const auto show_more = [id = rush->info.id] {
    auto& rewards = *G::self->conditional_rewards;
    if (auto more = rewards.TryDequeueActivityAppliedReward(EnumActivityType::RainbowRush, id))
      UIConditionalReward::Open(*more, {});
  };
  UITmntRewardCongrats::Open(L::T("Место {0} в конкурсе \"{1}\"!", {1, L::T("Радужный раж")}), prize,
                             UITmntRewardCongrats::LockboxMode::GOLD, show_more)
      .Forget();
}

}  // namespace game
