/*
 * Gets a transfer code and shows it in a window with a button for copying it and one that leads to
 * the store. Show covers the wait with a loading indicator. If no code comes, the player gets the
 * regular update prompt instead, and the guide is tried again when a missing server session comes
 * up.
 */
#include "account/transfer/ui_account_transfer_guide.h"

#include "account/transfer/account_transfer_codes.h"
#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "engine/device/clipboard.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "services/service_windows.h"
#include "tutorials/tutorial.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/ui_extensions.h"

namespace game {

Task<void> UIAccountTransferGuide::Show() {
  UILongLoadingIndicator::Show(false).Forget();
  const std::string code = co_await G::self->account_transfer_codes->RequestCode();
  if (code.empty()) {
    Log::Error("Failed to get an account transfer code, fallback to a regular app update UI");
    UILongLoadingIndicator::Close();
    // The fallback runs on its own, so Show ends at once, and ShowBlocking doesn't wait for a
    // session.
    ShowFallbackUI().Forget();
    co_return;
  }
  // The update window never closes by itself, so it goes before the guide would wait for it.
  UI::Close(WindowClass::Named("UIAppUpdate"));
  auto opening = UI::OpenAsync<UIAccountTransferGuide>(
      {.init = [code](UIAccountTransferGuide& guide) { guide.account_transfer_code = code; }});
  co_await opening.ToItsEnd();
  UILongLoadingIndicator::Close();
}

Task<void> UIAccountTransferGuide::ShowBlocking() {
  co_await Show();
  while (UI::Exists<UIAccountTransferGuide>()) co_await NextFrame{};
}

Task<void> UIAccountTransferGuide::ShowFallbackUI() {
  ShowAppUpdate();
  // With a session already up, the code failed for another reason, and trying again from here
  // could go round in circles.
  if (G::self->server_api->HasActiveSession()) co_return;
  while (!G::self->server_api->HasActiveSession()) co_await NextFrame{};
  co_await Show();
}

// The code must be in place by now, as the labels are written once.
void UIAccountTransferGuide::Start() {
  L::DEBUG_TOGGLE.Set(false);
  for (const char* path : {"plate_03_anchor/plate/image_01/plate/text", "plate_04_anchor/plate/text_code"})
    Part(path).Write(Label::Literal(account_transfer_code));
  Part("green_btn_anchor/green_btn").OnPress(game::VisitStore);
  btn_copy = Part("plate_04_anchor");
  btn_copy.OnPress([this] { OnCopyButton(); });
}

void UIAccountTransferGuide::OnCopyButton() {
  SetClipboardText(account_transfer_code);
  UIExtensions::ShowInfoFText(*btn_copy, L::T("Copied!"), true, 800, 320);
}

void UIAccountTransferGuide::OnBackgroundClick() {
  if (const auto* hint = G::self->conf->Find<ProtoTutorial>("@tutorial/manual/account_transfer_hint"))
    G::self->tutorial->RunTutorial(*hint, {.force_run = true});
}

}  // namespace game
