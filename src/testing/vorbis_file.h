// VorbisFile makes an Ogg Vorbis file of samples between -1 and 1, with one channel.
#pragma once

#include <map>
#include <string>
#include <vector>

namespace engine {

std::string VorbisFile(const std::vector<float>& samples, int rate, const std::map<std::string, std::string>& comments);

}  // namespace engine
