/*
 * Counts won matches as progress and holds it against the event's milestones. A victory adds one,
 * up to the last milestone; a loss drops back to the last milestone passed; a change either way is
 * told to the UI with the old and the new value. The milestone lookups walk the configured list,
 * which must be sorted by rising progress and must not be empty.
 */
#include "minievents/gameplay/mesa_gameplay_m3_win_streak.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/analytics/progress_events.h"

namespace game {

MesaGameplayM3WinStreak::MesaGameplayM3WinStreak(MesaBase& mesa, const ConfMesaGameplayM3WinStreak& conf)
    : MesaGameplayM3(mesa) {
  related_sequences = FindSequences(conf.level_sequences);
}

std::uint32_t MesaGameplayM3WinStreak::LevelSequenceIdAt(std::int32_t i) const {
  return related_sequences.at(std::size_t(i))->id;
}

bool MesaGameplayM3WinStreak::IsLevelSequenceRelevant(std::uint32_t sequence_id) const {
  return std::ranges::find(related_sequences, sequence_id, &LevelSequence::id) != related_sequences.end();
}

std::int32_t MesaGameplayM3WinStreak::GetPrevMilestoneProgress(std::int32_t progress) const {
  std::int32_t last = 0;
  for (const ConfMesaMilestoneReward& milestone : mesa.conf.milestones) {
    if (milestone.progress > progress) break;
    last = milestone.progress;
  }
  return last;
}

std::int32_t MesaGameplayM3WinStreak::GetNextMilestoneIndex(std::int32_t progress) const {
  const auto& milestones = mesa.conf.milestones;
  const auto next = std::ranges::find_if(milestones, [&](const auto& one) { return one.progress > progress; });
  return next == milestones.end() ? 0 : std::int32_t(next - milestones.begin());
}

// With milestones at 3, 6 and 10, a progress of 4 finds index 1 and returns 6. At 10 the index
// falls back to 0, whose 3 is not above 10, so the result is 0.
std::int32_t MesaGameplayM3WinStreak::GetNextMilestoneProgress(std::int32_t progress) const {
  const std::int32_t next = mesa.conf.milestones[std::size_t(GetNextMilestoneIndex(progress))].progress;
  return next > progress ? next : 0;
}

void MesaGameplayM3WinStreak::Reset() {
  current_progress = 0;
  GameAnalytics::Event(GameAnalytics::MakeEventMesa<EventMesaReset>(mesa));
}

void MesaGameplayM3WinStreak::OnSessionStart(const M3GameSession&) {
  mesa.funnel.Track(EnumMesaFunnelEvent::StageReached, current_progress + 1);
}

void MesaGameplayM3WinStreak::TrackVictory() {
  if (current_progress >= GetProgressMax()) return;
  // Progress rises first, so the events and ReachMilestones get the new value.
  ++current_progress;
  mesa.funnel.Track(EnumMesaFunnelEvent::StageComplete, current_progress);
  mesa.hub.ui_events.Add<MesaUIEventProgressChanged>(mesa, current_progress - 1, current_progress);
  mesa.ReachMilestones(current_progress);
}

void MesaGameplayM3WinStreak::TrackLoss() {
  // The argument is worked out before the exchange, so it still reads the old progress. With a
  // milestone at 3, a progress of 5 falls to 3, while 3 stays and sends no event.
  const std::int32_t was = std::exchange(current_progress, GetPrevMilestoneProgress());
  if (was != current_progress) mesa.hub.ui_events.Add<MesaUIEventProgressChanged>(mesa, was, current_progress);
}

}  // namespace game
