/*
 * Plans local reminders when the game is paused and settles accounts when it returns. At a pause
 * each scheduler is asked for a time, which is fitted to the allowed hours and to the distance
 * from other reminders, and the resulting timeline goes to the SDK. At a return, or after Load,
 * what is still ahead is forgotten, and what fell due with an id is recorded and reported.
 * Schedulers have to be registered before either, since entries without one are passed over.
 */
#include "services/notifications/notifications_manager.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "core/pref.h"
#include "engine/base/random.h"
#include "records/analytics/app_events.h"
#include "records/save/state.h"
#include "records/settings/notifications.h"
#include "services/notifications/notification_scheduler.h"
#include "services/notifications/notifications_sdk.h"
#include "services/notifications/notifications_timeline.h"

namespace game {
namespace {

template <class T>
void ReportNotification(EnumLocalNotification id) {
  auto event = GameAnalytics::MakeEvent<T>();
  event.notificaition_kind = std::int32_t(id);
  event.ab_group_index = -1;
  GameAnalytics::Event(event);
}

// The last delivery is kept apart from the save, where later plans take its place: they still have to keep their
// distance from it.
PrefInt LastDelivery(EnumLocalNotification id) {
  return PrefInt("NotificationsManager_last_delivery_" + std::to_string(std::int32_t(id)));
}

std::int32_t StampOf(DateTime time) {
  return std::int32_t(std::int64_t(ToStamp(time)));
}

}  // namespace

NotificationsManager::NotificationsManager(const ConfNotifications& conf, std::unique_ptr<INotificationsSDK> sdk)
    : sdk(std::move(sdk)), conf(conf), global_cooldown(conf.min_interval) {
  for (const ConfNotificationChannel& channel : conf.channels) sdk_channels[channel.id] = channel.os_id;
  for (const ConfLocalNotification& entry : conf.local_notifications) notifications.push_back({.conf = &entry});
  // A lower schedule_priority gets its place in the timeline first, and equal ones keep their
  // order in the config.
  std::ranges::stable_sort(notifications, ComparePriority);
  // These pointers lead into the vector, so it must not grow or be sorted again after this.
  for (PlannedNotification& planned : notifications) notifications_by_id[planned.conf->id] = &planned;
}

NotificationsManager::~NotificationsManager() = default;

bool NotificationsManager::ComparePriority(const PlannedNotification& a, const PlannedNotification& b) {
  return a.conf->schedule_priority < b.conf->schedule_priority;
}

NotificationsManager::PlannedNotification* NotificationsManager::Find(EnumLocalNotification id) const {
  const auto found = notifications_by_id.find(id);
  return found == notifications_by_id.end() ? nullptr : found->second;
}

void NotificationsManager::RegisterScheduler(EnumLocalNotification id,
                                             std::unique_ptr<NotificationScheduler> scheduler) {
  // For an id that the config lacks, the scheduler is simply destroyed.
  if (PlannedNotification* planned = Find(id)) planned->scheduler = std::move(scheduler);
}

void NotificationsManager::Initialize() {
  sdk->Init(conf.channels);
  initialized = true;
}

void NotificationsManager::Pause(bool paused) {
  if (!initialized) return;
  // A game that quits from the background pauses twice: what waits is taken back before it is planned anew.
  if (paused && is_paused) Pause(false);
  is_paused = paused;
  // Planning comes before the SDK's pause, because that is when the queue goes to the system.
  paused ? SchedulePlannedNotifications() : TunePlanOnReturnFromBackground();
  sdk->Pause(paused);
}

void NotificationsManager::Destroy() {
  sdk->Destroy();
}

// Planning

void NotificationsManager::SchedulePlannedNotifications() {
  NotificationsTimeline timeline(GetLastFiredTime().AddSeconds(global_cooldown));
  // FitToTimeline still reads the old scheduled_time as a possible last delivery, so it is
  // replaced only after the call.
  for (PlannedNotification& planned : notifications) planned.scheduled_time = FitToTimeline(timeline, planned);
  for (std::size_t i = 0; i < timeline.Count(); ++i) {
    const NotificationTimeFrame& frame = timeline.Get(i);
    Find(frame.notification)->sdk_id = ScheduleLocal(frame.notification, frame.at);
  }
}

DateTime NotificationsManager::GetLastFiredTime() const {
  DateTime latest;
  for (const PlannedNotification& planned : notifications) latest = Max(latest, LastDeliveryOf(planned));
  return latest;
}

DateTime NotificationsManager::LastDeliveryOf(const PlannedNotification& planned) {
  const std::int32_t stamp = LastDelivery(planned.conf->id).Get();
  // The later of the two counts: the plan may hold a delivery that the preference lacks, and the
  // preference outlives plans that were cleared.
  return Max(planned.scheduled_time, stamp > 0 ? ToDateTime(std::uint32_t(stamp)) : DateTime());
}

DateTime NotificationsManager::FitToTimeline(NotificationsTimeline& timeline,
                                             const PlannedNotification& planned) const {
  if (!planned.scheduler) return {};
  // With a min_period of 86400, a delivery on Monday at 10:00 rules out anything before Tuesday at
  // 10:00.
  DateTime earliest = LastDeliveryOf(planned).AddSeconds(planned.conf->min_period);
  for (int attempt = 0; attempt < TRIES_TO_FIT; ++attempt) {
    const DateTime at = SuggestWithinAllowedHours(*planned.scheduler, earliest);
    if (!IsValid(at)) break;
    const auto [fits, next] = timeline.TryFit({planned.conf->id, at, at.AddSeconds(global_cooldown)});
    if (fits) return at;
    // A clash moves the search to the time that the timeline offers. After TRIES_TO_FIT rounds the
    // reminder is left out of this plan.
    earliest = next;
  }
  return {};
}

// A reminder that would come at night is asked for again: by the morning its subject may be over.
DateTime NotificationsManager::SuggestWithinAllowedHours(const NotificationScheduler& scheduler,
                                                         DateTime earliest) const {
  DateTime time = scheduler.SuggestNotificationTime(earliest);
  // Counting starts at 1 because the scheduler has already been asked once.
  for (int attempt = 1; attempt < TRIES_TO_FIT && IsValid(time); ++attempt) {
    const DateTime allowed = RestrictWithinAllowedHours(time);
    if (allowed == time) return time;
    time = scheduler.SuggestNotificationTime(allowed);
  }
  // When the tries run out, the last suggestion is moved into the allowed hours without asking the
  // scheduler again.
  return IsValid(time) ? RestrictWithinAllowedHours(time) : DateTime();
}

DateTime NotificationsManager::RestrictWithinAllowedHours(DateTime time) const {
  // With hours from 9:00 to 21:00, 7:00 becomes 9:00 the same day, 21:00 stays, and 23:00 becomes
  // 9:00 the next day.
  const DailyHours hours(conf.allowed_hours, time);
  if (time > hours.until) return hours.since.AddDays(1);
  return Max(time, hours.since);
}

std::optional<std::string> NotificationsManager::ScheduleLocal(EnumLocalNotification id, DateTime when) {
  // The id comes from an entry of this same list, so the search finds it.
  const ConfLocalNotification& entry = *std::ranges::find(conf.local_notifications, id, &ConfLocalNotification::id);
  const auto channel = sdk_channels.find(entry.channel_id);
  // Without an id the reminder keeps its planned time, but it is not reported as sent at the
  // return.
  if (channel == sdk_channels.end() || entry.messages.empty()) return std::nullopt;
  const auto choice = std::size_t(Random::Shared().Range(0, std::int32_t(entry.messages.size())));
  const ConfNotificationMessage& message = entry.messages[choice];
  return sdk->ScheduleNotification(channel->second, message.title(), message.text(), when);
}

// Coming back

void NotificationsManager::TunePlanOnReturnFromBackground() {
  for (PlannedNotification& planned : notifications) {
    if (!planned.scheduler) continue;
    const DateTime now = planned.scheduler->GetLocalTime();
    // It has not been delivered yet, and if its time stayed, the next plan would take it for the
    // last delivery.
    if (planned.scheduled_time > now)
      planned.scheduled_time = {};
    else if (IsValid(planned.scheduled_time) && planned.sdk_id)
      ConsiderNotificationSent(planned, now);
    // A past scheduled_time stays as the last delivery, so without this reset the next return
    // would report it again.
    planned.sdk_id.reset();
    // A stamp in the future would hold the reminder back until the clock had caught up with it.
    if (PrefInt last = LastDelivery(planned.conf->id); last.Get() > StampOf(now)) last.Update(0);  // a clock set back
  }
}

void NotificationsManager::ConsiderNotificationSent(const PlannedNotification& planned, DateTime now) const {
  const EnumLocalNotification id = planned.conf->id;
  LastDelivery(id).Update(StampOf(planned.scheduled_time));
  ReportNotification<EventLocalNotificationSent>(id);
  if (sdk->HasBeenClicked(*planned.sdk_id)) ReportNotification<EventLocalNotificationClicked>(id);
  // If the limit is 600 seconds, a return after 599 counts and one after 600 does not, whether or
  // not the notification was clicked.
  if (now.SecondsSince(planned.scheduled_time) < conf.entry_duration_to_be_lured)
    ReportNotification<EventLocalNotificationLured>(id);
}

// The save

void NotificationsManager::Load(DataGame& state) {
  for (PlannedNotification& planned : notifications) planned.scheduled_time = {};
  for (const DataLocalNotification& row : state.local_notifications) {
    PlannedNotification* const planned = Find(row.id);
    if (!planned || row.scheduled_time == 0) continue;
    planned->scheduled_time = ToDateTime(row.scheduled_time);
    // Save writes an empty string both for no id and for an empty one, so after loading neither is
    // reported as sent.
    planned->sdk_id = row.sdk_id.empty() ? std::nullopt : std::optional(row.sdk_id);
  }
  // Loading counts as a return, so what fell due while the game was closed is reported here.
  TunePlanOnReturnFromBackground();
}

void NotificationsManager::Save(DataGame& state) {
  state.local_notifications.clear();
  for (const PlannedNotification& planned : notifications) {
    DataLocalNotification& row = state.local_notifications.emplace_back();
    row.id = planned.conf->id;
    // A reminder without a time still gets a row with its id.
    if (!IsValid(planned.scheduled_time)) continue;
    row.scheduled_time = std::uint32_t(std::int64_t(ToStamp(planned.scheduled_time)));
    row.sdk_id = planned.sdk_id.value_or("");
  }
}

}  // namespace game
