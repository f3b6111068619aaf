// AudioReader gives the frames of a sound one piece after the other, as the speakers take them: left and right in turn,
// AUDIO_RATE times a second.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

constexpr int AUDIO_RATE = 44100;

class AudioReader {
 public:
  virtual ~AudioReader() = default;
  virtual std::span<const std::int16_t> Next() = 0;  // empty at the end
  virtual void GoBack() = 0;                         // to where the sound repeats from
};

using AudioFrames = std::vector<std::int16_t>;
AudioFrames DecodeWav(const std::string& bytes);  // none if it is broken
std::unique_ptr<AudioReader> ReadFrames(std::shared_ptr<const AudioFrames> frames);

// An Ogg Vorbis file says with the comments LOOPSTART and LOOPLENGTH, in samples, which part of it repeats. It ends
// with that part. So a piece of music begins again while its last notes ring: the part starts where they have faded
// away.
float VorbisLength(const std::string& bytes);  // in seconds; 0: it is broken

// ReadVorbis decodes as it goes. None if the file is broken.
std::unique_ptr<AudioReader> ReadVorbis(std::shared_ptr<const std::string> bytes);

}  // namespace engine
