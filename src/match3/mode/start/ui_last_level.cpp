#include "match3/mode/start/ui_last_level.h"

#include "common/l.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/next_level.h"

namespace game {

void UILastLevel::Open(std::function<void()> on_close) {
  UI::OpenAsync<UILastLevel>(std::move(on_close), {}).Forget();
}

void UILastLevel::Start() {
  const bool champs = UIM3Helper::IsActiveTmntChamps();
  SceneObject& plate = GetChild("plate_anchor/plate_anim");
  UIExtensions::ChildButton(plate, "close_btn", [this] { CloseSelf(); });
  UIExtensions::ChildText(plate, "title/text_container_01/text", L::T("Оставайся с нами"));
  UIExtensions::ChildText(
      plate, "text",
      champs ? L::T("Вы прошли все уровни, скоро появятся новые.\nПрисоединяйтесь к конкурсу \"Высший свет\"")
             : L::T("Новые уровни появятся уже скоро!"));
  UIExtensions::ChildText(plate, "green_btn_anchor/green_btn/image/text", champs ? L::T("Играть") : L::T("OK"));
  UIExtensions::ChildButton(plate, "green_btn_anchor/green_btn", [this, champs] { champs ? OnPlay() : CloseSelf(); });
  game::GetChild(plate, "rire_icon").SetActive(!champs);
  game::GetChild(plate, "dedudov_icon").SetActive(champs);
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
