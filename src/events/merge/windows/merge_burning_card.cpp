/*
 * Shows the extra reward that burns away unless the next exchange comes in time, and grants it
 * when that exchange happens. BeforeExchange has to run while the progress still counts the
 * exchange as the next one: it gives the items and records them as postponed under that number.
 * After the claim, ShowPostponedReward looks for the same number and plays the reward window.
 * Update redraws the card from these records.
 */
#include "events/merge/windows/merge_burning_card.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "events/families/decor_shop_event.h"
#include "events/fields/ui_gvnt_field_base.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_burning_progress.h"
#include "events/windows/role_windows.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/live_event_events.h"
#include "records/events/merge_field.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/window_end.h"

namespace game {

MergeBurningCard::MergeBurningCard(UIWindowBase& window, Place panel, GvntBase& gvnt)
    : window(window), gvnt(gvnt), progress(gvnt.progress()), card(panel.Find("card")) {
  // burning_progress stays unset for other kinds of events and for a config with no burning
  // rewards. GetBurning and ShowPostponedReward test it before use.
  const auto* const conf = dynamic_cast<const ConfGvntMergeField*>(&gvnt.base_config);
  if (conf && conf->burning_rewards != 0) burning_progress = &gvnt.hub.burning_progress->GetProgress(gvnt);
  Update();
}

std::int32_t MergeBurningCard::NextExchange() const {
  return progress.rewards_claimed + 1;
}

// GetBurning counts the reward's time from the last exchange, or from when the player first saw it.
const ConfGvntBurningReward* MergeBurningCard::GetBurning() const {
  // Not a plain query: it starts the reward's clock if that is still at 0, even when called only
  // to draw the card.
  if (!burning_progress || progress.IsProgressCompleted()) return nullptr;
  if (progress.last_seen_start_stime == 0) progress.UpdateLastSeenStartTime();
  return burning_progress->HasBurningReward(NextExchange()) ? burning_progress->GetBurningReward(NextExchange())
                                                            : nullptr;
}

void MergeBurningCard::Update() {
  if (!card) return;
  const ConfGvntBurningReward* const burning = GetBurning();
  // A reward already granted for this exchange is waiting to be shown, so the card mustn't offer
  // it again.
  const bool is_shown = burning && !burning_progress->HasPostponedReward(NextExchange());
  card.Show(is_shown);
  if (!is_shown) return;
  UIExtensions::SelectBoxSprite(card["image/lockbox_reward"], std::clamp(burning->box, 0, 2));
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(card["image/text_timer"]);
  const std::uint32_t end = progress.last_seen_start_stime + burning->duration;
  // Past the end it gives 0 instead of going below: an end of 1000 read at 1030 leaves 0.
  timer.Init([end, now = gvnt.hub.GetTime] { return end > now() ? end - now() : 0; });
  const Place tooltip = window.Part("toolltip");
  // The card and the tooltip are captured by value, as this runs long after Update has returned.
  timer.on_time_run_out = [card = card, tooltip] {
    card.Hide();
    tooltip.Hide();
  };
  tooltips.Clear();
  tooltips.Add(*tooltip, *card, SeparateAvailableItems(burning->reward));
}

void MergeBurningCard::BeforeExchange() {
  const ConfGvntBurningReward* const burning = GetBurning();
  if (!burning) return;
  const SettledItems reward =
      GvntDecorShop::WithBoxesOpened(*gvnt.hub.configs, SeparateAvailableItems(burning->reward));
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntGetBurningReward>(gvnt));
  gvnt.hub.inventory->IInventory::Add(reward);
  GameAnalytics::EventCommit();
  // The items are already in the inventory; what is stored here is for the later window. Update
  // then hides the card, since this number now has a postponed reward.
  burning_progress->PostponeReward(NextExchange(), reward);
  Update();
}

// The claim has moved NextExchange on, so this asks about the reward that starts burning now, not
// the one just granted.
void MergeBurningCard::AfterExchange() {
  if (GetBurning()) GameAnalytics::Event(GameAnalytics::MakeEventGvnt<EventGvntActivatesBurningReward>(gvnt));
}

// Looks under rewards_claimed, not NextExchange: with 4 claimed, BeforeExchange stores under 5,
// and after the claim rewards_claimed is 5. Called before the claim, it would miss that entry.
Task<void> MergeBurningCard::ShowPostponedReward() {
  if (!burning_progress || !burning_progress->HasPostponedReward(progress.rewards_claimed)) co_return;
  const std::int32_t look = burning_progress->GetPostponedRewardIndex();
  burning_progress->ResetPostponedReward();
  const WindowEnd end;
  gvnt.ui_actions.BonusReward(look, burning_progress->GetPostponedReward(), end);
  co_await end.Comes();
  while (UI::Exists<UIFestiveMilestoneRewardBase>()) co_await NextFrame{};
}

}  // namespace game
