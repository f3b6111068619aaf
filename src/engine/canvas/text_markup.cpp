/*
 * Reads a label's text from start to end and appends one Letter for each visible character, line
 * break or sprite, with its style and width settled. Tags only change the reader's state, except
 * those that add a letter themselves, and Add copies that state into each new letter. Add may also
 * reach back to the letter before, to kern it or to turn its blank into one where no line ends.
 * Neither output list is emptied first, so new letters and link numbers follow what is already
 * there.
 */
#include "engine/canvas/text_markup.h"

#include <algorithm>
#include <charconv>

#include "engine/base/utf8.h"
#include "engine/canvas/label.h"
#include "engine/drawing/fonts.h"

namespace engine {
namespace {

class MarkupReader {
 public:
  MarkupReader(const Label& label, std::vector<Letter>& letters, std::vector<std::string>& links)
      : label_(label), letters_(letters), links_(links) {}

  void Read() {
    const std::string_view text = label_.text;
    for (std::size_t at = 0; at < text.size();) {
      // A tag that is not understood stays in the text as it was typed, beginning with its '<', so
      // "a < b" needs no escape.
      if (text[at] == '<' && label_.rich && ReadTag(text, at)) continue;
      Add(NextCharacter(text, at), -1);
    }
  }

 private:
  bool ReadTag(std::string_view text, std::size_t& at) {
    constexpr std::size_t LONGEST_TAG = 256;
    // The '>' must lie within 256 bytes counted from the '<', which keeps a lone '<' from
    // searching all the text that follows.
    const std::size_t end = text.substr(0, at + LONGEST_TAG).find('>', at);
    if (end == text.npos) return false;
    const std::string_view tag = text.substr(at + 1, end - at - 1);
    // Only the first '=' divides, so <link="a=b"> has the value a=b.
    const std::size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    std::string_view value = equals == tag.npos ? std::string_view() : tag.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    if (!Apply(name, value)) return false;
    at = end + 1;
    // `at` moves only on success; otherwise Read goes on from the '<'.
    return true;
  }

  // Apply does what a tag says. False for an unknown one, or a value that makes no sense.
  bool Apply(std::string_view name, std::string_view value) {
    // Names must match exactly, in lower case and without blanks. Bold and italic are counted so
    // that they can nest, and a closing tag too many is swallowed without effect.
    if (name == "color") return PushColor(value);
    if (name == "size") return PushSize(value);
    if (name == "br")
      Add('\n', -1);
    else if (name == "lt")
      Add('<', -1);
    else if (name == "sprite")
      AddSprite(value);
    else if (name == "b")
      ++bold_;
    else if (name == "/b")
      bold_ = std::max(0, bold_ - 1);
    else if (name == "i")
      ++italic_;
    else if (name == "/i")
      italic_ = std::max(0, italic_ - 1);
    else if (name == "/color")
      Pop(colors_);
    else if (name == "/size")
      Pop(sizes_);
    else if (name == "link")
      OpenLink(value);
    else if (name == "/link")
      link_ = -1;
    else
      return false;
    return true;
  }

  template <class T>
  static void Pop(std::vector<T>& stack) {
    if (!stack.empty()) stack.pop_back();
  }

  void OpenLink(std::string_view value) {
    // Every opening tag gets a number of its own, even for a value seen before. Links do not nest:
    // a new one replaces the old, and </link> ends whichever is open.
    link_ = int(links_.size());
    links_.emplace_back(value);
  }

  bool PushColor(std::string_view value) {
    std::uint32_t bits = 0;
    if ((value.size() != 7 && value.size() != 9) || value[0] != '#') return false;
    const auto [rest, error] = std::from_chars(value.data() + 1, value.data() + value.size(), bits, 16);
    // All digits must be used, so "#12345g" is refused.
    if (error != std::errc() || rest != value.data() + value.size()) return false;
    // Six digits lack the alpha, so a full one is added: #ff8000 becomes ff8000ff.
    if (value.size() == 7) bits = bits << 8 | 255;
    const auto part = [bits](int shift) { return float(bits >> shift & 255) / 255; };
    colors_.push_back({part(24), part(16), part(8), part(0)});
    return true;
  }

