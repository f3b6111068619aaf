#include "events/gvnt_hub.h"

#include <algorithm>
#include <exception>
#include <string>

#include "analytics/game_analytics.h"
#include "common/fence.h"
#include "events/gvnt_kinds.h"
#include "events/merge/items_addition_stack.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/inventory/limits.h"
#include "records/analytics/live_event_events.h"
#include "save/configs.h"
#include "save/known_records.h"
#include "save/settings_of.h"
#include "script/runtime/conditions.h"

namespace game {
namespace {

LimitId RewardedLimitId(const IGvnt& gvnt) {
  return {EnumLimit::gvnt_rewarded, gvnt.Info().id};
}

bool HasActive(const std::vector<GvntInfo>& announced, EnumGvntType type) {
  return std::ranges::any_of(
      announced, [type](const GvntInfo& info) { return info.type == type && info.status == EnumGvntStatus::Active; });
}

// MayBeOver holds once an event has run for the shortest time of its kind: the save doesn't say how long it lasts.
bool MayBeOver(const GvntHub& hub, const GvntProgress& its) {
  const ConfGvntBase* const conf = UIGvntHelper::GetGvntConfByType(its.type, *hub.configs);
  return conf && hub.GetTime() >= its.GetStartTime() + conf->min_duration;
}

}  // namespace

GvntHub::GvntHub(GvntServices services, std::unique_ptr<IGvntSchedule> schedule,
                 std::unique_ptr<GvntStoryLock> story_lock)
    : GvntServices(std::move(services)),
      schedule(std::move(schedule)),
      story_lock(std::move(story_lock)),
      items_addition_stack(std::make_unique<ItemsAdditionStackManager>(*inventory)) {}

GvntHub::~GvntHub() = default;

const ConfGvnt& GvntHub::config() const {
  return SettingsOf<ConfGvnt>(*configs, "@gvnt");
}

void GvntHub::Tick() {
  for (GvntBase* gvnt : std::vector(available))
    if (GvntExtensions::IsActive(*gvnt) && gvnt->IsAllowed()) Hold(gvnt->info.id, [gvnt] { gvnt->Tick(); });
}

// Hold does one thing for one event. An event that fails is left out until the next start, and the others go on.
template <class Step>
void GvntHub::Hold(std::uint32_t id, const Step& step) {
  if (left_out.contains(id)) return;
  try {
    step();
  } catch (...) {
    Fence::Report("event " + std::to_string(id), "it can't be held", std::current_exception());
    left_out.insert(id);
    if (GvntBase* const gvnt = FindAvailable(id)) {
      std::erase(available, gvnt);
      OnRemoved(*gvnt);
    }
  }
}

// The schedule. The game may start anew while it is asked; then this hub is gone.

Task<bool> GvntHub::Sync(bool dev_skip_lock_check) {
  struct SkippedLevelCheck {
    ~SkippedLevelCheck() {
      if (!hub.expired()) lock.debug_skip_level_check = false;
    }
    std::weak_ptr<const bool> hub;
    GvntStoryLock& lock;
  } check{alive_, *story_lock};
  check.lock.debug_skip_level_check = dev_skip_lock_check;
  co_return co_await DoSync(dev_skip_lock_check);
}

// An individual event that has begun goes on without an answer, and also when an update syncs only higher levels.
Task<bool> GvntHub::DoSync(bool dev_skip_lock_check) {
  AddIndividual({});
  UIGvntHelper::ReturnPieces(*this);  // also those of an event that will never come again
  if (!dev_skip_lock_check && !schedule->IsUnlocked()) co_return false;
  const std::weak_ptr alive = alive_;
  const GvntSyncStatus status = co_await schedule->Sync();
  if (alive.expired() || !status.success) co_return false;
  clock.Set(status.stamp, GetTime());
  list.Hear(clock, GetTime());
  RemoveUnannounced(status.available_gvnt);
  AddIndividual(config().individual);
  AddDropped(status.available_gvnt);
  for (const GvntInfo& info : status.available_gvnt) Hold(info.id, [&] { AddAvailableGvnt(info); });
  co_return true;
}

// AddIndividual adds the listed events, and those that the player has begun, though they may be off the list.
void GvntHub::AddIndividual(const std::vector<std::uint32_t>& listed) {
  if (!allow_individual) return;
  std::vector<const ConfGvntBase*> found = KnownRecords<ConfGvntBase>(*configs, listed);
  configs->Foreach<ConfGvntBase>([&](const ConfGvntBase& conf) {
    const GvntProgress* const its = conf.is_individual ? progress->GetProgress(conf.id) : nullptr;
    const bool is_played = its && its->HasBeenStarted() && !its->HasBeenFinished();
    if (is_played && std::ranges::count(found, &conf) == 0) found.push_back(&conf);
  });
  for (const ConfGvntBase* const conf : found) Hold(conf->id, [&] { AddAvailableGvnt(CreateInfoIndividual(*conf)); });
}

// IsOwed tells whether the player has still to get what is left of an event that is over, or has more time for it than
// the servers know of. Time also passes for one that waits for an individual event.
bool GvntHub::IsOwed(const GvntBase& gvnt) const {
  const bool is_over = GvntExtensions::IsFinished(gvnt) || clock.SecondsTo(gvnt.info.ftime, GetTime()) == 0;
  return IsPlayed(gvnt) && (gvnt.progress().HasMoreTime() || is_over);
}

// OutlastsList keeps what is owed, and what the player is in the middle of. That ends, and pays what is left, when the
// servers have dropped it, or list the next event of its kind.
bool GvntHub::OutlastsList(GvntBase& gvnt, const std::vector<GvntInfo>& announced) {
  if (!IsPlayed(gvnt)) return false;
  if (!IsOwed(gvnt) && !HasActive(announced, gvnt.info.type) && !list.HasDropped(gvnt.info.id))
    return gvnt.progress().HasSeenIntro();
  gvnt.info.status = EnumGvntStatus::Finished;
  gvnt.progress().LayOver(gvnt.info);
  return true;
}

void GvntHub::RemoveUnannounced(const std::vector<GvntInfo>& announced) {
  for (GvntBase* const gvnt : std::vector(available.rbegin(), available.rend())) {
    if (gvnt->IsIndividual()) continue;
    const auto same = std::ranges::find(announced, gvnt->info.id, &GvntInfo::id);
    if (same == announced.end() ? OutlastsList(*gvnt, announced) : same->type == gvnt->info.type) continue;
    gvnt->OnRemoteRemoved();
    OnRemoved(*gvnt);
    std::erase(available, gvnt);
  }
}

// AddDropped pays what the player has collected on another device, in an event that this one has never heard of. It
// comes before the next of its kind, which takes that away. Time that was added to the event needs no servers.
void GvntHub::AddDropped(const std::vector<GvntInfo>& announced) {
  for (const GvntProgress* const its : progress->GetUnended()) {
    if (FindAvailable(its->gvnt_id) || std::ranges::count(announced, its->gvnt_id, &GvntInfo::id) != 0) continue;
    const bool is_certain = its->HasMoreTime() || HasActive(announced, its->type);
    if (!is_certain && !list.HasDropped(its->gvnt_id, MayBeOver(*this, *its))) continue;
    GvntInfo info;
    info.id = its->gvnt_id;
    info.type = its->type;
    info.status = EnumGvntStatus::Finished;
    info.ctime = info.stime = its->GetStartTime();
    info.ftime = info.frtime = GetServerTime();
    its->LayOver(info);
    Hold(info.id, [&] { AddAvailableGvnt(info); });
  }
}

void GvntHub::AddAvailableGvnt(GvntInfo info) {
  if (WaitsForRunning(info)) info.status = EnumGvntStatus::Incoming;
  if (GvntBase* const known = FindAvailable(info.id)) {
    if (ResolveStoryLock(*known, info.status)) Refresh(*known, info);
    return;
  }
  auto made = TryCreate(info);
  if (!made) return;
  TurnOffOtherIfHasActiveIndividual(*made);
  if (!IsAdmitted(*made)) return;
  GvntBase& gvnt = Keep(std::move(made));
  OnAdded(gvnt);
  ResolveStoryLock(gvnt, info.status);
  Refresh(gvnt, info);
}

void GvntHub::Refresh(GvntBase& gvnt, const GvntInfo& info) {
  gvnt.SyncWithRemote(info);
  TurnOffOtherIfHasActiveIndividual(gvnt);
}

// IsAdmitted lets an event that the player has begun come back whatever its conditions say. A new one isn't announced
// early when it would end before long.
bool GvntHub::IsAdmitted(const GvntBase& gvnt) const {
  if (gvnt.progress().HasBeenStarted()) return true;
  const std::uint32_t proto = gvnt.base_config.id;
  const bool comes_too_late = story_lock->IsEarlyAnnouncementAvailable(proto) &&
                              gvnt.SecondsLeft() < GvntStoryLock::GetEarlyAnnouncementTimeMargin();
  return gvnt.CanBeStarted() && !comes_too_late && story_lock->CheckState(proto) != StoryLockState::Close;
}

// Starts it as soon as the story lets it. False: it keeps as it is. An individual event that the player skips is over
// without having begun. What has begun is never locked again, also when an update asks for a higher level.
bool GvntHub::ResolveStoryLock(GvntBase& gvnt, EnumGvntStatus announced) {
  const bool has_begun = gvnt.progress().HasBeenStarted();
  const StoryLockState state = has_begun ? StoryLockState::Open : story_lock->CheckState(gvnt.base_config.id);
  if (state == StoryLockState::Close) return false;
  gvnt.is_story_lock = state == StoryLockState::CanOpen;
  const bool is_skipped = gvnt.IsIndividual() && GvntExtensions::IsFinished(gvnt);
  const bool is_early = announced == EnumGvntStatus::Incoming && FollowsPlayed(gvnt);
  if (has_begun || gvnt.is_story_lock || is_skipped || is_early) return true;
  SettleEarlier(gvnt);
  gvnt.Start();
  return true;
}

void GvntHub::RecheckStoryLocks() {
  for (GvntBase* gvnt : std::vector(available))
    if (gvnt->is_story_lock && !GvntExtensions::IsFinishedOrTimedOut(*gvnt))
      Hold(gvnt->info.id, [&] { ResolveStoryLock(*gvnt, gvnt->info.status); });
}

// FollowsPlayed tells whether the player still takes part in an earlier event of the kind. The next one would take its
// currency away.
bool GvntHub::FollowsPlayed(const GvntBase& next) const {
  return std::ranges::any_of(available, [&](const GvntBase* gvnt) {
    return gvnt != &next && gvnt->info.type == next.info.type && IsPlayed(*gvnt);
  });
}

// WaitsForRunning tells whether the player has time left for the last event of the kind: it may be more than the
// servers know of. Only then does the next one begin.
bool GvntHub::WaitsForRunning(const GvntInfo& next) const {
  const GvntProgress* const its = progress->GetProgress(next.id);
  return !(its && its->HasBeenStarted()) && std::ranges::any_of(available, [&](const GvntBase* gvnt) {
    return gvnt->info.id != next.id && gvnt->info.type == next.type && IsPlayed(*gvnt) && gvnt->SecondsLeft() > 0;
  });
}

// SettleEarlier pays, unseen, what is left of earlier events of the kind. The next one takes their currency away when
// it starts, and starts also when one of them fails.
void GvntHub::SettleEarlier(const GvntBase& next) {
  SettledItems rewards, converted;
  for (GvntBase* const gvnt : std::vector(available))
    if (gvnt != &next && gvnt->info.type == next.info.type)
      Hold(gvnt->info.id, [&] {
        if (IsPlayed(*gvnt)) PayFinalRewards(*gvnt, rewards, converted);
      });
}

void GvntHub::TurnOffOtherIfHasActiveIndividual(GvntBase& gvnt) const {
  if (!gvnt.IsIndividual() && HasActiveIndividual() && gvnt.info.status == EnumGvntStatus::Active)
    gvnt.info.status = EnumGvntStatus::Incoming;
}

// An event without its shop can't be held: its windows need it.
std::unique_ptr<GvntBase> GvntHub::TryCreate(const GvntInfo& info) {
  const ConfGvntBase* const conf = UIGvntHelper::GetGvntConfByType(info.type, *configs);
  if (!conf) return nullptr;
  const auto rewards = progress->CreateConf(info.type);
  if (!rewards || rewards->GetMaxProgress() <= 0) throw Error("there is nothing to win");
  return MakeGvnt(*this, info, *conf);
}

GvntBase& GvntHub::Keep(std::unique_ptr<GvntBase> gvnt) {
  GvntBase& kept = *owned.emplace_back(std::move(gvnt));
  available.push_back(&kept);
  return kept;
}

GvntBase* GvntHub::FindAvailable(std::uint32_t id) const {
  const auto found = std::ranges::find_if(available, [id](const GvntBase* gvnt) { return gvnt->info.id == id; });
  return found == available.end() ? nullptr : *found;
}

// One that is only announced doesn't take the place of the event that runs.
GvntBase* GvntHub::FindAvailable(EnumGvntType type) const {
  const auto is_of_kind = [type](const GvntBase& gvnt) { return gvnt.info.type == type; };
  GvntBase* const current =
      FindLast<GvntBase>([&](const GvntBase& gvnt) { return is_of_kind(gvnt) && !GvntExtensions::IsIncoming(gvnt); });
  return current ? current : FindLast<GvntBase>(is_of_kind);
}

GvntBase* GvntHub::FindAvailableByProtoId(std::uint32_t proto_id) const {
  const auto found =
      std::ranges::find_if(available, [=](const GvntBase* gvnt) { return gvnt->base_config.id == proto_id; });
  return found == available.end() ? nullptr : *found;
}

// An older one of the same kind doesn't take its place.
GvntBase* GvntHub::FindAllowed(EnumGvntType type) const {
  GvntBase* const gvnt = FindAvailable(type);
  return gvnt && GvntExtensions::IsActive(*gvnt) && gvnt->IsAllowed() ? gvnt : nullptr;
}

GvntBase* GvntHub::GetActive() const {
  return FindAllowed<GvntBase>();
}

bool GvntHub::IsPlayed(const IGvnt& gvnt) const {
  const GvntProgress& its = progress->GetProgress(gvnt);
  return gvnt.IsAllowed() && its.HasBeenStarted() && !its.HasBeenFinished();
}

bool GvntHub::IsNotEnded(const IGvnt& gvnt) const {
  return !GvntExtensions::IsIncoming(gvnt) && IsPlayed(gvnt);
}

std::uint32_t GvntHub::SecondsLeft(const GvntInfo& info, std::uint32_t local_now) const {
  return info.status == EnumGvntStatus::Active ? clock.SecondsTo(info.ftime, local_now) : 0;
}

// Individual events

bool GvntHub::HasFinishIndividual() const {
  return !allow_individual || std::ranges::any_of(available, [](const GvntBase* gvnt) {
    return gvnt->IsIndividual() && GvntExtensions::IsFinishedOrTimedOut(*gvnt);
  });
}

bool GvntHub::HasActiveIndividual() const {
  return std::ranges::any_of(available, [](const GvntBase* gvnt) {
    return GvntExtensions::IsActive(*gvnt) && gvnt->IsAllowed() && gvnt->IsIndividual();
  });
}

EnumGvntStatus GvntHub::GetStatusIndividual(const ConfGvntBase& proto, const GvntProgress* its_progress,
                                            std::uint32_t ftime) const {
  const bool is_over = its_progress && its_progress->HasBeenStarted()
                           ? its_progress->HasBeenFinished() || GetTime() >= ftime
                           : !VEXAExtensions::IsEmpty(proto.skip_condition) && CheckVEXACondition(proto.skip_condition);
  return is_over ? EnumGvntStatus::Finished : EnumGvntStatus::Active;
}

GvntInfo GvntHub::CreateInfoIndividual(const ConfGvntBase& proto) const {
  const GvntProgress* const its_progress = progress->GetProgress(proto.id);
  const bool was_started = its_progress && its_progress->HasBeenStarted();
  GvntInfo info;
  info.id = proto.id;
  info.type = proto.gvnt_type;
  info.ctime = info.stime = was_started ? its_progress->GetStartTime() : GetTime();
  const std::uint32_t planned_end = info.stime + proto.duration;
  info.ftime = its_progress ? its_progress->GetEnd(planned_end) : planned_end;
  info.status = GetStatusIndividual(proto, its_progress, info.ftime);
  if (info.status == EnumGvntStatus::Finished) info.frtime = info.ftime;
  return info;
}

// Final rewards

bool GvntHub::TryGetFinalRewards(IGvnt& gvnt, SettledItems& items, SettledItems& converted) {
  items.clear();
  converted.clear();
  if (!GvntExtensions::IsFinishedOrTimedOut(gvnt) || RewardsAlreadyGiven(gvnt)) return false;
  if (!gvnt.TryGetFinalRewards(items, converted)) return false;
  items = MergeItems(items);
  MarkRewardsGiven(gvnt);
  return true;
}

bool GvntHub::PayFinalRewards(GvntBase& gvnt, SettledItems& items, SettledItems& converted) {
  if (!TryGetFinalRewards(gvnt, items, converted)) return false;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntCurrencyConverted>(gvnt));
  for (const ItemAmount& item : converted) inventory->Spend(item);
  inventory->Add(items);
  GameAnalytics::EventCommit();
  return true;
}

