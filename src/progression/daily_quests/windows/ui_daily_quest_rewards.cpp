#include "progression/daily_quests/windows/ui_daily_quest_rewards.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "engine/canvas/scroll_view.h"
#include "progression/daily_quests/daily_quest_progress.h"
#include "progression/rewards/reward_utils.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/ui_tooltip.h"
#include "world/next_level.h"

namespace game {

void UIDailyQuestRewards::Show(std::shared_ptr<DailyQuest> quest) {
  UI::OpenAsync<UIDailyQuestRewards>([quest](UIDailyQuestRewards& window) { window.quest = quest; }).Forget();
}

void UIDailyQuestRewards::Start() {
  if (!quest) return CloseSelf();
  SceneObject& panel = GetChild("panel_anchor/panel_anim");
  UIExtensions::ChildButton(panel, "backplate_1/close_btn", [this] { CloseSelf(); });
  UIExtensions::ChildText(panel, "backplate_1/title/text", L::T("Отрада коллекционера"));
  FillCards(game::GetChild(panel, "content/scroll_view"));
  SetupBar(game::GetChild(panel, "daily_quests_new_counter"));
  SetupTooltip();
  UIExtensions::ChildText(panel, "btn_container/green_btn/image/text", L::T("Играть"));
  UIExtensions::ChildButton(panel, "btn_container/green_btn", [this] { OnPlay(); });
}

void UIDailyQuestRewards::FillCards(SceneObject& scroll_view) {
  SceneObject& content = game::GetChild(scroll_view, "viewport/content_1");
  const std::uint32_t stretches = std::max(quest->RewardsCount(), 2u) - 1;
  game::GetChild<ScrollBar>(content, "progressbar/progressbar")
      .SetSize(float(quest->rewards_granted) / float(stretches));

  SceneObject& pattern = game::GetChild(content, "card");
  for (std::uint32_t i = 0; i < quest->RewardsCount(); ++i) FillCard(CloneTpl(pattern), i);
  pattern.SetActive(false);

  // The line and the pattern come before the cards.
  SceneObject& next = content.Child(std::min(int(quest->rewards_granted) + 2, content.ChildCount() - 1));
  UIExtensions::ScrollTo(AsComponent<ScrollView>(scroll_view), this, AsComponent<RectTransform>(next),
                         UIExtensions::Axis::Horizontal, 0.1f);
}

void UIDailyQuestRewards::FillCard(SceneObject& card, std::uint32_t index) {
  const bool is_earned = index < quest->rewards_granted, is_next = index == quest->rewards_granted;
  const auto show = [&](const char* path, bool is_shown) { game::GetChild(card, path).SetActive(is_shown); };
  show("plate/progress_earned_tag", is_earned);
  show("plate/progress_complete_tag", is_earned);
  show("plate/progress_curent", !is_earned);
  show("plate/progress_curent/confetti_vfx", is_next);
  show("card_vfx", is_next);
  show("plate/progress_locked_tag", !is_earned && !is_next);
  UIExtensions::ChildText(card, "plate/progress_curent/text_number", std::to_string(index + 1));

  const ConfDailyQuestReward& reward = quest->GetRewardByIndex(index);
  UIExtensions::SetImage(game::GetChild(card, "plate/icon"), DailyQuestConfExtensions::GetIcon(reward));
  UIExtensions::ChildText(card, "plate/text_amount", DailyQuestConfExtensions::GetRewardName(reward, false));
  const bool has_reward = DailyQuestConfExtensions::GetAvailableReward(reward).proto_id != 0;  // for this player
  for (const char* part : {"plate/icon", "plate/text_amount"}) show(part, has_reward);
  AddComponentOnce<Button>(card);
  if (!is_earned) MakeButton(card, [this, &card, &reward] { ShowTooltip(card, reward); });
}

// The bar keeps the time up to date, too.
void UIDailyQuestRewards::SetupBar(SceneObject& counter) {
  auto& bar = AddComponentOnce<UIDailyQuestProgress>(counter);
  bar.data = std::make_unique<QuestProgressDataQuest>(quest);
  bar.clickable = false;
  bar.Init();
}

void UIDailyQuestRewards::SetupTooltip() {
  SceneObject& root = GetChild("daily_quests_toolltip_ticket_reward");
  tooltip = &AddComponentOnce<UITooltip>(root);
  tooltip->background_tap = &game::GetChild(root, "gifts_message_anim/background_tap");
  tooltip->rewards = &game::GetChild(root, "gifts_message_anim/plate_01");
  tooltip->text = &game::GetChild<Label>(root, "gifts_message_anim/plate_01/text_title");
}

void UIDailyQuestRewards::ShowTooltip(SceneObject& card, const ConfDailyQuestReward& reward) {
  const std::uint32_t item = DailyQuestConfExtensions::GetAvailableReward(reward).proto_id;
  const auto* const box = G::self->conf->Find<ProtoBoosterBox>(item);
  const auto* const timed = G::self->conf->Find<ProtoTimedBoosterItem>(item);
  const bool is_bonus = timed && timed->strid.find("daily_quest_xp_bonus") != std::string::npos;
  const std::string chips = quest->conf->chip_name_1();
  tooltip->Rewards(box ? RewardUtils::GetAllUniqueItems(box->reward) : std::vector<ItemAmount>{});
  tooltip->rewards->SetActive(true);  // it holds the text, too, and hides itself without rewards
  tooltip->text->Owner().SetActive(!box);
  tooltip->Text(is_bonus ? L::T("На время число собираемых {0} будет удвоено!", {chips})
                         : L::T("Соберите больше {0}, чтобы открыть эту награду.", {chips}));
  tooltip->Show(&game::GetChild(card, "plate/icon"));
}

void UIDailyQuestRewards::OnPlay() {
  CloseSelf();
  UIM3Helper::PlayNextLevel(true);
}

bool UIDailyQuestRewards::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
