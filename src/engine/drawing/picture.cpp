/*
 * Turns PNG, JPEG and SVG data into pixels multiplied by alpha, and such pixels back into PNG.
 * Decoding reads the announced size first, refuses what is too large or has too many scans, drops
 * a PNG's extra chunks, and only then lets SDL_image unpack the rest. Surfaces hold colours that
 * aren't multiplied, so FromSurface multiplies on the way in and ToSurface divides on the way out.
 * Resizing works on the multiplied pixels directly.
 */
#include "engine/drawing/picture.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>

#include "engine/drawing/png.h"

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

constexpr int LONGEST_SIDE = 8192;

// The caller makes sure that all the bytes are there. The cast keeps a byte above 127 from turning
// negative and setting the higher bits; the bytes 1 and 2 give 258.
unsigned BigEndian(std::string_view bytes, std::size_t at, int count) {
  unsigned value = 0;
  for (int i = 0; i < count; ++i) value = value << 8 | std::uint8_t(bytes[at + std::size_t(i)]);
  return value;
}

constexpr std::string_view PNG_START = "\x89PNG\r\n\x1a\n";
// The length is given because the text begins with zeros, where a plain literal would end.
constexpr std::string_view PNG_HEADER{"\0\0\0\rIHDR", 8};

// HeaderSize tells the size that the decoder will find, before memory is spent on it; 0 x 0 if the file is neither PNG
// nor JPEG, or if its beginning can be read in two ways.
std::pair<unsigned, unsigned> HeaderSize(std::string_view bytes) {
  // 24 bytes hold the signature, the first chunk's length and name, and the two sides of 4 bytes
  // each, so both reads below stay inside.
  const bool is_png = bytes.size() >= 24 && bytes.starts_with(PNG_START) && bytes.substr(8, 8) == PNG_HEADER;
  if (is_png) return {BigEndian(bytes, 16, 4), BigEndian(bytes, 20, 4)};
  if (!bytes.starts_with("\xff\xd8")) return {0, 0};
  // The furthest byte read in a round is at + 8, the end of a frame's width.
  for (std::size_t at = 2; at + 9 < bytes.size() && std::uint8_t(bytes[at]) == 0xff;) {
    const unsigned marker = std::uint8_t(bytes[at + 1]);
    if (marker == 0xff) {  // any number of them may fill the gap between two segments
      ++at;
      continue;
    }
    // These three markers lie among the frame markers but begin no frame. In a frame the height
    // comes before the width, hence the swapped offsets.
    const bool is_frame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
    if (is_frame) return {BigEndian(bytes, at + 7, 2), BigEndian(bytes, at + 5, 2)};
    const unsigned length = BigEndian(bytes, at + 2, 2);
    // Markers without a length can't be stepped over, so the search gives up there. A length
    // counts its own two bytes but not the marker's: 16 moves on by 18.
    const bool has_length = marker >= 0xc0 && (marker < 0xd0 || marker > 0xd9);
    if (!has_length || length < 2) return {0, 0};
    at += 2 + length;
  }
  return {0, 0};
}

// A PNG's texts and profiles unpack to a thousand times their size, and aren't drawn.
std::string WithoutExtras(std::string_view png) {
  std::string drawn(PNG_START);
  for (std::size_t at = PNG_START.size(); at + 12 <= png.size();) {
    // A chunk has 12 bytes around its data: length, name and checksum. If it claims more than is
    // left, substr cuts it short and the loop ends.
    const std::size_t size = 12 + std::size_t(BigEndian(png, at, 4));
    const std::string_view chunk = png.substr(at, size), name = chunk.substr(4, 4);
    // A small first letter marks a chunk that a decoder may ignore. tRNS is one of them, but it
    // holds transparency and so changes what is drawn.
    const bool is_extra = name[0] & 0x20;
    if (!is_extra || name == "tRNS") drawn += chunk;
    at += size;
  }
  return drawn;
}

// Each scan of a JPEG goes over the whole picture, and may take no more than a few bytes.
bool HasTooManyScans(std::string_view jpeg) {
  constexpr int MOST_SCANS = 100;
  int scans = 0;
  // The two bytes count wherever they stand, even inside another segment such as an embedded
  // preview.
  for (std::size_t at = 0; (at = jpeg.find("\xff\xda", at)) != jpeg.npos; ++at) ++scans;
  return scans > MOST_SCANS;
}

