/*
 * Asks the player whether to download and passes the answer on through one of two callbacks. Show
 * stores both in the window, and Start connects the buttons. A confirmed download is called from
 * OnPressedDownload, while a refusal is called from OnClose, where closing ends up.
 */
#include "app/content/ui_asset_download_prompt.h"

#include <utility>

#include "common/l.h"
#include "common/platform.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/force_keep_input_enabled.h"

namespace game {

Task<void> UIAssetDownloadPrompt::Show(Action download_btn_action, Action reject_action) {
  return UI::OpenAsync<UIAssetDownloadPrompt>({.init = [=](UIAssetDownloadPrompt& window) {
    window.download_action = download_btn_action;
    window.reject_action = reject_action;
  }});
}

void UIAssetDownloadPrompt::Start() {
  const std::string plate = "plate_anchor/plate_anim/";
  const Place close_btn = Part(plate + "close_btn");
  close_btn.OnPress([this] { CloseSelf(); });
  close_btn->GetOrAdd<ForceKeepInputEnabled>();  // on the way home from a level, input is locked
  Part(plate + "title/text_container_01/text").Write(L::T("Загрузите ресурсы"));
  Part(plate + "plate_anchor/plate/text_01").Write(L::T("Ресурсы новой главы не загружены!"));
  Part(plate + "message_container/text")
      .Write(L::T("Убедитесь в том, что у вас подключен интернет, и нажмите кнопку \"Загрузить\""));
  Part(plate + "green_btn/image/text").Write(L::T("Загрузить"));

  download_btn = Part(plate + "green_btn");
  download_btn.OnPress([this] { OnPressedDownload(); });
  download_btn->GetOrAdd<ForceKeepInputEnabled>();
}

// The buttons stay usable while the window closes.
void UIAssetDownloadPrompt::OnPressedDownload() {
  // Without a connection the window stays open and nothing is marked as confirmed, so the player
  // can try again or close it.
  if (Platform::InternetIsTurnedOff())
    return UIExtensions::ShowInfoFText(*download_btn, L::T("Нет подключения к интернету"), true, 800, 320);
  // OnClose reads this flag to tell a download from a refusal, so it is set before CloseSelf.
  download_confirmed = true;
  // OnClose clears the member, so the action is moved out first. A second tap finds it empty and
  // calls nothing.
  const Action download = std::exchange(download_action, nullptr);
  CloseSelf();
  if (download) download();
}

void UIAssetDownloadPrompt::OnClose() {
  download_action = nullptr;
  const Action reject = std::exchange(reject_action, nullptr);
  if (reject && !download_confirmed) reject();
  UIWindowBase::OnClose();
}

}  // namespace game
