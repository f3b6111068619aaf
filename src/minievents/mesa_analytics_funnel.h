// MesaAnalyticsFunnel reports how far players get in a run of a mini-event, each step once.
#pragma once

#include <cstdint>
#include <functional>

#include "records/analytics/event_bases_enums.h"

namespace game {

struct DataMesaState;

class MesaAnalyticsFunnel {
 public:
  enum Bit : std::int32_t {
    BIT_STARTED = 0,
    BIT_INTRO = 1,
    BIT_TUTORED = 2,
    BIT_ENDED_WON = 3,
    BIT_ENDED_LOST = 4,
    BIT_OUTRO = 5
  };

  MesaAnalyticsFunnel(std::uint32_t mesa_id, std::function<std::int32_t()> get_current_attempt)
      : mesa_id(mesa_id), GetCurrentAttempt(std::move(get_current_attempt)) {}

  void Reset();
  // The flag: of a won run, whether the player has paid for something; of stages, whether each attempt counts.
  void Track(EnumMesaFunnelEvent step, std::int32_t value = 0, bool flag = false, std::int32_t extra = 0);
  void OneOff(EnumMesaFunnelEvent step, std::int32_t value, Bit bit);
  void CounterBased(EnumMesaFunnelEvent step, std::int32_t value, std::int32_t& counter);
  void SendToAnalytics(EnumMesaFunnelEvent step, std::int32_t value, std::int32_t extra) const;
  void SendPayerComplete(bool is_payer) const;
  bool IsTutored() const { return (one_time_events_mask & std::int64_t{1} << BIT_TUTORED) != 0; }

  void Save(DataMesaState& row) const;
  void Load(const DataMesaState& row);

  std::int32_t max_stage_reached = 0, max_stage_complete = 0;
  std::int64_t one_time_events_mask = 0;

 private:
  const std::uint32_t mesa_id;
  const std::function<std::int32_t()> GetCurrentAttempt;
};

}  // namespace game
