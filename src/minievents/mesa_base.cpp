#include "minievents/mesa_base.h"

#include <algorithm>
#include <limits>

#include "analytics/game_analytics.h"
#include "minievents/gameplay/mesa_gameplay_m3_checkpoints.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/progress_events.h"
#include "records/net/mesa_info.h"
#include "save/record_or_empty.h"

namespace game {
namespace {

constexpr std::int32_t MAX_MILESTONES = 63;

// Seconds from the first stamp to the second; none if that lies before it.
std::uint32_t SecondsBetween(std::uint32_t from, std::uint32_t to) {
  return to > from ? to - from : 0;
}

}  // namespace

std::int32_t MesaMilestones::GetNextIndex() const {
  std::int32_t i = 0;
  while (i < MAX_MILESTONES && IsComplete(i)) ++i;
  return i;
}

void MesaMilestones::UpdateForProgress(std::int32_t p, const std::function<void(std::int32_t index)>& reached) {
  for (std::int32_t i = 0; i < std::ssize(milestones); ++i) {
    if (IsComplete(i) || p < milestones[std::size_t(i)].progress) continue;
    MarkComplete(i);
    reached(i);
  }
}

MesaBase::MesaBase(const ConfMesa& conf, MesaHub& hub)
    : conf(conf),
      hub(hub),
      id(conf.id),
      funnel(conf.id, [this] { return GetCurrentAttempt(); }),
      milestones(conf.milestones),
      texts(&RecordOrEmpty<ConfMesaTexts>(hub.configs, conf.texts)),
      paths(&RecordOrEmpty<ConfMesaPaths>(hub.configs, conf.paths)),
      ui_conf(&RecordOrEmpty<ConfMesaUI>(hub.configs, conf.ui)) {}

std::uint32_t MesaBase::GetDuration() const {
  return conf.duration_by_scheduler ? planned_finish - planned_start : conf.duration;
}

std::uint32_t MesaBase::GetCurrentTime() const {
  return conf.duration_by_scheduler ? hub.GetServerTimeStamp() : hub.GetLocalTimeStamp();
}

// GetExpectedFinishStamp falls back on the time that was set at the start until the schedule is known, as on a new
// device.
std::uint32_t MesaBase::GetExpectedFinishStamp() const {
  return conf.duration_by_scheduler && planned_finish != 0 ? planned_finish : expected_finish_stamp;
}

std::uint32_t MesaBase::GetTimeLeft() const {
  return SecondsBetween(GetCurrentTime(), GetExpectedFinishStamp());
}

std::uint32_t MesaBase::GetTimeSinceStart() const {
  return start_stamp == 0 ? 0 : SecondsBetween(start_stamp, GetCurrentTime());
}

bool MesaBase::IsFinishedOrTimedOut() const {
  return GetCurrentTime() > GetExpectedFinishStamp() || (conf.duration_by_scheduler && is_closed);
}

void MesaBase::SyncWithRemote(const MesaInfo& entry) {
  planned_start = entry.stime;
  planned_finish = entry.ftime;
  is_closed = entry.status == EnumMesaStatus::Closed;
}

void MesaBase::Start(std::uint32_t entry_id) {
  gameplay->Reset();
  schedule_entry_id = entry_id;
  state = EnumMesaState::Active;
  start_stamp = GetCurrentTime();
  finish_stamp = 0;
  expected_finish_stamp = start_stamp + GetDuration();
  ++current_attempt;
  milestones.Reset();
  hub.ui_events.Add<MesaUIEventStarted>(*this);
  hub.ui_events.Add<MesaUIEventTutorial>(*this);
  funnel.Reset();
  funnel.Track(EnumMesaFunnelEvent::Started);
}

// RemindRestart leaves the mini-event finished until the player accepts.
void MesaBase::RemindRestart(std::uint32_t entry_id) {
  schedule_entry_id = entry_id;
  ++retry_remind_count;
  finish_stamp = GetCurrentTime();
  hub.ui_events.Add<MesaUIEventRemindRestart>(*this);
}

void MesaBase::FinishWithState(EnumMesaState s) {
  state = s;
  finish_stamp = GetCurrentTime();
  expected_finish_stamp = 0;
  hub.ui_events.Add<MesaUIEventFinished>(*this, s == EnumMesaState::FinishedComplete);
}

void MesaBase::Finish() {
  FinishWithState(EnumMesaState::FinishedIgnored);
  funnel.Track(EnumMesaFunnelEvent::FinishedLost);
  OnFinished(*this);
}

void MesaBase::Complete() {
  FinishWithState(EnumMesaState::FinishedComplete);
  funnel.Track(EnumMesaFunnelEvent::FinishedWon, 0, payments_amount != 0);
}

bool MesaBase::IsWon() const {
  return gameplay->GetProgressMax() > 0 && gameplay->GetProgressCurrent() >= gameplay->GetProgressMax();
}

// IsNextWinOfUse is asked in a level, which may outlast the mini-event. A win still brings the gift that it reaches
// then, but no step towards a later one.
bool MesaBase::IsNextWinOfUse() const {
  return !IsTutored() || !IsFinishedOrTimedOut() || GivesAt(gameplay->GetProgressCurrent() + 1);
}

// Mini-events without milestones give something for each win.
bool MesaBase::GivesAt(std::int32_t progress) const {
  return conf.milestones.empty() || progress >= gameplay->GetProgressMax() ||
         std::ranges::count(conf.milestones, progress, &ConfMesaMilestoneReward::progress) > 0;
}

void MesaBase::Tick() {
  if (!IsActive()) return;
  FollowTheClockBack();
  TickActive();
}

// FollowTheClockBack is for a player whose clock was ahead when the mini-event began: else it would last, and keep all
// others waiting, until the clock is there again.
void MesaBase::FollowTheClockBack() {
  const std::uint32_t now = GetCurrentTime();
  if (conf.duration_by_scheduler || start_stamp <= now) return;
  start_stamp = now;
  expected_finish_stamp = std::min(expected_finish_stamp, now + GetDuration());
}

// TickActive begins to count the time with the mini-event's lesson, and never ends it in the middle of a level. A
// player who has won in time has won, and with the way all its gifts: an update may have moved some beyond its end.
void MesaBase::TickActive() {
  if (!IsWon() && !gameplay->IsInSession() && IsTutored() && IsFinishedOrTimedOut()) return Finish();
  gameplay->Tick();
  if (!IsWon()) return;
  ReachMilestones(std::numeric_limits<std::int32_t>::max());
  Complete();
}

void MesaBase::ReachMilestones(std::int32_t progress) {
  milestones.UpdateForProgress(progress, [&](std::int32_t index) {
    hub.ui_events.Add<MesaUIEventMilestoneReached>(*this, index, std::min(progress, gameplay->GetProgressMax()));
  });
}

SettledItems MesaBase::RewardOfMilestone(std::int32_t index) const {
  return Inventory::OpenBoosterBoxIfExists(conf.milestones.at(std::size_t(index)).reward, hub.configs);
}

void MesaBase::GrantMilestone(std::int32_t index, const SettledItems& rewards) const {
  auto event = GameAnalytics::MakeEventMesa<EventMesaMilestone>(*this);
  event.milestone_nubmer = index + 1;
  GameAnalytics::EventBegin(event);
  hub.inventory.Add(rewards);
  GameAnalytics::EventCommit();
}

// Mini-events whose record lists no milestones have given their gifts already: only the events are left.
void MesaBase::GiveMilestonesUnseen() {
  for (const auto& uie : hub.ui_events.SelectAll<MesaUIEventMilestoneReached>(*this)) {
    const std::int32_t index = uie->milestone_index();
    if (index < std::ssize(conf.milestones)) GrantMilestone(index, RewardOfMilestone(index));
    hub.ui_events.Complete(*uie);
  }
}

void MesaBase::PostponeFinish() {
  if (!IsActive()) return;
  start_stamp = GetCurrentTime();
  expected_finish_stamp = std::max(expected_finish_stamp, start_stamp + GetDuration());
}

// EndingIsActual is false also for a player who was never told of the mini-event.
bool MesaBase::EndingIsActual() const {
  const std::uint32_t ending = finish_stamp != 0 ? finish_stamp : GetExpectedFinishStamp();
  return IsTutored() && SecondsBetween(ending, GetCurrentTime()) < hub.config.ending_duration;
}

DataMesaState MesaBase::Save() const {
  DataMesaState row;
  row.proto_id = id;
  row.state = state;
  row.start_stamp = start_stamp;
  row.finish_stamp = finish_stamp;
  row.attempt = current_attempt;
  row.retry_remind_count = retry_remind_count;
  row.payments_amount = payments_amount;
  row.expected_finish_stamp = expected_finish_stamp;
  row.schedule_entry_id = schedule_entry_id;
  milestones.Save(row);
  gameplay->Save(row);
  funnel.Save(row);
  return row;
}

void MesaBase::Load(const DataMesaState& row) {
  start_stamp = row.start_stamp;
  finish_stamp = row.finish_stamp;
  expected_finish_stamp = std::max(start_stamp + GetDuration(), row.expected_finish_stamp);
  state = row.state;
  current_attempt = row.attempt;
  payments_amount = row.payments_amount;
  schedule_entry_id = row.schedule_entry_id;
  retry_remind_count = row.retry_remind_count;
  gameplay->Load(row);
  funnel.Load(row);
  milestones.Load(row);
  if (!dynamic_cast<MesaGameplayM3Checkpoints*>(gameplay.get()) && gameplay->GetProgressCurrent() == 0)
    milestones.Reset();
  if (!IsTutored()) PostponeFinish();
  FitEventsToTheWay();
}

// FitEventsToTheWay forgets what waits to be shown beyond the end of a way that an update has shortened: no window has
// a place for it.
void MesaBase::FitEventsToTheWay() {
  static const MesaUIEventQueue::Types of_gifts{EnumMesaUIEvent::MilestoneReached, EnumMesaUIEvent::StepFailed,
                                                EnumMesaUIEvent::RewardUnlocked, EnumMesaUIEvent::RewardLocked};
  MesaUIEventQueue& queue = hub.ui_events;
  for (const auto& uie : queue.SelectAll(this, &of_gifts))
    if (uie->arg1 >= gameplay->CountGifts()) queue.Complete(*uie);
  const std::int64_t end = gameplay->GetProgressMax();
  for (const auto& uie : queue.SelectAll<MesaUIEventProgressChanged>(*this)) {
    uie->arg1 = std::min(uie->arg1, end);
    uie->arg2 = std::min(uie->arg2, end);
    if (uie->arg1 == uie->arg2) queue.Complete(*uie);
  }
}

}  // namespace game
