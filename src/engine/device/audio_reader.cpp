/*
 * Turns sound files into 16-bit stereo samples at the speakers' rate, using SDL for WAV data and
 * conversion and vorbisfile for Ogg Vorbis. WAV data is decoded at once into frames, while Vorbis
 * is decoded piece by piece as it is asked for. Both are then read alike: Next gives samples until
 * it returns an empty span, and GoBack makes the reader ready for another pass.
 */
#include "engine/device/audio_reader.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <utility>

namespace engine {
namespace {

// Converter brings samples to the speakers' rate and channels.
using Converter = std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)>;
// The result holds null if SDL can't convert from this format, so callers check it before use.
Converter ConvertFrom(SDL_AudioFormat format, int channels, long rate) {
  return {SDL_NewAudioStream(format, Uint8(channels), int(rate), AUDIO_S16SYS, 2, AUDIO_RATE), SDL_FreeAudioStream};
}

class FramesReader final : public AudioReader {
 public:
  explicit FramesReader(std::shared_ptr<const AudioFrames> frames) : frames_(std::move(frames)) {}
  std::span<const std::int16_t> Next() override {
    // The first call gives all frames as one span; later ones give nothing until GoBack.
    return std::exchange(is_over_, true) ? std::span<const std::int16_t>() : *frames_;
  }
  void GoBack() override { is_over_ = false; }

 private:
  std::shared_ptr<const AudioFrames> frames_;
  bool is_over_ = false;
};

class VorbisReader final : public AudioReader {
 public:
  explicit VorbisReader(std::shared_ptr<const std::string> bytes) : bytes_(std::move(bytes)) {
    // The file is read straight from bytes_, which must therefore live as long as the reader.
    // Opening it with "rb" means nothing is written through the const_cast.
    std::FILE* file = bytes_->empty() ? nullptr : fmemopen(const_cast<char*>(bytes_->data()), bytes_->size(), "rb");
    if (!file) return;
    is_open_ = ov_open(file, &file_, nullptr, 0) == 0;
    if (!is_open_) {
      // After a failed ov_open the file still belongs to the caller; after a good one ov_clear
      // closes it.
      std::fclose(file);
      return;
    }
    const vorbis_info& info = *ov_info(&file_, -1);
    channels_ = info.channels;
    rate_ = info.rate;
    end_ = ov_pcm_total(&file_, -1);
    // This needs end_ to be set, as the loop is checked against the full length.
    FindLoop();
    converter_ = ConvertFrom(AUDIO_S16SYS, channels_, rate_);
  }
  VorbisReader(const VorbisReader&) = delete;
  ~VorbisReader() override {
    if (is_open_) ov_clear(&file_);
  }

  bool IsGood() const { return converter_ && end_ > 0; }
  float Length() const { return float(double(end_) / double(rate_)); }

  // What the converter holds is used up before more is decoded. It may give nothing after one
  // Decode, hence the loop. The span points into piece_ and is valid until the next call.
  std::span<const std::int16_t> Next() override {
    do {
      const int bytes = SDL_AudioStreamGet(converter_.get(), piece_.data(), int(sizeof piece_));
      if (bytes > 0) return {piece_.data(), std::size_t(bytes) / sizeof piece_[0]};
    } while (Decode());
    return {};
  }
  // Goes back to the loop's start, or to 0 without one, so an intro before it is heard once. The
  // converter isn't cleared, and samples it still holds run on into the next pass.
  void GoBack() override { ov_pcm_seek(&file_, start_); }

 private:
  void FindLoop() {
    const ogg_int64_t start = Comment("LOOPSTART"), length = Comment("LOOPLENGTH");
    // A loop that doesn't fit is ignored. The length is compared with end_ - start because start +
    // length could overflow. With 9000 frames, start 1000 and length 5000 are good and move the
    // end to 6000.
    if (start < 0 || start >= end_ || length <= 0 || length > end_ - start) return;
    start_ = start;
    end_ = start + length;
  }

