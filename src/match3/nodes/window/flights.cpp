// Effects and chips that fly over the board on curves.
#include <algorithm>
#include <cmath>

#include "engine/base/easing.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "match3/nodes/window/conf_arc.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/view/board_layers.h"
#include "match3/view/motion/flight_trajectory.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "records/match3/script_kinds_enums.h"
#include "ui/motion/vfx.h"

namespace game {
namespace {

float FrameTime() {
  return Scenes::Get().clock.delta;
}
float EaseAt(TweenFuncType type, float time, float duration) {
  return Ease(EasingOf(int(type)), time, duration);
}

struct TrajectoryLease {
  ~TrajectoryLease() { M3ChipFlightTrajectory::Release(way); }
  M3ChipFlightTrajectory& way;
};

Wait<> Fly(Ref<VFX> vfx, M3ChipFlightTrajectory& way) {
  const TrajectoryLease lease{way};
  for (; vfx && !way.IsComplete(); way.Update(FrameTime())) {
    way.ApplyTo(vfx->Owner());
    co_await NextTick{};
  }
  if (!vfx) co_await Fail{};
}

// A flying rocket lies above the board.
struct RaisedRocket {
  static constexpr int ORDER = 10000;

  explicit RaisedRocket(VFX& rocket) : rocket(&rocket) { Raise(ORDER); }
  RaisedRocket(const RaisedRocket&) = delete;
  ~RaisedRocket() {
    if (rocket) Raise(-ORDER);
  }
  void Raise(int order) const { AddRendererSortingOrderRecursive(rocket->Owner(), order, &BoardLayers::SPRITES_LAYER); }

