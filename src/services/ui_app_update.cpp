/*
 * Opens the update window as a demand or as a suggestion and leads its button to the store. Both
 * ways fill the same texts and differ in show_close_button, which decides whether the player can
 * leave. Start copies the texts into the window's parts once, so a text changed after it does not
 * reach the screen. The link is built anew at each press, with a counter that goes up every time.
 */
#include "services/ui_app_update.h"

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/l.h"
#include "common/settings.h"
#include "core/text/url.h"
#include "engine/base/url_encoding.h"
#include "engine/scene/scene_object.h"
#include "services/browser.h"
#include "ui/ui.h"
#include "ui/windows/force_keep_input_enabled.h"
#include "ui/windows/window_end.h"

namespace game {

void UIAppUpdate::Show() {
  UI::OpenSync<UIAppUpdate>().FillCommonTexts();
}

void UIAppUpdate::ShowIfNotExists() {
  if (!UI::Exists<UIAppUpdate>()) Show();
}

Task<void> UIAppUpdate::SuggestUpdateSoft() {
  const auto pre_init = [](UIAppUpdate& window) {
    window.FillCommonTexts();
    window.show_close_button = true;
  };
  // The opening task is let go with Forget, so end is what tells this coroutine that the window is
  // over.
  const WindowEnd end;
  UI::OpenAsync<UIAppUpdate>({.pre_init = pre_init, .and_then = end, .wait_other_ui = false}).Forget();
  co_await end.Comes();
}

void UIAppUpdate::FillCommonTexts() {
  title = L::T("Обновление");
  message = L::T("Пожалуйста, обнови игру, милая!");
  bubble_message = L::T("Ой, вышло обновление!");
  button_text = L::T("Обновить");
}

void UIAppUpdate::Start() {
  const std::string plate = "plate_anchor/plate_anim/", button = plate + "green_btn_anchor/green_btn";
  Part(plate + "close_btn").OnPress([this] { OnPressedClose(); });
  Part(plate + "close_btn").Show(show_close_button);
  Part(button).Show();
  Part(button + "/image/text").Write(button_text);
  Part(button).OnPress(VisitStore);
  Part(button)->GetOrAdd<ForceKeepInputEnabled>();
  Part(plate + "title/text_container_01/text").Write(title);
  Part(plate + "text_02").Write(message);
  Part(plate + "plate_anchor/plate/text_01").Write(bubble_message);
}

void UIAppUpdate::OnPressedClose() {
  // A click on the background comes here too, so hiding the button alone would not keep the window
  // open.
  if (show_close_button) CloseSelf();
}

void UIAppUpdate::VisitStore() {
  Browser::Open(BuildUpdateURL());
}

std::string UIAppUpdate::BuildUpdateURL() {
  return BuildStoreURL(click_counter, G::GetTimeStamp());
}

std::string UIAppUpdate::BuildStoreURL(PrefInt& attempts, std::int64_t time) {
  // This comes before the check of the address, so an attempt counts even when no link can be
  // made.
  attempts.Inc();
  if (!Browser::IsWebAddress(Settings::STORE_URL)) return {};
  const QueryPairs facts{{"attempt", std::to_string(attempts.Get())},
                         {"pid", std::to_string(StatsUtil::GetInGamePlayerId())},
                         {"t", std::to_string(time)},
                         {Settings::STORE_REDIRECT_PARAM_SRC_VERSION, Settings::VERSION()}};
  std::string url = Settings::STORE_URL;
  for (const auto& [key, value] : facts) url = RemoveQueryStringByKey(url, key);
  return url + (url.find('?') == url.npos ? "?" : "&") + UrlEncodeForm(facts);
}

}  // namespace game
