// Pictures as the bytes of a file, beside Picture::Decode.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

struct Picture;

std::string EncodePng(const Picture& picture);  // empty for a picture without pixels
// EncodedPictureSize gives width and height as a PNG or JPEG file announces them, without decoding it; 0 for anything
// else.
std::pair<std::int64_t, std::int64_t> EncodedPictureSize(std::string_view bytes);

}  // namespace engine
