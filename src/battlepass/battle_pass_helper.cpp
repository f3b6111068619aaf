#include "battlepass/battle_pass_helper.h"

#include <algorithm>
#include <optional>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/result/failed_bubble.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "records/match3/failed_bubble.h"
#include "records/progression/rewards.h"
#include "ui/motion/open_states.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game::UIBattlePassHelper {
namespace {

using UIExtensions::ChildText;
constexpr auto FIT = UIExtensions::SpriteFit::PreserveHeight;

// The reward that this level's medals would unlock.
struct Reach {
  const BattlePassReward &regular, &vip;
  std::int64_t medals, price;
};

std::optional<Reach> FindReach(const BattlePass& pass, const M3GameSession& session) {
  const BattlePassPartRewards& track = pass.GetProgress().rewards;
  const std::int64_t held = track.GetMedalAmount(), stake = pass.GetCurrencyAmount(session.GetLevelSequence());
  const std::int32_t next_now = track.GetNextRewardIndex(held, true);
  const std::int32_t next_won = track.GetNextRewardIndex(held + stake, true);
  if (next_won == next_now || std::size_t(next_won) >= track.regular_rewards.size()) return {};
  const auto reached = std::size_t(next_won) - 1;
  return Reach{track.regular_rewards[reached], track.vip_rewards.at(reached), held,
               track.regular_rewards[std::size_t(next_now)].price.amount};
}

void FillReach(SceneObject& plate, const BattlePass& pass, const Reach& reach) {
  ChildText(plate, "text_progress", Format("{0}/{1}", {reach.medals, reach.price}));
  const bool is_vip = HasVip(pass);
  SceneObject &one = GetChild(plate, "booster_single"), &two = GetChild(plate, "booster_double");
  one.SetActive(!is_vip);
  two.SetActive(is_vip);
  DrawRewardIcon(GetChild(is_vip ? two : one, "booster_free"), reach.regular.item());
  if (is_vip) DrawRewardIcon(GetChild(two, "booster_paid"), reach.vip.item());
}

std::string MedalIcon(const BattlePass& pass) {
  const std::string& medal = pass.GetProto()->medal_icon;
  return medal.empty() ? UIRewardUtils::GetIcon(pass.GetQuestCurrency(), false) : medal;
}

std::string ReachText() {
  return L::T("Вы собрали достаточно очков, чтобы получить награду. Уверены, что хотите сдаться и потерять их?");
}

std::string DoubleProgressText(const BattlePass& pass) {
  return pass.GetQuests() ? L::T("Ой! Если сдашься сейчас, потеряешь двойной прогресс по заданиям!")
                          : L::T("Ой! Если сдашься сейчас, то потеряешь двойной прогресс по очкам сезона!");
}

void FillDoubleProgress(SceneObject& bubble, const std::string& icon, float multiplier) {
  SceneObject& container = GetChild(bubble, "pirate21_container/icon");
  ChildText(container, "icon_01/text_progress", Format("x{0}", {multiplier}));
  UIExtensions::SetImage(GetChild(container, "icon_02"), icon, FIT);
}

std::string FindPrefabFailedBubble(const std::vector<ConfUIM3FailedBubbleBattlePassItem>& items,
                                   EnumBattlePassType season) {
  auto found = std::ranges::find(items, season, &ConfUIM3FailedBubbleBattlePassItem::type);
  if (found == items.end())
    found = std::ranges::find(items, EnumBattlePassType::other, &ConfUIM3FailedBubbleBattlePassItem::type);
  return found == items.end() ? "" : found->icon;
}

// The features that share a bubble have its text in common, too.
SceneObject& BubbleAround(const SceneObject& spot) {
  return *spot.Parent()->Parent()->Parent();
}

void Open(SceneObject& bubble) {
  OpenOnce(AsComponent<Animator>(bubble));
}

}  // namespace

bool HasVip(const BattlePass& pass) {
  return G::self->player_inventory->Has(BattlePassExtensions::GetVipProtoId(pass), 1);
}

SceneObject* TryShowFailedBubbleMedals(const ConfUIM3FailedBubble& conf, SceneObject& spot, const BattlePass& pass,
                                       const M3GameSession& session) {
  const std::uint32_t stake = pass.GetCurrencyAmount(session.GetLevelSequence());
  if (stake == 0) return nullptr;
  const ProtoBattlePass& season = *pass.GetProto();
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(spot, conf.bubble_f3.icon, season.assembly_failed_bubble);
  UIExtensions::SetImage(GetChild(bubble, "seed_icon"), season.medal_path, FIT);
  ChildText(*spot.Parent(), "counter", Format("x{0}", {stake}));
  return &bubble;
}

