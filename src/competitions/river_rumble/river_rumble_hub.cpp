/*
 * Holds the timetable and the contests the player has joined, and moves each round to its end.
 * Tick starts a sync from time to time and checks the rounds, while DoSync is the one place where
 * a new timetable is matched with the joined contests. A join first collects the levels it will
 * count, asks the API, and lets Join or ReJoin change the list before DoSync runs again. The
 * joined contests go into the game save, the timetable and the previewed opponents into local
 * data.
 */
#include "competitions/river_rumble/river_rumble_hub.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "common/g.h"
#include "common/survive_failure.h"
#include "competitions/river_rumble/river_rumble_icon_controller.h"
#include "competitions/river_rumble/river_rumble_levels.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/coding/crc32.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "records/progression/items.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/item_pictures.h"

namespace game {

using enum EnumRiverRumbleStatus;

// The icon controller receives a hub that is still being built, so its constructor mustn't rely on
// members that aren't set yet.
RiverRumbleHub::RiverRumbleHub(Configs& its_configs, std::unique_ptr<RiverRumbleAPI> its_api)
    : configs(its_configs),
      icon_controller(std::make_unique<RiverRumbleMainScreenIconController>(*this)),
      api(std::move(its_api)),
      additional_avatars(UIHelper::GetAdditionalAvatars()) {}

// Defined here, where the types that the unique pointers delete are complete.
RiverRumbleHub::~RiverRumbleHub() = default;

// The id follows from the storage key, so changing the key changes the id too.
std::uint32_t RiverRumbleHub::GetActivityId() const {
  return Crc32::Compute(LOCAL_STORAGE_KEY);
}

const ProtoGvntPlayerAvatar* RiverRumbleHub::GetAvatarProto(EnumPlayerAvatar avatar) const {
  return FindAvatarProto(additional_avatars, avatar);
}

// The course of a contest

void RiverRumbleHub::Tick() {
  const double now = Scenes::Get().clock.real_time;
  // Without an active session the contests go on with the last timetable.
  if (api->HasActiveSession() && sync_interval.Passed(now)) SurviveFailure(Sync()).Forget();
  if (check_state_lock || !check_state_interval.Passed(now)) return;
  check_state_lock = true;
  for (std::size_t i = joined.size(); i-- > 0;)
    if (i < joined.size()) CheckState(*joined[i]);  // a change of one may take others away
}

void RiverRumbleHub::CheckState(RiverRumble& rumble) {
  if (rumble.status != Active) return;
  // The order decides when several conditions hold: a player with the last level won has won even
  // if the time is up, and a finished time outweighs a lost level.
  if (rumble.IsProgressComplete())
    ChangeStatus(rumble, WinFinished);
  else if (G::time_stamp() >= rumble.GetFinishTime())
    ChangeStatus(rumble, TimeIsOverFinished);
  else if (rumble.lose)
    ChangeStatus(rumble, LoseFinished);
}

void RiverRumbleHub::ChangeStatus(RiverRumble& rumble, EnumRiverRumbleStatus status) {
  // Set before the handler runs, so that whoever it tells finds the new status.
  rumble.status = status;
  OnChangeStatusHandler(rumble);
}

// The timetable

Task<bool> RiverRumbleHub::Sync() {
  // The hub may be gone when the answer comes. The reference shows that, where a bare this would
  // dangle.
  const Ref<RiverRumbleHub> hub = this;
  RPC_RIVER_RUMBLE_SYNC call;
  const auto status = co_await api->Call(call).ToItsEnd();
  // After a failed or busy call the old timetable stays in use.
  if (status != RiverRumbleAPI::CallStatus::Succeeded || !hub) co_return false;
  DoSync(std::move(call.rsp.timetable.items));
  co_return true;
}

// A contest that the player has joined goes when its time is up and the servers no longer list it, but not before the
// player's round has ended and its prize is paid: rounds have a time of their own, and go on after the contest's end.
// One that the servers have put off can be joined again when it begins.
void RiverRumbleHub::DoSync(std::vector<RiverRumbleTimetableItem> items) {
  // Replaced first, since FindTimetableItem below must search the new list.
  timetable = std::move(items);
  std::ranges::stable_sort(timetable, {}, &RiverRumbleTimetableItem::id);
  const std::uint32_t now = G::time_stamp();
  std::erase_if(joined, [this, now](const RiverRumble* rumble) {
    const auto* const item = FindTimetableItem(rumble->id);
    const bool is_active = rumble->status == Active;
    // Take an active contest with stime 4000 at the time 4200: it goes if the list now has it
    // start at 5000, and stays if the start is 4100.
    const bool is_gone = item ? is_active && item->start_stamp > std::max(rumble->stime, now)
                              : !is_active && rumble->SecondsLeft() == 0 && !rumble->IsRewardOwed();
    // A contest leaves joined here, but its object stays in all, so pointers held by open windows
    // remain valid.
    if (is_gone) rumble->DeleteSeenProgress();
    return is_gone;
  });
  for (RiverRumble* rumble : joined) {
    if (const auto* item = FindTimetableItem(rumble->id)) rumble->Sync(*item);
    if (rumble->stime <= now) rumble->FollowTheClockBack();  // a clock before the contest's start is wrong itself
  }
  std::ranges::stable_sort(joined, {}, [](const RiverRumble* rumble) { return rumble->id; });
  // Comes last, when both lists are sorted and up to date.
  icon_controller->Sync();
}

// The search runs from the back, so after DoSync's sorting the active contest with the highest id
// is found: of 3, 5 and 8, with 8 lost, it is 5.
RiverRumble* RiverRumbleHub::FindFirstActive() const {
  const auto found =
      std::find_if(joined.rbegin(), joined.rend(), [](const RiverRumble* rumble) { return rumble->status == Active; });
  return found == joined.rend() ? nullptr : *found;
}

RiverRumble* RiverRumbleHub::FindJoined(std::uint32_t id) const {
  const auto found = std::ranges::find_if(joined, [id](const RiverRumble* rumble) { return rumble->id == id; });
  return found == joined.end() ? nullptr : *found;
}

// The pointer leads into the timetable and is good only until DoSync or OnLoad replaces that.
const RiverRumbleTimetableItem* RiverRumbleHub::FindTimetableItem(std::uint32_t id) const {
  const auto found = std::ranges::find(timetable, id, &RiverRumbleTimetableItem::id);
  return found == timetable.end() ? nullptr : &*found;
}

// Conditions for taking part

bool RiverRumbleHub::IsAvailable(const RiverRumbleTimetableItem& item, LevelSequence* sequence) const {
  return IsAvailable(item.id, item.proto_id, item.min_level, sequence);
}

bool RiverRumbleHub::IsAvailable(const RiverRumble& rumble, LevelSequence* sequence) const {
  // The minimum level is 0 here, as it limits entering a contest and not going on with one.
  return IsAvailable(rumble.id, rumble.proto_id, 0, sequence);
}

bool RiverRumbleHub::IsAvailable(std::uint32_t id, std::uint32_t proto_id, std::uint32_t min_level,
                                 LevelSequence* sequence) const {
  const auto* const proto = configs.Find<ProtoRiverRumble>(proto_id);
  if (!proto || !IsAvailableStartAB(*proto)) return false;
  if (!sequence) sequence = ResolveLevelSequence(MIN_LEVEL_COUNT);
  // The minimum level applies to the main sequence alone, since numbers in the other one don't
  // tell how far the player has come.
  if (!sequence || (sequence->is_main && sequence->GetLevelNumber() < min_level)) return false;
  std::vector<std::uint32_t> levels;
  // The levels themselves are dropped: what matters is whether enough of them are left.
  return TryGetJoinLevels(id, *sequence, levels);
}

// False as well when the test isn't configured, so callers can't tell that from being in another
// group.
bool RiverRumbleHub::IsInTestGroup(const char* test) const {
  return configs.Find<ConfABTest>(test) && G::self->ab_testing->GetGroupFromConf(test) == 1;
}

bool RiverRumbleHub::IsAvailableStartAB(const ProtoRiverRumble&) const {
  return !IsInTestGroup("@river_rumble/ab_tests/01");
}

// The test has to be configured for this one, whereas IsAvailableStartAB allows the start without
// its test.
bool RiverRumbleHub::IsAutoJoin() const {
  constexpr const char* TEST = "@river_rumble/ab_tests/auto_join";
  return configs.Find<ConfABTest>(TEST) && !IsInTestGroup(TEST);
}

// Levels

LevelSequence* RiverRumbleHub::ResolveLevelSequence(std::int32_t min_level_count) {
  LevelSequence* const main = G::self->m3_levels->GetMainSequence();
  if (!main) return nullptr;
  // Counts the levels after the current one: with 100 levels and index 95, four are left.
  const auto levels_left = [main] { return main->GetLevelsCount() - main->GetCurrentLevelIndex() - 1; };
  if (!main->IsComplete() && levels_left() >= min_level_count) return main;
  const auto* const champions = G::self->tmnt_hub->FindAllowed<TmntChamps>();
  // Without a champions tournament the main sequence is returned though it is short or complete,
  // so the caller still has to check for enough levels.
  return champions ? &champions->GetLevelSequence() : main;
}

// TryGetJoinLevels takes the player's next levels, without those that lead to a bonus level.
bool RiverRumbleHub::TryGetJoinLevels(std::uint32_t id, LevelSequence& sequence,
                                      std::vector<std::uint32_t>& levels) const {
  levels.clear();
  const RiverRumbleTimetableItem* const item = FindTimetableItem(id);
  const auto* const proto = item ? configs.Find<ProtoRiverRumble>(item->proto_id) : nullptr;
  if (!proto) return false;
  const BonusLevels* const bonus = G::self->m3_levels->GetBonusLevels();
  const std::int32_t end = sequence.GetLevelsCount();
  // With a level_count of 3, levels 10 to 13 ahead and a bonus on 11, the result is 10, 12 and 13.
  for (std::int32_t i = sequence.GetCurrentLevelIndex(); i < end && levels.size() < proto->level_count; ++i)
    if (const std::uint32_t level = sequence.GetAt(i).id; !bonus || !bonus->HasBonusOnLevel(level))
      levels.push_back(level);
  // On failure the list may hold the few levels that were found.
  return levels.size() == proto->level_count;
}

// True means that the session doesn't count. Bonus levels don't count for any contest, and without
// a contest to compare with, other levels of a usable sequence do.
bool RiverRumbleHub::CanSkipSession(const M3GameSession* session, const RiverRumble* rumble) {
  const LevelSequence* const sequence = session ? session->GetLevelSequence() : nullptr;
  if (!sequence || !sequence->conf->used_in_river_rumble) return true;
  if (!rumble || sequence->is_bonus) return sequence->is_bonus;
  // A contest joined on the main sequence ignores champions levels, and the other way round.
  return sequence->is_main != (rumble->sequence == EnumRiverRumbleSequence::MainSequence);
}

std::unique_ptr<ILevelsIterator> RiverRumbleHub::TryCreateTmntChampsLevelsIterator(const TmntChamps& tmnt) const {
  const RiverRumble* const rumble = FindFirstActive();
  if (!rumble || rumble->sequence != EnumRiverRumbleSequence::HighSociety) return nullptr;
  return std::make_unique<TmntChampsLevelsIteratorDecorator>(tmnt, *rumble);
}

// Joining

void RiverRumbleHub::TryJoin(std::uint32_t id) {
  RequestJoin<RPC_RIVER_RUMBLE_JOIN>(this, id, &RiverRumbleHub::Join).Forget();
}

void RiverRumbleHub::TryReJoin(std::uint32_t id) {
  RequestJoin<RPC_RIVER_RUMBLE_REJOIN>(this, id, &RiverRumbleHub::ReJoin).Forget();
}

template <class Rpc>
Task<void> RiverRumbleHub::RequestJoin(Ref<RiverRumbleHub> hub, std::uint32_t id, Apply apply) {
  UILongLoadingIndicator::Show(true).Forget();
  LevelSequence* const sequence = ResolveLevelSequence(MIN_LEVEL_COUNT);
  Rpc call;
  call.req.id = id;
  // The handler hears of this failure too, though no request was sent.
  if (!sequence || !hub->TryGetJoinLevels(id, *sequence, call.req.levels)) co_return hub->OnJoinHandler(false);
  call.req.sequence = sequence->is_main ? EnumRiverRumbleSequence::MainSequence : EnumRiverRumbleSequence::HighSociety;
  const auto status = co_await hub->api->Call(call).ToItsEnd();
  // When busy, a call of the same kind is still under way and will report to the handler itself.
  if (status == RiverRumbleAPI::CallStatus::Busy || !hub) co_return;
  const RiverRumbleJoinInfo& info = call.rsp.info;
  // An answer for another id or without steps is treated as a failure, and the list of contests
  // isn't touched.
  const bool is_for_it = status == RiverRumbleAPI::CallStatus::Succeeded && info.item.id == id && !info.steps.empty();
  hub->OnJoinHandler(is_for_it && ((*hub).*apply)(info, call.req.sequence));
}

bool RiverRumbleHub::Join(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence sequence) {
  if (FindJoined(info.item.id) || !configs.Find<ProtoRiverRumble>(info.item.proto_id)) return false;
  // The object is owned by all, while joined holds plain pointers.
  joined.push_back(all.emplace_back(std::make_unique<RiverRumble>(*this, info, sequence)).get());
  preview_players = info.participants;
  // DoSync takes its list by value, so it gets a copy and can replace the member it came from.
  DoSync(timetable);
  return true;
}

bool RiverRumbleHub::ReJoin(const RiverRumbleJoinInfo& info, EnumRiverRumbleSequence sequence) {
  RiverRumble* const rumble = FindJoined(info.item.id);
  // A round that is active or whose time is over can't be joined again.
  if (!rumble || (rumble->status != WinFinished && rumble->status != LoseFinished)) return false;
  // The same object begins the new round, so pointers to it stay good.
  rumble->ReJoint(info, sequence);
  preview_players = info.participants;
  DoSync(timetable);
  return true;
}

// The save

void RiverRumbleHub::Load(DataGame& state) {
  joined.clear();
  // A row whose prototype is no longer in the configs is skipped, and so is missing from the next
  // Save.
  for (const DataRiverRumble& row : state.rumble_rivers)
    if (configs.Find<ProtoRiverRumble>(row.proto_id))
      joined.push_back(all.emplace_back(std::make_unique<RiverRumble>(*this, row)).get());
}

void RiverRumbleHub::Save(DataGame& state) {
  state.rumble_rivers.clear();
  for (const RiverRumble* rumble : joined) state.rumble_rivers.push_back(rumble->ToData());
}

LocalDataRiverRumbleHub RiverRumbleHub::GetDataToSave() {
  LocalDataRiverRumbleHub data;
  data.timetable = timetable;
  data.preview_players = preview_players;
  return data;
}

void RiverRumbleHub::OnLoad(LocalDataRiverRumbleHub& data) {
  // Moved out of data, which the caller shouldn't read afterwards.
  timetable = std::move(data.timetable);
  preview_players = std::move(data.preview_players);
}

}  // namespace game
