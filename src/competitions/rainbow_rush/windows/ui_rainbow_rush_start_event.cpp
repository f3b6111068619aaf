#include "competitions/rainbow_rush/windows/ui_rainbow_rush_start_event.h"

#include "common/l.h"
#include "competitions/rainbow_rush/rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIRainbowRushStartEvent::Open(RainbowRush& rush, std::function<void()> on_close, bool wait_other_ui) {
  const auto init = [&rush, on_close = std::move(on_close)](UIRainbowRushStartEvent& window) {
    window.rush = &rush;
    window.on_close = on_close;
  };
  UI::OpenAsync<UIRainbowRushStartEvent>(init, {}, {}, wait_other_ui).Forget();
}

void UIRainbowRushStartEvent::Start() {
  const auto& reward = rush->GetWelcomeReward();
  ChildText("title", L::T("Конкурс \"Радужный раж\" начался!"));
  ChildText("bottom_text", L::T("Желаем удачи!"));
  ChildText("text_counter", reward.empty() ? "" : UIRewardUtils::GetRewardName(reward.front(), false));
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  SceneObject& button = GetChild("continue_btn_anchor/continue_btn_anim/continue_btn");
  UIExtensions::SetupContinueButton(button);
  UI::MakeButton(button, [this] { Next(); });
}

void UIRainbowRushStartEvent::Next() {
  UIRainbowRush::Open(*rush, on_close, !UI::Exists<UIM3LevelDescription>());
  CloseSelf();
}

}  // namespace game
