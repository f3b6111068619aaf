#include "testing/visits/text_faults.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <regex>

#include "engine/base/utf8.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/scroll_view.h"
#include "engine/device/screen.h"
#include "engine/device/stage.h"
#include "engine/drawing/camera.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr Rect EVERYWHERE{-1e6f, -1e6f, 2e6f, 2e6f};

Rect Common(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
  return {left, bottom, std::max(0.f, std::min(a.Right(), b.Right()) - left),
          std::max(0.f, std::min(a.Top(), b.Top()) - bottom)};
}

float Area(const Rect& rect) {
  return rect.width * rect.height;
}

Rect OnScreen(const SceneObject& object, const Rect& local, const Camera& camera) {
  float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;
  for (const Vec2 corner : {Vec2{local.x, local.y}, Vec2{local.Right(), local.y}, Vec2{local.x, local.Top()},
                            Vec2{local.Right(), local.Top()}}) {
    const Vec3 at = camera.WorldToScreen(object.transform.PointToWorld({corner.x, corner.y, 0}));
    left = std::min(left, at.x), right = std::max(right, at.x);
    bottom = std::min(bottom, at.y), top = std::max(top, at.y);
  }
  return {left, bottom, right - left, top - bottom};
}

float PixelsPerUnit(const SceneObject& object, const Camera& camera) {
  const Vec3 from = camera.WorldToScreen(object.transform.PointToWorld({0, 0, 0}));
  const Vec3 to = camera.WorldToScreen(object.transform.PointToWorld({0, 1, 0}));
  return std::hypot(to.x - from.x, to.y - from.y);
}

// AroundLetters leaves out the space that every line has above and below its letters.
Rect AroundLetters(const Label& label) {
  float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;
  for (int i = 0; i < label.CharacterCount(); ++i) {
    const Rect letter = label.CharacterRect(i);
    if (letter.width <= 0) continue;
    left = std::min(left, letter.x), right = std::max(right, letter.Right());
    bottom = std::min(bottom, letter.y + 0.2f * letter.height),
    top = std::max(top, letter.Top() - 0.2f * letter.height);
  }
  if (right < left) return {};
  return {left, bottom, right - left, top - bottom};
}

std::string WithoutMarkup(const Label& label) {
  if (!label.rich) return label.text;
  static const std::regex TAG("</?(color|size|b|i|link|sprite)(=[^>]*)?>");
  return std::regex_replace(std::regex_replace(label.text, std::regex("<br>"), " "), TAG, "");
}

// Players' own texts are in any language, each language calls itself by its own name, and the stand-ins for other
// companies' windows speak English.
bool IsInAnyLanguage(const Label& label) {
  static const std::regex OWN(
      "(user|club|player|pet|owner)_(name|title|club|description)|bubble/name|flag_title|nickname|message_text"
      "|logo/name|header_text|signature|text_area|language_tgl|amazon_guide|message_screen|your_name_plate");
  return std::regex_search(label.Owner().Path(), OWN);
}

