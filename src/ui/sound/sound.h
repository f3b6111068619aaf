// Sound plays the game's sounds: short effects at a place, and music and ambience that fade into each other.
//
// Effects and music have a switch of their own; nothing plays before ApplySettings has turned one on.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/device/audio.h"

namespace game {

// GlobalAudioListenerGuard marks the object whose listener hears.
class GlobalAudioListenerGuard final : public Component {};

class Sound {
 public:
  enum class Kind : std::int32_t { SFX = 0, Music = 1 };

  struct ActiveSound {
    void SetVolume(float v);  // as a share of its highest

    Kind kind = Kind::SFX;
    Ref<AudioSource> aus;
    float release_stamp = 0;  // game time after which it stops; 0: never
    std::string prefab;       // empty for a clip that was played directly
    float fade_in_time = 0;   // game time at which the fade ends
    float fade_out_time = 0;
    float max_volume = 1;
    std::function<void()> on_stop;
  };

  static void Init();  // one listener hears, all others are off
  static void FullMute(bool mute);
  static void ApplySettings(bool enable_music, bool enable_sfx);
  static void Tick(float time);  // once a frame, with the game time

  // Effects. The third start of one sound within a moment is dropped.
  static void PlayOnceAt(const std::string& prefab, Vec3 position = {});
  static void PlayOnceAt(const AudioClipLink& link, Vec3 position, const std::string& prefab = {});
  static void PlayOnceAt(AudioClip& clip, Vec3 position, const std::string& prefab = {});

  // Music and loops; false if nothing plays. An asset that does not exist throws.
  static bool Play(const std::string& prefab, bool is_loop, float start_vol, float fade_time, float delay = 0,
                   Kind kind = Kind::Music);
  static bool PlayMusic(const std::string& prefab, bool is_loop, float start_vol, float fade_time, float delay = 0) {
    return Play(prefab, is_loop, start_vol, fade_time, delay, Kind::Music);
  }
  static bool PlayAmbientMusic(const std::string& prefab, float crossfade_time_in = 3.5f,
                               float crossfade_time_out = 2.5f, float crossfade_start_volume = 0.1f,
                               bool loop_track = true) {
    return Play(prefab, loop_track, crossfade_start_volume, crossfade_time_in, crossfade_time_out, Kind::SFX);
  }
  static void SwitchBackgroundMusic(const std::string& prefab, float crossfade_time_in = 3.5f,
                                    float crossfade_time_out = 2.5f, float crossfade_start_volume = 0.1f,
                                    bool loop_track = true);
  static void QuickSwitchBackgroundMusic(const std::string& prefab, bool loop = true) {
    SwitchBackgroundMusic(prefab, 0.2f, 0.2f, 0.1f, loop);
  }
  static void SwitchAmbientMusic(const std::string& prefab, float crossfade_time_in = 3.5f,
                                 float crossfade_time_out = 2.5f, float crossfade_start_volume = 0.1f,
                                 bool loop_track = true);
  static void StopAmbientMusic(float crossfade_time_out = 2.5f);
  static void StopFadeOut(const std::string& prefab, float fade_time);
  static ActiveSound* GetActiveSound(const std::string& prefab);
  static void StopSoundAt(int index);
  static void StopAll();

  static const std::string& current_background_music() { return background_music; }
  static const std::string& current_ambient_music() { return ambient_music; }

  inline static bool is_muted = false;
  inline static float curr_time = 0;
  inline static float tick_delta = 0;
  inline static bool enable_music = false;
  inline static bool enable_sfx = false;
  inline static std::vector<ActiveSound> active_sounds;

 private:
  static int CountStarts(const AudioClip& clip, const std::string& prefab);  // a moment ago
  static void SwitchTrack(std::string& track, const std::string& prefab, float time_in, float time_out,
                          float start_volume, bool loop_track);
  static void Fade(ActiveSound& sound);

  inline static std::string background_music, ambient_music;
};

}  // namespace game
