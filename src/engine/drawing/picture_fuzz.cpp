// Reads arbitrary bytes as a picture. What the decoder makes must have the size that was found before. Built as the
// record reader's fuzzer, see records/codec_fuzz.cpp.
#include <cstdlib>

#include "engine/drawing/picture.h"
#include "engine/drawing/png.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  const auto [width, height] = engine::EncodedPictureSize(bytes);
  if (width * height > 1 << 20) return 0;  // sound, but slow
  const auto picture = engine::Picture::Decode(bytes);
  if (picture && (picture->width != width || picture->height != height)) std::abort();
  return 0;
}
