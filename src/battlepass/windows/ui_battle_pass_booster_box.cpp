#include "battlepass/windows/ui_battle_pass_booster_box.h"

#include "common/l.h"
#include "ui/ui.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIBattlePassBoosterBox::Show(int lockbox_index, std::vector<ItemAmount> rewards, const SceneObject* source,
                                  std::function<void()> and_then) {
  const auto start = source ? std::optional(source->transform.Position()) : std::nullopt;
  UI::OpenAsync<UIBattlePassBoosterBox>([=](UIBattlePassBoosterBox& window) {
    window.lockbox_index = lockbox_index;
    window.rewards = rewards;
    window.start_position = start;
    if (and_then) window.AddCloseCb(and_then);
  }).Forget();
}

void UIBattlePassBoosterBox::Start() {
  if (!start_position) start_position = GetChild("continue_btn_anchor/continue_btn").transform.Position();
  can_skip_arrival = false;
  UIGiftBox::Start();
  GetChild("ui_safe_area/title_txt").SetActive(false);
  ChildText("ui_safe_area/title_pink_txt", L::T("Поздравляем!"));
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  SelectBox(lockbox_index);
}

}  // namespace game
