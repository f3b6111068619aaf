// The windows of the letters that clubs send.
#pragma once

#include <functional>

#include "records/save/clubs.h"
#include "records/save/player_enums.h"

namespace game {

struct UIClubInvitation {
  static void Open(const DataClubInvite&, const std::function<void()>& on_close) { on_close(); }  // stub: the window
};

struct UIClubTransferClubOwnership {
  static void Open(EnumPendingPurpose, const std::function<void()>& on_close) { on_close(); }  // stub: the window
};

}  // namespace game
