// Windows that tell how a serial begins, what its rules are, and how it has ended.
#pragma once

#include <functional>

#include "assets/lent_layouts.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/dialogs/ui_notice.h"

namespace game {

class UIMesaSerialWelcome final : public UINotice {
 public:
  static constexpr const char* NAME = "UIMesaSerialWelcome";
  void Start() override;
  void OnRelease() override;

 private:
  LentLayouts lent_layouts;
};

class UIMesaSerialGuide final : public UIGuide {
 public:
  static constexpr const char* NAME = "UIMesaSerialGuide";
  void Start() override;
  void OnRelease() override;

 private:
  LentLayouts lent_layouts;
};

class UIMesaSerialFinishConfirmation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMesaSerialFinishConfirmation";
  static void Show(bool success, std::function<void()> done);

  void Start() override;
  bool OnAndroidBack() override;

  bool success = false;
};

}  // namespace game
