#include "shop/offers/windows/treasury/ui_treasury_lockbox.h"

#include "common/l.h"
#include "ui/ui.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UITreasuryLockbox::ShowReward(std::function<void()> start_animation, std::function<void()> end,
                                   Vec3 start_position, std::vector<ItemAmount> rewards, int lockbox_icon_index) {
  UI::OpenAsync<UITreasuryLockbox>(
      [=](UITreasuryLockbox& window) {
        window.start_animation = start_animation;
        window.end = end;
        window.start_position = start_position;
        window.rewards = rewards;
        window.lockbox_icon_index = lockbox_icon_index;
      },
      {}, {}, false)
      .Forget();
}

void UITreasuryLockbox::Start() {
  UIGiftBox::Start();
  GetChild("ui_safe_area/title_txt").SetActive(false);
  ChildText("ui_safe_area/title_pink_txt", L::T("Поздравляем!"));
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  SelectBox(lockbox_icon_index);
}

}  // namespace game
