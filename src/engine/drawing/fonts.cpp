#include "engine/drawing/fonts.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/log.h"

namespace engine {
namespace {

struct FaceFiles {
  const char *plain, *bold;
  bool is_emboldened = false;  // there is no bolder file: the letters are made heavier
};

// The faces are for Latin, for Japanese, for Cyrillic and Korean, and for all else.
constexpr FaceFiles FACES[] = {
    {"truetype/quicksand/Quicksand-Bold.ttf", "truetype/quicksand/Quicksand-Bold.ttf", true},
    {"opentype/mplus/Mplus1-SemiBold.otf", "opentype/mplus/Mplus1-ExtraBold.otf"},
    {"truetype/nanum/NanumSquareRoundEB.ttf", "truetype/nanum/NanumSquareRoundEB.ttf"},
    {"opentype/noto/NotoSansCJK-Bold.ttc", "opentype/noto/NotoSansCJK-Bold.ttc"},
};
constexpr const char* FOLDER = "/usr/share/fonts/";
constexpr int MEASURED_AT = 256;
constexpr int PAGE_SIDE = 1024;
constexpr int LARGEST_LETTER = 400;
constexpr std::size_t MOST_PAGES = 8;  // unless more are on show at once

struct Face {
  bool is_asked_for = false;
  TTF_Font* measuring = nullptr;  // none if its file can't be used
  TTF_Font* drawing = nullptr;
  int drawing_pixels = 0;
  bool is_emboldened = false;
};

struct Page {
  Page() : texture(Picture(PAGE_SIDE, PAGE_SIDE)) {}
  Texture texture;
  int x = 1, y = 1, row_height = 0;
};

struct KeptGlyph {
  Glyph glyph;
  int generation = 0;  // in which a label asked for it last
};

struct KeyHash {
  std::size_t operator()(const GlyphKey& key) const {
    const std::uint64_t bits = std::uint64_t(key.character) << 32 | std::uint64_t(key.pixels) << 16 |
                               std::uint64_t(key.outline) << 8 | std::uint64_t(key.bold) << 1 |
                               std::uint64_t(key.italic);
    return std::size_t(bits * 0x9e3779b97f4a7c15u >> 17);
  }
};

// Inked is the part of a surface that is not clear.
SDL_Rect Inked(const SDL_Surface& surface) {
  int left = surface.w, right = -1, top = surface.h, bottom = -1;
  for (int y = 0; y < surface.h; ++y) {
    const auto* row =
        reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(surface.pixels) + y * surface.pitch);
    for (int x = 0; x < surface.w; ++x) {
      if (row[x] >> 24 == 0) continue;
      left = std::min(left, x), right = std::max(right, x);
      top = std::min(top, y), bottom = std::max(bottom, y);
    }
  }
  return {left, top, right - left + 1, bottom - top + 1};
}

}  // namespace

struct Fonts::Store {
  std::array<Face, std::size(FACES)> faces[2];  // plain, bold
  std::unordered_map<char32_t, float> advances[2];
  std::unordered_map<char32_t, Face*> faces_of[2];
  std::unordered_map<GlyphKey, KeptGlyph, KeyHash> glyphs;
  std::vector<std::unique_ptr<Page>> pages;  // the oldest first
  int generation = 1;
  bool has_begun_page = false;  // since the generation began

  // Opened reads a face's files when a letter needs them for the first time: the last ones are large, and most players
  // never see them.
  Face& Opened(std::size_t index, bool bold) {
    Face& face = faces[bold][index];
    if (std::exchange(face.is_asked_for, true)) return face;
    const FaceFiles& files = FACES[index];
    const std::string file = std::string(FOLDER) + (bold ? files.bold : files.plain);
    face.measuring = TTF_OpenFont(file.c_str(), MEASURED_AT);
    face.drawing = face.measuring ? TTF_OpenFont(file.c_str(), 32) : nullptr;
    if (!face.drawing) {
      ReportOnce(LogKind::Error, "Font " + file + " can't be used: " + TTF_GetError());
      return face;
    }
    TTF_SetFontHinting(face.measuring, TTF_HINTING_NONE);
    TTF_SetFontHinting(face.drawing, TTF_HINTING_NONE);
    face.is_emboldened = bold && files.is_emboldened;
    return face;
  }

