// UIClubRequestJoinPrivate tells what became of the player's requests to private clubs: one has let them in, some have
// refused, or they still think about it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "progression/inventory/limits.h"
#include "records/net/clubs.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubRequestJoinPrivate final : public UIWindowBase {
 public:
  static constexpr const char* ACCEPT = "UIClubRequestJoinPrivateAccept";
  static constexpr const char* REJECT = "UIClubRequestJoinPrivateReject";
  static constexpr const char* ACTIVE = "UIClubRequestJoinPrivateActive";

  static void OpenAccept(const ClubInfo& club);
  static void OpenReject(std::vector<ClubInfo> clubs, std::int32_t amount);      // of which the clubs are those known
  static void OpenActive(LimitId timer_limit_id, std::optional<ClubInfo> club);  // none: there are several

  void Start() override;

 private:
  static std::string RejectMessage(const std::vector<ClubInfo>& clubs, std::int32_t amount);
  void SetupTimer();
  void OnAccept();

  std::string title, message, caption;
  ClubFlag flag = ClubFlag::None;
  LimitId timer_limit_id;  // none: nothing is counted down
  bool leads_to_clubs = false;
};

}  // namespace game
