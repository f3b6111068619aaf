// Picture is a rectangle of pixels in memory, top row first, each 0xAARRGGBB with the colour already
// multiplied by alpha.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint32_t> pixels;

  Picture() = default;
  Picture(int width, int height, std::uint32_t pixel = 0)
      : width(width), height(height), pixels(std::size_t(width) * std::size_t(height), pixel) {}

  std::uint32_t& At(int x, int y) { return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)]; }
  const std::uint32_t& At(int x, int y) const { return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)]; }

  // Resized averages or blends pixels, so that thin lines stay.
  Picture Resized(int to_width, int to_height) const;
  // SavePng answers false if the file cannot be written.
  bool SavePng(const std::string& file) const;
  // Decode takes the bytes of a PNG or JPEG file. It gives none if they are no picture or a side is above 8192.
  static std::optional<Picture> Decode(std::string_view bytes);
  // DrawSvg draws an SVG text as large as fits into a width and height, with a clear edge around it. It gives none if
  // the text is broken.
  static std::optional<Picture> DrawSvg(std::string_view text, int width, int height, int edge = 0);
};

}  // namespace engine
