/*
 * Shows a notice about club leadership, with its text and illustration chosen by purpose. Open
 * stores the purpose and registers the caller's callback for closing; Start lays out the common
 * parts and then lets Tell fill in the rest. Both buttons only close the window.
 */
#include "clubs/windows/ui_club_transfer_club_ownership.h"

#include <utility>

#include "common/l.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string LEADER_PANEL = "object_pivot/object_anim/";

}  // namespace

void UIClubTransferClubOwnership::Open(EnumPendingPurpose purpose, std::function<void()> on_close) {
  UI::OpenAsync<UIClubTransferClubOwnership>({.init = [purpose, on_close](UIClubTransferClubOwnership& window) {
    // Both arguments are captured by value, since the window may be set up after Open has
    // returned.
    window.purpose = purpose;
    window.AddCloseCb(on_close);
  }}).Forget();
}

void UIClubTransferClubOwnership::Start() {
  Part(LEADER_PANEL + "title/text").Write(L::T("Лидерство в клубе"));
  // Both illustrations start hidden so that Tell has to show only the one it needs. For a purpose
  // other than the two handled below, Tell is not called and neither appears.
  for (const char* part : {"time_counter", "illustration/illustration_found", "illustration/illustration_lost"})
    Part(LEADER_PANEL + part).Hide();
  Part(LEADER_PANEL + "green_btn/image/text").Write(L::T("Понятно"));
  for (const char* button : {"green_btn", "close_btn"}) Part(LEADER_PANEL + button).OnPress([this] { CloseSelf(); });
  if (purpose == EnumPendingPurpose::TransferClubOwnershipReceived)
    Tell("illustration_lost", L::T("Вы получили лидерство в клубе"),
         L::T("Предыдущий лидер давно не появлялся в игре. Теперь лидерство перешло к вам."));
  if (purpose == EnumPendingPurpose::TransferClubOwnershipLost)
    Tell("illustration_found", L::T("Вы потеряли лидерство в клубе!"),
         L::T("Вы очень давно не появлялись в игре. Лидерство клуба перешло к другому участнику."));
}

// The illustration is given by its bare name, as its path is completed here. It must be one of the
// children of "illustration".
void UIClubTransferClubOwnership::Tell(const char* illustration, std::string heading, std::string text) {
  Part(LEADER_PANEL + "illustration/" + illustration).Show();
  Part(LEADER_PANEL + "illustration/text").Write(std::move(heading));
  Part(LEADER_PANEL + "bottom_message_container/text_enter").Write(std::move(text));
}

}  // namespace game
