#include "progression/daily_quests/daily_quest_failed_bubble.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "match3/mode/result/failed_bubble.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "records/match3/failed_bubble.h"
#include "ui/motion/open_states.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game::UIDailyQuestHelper {
namespace {

constexpr auto BUBBLE_FIT = SpriteFit::PreserveHeight;
constexpr int BUBBLE_BAR_ORDER = 6000;

// A step may hold nothing for this player.
bool RewardIsAtStake(const DailyQuestSystem& system) {
  return system.HasCurrentQuest() && system.WillLostReward() &&
         DailyQuestConfExtensions::GetAvailableReward(system.current_quest->GetCurrentReward()).proto_id != 0;
}

// The warning, and a copy of the bar that fills up.
void FillWarning(Place parent, const DailyQuest& quest, const std::string& goal_icon) {
  parent["text"].Write(
      L::T("Вы собрали достаточно очков, чтобы получить награду. Уверены, что хотите сдаться и потерять их?"));
  const Place bar = parent["daily_qest_counter/image"];
  bar.As<Canvas>().order = BUBBLE_BAR_ORDER;
  bar["time_counter"].Hide();
  LinearSmoothProgressBar::Setup(bar["progressbar/progressbar"]).SetProgress(1);
  const ConfDailyQuestReward& step = quest.GetCurrentReward();
  bar["text_progress_counter"].Write(Format("{0}/{0}", {step.collect_amount}));
  const Place reward = bar["reward/daily_quest_reward_icon"];
  reward.Draw(quest.GetCurrentRewardIcon(), BUBBLE_FIT);
  reward["reward_amount_text"].Write(DailyQuestConfExtensions::GetRewardName(step, false));
  bar["goal/daily_quest_goal_icon"].Draw(goal_icon, BUBBLE_FIT);
}

}  // namespace

SceneObject* TryShowFailedBubbleTarget(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                       const DailyQuestSystem& system) {
  if (!system.HasCurrentQuest() || system.GetM3SessionCollectedChips() == 0) return nullptr;
  const DailyQuest& quest = *system.current_quest;
  const Place bubble = UIM3FailedBubble::CreateBubble(root, conf.bubble_f5.icon,
                                                      Format("daily_quest_target_{0}", {quest.GetChipProtoId()}));
  Place(*root.Parent())["counter"].Write(Format("x{0}", {system.GetM3SessionCollectedChips()}));
  bubble["seed_icon"].Draw(quest.GetFailedBubbleIcon(), BUBBLE_FIT);
  return bubble;
}

SceneObject* TryShowFailedBubbleReward(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                       const DailyQuestSystem& system) {
  if (!RewardIsAtStake(system)) return nullptr;
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, conf.bubble_s6.icon, "daily_quest_reward");
  FillWarning(bubble, *system.current_quest, system.current_quest->GetFailedBubbleIcon());
  return &bubble;
}

bool ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, const DailyQuestSystem& system) {
  if (failed_bubble.IsActiveSelf() || !RewardIsAtStake(system)) return false;
  const Place bubble = UIM3FailedBubble::CreateBubble(failed_bubble, "ui/m3_failed_bubble/failed_bubble_daily_quest",
                                                      "failed_bubble_daily_quest");
  failed_bubble.SetActive(true);
  FillWarning(bubble["bubble"], *system.current_quest, system.current_quest->GetIcon());
  OpenOnce(bubble.As<Animator>());
  return true;
}

}  // namespace game::UIDailyQuestHelper
