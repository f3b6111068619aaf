// The windows of an account's deletion: UIAccountDeleting asks twice and starts it, UIAccountDeletingLast reminds of
// one that is under way. Both can cancel it.
#pragma once

#include <string>

#include "engine/base/task.h"
#include "engine/canvas/input_field.h"
#include "engine/motion/animator.h"
#include "ui/windows/ui_window_base.h"

namespace game {

// CancelDeletingVisibly covers the screen until the answer has come, and tells the player of a failure.
Task<void> CancelDeletingVisibly();

class UIAccountDeletingBase : public UIWindowBase {
 public:
  bool OnAndroidBack() override;

 protected:
  void SetupCommonParts();
  void ShowRemainingDays();
  void CancelAccountDeleting();

 private:
  static Task<void> CloseOnceCancelled(Ref<UIAccountDeletingBase> self);

  bool is_cancelling = false;
};

class UIAccountDeleting final : public UIAccountDeletingBase {
 public:
  static constexpr const char* NAME = "UIAccountDeleting";
  static constexpr const char* ACCOUNT_DELETING_CAPTCHA = "DELETE";
  static constexpr int ACCOUNT_DELETING_CAPTCHA_MAX_LENGTH = 10;

  void Start() override;

 private:
  enum class Step { Asking, Typing, Requested };

  void TryConfirmInput();
  void OnAccountDeleting();
  void ShowPage(const std::string& page, NameHash trigger, NameHash closing);
  static Task<void> StartDeleting(Ref<UIAccountDeleting> self);

  Step step = Step::Asking;
  Ref<InputField> input;
  Place delete_profile_btn;
};

class UIAccountDeletingLast final : public UIAccountDeletingBase {
 public:
  static constexpr const char* NAME = "UIAccountDeletingLast";

  void Start() override;
};

}  // namespace game
