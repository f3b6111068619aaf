#include "services/notifications/progress_schedulers.h"

#include <algorithm>

#include "common/g.h"
#include "match3/flow/level_sequence_manager.h"
#include "minievents/mesa_manager.h"
#include "progression/daily_rewards/daily_rewards.h"
#include "progression/inventory/periodic_regenerator.h"
#include "progression/rewards/absence_rewards.h"
#include "shop/offers.h"
#include "world/quests/quest.h"

namespace game {

DateTime NotificationSchedulerLives::SuggestNotificationTime(DateTime min_time) const {
  return lives.GetCurrentValue() == 0 ? AfterTheDelay(min_time) : DateTime();
}

DateTime NotificationSchedulerEndlessLivesEnd::SuggestNotificationTime(DateTime min_time) const {
  const std::uint32_t left = lives.SecondsLeftUnlimited();
  for (const std::uint32_t lead_time : end_times) {
    if (lead_time >= left) continue;
    if (delay > left - lead_time) break;
    const DateTime time = FromNow(left - lead_time);
    if (!DailyHours(span, time).Contains(time)) continue;
    return min_time < FromNow(left) ? Max(time, min_time) : DateTime();
  }
  return {};
}

// Asking for daily rewards checks the player in, so it goes by the game's time: the device's date may have been
// changed.
DateTime NotificationSchedulerDailyRewards::SuggestNotificationTime(DateTime min_time) const {
  if (!daily_rewards.Get<EnterRewards>().AreGiven()) return {};
  const std::uint32_t stamp = G::GetTimeStamp();
  if (daily_rewards.HaveUnlockedRewards<EnterRewards>(stamp)) return AfterTheDelay(min_time);
  return Max(AfterTheDelay(min_time), FromNow(daily_rewards.GetNextDayRewardTimeLeft<EnterRewards>(stamp)));
}

DateTime NotificationSchedulerShortFirstSession::SuggestNotificationTime(DateTime min_time) const {
  const std::int32_t level_index = level_sequence_manager.GetMainSequence()->GetCurrentLevelIndex();
  return level_index > first_session_end_after_level_index ? DateTime() : AfterTheDelay(min_time);
}

DateTime NotificationSchedulerAbsenceReward::SuggestNotificationTime(DateTime min_time) const {
  const DateTime now = GetLocalTime(), time = Max(now.AddSeconds(delay), min_time);
  const auto absence = std::uint32_t(std::int64_t(time.SecondsSince(now)));
  return absence_rewards.HaveRewardForAbsence(absence) ? time : DateTime();
}

// Offers without an icon are part of a level, or of another feature's window, and don't wait at home.
DateTime NotificationSchedulerSpecialOfferEnds::SuggestNotificationTime(DateTime min_time) const {
  constexpr double LEAD_TIME = 3600;
  const DateTime time = AfterTheDelay(min_time);
  std::vector<SpecialOffer*> offers = special_offers_getter();
  std::ranges::sort(offers, {}, &SpecialOffer::GetOfferTimeLeft);
  for (const SpecialOffer* offer : offers) {
    const DateTime end = FromNow(offer->GetOfferTimeLeft());
    if (offer->IsRunning() && offer->HasEnd() && !offer->GetIcon().empty() && end > time)
      return Max(time, end.AddSeconds(-LEAD_TIME));
  }
  return {};
}

DateTime NotificationSchedulerQuestNotFinished::SuggestNotificationTime(DateTime min_time) const {
  const auto is_complete = [this](std::uint32_t id) {
    const Quest* const quest = quests.GetById(id);
    return quest && quest->IsComplete();
  };
  if (is_complete(quest_id) || !std::ranges::all_of(required_finished_quest_ids, is_complete)) return {};
  return AfterTheDelay(min_time);
}

DateTime NotificationSchedulerMesaTimePassed::SuggestNotificationTime(DateTime min_time) const {
  const DateTime time = AfterTheDelay(min_time);
  for (int i = 0; i < mesa_mgr.Count(); ++i) {
    const MesaBase& mesa = *mesa_mgr.GetAt(i);
    if (!mesa.IsActive() || !IsMatch(mesa) || FromNow(mesa.GetTimeLeft()) < time) continue;
    const float duration = float(mesa.GetExpectedFinishStamp()) - float(mesa.start_stamp);
    const float passed = std::clamp(float(mesa.GetTimeSinceStart()) / duration, 0.f, 1.f);
    if (passed >= duration_fraction_min && passed <= duration_fraction_max) return time;
  }
  return {};
}

}  // namespace game
