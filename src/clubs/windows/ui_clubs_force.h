// UIClubsForce suggests clubs: a first one to a player who has none, a livelier one to a member of a sleepy club.
#pragma once

#include <functional>

#include "clubs/windows/ui_clubs_hub_base.h"

namespace game {

class UIClubsForce final : public UIClubsHubBase {
 public:
  static constexpr const char* JOIN = "UIClubsForceJoin";
  static constexpr const char* CHANGE = "UIClubsForceChange";

  void Start() override;
  void OnJoinComplete() override;
  void UpdateAfterLeaveClub() override { InitText(); }
  EnumJoinClubFunnelOpenUI GetOpenUIAnalyticsEvent() const override { return open_ui_analytics_event; }

  // open_ui_analytics_event tells what led here. Any value but ForceJoin also says that joining leaves the player's
  // club first.
  EnumJoinClubFunnelOpenUI open_ui_analytics_event = EnumJoinClubFunnelOpenUI::ForceJoin;

 private:
  bool is_change() const { return open_ui_analytics_event != EnumJoinClubFunnelOpenUI::ForceJoin; }
  void InitText();
  Task<void> ListClubs();
  void AddClubEntry(const ClubInfo& club);
  void OpenInfoClub(const ClubInfo& club);

  ClubMember me;
  bool is_first_show_club_info = true;
};

// The action follows when the window closes.
struct UIClubsForceJoin {
  static void Open(std::function<void()> and_then);
};
struct UIClubsForceChange {
  static void Open(EnumJoinClubFunnelOpenUI open_ui_analytics_event, std::function<void()> and_then);
};

}  // namespace game
