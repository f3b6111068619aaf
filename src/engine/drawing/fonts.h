// Fonts give the letters of all languages: for each character the first of a few round, friendly faces that
// has it.
#pragma once

#include <cstdint>

#include "engine/base/math.h"
#include "engine/drawing/texture.h"

namespace engine {

struct GlyphKey {
  char32_t character = 0;
  std::uint16_t pixels = 0;  // height of the letters' square
  std::uint8_t outline = 0;  // pixels around them
  bool bold = false, italic = false;

  bool operator==(const GlyphKey&) const = default;
};

struct Glyph {
  const Texture* page = nullptr;  // none: nothing to be seen
  Rect texels;
  Vec2 offset;  // from the pen on the base line to its top left, in pixels, y down
};

class Fonts {
 public:
  static Fonts& Get();

  // Advance is the way to the next letter, in heights of the letters' square.
  float Advance(char32_t character, bool bold);
  float Kerning(char32_t left, char32_t right, bool bold);
  // A glyph stays valid until the next generation begins. It is then forgotten unless somebody asks for it again.
  const Glyph& Find(const GlyphKey& key);
  int Generation() const;
  // BeginFrame forgets letters that nobody shows any more, the oldest first, when they take too much memory. Nothing
  // may be painted and not yet drawn.
  void BeginFrame();
  int PageCount() const;  // of the pictures that hold the letters
  // HasAllFaces is false when a face could not be opened, and others stand in for it.
  bool HasAllFaces() const;

  // Letters reach so far above and below the base line, in the same measure.
  static constexpr float ASCENT = 0.98f, DESCENT = 0.27f;

 private:
  Fonts();
  ~Fonts();
  struct Store;
  Store* store_;
};

}  // namespace engine
