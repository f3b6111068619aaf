// UIClubInvitation is a letter in which another player invites this one to their club.
#pragma once

#include <functional>

#include "engine/base/task.h"
#include "records/save/clubs.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubInvitation final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubInvitation";

  static void Open(const DataClubInvite& invite, std::function<void()> on_close);

  void Start() override;

 private:
  void OnAccept();
  Task<void> DrawSenderAvatar();

  DataClubInvite invite;
};

}  // namespace game
