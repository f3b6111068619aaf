// Script functions for the coins that a victory pays.
#include "common/g.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/session/game_session.h"
#include "match3/sim/sim.h"
#include "progression/inventory/inventory.h"
#include "records/match3/sequences.h"
#include "world/idle/game_mode_idle.h"

namespace game {

template <>
struct ScriptName<ProtoM3Difficulty2RewardProportionate> {
  static std::string Get() { return "M3RewardSimSpec"; }
};

namespace {

using Spec = ProtoM3Difficulty2RewardProportionate;

// EditorSpec is for levels that belong to no sequence. Scripts may change it.
const Spec& EditorSpec() {
  static Spec spec = [] {
    Spec made;
    made.proto_id = EnumStock::MONEY;
    made.base_amount = 50;
    made.amount_per_turn_min = 1;
    made.amount_per_turn_max = 6;
    made.amount_per_bomb_low = 1;
    made.amount_per_bomb_high = 2;
    return made;
  }();
  return spec;
}

const Spec* Script_M3GetRewardSimSpec(M3Sim& m3) {
  const GameModeIdle* idle = G::self ? G::self->idle_mode.Get() : nullptr;
  const LevelSequence* sequence = idle ? idle->m3_mode->current_sequence() : nullptr;
  return sequence ? &sequence->economics.GetProportionateRewardSpec(m3.conf_level.difficulty) : &EditorSpec();
}

void Script_InventoryAdd(EnumStock type, std::int32_t amount) {
  if (G::self && G::self->player_inventory.Get()) G::self->player_inventory->Add(type, amount);
}

}  // namespace

const NativeList& RewardNatives() {
  static const NativeList natives{
      Cls<Spec>("M3RewardSimSpec")
          .Creatable()
          .Field<&Spec::proto_id>("proto_id")
          .Field<&Spec::base_amount>("base_amount")
          .Field<&Spec::amount_per_turn_min>("amount_per_turn_min")
          .Field<&Spec::amount_per_turn_max>("amount_per_turn_max")
          .Field<&Spec::amount_per_bomb_low>("amount_per_bomb_low")
          .Field<&Spec::amount_per_bomb_high>("amount_per_bomb_high"),
      Fn("M3GetRewardSimSpec", Script_M3GetRewardSimSpec, {"m3"}),
      Fn("InventoryAdd", Script_InventoryAdd, {"type", "amount"}),
  };
  return natives;
}

}  // namespace game
