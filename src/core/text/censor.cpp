/*
 * Masks the words one after another in a UTF-32 copy, where one element is one character, so a
 * match of five characters becomes five stars. Later words see the stars of earlier ones.
 */
#include "core/text/censor.h"

#include <unicode/uchar.h>

#include "engine/base/engine_ns.h"
#include "engine/base/utf8.h"

namespace game {
namespace {

bool IsWordCharacter(char32_t c) {
  return c == U'_' || u_isalnum(static_cast<UChar32>(c));
}

// True where exactly one side is a word character; the ends of the text count as none.
bool IsBoundary(const std::u32string& text, std::size_t at) {
  const bool before = at > 0 && IsWordCharacter(text[at - 1]), after = at < text.size() && IsWordCharacter(text[at]);
  return before != after;
}

bool SameLetter(char32_t a, char32_t b) {
  return u_foldCase(static_cast<UChar32>(a), U_FOLD_CASE_DEFAULT) ==
         u_foldCase(static_cast<UChar32>(b), U_FOLD_CASE_DEFAULT);
}

// MatchEnd gives the end of the shortest match that begins here, or npos. It steps through all ends that the pattern so
// far can have, so that no pattern takes longer than its length times the text's.
std::size_t MatchEnd(const std::u32string& text, std::size_t from, const std::u32string& pattern) {
  // reached[p] means that the first p pattern characters can match the text read so far.
  std::vector<bool> reached(pattern.size() + 1);
  const auto skip_stars = [&] {
    // Going upwards lets one pass cross several stars in a row, each matching nothing.
    for (std::size_t p = 0; p < pattern.size(); ++p)
      if (reached[p] && pattern[p] == U'*') reached[p + 1] = true;
  };
  reached[0] = true;
  skip_stars();
  for (std::size_t at = from;; ++at) {
    if (reached[pattern.size()] && IsBoundary(text, at)) return at;
    if (at == text.size()) return text.npos;
    std::vector<bool> next(pattern.size() + 1);
    bool any = false;
    for (std::size_t p = 0; p < pattern.size(); ++p) {
      if (!reached[p]) continue;
      const bool wild = pattern[p] == U'*' || pattern[p] == U'?';
      if (wild ? text[at] == U'\n' : !SameLetter(pattern[p], text[at])) continue;
      // A star stays in place to take more characters; skip_stars then also lets it end here.
      next[pattern[p] == U'*' ? p : p + 1] = any = true;
    }
    if (!any) return text.npos;
    reached = std::move(next);
    skip_stars();
  }
}

}  // namespace

std::string Censor::CensorText(const std::string& text) const {
  if (text.find_first_not_of(" \t\r\n") == text.npos) return text;
  std::u32string masked = ToUtf32(text);
  for (const std::string& word : CensoredWords) {
    const std::u32string pattern = ToUtf32(word);
    for (std::size_t at = 0; at < masked.size(); ++at) {
      const std::size_t end = IsBoundary(masked, at) ? MatchEnd(masked, at, pattern) : masked.npos;
      // An empty match must be skipped: at = end - 1 would step back and the loop would never end.
      if (end == masked.npos || end == at) continue;
      masked.replace(at, end - at, end - at, U'*');
      // The loop's ++at then goes on right behind the match.
      at = end - 1;
    }
  }
  return ToUtf8(masked);
}

}  // namespace game