  // FaceFor gives the last face for a character that none has, which shows its sign for a missing letter. There is none
  // if no font could be opened.
  Face* FaceFor(char32_t character, bool bold) {
    if (const auto known = faces_of[bold].find(character); known != faces_of[bold].end()) return known->second;
    Face* found = nullptr;
    for (std::size_t i = 0; i < std::size(FACES); ++i) {
      Face& face = Opened(i, bold);
      if (!face.drawing) continue;
      found = &face;
      if (TTF_GlyphIsProvided32(face.drawing, character)) break;
    }
    return faces_of[bold][character] = found;
  }

  Glyph Draw(const GlyphKey& key) {
    Face* face = FaceFor(key.character, key.bold);
    if (!face) return Missing(key);
    const int pixels = std::clamp(int(key.pixels), 1, LARGEST_LETTER);
    if (std::exchange(face->drawing_pixels, pixels) != pixels) TTF_SetFontSize(face->drawing, pixels);
    const int style = (face->is_emboldened ? TTF_STYLE_BOLD : 0) | (key.italic ? TTF_STYLE_ITALIC : 0);
    TTF_SetFontStyle(face->drawing, style);
    TTF_SetFontOutline(face->drawing, 0);
    int left = 0, top = 0;
    TTF_GlyphMetrics32(face->drawing, key.character, &left, nullptr, nullptr, &top, nullptr);
    const int height = std::max(TTF_FontAscent(face->drawing), top);
    TTF_SetFontOutline(face->drawing, key.outline);
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        TTF_RenderGlyph32_Blended(face->drawing, key.character, {255, 255, 255, 255}), SDL_FreeSurface);
    if (!surface) return {};
    const SDL_Rect inked = Inked(*surface);
    if (inked.w <= 0) return {};
    // The surface begins at the pen, or left of it if the letter does, and as high as the font's letters
    // reach.
    const int outline = key.outline;
    Glyph glyph = Place(inked.w, inked.h);
    glyph.offset = {float(std::min(left, 0) - outline + inked.x), float(inked.y - height - outline)};
    Picture& page = pages.back()->texture.Change();
    for (int y = 0; y < inked.h; ++y) {
      const auto* row = reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(surface->pixels) +
                                                               (inked.y + y) * surface->pitch) +
                        inked.x;
      for (int x = 0; x < inked.w; ++x) {
        const std::uint32_t alpha = row[x] >> 24;
        page.At(int(glyph.texels.x) + x, int(glyph.texels.y) + y) = alpha * 0x01010101u;
      }
    }
    return glyph;
  }

  // Place finds room on the last page, with a clear pixel around it.
  Glyph Place(int width, int height) {
    const auto next_row = [](Page& page) {
      page.x = 1;
      page.y += std::exchange(page.row_height, 0) + 1;
    };
    if (!pages.empty() && pages.back()->x + width + 1 > PAGE_SIDE) next_row(*pages.back());
    if (pages.empty() || pages.back()->y + height + 1 > PAGE_SIDE) {
      pages.push_back(std::make_unique<Page>());
      has_begun_page = true;
    }
    Page& page = *pages.back();
    Glyph glyph;
    glyph.page = &page.texture;
    glyph.texels = {float(page.x), float(page.y), float(width), float(height)};
    page.x += width + 1;
    page.row_height = std::max(page.row_height, height);
    return glyph;
  }

  // ForgetOldLetters makes up for each page that is begun by clearing the oldest ones. Their letters go unless a label
  // has asked for them in this generation; those that are still on show move to the newest page.
  void ForgetOldLetters() {
    if (!has_begun_page) return;
    for (int i = 0; i < 2 && pages.size() > MOST_PAGES; ++i) {
      const std::unique_ptr<Page> oldest = std::move(pages.front());
      pages.erase(pages.begin());
      std::erase_if(glyphs, [&](const auto& known) {
        return known.second.glyph.page == &oldest->texture && known.second.generation != generation;
      });
      for (auto& [key, kept] : glyphs)
        if (kept.glyph.page == &oldest->texture) Move(kept.glyph);
    }
    has_begun_page = false;
    ++generation;
  }

  void Move(Glyph& glyph) {
    const Picture& from = glyph.page->Pixels();
    const int width = int(glyph.texels.width), height = int(glyph.texels.height);
    const Glyph moved = Place(width, height);
    Picture& page = pages.back()->texture.Change();
    for (int y = 0; y < height; ++y)
      std::copy_n(&from.At(int(glyph.texels.x), int(glyph.texels.y) + y), width,
                  &page.At(int(moved.texels.x), int(moved.texels.y) + y));
    glyph.page = moved.page;
    glyph.texels = moved.texels;
  }

  // Without any font, a box for each letter shows that something is there.
  Glyph Missing(const GlyphKey& key) {
    if (key.character == ' ') return {};
    const int width = std::max(1, key.pixels / 3), height = std::max(1, key.pixels * 2 / 3);
    Glyph glyph = Place(width, height);
    glyph.offset = {0, float(-height)};
    Picture& page = pages.back()->texture.Change();
    for (int y = 0; y < height; ++y)
      std::fill_n(&page.At(int(glyph.texels.x), int(glyph.texels.y) + y), width, 0xffffffff);
    return glyph;
  }
};

