#include "engine/device/audio.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <mutex>
#include <vector>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/scene/scene.h"

namespace engine {

struct AudioClip::Samples {
  std::vector<std::int16_t> frames;  // left and right in turn
};

// Voice is what the sound thread plays. The mixer's lock guards it.
struct Voice {
  std::shared_ptr<const AudioClip::Samples> samples;
  double at = 0;  // frames
  float volume = 1, pitch = 1;
  bool loops = false;
};

namespace {

constexpr int RATE = 44100;
constexpr std::size_t LARGEST_FILE = 64 << 20;

struct Mixer {
  std::mutex lock;
  std::vector<std::shared_ptr<Voice>> voices;
  bool is_on = false;
  bool is_paused = false;
};
Mixer mixer;
float listener_volume = 1;

// AddVoice adds one voice to the sums; it answers false once the voice is over.
bool AddVoice(Voice& voice, std::vector<float>& sums) {
  const auto& frames = voice.samples->frames;
  const auto count = static_cast<double>(frames.size() / 2);
  if (count == 0) return false;
  for (std::size_t i = 0; i < sums.size(); i += 2, voice.at += voice.pitch) {
    if (voice.at < 0) continue;
    if (voice.at >= count) {
      if (!voice.loops) return false;
      voice.at = std::fmod(voice.at, count);
    }
    const std::size_t frame = static_cast<std::size_t>(voice.at) * 2;
    sums[i] += voice.volume * frames[frame];
    sums[i + 1] += voice.volume * frames[frame + 1];
  }
  return true;
}

void Mix(void*, Uint8* bytes, int length) {
  static std::vector<float> sums;
  auto* out = reinterpret_cast<std::int16_t*>(bytes);
  const std::size_t count = static_cast<std::size_t>(length) / sizeof *out;
  sums.assign(count, 0);
  std::lock_guard guard(mixer.lock);
  if (!mixer.is_paused) std::erase_if(mixer.voices, [](const auto& voice) { return !AddVoice(*voice, sums); });
  for (std::size_t i = 0; i < count; ++i) out[i] = static_cast<std::int16_t>(std::clamp(sums[i], -32768.0f, 32767.0f));
}

std::shared_ptr<Voice> Sound(const AudioClip& clip, float volume, float pitch, bool loops, float delay) {
  auto samples = clip.Decode();
  if (!samples) return nullptr;
  auto voice = std::make_shared<Voice>(Voice{std::move(samples), -delay * RATE, volume, pitch, loops});
  std::lock_guard guard(mixer.lock);
  mixer.voices.push_back(voice);
  return voice;
}

void Silence(const std::shared_ptr<Voice>& voice) {
  if (!voice) return;
  std::lock_guard guard(mixer.lock);
  std::erase(mixer.voices, voice);
}

std::uint64_t Number(std::string_view bytes, std::size_t at, int size) {
  std::uint64_t number = 0;
  for (int i = size - 1; i >= 0; --i)
    number = number << 8 | static_cast<unsigned char>(bytes[at + static_cast<std::size_t>(i)]);
  return number;
}

// OggLength divides the position of the last page by the rate in the first one.
float OggLength(std::string_view bytes) {
  const std::size_t head = bytes.find("\x01vorbis");
  const std::size_t last = bytes.rfind("OggS");
  if (head == bytes.npos || head + 16 > bytes.size() || last + 14 > bytes.size()) return 0;
  const std::uint64_t rate = Number(bytes, head + 12, 4);
  return rate ? static_cast<float>(static_cast<double>(Number(bytes, last + 6, 8)) / static_cast<double>(rate)) : 0;
}

// WavLength divides the data chunk's size by the bytes of a second.
float WavLength(std::string_view bytes) {
  std::uint64_t bytes_per_second = 0;
  for (std::size_t at = 12; at + 8 <= bytes.size();) {
    const std::string_view name = bytes.substr(at, 4);
    const std::uint64_t size = Number(bytes, at + 4, 4);
    if (name == "fmt " && at + 20 <= bytes.size()) bytes_per_second = Number(bytes, at + 16, 4);
    if (name == "data" && bytes_per_second)
      return static_cast<float>(static_cast<double>(std::min<std::uint64_t>(size, bytes.size() - at - 8)) /
                                static_cast<double>(bytes_per_second));
    at += 8 + size + size % 2;
  }
  return 0;
}

std::map<std::string, std::unique_ptr<AudioClip>>& Clips() {
  static std::map<std::string, std::unique_ptr<AudioClip>> clips;
  return clips;
}

}  // namespace

bool TurnOnSpeakers() {
  if (mixer.is_on) return true;
  if (Mix_OpenAudio(RATE, AUDIO_S16SYS, 2, 1024) != 0) {
    Report(LogKind::Warning, std::string("There is no sound: ") + Mix_GetError());
    return false;
  }
  Mix_HookMusic(Mix, nullptr);
  return mixer.is_on = true;
}

void TurnOffSpeakers() {
  if (!std::exchange(mixer.is_on, false)) return;
  Mix_HookMusic(nullptr, nullptr);
  Mix_CloseAudio();
  mixer.voices.clear();
}

AudioClip::AudioClip(std::string path, std::string file, float length)
    : path_(std::move(path)), file_(std::move(file)), length_(length) {}

void AudioClip::DestroyFrom(const std::string& package) {
  std::erase_if(Clips(), [&](const auto& clip) { return clip.first.starts_with(package); });
}

AudioClip* AudioClip::Find(std::string_view path) {
  auto& clips = Clips();
  for (const char* kind : {".ogg", ".wav"}) {
    const std::string file = FindContent("sounds", path, kind);
    if (const auto known = clips.find(file); known != clips.end()) return known->second.get();
    auto bytes = ReadContent(file, LARGEST_FILE);
    if (!bytes) continue;
    const float length = bytes->starts_with("OggS")   ? OggLength(*bytes)
                         : bytes->starts_with("RIFF") ? WavLength(*bytes)
                                                      : 0;
    if (length <= 0) ReportOnce(LogKind::Error, "Sound " + std::string(path) + " is broken", file);
    auto& clip = clips[file];
    if (length > 0) clip.reset(new AudioClip(std::string(path), file, length));
    if (clip && IsPacked(file)) clip->bytes_ = *std::move(bytes);
    return clip.get();
  }
  return nullptr;
}

std::shared_ptr<const AudioClip::Samples> AudioClip::Decode() const {
  if (samples_ || !mixer.is_on) return samples_;
  SDL_RWops* source = bytes_.empty() ? SDL_RWFromFile(file_.c_str(), "rb")
                                     : SDL_RWFromConstMem(bytes_.data(), static_cast<int>(bytes_.size()));
  Mix_Chunk* chunk = Mix_LoadWAV_RW(source, 1);
  if (!chunk) {
    ReportOnce(LogKind::Error, "Sound " + path_ + " is broken: " + Mix_GetError(), file_);
    return nullptr;
  }
  auto samples = std::make_shared<Samples>();
  samples->frames.resize(chunk->alen / sizeof(std::int16_t));
  std::memcpy(samples->frames.data(), chunk->abuf, samples->frames.size() * sizeof(std::int16_t));
  Mix_FreeChunk(chunk);
  return samples_ = samples;
}

AudioSource::AudioSource(const AudioSource& other)
    : Component(other),
      pitch(other.pitch),
      loops(other.loops),
      is_muted(other.is_muted),
      priority(other.priority),
      plays_on_awake(other.plays_on_awake),
      ignores_listener_volume(other.ignores_listener_volume),
      clip_(other.clip_),
      volume_(other.volume_) {}

AudioSource::~AudioSource() {
  Silence(voice_);
}

void AudioSource::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
}

