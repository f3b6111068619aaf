/*
 * The tray opens and closes a menu of switches with an animation, and each switch reads and writes
 * one user setting through Bind. The tray picks its clips by whether the device supports haptics,
 * and UIHapticBtn hides itself by the same test, so the two must agree.
 */
#include "account/settings/settings_tray.h"

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/canvas/button.h"
#include "engine/motion/animator.h"
#include "save/user_settings.h"
#include "services/haptics.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

void Bind(Component& button, EnumUserSetting setting) {
  auto& toggle = AsComponent<Toggle>(button.Owner());
  if (!G::self) return;  // a window on its own has no settings
  // The saved value is set silently and before the listener is added, so that loading it doesn't
  // count as a change.
  toggle.SetSilently(G::self->user_settings->IsEnabled(setting, false));
  toggle.on_changed.Add([setting](bool value) {
    if (setting == EnumUserSetting::EnableVibrations) Haptics::ChangedSettings(value);
    G::self->user_settings->Enable(setting, value);
  });
}

}  // namespace

void UISettingsTray::Start() {
  settings_btn = Place(Owner())[btn_path];
  UIExtensions::SetupDebugPanelToggle(*settings_btn);
  settings_menu_animator = &Place(Owner())[animator_path]->GetOrAdd<UIAnimHelper>();
  settings_btn.OnPress([tray = Ref(this)] {
    if (tray) tray->ToggleSettingsMenu();
  });
}

void UISettingsTray::ShowSettingsMenu(bool show) {
  if (show == settings_menu_opened || !settings_menu_animator) return;
  // The state changes at once, before the clip has played, and the callback below relies on it.
  settings_menu_opened = show;
  const bool is_large = Haptics::HapticsSupported();  // it has room for one switch more
  const NameHash clip = show ? (is_large ? "open" : "open_02") : (is_large ? "close" : "close_02");
  const auto enable_button = [](const Ref<SceneObject>& object, bool enable) {
    if (auto* button = object ? object->Get<Button>() : nullptr) button->interactable = enable;
  };
  // The button stays off until the clip ends, so presses can't start a second one midway.
  enable_button(settings_btn, false);
  if (auto* animator = settings_menu_animator->Owner().Get<Animator>()) animator->SetEnabled(true);
  settings_menu_animator->PlayThenDo(clip, [tray = Ref(this), enable_button] {
    if (!tray) return;
    enable_button(tray->settings_btn, true);
    // The animator is left off once the menu is open, and on once it is closed.
    if (auto* animator = tray->settings_menu_animator->Owner().Get<Animator>())
      animator->SetEnabled(!tray->settings_menu_opened);
  });
}

void UISettingBtn::Start() {
  Bind(*this, setting);
}

void UIHapticBtn::Start() {
  Bind(*this, EnumUserSetting::EnableVibrations);
  if (!Haptics::HapticsSupported()) Owner().SetActive(false);
}

}  // namespace game
