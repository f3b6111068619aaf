#include "engine/device/speakers.h"

#include <SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <mutex>
#include <string>
#include <utility>

#include "engine/device/audio.h"

namespace engine {
namespace {

constexpr float LOUDEST = 29200;               // 1 dB below what is cut off
constexpr float RECOVERY = 3.0f / AUDIO_RATE;  // of the limiter, a frame
constexpr int RECOVERY_DELAY = AUDIO_RATE / 40;
constexpr Uint32 MILLISECONDS_BETWEEN_TRIES = 2000;

// The sound thread reads the voices under the lock.
struct Mixer {
  std::mutex lock;
  std::vector<std::shared_ptr<Voice>> voices;
  std::vector<float> sums;
  Limiter limiter;
  SDL_AudioDeviceID device = 0;
  std::string driver;
  Uint32 last_try = 0;
  bool is_on = false;
  bool is_paused = false, is_away = false, was_silent = false;
  float background_volume = 1;

  void Mix(std::span<std::int16_t> out) {
    sums.assign(out.size(), 0);
    const std::lock_guard guard(lock);
    const bool is_silent = is_paused || is_away;
    if (!is_silent || !was_silent) std::erase_if(voices, [this](const auto& voice) { return !voice->AddTo(sums); });
    if (is_silent != std::exchange(was_silent, is_silent)) FadeSums(is_silent);
    limiter.Limit(sums, out.data());
  }

  // A pause begins and ends within one buffer, without a click.
  void FadeSums(bool out) {
    for (std::size_t i = 0; i < sums.size(); ++i) {
      const float share = float(i) / float(sums.size());
      sums[i] *= out ? 1 - share : share;
    }
  }
};
Mixer mixer;

void MixForDevice(void*, Uint8* bytes, int length) {
  mixer.Mix({reinterpret_cast<std::int16_t*>(bytes), std::size_t(length) / sizeof(std::int16_t)});
}

bool OpenDevice() {
  SDL_AudioSpec wanted{};
  wanted.freq = AUDIO_RATE;
  wanted.format = AUDIO_S16SYS;
  wanted.channels = 2;
  wanted.samples = 1024;
  wanted.callback = MixForDevice;
  mixer.device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  if (mixer.device) SDL_PauseAudioDevice(mixer.device, 0);
  return mixer.device != 0;
}

}  // namespace

Voice::Voice(std::unique_ptr<AudioReader> reader, const Settings& settings, float delay)
    : settings(settings), reader_(std::move(reader)), at_(-delay * AUDIO_RATE), volume_(settings.volume) {}

bool Voice::AddTo(std::span<float> sums) {
  if (is_stopped && (at_ < 0 || volume_ < 0.001f)) return false;
  const float wanted = is_stopped ? 0 : settings.volume;
  for (std::size_t i = 0; i < sums.size(); i += 2, at_ += at_ < 0 ? 1 : settings.pitch) {
    if (at_ < 0) continue;
    while (at_ >= double(piece_.size() / 2))
      if (!Read()) return false;
    const std::size_t frame = std::size_t(at_) * 2;
    volume_ += (wanted - volume_) * 0.004f;
    sums[i] += volume_ * piece_[frame];
    sums[i + 1] += volume_ * piece_[frame + 1];
  }
  return true;
}

bool Voice::Read() {
  at_ -= double(piece_.size() / 2);
  piece_ = reader_->Next();
  if (piece_.empty() && settings.loops) {
    reader_->GoBack();
    piece_ = reader_->Next();
  }
  return !piece_.empty();
}

void Limiter::Limit(std::span<const float> sums, std::int16_t* out) {
  frames_.insert(frames_.end(), sums.begin(), sums.end());
  gains_.resize(frames_.size() / 2);
  float next = 1;
  for (std::size_t i = gains_.size(); i-- > 0;) {
    const float peak = std::max(std::abs(frames_[i * 2]), std::abs(frames_[i * 2 + 1]));
    next = gains_[i] = std::min({1.0f, next + 1.0f / AHEAD, LOUDEST / std::max(peak, 1.0f)});
  }
  for (std::size_t i = 0; i < sums.size(); ++i) {
    if (i % 2 == 0) Follow(gains_[i / 2]);
    out[i] = std::int16_t(frames_[i] * gain_);
  }
  frames_.erase(frames_.begin(), frames_.end() - AHEAD * 2);
}

// Follow waits for longer than a wave takes before it turns the sum up again: otherwise it would flatten each one.
void Limiter::Follow(float wanted) {
  if (wanted <= gain_) {
    gain_ = wanted;
    waited_ = 0;
  } else if (++waited_ > RECOVERY_DELAY) {
    gain_ = std::min(gain_ + RECOVERY, wanted);
  }
}

// Without a sound device the system's library writes to the terminal, in many lines, what the game says in one.
class QuietTerminal {
 public:
  QuietTerminal() {
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    if (nowhere < 0) return;
    dup2(nowhere, STDERR_FILENO);
    close(nowhere);
  }
  ~QuietTerminal() {
    if (terminal < 0) return;
    dup2(terminal, STDERR_FILENO);
    close(terminal);
  }

