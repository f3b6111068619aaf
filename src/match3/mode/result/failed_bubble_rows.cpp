// These rows list the features that warn a player who leaves a level.
#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_helper.h"
#include "common/g.h"
#include "competitions/rainbow_rush/rainbow_rush_helper.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/river_rumble/river_rumble.h"
#include "competitions/river_rumble/river_rumble_helper.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/win_streak/win_streak.h"
#include "competitions/win_streak/win_streak_helper.h"
#include "events/ui/gvnt_helper.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/result/failed_bubble.h"
#include "match3/session/game_session.h"
#include "minievents/mesa_base.h"
#include "progression/daily_quests/daily_quest_failed_bubble.h"

namespace game {
namespace {

using Stakes = UIM3FailedBubble::Stakes;
using Kind = UIM3FailedBubbleItemType;

// Shared by the bubble and the icon, so both designs judge alike: a mesa counts just when the next
// win would be of use to it.
const MesaBase* MesaAtStake(const Stakes& stakes) {
  const MesaBase* const mesa = stakes.session.FindRelatedMesa();
  return mesa && mesa->IsNextWinOfUse() ? mesa : nullptr;
}
// Even with a mesa at stake the answer is that of its own ui, which may still decline; then the
// next row gets its turn.
bool MesaBubble(const Stakes& stakes, SceneObject& root) {
  const MesaBase* const mesa = MesaAtStake(stakes);
  return mesa && mesa->ui->TryShowFailedBubble(root);
}
// Passes on_prefab_used along, so the window learns of a prefab it has to give back. Like the
// other icon builders it dereferences conf, which the new design guarantees.
SceneObject* MesaIcon(const Stakes& stakes, SceneObject& spot) {
  const MesaBase* const mesa = MesaAtStake(stakes);
  return mesa ? mesa->ui->TryShowFailedBubble(*stakes.conf, spot, stakes.on_prefab_used) : nullptr;
}

// Daily quests belong to the player and not to the session, so they come from G::self, and the
// stakes go unused.
bool DailyQuestBubble(const Stakes&, SceneObject& root) {
  return UIDailyQuestHelper::ShowFailedBubbleIfNecessary(root, *G::self->daily_quests);
}
// Target and reward are separate kinds with separate builders, so the configuration can list one
// without the other.
SceneObject* DailyQuestTargetIcon(const Stakes& stakes, SceneObject& spot) {
  return UIDailyQuestHelper::TryShowFailedBubbleTarget(*stakes.conf, spot, *G::self->daily_quests);
}
SceneObject* DailyQuestRewardIcon(const Stakes& stakes, SceneObject& spot) {
  return UIDailyQuestHelper::TryShowFailedBubbleReward(*stakes.conf, spot, *G::self->daily_quests);
}

// Without a pass attached to the session the row declines before the helper is called, because the
// helper takes the pass by reference.
bool BattlePassBubble(const Stakes& stakes, SceneObject& root) {
  const BattlePass* const pass = FindLastAttachedBattlePass(stakes.session);
  return pass && UIBattlePassHelper::ShowFailedBubbleIfNecessary(root, *pass, stakes.session);
}
// The helper is a template argument, so each use becomes a plain function that fits the pointer in
// IconRow; a lambda with a capture would not. The three battle pass kinds differ in nothing but
// this helper.
template <auto show>
SceneObject* BattlePassIcon(const Stakes& stakes, SceneObject& spot) {
  const BattlePass* const pass = FindLastAttachedBattlePass(stakes.session);
  return pass ? show(*stakes.conf, spot, *pass, stakes.session) : nullptr;
}

// Stops at the first event that shows a bubble, so two running events never both fill the root. An
// empty list gives false.
bool GvntBubble(const Stakes& stakes, SceneObject& root) {
  return std::ranges::any_of(stakes.active_gvnt,
                             [&](const IGvnt* gvnt) { return UIGvntHelper::ShowFailedBubbleIfNecessary(root, gvnt); });
}
// Tries the events in list order and takes the first icon. If the first of two events has nothing
// at stake, the second still gets its chance.
template <auto show>
SceneObject* GvntIcon(const Stakes& stakes, SceneObject& spot) {
  for (const IGvnt* const gvnt : stakes.active_gvnt)
    if (SceneObject* const icon = show(*stakes.conf, spot, gvnt)) return icon;
  return nullptr;
}
// active_tmnt may be null and reaches the helper as it is, unlike the battle pass, which is tested
// here.
template <auto show>
SceneObject* TmntIcon(const Stakes& stakes, SceneObject& spot) {
  return show(*stakes.conf, spot, stakes.active_tmnt);
}
bool TmntBubble(const Stakes& stakes, SceneObject& root) {
  return UITmntHelper::ShowFailedBubbleIfNecessary(root, stakes.active_tmnt);
}
// The streak is looked up at each call, so the answer follows the session's present state and not
// that of the moment the bubble was created.
bool WinStreakBubble(const Stakes& stakes, SceneObject& root) {
  return UIWinStreakHelper::ShowFailedBubbleIfNecessary(root, stakes.session.FindLastAttachedWinStreak());
}
SceneObject* WinStreakIcon(const Stakes& stakes, SceneObject& spot) {
  return UIWinStreakHelper::TryShowFailedBubble(*stakes.conf, spot, stakes.session.FindLastAttachedWinStreak());
}

// Has no counterpart among the bubble rows, so the old design does not warn of regattas. The same
// holds for rainbow rushes and river rumbles.
SceneObject* RegattaIcon(const Stakes& stakes, SceneObject& spot) {
  return UIRegattaHelper::TryShowFailedBubbleRegatta(*stakes.conf, spot, stakes.session.FindLastAttachedRegatta());
}

SceneObject* RainbowRushIcon(const Stakes& stakes, SceneObject& spot) {
  return UIRainbowRushHelper::TryShowFailedBubbleRainbowRush(*stakes.conf, spot,
                                                             stakes.session.FindLastAttachedRainbowRush());
}

SceneObject* RiverRumbleIcon(const Stakes& stakes, SceneObject& spot) {
  return UIRiverRumbleHelper::TryShowFailedBubble(*stakes.conf, spot, stakes.session.FindLastAttachedRiverRumble());
}

// Tests of whether the level counts for a feature, used in the icon rows. One auto covers them
// all, so every function named here must have the same type: const, without parameters, returning
// bool.
constexpr auto WIN_STREAKS = &LevelSequence::CanBeUsedInWinStreak, EVENTS = &LevelSequence::CanBeUsedInGvnt,
               BATTLE_PASS = &LevelSequence::CanBeUsedInBattlePass, TOURNAMENTS = &LevelSequence::CanBeUsedInTmnt,
               RUSHES = &LevelSequence::CanBeUsedInRainbowRush, REGATTAS = &LevelSequence::CanBeUsedInRegatta;

// The first that shows a bubble is the only one.
constexpr UIM3FailedBubble::BubbleRow BUBBLE_ROWS[] = {
    {"mini-events", MesaBubble},   {"live events", GvntBubble},        {"tournaments", TmntBubble},
    {"seasons", BattlePassBubble}, {"daily quests", DailyQuestBubble}, {"win streaks", WinStreakBubble},
};

// The order here matters just between rows of one kind; which kind comes first is settled by the
// bubble's own list and the attempt number. TmntRainbowRush has two rows: the tournament is asked
// first, and the rainbow rush steps in if that level does not count for tournaments or no icon
// comes back. A kind without a row never gets an icon. Rows with nullptr skip the level test and
// leave the decision to their builder.
constexpr UIM3FailedBubble::IconRow ICON_ROWS[] = {
    {"win streaks", Kind::WinStreak, WIN_STREAKS, WinStreakIcon},
    {"live events", Kind::GvntResources, EVENTS, GvntIcon<UIGvntHelper::TryShowFailedBubbleGvntResources>},
    {"seasons", Kind::BattlePassMedals, BATTLE_PASS, BattlePassIcon<UIBattlePassHelper::TryShowFailedBubbleMedals>},
    {"tournaments", Kind::TmntBugz, TOURNAMENTS, TmntIcon<UITmntHelper::TryShowFailedBubbleTmntBugz>},
    {"daily quests", Kind::DailyQuestTarget, nullptr, DailyQuestTargetIcon},
    {"mini-events", Kind::Mesa, nullptr, MesaIcon},
    {"seasons", Kind::BattlePassX2, BATTLE_PASS, BattlePassIcon<UIBattlePassHelper::TryShowFailedBubbleDoubleProgress>},
    {"live events", Kind::GeoSocietyX2, EVENTS, GvntIcon<UIGvntHelper::TryShowFailedBubbleGeoSocietyX2>},
    {"seasons", Kind::BattlePassReward, BATTLE_PASS, BattlePassIcon<UIBattlePassHelper::TryShowFailedBubbleProgress>},
    {"daily quests", Kind::DailyQuestReward, nullptr, DailyQuestRewardIcon},
    {"tournaments", Kind::TmntIndividual, TOURNAMENTS, TmntIcon<UITmntHelper::TryShowFailedBubbleTmntIndividual>},
    {"tournaments", Kind::TmntRainbowRush, TOURNAMENTS, TmntIcon<UITmntHelper::TryShowFailedBubbleTmntRainbowRush>},
    {"rainbow rushes", Kind::TmntRainbowRush, RUSHES, RainbowRushIcon},
    {"river rumbles", Kind::RiverRumble, nullptr, RiverRumbleIcon},
    {"regattas", Kind::Regatta, REGATTAS, RegattaIcon},
    {"tournaments", Kind::TmntBakeryMarathon, TOURNAMENTS,
     TmntIcon<UITmntHelper::TryShowFailedBubbleTmntBakeryMarathon>},
};

}  // namespace

// The table has static storage, so the span stays valid for as long as a bubble may hold it.
std::span<const UIM3FailedBubble::BubbleRow> UIM3FailedBubble::BubbleRows() {
  return BUBBLE_ROWS;
}

// Safe to keep for the same reason; the new design searches it anew for every kind it tries.
std::span<const UIM3FailedBubble::IconRow> UIM3FailedBubble::IconRows() {
  return ICON_ROWS;
}

}  // namespace game
