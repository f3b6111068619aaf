#include "match3/nodes/board_parts.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/board/blackboard.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/ui_m3.h"
#include "services/haptics.h"

namespace game {
namespace {

void Script_M3UIBlockInput(UIM3& ui, bool enable) {
  ui.m3->BlockInput(enable);
}
bool Script_M3UIIsGameOver(UIM3* ui) {
  return !ui || !ui->m3 || ui->m3->IsGameOver(false);
}
Wait<> Script_M3UIWaitUserInput(UIM3&) {
  while (!UIM3::HasTouchBegan()) co_await NextTick{};
}

void Script_M3UIAddTask(UIM3* ui, ScriptFunction fn) {
  if (ui && ui->attached_to_model) ui->AddTask(std::move(fn));
}
std::string Script_M3UIGetReplayString(UIM3& ui) {
  return ui.m3_recorder->GetReplayString().value_or("");
}

void Script_M3UIVibration(UIM3* ui, EnumVibration type) {
  if (ui && ui->attached_to_model) Haptics::Vibrate(type);
}
// M3UIVibrationBlockDamage vibrates only once in a turn.
void Script_M3UIVibrationBlockDamage(UIM3* ui, M3DamageType type) {
  if (type != M3DamageType::MATCH && type != M3DamageType::COLLATERAL_MATCH) return;
  if (!ui || !ui->m3 || !ui->attached_to_model) return;
  std::int32_t& last_turn = GetBlackboard(*ui->m3).last_turns_num_with_haptics_block_damage;
  if (last_turn == ui->m3->turns_num()) return;
  last_turn = ui->m3->turns_num();
  Haptics::Vibrate(EnumVibration::M3BlockDamage);
}

void Script_M3UISetDefaultFoamTarget(UIM3& ui, M3Pos pos) {
  GetBlackboard(*ui.m3).SetDefaultFoamTarget(pos);
}
void Script_M3UIResetDefaultFoamTarget(UIM3& ui) {
  GetBlackboard(*ui.m3).ResetDefaultFoamTarget();
}
void Script_M3UISetDefaultHoneyTarget(UIM3& ui, M3Pos pos) {
  GetBlackboard(*ui.m3).SetDefaultHoneyTarget(pos);
}
void Script_M3UIResetDefaultHoneyTarget(UIM3& ui) {
  GetBlackboard(*ui.m3).ResetDefaultHoneyTarget();
}
void Script_M3UISetDefaultRocketTargets(UIM3& ui, M3Pos pos) {
  M3ConfLevelSpecifics target;
  target.sparams = {pos.x, pos.y};
  GetBlackboard(*ui.m3).SetDefaultRocketTargets(target);
}
void Script_M3UIResetDefaultRocketTargets(UIM3& ui) {
  GetBlackboard(*ui.m3).ResetDefaultRocketTargets();
}

std::int64_t Script_M3GetAmountBurningBoosters(UIM3& ui, std::uint32_t proto_id) {
  return ui.m3->boosters->GetAmountBurning(proto_id);
}
void Script_M3UIAddBurningBoosters(UIM3& ui, std::uint32_t proto_id, std::uint32_t amount) {
  ui.m3->boosters->AddBurning(proto_id, amount);
}
void Script_M3AddVictoriousBoosters(UIM3& ui, std::uint32_t proto_id, std::uint32_t amount) {
  ui.m3->boosters->AddVictorious(proto_id, amount);
}

// ApplyBooster goes through the window, if there is one, so that the use gets into the replay.
void ApplyBooster(M3Sim& m3, UIM3* ui, const M3Booster& booster, M3Pos pos1, M3Pos pos2) {
  if (ui)
    ui->m3_recorder->TryApplyBooster(booster.conf->id, pos1, pos2);
  else
    m3.TryApplyBooster(booster.conf->id, pos1, pos2);
}
void Script_M3ApplyStartBooster(M3Sim& m3, UIM3* ui, std::uint32_t booster_id) {
  const M3Booster booster = m3.boosters->Find(booster_id);
  if (booster.is_none()) return;
  M3Pos pos1 = M3Pos::None, pos2 = M3Pos::None;
  M3Boosters::TryGetStartBoosterTarget(booster.conf->type, pos1, pos2);
  ApplyBooster(m3, ui, booster, pos1, pos2);
}
void Script_M3ApplyWinStreakBooster(M3Sim& m3, UIM3* ui, std::uint32_t booster_id, M3Pos target) {
  const M3Booster booster = m3.boosters->Find(booster_id);
  if (!booster.is_none()) ApplyBooster(m3, ui, booster, target, M3Pos::None);
}

void Script_M3UIShowMesaHoroscopeIfNecessary(UIM3& ui) {
  ui.ShowMesaHoroscopeIfNecessary();
}

}  // namespace

const NativeList& WindowInputNatives() {
  static const NativeList natives{
      Fn("M3UIBlockInput", Script_M3UIBlockInput, {"ui", "enable"}),
      Fn("M3UIIsGameOver", Script_M3UIIsGameOver, {"ui"}),
      Fn("M3UIWaitUserInput", Script_M3UIWaitUserInput, {"ui"}),
      Fn("M3UIAddTask", Script_M3UIAddTask, {"ui", "fn"}),
      Fn("M3UIGetReplayString", Script_M3UIGetReplayString, {"ui"}),
      Fn("M3UIVibration", Script_M3UIVibration, {"ui", "type"}),
      Fn("M3UIVibrationBlockDamage", Script_M3UIVibrationBlockDamage, {"ui", "type"}),
      Fn("M3UISetDefaultFoamTarget", Script_M3UISetDefaultFoamTarget, {"ui", "pos"}),
      Fn("M3UIResetDefaultFoamTarget", Script_M3UIResetDefaultFoamTarget, {"ui"}),
      Fn("M3UISetDefaultHoneyTarget", Script_M3UISetDefaultHoneyTarget, {"ui", "pos"}),
      Fn("M3UIResetDefaultHoneyTarget", Script_M3UIResetDefaultHoneyTarget, {"ui"}),
      Fn("M3UISetDefaultRocketTargets", Script_M3UISetDefaultRocketTargets, {"ui", "pos"}),
      Fn("M3UIResetDefaultRocketTargets", Script_M3UIResetDefaultRocketTargets, {"ui"}),
      Fn("M3GetAmountBurningBoosters", Script_M3GetAmountBurningBoosters, {"m3_ui", "proto_id"}),
      Fn("M3UIAddBurningBoosters", Script_M3UIAddBurningBoosters, {"m3_ui", "proto_id", "amount"}),
      Fn("M3AddVictoriousBoosters", Script_M3AddVictoriousBoosters, {"m3_ui", "proto_id", "amount"}),
      Fn("M3ApplyStartBooster", Script_M3ApplyStartBooster, {"m3", "ui", "booster_id"}),
      Fn("M3ApplyWinStreakBooster", Script_M3ApplyWinStreakBooster, {"m3", "ui", "booster", "target"}),
      Fn("M3UIShowMesaHoroscopeIfNecessary", Script_M3UIShowMesaHoroscopeIfNecessary, {"ui"}),
  };
  return natives;
}

}  // namespace game
