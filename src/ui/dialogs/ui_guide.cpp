/*
 * Writes the row's texts, shows the current page and moves on at each press, closing the window
 * when no page is left.
 */
#include "ui/dialogs/ui_guide.h"

#include <utility>

#include "common/l.h"
#include "ui/ui_extensions.h"

namespace game {

void UIGuide::Start() {
  if (row)
    for (const Text& text : row->texts)
      Part(text.path).Write(text.count ? L::P(text.source, text.source, text.count()) : L::T(text.source));
  const Place button = Part(continue_path);
  UIExtensions::SetupContinueButton(button);
  button.OnQuietPress([this] { Next(); });
  // A guide on one page has no "pages", and Next then closes it at the first tap.
  pages = FindPart("pages");
  if (pages) UIExtensions::SelectBoxSprite(*pages, page);
}

void UIGuide::Next() {
  if (!pages || page + 1 >= pages->ChildCount()) return CloseSelf();
  UIExtensions::SelectBoxSprite(*pages, ++page);
}

bool UIGuide::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGuide::SetPlateText(int number, std::string text) {
  // The number is padded to two digits: 3 gives plate_03_anchor/plate_03_anim/text_01.
  Part(Format("plate_{0:00}_anchor/plate_{0:00}_anim/text_01", {number})).Write(std::move(text));
}

}  // namespace game
