/*
 * Fills a row for one club and switches it between a button and a waiting state. The player's
 * limits decide which: Update polls them for a new request, UpdateClubStatusView redraws the row,
 * and the timer calls OnRejected when the request expires.
 */
#include "clubs/windows/club_entry.h"

#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_request_join_private.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "progression/inventory/limits.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"

namespace game {

ClubEntry& ClubEntry::Add(const SceneObject& tpl, const ClubInfo& club, std::function<void()> on_open) {
  const Place row = CloneTpl(tpl);
  row.Show();
  auto& entry = row->Add<ClubEntry>();
  entry.club = club;

  const ConfClubs& conf = G::self->clubs_hub->config();
  // Copied here, because the next line moves the callback away.
  row.OnPress(on_open);
  row["image/btn"].OnPress(std::move(on_open));
  row["image/btn/image/text"].Write(L::T("Вступить /note opens the club's page"));
  row["image/club_name"].Write(Label::Literal(club.name));
  row["image/time_counter/title_text"].Write(L::T("на рассмотрении:"));
  UIClubsHelper::FillMembers(row["image/counter_container"], conf, club.members);
  UIClubsHelper::FillFlag(row["image/flag_container/placeholder_148x187"], conf, club.flag);
  entry.UpdateClubStatusView();
  return entry;
}

void ClubEntry::Update() {
  // The poll covers just the start of waiting; its end comes through the timer.
  if (!is_waiting && HasRequest()) UpdateClubStatusView();
}

bool ClubEntry::HasRequest() const {
  return G::self->limits->IsMax({EnumLimit::club_priv_club_join_request, club.id});
}

void ClubEntry::UpdateClubStatusView() {
  is_waiting = HasRequest();
  Place(Owner())["image/btn"].Show(!is_waiting);
  Place(Owner())["image/time_counter"].Show(is_waiting);
  const bool has_deadline = UIClubsHelper::PrivateClubsHaveADeadline();
  Place(Owner())["image/time_counter/plate"].Show(has_deadline);
  if (!is_waiting || !has_deadline) return;
  auto& timer = AddComponentOnce<TimerView>(Place(Owner())["image/time_counter/plate/text"]);
  timer.format = TimerView::Format::Interval;
  timer.Init([request = LimitId{EnumLimit::club_priv_club_join_request, club.id}] {
    return G::self->limits->GetSecondsBeforeExpired(request, G::GetTimeStamp());
  });
  // The reference is tested because the row may be gone when the time runs out.
  timer.on_time_run_out = [self = Ref(this)] {
    if (self) self->OnRejected();
  };
}

void ClubEntry::OnRejected() {
  // The limit has to go first. Otherwise HasRequest would still be true below, and the row would
  // go on waiting with an expired timer.
  G::self->limits->Remove({EnumLimit::club_priv_club_join_request, club.id});
  UIClubRequestJoinPrivate::OpenReject({club}, 1);
  UpdateClubStatusView();
}

}  // namespace game