  bool PushSize(std::string_view value) {
    float size = 0;
    const auto [rest, error] = std::from_chars(value.data(), value.data() + value.size(), size);
    // Written as !(size > 0) so that a NaN is refused too.
    if (error != std::errc() || !(size > 0) || size > 1000) return false;
    const bool is_part = rest != value.data() + value.size() && *rest == '%';
    // Both forms end as a share of the label's font size: "150%" gives 1.5, and so does "30" in a
    // label of size 20. Nested sizes do not multiply; the innermost counts alone.
    sizes_.push_back(is_part ? size / 100 : size / std::max(label_.font_size, 1.f));
    return true;
  }

  void AddSprite(std::string_view value) {
    int index = 0;
    // Without a readable number the index stays 0, the first sprite.
    std::from_chars(value.data(), value.data() + value.size(), index);
    Add(0xfffc, index);
  }

  void Add(char32_t character, int sprite) {
    if (character == '\r' || character == 0x200b || character == 0x2060) return;  // marks without a picture
    if (character == '\t') character = ' ';
    if (character == 0x202f) character = NO_BREAK_SPACE;  // the narrow one
    // Comes after the replacements above, so a tab before a sign is treated like a space.
    KeepWithItsSign(character);
    Letter letter;
    letter.character = character;
    letter.size = sizes_.empty() ? 1 : sizes_.back();
    letter.has_color = !colors_.empty();
    if (letter.has_color) letter.color = colors_.back();
    letter.bold = label_.bold || bold_ > 0;
    letter.italic = italic_ > 0;
    letter.link = link_;
    letter.sprite = sprite;
    letter.advance = AdvanceOf(letter);
    // The kerning of a pair belongs to the gap after its first letter, so it goes into the advance
    // already stored. Blanks and a sprite that follows are left out.
    if (!letters_.empty() && !IsBlank(letters_.back().character) && !IsBlank(character) && sprite < 0)
      letters_.back().advance += letter.size * Fonts::Get().Kerning(letters_.back().character, character, letter.bold);
    letters_.push_back(letter);
  }

  // French has a blank between a word and its signs, where no line ends, whichever blank was typed.
  void KeepWithItsSign(char32_t& character) {
    if (letters_.empty()) return;
    char32_t& before = letters_.back().character;
    if (character == ' ' && before == U'«') character = NO_BREAK_SPACE;
    // "Bonjour !" gets its blank changed only now, when the sign arrives. Its advance stays right
    // because AdvanceOf measures either blank as ' '.
    if (before == ' ' && std::u32string_view(U"!?;:»").find(character) != std::u32string_view::npos)
      before = NO_BREAK_SPACE;
  }

  float AdvanceOf(const Letter& letter) const {
    if (letter.character == '\n') return 0;
    if (letter.sprite < 0)
      return letter.size * Fonts::Get().Advance(IsBlank(letter.character) ? ' ' : letter.character, letter.bold);
    const Sprite* sprite =
        std::size_t(letter.sprite) < label_.sprites.size() ? label_.sprites[std::size_t(letter.sprite)].Get() : nullptr;
    // A sprite is 1.1 high and keeps its proportions: 64 by 32 gives 2.2. An absent one takes the
    // room of a square.
    return letter.size * 1.1f * (sprite ? sprite->Size().x / sprite->Size().y : 1);
  }

  const Label& label_;
  std::vector<Letter>& letters_;
  std::vector<std::string>& links_;
  std::vector<Color> colors_;
  std::vector<float> sizes_;
  int bold_ = 0, italic_ = 0, link_ = -1;
};

}  // namespace

void ReadMarkup(const Label& label, std::vector<Letter>& letters, std::vector<std::string>& links) {
  MarkupReader(label, letters, links).Read();
}

}  // namespace engine
