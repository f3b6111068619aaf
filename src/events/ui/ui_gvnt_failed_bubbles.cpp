// Warnings of what an event loses with a level that the player gives up.
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/families/currency_offers.h"
#include "events/families/gvnt_attempts_rewards.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/ui/gvnt_helper.h"
#include "match3/mode/result/failed_bubble.h"
#include "match3/mode/start/level_start_window.h"
#include "progression/inventory/inventory.h"
#include "records/match3/failed_bubble.h"
#include "ui/motion/open_states.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

constexpr auto BUBBLE_FIT = SpriteFit::PreserveHeight;

// AtStake returns null unless the event counts the level and is of this kind.
template <class Family>
const Family* AtStake(const IGvnt* gvnt) {
  const auto* const base = dynamic_cast<const GvntBase*>(gvnt);
  return base && base->CountsLevels() ? dynamic_cast<const Family*>(gvnt) : nullptr;
}

const GvntWithQuestRewards* QuestsAtStake(const IGvnt* gvnt) {
  const auto* const quests = AtStake<GvntWithQuestRewards>(gvnt);
  return quests && quests->QuestProgressWillChangeOnNextAttempt() ? quests : nullptr;
}

void ShowCurrency(Place image, std::uint32_t currency) {
  image.Draw(UIRewardUtils::GetIcon(IInventory::MakeItem(currency, 1), true), BUBBLE_FIT);
}

// AmountAtStake includes what an offer would add.
std::string AmountAtStake(const IGvntCollectingCurrency& gvnt) {
  return Format("x{0}", {gvnt.GetPotentialCurrencyAmount() * GetCurrencyMultiplier(gvnt, *G::self->gvnt_hub)});
}

void ShowQuestMultiplier(Place picture, const GvntWithQuestRewards& quests) {
  picture["icon_01/text_progress"].Write(Format("x{0}", {quests.PickCurrentQuestProgressMultiplier()}));
  ShowCurrency(picture["icon_02"], quests.GetCollectionCurrency());
}

void ShowEgg(Place eggs, const GvntAttemptsRewards& gvnt) {
  const std::uint32_t box = gvnt.PickCurrentReward().front().proto_id;
  eggs["icon_01"].Show(box == gvnt.GetBigBoxProtoId());
  eggs["icon_02"].Show(box == gvnt.GetMiddleBoxProtoId());
  eggs["icon_03"].Show(box == gvnt.GetSmallBoxProtoId());
}

// The old design: a bubble of its own, which opens by itself.
SceneObject& OpenBubble(SceneObject& failed_bubble, const std::string& name) {
  failed_bubble.SetActive(true);
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(failed_bubble, "ui/m3_failed_bubble/" + name, name);
  OpenOnce(AsComponent<Animator>(bubble));
  return bubble;
}

bool FailBubbleTryForQuestProgressReduction(SceneObject& failed_bubble, const IGvnt* gvnt) {
  const GvntWithQuestRewards* const quests = QuestsAtStake(gvnt);
  if (!quests) return false;
  const Place bubble = OpenBubble(failed_bubble, "failed_bubble_pirate21");
  bubble["bubble/text"].Write(quests->GetLossQuestProgressMultiplierText());
  ShowQuestMultiplier(bubble["bubble/pirate21_container/icon"], *quests);
  return true;
}

bool FailBubbleTryForCurrency(SceneObject& failed_bubble, const IGvnt* gvnt) {
  const auto* const collecting = AtStake<IGvntCollectingCurrency>(gvnt);
  if (!collecting || collecting->GetPotentialCurrencyAmount() == 0) return false;
  const std::string text = collecting->GetPotentialCurrencyLossText();
  if (text.empty()) return false;
  const Place bubble = OpenBubble(failed_bubble, "failed_bubble_seed");
  bubble["bubble/text"].Write(text);
  ShowCurrency(bubble["bubble/seed_icon_container/seed_icon"], collecting->GetCollectionCurrency());
  bubble["bubble/seed_icon_container/seed_counter"].Write(AmountAtStake(*collecting));
  return true;
}

bool FailBubbleTryForRewardReduction(SceneObject& failed_bubble, const IGvnt* gvnt) {
  const auto* const attempts = AtStake<GvntAttemptsRewards>(gvnt);
  if (!attempts || !attempts->HasReward() || !attempts->RewardWillChangeOnNextAttempt()) return false;
  if (attempts->PickCurrentReward().front().amount < 2) return false;
  const Place bubble = OpenBubble(failed_bubble, "failed_bubble_easter2021");
  bubble["bubble/text"].Write(L::T("Ой, если сдашься сейчас, то упустишь шанс получить сразу 2 пасхальных яйца!"));
  ShowEgg(bubble["bubble/easter2021_container/egg_icon"], *attempts);
  return true;
}

