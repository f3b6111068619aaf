/*
 * Gives scripts the board's booster functions: start booster targets, queries by booster id,
 * spending, animation counts and the glove's swap. The functions are thin steps from script
 * arguments to the sim, its boosters or its blackboard, and BoosterNatives lists them under their
 * script names. The glove is the exception, a coroutine that can last over many ticks while the
 * board settles.
 */
#include "match3/sim/rules/boosters.h"

#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

// Saving and resetting go through static functions of M3Boosters and take no board, so the targets
// are not held by any one M3Sim.
void Script_M3StartBoosterSaveTarget(std::uint32_t type, M3Pos pos) {
  M3Boosters::SaveStartBoosterTarget(type, pos);
}
void Script_M3StartBoosterResetTargets() {
  M3Boosters::ResetStartBoosterTargets();
}
// Yields null for a position that is none, has no cell, lies in a cell that CanReplace refuses, or
// holds no chip. Saved targets are not consulted here: the caller passes the position.
M3Chip* Script_M3StartBoosterGetTarget(M3Sim& m3, M3Pos pos) {
  if (pos.is_none()) return nullptr;
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  return cell && m3.CanReplace(cell, true) ? cell->chip : nullptr;
}
void Script_M3StartBoosterActivate(M3Sim& m3, M3BoosterType type) {
  m3.boosters->ActivateStartBooster(type);
}

bool Script_M3BoosterIsActive(M3Sim& m3, M3BoosterType type) {
  return m3.boosters->IsActiveBooster(type);
}
bool Script_M3BoosterIsWinStreak(M3Sim& m3, std::uint32_t booster_id) {
  return m3.boosters->Find(booster_id).is_winstreak;
}
bool Script_M3BoosterIsBurning(M3Sim& m3, std::uint32_t booster_id) {
  return m3.boosters->Find(booster_id).is_burning;
}
bool Script_M3BoosterIsInstant(M3Sim& m3, std::uint32_t booster_id) {
  return m3.boosters->Find(booster_id).is_instant();
}

M3Chips Script_M3BoostersGetChipId(M3Sim& m3, std::uint32_t booster_id) {
  const M3Booster booster = m3.boosters->Find(booster_id);
  // A none booster has to be turned away before the switch reads conf. Red is also the answer for
  // types without a case, so a caller can't tell the two apart.
  if (booster.is_none()) return M3Chips::red;
  switch (booster.conf->type) {
    case M3BoosterType::Rainbow: return M3Chips::rainbow;
    case M3BoosterType::HBBomb:
    case M3BoosterType::HBomb:
    case M3BoosterType::HVBomb: return M3Chips::hbomb;
    case M3BoosterType::VBomb: return M3Chips::vbomb;
    case M3BoosterType::BBomb: return M3Chips::bbomb;
    case M3BoosterType::RocketOnField: return M3Chips::rocket;
    default: return M3Chips::red;
  }
}

void Script_M3AddBurningBoosters(M3Sim& m3, std::uint32_t proto_id, std::uint32_t amount) {
  m3.boosters->AddBurning(proto_id, amount);
}
void Script_M3SpendTemporaryBoosters(M3Sim& m3) {
  m3.boosters->SpendTemporaryBoosters(m3.conf_level.id);
}

// The counts of a booster's running animations let heavy effects give way to lighter ones.
void Script_M3ConcurrentlyAnimatedBoostersAdd(M3Sim& m3, std::uint32_t booster_id) {
  // Boards without an M3Blackboard count nothing: adding and removing do no work there, and the
  // getter answers 0.
  if (M3Blackboard* counts = FindBlackboard(m3)) counts->ConcurrentlyAnimatedBoostersAdd(booster_id);
}
void Script_M3ConcurrentlyAnimatedBoostersRemove(M3Sim& m3, std::uint32_t booster_id) {
  if (M3Blackboard* counts = FindBlackboard(m3)) counts->ConcurrentlyAnimatedBoostersRemove(booster_id);
}
std::int32_t Script_M3ConcurrentlyAnimatedBoostersGetCount(M3Sim& m3, std::uint32_t booster_id) {
  const M3Blackboard* counts = FindBlackboard(m3);
  return counts ? counts->ConcurrentlyAnimatedBoostersGetCount(booster_id) : 0;
}

bool Script_M3CanSwapNoMatch(M3Sim& m3, M3Action act) {
  return m3.CanSwapNoMatch(act.pos, act.pos2, true);
}

// The glove swaps two chips only after both have come to rest. It gives up when the board rests for two ticks without a
// first chip, for that has burst and nothing replaces it.
Wait<> Script_M3BoosterUsingGlove(M3Sim& m3, M3Action act) {
  // The swap is tried before each wait, so one that succeeds at once waits for no tick. If it
  // fails on an idle board the count becomes 1, and after a second such tick 2, which ends the
  // loop without another try; a busy tick sets it back to 0. The action is held by value across
  // the waits, but m3 is a reference and must outlive them.
  for (int ticks_at_rest = 0; ticks_at_rest < 2 && !m3.TrySwapNoMatch(act.pos, act.pos2); co_await NextTick{})
    ticks_at_rest = m3.IsIdle({.check_marks = true}) ? ticks_at_rest + 1 : 0;
}

}  // namespace

const NativeList& BoosterNatives() {
  // The trailing 0 in the animation entries is the default for booster_id, so scripts may leave it
  // out.
  static const NativeList natives{
      Fn("M3StartBoosterSaveTarget", Script_M3StartBoosterSaveTarget, {"type", "pos"}),
      Fn("M3StartBoosterGetTarget", Script_M3StartBoosterGetTarget, {"m3", "pos"}),
      Fn("M3StartBoosterResetTargets", Script_M3StartBoosterResetTargets),
      Fn("M3StartBoosterActivate", Script_M3StartBoosterActivate, {"m3", "type"}),
      Fn("M3BoosterIsActive", Script_M3BoosterIsActive, {"m3", "type"}),
      Fn("M3AddBurningBoosters", Script_M3AddBurningBoosters, {"m3", "proto_id", "amount"}),
      Fn("M3BoosterUsingGlove", Script_M3BoosterUsingGlove, {"m3", "act"}),
      Fn("M3CanSwapNoMatch", Script_M3CanSwapNoMatch, {"m3", "act"}),
      Fn("M3BoostersGetChipId", Script_M3BoostersGetChipId, {"m3", "booster_id"}).Returns("int"),
      Fn("M3BoosterIsWinStreak", Script_M3BoosterIsWinStreak, {"m3", "booster_id"}),
      Fn("M3BoosterIsBurning", Script_M3BoosterIsBurning, {"m3", "booster_id"}),
      Fn("M3BoosterIsInstant", Script_M3BoosterIsInstant, {"m3", "booster_id"}),
      Fn("M3SpendTemporaryBoosters", Script_M3SpendTemporaryBoosters, {"m3"}),
      Fn("M3ConcurrentlyAnimatedBoostersAdd", Script_M3ConcurrentlyAnimatedBoostersAdd, {"m3", "booster_id"}, 0),
      Fn("M3ConcurrentlyAnimatedBoostersRemove", Script_M3ConcurrentlyAnimatedBoostersRemove, {"m3", "booster_id"}, 0),
      Fn("M3ConcurrentlyAnimatedBoostersGetCount", Script_M3ConcurrentlyAnimatedBoostersGetCount, {"m3", "booster_id"},
         0),
  };
  return natives;
}

}  // namespace game