bool GvntHub::RewardsAlreadyGiven(const IGvnt& gvnt) const {
  return limits->IsMax(RewardedLimitId(gvnt));
}

void GvntHub::MarkRewardsGiven(const IGvnt& gvnt) {
  limits->Inc(RewardedLimitId(gvnt), GetTime());
}

// Data that stays on the device. Individual events are made anew.

GvntHubLocalData GvntHub::GetDataToSave() {
  GvntHubLocalData data;
  clock.Save(data);
  list.Save(data);
  for (const GvntBase* gvnt : available)
    if (!gvnt->IsIndividual()) data.available.push_back(gvnt->info);
  for (const GvntInfo& info : on_device)
    if (left_out.contains(info.id)) data.available.push_back(info);
  on_device = data.available;
  return data;
}

void GvntHub::OnLoad(GvntHubLocalData& data) {
  clock.Load(data);
  list.Load(data);
  available.clear();
  on_device = data.available;
  for (const GvntInfo& info : data.available) Hold(info.id, [&] { Restore(info); });
}

void GvntHub::Restore(const GvntInfo& info) {
  auto made = TryCreate(info);
  if (!made) {
    left_out.insert(info.id);
    return;
  }
  GvntBase& gvnt = Keep(std::move(made));
  gvnt.progress().LayOver(gvnt.info);  // which was saved later, should the game have been killed
  if (!gvnt.progress().HasBeenStarted())
    gvnt.is_story_lock = story_lock->CheckState(gvnt.base_config.id) != StoryLockState::Open;
}

}  // namespace game