bool FailBubbleTryForWinStreaksReward(SceneObject& failed_bubble, const IGvnt* gvnt) {
  const auto* const streaks = AtStake<GvntWinStreaksRewards>(gvnt);
  const auto reward = streaks && streaks->IsOfUse() ? streaks->PickCurrentReward() : SettledItems();
  if (reward.empty() || reward.front().amount < 2) return false;
  const ItemAmount& item = reward.front();
  const std::int64_t content = streaks->GetM3LosableRewardAmount();  // 0 where the boxes themselves count
  const Place bubble = OpenBubble(failed_bubble, "failed_bubble_gvnt_win_streaks");
  bubble["bubble/text"].Write(streaks->GetLossWinStreaksReward(content == 0 ? item.amount : content));
  const Place spot = bubble["bubble/win_streaks_reward/reward_icon/icon_spot"];
  if (spot->ChildCount() == 0) LevelStartWindow::CreateRewardPicture(item, false, spot);
  return true;
}

// The new design: an icon in a bubble that all features share.
std::string FindPrefabFailedBubble(const std::vector<ConfUIM3FailedBubbleGvntItem>& items, EnumGvntType type) {
  for (const ConfUIM3FailedBubbleGvntItem& item : items)
    if (std::ranges::count(item.types, type) > 0) return item.icon;
  return {};
}

void SetCounter(SceneObject& root, const std::string& text) {
  Place(*root.Parent())["counter"].Write(text);
}

}  // namespace

bool UIGvntHelper::ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, const IGvnt* gvnt) {
  return !failed_bubble.IsActiveSelf() &&
         (FailBubbleTryForQuestProgressReduction(failed_bubble, gvnt) ||
          FailBubbleTryForCurrency(failed_bubble, gvnt) || FailBubbleTryForRewardReduction(failed_bubble, gvnt) ||
          FailBubbleTryForWinStreaksReward(failed_bubble, gvnt));
}

SceneObject* UIGvntHelper::TryShowFailedBubbleGeoSocietyX2(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                           const IGvnt* gvnt) {
  const GvntWithQuestRewards* const quests = QuestsAtStake(gvnt);
  const std::string prefab = quests ? FindPrefabFailedBubble(conf.bubble_s3.items, gvnt->Info().type) : "";
  if (prefab.empty()) return nullptr;
  const Place icon = UIM3FailedBubble::CreateBubble(root, prefab, Format("go_X2_{0}", {gvnt->Info().id}));
  Place(*root.Parent()->Parent()->Parent())["text"].Write(quests->GetLossQuestProgressMultiplierText());
  ShowQuestMultiplier(icon["pirate21_container/icon"], *quests);
  return icon;
}

SceneObject* UIGvntHelper::TryShowFailedBubbleGvntResources(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                            const IGvnt* gvnt) {
  const std::string prefab =
      AtStake<GvntBase>(gvnt) ? FindPrefabFailedBubble(conf.bubble_f2.items, gvnt->Info().type) : "";
  if (prefab.empty()) return nullptr;
  const auto make = [&]() -> SceneObject& {
    return UIM3FailedBubble::CreateBubble(root, prefab, Format("seed_{0}", {gvnt->Info().id}));
  };
  const auto* const collecting = dynamic_cast<const IGvntCollectingCurrency*>(gvnt);
  if (collecting && collecting->GetPotentialCurrencyAmount() != 0) {
    const Place icon = make();
    ShowCurrency(icon["seed_icon"], collecting->GetCollectionCurrency());
    SetCounter(root, AmountAtStake(*collecting));
    return icon;
  }
  const auto* const attempts = dynamic_cast<const GvntAttemptsRewards*>(gvnt);
  if (attempts && attempts->HasReward() && attempts->RewardWillChangeOnNextAttempt()) {
    const Place icon = make();
    ShowEgg(icon["easter2021_container/egg_icon"], *attempts);
    SetCounter(root, "");
    return icon;
  }
  const auto* const losable = dynamic_cast<const IActivityWithM3LosableReward*>(gvnt);
  if (!losable || !losable->HasM3LosableReward()) return nullptr;
  const Place icon = make();
  icon["seed_icon"].Draw(losable->GetM3LosableRewardIcon(), BUBBLE_FIT);
  const std::int64_t amount = losable->GetM3LosableRewardAmount();
  SetCounter(root, amount >= 2 ? Format("x{0}", {amount}) : "");
  return icon;
}

}  // namespace game
