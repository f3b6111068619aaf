/*
 * Carries out the two steps of leaving a club and tells the player of calls that failed. Start
 * must come before the calls made here, since it sets clubs_api, and OnRelease ends the
 * subscription and clears the pointer. The window may be gone when an awaited call returns, so the
 * coroutines keep a Ref to it and test that before they touch the window again.
 */
#include "clubs/windows/ui_clubs_hub_base.h"

#include "analytics/game_analytics.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/limits.h"
#include "records/net/club_calls.h"
#include "records/net/remote_error.h"

namespace game {

void UIClubsHubBase::Start() {
  clubs_api = &G::self->clubs_hub->api;
  UIClubsHelper::SubscribeUI(*clubs_api);
}

void UIClubsHubBase::OnRelease() {
  // clubs_api points into the hub, so the hub is tested too: it may be gone before the window is.
  if (clubs_api && G::self->clubs_hub) UIClubsHelper::UnsubscribeUI(*clubs_api);
  clubs_api = nullptr;
}

bool UIClubsHubBase::OnAndroidBack() {
  CloseSelf();
  return true;
}

Task<Poly<ClubLeaveConfirm>> UIClubsHubBase::TryLeaveCurrentClub() {
  const Ref self(this);
  RPC_CLUB_LEAVE call;
  if (co_await clubs_api->Call(call)) co_return call.rsp.confirm;
  if (self) TellFailure(call);
  co_return Poly<ClubLeaveConfirm>();
}

Task<bool> UIClubsHubBase::LeaveCurrentClubConfirm(Poly<ClubLeaveConfirm> confirm) {
  const Ref self(this);
  RPC_CLUB_LEAVE_CONFIRM call;
  call.req.confirm = std::move(confirm);
  if (!co_await clubs_api->Call(call)) {
    if (self) TellFailure(call);
    co_return false;
  }
  G::self->clubs_hub->last_club.reset();  // or the next attempt to join a club would leave this one again
  G::self->limits->Remove(EnumLimit::club_join_ui_opened_first_time);
  // The window is needed just for this; the hub and the limits above are updated even if it has
  // closed, as the club has been left either way.
  if (self) UpdateAfterLeaveClub();
  co_return true;
}

void UIClubsHubBase::OnRefused() {
  G::self->clubs_hub->CheckMyLastClub().Forget();
}

void UIClubsHubBase::TellFailure(const IRpc& call) {
  UIClubsHelper::ShowUIError(Ref(this));
  const RemoteError* const error = RemoteErrorOf(call);
  // A call can also fail without an error from the servers; then nothing was refused, and the
  // membership isn't looked at again.
  if (error && error->serr != EnumServerError::NONE) OnRefused();
}

bool UIClubsHubBase::TellIfLocked() {
  if (G::self->clubs_hub->AreClubsUnlocked(*G::self->m3_levels)) return false;
  UIClubsHelper::ShowMessage(L::T("Вам пока недоступны клубы"));
  return true;
}

void UIClubsHubBase::SendGameAnalyticsEvent(EnumJoinClubFunnelEvent step, std::int32_t club_type) const {
  GameAnalytics::Event(
      GameAnalytics::MakeEventJoinClubFunnel<EventJoinClubFunnel>(step, GetOpenUIAnalyticsEvent(), club_type));
}

}  // namespace game
