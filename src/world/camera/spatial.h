// Finding the actors near the camera. They lie as rectangles in the plane that the world's camera sees; a choreographer
// tells them when an area around the view reaches or leaves them, so that they load only what may be seen soon.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

class ISpace2D {
 public:
  virtual ~ISpace2D() = default;
  virtual Vec2 ToLocal(Vec3 world) const = 0;
  virtual Affine LocalToWorldMatrix() const = 0;
};

// SharedCameraSpace lies along the right and up axes of the world's camera, from the world's origin.
class SharedCameraSpace final : public ISpace2D {
 public:
  SharedCameraSpace();
  Vec2 ToLocal(Vec3 world) const override { return {Dot(world, local_to_world.x), Dot(world, local_to_world.y)}; }
  Affine LocalToWorldMatrix() const override { return local_to_world; }

 private:
  Affine local_to_world;
};

// Every actor is a component, too; it hears nothing once it is destroyed.
class ISpatialActor2D {
 public:
  virtual Rect GetAABB(const ISpace2D& space) = 0;
  virtual void OnActiveAreaEnter() = 0;
  virtual void OnActiveAreaExit() = 0;

 protected:
  ~ISpatialActor2D() = default;
};

struct AABB2D {
  Rect rect;
  Ref<Component> actor;
};

// An actor's rectangle, as its layout gives it.
class SpatialDataHolder final : public Component {
 public:
  static constexpr const char* NAME = "spatial_data";
  static constexpr const char* SHORT_FIELD = "aabb";
  static void Fields(auto& field) { field("aabb", &SpatialDataHolder::camera_space_aabb); }

  Rect camera_space_aabb;
};

class SpatialDatabase2D {
 public:
  virtual ~SpatialDatabase2D() = default;
  void Insert(const AABB2D& entry) { DoInsert(entry); }
  void QueryArea(Rect area, std::vector<AABB2D>& found) const { DoQueryPointsInArea(area, found); }

 private:
  virtual void DoInsert(const AABB2D& entry) = 0;
  virtual void DoQueryPointsInArea(Rect area, std::vector<AABB2D>& found) const = 0;
};

class NaiveRectList2D final : public SpatialDatabase2D {
 private:
  void DoInsert(const AABB2D& entry) override;
  void DoQueryPointsInArea(Rect area, std::vector<AABB2D>& found) const override;  // touching is not enough

  std::vector<AABB2D> storage;
};

class SpatialChoreographer2D : public Component {
 public:
  static constexpr float AREA_CHANGE_THRESHOLD_SQR = 0.0001f;

  void Register(ISpatialActor2D& actor);  // it hears of the area when that changes next
  void ForceUpdate() { last_area = {}; }
  virtual Rect GetCurrentActiveArea() const = 0;

  void Update() override;

  std::unique_ptr<SpatialDatabase2D> db;
  std::unique_ptr<ISpace2D> space;

 private:
  struct Actor {
    bool operator<(const Actor& other) const { return id < other.id; }
    std::int32_t id;
    Ref<Component> component;
  };
  using Actors = std::vector<Actor>;  // sorted

  bool ActiveAreaHasChanged(Rect area) const;
  void ActorsFindInArea(Rect area);
  void ActorsNotifyExited() { Notify(last_query_actors, curr_query_actors, &ISpatialActor2D::OnActiveAreaExit); }
  void ActorsNotifyEntered() { Notify(curr_query_actors, last_query_actors, &ISpatialActor2D::OnActiveAreaEnter); }
  void ActorsSwapBuffers();
  void Notify(const Actors& those, const Actors& but_not, void (ISpatialActor2D::*notice)());

  Rect last_area;
  Actors last_query_actors, curr_query_actors, query_actors_buf;
  std::vector<AABB2D> query_buf;
};

// Adds up how long something takes, in seconds of real time.
struct ProfilingStopwatch {
  void Stop(double explicit_start_time);

  double average = 0;
  double total = 0;
  int times = 0;
};

}  // namespace game
