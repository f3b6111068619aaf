#include "progression/daily_quests/windows/ui_daily_quest_reward.h"

#include "common/l.h"
#include "ui/ui.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UIDailyQuestReward::Show(int lockbox_index, std::vector<ItemAmount> rewards, std::function<void()> collect_reward,
                              const SceneObject* src_tfm, std::function<void()> and_then) {
  const auto source = src_tfm ? std::optional(src_tfm->transform.Position()) : std::nullopt;
  const auto init = [=](UIDailyQuestReward& window) {
    window.lockbox_index = lockbox_index;
    window.rewards = rewards;
    window.on_collect = collect_reward;
    window.start_position = source;
    if (and_then) window.AddCloseCb(and_then);
  };
  UI::OpenAsync<UIDailyQuestReward>(init, {}, {}, false).Forget();
}

void UIDailyQuestReward::Start() {
  if (!start_position) start_position = GetChild("continue_btn_anchor/continue_btn").transform.Position();
  can_skip_arrival = false;
  UIGiftBox::Start();
  GetChild("ui_safe_area/title_txt").SetActive(false);
  ChildText("ui_safe_area/title_pink_txt", L::T("Поздравляем!"));
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  SelectBox(lockbox_index);
}

}  // namespace game