float AudioSource::HeardVolume() const {
  return is_muted ? 0 : volume_ * (ignores_listener_volume ? 1 : listener_volume);
}

void AudioSource::Play(float delay) {
  Stop();
  if (!clip_ || !IsRunning()) return;
  is_playing_ = true;
  time_ = -std::max(delay, 0.0f);
  voice_ = Sound(*clip_, HeardVolume(), pitch, loops, std::max(delay, 0.0f));
}

void AudioSource::PlayOneShot(AudioClip& clip, float volume) {
  if (IsRunning()) Sound(clip, HeardVolume() * std::clamp(volume, 0.0f, 1.0f), pitch, false, 0);
}

void AudioSource::Stop() {
  Silence(std::exchange(voice_, nullptr));
  is_playing_ = false;
  time_ = 0;
}

void AudioSource::OnEnabled() {
  if (plays_on_awake) Play();
}

void AudioSource::OnDisabled() {
  Stop();
}

void AudioSource::LateUpdate() {
  if (!is_playing_ || mixer.is_paused) return;
  if (!clip_) return Stop();
  time_ += Scenes::Get().clock.unscaled_delta * (time_ < 0 ? 1 : pitch);
  if (time_ >= clip_->Length()) {
    if (!loops) return Stop();
    time_ = std::fmod(time_, clip_->Length());
  }
  if (!voice_) return;
  std::lock_guard guard(mixer.lock);
  voice_->volume = HeardVolume();
  voice_->pitch = pitch;
  voice_->loops = loops;
}

float AudioListener::Volume() {
  return listener_volume;
}
void AudioListener::SetVolume(float volume) {
  listener_volume = std::clamp(volume, 0.0f, 1.0f);
}
void AudioListener::SetPaused(bool paused) {
  std::lock_guard guard(mixer.lock);
  mixer.is_paused = paused;
}

}  // namespace engine
