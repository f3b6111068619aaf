// UIClubsAnnouncement tells what clubs are good for, and from which level on they are open.
#pragma once

#include "clubs/windows/ui_club_gifts_base.h"

namespace game {

class UIClubsAnnouncement final : public UIClubGiftsBase {
 public:
  static constexpr const char* NAME = "UIClubsAnnouncement";

  static void Open(bool wait_other_ui);

  void OnClose() override;

  std::function<void()> OnCloseAction;  // when it closes, or the clubs that it has led to

 private:
  void AfterStart() override;
  void OnJoinClub();
};

}  // namespace game
