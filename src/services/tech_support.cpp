/*
 * Takes a player to the support. A request first sends the player's data to the remote log and
 * waits briefly for it, then opens the widget, or the web page while there is no widget, or else a
 * message that support can't be reached. One flag holds back further requests until that point.
 * Whichever way it ends, those waiting for the dialog to close are told once.
 */
#include "services/tech_support.h"

#include <utility>

#include "common/events_system.h"
#include "common/g.h"
#include "common/l.h"
#include "common/settings.h"
#include "core/log.h"
#include "engine/base/data.h"
#include "services/browser.h"
#include "services/publisher/pkit_bridge.h"
#include "ui/dialogs/ui_message.h"

namespace game {

TechSupportInfo TechSupportExtensions::BuildMetadataMap(EnumTechSupportPlacement placement,
                                                        const ITechSupportUserMetadata& metadata) {
  return {{"Player ID", metadata.GetPlayerId()},
          {"Player Name", metadata.GetPlayerName()},
          {"Current M3 Level", std::to_string(metadata.GetLevel())},
          {"M3 Level Failed Attempts", std::to_string(metadata.GetLevelFailedAttempts())},
          {"USD Paid", std::to_string(metadata.GetUSDPaid())},
          {"Last Crash Report", metadata.GetCrashReport()},
          {"Last M3 Replay", metadata.GetLastM3Replay()},
          {"Config Bundle Version", metadata.GetConfigBundleVersion()},
          {"Source Placement", EventText(placement)}};
}

PinefieldTechSupport::~PinefieldTechSupport() {
  // Both tasks use this object, and the widget is shared with the SDK, so neither may keep a way
  // back to it.
  getting_ready.Cancel();
  request.Cancel();
  if (widget) widget->delegate = nullptr;
}

void PinefieldTechSupport::Init() {
  getting_ready = DelayedInitAfterPKITReady();
}

Task<void> PinefieldTechSupport::DelayedInitAfterPKITReady() {
  while (!pkit.IsInitializedAndLoggedIn()) co_await NextFrame{};
  co_await NextFrame{};
  widget = PublisherSDK::support;
  // The delegate is set before tickets are asked for, so that the answer finds its receiver.
  widget->delegate = this;
  widget->CheckTickets();
}

bool PinefieldTechSupport::HasAddress() const {
  return widget || !Settings::PKIT_SUPPORT_WEB_URL.empty();
}

void PinefieldTechSupport::CheckUnreadResponses() {
  if (widget) widget->CheckTickets();
}

void PinefieldTechSupport::Contact(EnumTechSupportPlacement placement, TechSupportInfo extra_info) {
  // The exchange sets the flag and gives its old value, so a second tap is dropped together with
  // its `extra_info`. ShowPinefieldUI clears the flag.
  if (!std::exchange(ui_in_progress, true)) request = AccessTechSupport(placement, std::move(extra_info));
}

Task<void> PinefieldTechSupport::AccessTechSupport(EnumTechSupportPlacement placement, TechSupportInfo extra_info) {
  // A player who asks for help because the servers are silent does not wait for them long.
  constexpr float LONGEST_WAIT = 5;
  const auto report = Log::ErrorRemote("[TECH_SUPPORT_UPDATE]: " + BuildMetadataJson(placement, extra_info));
  // The deadline is fixed here, once, and not moved by later calls. The wait ends when the report
  // is done or after 5 seconds.
  const auto is_over = [report, latest = G::GetEngineTime() + LONGEST_WAIT] {
    return report.IsDone() || G::GetEngineTime() > latest;
  };
  co_await Until{is_over};
  co_await NextFrame{};  // also without a server, so that two taps in a frame are one request
  ShowPinefieldUI();
}

std::string PinefieldTechSupport::BuildMetadataJson(EnumTechSupportPlacement placement,
                                                    const TechSupportInfo& extra_info) const {
  Data record = Data::Record();
  // ProvideMetadata must have been called before the first request, as `metadata` is null until
  // then.
  for (const auto& [key, value] : TechSupportExtensions::BuildMetadataMap(placement, *metadata)) record.Put(key, value);
  for (const auto& [key, value] : extra_info) record.Put(key, value);
  return record.Print();
}

void PinefieldTechSupport::ShowPinefieldUI() {
  ui_in_progress = false;
  if (widget) {
    widget->ShowWidget();
    has_unread = false;
  } else if (Browser::TryOpen(Settings::PKIT_SUPPORT_WEB_URL)) {
    OnDialogClosed();  // the page is in a program of its own, so the game goes on at once
  } else {
    SayThatNobodyAnswers();
  }
}

void PinefieldTechSupport::SayThatNobodyAnswers() {
  // The waiting callbacks move into the message, which leaves the list empty, so they run when the
  // message is closed and not a second time.
  const Message message{L::T("Поддержка"), L::T("Связаться с поддержкой сейчас не получится."), L::T("Понятно"),
                        [waiting = std::exchange(OnSupportDialogClosed, {})] {
                          for (const auto& tell : waiting) tell();
                        }};
  // After a fatal stop the message goes through this callback instead of a window, so it must be
  // set by then.
  if (G::self->fatal_stop) return say_without_windows(message);
  UIMessage::Show(message.title, message.text, message.button).AddCloseCb(message.on_close);
}

void PinefieldTechSupport::OnDialogClosed() {
  // The list is emptied before the calls, so a callback may add a new one for the next dialog
  // without disturbing this loop.
  for (const auto& tell : std::exchange(OnSupportDialogClosed, {})) tell();
}

void PinefieldTechSupport::OnDialogError(const std::string& message) {
  Log::Error("Pinefield support dialog error " + message);
  // A failed dialog counts as closed, or those waiting for it would never go on.
  OnDialogClosed();
}

void PinefieldTechSupport::OnTicketsError(const std::string& message) {
  Log::Error("Pinefield support failed to retrieve tickets " + message);
}

}  // namespace game
