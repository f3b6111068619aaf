/*
 * Works out how long the texts that show on a page take to read, and waits that long or until a
 * tap. The texts of the page and its active children are joined and their words counted. The
 * first-reading variants keep a mark in the preferences and give 0 for texts that have it.
 */
#include "ui/texts/reading.h"

#include <string>
#include <string_view>

#include "core/coding/crc32.h"
#include "engine/base/utf8.h"
#include "engine/canvas/label.h"
#include "engine/device/preferences.h"
#include "engine/scene/scene.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float SECONDS_PER_WORD = 0.25f, SECONDS_TO_BEGIN = 0.5f;
constexpr char32_t FIRST_OF_THE_EAST = 0x2E80;  // two such characters are about a word, without spaces between

// "Play now" counts 2 words and so takes 0.5 + 2 * 0.25 = 1 second; four eastern characters also
// count 2.
float CountWords(std::string_view text) {
  float words = 0;
  for (bool is_in_word = false; !text.empty();) {
    const char32_t character = NextCharacter(text);
    const bool is_blank = character == U' ' || character == U'\n' || character == U'\u00a0';
    if (character >= FIRST_OF_THE_EAST)
      words += 0.5f;
    else if (!is_blank && !is_in_word)
      ++words;
    is_in_word = !is_blank && character < FIRST_OF_THE_EAST;
  }
  return words;
}

std::string TextsOf(const SceneObject& page) {
  const auto* label = page.Get<Label>();
  // The line break keeps the last word of one label apart from the first of the next.
  std::string texts = label ? label->text + '\n' : std::string();
  for (int i = 0; i < page.ChildCount(); ++i)
    if (page.Child(i).IsActiveSelf()) texts += TextsOf(page.Child(i));
  return texts;
}

std::string KeyOf(const SceneObject& page) {
  // The key comes from the wording alone, so a changed or translated text counts as unread.
  return "has_read_" + std::to_string(Crc32::Compute(TextsOf(page)));
}

Task<void> UntilTapOr(float seconds) {
  for (float left = seconds; left > 0 && !UI::IsTouchBegan(); left -= Scenes::Get().clock.delta) co_await NextFrame{};
}

}  // namespace

float ReadingTime(const SceneObject& page) {
  const float words = CountWords(TextsOf(page));
  return words > 0 ? SECONDS_TO_BEGIN + words * SECONDS_PER_WORD : 0;
}

bool HasRead(const SceneObject& page) {
  return Preferences::Get().Has(KeyOf(page));
}

float FirstReadingTime(const SceneObject& page) {
  if (HasRead(page)) return 0;
  // Marked before the wait starts, so a reading cut short by a tap counts too.
  Preferences::Get().SetInt(KeyOf(page), 1);
  return ReadingTime(page);
}

Task<void> UntilRead(Ref<SceneObject> page) {
  if (page) co_await UntilTapOr(ReadingTime(*page));
}

Task<void> UntilFirstRead(Ref<SceneObject> page) {
  if (page) co_await UntilTapOr(FirstReadingTime(*page));
}

}  // namespace game