// Names and the like may be foreign, a whole sentence not.
std::optional<std::string> WrongWords(const Label& label, const std::string& text, EnumLanguage language) {
  static const std::regex TECHNICAL(R"(\{\d+\}|/note|\w_\w|@\w+/|New Text|%[sd])");
  if (std::regex_search(text, TECHNICAL)) return "technical";
  constexpr std::string_view IN_EVERY_LANGUAGE = "Level\nComplete";
  if (text == IN_EVERY_LANGUAGE || IsInAnyLanguage(label)) return {};
  int latin = 0, cyrillic = 0, eastern = 0;
  for (std::size_t at = 0; at < text.size();) {
    const char32_t letter = NextCharacter(text, at);
    latin += (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
    cyrillic += letter >= 0x400 && letter < 0x500;
    eastern += letter >= 0x3000 && letter < 0xE000;  // Japanese and Korean
  }
  const bool is_eastern = language == EnumLanguage::ja || language == EnumLanguage::ko;
  const int own = language == EnumLanguage::ru ? cyrillic : is_eastern ? 2 * eastern : latin;
  if (language != EnumLanguage::ru && cyrillic > own) return "Russian";
  if ((language == EnumLanguage::ru || is_eastern) && latin > 3 && latin > 2 * own) return "English";
  return {};
}

// Walks a canvas as it is drawn.
class TextReader {
 public:
  TextReader(EnumLanguage language, std::vector<std::string>& faults) : language(language), faults(faults) {}

  void Through(const Canvas& canvas) {
    camera = canvas.Root().Mode() == CanvasMode::Camera ? canvas.GetCamera() : Seeing(canvas.Owner());
    if (!camera) return;
    float alpha = 1;
    for (const SceneObject* above = canvas.Owner().Parent(); above && !canvas.IsRoot(); above = above->Parent())
      if (const auto* group = above->Get<CanvasGroup>()) alpha *= group->alpha;
    canvas_ = &canvas;
    shown.clear();
    pictures.clear();
    Through(canvas.Owner(), alpha, EVERYWHERE);
  }

 private:
  struct Shown {
    const Label* label;
    Rect letters;
    std::ptrdiff_t pictures_before;
  };

  static const Camera* Seeing(const SceneObject& object) {
    for (const Camera* camera : Stage::Get().cameras)
      if (!camera->target && camera->Sees(object)) return camera;
    return nullptr;
  }

  void Through(const SceneObject& object, float alpha, Rect clip) {
    if (!object.IsActive() || object.IsGone()) return;
    if (const auto* canvas = object.Get<Canvas>(); canvas && canvas != canvas_ && canvas->override_sorting) return;
    if (const auto* group = object.Get<CanvasGroup>(); group && group->IsRunning())
      alpha = (group->ignores_parents ? 1 : alpha) * group->alpha;
    if (alpha < 0.7f) return;  // it comes or goes
    if (object.Get<RectMask>())
      clip = Common(clip, OnScreen(object, object.Get<RectTransform>()->LocalRect(), *camera));
    if (const auto* image = object.Get<Image>(); image && image->IsRunning() && image->color.a * alpha > 0.8f)
      Cover(OnScreen(object, image->Rectangle().LocalRect(), *camera));
    if (const auto* label = object.Get<Label>();
        label && label->IsRunning() && !label->text.empty() && label->color.a * alpha > 0.3f)
      Look(*label, clip);
    for (int i = 0; i < object.ChildCount(); ++i) Through(object.Child(i), alpha, clip);
  }

  // A picture hides what was drawn before.
  void Cover(const Rect& picture) {
    std::erase_if(shown,
                  [&](const Shown& one) { return Area(Common(one.letters, picture)) > 0.3f * Area(one.letters); });
    pictures.push_back(picture);
  }

  bool IsHidden(const Shown& one, const Rect& part) const {
    return std::any_of(pictures.begin() + one.pictures_before, pictures.end(),
                       [&](const Rect& picture) { return Area(Common(part, picture)) > 0.9f * Area(part); });
  }

  void Look(const Label& label, const Rect& clip) {
    const Rect letters = AroundLetters(label), box = label.Rectangle().LocalRect();
    const Rect whole = OnScreen(label.Owner(), letters, *camera), seen = Common(whole, clip);
    const Rect screen{0, 0, float(Screen::Get().Width()), float(Screen::Get().Height())};
    if (Area(seen) < 1 || Area(Common(seen, screen)) < 1) return;  // scrolled away, or waiting outside
    const std::string text = WithoutMarkup(label);
    const auto fault = [&](const std::string& what) {
      faults.push_back(what + ": \"" + text.substr(0, 160) + "\" " + label.Owner().Path());
    };
    const bool may_end_in_space = label.wraps || label.text.back() == ' ';
    const float leeway = may_end_in_space ? 3 + 0.35f * label.FontSize() : 3;
    if (letters.width > box.width + leeway && box.width > 8) fault("wider than its box");
    if (letters.height > box.height + 3 && box.height > 8) fault("higher than its box");
    if (Area(Common(seen, screen)) < 0.97f * Area(seen)) fault("beyond the screen");
    if (const float pixels = PixelsPerUnit(label.Owner(), *camera) * label.FontSize(); pixels < 12)
      fault("small (" + std::to_string(int(pixels)) + ")");
    if (BreaksWord(label)) fault("broken word");
    if (const auto words = WrongWords(label, text, language)) fault(*words);
    for (const Shown& one : shown) {
      const Rect common = Common(one.letters, seen);
      if (common.width > 3 && common.height > 3 && one.label->text != label.text && !IsHidden(one, common))
        fault("over \"" + WithoutMarkup(*one.label).substr(0, 60) + "\"");
    }
    shown.push_back({&label, seen, std::ssize(pictures)});
  }

  static bool BreaksWord(const Label& label) {
    if (label.LineCount() < 2 || (label.rich && label.text.find('<') != std::string::npos)) return false;
    const std::u32string letters = ToUtf32(label.text);
    const auto is_letter = [](char32_t c) { return (c >= 'A' && c <= 'z') || (c >= 0x400 && c < 0x500); };
    for (int i = 1; i < std::min(int(letters.size()), label.CharacterCount()); ++i)
      if (is_letter(letters[std::size_t(i)]) && is_letter(letters[std::size_t(i) - 1]) &&
          label.CharacterRect(i).x < label.CharacterRect(i - 1).x)
        return true;
    return false;
  }

  const EnumLanguage language;
  std::vector<std::string>& faults;
  const Camera* camera = nullptr;
  const Canvas* canvas_ = nullptr;
  std::vector<Shown> shown;
  std::vector<Rect> pictures;  // that hide what lies below them
};

}  // namespace

std::vector<std::string> FindTextFaults(EnumLanguage language) {
  std::vector<std::string> faults;
  TextReader reader(language, faults);
  for (const Canvas* canvas : Stage::Get().canvases)
    if (canvas->HasOwnPlace()) reader.Through(*canvas);
  return faults;
}

}  // namespace game