std::uint32_t Multiplied(std::uint32_t pixel) {
  const std::uint32_t alpha = pixel >> 24;
  if (alpha == 255) return pixel;
  // Adding 127 rounds to the nearest value: 200 at alpha 128 becomes 25727 / 255 = 100.
  const auto channel = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

std::uint32_t Divided(std::uint32_t pixel) {
  const std::uint32_t alpha = pixel >> 24;
  // Alpha 0 would be a division by zero, and opaque pixels stay as they are.
  if (alpha == 255 || alpha == 0) return pixel;
  const auto channel = [&](int shift) {
    // A colour may be larger than its alpha where light was added; without the limit it would
    // spill into the next channel.
    return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
  };
  return alpha << 24 | channel(16) | channel(8) | channel(0);
}

// Resize brings a row of pixels, or a column, to another length: it averages what becomes one pixel, or blends between
// two.
void Resize(const std::uint32_t* from, int step, int count, std::uint32_t* to, int to_step, int to_count) {
  const float ratio = float(count) / float(to_count), reach = std::max(ratio, 1.f);
  for (int i = 0; i < to_count; ++i) {
    // Each new pixel covers a stretch of old ones, at least one wide. From 4 to 2, pixel 0
    // averages 0 to 2; from 2 to 4, pixel 1 covers 0.25 to 1.25 and takes 0.75 of the first and
    // 0.25 of the second.
    const float middle = (float(i) + 0.5f) * ratio;
    const float begin = middle - reach / 2, end = middle + reach / 2;
    float sum[4] = {}, weight = 0;
    for (int at = int(std::floor(begin)); float(at) < end; ++at) {
      const float part = std::min(end, float(at + 1)) - std::max(begin, float(at));
      // Beyond either end the outermost pixel is repeated, so borders don't fade.
      const std::uint32_t pixel = from[std::clamp(at, 0, count - 1) * step];
      for (int c = 0; c < 4; ++c) sum[c] += part * float(pixel >> (8 * c) & 255);
      weight += part;
    }
    std::uint32_t pixel = 0;
    for (int c = 0; c < 4; ++c) pixel |= std::uint32_t(sum[c] / weight + 0.5f) << (8 * c);
    to[i * to_step] = pixel;
  }
}

// FromSurface takes the surface over, which may be none. Large pictures are copied once only: new memory costs more
// than drawing does.
std::optional<Picture> FromSurface(SDL_Surface* loaded, int edge = 0) {
  const Surface surface(loaded, SDL_FreeSurface);
  if (!surface) return std::nullopt;
  Picture picture(surface->w + 2 * edge, surface->h + 2 * edge);
  // This surface owns no pixels: it writes straight into the picture, starting inside the edge,
  // with the whole picture's row length. The edge keeps the zeros it was made with.
  const Surface inside(SDL_CreateRGBSurfaceWithFormatFrom(&picture.At(edge, edge), surface->w, surface->h, 32,
                                                          picture.width * 4, SDL_PIXELFORMAT_ARGB8888),
                       SDL_FreeSurface);
  // Without this the blit would blend with the empty picture instead of copying colour and alpha.
  SDL_SetSurfaceBlendMode(loaded, SDL_BLENDMODE_NONE);
  if (!inside || SDL_BlitSurface(loaded, nullptr, inside.get(), nullptr) != 0) return std::nullopt;
  std::ranges::transform(picture.pixels, picture.pixels.begin(), Multiplied);
  return picture;
}

Surface ToSurface(const Picture& picture) {
  Surface surface(SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_ARGB8888),
                  SDL_FreeSurface);
  for (int y = 0; surface && y < picture.height; ++y) {
    // A surface's rows may be longer than its pixels need, so each one is found through the pitch.
    auto* row = reinterpret_cast<std::uint32_t*>(static_cast<char*>(surface->pixels) + y * surface->pitch);
    for (int x = 0; x < picture.width; ++x) row[x] = Divided(picture.At(x, y));
  }
  return surface;
}

}  // namespace

// Rows are brought to the new width first, then the columns of that result to the new height,
// which costs far less than weighing a rectangle for each pixel.
Picture Picture::Resized(int to_width, int to_height) const {
  Picture wide(to_width, height), result(to_width, to_height);
  for (int y = 0; y < height; ++y)
    Resize(&pixels[std::size_t(y) * std::size_t(width)], 1, width, &wide.At(0, y), 1, to_width);
  for (int x = 0; x < to_width; ++x)
    Resize(&wide.pixels[std::size_t(x)], to_width, height, &result.At(x, 0), to_width, to_height);
  return result;
}

bool Picture::SavePng(const std::string& file) const {
  const Surface surface = ToSurface(*this);
  return surface && IMG_SavePNG(surface.get(), file.c_str()) == 0;
}

std::string EncodePng(const Picture& picture) {
  const Surface surface = ToSurface(picture);
  if (!surface || picture.pixels.empty()) return {};
  // The writer can't grow this memory, so it must hold the largest outcome; if writing fails, the
  // result is empty.
  std::string bytes(picture.pixels.size() * 5 + std::size_t(picture.height) * 2 + 1024, '\0');  // noise grows a little
  SDL_RWops* writer = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  if (!writer) return {};
  // The 0 leaves the writer open, as its position afterwards tells how many bytes are used.
  const bool is_written = IMG_SavePNG_RW(surface.get(), writer, 0) == 0;
  bytes.resize(is_written ? std::size_t(SDL_RWtell(writer)) : 0);
  SDL_RWclose(writer);
  return bytes;
}

std::pair<std::int64_t, std::int64_t> EncodedPictureSize(std::string_view bytes) {
  const auto [wide, high] = HeaderSize(bytes);
  return {wide, high};
}

std::optional<Picture> Picture::Decode(std::string_view bytes) {
  const auto [wide, high] = HeaderSize(bytes);
  if (wide == 0 || high == 0 || wide > LONGEST_SIDE || high > LONGEST_SIDE) return std::nullopt;
  const bool is_png = bytes.starts_with(PNG_START);
  if (!is_png && HasTooManyScans(bytes)) return std::nullopt;
  const std::string plain = is_png ? WithoutExtras(bytes) : std::string();
  // From here on bytes looks into plain, which must live until the picture is loaded.
  if (is_png) bytes = plain;
  // The 1 makes the loader close the stream, whether it succeeds or not.
  return FromSurface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
}

std::optional<Picture> Picture::DrawSvg(std::string_view text, int width, int height, int edge) {
  SDL_RWops* reader = SDL_RWFromConstMem(text.data(), int(text.size()));
  SDL_Surface* drawn =
      IMG_LoadSizedSVG_RW(reader, std::clamp(width, 1, LONGEST_SIDE), std::clamp(height, 1, LONGEST_SIDE));
  SDL_RWclose(reader);
  return FromSurface(drawn, edge);
}

}  // namespace engine
