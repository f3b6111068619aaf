#include "match3/mode/start/ui_last_level.h"

#include "common/l.h"
#include "ui/ui.h"

namespace game {

void UILastLevel::Open(std::function<void()> on_close) {
  UI::OpenAsync<UILastLevel>(std::move(on_close), {}).Forget();
}

// stub: while the champions' tournament runs, it has levels for this player
void UILastLevel::Start() {
  MakeButton("plate_anchor/plate_anim/close_btn", [this] { CloseSelf(); });
  ChildText("plate_anchor/plate_anim/title/text_container_01/text", L::T("Оставайся с нами"));
  ChildText("plate_anchor/plate_anim/text", L::T("Новые уровни появятся уже скоро!"));
  ChildText("plate_anchor/plate_anim/green_btn_anchor/green_btn/image/text", L::T("OK"));
  MakeButton("plate_anchor/plate_anim/green_btn_anchor/green_btn", [this] { CloseSelf(); });
  GetChild("plate_anchor/plate_anim/rire_icon").SetActive(true);
  GetChild("plate_anchor/plate_anim/dedudov_icon").SetActive(false);
}

bool UILastLevel::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
