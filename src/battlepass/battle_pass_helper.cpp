/*
 * Builds the bubbles that tell players who fail a level what they would lose by giving up: medals,
 * doubled progress, or a reward within reach. FindReach works out that reward and FillReach draws
 * it. The TryShow functions fill a spot in a larger bubble and return null, with nothing created,
 * when they have nothing to say. ShowFailedBubbleIfNecessary makes a whole bubble under its own
 * root, and prefers the reward to the doubled progress. DrawRewardIcon and ShowLockbox draw a
 * single reward.
 */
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
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game::UIBattlePassHelper {
namespace {

constexpr auto FIT = SpriteFit::PreserveHeight;

// What this level's medals would bring, and how many of them count for it.
struct Reach {
  SettledItems rewards;  // one for each row of the track that has something for the player
  std::int64_t medals, price;
};

// Compares the next reward for the medals held with the next one once this level's stake is added.
// If the index moves from 2 to 3, the stake reaches row 2, and that row is shown. Nothing is
// returned if the index stays the same, if it runs past the regular track, or if the rows reached
// hold nothing.
std::optional<Reach> FindReach(const BattlePass& pass, const M3GameSession& session) {
  const BattlePassPartRewards& track = pass.GetProgress().rewards;
  const std::int64_t held = track.GetMedalAmount(), stake = pass.GetCurrencyAmount(session.GetLevelSequence());
  const std::int32_t next_now = track.GetNextRewardIndex(held, true);
  const std::int32_t next_won = track.GetNextRewardIndex(held + stake, true);
  if (next_won == next_now || std::size_t(next_won) >= track.regular_rewards.size()) return {};
  const auto reached = std::size_t(next_won) - 1;
  SettledItems rewards{track.regular_rewards[reached].item()};
  // The VIP row counts only for those who hold the ticket. Both tracks are read at the same index,
  // and at() throws if the VIP track is shorter.
  if (HasVip(pass)) rewards.push_back(track.vip_rewards.at(reached).item());
  // Rows may be empty on one track, so after this there can be two rewards, one of either kind, or
  // none.
  std::erase_if(rewards, [](const ItemAmount& item) { return item.amount == 0; });
  if (rewards.empty()) return {};
  const std::int64_t price = track.regular_rewards[std::size_t(next_now)].price.amount;
  // The medals are capped at the price, so that the counter does not overshoot: 8 held and 5 at
  // stake against a price of 10 show as 10/10.
  return Reach{std::move(rewards), std::min(held + stake, price), price};
}

void FillReach(Place plate, const Reach& reach) {
  plate["text_progress"].Write(Format("{0}/{1}", {reach.medals, reach.price}));
  const bool has_two = reach.rewards.size() > 1;
  const Place one = plate["booster_single"], two = plate["booster_double"];
  one.Show(!has_two);
  two.Show(has_two);
  // A lone reward goes into the slot booster_free of the single layout, even when it comes from
  // the VIP track.
  DrawRewardIcon(Place(has_two ? two : one)["booster_free"], reach.rewards.front());
  if (has_two) DrawRewardIcon(two["booster_paid"], reach.rewards.back());
}

// The season's own icon comes first; without one, the icon of the currency that its tasks pay in
// is used.
std::string MedalIcon(const BattlePass& pass) {
  const std::string& medal = pass.GetProto()->medal_icon;
  return medal.empty() ? UIRewardUtils::GetIcon(pass.GetQuestCurrency(), false) : medal;
}

std::string ReachText() {
  return L::T("Вы собрали достаточно очков, чтобы получить награду. Уверены, что хотите сдаться и потерять их?");
}

std::string DoubleProgressText(const BattlePass& pass) {
  return pass.IsM3FirstAttemptIncreaser(false)
             ? L::T("Ой! Если сдашься сейчас, потеряешь двойной прогресс по заданиям!")
             : L::T("Ой! Если сдашься сейчас, то потеряешь двойной прогресс по очкам сезона!");
}

void FillDoubleProgress(Place bubble, const std::string& icon, float multiplier) {
  const Place container = bubble["pirate21_container/icon"];
  container["icon_01/text_progress"].Write(Format("x{0}", {multiplier}));
  container["icon_02"].Draw(icon, FIT);
}

std::string FindPrefabFailedBubble(const std::vector<ConfUIM3FailedBubbleBattlePassItem>& items,
                                   EnumBattlePassType season) {
  // A season without an entry of its own takes the one for other. If that is missing too, the
  // result is empty, and the caller shows no bubble.
  auto found = std::ranges::find(items, season, &ConfUIM3FailedBubbleBattlePassItem::type);
  if (found == items.end())
    found = std::ranges::find(items, EnumBattlePassType::other, &ConfUIM3FailedBubbleBattlePassItem::type);
  return found == items.end() ? "" : found->icon;
}

// The features that share a bubble have its text in common, too.
Place BubbleAround(const SceneObject& spot) {
  // The spot must lie at least three levels below the object that holds the text.
  return *spot.Parent()->Parent()->Parent();
}

void Open(SceneObject& bubble) {
  OpenOnce(AsComponent<Animator>(bubble));
}

}  // namespace

// Asks the inventory for the ticket itself, so the answer changes as soon as the ticket is added
// or removed.
bool HasVip(const BattlePass& pass) {
  return G::self->player_inventory->Has(BattlePassExtensions::GetVipProtoId(pass), 1);
}

SceneObject* TryShowFailedBubbleMedals(const ConfUIM3FailedBubble& conf, SceneObject& spot, const BattlePass& pass,
                                       const M3GameSession& session) {
  const std::uint32_t stake = pass.GetCurrencyAmount(session.GetLevelSequence());
  // Tested before CreateBubble, so that a level without medals leaves the spot untouched.
  if (stake == 0) return nullptr;
  const ProtoBattlePass& season = *pass.GetProto();
  const Place bubble = UIM3FailedBubble::CreateBubble(spot, conf.bubble_f3.icon, season.assembly_failed_bubble);
  bubble["seed_icon"].Draw(season.medal_path, FIT);
  // The counter stands beside the spot, under the same parent, and not in the new bubble.
  Place(*spot.Parent())["counter"].Write(Format("x{0}", {stake}));
  return bubble;
}

SceneObject* TryShowFailedBubbleDoubleProgress(const ConfUIM3FailedBubble& conf, SceneObject& spot,
                                               const BattlePass& pass, const M3GameSession& session) {
  const LevelSequence* levels = session.GetLevelSequence();
  const std::uint32_t stake = pass.GetCurrencyAmount(levels);
  // Attempts are counted from 0. The sequence is read only when there is a stake.
  const bool is_first_try = stake != 0 && levels->GetCurrentLevelAttempt() == 0;
  if (!is_first_try && !pass.IsM3FirstAttemptIncreaser(false)) return nullptr;
  const ProtoBattlePass& season = *pass.GetProto();
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(spot, conf.bubble_s2.icon, season.assembly_failed_bubble);
  // A first try with a stake of 2 shows x2; otherwise the season's multiplier for tasks is shown.
  // Seasons with tasks use the icon from MedalIcon, the others the picture at medal_path.
  FillDoubleProgress(bubble, pass.GetQuests() ? MedalIcon(pass) : season.medal_path,
                     is_first_try ? float(stake) : pass.PickQuestProgressMultiplier());
  BubbleAround(spot)["text"].Write(DoubleProgressText(pass));
  return &bubble;
}

SceneObject* TryShowFailedBubbleProgress(const ConfUIM3FailedBubble& conf, SceneObject& spot, const BattlePass& pass,
                                         const M3GameSession& session) {
  const auto reach = FindReach(pass, session);
  const ProtoBattlePass& season = *pass.GetProto();
  // The layout depends on the season. Both it and a reward within reach are needed before anything
  // is created.
  const std::string layout = FindPrefabFailedBubble(conf.bubble_s4.items, EnumBattlePassType(season.id));
  if (!reach || layout.empty()) return nullptr;
  const Place bubble = UIM3FailedBubble::CreateBubble(spot, layout, season.assembly_failed_bubble);
  BubbleAround(spot)["text"].Write(ReachText());
  const Place plate = bubble["container/progress_plate"];
  // Not each layout has a medal, so this one is looked up with Find and may be missing.
  if (const Place medal = plate.Find("medal_icon"))
    medal.Draw(season.medal_path.empty() ? MedalIcon(pass) : season.medal_path, FIT);
  FillReach(plate, *reach);
  return bubble;
}

bool ShowFailedBubbleIfNecessary(SceneObject& root, const BattlePass& pass, const M3GameSession& session) {
  // An active root means that a bubble is already there, and a second must not be put on top. The
  // root is switched on below only once there is something to show, so false leaves it hidden.
  if (root.IsActiveSelf()) return false;
  const std::string& name = pass.GetProto()->assembly_failed_bubble;
  if (const auto reach = FindReach(pass, session)) {
    root.SetActive(true);
    const Place bubble = UIM3FailedBubble::CreateBubble(root, "ui/m3_failed_bubble/" + name, name);
    bubble["bubble/text"].Write(ReachText());
    FillReach(bubble["bubble/container/progress_plate"], *reach);
    Open(bubble);
    return true;
  }
  if (!pass.IsM3FirstAttemptIncreaser(false)) return false;
  root.SetActive(true);
  // This layout is the same for all seasons, whereas the bubble for a reward above is chosen by
  // the season's assembly_failed_bubble.
  constexpr const char* DOUBLE = "failed_bubble_pirate21";
  const Place bubble = UIM3FailedBubble::CreateBubble(root, std::string("ui/m3_failed_bubble/") + DOUBLE, DOUBLE);
  FillDoubleProgress(bubble["bubble"], MedalIcon(pass), pass.PickQuestProgressMultiplier());
  bubble["bubble/text"].Write(DoubleProgressText(pass));
  Open(bubble);
  return true;
}

void ShowLockbox(Place looks, const ProtoBoosterBox& box) {
  // Takes the box's own picture or the nearest lower one that the slot has. For icon 5 in a slot
  // with pictures 1 to 3 it tries 5 and 4, then shows 3. Icon 0 counts as 1 and 12 as 9; if no
  // picture is found, none is shown.
  for (std::uint32_t number = std::clamp(box.icon, 1u, 9u); number > 0; --number)
    if (const Place look = looks.Find(Format("lockbox_0{0}", {number}))) return look.Show();
}

// DrawRewardIcon shows a box by its own picture, and anything else by that of the item.
void DrawRewardIcon(Place slot, const ItemAmount& reward) {
  const ConfBase* conf = UIRewardUtils::GetConf(reward);
  const auto* box = dynamic_cast<const ProtoBoosterBox*>(conf);
  const Place icons = slot["icons"], icon = icons["booster_icon"];
  // All pictures are hidden first, so that a slot drawn before does not keep its old box or icon
  // beside the new one.
  SetActiveAllChildren(icons, false);
  if (box) ShowLockbox(icons, *box);
  // A box leaves this empty, which hides booster_icon, so that only the lockbox picture is seen.
  const std::string picture = box ? "" : UIRewardUtils::GetIcon(reward, true);
  icon.Show(!picture.empty());
  icon.Draw(picture, FIT);
  // Boxes and cutscene items get no caption. The text is cleared for them, as the slot may still
  // hold an earlier one.
  const bool has_amount = !box && !dynamic_cast<const ProtoBattlePassCutsceneItem*>(conf);
  slot["text_counter"].Write(has_amount ? UIRewardUtils::GetRewardName(reward, true) : "");
}

}  // namespace game::UIBattlePassHelper
