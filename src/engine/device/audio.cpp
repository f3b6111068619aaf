/*
 * Finds and measures sounds, decodes them on demand and plays them through Speakers. Find fills a
 * cache of clips by file; a source asks its clip for samples, wraps them in a reader and hands
 * that to the speakers as a voice. Playing doesn't depend on that voice: LateUpdate moves the
 * source's time by the scene clock and ends or loops the sound by the clip's length. A missing
 * voice therefore means silence, not failure.
 */
#include "engine/device/audio.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/device/speakers.h"
#include "engine/scene/scene.h"

namespace engine {

// Samples are the frames of an effect. Music would fill the memory: it stays as it is in the file, and is decoded while
// it plays.
struct AudioClip::Samples {
  AudioFrames frames;
  std::string music;

  // The pointers given to the readers point at one member but share ownership of the whole
  // Samples, so a sound that is playing outlives its clip.
  static std::unique_ptr<AudioReader> Read(const std::shared_ptr<const Samples>& samples) {
    if (!samples->music.empty()) return ReadVorbis({samples, &samples->music});
    return ReadFrames({samples, &samples->frames});
  }
};

namespace {

constexpr std::size_t LARGEST_FILE = 64 << 20;

float listener_volume = 1;

std::shared_ptr<Voice> Sound(const AudioClip& clip, const Voice::Settings& settings, float delay = 0) {
  const auto samples = clip.Decode();
  auto reader = samples ? AudioClip::Samples::Read(samples) : nullptr;
  return reader ? Speakers::Play(std::move(reader), settings, delay) : nullptr;
}

// Reads the lowest byte first: 44 AC 00 00 in hex is 0xAC44, or 44100. The caller checks that the
// bytes are there.
std::uint64_t Number(std::string_view bytes, std::size_t at, int size) {
  std::uint64_t number = 0;
  for (int i = size - 1; i >= 0; --i)
    number = number << 8 | static_cast<unsigned char>(bytes[at + static_cast<std::size_t>(i)]);
  return number;
}

// WavLength divides the data chunk's size by the bytes of a second.
float WavLength(std::string_view bytes) {
  std::uint64_t bytes_per_second = 0;
  // The chunks begin after the 12 bytes of the RIFF header; each has a name of 4 bytes and a size
  // of 4.
  for (std::size_t at = 12; at + 8 <= bytes.size();) {
    const std::string_view name = bytes.substr(at, 4);
    const std::uint64_t size = Number(bytes, at + 4, 4);
    if (name == "fmt " && at + 20 <= bytes.size()) bytes_per_second = Number(bytes, at + 16, 4);
    if (name == "data" && bytes_per_second)
      return static_cast<float>(static_cast<double>(std::min<std::uint64_t>(size, bytes.size() - at - 8)) /
                                static_cast<double>(bytes_per_second));
    // Chunks are padded to an even length: one of 5 bytes takes 8 + 5 + 1 = 14.
    at += 8 + size + size % 2;
  }
  return 0;
}

// An entry may be null: it stands for a file that was found to be broken.
std::map<std::string, std::unique_ptr<AudioClip>>& Clips() {
  static std::map<std::string, std::unique_ptr<AudioClip>> clips;
  return clips;
}

}  // namespace

AudioClip::AudioClip(std::string path, std::string file, float length)
    : path_(std::move(path)), file_(std::move(file)), length_(length) {}

void AudioClip::DestroyFrom(const std::string& package) {
  std::erase_if(Clips(), [&](const auto& clip) { return clip.first.starts_with(package); });
}

AudioClip* AudioClip::Find(std::string_view path) {
  auto& clips = Clips();
  for (const char* kind : {".ogg", ".wav"}) {
    const std::string file = FindContent("sounds", path, kind);
    // A known broken file gives null here without being read again. Absent files get no entry and
    // are looked for at each call.
    if (const auto known = clips.find(file); known != clips.end()) return known->second.get();
    auto bytes = ReadContent(file, LARGEST_FILE);
    if (!bytes) continue;
    const float length = bytes->starts_with("OggS")   ? VorbisLength(*bytes)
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

// Effects are short and come often, so they are kept.
std::shared_ptr<const AudioClip::Samples> AudioClip::Decode() const {
  // Without speakers this gives what was decoded earlier, or null.
  if (samples_ || !Speakers::AreOn()) return samples_;
  std::string bytes = bytes_.empty() ? ReadContent(file_, LARGEST_FILE).value_or("") : bytes_;
  // Music isn't stored in samples_; each playing gets its own copy of the file's bytes.
  if (bytes.starts_with("OggS")) return std::make_shared<Samples>(Samples{{}, std::move(bytes)});
  AudioFrames frames = DecodeWav(bytes);
  if (!frames.empty()) return samples_ = std::make_shared<Samples>(Samples{std::move(frames), {}});
  ReportOnce(LogKind::Error, "Sound " + path_ + " is broken", file_);
  return nullptr;
}

// The voice, the time and the playing state are not copied. A shared voice would be stopped by
// whichever source is destroyed first.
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
  Speakers::Stop(voice_);
}

void AudioSource::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
}

float AudioSource::HeardVolume() const {
  // A source that ignores the listener follows the background volume instead.
  return is_muted ? 0 : volume_ * (ignores_listener_volume ? Speakers::BackgroundVolume() : listener_volume);
}

void AudioSource::Play(float delay) {
  Stop();
  if (!clip_ || !IsRunning()) return;
  is_playing_ = true;
  // A delay is time below zero: after Play(0.5) the time runs from -0.5 up to 0, where the clip
  // begins.
  time_ = -std::max(delay, 0.0f);
  voice_ = Sound(*clip_, {HeardVolume(), pitch, loops}, std::max(delay, 0.0f));
}

void AudioSource::PlayOneShot(AudioClip& clip, float volume) {
  // The voice isn't kept, so Stop doesn't end it and later changes of volume or pitch don't reach
  // it.
  if (IsRunning()) Sound(clip, {HeardVolume() * std::clamp(volume, 0.0f, 1.0f), pitch, false});
}

void AudioSource::Stop() {
  Speakers::Stop(std::exchange(voice_, nullptr));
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
  if (!is_playing_ || Speakers::AreSilent()) return;
  if (!clip_) return Stop();
  // The delay passes at real speed; pitch counts once the clip has begun. At pitch 2 a frame of
  // 0.1 seconds moves the clip by 0.2.
  time_ += Scenes::Get().clock.unscaled_delta * (time_ < 0 ? 1 : pitch);
  if (time_ >= clip_->Length()) {
    if (!loops) return Stop();
    // The overshoot is kept: 2.5 seconds into a looping clip of 2 seconds becomes 0.5.
    time_ = std::fmod(time_, clip_->Length());
  }
  // The settings are passed on in each update, so fades, muting and the listener's volume act on a
  // sound that is already playing.
  if (voice_) Speakers::Change(*voice_, {HeardVolume(), pitch, loops});
}

float AudioListener::Volume() {
  return listener_volume;
}
void AudioListener::SetVolume(float volume) {
  listener_volume = std::clamp(volume, 0.0f, 1.0f);
}
void AudioListener::SetPaused(bool paused) {
  Speakers::SetPaused(paused);
}

}  // namespace engine
