/*
 * Runs the levels of the packed configuration without a window and plays them by hints.
 * PackedLevels sets up the script environment, loads the configuration and makes the boards.
 * HintPlayer then ticks a board until it rests and makes one recorded move, by turns, until the
 * level is won, the turns run out or no move can be made.
 */
#include "testing/board/hint_player.h"

#include "app/script_bindings.h"
#include "assets/files/ext_files.h"
#include "engine/base/error.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/setup/creator.h"
#include "records/match3/sequences.h"
#include "script/modules/environment.h"

namespace game {

PackedLevels::PackedLevels() {
  ScriptEnvironment::bindings = std::make_unique<VEXA_Bindings>();
  ScriptEnvironment::open_file = [](const std::string& path) { return ExtFiles::GetStream(path); };
  ConfigsExtensions::Load(configs);
  repo_ = std::make_unique<M3ConfRepo>(configs);
  hooks = std::make_unique<M3VexaHooks>(ScriptEnvironment::Interpreter(), ObjectRef());
}

std::vector<const M3ConfLevel*> PackedLevels::MainSequence() {
  std::vector<const M3ConfLevel*> levels;
  for (const ConfM3LevelSequenceEntry& entry : configs.Get<ProtoLevelSequence>("@m3/sequences/main").levels) {
    const auto* level = &configs.Get<M3ConfLevel>(entry.level);
    // Levels are compared by address, so entries A, B, A give A, B.
    if (std::ranges::count(levels, level) != 0 || level->strid.ends_with("/again"))
      break;  // from here on it goes round
    levels.push_back(level);
  }
  return levels;
}

std::unique_ptr<M3Sim> PackedLevels::NewBoard(const M3ConfLevel& level, std::int32_t seed) {
  std::unique_ptr<M3Sim> m3 = M3Creator::CreateM3(seed, *repo_, level, *hooks, {});
  m3->field->StartTrackingGoals();
  return m3;
}

void HintPlayer::UseStreak() {
  Settle();
  for (const M3Booster& booster : m3_.boosters->all)
    if (booster.is_winstreak && !recorder.TryApplyBooster(booster.conf->id, M3Pos::None, M3Pos::None))
      throw Error(m3_.conf_level.strid + " has no room for " + booster.conf->strid);
}

// The board settles before the win is asked for, so a win that the last turn sets off still
// counts.
bool HintPlayer::Play() {
  for (Settle(); !m3_.is_win && m3_.turns_left() > 0 && MakeMove();) Settle();
  return m3_.is_win;
}

// Belts and the hooks of a turn's end begin only when the board has rested for a tick.
void HintPlayer::Settle() {
  constexpr int RESTING_TICKS = 3, MOST_TICKS = 5000;
  // One busy tick starts the count again: idle, idle, busy, idle, idle, idle ends after six ticks.
  for (int rest = 0, ticks = 0; rest < RESTING_TICKS; ++ticks) {
    if (ticks > MOST_TICKS) throw Error(m3_.conf_level.strid + " never comes to rest:" + m3_.ToString());
    m3_.Tick();
    rest = m3_.IsIdle({.check_marks = true, .check_tasks = true}) ? rest + 1 : 0;
  }
}

bool HintPlayer::MakeMove() {
  M3Hint best, hint;
  std::uint32_t moves = 0;
  for (auto it = m3_.GetActiveZoneCellsIterator(); it.Next();) {
    if (!hinter.MatchHint(m3_, it.item->pos, hint)) continue;
    // BestHint keeps the first of equally heavy hints. AnyMove takes the nth hint with a chance of
    // 1/n: the first surely, the second in half the cases, the third in a third, which leaves each
    // of three about equally likely.
    if (style == Style::BestHint ? hint.weight > best.weight : chance() % ++moves == 0) hint.CopyTo(best);
  }
  if (!best.IsValid()) return false;
  return best.direction == M3HintDirection::SELF ? recorder.TryActivateAt(best.start_pos)
                                                 : recorder.TrySwap(best.start_pos, best.dest_pos());
}

}  // namespace game
