// ObjectAnimation has clips for each state of a location object: how it looks in it, comes into it, answers a tap and
// goes. Its clip player runs only while there is something to play, so that a house full of them costs nothing.
#pragma once

#include <string>
#include <vector>

#include "engine/base/task.h"
#include "world/locations/lazy_vfx.h"

namespace engine {
class ClipPlayer;
enum class Culling;
}  // namespace engine

namespace game {

struct ObjectState {
  using Clips = std::vector<std::string>;  // by path below content/animations/

  std::string name;
  Clips idle, click, spawn, destroy;
  LazyVFX spawn_vfx, destroy_vfx;
};

bool ReadValue(const Data& data, const FieldScope& scope, ObjectState& value);
Data WriteValue(const FieldScope& scope, const ObjectState& value);

class ObjectAnimation final : public Component {
 public:
  enum class VFX { SPAWN = 0, DESTROY = 1 };

  static constexpr const char* NAME = "object_animation";
  static void Fields(auto& field) {
    field("states", &ObjectAnimation::states);
    field("default_state", &ObjectAnimation::default_state);
  }

  // Each plays the clips of the present state, and nothing in a state that it does not have.
  void PlayIdle();
  void PlayClick();
  void PlaySpawn();
  void PlayDestroy();  // without clips the object is hidden at once
  void Play(const ObjectState::Clips& clips);

  int GetState() const;  // that of the nearest location object
  LazyVFX* GetVFX();     // of what plays
  bool HaveVFX();
  bool IsAtRest() const;  // it has played, and does not now

  void OnCreated() override;
  void OnEnabled() override;
  void Start() override;

  std::vector<ObjectState> states;
  int default_state = 0;

 private:
  ObjectState* CurrentState();
  ObjectState* BeginPlaying();
  void EnablePlayer();
  void Queue(const ObjectState::Clips& clips);
  void UpdatePlayState();
  Task<void> WatchPlayback();
  void SetCulling(Culling culling) const;

  VFX current_vfx_type = VFX::SPAWN;
  Ref<ClipPlayer> player;
  Routine play;
  bool is_watcher_due = false;  // it can run only while the object is active
};

}  // namespace game