  ogg_int64_t Comment(const char* name) {
    const char* text = vorbis_comment_query(ov_comment(&file_, -1), name, 0);
    // A comment that is missing or isn't a number stays -1, which FindLoop turns down.
    ogg_int64_t number = -1;
    if (text) std::from_chars(text, text + std::strlen(text), number);
    return number;
  }

  // Decode answers false at the end.
  bool Decode() {
    std::array<char, 4096> samples;
    const ogg_int64_t frame_size = channels_ * 2;
    // Stereo frames take 4 bytes, so 1024 fit at once; with 500 left before the end, only 500 are
    // asked for. This keeps the sound from running past a loop's end.
    const ogg_int64_t frames = std::min(end_ - ov_pcm_tell(&file_), ogg_int64_t(samples.size()) / frame_size);
    if (frames <= 0) return false;
    int part = 0;
    const long bytes =
        ov_read(&file_, samples.data(), int(frames * frame_size), SDL_BYTEORDER == SDL_BIG_ENDIAN, 2, 1, &part);
    if (bytes > 0) SDL_AudioStreamPut(converter_.get(), samples.data(), int(bytes));
    // OV_HOLE reports a gap in the data, after which reading can go on. Other errors end the sound
    // like its proper end.
    return bytes > 0 || bytes == OV_HOLE;
  }

  std::shared_ptr<const std::string> bytes_;
  OggVorbis_File file_;
  bool is_open_ = false;
  int channels_ = 0;
  long rate_ = 1;
  ogg_int64_t start_ = 0, end_ = 0;
  Converter converter_{nullptr, SDL_FreeAudioStream};
  std::array<std::int16_t, 2048> piece_;
};

}  // namespace

AudioFrames DecodeWav(const std::string& bytes) {
  SDL_AudioSpec spec;
  Uint8* samples = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1, &spec, &samples, &size)) return {};
  AudioFrames frames;
  if (const Converter converter = ConvertFrom(spec.format, spec.channels, spec.freq)) {
    // 2 channels of 16 bits make 2 * 16 / 8 = 4 bytes a frame.
    const Uint32 frame_size = Uint32(spec.channels) * SDL_AUDIO_BITSIZE(spec.format) / 8;
    // The converter keeps the last samples back until more come, also when it is flushed.
    const std::vector<Uint8> silence(std::size_t{4096} * frame_size, spec.silence);
    SDL_AudioStreamPut(converter.get(), samples, int(size));
    SDL_AudioStreamPut(converter.get(), silence.data(), int(silence.size()));
    // Makes room for the sound alone: one second becomes AUDIO_RATE frames of 2 samples. The
    // silence added behind it is thus mostly left in the converter.
    frames.resize(std::size_t{size / frame_size} * AUDIO_RATE / std::size_t(spec.freq) * 2);
    const int read = SDL_AudioStreamGet(converter.get(), frames.data(), int(frames.size() * sizeof frames[0]));
    // SDL answers -1 on failure, which becomes an empty result here.
    frames.resize(std::size_t(std::max(read, 0)) / sizeof frames[0]);
  }
  SDL_FreeWAV(samples);
  return frames;
}

std::unique_ptr<AudioReader> ReadFrames(std::shared_ptr<const AudioFrames> frames) {
  return std::make_unique<FramesReader>(std::move(frames));
}

float VorbisLength(const std::string& bytes) {
  // The pointer owns nothing, which spares a copy; the bytes outlive the reader, as it ends with
  // this call.
  const VorbisReader reader({std::shared_ptr<void>(), &bytes});
  return reader.IsGood() ? reader.Length() : 0;
}

std::unique_ptr<AudioReader> ReadVorbis(std::shared_ptr<const std::string> bytes) {
  auto reader = std::make_unique<VorbisReader>(std::move(bytes));
  return reader->IsGood() ? std::move(reader) : nullptr;
}

}  // namespace engine
