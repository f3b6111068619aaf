#include "ui/natives/control_natives.h"

#include <utility>

#include "engine/base/error.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "script/runtime/task_manager.h"
#include "ui/dialogs/ui_yes_no_dialog.h"
#include "ui/natives/scene_natives.h"
#include "ui/ui.h"

namespace game {
namespace {

// ScriptRunner runs a script function as often as it is asked to, for as long as it lives.
class ScriptRunner final : public Component {
 public:
  // Starter gives a function that adds one more run at every call.
  std::function<void()> Starter(ScriptFunction script) {
    return [runner = Ref(this), script] {
      if (runner) runner->tasks.Add(script);
    };
  }

  void LeaveWhenDone() { is_leaving = true; }

  void Update() override {
    tasks.Tick();
    if (is_leaving && !tasks.IsBusy()) Owner().Remove(*this);
  }
  void OnDestroyed() override { tasks.Stop(); }

 private:
  ScriptTaskManager tasks;
  bool is_leaving = false;
};

// ForceInteractive holds a control usable, or unusable, whatever the input lock says.
class ForceInteractive final : public Component {
 public:
  void OnEnabled() override {
    target = Owner().GetInParents<Button>();
    if (!target) target = Owner().GetInParents<Toggle>();
    raycaster = Owner().GetInParents<Raycaster>();
    btn_was_interactable = target && target->interactable;
    raycaster_was_enabled = raycaster && raycaster->IsEnabled();
    input_was_enabled = UI::input_enabled();
  }

  void Update() override { Set(interactive, interactive); }

  // Controls that a lock had switched off must not stay off after that lock has gone.
  void OnDisabled() override {
    if (input_was_enabled == UI::input_enabled()) return Set(btn_was_interactable, raycaster_was_enabled);
    const bool follows_lock = dynamic_cast<Button*>(target.Get()) != nullptr;
    Set(follows_lock ? UI::input_enabled() : btn_was_interactable, UI::input_enabled());
  }

  bool interactive = true;

 private:
  void Set(bool is_interactable, bool takes_pointer) const {
    if (target) target->interactable = is_interactable;
    if (raycaster) raycaster->SetEnabled(takes_pointer);
  }

