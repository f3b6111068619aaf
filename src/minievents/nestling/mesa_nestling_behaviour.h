// The scene in the nestling's window: a bird that flies from leaf to leaf up a tree, to the nest where its mother
// waits, and falls when it has no feathers left. It knows no rules; the window says where the bird is and what it does.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/scroll_view.h"
#include "engine/scene/component.h"
#include "world/locations/visual_path.h"

namespace game {

// MesaNestlingPath is one flight of the bird. It lies on the object of its VisualPath, whose turn is that of the bird.
class MesaNestlingPath final : public Component {
 public:
  static constexpr const char* NAME = "nestling_path";
  static void Fields(auto& field) {
    field("scroll", &MesaNestlingPath::scroll_normalized_position);
    field("leaf", &MesaNestlingPath::target_leaf);
  }
  VisualPath& visual_path() const { return *Owner().Get<VisualPath>(); }
  void Rebind(const CloneMap& copy) override { target_leaf = copy(target_leaf); }

  float scroll_normalized_position = 0;  // at which the tree shows it
  Ref<SceneObject> target_leaf;          // gives way under the bird; may be none
};

class MesaNestlingBehaviour final : public Component {
 public:
  static constexpr const char* NAME = "nestling_scene";
  static void Fields(auto& field) {
    field("nestling", &MesaNestlingBehaviour::nestling);
    field("mother", &MesaNestlingBehaviour::veraz_nestling);
    field("mother_place", &MesaNestlingBehaviour::veraz_nestling_position);
    field("scroll_view", &MesaNestlingBehaviour::scroll_rect);
    field("fall", &MesaNestlingBehaviour::nestling_fall);
    field("nest_front", &MesaNestlingBehaviour::nest_front);
    field("nest_front_place", &MesaNestlingBehaviour::nest_front_in_scroll);
    field("paths", &MesaNestlingBehaviour::paths);
  }

  // Animations for the window's routines to await.
  Task<void> Follow();  // to the next leaf
  Task<void> Hug();     // at home
  Task<void> Fall();    // back to the foot of the tree
  void Focus();         // the tree shows the flight just done
  Task<void> ScrollFocusOnProgress(float scroll_target_position, float scroll_duration);

  int Home() const { return int(paths.size()); }
  int nestling_current_path = 0;  // the one before the bird; Home: there is none
  Ref<SceneObject> nestling, veraz_nestling;

  void Start() override;
  void Update() override { PlaceBirds(); }
  void LateUpdate() override { PlaceBirds(); }
  void Rebind(const CloneMap& copy) override;

 private:
  int Last() const { return int(paths.size()) - 1; }
  MesaNestlingPath& Path(int index) const { return *paths.at(std::size_t(index)); }
  void PlaceBirds();
  void PlaceBird(SceneObject& bird, const VisualPath& path, Vec3 point) const;
  Task<void> NestlingFly(Ref<VisualPath> path);
  Task<void> NestlingRotate(Quat from, Quat to, float duration);
  Task<void> ShowBlackoutLater(float wait);
  void BuildFall();

  Ref<VisualPath> veraz_nestling_position, nestling_fall;
  Ref<ScrollView> scroll_rect;
  Ref<SceneObject> nest_front, nest_front_in_scroll, shadow, blackout;
  std::vector<Ref<MesaNestlingPath>> paths;  // from the foot to the top
  bool is_follow = false;                    // a flight moves the bird
};

}  // namespace game
