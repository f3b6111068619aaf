// Sounds: clips, the sources that play them, and the listener through which everything is heard.
//
// A source keeps its own time on the scene's clock, so that sounds begin and end the same with and without
// speakers.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/component.h"

namespace engine {

// AudioClip is a sound below content/sounds/, an Ogg Vorbis or WAV file.
class AudioClip final : public Object {
 public:
  static AudioClip* Find(std::string_view path);        // none if it is absent; one that is broken is reported once
  static void DestroyFrom(const std::string& package);  // those whose file lies in it

  const std::string& Path() const { return path_; }
  float Length() const { return length_; }  // seconds

  struct Samples;
  std::shared_ptr<const Samples> Decode() const;  // none without speakers

 private:
  AudioClip(std::string path, std::string file, float length);
  std::string path_, file_;
  std::string bytes_;  // of a packed file, which may be closed before the sound is heard
  float length_;
  mutable std::shared_ptr<const Samples> samples_;
};

struct Voice;

class AudioSource : public Component {
 public:
  static constexpr const char* NAME = "audio_source";
  static constexpr const char* SHORT_FIELD = "clip";
  static void Fields(auto& field) {
    field("clip", &AudioSource::ClipPath, &AudioSource::SetClipPath);
    field("volume", &AudioSource::Volume, &AudioSource::SetVolume);
    field("pitch", &AudioSource::pitch);
    field("loop", &AudioSource::loops);
    field("mute", &AudioSource::is_muted);
    field("priority", &AudioSource::priority);
    field("plays", &AudioSource::plays_on_awake);
    field("ignores_listener_volume", &AudioSource::ignores_listener_volume);
  }

  AudioSource() = default;
  AudioSource(const AudioSource& other);
  ~AudioSource() override;

  AudioClip* Clip() const { return clip_.Get(); }
  void SetClip(AudioClip* clip) { clip_ = clip; }
  std::string ClipPath() const { return clip_ ? clip_->Path() : std::string(); }
  void SetClipPath(const std::string& path) { clip_ = AudioClip::Find(path); }
  float Volume() const { return volume_; }
  void SetVolume(float volume);  // clamped to 0..1: fades may overshoot

  void Play(float delay = 0);                           // from the start
  void PlayOneShot(AudioClip& clip, float volume = 1);  // beside whatever else it plays
  void Stop();
  bool IsPlaying() const { return is_playing_; }
  float Time() const { return time_; }  // of the clip; below 0 while the delay lasts

  float pitch = 1;
  bool loops = false;
  bool is_muted = false;
  int priority = 128;  // kept for those who set it: nothing is ever dropped here
  bool plays_on_awake = true;
  bool ignores_listener_volume = false;

  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;

 private:
  float HeardVolume() const;

  Ref<AudioClip> clip_;
  float volume_ = 1;
  float time_ = 0;
  bool is_playing_ = false;
  std::shared_ptr<Voice> voice_;
};

class AudioListener : public Component {
 public:
  static constexpr const char* NAME = "audio_listener";
  static void Fields(auto&) {}

  // Volume and pause are for everything that is heard, whichever listener is on.
  static float Volume();
  static void SetVolume(float volume);
  static void SetPaused(bool paused);
};

// TurnOnSpeakers lets the sounds be heard: tests and headless runs leave it out and are silent. It answers false if the
// machine has no sound.
bool TurnOnSpeakers();
void TurnOffSpeakers();

}  // namespace engine
