/*
 * Turns a mini-event's steps into analytics events. Track picks the rule for each step: a bit in a
 * mask lets it through once, a counter lets through only a higher stage, and the rest go out on
 * each call. Mask and counters hold until Reset, and Save and Load carry them in the mini-event's
 * row.
 */
#include "minievents/mesa_analytics_funnel.h"

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "records/analytics/progress_events.h"
#include "records/save/events.h"

namespace game {

// Has to come before Started is tracked, or the bit left by the last run would swallow it.
// IsTutored is false again afterwards.
void MesaAnalyticsFunnel::Reset() {
  max_stage_reached = max_stage_complete = 0;
  one_time_events_mask = 0;
}

void MesaAnalyticsFunnel::OneOff(EnumMesaFunnelEvent step, std::int32_t value, Bit bit) {
  const std::int64_t mask = std::int64_t{1} << bit;
  if (one_time_events_mask & mask) return;
  one_time_events_mask |= mask;
  SendToAnalytics(step, value, 0);
}

void MesaAnalyticsFunnel::CounterBased(EnumMesaFunnelEvent step, std::int32_t value, std::int32_t& counter) {
  // From a counter of 2, a value of 5 sends one event, none for 3 or 4, and a later 4 sends
  // nothing.
  if (value <= counter) return;
  counter = value;
  SendToAnalytics(step, value, 0);
}

void MesaAnalyticsFunnel::SendToAnalytics(EnumMesaFunnelEvent step, std::int32_t value, std::int32_t extra) const {
  auto event = GameAnalytics::MakeEventMesa<EventMesaProgressFunnel>(mesa_id, GetCurrentAttempt());
  event.funnel_type = step;
  event.arg = value;
  event.arg2 = extra;
  event.rfm = StatsUtil::GetRFMCategory();
  event.reg_time = StatsUtil::GetRegTime();
  GameAnalytics::Event(event);
}

void MesaAnalyticsFunnel::SendPayerComplete(bool is_payer) const {
  if (is_payer)
    GameAnalytics::Event(GameAnalytics::MakeEventMesa<EventMesaPayerComplete>(mesa_id, GetCurrentAttempt()));
}

void MesaAnalyticsFunnel::Track(EnumMesaFunnelEvent step, std::int32_t value, bool flag, std::int32_t extra) {
  switch (step) {
    using enum EnumMesaFunnelEvent;
    case Started: return OneOff(step, value, BIT_STARTED);
    case SeenIntro: return OneOff(step, value, BIT_INTRO);
    case Tutored: return OneOff(step, value, BIT_TUTORED);
    case StageReached:
    // Both steps share a counter, so whichever comes first for a stage silences the other.
    case RewardCanBePurchased: return CounterBased(step, value, max_stage_reached);
    case StageComplete:
    // With the flag set, the counter is neither asked nor raised.
    case StageFailed: return flag ? SendToAnalytics(step, value, 0) : CounterBased(step, value, max_stage_complete);
    case RewardUnlocked:
    case StageCompleteWithReward:
    case StageCompleteWithoutReward:
    case StageFailedWithRollback: return SendToAnalytics(step, value, 0);
    case RewardPurchased: return SendToAnalytics(step, value, extra);
    case FinishedWon: OneOff(step, value, BIT_ENDED_WON); return SendPayerComplete(flag);
    case FinishedLost: return OneOff(step, value, BIT_ENDED_LOST);
    case SeenOutro: return OneOff(step, value, BIT_OUTRO);
    case None: return;
  }
}

void MesaAnalyticsFunnel::Save(DataMesaState& row) const {
  row.stats_max_stage_reached = max_stage_reached;
  row.stats_max_stage_complete = max_stage_complete;
  // The mask is stored by bit position, so renumbering Bit would change what saved rows mean.
  row.stats_funnel_mask = one_time_events_mask;
}

void MesaAnalyticsFunnel::Load(const DataMesaState& row) {
  max_stage_reached = row.stats_max_stage_reached;
  max_stage_complete = row.stats_max_stage_complete;
  one_time_events_mask = row.stats_funnel_mask;
}

}  // namespace game
