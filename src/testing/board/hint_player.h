// HintPlayer plays the levels of the packed content with their scripts and without a window, for tests and
// measurements.
#pragma once

#include <cstdint>
#include <memory>
#include <random>
#include <vector>

#include "match3/nodes/vexa_hooks.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/sim/replay/input_recorder.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/sim/sim.h"
#include "save/configs.h"

namespace game {

// The packed configuration, with the scripts ready to run.
class PackedLevels {
 public:
  PackedLevels();

  const M3ConfRepo& repo() const { return *repo_; }
  std::vector<const M3ConfLevel*> MainSequence();
  std::unique_ptr<M3Sim> NewBoard(const M3ConfLevel& level, std::int32_t seed);  // it counts for the goals

  Configs configs;

 private:
  std::unique_ptr<M3ConfRepo> repo_;
  std::unique_ptr<M3VexaHooks> hooks;
};

class HintPlayer {
 public:
  // People play somewhere between the two.
  enum class Style { BestHint, AnyMove };

  HintPlayer(M3Sim& m3, Style style) : recorder(m3), m3_(m3), style(style) {}

  void UseStreak();  // the boosters that a winning streak puts on the board at the start
  bool Play();       // until the level is decided; whether it is won
  void Settle();     // throws for a board that never comes to rest
  bool MakeMove();   // false when there is none

  M3InputRecorder recorder;

 private:
  M3Sim& m3_;
  const Style style;
  std::mt19937 chance;
  M3MatchHinter hinter;
};

}  // namespace game
