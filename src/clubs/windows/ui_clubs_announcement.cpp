/*
 * Presents clubs to a player and offers either to join or, while clubs are locked, just to close.
 * AfterStart sets up the panel taken from the base class, and the state of the lock decides the
 * button's text and action. OnCloseAction runs at most once for each time it is set: on closing,
 * or handed over to JoinClub.
 */
#include "clubs/windows/ui_clubs_announcement.h"

#include <utility>

#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

void UIClubsAnnouncement::Open(bool wait_other_ui) {
  UI::OpenAsync(WindowClass::Of<UIClubsAnnouncement>(), {.wait_other_ui = wait_other_ui}).Forget();
}

void UIClubsAnnouncement::AfterStart() {
  Text("title/text", L::T("Клубы"));
  for (const char* hidden : {"gift_list_scroll_view", "scrolling_plate", "no_gifts",
                             "club_join/plate_anchor/plate/green_btn", "club_join/orange_btn", "club_join/text"})
    PanelPart(hidden).Hide();
  PanelPart("club_join").Show();

  const std::int64_t first_reward = GetAvailableItem({conf().first_time_join_reward}).amount;
  // The reward is promised only if it is worth something and the player has never been in a club,
  // since it is for the first one.
  PanelPart("club_join/enter_container").Show(first_reward != 0 && !ClubsHub::WasAtClubAnywhere(*G::self->limits));
  Text("club_join/enter_container/text_enter", L::T("Вступите в первый клуб и получите"));
  Text("club_join/enter_container/coin_counter/text", UIExtensions::FmtCoins(first_reward));

  const bool are_unlocked = clubs_hub().AreClubsUnlocked(*G::self->m3_levels);
  ShowRestriction(true, are_unlocked ? L::T("Вступить сейчас") : TellMinLevel());
  const Place button = PanelPart("club_join/green_btn");
  button.Show();
  button["image/text"].Write(L::T(are_unlocked ? "Вступить" : "Понятно /note 'Got it' button in clubs"));
  // The lock state is captured by value, so a press does what the button's text said when it was
  // drawn.
  button.OnPress([this, are_unlocked] {
    if (are_unlocked)
      OnJoinClub();
    else
      CloseSelf();
  });
}

void UIClubsAnnouncement::OnJoinClub() {
  // The exchange empties OnCloseAction as it passes it on. Without that, OnClose would run the
  // same action a second time.
  JoinClub(std::exchange(OnCloseAction, nullptr));
}

void UIClubsAnnouncement::OnClose() {
  // The member is cleared before the action runs, so a repeated OnClose finds nothing to call.
  if (const auto action = std::exchange(OnCloseAction, nullptr)) action();
  UIClubGiftsBase::OnClose();
}

}  // namespace game
