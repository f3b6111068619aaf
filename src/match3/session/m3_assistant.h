// Makes levels easier for players who were away for days: remembers how far each has come through the factors of the
// matching rule, from session to session.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "analytics/ab_testing.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/sim/board/attachment.h"
#include "records/match3/rules.h"
#include "records/save/state.h"

namespace game {

class M3IConfRepo;

class M3Assistant : public IM3MetaAttachment {
 public:
  using TimeGetter = std::function<std::uint32_t()>;  // the current time stamp in seconds

  M3Assistant(const M3IConfRepo& configs, TimeGetter time_getter, const ABTesting* ab_testing);

  bool IsLocked() const;  // the player's test group gets no assistance
  float GetFactorByMissedDays() const;

  void UpdateLastAbsenceTime(std::uint32_t game_stop_time);
  void OnLevelFinished(bool is_win);
  void OnM3MetaGameEvent(const GameModeM3::EventData& evt);
  void AttachToM3Meta(GameModeM3& m3_meta_game) override;
  void DetachFromM3Meta(GameModeM3& m3_meta_game) override;

  void Load(const DataGame& data_game) { data = data_game.m3_assistant; }
  void Save(DataGame& data_game) const { data_game.m3_assistant = data; }
  void ResetData() { data.sequence = data.step = 0; }

  const std::optional<ABTesting::ABTest>& ab_test() const { return ab_test_; }

 private:
  const M3SimplificationByMissedDays* ActiveRule() const;

  const ABTesting* ab_testing;
  std::optional<ABTesting::ABTest> ab_test_;
  DataM3Assistant data;  // sequence: the rule's number from 1, 0 for none; step: the factor within it
  TimeGetter time_getter;
  std::vector<M3SimplificationByMissedDays> rules;
  Subscription on_event;
};

}  // namespace game
