// UIClubsHubBase is a window from which players join and leave clubs.
#pragma once

#include "engine/base/task.h"
#include "records/analytics/event_bases_enums.h"
#include "records/net/clubs.h"
#include "records/rpc.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class ClubsAPI;

class UIClubsHubBase : public UIWindowBase {
 public:
  void Start() override;
  void OnRelease() override;
  bool OnAndroidBack() override;

  // Leaving takes two steps: what it means, as the servers put it, and that very record back as the player's yes.
  Task<Poly<ClubLeaveConfirm>> TryLeaveCurrentClub();  // none after a failure, which the player has been told of
  Task<bool> LeaveCurrentClubConfirm(Poly<ClubLeaveConfirm> confirm);

  virtual void OnJoinComplete() {}
  virtual void UpdateAfterLeaveClub() {}
  // The servers refuse what doesn't go with the player's club, and that may be another than the window shows.
  virtual void OnRefused();
  void TellFailure(const IRpc& call);
  virtual EnumJoinClubFunnelOpenUI GetOpenUIAnalyticsEvent() const { return EnumJoinClubFunnelOpenUI::None; }

  static bool TellIfLocked();  // whether the player's level is too low for clubs

  ClubsAPI* clubs_api = nullptr;

 protected:
  void SendGameAnalyticsEvent(EnumJoinClubFunnelEvent step, std::int32_t club_type) const;
};

}  // namespace game