  const Ref<VFX> rocket;
};

Wait<> Script_M3UIRocketFly(VFX& rocket_vfx, Vec3 pos1, Vec3 pos2, float duration) {
  const float start_angle = rocket_vfx.Placement().Euler().z;
  if (rocket_vfx.anim && !rocket_vfx.anim->IsIn("fly")) rocket_vfx.anim->SetTrigger("start_fly");
  const RaisedRocket raised(rocket_vfx);
  co_await Fly(&rocket_vfx, M3ChipFlightTrajectory::ForRocket(duration, pos1, pos2, start_angle));
}

Wait<> Script_M3UIMoveVFXAroundFeatherCurve(VFX& feather_vfx, Vec3 pos1, Vec3 pos2, float duration) {
  co_await Fly(&feather_vfx, M3ChipFlightTrajectory::ForFeather(duration, pos1, pos2));
}

Wait<> Script_M3UIVFXMoveByArcs(VFX& effect, std::vector<ConfArc> arcs, float duration, TweenFuncType ease_func) {
  const Ref<VFX> vfx(&effect);
  float total_len = 0;
  for (const ConfArc& arc : arcs) total_len += arc.Length();
  for (float past_time = 0; past_time < duration && vfx; past_time += FrameTime()) {
    float distance = EaseAt(ease_func, past_time, duration) * total_len;
    auto arc = arcs.begin();
    for (; arc != arcs.end() && arc->Length() < distance; ++arc) distance -= arc->Length();
    if (arc == arcs.end()) break;  // the easing went beyond the end
    vfx->pos(arc->Point(distance == 0 ? 0 : distance / arc->Length()));
    co_await NextTick{};
  }
  if (vfx && !arcs.empty()) vfx->pos(arcs.back().pos4);
}

Wait<> Script_M3UIMoveVFXAroundBezierCurve(VFX& effect, Vec3 first_pos, Vec3 second_pos, Vec3 third_pos,
                                           Vec3 fourth_pos, float duration, TweenFuncType ease_func) {
  const Ref<VFX> vfx(&effect);
  const ConfArc arc{first_pos, second_pos, third_pos, fourth_pos};
  for (float total_time = 0; total_time < duration && vfx; total_time += FrameTime()) {
    vfx->pos(arc.Point(EaseAt(ease_func, total_time, duration)));
    co_await NextTick{};
  }
  if (vfx) vfx->pos(fourth_pos);
}

// The third control point of a shuffled chip's curve: it comes in across the way it left by.
Vec3 CrossingPoint(Vec3 start, Vec3 offset, Vec3 target) {
  const Vec3 way = target - start;
  const float length = way.Length();
  float angle = 45;
  if (length > 0.00001f && std::abs(way.x) > 0.00001f * length)
    angle = std::nearbyint(std::acos(std::min(std::abs(way.x) / length, 1.0f)) * 57.29578f);
  Vec3 point{target.x, start.y, 0};
  if (angle > 45) point = {target.x - offset.x, start.y + offset.y, 0};
  if (angle < 45) point = {start.x + offset.x, target.y - offset.y, 0};
  if ((point - start).SqrLength() >= 1e-10f) return point;

  const auto same = [](float a, float b) {
    return std::abs(a - b) < 0.000001f * std::max(std::abs(a), std::abs(b)) || a == b;
  };
  Vec3 mirrored = start + start - target;
  if (length <= 4) return mirrored;
  if (same(target.x, point.x))
    mirrored.x -= offset.x;
  else if (start.x > target.x && same(target.y, point.y))
    mirrored.y -= offset.y;
  return mirrored;
}

Wait<> Script_M3UIShuffleChip(M3Sim*, UIM3& ui, M3Chip* m3_chip, float delay, float duration) {
  struct Flight {
    ~Flight() {
      if (chip) chip->interpolator->Use(true);
    }
    Ref<UIChip> chip;
  } flight{ui.FindChip(m3_chip)};
  const Ref<UIChip>& chip = flight.chip;
  for (float waited = 0; chip && waited < delay; waited += FrameTime()) co_await NextTick{};
  if (!chip || !chip->m3_chip) co_return;

  chip->interpolator->Use(false);
  ui.springs.Remove(chip->Owner());
  Random& random = Random::Shared();  // never the board's
  const Vec3 offset{3 - 6 * random.Value(), 3 - 6 * random.Value(), 0};
  ConfArc arc;
  arc.pos1 = chip->Owner().transform.Position();
  arc.pos2 = arc.pos1 + offset;
  arc.pos4 = ui.M3ToUIPos(chip->m3_chip->pos());
  arc.pos3 = CrossingPoint(arc.pos1, offset, arc.pos4);
  for (float total_time = 0; chip && total_time < duration; total_time += FrameTime()) {
    chip->Owner().transform.SetPosition(arc.Point(Ease(Easing::SinusoidalEaseInOut, total_time, duration)));
    co_await NextTick{};
  }
}

Wait<> Script_M3UISyncPosVFXWithChip(UIM3& ui, VFX* effect, M3Chip* m3_chip) {
  const Ref<VFX> vfx(effect);
  const Ref<UIChip> chip(effect ? ui.FindChip(m3_chip) : nullptr);
  while (vfx && chip) {
    vfx->Owner().transform.SetLocalPosition(chip->Owner().transform.LocalPosition());
    co_await NextTick{};
  }
}

Wait<> Script_M3UIWaitAnimEventFromChip(UIM3& ui, M3Pos m3_pos, std::string trigger) {
  const UIChip* chip = ui.FindChip(m3_pos);
  const Ref<AnimEvents> events = chip ? chip->anim_events : Ref<AnimEvents>();
  while (events && std::find(events->list.begin(), events->list.end(), trigger) == events->list.end())
    co_await NextTick{};
}

}  // namespace

const NativeList& FlightNatives() {
  static const NativeList natives{
      Rec<ConfArc>("ConfArc")
          .Field<&ConfArc::pos1>("pos1")
          .Field<&ConfArc::pos2>("pos2")
          .Field<&ConfArc::pos3>("pos3")
          .Field<&ConfArc::pos4>("pos4"),
      Fn("M3UIVFXMoveByArcs", Script_M3UIVFXMoveByArcs, {"vfx", "arcs", "duration", "ease_func"},
         TweenFuncType::Linear),
      Fn("M3UIMoveVFXAroundBezierCurve", Script_M3UIMoveVFXAroundBezierCurve,
         {"vfx", "first_pos", "second_pos", "third_pos", "fourth_pos", "duration", "ease_func"}, TweenFuncType::Linear),
      Fn("M3UIShuffleChip", Script_M3UIShuffleChip, {"m3", "ui", "m3_chip", "delay", "duration"}),
      Fn("M3UISyncPosVFXWithChip", Script_M3UISyncPosVFXWithChip, {"ui", "vfx", "m3_chip"}),
      Fn("M3UIWaitAnimEventFromChip", Script_M3UIWaitAnimEventFromChip, {"ui", "m3_pos", "trigger"}),
      Fn("M3UIRocketFly", Script_M3UIRocketFly, {"rocket_vfx", "pos1", "pos2", "duration"}),
      Fn("M3UIMoveVFXAroundFeatherCurve", Script_M3UIMoveVFXAroundFeatherCurve,
         {"feather_vfx", "pos1", "pos2", "duration"}),
  };
  return natives;
}

}  // namespace game
