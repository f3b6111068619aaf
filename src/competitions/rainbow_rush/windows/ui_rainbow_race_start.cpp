/*
 * Runs the window that announces a started race, while derived classes supply the reward and open
 * the table. Start fills in the texts, gift and avatar; the button, a background tap and the back
 * key all end in Next, which opens the table and closes this window.
 */
#include "competitions/rainbow_rush/windows/ui_rainbow_race_start.h"

#include <utility>

#include "common/l.h"
#include "match3/mode/start/level_start_window.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIRainbowRaceStart::Start() {
  Part("title").Write(L::T("Конкурс \"Радужный раж\" начался!"));
  Part("bottom_text").Write(L::T("Желаем удачи!"));
  ShowReward();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  const Place button = Part("continue_btn_anchor/continue_btn_anim/continue_btn");
  UIExtensions::SetupContinueButton(button);
  button.OnPress([this] { Next(); });
}

// ShowReward draws one gift large, and several in a row.
void UIRainbowRaceStart::ShowReward() {
  // An empty reward hides the gift, one item gets an icon and a name, and three items go to the
  // reward slots without either.
  const auto reward = GetWelcomeReward();
  const bool is_one = reward.size() == 1;
  Part("gift").Show(!reward.empty());
  Part("gift/heart").Show(is_one);
  Part("text_counter").Show(is_one);
  if (is_one) {
    Part("gift/heart").Draw(UIRewardUtils::GetIcon(reward.front(), true), SpriteFit::PreserveHeight);
    Part("text_counter").Write(UIRewardUtils::GetRewardName(reward.front(), false));
  } else if (!reward.empty()) {
    RewardSlots::Show(Part("reward_layouts"), reward);
  }
}

void UIRainbowRaceStart::Next() {
  // Next can be reached in three ways, so the flag keeps a quick second tap from opening a second
  // table.
  if (std::exchange(is_left, true)) return;
  // With a level start window open, the table is told not to wait for other UI.
  OpenTable(!UI::Exists<LevelStartWindow>());
  CloseSelf();
}

}  // namespace game
