#include "competitions/rainbow_rush/windows/ui_rainbow_race_start.h"

#include <utility>

#include "common/l.h"
#include "match3/mode/start/level_start_window.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIRainbowRaceStart::Start() {
  const std::vector<ItemAmount> reward = GetWelcomeReward();
  Part("title").Write(L::T("Конкурс \"Радужный раж\" начался!"));
  Part("bottom_text").Write(L::T("Желаем удачи!"));
  Part("text_counter").Write(reward.empty() ? "" : UIRewardUtils::GetRewardName(reward.front(), false));
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  const Place button = Part("continue_btn_anchor/continue_btn_anim/continue_btn");
  UIExtensions::SetupContinueButton(button);
  button.OnPress([this] { Next(); });
}

void UIRainbowRaceStart::Next() {
  if (std::exchange(is_left, true)) return;
  OpenTable(!UI::Exists<LevelStartWindow>());
  CloseSelf();
}

}  // namespace game
