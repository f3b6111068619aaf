// These dialogs ask for a name. A name that sanitising changes is shown as it has become, and must be confirmed again.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/canvas/input_field.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UINameEntry : public UIWindowBase {
 public:
  using Confirmed = std::function<void(const std::string& name)>;

  void OnClose() override;

 protected:
  void SetupInput(const std::string& path);
  void TryConfirmInput();

  std::string initial_val;
  Confirmed OnConfirmed;  // as it closes, if a name was confirmed
  Ref<InputField> input;

 private:
  std::optional<std::string> confirmed_name;  // what is typed while it closes no longer counts
};

// UIEnterName is for a player who has no name. Giving one is the only way out.
class UIEnterName final : public UINameEntry {
 public:
  static constexpr const char* NAME = "UIEnterName";

  static void Show(const std::string& initial_val, const Confirmed& OnConfirmed);

  void Start() override;
  void OnBackgroundClick() override {}

 private:
  void UpdateConfirmButton(const std::string& text);

  Place confirm_btn, inactive_confirm_btn;
};

class UIRenaming final : public UINameEntry {
 public:
  static constexpr const char* NAME = "UIRenaming";

  // `Show` does nothing while another such dialog is open or opening.
  static void Show(const std::string& prompt, const std::string& initial_val, const Confirmed& OnConfirmed);

  void Start() override;
  void OnRelease() override { turn.reset(); }
  bool OnAndroidBack() override;

 private:
  // `busy` is held by the opening and then by the window, so an opening that is cancelled gives it back, too.
  inline static std::weak_ptr<void> busy;
  std::shared_ptr<void> turn;
  std::string prompt;
};

}  // namespace game
