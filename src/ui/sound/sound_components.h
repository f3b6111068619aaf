// These components make layouts sound. Sounds are named by their path below content/sounds/.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/device/audio.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"

namespace game {

// ClickSound clicks when its object is pressed and released.
class ClickSound final : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  static constexpr const char* NAME = "click_sound";
  static void Fields(auto& field) {
    field("down", &ClickSound::down);
    field("up", &ClickSound::up);
  }

  static void InitSource();

  std::string down, up;
  inline static Ref<AudioSource> aus;  // for all clicks

  void OnCreated() override { InitSource(); }
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
};

// PlaySoundOnEnable plays when its object is seen: a window goes on and off within a frame while it is set up.
class PlaySoundOnEnable final : public Component {
 public:
  static constexpr const char* NAME = "sound_on_enable";
  static void Fields(auto& field) { field("sound", &PlaySoundOnEnable::sound); }

  std::string sound;

  void OnEnabled() override { is_due = true; }
  void Update() override;

 private:
  bool is_due = false;
};

// AudioSourceLoadingMute keeps its source silent while the world loads and on the title screen.
class AudioSourceLoadingMute final : public Component {
 public:
  static constexpr const char* NAME = "loading_mute";
  static void Fields(auto&) {}

  inline static std::function<bool()> is_world_loading;  // the world says it

  Ref<AudioSource> source;

  void Start() override;
  void Update() override;
};

// BackgroundMusicPlaylist has the tracks for one mode of the game, as layouts that hold an audio source each.
class BackgroundMusicPlaylist final : public Component {
 public:
  enum class Mode : std::int32_t { Idle = 0, M3 = 1, Loading = 2 };

  static constexpr const char* NAME = "playlist";
  static void Fields(auto& field) {
    field("purpose", &BackgroundMusicPlaylist::Purpose);
    field("tracks", &BackgroundMusicPlaylist::prefab_options);
  }

  const std::vector<std::string>& GetPrefabs() const { return prefab_options; }

  Mode Purpose = Mode::Idle;
  std::vector<std::string> prefab_options;
};
constexpr auto NamesOf(BackgroundMusicPlaylist::Mode) {
  return Names("idle", "m3", "loading");
}

}  // namespace game