Fonts& Fonts::Get() {
  static Fonts fonts;
  return fonts;
}

Fonts::Fonts() : store_(new Store) {
  if (TTF_Init() != 0) ReportOnce(LogKind::Error, std::string("No fonts: ") + TTF_GetError());
}

bool Fonts::HasAllFaces() const {
  bool has_all = true;
  for (const bool bold : {false, true})
    for (std::size_t i = 0; i < std::size(FACES); ++i) has_all = store_->Opened(i, bold).drawing && has_all;
  return has_all;
}

Fonts::~Fonts() {
  for (auto& faces : store_->faces)
    for (Face& face : faces) {
      if (face.measuring) TTF_CloseFont(face.measuring);
      if (face.drawing) TTF_CloseFont(face.drawing);
    }
  delete store_;
  TTF_Quit();
}

float Fonts::Advance(char32_t character, bool bold) {
  auto& advances = store_->advances[bold];
  if (const auto known = advances.find(character); known != advances.end()) return known->second;
  const Face* face = store_->FaceFor(character, bold);
  int advance = MEASURED_AT / 2;
  if (face) TTF_GlyphMetrics32(face->measuring, character, nullptr, nullptr, nullptr, nullptr, &advance);
  return advances[character] = float(advance) / MEASURED_AT;
}

float Fonts::Kerning(char32_t left, char32_t right, bool bold) {
  const Face* face = store_->FaceFor(left, bold);
  if (!face || face != store_->FaceFor(right, bold)) return 0;
  return float(TTF_GetFontKerningSizeGlyphs32(face->measuring, left, right)) / MEASURED_AT;
}

const Glyph& Fonts::Find(const GlyphKey& key) {
  auto known = store_->glyphs.find(key);
  if (known == store_->glyphs.end()) known = store_->glyphs.emplace(key, KeptGlyph{store_->Draw(key)}).first;
  known->second.generation = store_->generation;
  return known->second.glyph;
}

int Fonts::Generation() const {
  return store_->generation;
}

int Fonts::PageCount() const {
  return int(store_->pages.size());
}

void Fonts::BeginFrame() {
  store_->ForgetOldLetters();
}

}  // namespace engine