  Ref<Selectable> target;
  Ref<Raycaster> raycaster;
  bool btn_was_interactable = false;
  bool raycaster_was_enabled = false;
  bool input_was_enabled = false;
};

// Taps, buttons and the back key

Wait<> Script_UIWaitClick() {
  while (!Input::Get().ButtonWentDown()) co_await NextTick{};
}

Undo OverrideButton(Button& button, const ScriptFunction& script) {
  SceneObject& original = button.Owner();
  SceneObject& copy = original.Clone(original.Parent());
  copy.SetSiblingIndex(original.SiblingIndex());
  Listeners<>& on_click = copy.Get<Button>()->on_click;
  on_click.Clear();
  on_click.Add(copy.Add<ScriptRunner>().Starter(script));
  original.SetActive(false);
  return [original = Ref(&original), copy = Ref(&copy)] {
    if (copy) copy->Destroy();
    if (original) original->SetActive(true);
  };
}

Undo ReplaceClick(Button& button, const ScriptFunction& script) {
  auto& runner = button.Owner().Add<ScriptRunner>();
  Listeners<> previous = std::exchange(button.on_click, {});
  button.on_click.Add(runner.Starter(script));
  return [button = Ref(&button), runner = Ref(&runner), previous] {
    if (button) button->on_click = previous;
    if (runner) runner->LeaveWhenDone();
  };
}

// The later step is taken back first.
void AddUndo(Undo& all, Undo later) {
  later.Add(std::move(all));
  all = std::move(later);
}

Undo Script_UIOverrideButtonsClickTemp(std::vector<SceneObject*> buttons, ScriptFunction script) {
  Undo undo;
  for (SceneObject* object : buttons) {
    Button* button = object ? object->GetInParents<Button>() : nullptr;
    if (!button) throw Error("No button to override at " + (object ? object->Path() : "nil"));
    AddUndo(undo, OverrideButton(*button, script));
  }
  return undo;
}

Undo Script_UIReplaceButtonsClickTemp(std::vector<SceneObject*> buttons, ScriptFunction script) {
  Undo undo;
  for (SceneObject* object : buttons)
    if (Button* button = object ? object->GetInParents<Button>() : nullptr)
      AddUndo(undo, ReplaceClick(*button, script));
  return undo;
}

Undo Script_UIOverrideAndroidBackBtnTemp(ScriptFunction script) {
  auto& runner = UI::root->Add<ScriptRunner>();
  UI::AndroidBackButtonOverrideSet(runner.Starter(std::move(script)));
  return [runner = Ref(&runner)] {
    UI::AndroidBackButtonOverrideClear();
    if (runner) runner->Owner().Remove(*runner);
  };
}

void Script_UIShowQuit() {
  if (auto* dialog = UI::Find<UIYesNoDialog>()) return dialog->CloseSelf();
  UIYesNoDialog::ShowQuit();
}

// Controls that the player can use

Undo Script_UIForceInteractiveTemp(std::vector<SceneObject*> buttons, bool interactive) {
  std::vector<Ref<ForceInteractive>> guards;
  for (SceneObject* object : buttons) {
    if (!object) continue;
    auto& guard = object->GetOrAdd<ForceInteractive>();
    guard.interactive = interactive;
    guard.SetEnabled(true);
    guards.emplace_back(&guard);
  }
  return [guards] {
    for (const Ref<ForceInteractive>& guard : guards)
      if (guard) guard->SetEnabled(false);
  };
}

bool Script_UIIsInteractive(SceneObject* button) {
  const Selectable* control = button ? button->GetInParents<Selectable>() : nullptr;
  return control && control->IsEnabled() && control->interactable;
}

void Script_UIDisableInteractive(SceneObject* button) {
  if (Selectable* control = button ? button->GetInParents<Selectable>() : nullptr) control->interactable = false;
}

// Sorting

Canvas* CanvasOfWindow(UIWindowBase* ui) {
  return ui ? ui->Owner().Get<Canvas>() : nullptr;
}

std::int32_t Script_UIGetSortingOrder(UIWindowBase* ui) {
  const Canvas* canvas = CanvasOfWindow(ui);
  return canvas ? canvas->order : UI::GetMaxSortingOrder();
}

std::string Script_UIGetSortingLayer(UIWindowBase* ui) {
  const Canvas* canvas = CanvasOfWindow(ui);
  return canvas ? std::string(canvas->sorting_layer.Name()) : "HUD";
}

void Script_UISetSortingOrder(UIWindowBase* ui, std::int32_t value) {
  if (Canvas* canvas = CanvasOfWindow(ui)) canvas->order = value;
}

void Script_UISetSortingOrderOffset(Object& target, std::int32_t offset) {
  auto* canvas = SceneObjectOf(target).Get<Canvas>();
  if (!canvas) throw Error(SceneObjectOf(target).Path() + " has no canvas whose order could change");
  canvas->order += offset;
}

}  // namespace

const NativeList& ControlNatives() {
  static const NativeList natives{
      Fn("UIWaitClick", Script_UIWaitClick),
      Fn("UIOverrideButtonsClickTemp", Script_UIOverrideButtonsClickTemp, {"buttons:Transform[]", "script"}),
      Fn("UIReplaceButtonsClickTemp", Script_UIReplaceButtonsClickTemp, {"buttons:Transform[]", "script"}),
      Fn("UIOverrideAndroidBackBtnTemp", Script_UIOverrideAndroidBackBtnTemp, {"script"}),
      Fn("UIShowQuit", Script_UIShowQuit),
      Fn("UIForceUnlockAllInput", UI::ForceUnlockAllInput),
      Fn("UIIsInputEnabled", UI::input_enabled),
      Fn("UIForceInteractiveTemp", Script_UIForceInteractiveTemp, {"buttons:Transform[]", "interactive"}, true),
      Fn("UIIsInteractive", Script_UIIsInteractive, {"button:Transform"}),
      Fn("UIDisableInteractive", Script_UIDisableInteractive, {"button:Transform"}),
      Fn("UIGetMaxSortingOrder", UI::GetMaxSortingOrder),
      Fn("UIGetNextSortingOrder", UI::GetNewSortingOrder),
      Fn("UISetSortingOrder", Script_UISetSortingOrder, {"ui:UIWindow", "value"}),
      Fn("UISetSortingOrderOffset", Script_UISetSortingOrderOffset, {"target:Component", "offset"}),
      Fn("UIGetSortingOrder", Script_UIGetSortingOrder, {"ui:UIWindow"}),
      Fn("UIGetSortingLayer", Script_UIGetSortingLayer, {"ui:UIWindow"}),
  };
  return natives;
}

}  // namespace game
