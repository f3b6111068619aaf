// The line above the goals: what winning this level may bring in events and competitions.
#include "common/g.h"
#include "common/l.h"
#include "common/side_activities.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/text/format.h"
#include "events/families/gvnt_attempts_rewards.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_extensions.h"
#include "match3/mode/result/ui_m3_banners.h"
#include "match3/session/game_session.h"
#include "minievents/serial/mesa_serial.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

using FirstTryBonus = std::optional<ILevelPay::FirstTryBonus>;

constexpr const char *PLATE = "top_plate/plate", *MULTIPLIER_PLATE = "top_plate/plate_02",
                     *CHECKPOINT_PLATE = "top_plate/plate_03";

std::string IconOf(std::uint32_t item) {
  return UIRewardUtils::GetIcon(IInventory::MakeItem(item, 1), false);
}

// The serial mini-event whose next souvenir this level may bring.
MesaGameplayM3Checkpoints* FindCheckpoint(const M3GameSession& game) {
  const auto* serial = game.FindRelatedMesa<MesaSerial>();
  MesaGameplayM3Checkpoints* gameplay = serial && serial->IsActive() ? serial->m3_gameplay : nullptr;
  const bool is_open = gameplay && MesaExtensions::IsLevelSequenceRelevant(*serial, game.GetLevelSequence()) &&
                       gameplay->GetProgressCurrent() < gameplay->GetProgressMax() &&
                       gameplay->CanBringSouvenir(gameplay->GetProgressCurrent());
  return is_open ? gameplay : nullptr;
}

GvntWithQuestRewards* FindMultiplier(const M3GameSession& game) {
  auto* event = game.FindLastAttachedGvnt<GvntWithQuestRewards>();
  const bool changes =
      event && GvntExtensions::IsReadyForM3(*event) && event->QuestProgressWillChangeOnNextAttemptAfterLevelStart();
  return changes ? event : nullptr;
}

FirstTryBonus FindBonus(const M3GameSession& game) {
  const auto* const pay = game.FindLastAttached<ILevelPay>();
  return pay ? pay->GetFirstTryBonus(game) : std::nullopt;
}

}  // namespace

void UIM3Start::ShowHint() {
  MesaGameplayM3Checkpoints* checkpoint = SideActivities::Ask("mini-events", [&] { return FindCheckpoint(*game); });
  GvntWithQuestRewards* multiplier = SideActivities::Ask("live events", [&] { return FindMultiplier(*game); });
  const FirstTryBonus bonus = SideActivities::Ask("seasons", [&] { return FindBonus(*game); });
  Part(PLATE).Show(!checkpoint && !multiplier && !bonus);
  Part(MULTIPLIER_PLATE).Show(!checkpoint && (multiplier || bonus));
  Part(CHECKPOINT_PLATE).Show(checkpoint != nullptr);
  const std::optional<std::string> hint = ChooseHint(checkpoint, multiplier, bonus);
  if (!hint) return;
  Part(PLATE + std::string("/text")).Write(*hint);
  if (!anims) return;
  anims->AnimationOpen = AnimStateOpenTmnt;
  anims->AnimationClose = AnimStateCloseTmnt;
}

std::optional<std::string> UIM3Start::ChooseHint(MesaGameplayM3Checkpoints* checkpoint,
                                                 GvntWithQuestRewards* multiplier,
                                                 const std::optional<ILevelPay::FirstTryBonus>& bonus) {
  if (checkpoint) return SideActivities::Ask("mini-events", [&] { return HintOfCheckpoint(*checkpoint); });
  if (multiplier)
    return SideActivities::Ask("live events", [&] {
      return HintOfMultiplier(multiplier->GetQuestProgressMultiplierText(),
                              multiplier->PickCurrentQuestProgressMultiplier(),
                              IconOf(multiplier->GetCollectionCurrency()));
    });
  const auto* attempts = game->FindLastAttachedGvnt<GvntAttemptsRewards>();
  if (attempts && GvntExtensions::IsReadyForM3(*attempts) && attempts->IsOfUse())
    return SideActivities::Ask("live events", [&] { return HintOfAttempt(*attempts); });
  if (bonus) return HintOfMultiplier(bonus->text, bonus->multiplier, bonus->icon);
  return SideActivities::Ask("tournaments", [&] { return UITmntHelper::ShowHint(Part(PLATE), *game); });
}

// An avatar comes before all else that the step gives.
std::optional<std::string> UIM3Start::HintOfCheckpoint(const MesaGameplayM3Checkpoints& gameplay) {
  const Place plate = Part(CHECKPOINT_PLATE);
  plate["text"].Write(gameplay.GetM3LevelStartRewardDescription());
  const Place container = plate["icon_container"];
  const Place icon = container["icon_01/icon_spot"], counter = container["icon_01/counter_txt"];
  container["icon_02"].Hide();
  const auto [avatars, others] = SeparateAvatarItem(gameplay.GetReward(gameplay.GetProgressCurrent()), *G::self->conf);
  if (!avatars.empty()) {
    const ConfBase* conf = UIRewardUtils::GetConf(avatars.front());
    if (const auto* avatar = dynamic_cast<const ProtoGvntPlayerAvatar*>(conf))
      SetPlayerAvatarImage(icon, *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::FitInto, lent_layouts.Adder());
    else
      icon.Draw(UIRewardUtils::GetIcon(avatars.front(), false), SpriteFit::PreserveHeight);
    counter.Hide();
  } else if (!others.empty()) {
    icon.Draw(UIRewardUtils::GetIcon(others.front(), false), SpriteFit::PreserveHeight);
    counter.Write(UIExtensions::FmtAmount(others.front()));
    counter.Show(others.front().amount > 1);
  }
  return "";
}

std::optional<std::string> UIM3Start::HintOfMultiplier(const std::string& text, float multiplier,
                                                       const std::string& icon) {
  const Place plate = Part(MULTIPLIER_PLATE);
  plate["text"].Write(text);
  plate["pirate21/icon_01/text"].Write(Format("x{0}", {multiplier}));
  plate["pirate21/icon_02"].Draw(icon);
  return "";
}

std::optional<std::string> UIM3Start::HintOfAttempt(const GvntAttemptsRewards& event) {
  const SettledItems reward = event.PickNextAttemptReward();
  if (reward.empty()) return {};
  Part(PLATE).Show();  // also while a bonus would have its own plate
  Part(MULTIPLIER_PLATE).Hide();
  const bool is_double = reward.front().amount == 2;
  Part(PLATE)[is_double ? "egg_02" : "egg_01"].Show();
  return is_double ? L::T("Пройдите уровень с первого раза и получите сразу 2 яйца!")
                   : L::T("Пройдите уровень и получите пасхальное яйцо!");
}

}  // namespace game
