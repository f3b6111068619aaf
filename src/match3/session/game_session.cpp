/*
 * Keeps what belongs to one play of a level: its configuration, the boosters chosen and used, the
 * money spent, and the followers that side activities send along. Attaching asks each activity for
 * its followers, connects them to the board and the meta game, and remembers them with their
 * fences; detaching walks that record. The record outlives the detaching, so related events can
 * still be asked for afterwards. A session may come from a level sequence or from a single level,
 * and the sequence is then null. GoalsSummary carries the progress of goals to and from the saved
 * data.
 */
#include "match3/session/game_session.h"

#include <algorithm>

#include "engine/base/error.h"
#include "match3/flow/bonus_levels.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/m3_assistant.h"
#include "match3/sim/rules/goals.h"
#include "match3/sim/setup/conf_repo.h"
#include "minievents/gameplay/mesa_gameplay_m3.h"
#include "records/shop/shop.h"
#include "services/haptics.h"

namespace game {
namespace {

ItemAmount NoLives() {
  ItemAmount cost;
  cost.proto_id = std::uint32_t(EnumStock::M3_LIFE);
  cost.amount = 0;
  return cost;
}

// Throws while the constructor's arguments are evaluated, so no session comes into being without a
// level.
const M3ConfLevel& CurrentLevel(LevelSequence& sequence) {
  const M3ConfLevel* level = sequence.GetCurrentLevel();
  if (!level) throw Error("M3GameSession: the level sequence has no current level");
  return *level;
}

}  // namespace

const ItemAmount M3GameSession::LivesCostFree = NoLives();

M3GameSession::M3GameSession(GameModeM3& m3_meta_game, LevelSequence& sequence,
                             std::shared_ptr<BoosterIds> available_boosters, SideActivities::List activities)
    : M3GameSession(m3_meta_game, CurrentLevel(sequence), sequence.GetLevelNumber(), std::move(available_boosters),
                    std::move(activities)) {
  // Set after the other constructor has run, which knows nothing of sequences. The session keeps a
  // pointer, so the sequence must outlive it.
  level_sequence = &sequence;
}

// Stores the level's address, not a copy: conf_level must outlive the session.
M3GameSession::M3GameSession(GameModeM3& m3_meta_game, const M3ConfLevel& conf_level, std::uint32_t level_number,
                             std::shared_ptr<BoosterIds> available_boosters, SideActivities::List activities)
    : m3_meta_game(m3_meta_game), level(&conf_level), level_number(level_number), activities(std::move(activities)) {
  boosters.available = std::move(available_boosters);
}

// The offer is made anew when the number of continues has changed and otherwise kept. The
// reference therefore shows another offer once this is called after the next continue.
const M3ContinueOffer& M3GameSession::GetCurrentContinueOffer() const {
  if (shown_offer.first != continues)
    shown_offer = {continues, level_sequence ? level_sequence->economics.GetContinueOffer(continues)
                                             : M3ContinueOffer::Make(nullptr, continues, -1)};
  return shown_offer.second;
}

bool M3GameSession::IsBonusLevel() const {
  return level_sequence && level_sequence->is_bonus;
}

// Shares the list with the caller and removes the zeros of empty slots from it: {5, 0, 7} becomes
// {5, 7}, so an index no longer tells the slot. The list must not be null.
void M3GameSession::SelectBoosters(std::shared_ptr<BoosterIds> list) {
  boosters.selected = std::move(list);
  std::erase(*boosters.selected, 0u);
}

// Works on a copy, so the caller's array keeps its zeros.
void M3GameSession::SelectBoosters(const BoosterIds& array) {
  SelectBoosters(std::make_shared<BoosterIds>(array));
}

// Empties the shared list itself, which whoever passed it to SelectBoosters sees too.
void M3GameSession::ClearBoosters() {
  boosters.selected->clear();
  boosters.used.clear();
}

// Zero can stand for "none", as SelectBoosters has removed the zeros.
std::uint32_t M3GameSession::GetSelectedBoosterIdAt(std::size_t index) const {
  return index < boosters.selected->size() ? (*boosters.selected)[index] : 0;
}

std::int64_t M3GameSession::GetSpentBoosterAmount(std::uint32_t proto_id) const {
  const auto spent = boosters.used.find(proto_id);
  return spent != boosters.used.end() ? spent->second : 0;
}

// Costs in anything but money are left out of the total.
void M3GameSession::AddOutlay(const ItemAmount& cost) {
  if (cost.proto_id == std::uint32_t(EnumStock::MONEY)) used_money_total += cost.amount;
}

void M3GameSession::AddOutlay(std::uint32_t booster_id, const M3IConfRepo& configs) {
  const auto* shop = configs.FindConfig<ConfShopBooster>("@m3/boosters/shop");
  if (!shop) return;  // nothing has a price
  for (const ItemAmount& price : shop->boosters)
    if (price.proto_id == booster_id) used_money_total += price.amount;
}

// An id that occurs twice is paid twice: two boosters at 50 add 100.
void M3GameSession::AddOutlay(const BoosterIds& booster_ids, const M3IConfRepo& configs) {
  for (std::uint32_t id : booster_ids) AddOutlay(id, configs);
}

LevelFollowers M3GameSession::GetFollowers() const {
  LevelFollowers all;
  for (const auto& activity : activities)
    for (IM3MetaAttachment* follower : GetFollowersOf(*activity)) all.push_back(follower);
  return all;
}

LevelFollowers M3GameSession::GetFollowersOf(const SideActivity& activity) const {
  LevelFollowers followers;
  // The result is assigned inside the fence, so an activity that throws before it has made its
  // list adds no followers.
  if (activity.followers) activity.fence->Try("a level", [&] { followers = activity.followers(*this); });
  return followers;
}

// Goes by the last attached followers, and is empty for a level outside a sequence.
std::vector<MesaBase*> M3GameSession::GetRelatedMesas() const {
  std::vector<MesaBase*> mesas;
  for (IM3MetaAttachment* follower : last_attached) {
    auto* const gameplay = dynamic_cast<MesaGameplayM3*>(follower);
    if (gameplay && level_sequence && gameplay->IsLevelSequenceRelevant(level_sequence->id))
      mesas.push_back(&gameplay->mesa);
  }
  return mesas;
}

// Starts a new record. AttachToM3KeepHistory adds to the old one, so followers from before are
// still detached at the end.
void M3GameSession::AttachToM3(M3Sim* m3) {
  AttachClearHistory();
  AttachToM3KeepHistory(m3);
}

// The two lists run in parallel, fences[i] belonging to last_attached[i], and must be cleared
// together.
void M3GameSession::AttachClearHistory() {
  last_attached.clear();
  fences.clear();
}

void M3GameSession::AttachToM3KeepHistory(M3Sim* m3) {
  Haptics::AttachToM3();
  // Each follower has its own Try, so one that fails does not keep the next from being attached.
  // The assistant and the bonus levels have no fence, and their errors reach the caller.
  for (const auto& activity : activities)
    for (IM3MetaAttachment* follower : GetFollowersOf(*activity))
      activity->fence->Try("the beginning of a level", [&] { Attach(*follower, m3, activity->fence); });
  if (m3_assistant) Attach(*m3_assistant, m3, nullptr);
  if (bonus_levels) Attach(*bonus_levels, m3, nullptr);
}

void M3GameSession::Attach(IM3MetaAttachment& follower, M3Sim* m3, const std::shared_ptr<Fence>& fence) {
  // Recorded before it is attached, so a follower that fails halfway is detached too. One that is
  // already recorded is attached again but not listed twice, or it would be detached twice.
  if (std::ranges::find(last_attached, &follower) == last_attached.end()) {
    last_attached.push_back(&follower);
    fences.push_back(fence);
  }
  // Followers of the meta game need not follow the board; those that do are attached to the board
  // first.
  if (auto* board_follower = dynamic_cast<IM3Attachment*>(&follower)) board_follower->AttachToM3(m3);
  follower.AttachToM3Meta(m3_meta_game);
}

void M3GameSession::DetachFromM3(M3Sim* m3) {
  Haptics::DetachFromM3();
  for (std::size_t i = 0; i < last_attached.size(); ++i) {
    const auto detach = [&, follower = last_attached[i]] {
      if (auto* board_follower = dynamic_cast<IM3Attachment*>(follower)) board_follower->DetachFromM3(m3);
      follower->DetachFromM3Meta(m3_meta_game);
    };
    // The cast to void gives both branches the same type. Without a fence the follower is detached
    // directly.
    fences[i] ? void(fences[i]->TryAnyway("the end of a level", detach)) : detach();
  }
}

void M3GameSession::GoalsSummary::Update(const M3GoalsSummary& goals) {
  // Grows but never shrinks: with three stored and two summed goals, the third keeps its old
  // numbers.
  goal_stats.resize(std::max(goal_stats.size(), goals.summed_goals.size()));
  for (std::size_t i = 0; i < goals.summed_goals.size(); ++i) {
    const M3Goals::Goal& goal = goals.summed_goals[i];
    goal_stats[i] = {std::uint32_t(goal.collected_num), std::uint32_t(goal.required_num)};
  }
}

// The saved data has room for three goals; further ones are not stored.
void M3GameSession::GoalsSummary::Save(DataM3PendingSession& data) const {
  data.goal_1_collected = Get(0).collected;
  data.goal_1_required = Get(0).required;
  data.goal_2_collected = Get(1).collected;
  data.goal_2_required = Get(1).required;
  data.goal_3_collected = Get(2).collected;
  data.goal_3_required = Get(2).required;
}

void M3GameSession::GoalsSummary::Load(const DataM3PendingSession& data) {
  // Leaves exactly three entries, whatever was there before and however many goals the level has.
  goal_stats = {{data.goal_1_collected, data.goal_1_required},
                {data.goal_2_collected, data.goal_2_required},
                {data.goal_3_collected, data.goal_3_required}};
}

}  // namespace game