 private:
  const int terminal = dup(STDERR_FILENO);
};

static bool OpenQuietly() {
  const QuietTerminal quiet;
  return SDL_AudioInit(nullptr) == 0 && OpenDevice();
}

bool TurnOnSpeakers() {
  if (mixer.is_on) return true;
  if (!OpenQuietly()) {
    std::fprintf(stderr, "There is no sound: %s\n", SDL_GetError());
    return false;
  }
  mixer.driver = SDL_GetCurrentAudioDriver();
  return mixer.is_on = true;
}

void TurnOffSpeakers() {
  if (!std::exchange(mixer.is_on, false)) return;
  SDL_AudioQuit();
  mixer.device = 0;
  mixer.voices.clear();
}

void Speakers::KeepOn() {
  if (mixer.driver.empty() || !mixer.is_on) return;
  if (mixer.device && SDL_GetAudioDeviceStatus(mixer.device) != SDL_AUDIO_STOPPED) return;
  if (SDL_GetTicks() - mixer.last_try < MILLISECONDS_BETWEEN_TRIES) return;
  mixer.last_try = SDL_GetTicks();
  SDL_AudioQuit();
  mixer.device = 0;
  // What only the mixer holds is a click of a moment ago.
  std::erase_if(mixer.voices, [](const auto& voice) { return voice.use_count() == 1; });
  if (SDL_AudioInit(mixer.driver.c_str()) == 0) OpenDevice();
}

void Speakers::StartRecording() {
  mixer.is_on = true;
}

std::vector<std::int16_t> Speakers::Record(float seconds) {
  std::vector<std::int16_t> frames(std::size_t(std::lround(seconds * AUDIO_RATE)) * 2);
  mixer.Mix(frames);
  return frames;
}

bool Speakers::AreOn() {
  return mixer.is_on;
}

std::shared_ptr<Voice> Speakers::Play(std::unique_ptr<AudioReader> reader, const Voice::Settings& settings,
                                      float delay) {
  auto voice = std::make_shared<Voice>(std::move(reader), settings, delay);
  const std::lock_guard guard(mixer.lock);
  mixer.voices.push_back(voice);
  return voice;
}

void Speakers::Change(Voice& voice, const Voice::Settings& settings) {
  const std::lock_guard guard(mixer.lock);
  voice.settings = settings;
}

void Speakers::Stop(const std::shared_ptr<Voice>& voice) {
  if (!voice) return;
  const std::lock_guard guard(mixer.lock);
  voice->is_stopped = true;
}

void Speakers::SetPaused(bool paused) {
  const std::lock_guard guard(mixer.lock);
  mixer.is_paused = paused;
}

void Speakers::SetAway(bool away) {
  const std::lock_guard guard(mixer.lock);
  mixer.is_away = away;
}

bool Speakers::AreSilent() {
  return mixer.is_paused || mixer.is_away;
}

float Speakers::BackgroundVolume() {
  return mixer.background_volume;
}

void Speakers::SetBackgroundVolume(float volume) {
  mixer.background_volume = volume;
}

}  // namespace engine
