// UIClubAboutMine is the page of the player's own club, where its leader changes it and all may leave it.
#pragma once

#include "engine/base/task.h"
#include "records/net/clubs.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubsHub;

class UIClubAboutMine final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubAboutMine";

  static void Open(UIClubsHub& hub);

  void Start() override;
  bool OnAndroidBack() override;

 private:
  void OnChange();
  Task<void> OnLeave();
  static std::string QuestionBeforeLeaving(const ClubLeaveConfirm& confirm);

  Ref<UIClubsHub> ui_hub;
};

}  // namespace game
