#include "battlepass/battle_pass_hub.h"

#include <algorithm>
#include <utility>

#include "analytics/stats_util.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_schedule.h"
#include "battlepass/tickets/club_present.h"
#include "common/g.h"
#include "common/settings.h"
#include "core/log.h"
#include "progression/inventory/inventory.h"
#include "records/save/state.h"
#include "save/settings_of.h"
#include "script/runtime/conditions.h"

namespace game {

using Status = EnumBattlePassStatus;

namespace {

BattlePass* FirstOf(const std::vector<std::unique_ptr<BattlePass>>& passes, const auto& test) {
  const auto found = std::ranges::find_if(passes, [&](const auto& pass) { return test(*pass); });
  return found == passes.end() ? nullptr : found->get();
}

}  // namespace

BattlePassHub::BattlePassHub(const ConfSeasons& config, BattlePassProgressTracker& progress, GetStampCb GetTime,
                             std::unique_ptr<IBattlePassSchedule> schedule)
    : progress(&progress),
      configs(progress.configs),
      config(config),
      GetTime(std::move(GetTime)),
      schedule(std::move(schedule)),
      story_lock(&configs, &progress.inventory) {}

BattlePassHub::~BattlePassHub() = default;

Task<bool> BattlePassHub::Sync(bool dev_skip_lock_check) {
  if (!dev_skip_lock_check && !schedule->IsUnlocked() && !IsIndividualUnlocked()) co_return false;
  const std::uint32_t begun = GetTime();
  BattlePassSyncStatus answer{true, begun, {}};
  if (schedule->IsUnlocked()) {
    // The game may start anew while the servers think; then nobody is here any more.
    const std::weak_ptr alive = alive_;
    answer = co_await schedule->Sync();
    if (alive.expired() || !answer.success) co_return false;
  }
  clock.Set(answer.stamp, begun);
  Update(std::move(answer.available));
  co_return true;
}

bool BattlePassHub::IsIndividualUnlocked() const {
  return StatsUtil::GetMainPlaythroughM3LevelNumber() >= config.individual_min_player_level;
}

bool BattlePassHub::HasIndividual(EnumBattlePassStatus status) const {
  return FirstOf(available,
                 [status](const BattlePass& pass) { return pass.IsIndividual() && pass.Info.status == status; });
}

void BattlePassHub::Update(Infos list) {
  AddBegun();
  KeepUnended(list);
  AddNewIndividual(list);
  SyncWithPersonal(list);
  TurnOffOtherIfHasActiveIndividual(list);
  TurnOffOtherIfHasActivePersonal(list);
  RemoveNonAvailable(list);
  AddNewAvailable(list);
  UpdateAvailable();
  FinishIndividual();
}

// On another device only the save knows what the player has begun.
void BattlePassHub::AddBegun() {
  for (const DataBattlePass& own : personal) {
    if (FindAvailable(own.id) || (own.status != Status::Active && !progress->WaitsForEnding(own.id))) continue;
    BattlePassInfo info;
    info.id = own.id;
    info.proto_id = own.proto_id;
    info.status = own.status;
    info.ctime = info.stime = info.srtime = own.stime;
    info.ftime = own.ftime;
    if (BattlePass* const added = TryCreate(info)) OnAdded(*added);
  }
}

// KeepUnended lets a season that the player has begun outlast the servers' list until its end was seen, which hands out
// what is unclaimed. Its time is the player's own, and the ticket was bought for all of it.
void BattlePassHub::KeepUnended(Infos& list) const {
  for (const auto& pass : available) {
    const BattlePassProgress& own = pass->GetProgress();
    if (pass->IsIndividual() || !own.HasSeenIntro() || own.HasSeenOutro() ||
        BattlePassExtensions::HasId(list, pass->Info.id))
      continue;
    list.push_back(pass->Info);
    if (pass->IsFinishedOrTimedOut()) list.back().status = Status::Finished;
  }
}

// The player's own passes come one after the other. The servers don't list them. A new one, which an update has
// brought, waits until the player is through with the season that is under way.
// What the player has begun stays when an update takes it off the list, or opens the list to higher levels only.
void BattlePassHub::AddNewIndividual(Infos& list) const {
  const bool adds_planned = IsIndividualUnlocked() && !HasActiveIndividual(list);
  for (const auto& pass : available) {
    const std::uint32_t id = pass->Info.id;
    const bool is_planned = adds_planned && std::ranges::count(config.individual, id) != 0;
    if (!is_planned && pass->IsIndividual() && pass->GetProgress().HasSeenIntro() &&
        !BattlePassExtensions::HasId(list, id))
      list.push_back(pass->Info);
  }
  if (!adds_planned) return;
  for (const std::uint32_t id : config.individual) {
    const bool waits = HasActiveIndividual(list) || (!FindPersonal(id) && HasActivePersonal());
    if (BattlePassInfo* listed = BattlePassExtensions::FindById(list, id)) {
      listed->status = GetStatus(id);
    } else if (BattlePass* known = FindAvailable(id)) {
      if (known->Info.status == Status::Incoming && !waits) known->Info.status = GetStatus(id);
      list.push_back(known->Info);
    } else if (!waits) {
      list.push_back(CreateInfo(id, GetStatus(id)));
    }
  }
}

void BattlePassHub::SyncWithPersonal(Infos& list) const {
  const bool has_active = HasActiveIndividual(list);
  for (BattlePassInfo& info : list) {
    const DataBattlePass* own = FindPersonal(info.id);
    if (!own) continue;
    info.ftime = own->ftime;
    if (own->status != Status::Incoming || has_active) info.status = own->status;
  }
}

void BattlePassHub::TurnOffOtherIfHasActiveIndividual(Infos& list) const {
  if (!HasActiveIndividual(list)) return;
  for (BattlePassInfo& info : list)
    if (info.status == Status::Active && !BattlePassExtensions::IsIndividual(info, configs))
      info.status = Status::Incoming;
}

void BattlePassHub::TurnOffOtherIfHasActivePersonal(Infos& list) const {
  if (!HasActivePersonal()) return;
  for (BattlePassInfo& info : list) {
    const DataBattlePass* own = FindPersonal(info.id);
    const bool runs_for_player = own && own->status == Status::Active;
    if (info.status == Status::Active && !runs_for_player) info.status = Status::Incoming;
  }
}

// RemoveNonAvailable also forgets that a season was under way: it would hold back all others until its time is up.
void BattlePassHub::RemoveNonAvailable(const Infos& list) {
  for (auto pass = available.end(); pass != available.begin();) {
    --pass;
    if (BattlePassExtensions::HasId(list, (*pass)->Info.id)) continue;
    Log::ErrorRemote("[BATTLE_PASS] don't find " + BattlePassExtensions::ToStr((*pass)->Info) + " in " +
                     BattlePassExtensions::ToStr(list))
        .Forget();
    std::erase_if(personal, [&gone = **pass](const DataBattlePass& own) {
      return own.id == gone.Info.id && own.status == Status::Active && !gone.IsIndividual();
    });
    removed.push_back(std::move(*pass));
    pass = available.erase(pass);
    OnRemoved(*removed.back());
  }
}

void BattlePassHub::AddNewAvailable(const Infos& list) {
  for (const BattlePassInfo& info : list) {
    if (BattlePass* known = FindAvailable(info.id)) {
      known->SyncWithRemote(info);
    } else if (BattlePass* added = TryCreate(info)) {
      if (progress->GetProgress(*added).HasBeenStarted())
        OnAdded(*added);
      else
        ResolveStoryLock(*added, true);
    }
  }
}

void BattlePassHub::UpdateAvailable() {
  for (const auto& pass : available) ResolveStoryLock(*pass, false);
}

// A season of which everything is won makes way for the next, unless the player has paid for the rest of its time.
void BattlePassHub::FinishIndividual() {
  for (const auto& pass : available) {
    if (!pass->IsIndividual() || !pass->IsActive()) continue;
    const bool makes_way = pass->IsClaimedAllRewards() && !pass->IsPaidToItsEnd();
    if (!pass->IsFinishedOrTimedOut() && !makes_way) continue;
    pass->Info.status = Status::Finished;
    pass->Info.frtime = GetTime();
    FinishPersonal(pass->Info.id);
  }
}

void BattlePassHub::RecheckStoryLocks() {
  for (const auto& pass : available)
    if (pass->is_story_lock && !pass->IsFinishedOrTimedOut()) ResolveStoryLock(*pass, false);
}

// A locked pass stays, flagged, and begins when the story opens it; one whose time is over is finished without that.
// What the player has begun is never locked again, also when an update lets the story hold it back.
void BattlePassHub::ResolveStoryLock(BattlePass& pass, bool is_new) {
  const ProtoBattlePass& season = *pass.GetProto();
  BattlePassProgress& own = progress->GetProgress(pass);
  pass.is_story_lock =
      !season.ignore_story_lock && !own.HasSeenIntro() && story_lock.CheckState(season.id) != StoryLockState::Open;
  if (!pass.CanBeStarted()) return;
  if (!pass.is_story_lock) {
    if (own.HasBeenStarted()) return;
    own.RegisterStart(GetTime());
    OnAdded(pass);
  } else if (pass.IsFinishedOrTimedOut()) {
    pass.Info.status = Status::Finished;
    pass.Info.ftime = GetTime();
    if (!is_new) OnRemoved(pass);
  }
}

BattlePass* BattlePassHub::TryCreate(const BattlePassInfo& info) {
  const auto* season = configs.Find<ProtoBattlePass>(info.proto_id);
  if (!season) return nullptr;
  return available.emplace_back(std::make_unique<BattlePass>(*this, info, *season)).get();
}

EnumBattlePassStatus BattlePassHub::GetStatus(std::uint32_t proto_id) const {
  if (const DataBattlePass* own = FindPersonal(proto_id)) return own->status;
  const auto* season = configs.Find<ProtoBattlePass>(proto_id);
  return !season || CheckVEXACondition(season->skip_condition) ? Status::Finished : Status::Active;
}

BattlePassInfo BattlePassHub::CreateInfo(std::uint32_t proto_id, EnumBattlePassStatus status) const {
  BattlePassInfo info;
  info.id = info.proto_id = proto_id;
  info.status = status;
  info.ctime = info.stime = info.srtime = GetTime();
  return info;
}

bool BattlePassHub::HasActiveIndividual(const Infos& list) const {
  return std::ranges::any_of(list, [&](const BattlePassInfo& info) {
    return info.status == Status::Active && BattlePassExtensions::IsIndividual(info, configs);
  });
}

const DataBattlePass* BattlePassHub::FindPersonal(std::uint32_t id) const {
  const auto found = std::ranges::find(personal, id, &DataBattlePass::id);
  return found == personal.end() ? nullptr : &*found;
}

DataBattlePass* BattlePassHub::FindPersonal(std::uint32_t id) {
  return const_cast<DataBattlePass*>(std::as_const(*this).FindPersonal(id));
}

bool BattlePassHub::HasActivePersonal() const {
  return std::ranges::find(personal, Status::Active, &DataBattlePass::status) != personal.end();
}

void BattlePassHub::FinishPersonal(std::uint32_t id) {
  DataBattlePass* own = FindPersonal(id);
  if (!own) return;
  own->status = Status::Finished;
  own->ftime = std::min(own->ftime, clock.Now(GetTime()));
}

// The player's clock was ahead when the pass ended, and is right again before its ending was seen.
void BattlePassHub::ResumePersonal(DataBattlePass& own, BattlePass& pass) {
  own.status = pass.Info.status = Status::Active;
  pass.Info.ftime = own.ftime;
  pass.Info.frtime = 0;
}

// The servers, who would have the pass updated, may be out of reach for long.
void BattlePassHub::Tick() {
  const std::uint32_t now = clock.Now(GetTime());
  for (DataBattlePass& own : personal) {
    BattlePass* pass = FindAvailable(own.id);
    const bool is_over_too_early = own.status == Status::Finished && own.ftime > now;
    if (is_over_too_early && pass && progress->WaitsForEnding(own.id)) ResumePersonal(own, *pass);
    if (own.status != Status::Active) continue;
    if (own.stime > now && pass && pass->IsIndividual() && !clock.IsInDoubt()) {
      // The player's clock was ahead when the season began.
      own.ftime -= own.stime - now;
      own.stime = now;
      pass->Info.ftime = own.ftime;
    }
    if (own.ftime >= now) continue;
    FinishPersonal(own.id);
    if (!pass) continue;
    pass->Info.status = Status::Finished;
    pass->Info.frtime = GetTime();
  }
}

void BattlePassHub::AddPersonal(BattlePass& pass) {
  const std::uint32_t now = clock.Now(GetTime());  // the servers know nothing of the player's clock
  BattlePassInfo& info = pass.Info;
  if (info.ftime == 0) info.ftime = now + pass.GetProto()->duration;
  info.ftime = std::max(info.ftime, now + pass.GetProto()->min_duration);

  DataBattlePass* own = FindPersonal(info.id);
  if (!own) own = &personal.emplace_back();
  own->id = info.id;
  own->proto_id = info.proto_id;
  own->status = info.status;
  own->stime = now;
  own->ftime = info.ftime;
}

BattlePass* BattlePassHub::FindAvailable(std::uint32_t id) const {
  return FirstOf(available, [id](const BattlePass& pass) { return pass.Info.id == id; });
}

BattlePass* BattlePassHub::FindAvailableByProtoId(std::uint32_t proto_id) const {
  const auto is_of_it = [proto_id](const BattlePass& pass) { return pass.Info.proto_id == proto_id; };
  BattlePass* running = FirstOf(available, [&](const BattlePass& pass) { return is_of_it(pass) && pass.IsActive(); });
  return running ? running : FirstOf(available, is_of_it);
}

BattlePass* BattlePassHub::FindActive() const {
  BattlePass* own = FirstOf(available, [](const BattlePass& pass) { return pass.IsIndividual() && pass.IsActive(); });
  return own ? own : FirstOf(available, [](const BattlePass& pass) { return pass.IsActive(); });
}

BattlePass* BattlePassHub::FindFinishedWithoutOutro() const {
  return FirstOf(available, [](const BattlePass& pass) {
    const BattlePassProgress& own = pass.GetProgress();
    return pass.IsFinishedOrTimedOut() && own.HasSeenIntro() && !own.HasSeenOutro();
  });
}

BattlePass* BattlePassHub::FindFinishedWithOutro() const {
  const auto is_over = [](const BattlePass& pass) {
    return pass.IsFinishedOrTimedOut() && pass.GetProgress().HasSeenIntro() && pass.GetProgress().HasSeenOutro();
  };
  BattlePass* own = FirstOf(available, [&](const BattlePass& pass) { return pass.IsIndividual() && is_over(pass); });
  return own ? own : FirstOf(available, is_over);
}

std::uint32_t BattlePassHub::GetLatestStart() const {
  std::uint32_t latest = 0;
  for (const auto& pass : available) latest = std::max(latest, pass->GetProgress().GetStartTime());
  return latest;
}

std::uint32_t BattlePassHub::SecondsLeft(const BattlePassInfo& info, std::uint32_t local_now) const {
  return info.status == Status::Active ? SecondsToEnd(info, local_now) : 0;
}

// A pass without an end has a week left.
std::uint32_t BattlePassHub::SecondsToEnd(const BattlePassInfo& info, std::uint32_t local_now) const {
  return info.ftime == 0 ? ONE_WEEK : clock.SecondsTo(info.ftime, local_now);
}

bool BattlePassHub::HaveDecorForMoveToBackyard() const {
  bool has = false;
  configs.Foreach<ProtoBattlePassCutsceneItem>(
      [&](const ProtoBattlePassCutsceneItem& item) { has |= progress->inventory.Has(item.id, 1); });
  return has;
}

void BattlePassHub::Load(DataGame& state) {
  personal = state.battle_pass;
}

void BattlePassHub::Save(DataGame& state) {
  state.battle_pass = personal;
}

BattlePassHubLocalData BattlePassHub::GetDataToSave() {
  BattlePassHubLocalData data;
  clock.Save(data);
  for (const auto& pass : available) data.available.push_back(pass->Info);
  return data;
}

void BattlePassHub::OnLoad(BattlePassHubLocalData& data) {
  clock.Load(data);
  Update(std::move(data.available));
}

std::uint32_t BattlePassHub::FindMainReward() const {
  const BattlePass* const pass = FindActive();
  if (!pass || !pass->IsActive() || !pass->IsAllowed() || pass->IsFinishedOrTimedOut()) return 0;
  return pass->GetProgress().HasSeenIntro() ? pass->GetProto()->podium.main_reward : 0;
}

std::unique_ptr<BattlePassHub> MakeBattlePassHub() {
  G& g = *G::self;
  const auto& seasons = SettingsOf<ConfSeasons>(*g.conf, "@seasons");
  auto schedule = std::make_unique<BattlePassSchedule>(
      std::make_unique<BattlePassScheduleProd>(
          std::make_unique<BattlePassAPI>(*g.server_api, G::GetEngineTime, Settings::USE_SERVER),
          seasons.remote_min_player_level, StatsUtil::GetMainPlaythroughM3LevelNumber),
      std::make_unique<BattlePassScheduleDemo>(
          seasons.demo_battle_pass, [] { return G::self->all_quests(); }, [] { return G::self->remote_switch.Get(); }));
  auto hub = std::make_unique<BattlePassHub>(seasons, *g.battle_pass_progress, G::GetTimeStamp, std::move(schedule));
  hub->club_presents = std::make_unique<SeasonClubPresents>(*hub);
  return hub;
}

}  // namespace game
