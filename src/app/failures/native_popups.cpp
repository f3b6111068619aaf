#include "app/failures/native_popups.h"

#include <vector>

#include "common/g.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/layout.h"
#include "engine/drawing/camera.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "services/tech_support.h"

namespace game {

struct NativePopups::Popup {
  std::string title, message;
  std::vector<Btn> buttons;
  std::function<void()> on_dismiss;
};

namespace {

// The back key dismisses a popup as it would a dialog of the system.
class BackKey final : public Component {
 public:
  void LateUpdate() override {
    if (Input::Get().BackWentDown() && on_back) std::exchange(on_back, nullptr)();
  }

  std::function<void()> on_back;
};

// When the game failed before it had an interface, the popup brings what it needs to be seen and tapped. The camera
// can't lie below the popup, which hangs on it.
void EnsureInterface() {
  std::vector<EventSystem*> systems;
  Scenes::Get().Collect(systems);
  if (systems.empty()) SceneObject::Create("events").Add<EventSystem>();
  std::vector<Camera*> cameras;
  Scenes::Get().Collect(cameras);
  if (cameras.empty()) SceneObject::Create("camera").Add<Camera>().background = {0.16f, 0.1f, 0.08f, 1};
}

}  // namespace

void NativePopups::ShowMessage(std::string title, std::string message, Btn ok, std::function<void()> on_dismiss) {
  Show(std::make_shared<Popup>(Popup{std::move(title), std::move(message), {std::move(ok)}, std::move(on_dismiss)}));
}

void NativePopups::ShowChoice(std::string title, std::string message, Btn yes, Btn no,
                              std::function<void()> on_dismiss) {
  Show(std::make_shared<Popup>(
      Popup{std::move(title), std::move(message), {std::move(yes), std::move(no)}, std::move(on_dismiss)}));
}

void NativePopups::Show(const std::shared_ptr<const Popup>& popup) {
  EnsureInterface();
  SceneObject& root = MakeLayout("system/popup");
  const auto write = [&root](const std::string& path, const std::string& text) {
    if (SceneObject* object = root.Find(path))
      if (auto* label = object->GetInChildren<Label>(Search::AlsoInactive)) label->text = text;
  };
  write("panel/title", popup->title);
  write("panel/message", popup->message);
  for (std::size_t i = 0; i < 2; ++i) {
    const std::string path = i == 0 ? "panel/first" : "panel/second";
    SceneObject* const object = root.Find(path);
    if (!object) continue;
    object->SetActive(i < popup->buttons.size());
    if (i >= popup->buttons.size()) continue;
    write(path, popup->buttons[i].text);
    if (auto* place = object->Get<RectTransform>(); place && popup->buttons.size() == 1)
      place->SetAnchoredPosition({0, place->AnchoredPosition().y});  // there is none beside it
    object->GetOrAdd<Button>().on_click.Add([popup, i, shown = Ref<SceneObject>(&root)] {
      if (shown) shown->Destroy();
      Answer(popup, popup->buttons[i]);
    });
  }
  root.Add<BackKey>().on_back = [popup, shown = Ref<SceneObject>(&root)] {
    if (shown) shown->Destroy();
    if (popup->on_dismiss) popup->on_dismiss();
  };
}

// TryInsist waits for the support's dialog to close, so it begins before the button opens that dialog.
void NativePopups::Answer(const std::shared_ptr<const Popup>& popup, const Btn& button) {
  TryInsist(popup, button);
  button.Press();
}

void NativePopups::TryInsist(const std::shared_ptr<const Popup>& popup, const Btn& button) {
  if (!button.closes_dialog) RepeatAsync(popup).Forget();
}

Task<void> NativePopups::RepeatAsync(std::shared_ptr<const Popup> popup) {
  const auto is_closed = std::make_shared<bool>(false);
  if (G::self && G::self->tech_support)
    G::self->tech_support->OnSupportDialogClosed.push_back([is_closed] { *is_closed = true; });
  else
    *is_closed = true;
  const auto closed = [is_closed] { return *is_closed; };
  co_await NextFrame{};  // the button's own action comes first
  co_await Until{closed};
  Show(popup);
}

}  // namespace game
