// UIClubTransferClubOwnership tells the player that they lead their club now, or no longer.
#pragma once

#include <functional>

#include "records/save/player_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubTransferClubOwnership final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubTransferClubOwnership";

  static void Open(EnumPendingPurpose purpose, std::function<void()> on_close);

  void Start() override;

 private:
  void Tell(const char* illustration, std::string heading, std::string text);

  EnumPendingPurpose purpose{};
};

}  // namespace game
