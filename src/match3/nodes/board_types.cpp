/*
 * Builds the table through which scripts reach the board's records and classes, with members under
 * the names given as strings. Entries bind a C++ member directly or go through a small adapter,
 * for instance where a result comes back in out-parameters or an argument is fixed. A booster's
 * amount goes further: its property calls an adapter pair, whose wrapper type BoosterAmount
 * selects the ScriptType conversion to and from a script number.
 */
#include "match3/nodes/board_natives.h"
#include "match3/sim/rules/booster.h"
#include "match3/sim/rules/damage_channel.h"
#include "match3/sim/setup/sync_chan.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/random.h"
#include "script/runtime/task_manager.h"

namespace game {

// A written amount is never negative.
struct BoosterAmount {
  std::int64_t value;
};
// BoosterAmount exists so that this conversion applies to the amount and not to other std::int64_t
// values. The specialization must stay above the first use that would instantiate
// ScriptType<BoosterAmount>.
template <>
struct ScriptType<BoosterAmount> {
  static std::string Name() { return "int"; }
  // The braces refuse a narrowing conversion, so this compiles only while the result type of
  // ToUint fits in std::int64_t.
  static BoosterAmount Read(const DynVal& value) { return {ToUint(value.num())}; }
  // A double holds whole numbers exactly up to 2^53, which is 9007199254740992; an amount within
  // that range reaches the script unchanged.
  static void Write(DynVal& value, BoosterAmount amount) { value.SetNum(double(amount.value)); }
};

namespace {

void M3Sim_AddTask(M3Sim& m3, ScriptFunction fn) {
  m3.AddTask(std::move(fn));
}

void M3Cell_RemoveMark(M3Cell& cell, std::uint32_t mark) {
  cell.RemoveMark(mark);
}
bool M3Cell_HasMark(M3Cell& cell, std::uint32_t mark) {
  return cell.HasMark(mark);
}

// The trailing 0 is fixed here, so scripts have no say in it. They may leave out param_str and
// m3_chip, for which the registration below gives defaults.
void M3DamageChannel_AddEvent(M3DamageChannel& chan, M3EventType type, std::int32_t mark, M3Pos pos, M3Pos source_pos,
                              std::string param_str, M3Chip* m3_chip) {
  chan.AddEvent(type, mark, pos, source_pos, std::move(param_str), m3_chip, 0);
}

// The flag and the event's four fields come back as one tuple, in place of out-parameters. A
// caller must look at the flag before it uses the other values, since they describe a received
// event only when it is true.
std::tuple<bool, std::int32_t, std::int32_t, std::int32_t, std::int32_t> SyncChan_Recv(SyncChan& chan) {
  SyncChanEvent event;
  const bool received = chan.Recv(event.type, event.arg1, event.arg2, event.arg3);
  return {received, event.type, event.arg1, event.arg2, event.arg3};
}

BoosterAmount M3Booster_amount(const M3Booster& booster) {
  return {booster.amount};
}
void M3Booster_set_amount(M3Booster& booster, BoosterAmount amount) {
  booster.amount = amount.value;
}

}  // namespace

const NativeList& BoardTypeNatives() {
  // Built on the first call and kept until the program ends, so callers share one list. A renamed
  // C++ member needs only its pointer changed here, while a changed string breaks the scripts that
  // use it. Values after a method's parameter names are defaults for its last parameters: Send
  // with a type alone passes 0 for arg1, arg2 and arg3.
  static const NativeList natives{
      Rec<M3Pos>("M3Pos")
          .ReadOnly<&M3Pos::x>("x")
          .ReadOnly<&M3Pos::y>("y")
          .ReadOnly<&M3Pos::to_left>("to_left")
          .ReadOnly<&M3Pos::to_right>("to_right")
          .ReadOnly<&M3Pos::to_below>("to_below")
          .ReadOnly<&M3Pos::to_above>("to_above"),
      Rec<M3SpawnSpec>("M3SpawnSpec")
          .ReadOnly<&M3SpawnSpec::type>("type")
          .ReadOnly<&M3SpawnSpec::health>("health")
          .ReadOnly<&M3SpawnSpec::block>("block")
          .ReadOnly<&M3SpawnSpec::block_health>("block_health"),
      Rec<M3Rect>("M3Rect").ReadOnly<&M3Rect::top_left>("top_left").ReadOnly<&M3Rect::btm_right>("btm_right"),
      Cls<M3ICellObject>("M3ICellObject")
          .ReadOnly<&M3ICellObject::type>("type")
          .Property<&M3ICellObject::pos, &M3ICellObject::set_pos>("pos"),
      Cls<M3Chip>("M3Chip", "M3ICellObject")
          .ReadOnly<&M3Chip::conf>("conf")
          .ReadOnly<&M3Chip::child>("child")
          .Field<&M3Chip::mark>("mark")
          .Field<&M3Chip::is_dead>("is_dead")
          .Field<&M3Chip::life>("life")
          .Field<&M3Chip::fire_goal_count>("fire_goal_count")
          .ReadOnly<&M3Chip::is_idle>("is_idle"),
      Cls<M3Curtain>("M3Curtain", "M3ICellObject")
          .ReadOnly<&M3Curtain::conf>("conf:M3ConfCurtain")
          .ReadOnly<&M3Curtain::life>("life"),
      Cls<M3Mat>("M3Mat").Property<&M3Mat::pos, &M3Mat::set_pos>("pos"),
      Rec<M3Action>("M3Action")
          .Field<&M3Action::type>("type")
          .Field<&M3Action::chip>("chip")
          .Field<&M3Action::chip2>("chip2")
          .Field<&M3Action::pos>("pos")
          .Field<&M3Action::pos2>("pos2")
          .Field<&M3Action::source_type>("source_type")
          .Field<&M3Action::source_pos>("source_pos"),
      Cls<M3Sim>("M3Sim")
          .ReadOnly<&M3Sim::turns_num>("turns_num")
          .ReadOnly<&M3Sim::turns_left>("turns_left")
          .ReadOnly<&M3Sim::tick_num>("tick_num")
          .ReadOnly<&M3Sim::crc>("crc")
          .Method("AddTask", M3Sim_AddTask, {"fn"}),
      Cls<M3Cell>("M3Cell")
          .Field<&M3Cell::pos>("pos")
          .Method("RemoveMark", M3Cell_RemoveMark, {"mark"})
          .Method("HasMark", M3Cell_HasMark, {"mark"}),
      Cls<M3Portal>("M3Portal").Field<&M3Portal::dir>("dir").Field<&M3Portal::link_out>("link_out"),
      Cls<M3Cover>("M3Cover", "M3ICellObject").ReadOnly<&M3Cover::conf>("conf").ReadOnly<&M3Cover::life>("life"),
      Cls<M3Blocker>("M3Blocker", "M3ICellObject")
          .ReadOnly<&M3Blocker::conf>("conf")
          .ReadOnly<&M3Blocker::life>("life"),
      Cls<M3Blocked>("M3Blocked", "M3ICellObject").ReadOnly<&M3Blocked::conf>("conf"),
      Cls<M3Barrier>("M3Barrier", "M3ICellObject").ReadOnly<&M3Barrier::conf>("conf"),
      Rec<M3DamageEvent>("M3DamageEvent")
          .Field<&M3DamageEvent::type>("type")
          .Field<&M3DamageEvent::mark>("mark")
          .Field<&M3DamageEvent::pos>("pos")
          .Field<&M3DamageEvent::source_pos>("source_pos")
          .Field<&M3DamageEvent::m3_chip>("m3_chip"),
      Cls<M3DamageChannel>("M3DamageChannel")
          .Creatable()
          .Method("AddEvent", M3DamageChannel_AddEvent, {"type", "mark", "pos", "source_pos", "param_str", "m3_chip"},
                  "", nullptr),
      Cls<SyncChan>("SyncChan")
          .Creatable()
          .Method<&SyncChan::Send>("Send", {"type", "arg1", "arg2", "arg3"}, 0, 0, 0)
          .Method("Recv", SyncChan_Recv),
      Cls<M3IRandom>("M3IRandom"),
      Rec<M3Booster>("M3Booster")
          .Field<&M3Booster::conf>("conf")
          .Property<&M3Booster_amount, &M3Booster_set_amount>("amount"),
  };
  return natives;
}

}  // namespace game
