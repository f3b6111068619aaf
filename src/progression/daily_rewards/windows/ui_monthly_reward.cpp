/*
 * Opens the gift box window for one milestone and dresses it to match. ShowReward passes the
 * values through init, which has to run before Start, as that picks the variant by index.
 */
#include "progression/daily_rewards/windows/ui_monthly_reward.h"

#include "common/l.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/sprite_variants.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIMonthlyReward::ShowReward(SettledItems rewards, std::function<void()> start_animation, std::function<void()> end,
                                 Vec3 start_position, int index) {
  // The values are captured by copy, since the window opens asynchronously.
  UI::OpenAsync<UIMonthlyReward>({.init = [=](UIMonthlyReward& window) {
    window.rewards = rewards;
    window.start_animation = start_animation;
    window.end = end;
    window.start_position = start_position;
    window.index = index;
  }}).Forget();
}

void UIMonthlyReward::Start() {
  UIGiftBox::Start();
  EnsureComponent<SpriteVariants>().SetVariant(index);
  SetTitle(L::T("Твоя награда"));
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

}  // namespace game
