// UIClubEdit is where a club's leader changes all of it but the name.
#pragma once

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubsHub;

class UIClubEdit final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubEdit";

  static void Open(UIClubsHub& hub);

  void Start() override;
  bool OnAndroidBack() override;

 private:
  Task<void> OnSave();
  void ShowFloater(std::string text);

  Ref<UIClubsHub> hub;
};

}  // namespace game
