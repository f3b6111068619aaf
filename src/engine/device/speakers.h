// Speakers mix the voices and let them be heard (TurnOnSpeakers in audio.h). Tests and headless runs are silent.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/device/audio_reader.h"

namespace engine {

// Voice is one sound while it is played.
struct Voice {
  struct Settings {
    float volume = 1, pitch = 1;
    bool loops = false;
  };

  Voice(std::unique_ptr<AudioReader> reader, const Settings& settings, float delay);

  bool AddTo(std::span<float> sums);  // false once it is over

  Settings settings;
  bool is_stopped = false;  // it fades within a moment

 private:
  bool Read();

  std::unique_ptr<AudioReader> reader_;
  std::span<const std::int16_t> piece_;
  double at_;     // in frames of the piece; below 0 while the delay lasts
  float volume_;  // follows the one wanted: a leap would click
};

// Limiter turns a sum that is too loud down and soon up again. It looks ahead, so that no wave is cut off: what it
// gives is two milliseconds late.
class Limiter {
 public:
  void Limit(std::span<const float> sums, std::int16_t* out);

 private:
  static constexpr std::size_t AHEAD = 88;

  void Follow(float wanted);

  std::vector<float> frames_ = std::vector<float>(AHEAD * 2);
  std::vector<float> gains_;
  float gain_ = 1;
  int waited_ = 0;  // frames
};

class Speakers {
 public:
  static void KeepOn();  // once a frame: after the system's sound server has ended, it is looked for until it is back

  // A recording takes the place of the speakers: whoever makes it asks for the sound of each frame.
  static void StartRecording();
  static std::vector<std::int16_t> Record(float seconds);

  static bool AreOn();
  static std::shared_ptr<Voice> Play(std::unique_ptr<AudioReader> reader, const Voice::Settings& settings, float delay);
  static void Change(Voice& voice, const Voice::Settings& settings);
  static void Stop(const std::shared_ptr<Voice>& voice);

  static void SetPaused(bool paused);
  static void SetAway(bool away);  // who has left the game hears nothing
  static bool AreSilent();         // for either reason: all sounds wait

  static float BackgroundVolume();  // of the sources that ignore the listener's
  static void SetBackgroundVolume(float volume);
};

}  // namespace engine