SceneObject* TryShowFailedBubbleDoubleProgress(const ConfUIM3FailedBubble& conf, SceneObject& spot,
                                               const BattlePass& pass, const M3GameSession& session) {
  const LevelSequence* levels = session.GetLevelSequence();
  const std::uint32_t stake = pass.GetCurrencyAmount(levels);
  const bool is_first_try = stake != 0 && levels->GetCurrentLevelAttempt() == 0;
  if (!is_first_try && !pass.IsM3FirstAttemptIncreaser(false)) return nullptr;
  const ProtoBattlePass& season = *pass.GetProto();
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(spot, conf.bubble_s2.icon, season.assembly_failed_bubble);
  FillDoubleProgress(bubble, pass.GetQuests() ? MedalIcon(pass) : season.medal_path,
                     is_first_try ? float(stake) : pass.PickQuestProgressMultiplier());
  ChildText(BubbleAround(spot), "text", DoubleProgressText(pass));
  return &bubble;
}

SceneObject* TryShowFailedBubbleProgress(const ConfUIM3FailedBubble& conf, SceneObject& spot, const BattlePass& pass,
                                         const M3GameSession& session) {
  const auto reach = FindReach(pass, session);
  const ProtoBattlePass& season = *pass.GetProto();
  const std::string layout = FindPrefabFailedBubble(conf.bubble_s4.items, EnumBattlePassType(season.id));
  if (!reach || layout.empty()) return nullptr;
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(spot, layout, season.assembly_failed_bubble);
  ChildText(BubbleAround(spot), "text", ReachText());
  SceneObject& plate = GetChild(bubble, "container/progress_plate");
  if (SceneObject* medal = FindChild(plate, "medal_icon"))
    UIExtensions::SetImage(*medal, season.medal_path.empty() ? MedalIcon(pass) : season.medal_path, FIT);
  FillReach(plate, pass, *reach);
  return &bubble;
}

bool ShowFailedBubbleIfNecessary(SceneObject& root, const BattlePass& pass, const M3GameSession& session) {
  if (root.IsActiveSelf()) return false;
  const std::string& name = pass.GetProto()->assembly_failed_bubble;
  if (const auto reach = FindReach(pass, session)) {
    root.SetActive(true);
    SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, "ui/m3_failed_bubble/" + name, name);
    ChildText(bubble, "bubble/text", ReachText());
    FillReach(GetChild(bubble, "bubble/container/progress_plate"), pass, *reach);
    Open(bubble);
    return true;
  }
  if (!pass.IsM3FirstAttemptIncreaser(false)) return false;
  root.SetActive(true);
  constexpr const char* kDouble = "failed_bubble_pirate21";
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, std::string("ui/m3_failed_bubble/") + kDouble, kDouble);
  FillDoubleProgress(GetChild(bubble, "bubble"), MedalIcon(pass), pass.PickQuestProgressMultiplier());
  ChildText(bubble, "bubble/text", DoubleProgressText(pass));
  Open(bubble);
  return true;
}

// DrawRewardIcon shows a box by its own picture, and anything else by that of the item.
void DrawRewardIcon(SceneObject& slot, const ItemAmount& reward) {
  const ConfBase* conf = UIRewardUtils::GetConf(reward);
  const auto* box = dynamic_cast<const ProtoBoosterBox*>(conf);
  SceneObject &icons = GetChild(slot, "icons"), &icon = GetChild(icons, "booster_icon");
  SetActiveAllChildren(icons, false);
  if (box) GetChild(icons, Format("lockbox_0{0}", {box->icon})).SetActive(true);
  const std::string picture = box ? "" : UIRewardUtils::GetIcon(reward, true);
  icon.SetActive(!picture.empty());
  UIExtensions::SetImage(icon, picture, FIT);
  const bool has_amount = !box && !dynamic_cast<const ProtoBattlePassCutsceneItem*>(conf);
  ChildText(slot, "text_counter", has_amount ? UIRewardUtils::GetRewardName(reward, true) : "");
}

}  // namespace game::UIBattlePassHelper
