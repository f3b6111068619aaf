#include "ui/place.h"

#include <utility>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

void Listen(SceneObject& object, std::function<void()> callback) {
  Button* button = object.Get<Button>();
  if (!button) button = engine::StandInComponent<Button>(object);
  if (!button) return;
  button->on_click.RemoveAdded();
  // An empty callback is allowed and still replaces the earlier one; calling an empty
  // std::function would throw.
  button->on_click.Add([callback = std::move(callback)] {
    if (callback) callback();
  });
}

}  // namespace

void Place::Write(std::string text) const {
  Label* label = (*this)->Get<Label>();
  if (!label) label = engine::StandInComponent<Label>(*this);
  if (label) label->text = std::move(text);
}

void Place::WriteInside(std::string text) const {
  if (Label* label = (*this)->GetInChildren<Label>()) label->text = std::move(text);
}

void Place::Draw(const std::string& picture, SpriteFit fit) const {
  if (!picture.empty()) UIExtensions::SetImage(As<Image>(), picture, fit);
}
void Place::Draw(Sprite& picture, SpriteFit fit) const {
  UIExtensions::SetImage(As<Image>(), picture, fit);
}

void Place::OnPress(std::function<void()> callback) const {
  Listen(*this, [callback = std::move(callback)] {
    // The pulse is looked up at each press, so it may be set or cleared after the callback was
    // attached.
    if (UI::vibrate) UI::vibrate();
    if (callback) callback();
  });
}
void Place::OnQuietPress(std::function<void()> callback) const {
  Listen(*this, std::move(callback));
}

}  // namespace game
