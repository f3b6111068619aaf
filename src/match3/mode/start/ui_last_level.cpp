#include "match3/mode/start/ui_last_level.h"

#include "common/l.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/next_level.h"

namespace game {

void UILastLevel::Open(std::function<void()> on_close) {
  UI::OpenAsync<UILastLevel>({.and_then = std::move(on_close)}).Forget();
}

void UILastLevel::Start() {
  const bool champs = UIM3Helper::IsActiveTmntChamps();
  const Place plate = Part("plate_anchor/plate_anim");
  plate["close_btn"].OnQuietPress([this] { CloseSelf(); });
  plate["title/text_container_01/text"].Write(L::T("Оставайся с нами"));
  plate["text"].Write(
      champs ? L::T("Вы прошли все уровни, скоро появятся новые.\nПрисоединяйтесь к конкурсу \"Высший свет\"")
             : L::T("Новые уровни появятся уже скоро!"));
  plate["green_btn_anchor/green_btn/image/text"].Write(champs ? L::T("Играть") : L::T("OK"));
  plate["green_btn_anchor/green_btn"].OnQuietPress([this, champs] { champs ? OnPlay() : CloseSelf(); });
  plate["rire_icon"].Show(!champs);
  plate["dedudov_icon"].Show(champs);
}

void UILastLevel::OnPlay() {
  UIM3Helper::PlayNextLevel(false);
  CloseSelf();
}

bool UILastLevel::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
