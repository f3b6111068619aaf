// The ways of effects that fly over the board on paths worked out beforehand: a rocket that curls on a circle and heads
// for its target, and a feather that spirals in above its target and sways down onto it.
#pragma once

#include <vector>

#include "core/obj_pool.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

namespace game {

class M3ChipFlightTrajectory {
 public:
  struct Point {
    Vec3 coord;
    float distance_along_path;  // on x and y alone
  };

  // Lent until they are released.
  static M3ChipFlightTrajectory& ForRocket(float duration, Vec3 from, Vec3 to, float start_angle);
  static M3ChipFlightTrajectory& ForFeather(float duration, Vec3 from, Vec3 to);
  static void Release(M3ChipFlightTrajectory& trajectory);

  virtual ~M3ChipFlightTrajectory() = default;

  void Init(float duration, Vec3 from, Vec3 to, float start_angle);
  void ApplyTo(SceneObject& moved) const;  // turns and places it
  void Update(float dt) { travelled_time += dt; }
  bool IsComplete() const { return total_duration <= travelled_time; }

  std::vector<Point> path;
  float total_len = 0;
  float total_duration = 0;  // seconds
  float travelled_time = 0;

  inline static ObjPool<M3ChipFlightTrajectory> pool;

 protected:
  virtual void InitPath(Vec3 from, Vec3 to, float start_angle) = 0;
  virtual float GetDistanceTravelled(float time_fraction) const = 0;
  virtual Quat GetRotation(const SceneObject& moved, Vec3 new_pos, float time_fraction) const = 0;
  virtual void Release() { path.clear(); }

  void AddPoint(Vec3 coord);
  float PathLength() const { return path.empty() ? 0 : path.back().distance_along_path; }

 private:
  Vec3 PointAt(float distance) const;
};

class M3RocketFlightTrajectory final : public M3ChipFlightTrajectory {
  void InitPath(Vec3 from, Vec3 to, float start_angle) override;
  float GetDistanceTravelled(float time_fraction) const override;
  Quat GetRotation(const SceneObject& moved, Vec3 new_pos, float time_fraction) const override;
};

class M3FeatherFlightTrajectory final : public M3ChipFlightTrajectory {
 public:
  // Segment is one sway of the way down. Its times are shares of the flight's.
  struct Segment {
    float At(float time_fraction) const;

    float time_start, time_end;
    float dist_start, dist_end;
    float angle_start, angle_end;  // degrees about z
  };

  float spiral_len = 0;
  float spiral_rel_duration = 0;
  std::vector<Segment> descent_segments;

 private:
  void InitPath(Vec3 from, Vec3 to, float start_angle) override;
  float GetDistanceTravelled(float time_fraction) const override;
  Quat GetRotation(const SceneObject& moved, Vec3 new_pos, float time_fraction) const override;
  void Release() override;

  void AddSpiral(Vec3 from, Vec3 top);
  void AddSway(Vec3 to, float angle);
  const Segment& SegmentAt(float time_fraction) const;
};

}  // namespace game
