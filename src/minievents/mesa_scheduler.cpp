#include "minievents/mesa_scheduler.h"

#include <algorithm>
#include <ranges>

#include "account/profile/player_profile.h"
#include "analytics/game_analytics.h"
#include "common/partnership_features.h"
#include "common/platform.h"
#include "engine/device/preferences.h"
#include "minievents/mesa_base.h"
#include "net/simple_server_api.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/progress_events.h"
#include "records/json.h"
#include "records/net/mesa_calls.h"
#include "script/runtime/conditions.h"
#include "ui/windows/ui_attention.h"
#include "world/next_level.h"

namespace game {
namespace {

enum ForQA : std::uint8_t { EVERYBODY = 0, ONLY_QA = 1, NO_QA = 2 };

// An entry that the servers no longer know, as one without any time left.
MesaInfo Finished(const MesaInfo& entry) {
  MesaInfo closed = entry;
  closed.status = EnumMesaStatus::Closed;
  closed.ftime = entry.stime;
  closed.prohibition_interval = 0;
  return closed;
}

auto FindEntry(const std::vector<MesaInfo>& entries, std::uint32_t id) {
  return std::ranges::find(entries, id, &MesaInfo::id);
}

}  // namespace

MesaSchedulerProd::MesaSchedulerProd(std::unique_ptr<ISimpleServerAPI> api) : api(std::move(api)) {}
MesaSchedulerProd::~MesaSchedulerProd() = default;

Task<MesaSyncStatus> MesaSchedulerProd::Sync() {
  MesaSyncStatus status;
  RPC_MESA_SYNC call;
  if (!api || !co_await api->Call(call)) co_return status;
  status.success = true;
  status.stamp = call.rsp.stamp;
  status.available_mesas = std::move(call.rsp.available);
  co_return status;
}

bool MesaSchedulerProd::IsUnlocked(const MesaBase& mesa) const {
  return CheckVEXACondition(mesa.conf.start_condition);
}

MesaSchedulerDemo::MesaSchedulerDemo(std::function<std::uint32_t()> get_time_stamp)
    : GetTimeStamp(std::move(get_time_stamp)) {
  const std::string text = engine::Preferences::Get().GetString(PREF_KEY);
  ConfMesaDemo conf;
  if (std::string error; !text.empty() && FromJson(conf, text, error)) confs.push_back(conf);
  PartnershipFeatures::mesa_force_demo = !confs.empty();
}

Task<MesaSyncStatus> MesaSchedulerDemo::Sync() {
  const std::vector<ConfMesaDemo> entries = confs;
  const auto now = GetTimeStamp;
  co_await NextFrame{};
  MesaSyncStatus status{.success = true, .stamp = now(), .available_mesas = {}};
  for (const ConfMesaDemo& conf : entries) {
    const bool is_open = status.stamp < conf.ftime;
    MesaInfo entry;
    entry.id = conf.mesa_id;
    entry.type = conf.mesa_type;
    entry.ctime = entry.stime = entry.srtime = conf.stime;
    entry.ftime = conf.ftime;
    entry.status = is_open ? EnumMesaStatus::Active : EnumMesaStatus::Closed;
    entry.frtime = is_open ? 0 : conf.ftime;
    entry.prohibition_interval = conf.prohibition_interval;
    status.available_mesas.push_back(entry);
  }
  co_return status;
}

bool MesaSchedulerDemo::IsUnlocked(const MesaBase& mesa) const {
  return std::ranges::count(confs, EnumMesaType(mesa.id), &ConfMesaDemo::mesa_type) > 0;
}

MesaScheduler::MesaScheduler(std::unique_ptr<IMesaScheduler> prod, std::unique_ptr<IMesaScheduler> demo,
                             DLCDependencies* dlcs, TimeGetter get_time_stamp, Configs& configs,
                             Inventory& player_inventory, UIAttention& ui_attention)
    : prod(std::move(prod)),
      demo(std::move(demo)),
      dlcs(dlcs),
      GetTimeStamp(std::move(get_time_stamp)),
      player_inventory(player_inventory),
      story_lock(&configs, &player_inventory),
      ui_attention(ui_attention) {}

IMesaScheduler& MesaScheduler::GetImpl() const {
  return PartnershipFeatures::mesa_force_demo ? *demo : *prod;
}

MesaBase* MesaScheduler::FindMesaById(std::uint32_t id) const {
  const auto found = std::ranges::find(all, id, &MesaBase::id);
  return found == all.end() ? nullptr : *found;
}

// FindEntryOf lets a mini-event that runs keep the entry that has started it, also while the servers list the next one.
const MesaInfo* MesaScheduler::FindEntryOf(const MesaBase& mesa) const {
  const bool keeps_its_own = mesa.IsActive() && mesa.schedule_entry_id != 0;
  const std::uint32_t id = keeps_its_own ? mesa.schedule_entry_id : GetIdActiveAvailable(std::int32_t(mesa.id));
  auto found = FindEntry(available, id);
  if (found == available.end() && !keeps_its_own)
    found = std::ranges::find(available, mesa.id, [](const MesaInfo& entry) { return std::uint32_t(entry.type); });
  return found == available.end() ? nullptr : &*found;
}

bool MesaScheduler::HasAvailable(std::uint32_t id) const {
  return FindEntry(available, id) != available.end();
}

std::uint32_t MesaScheduler::GetIdActiveAvailable(std::int32_t type) const {
  const auto found = std::ranges::find_if(
      available, [&](const MesaInfo& entry) { return std::int32_t(entry.type) == type && CanBeStarted(entry); });
  return found == available.end() ? 0 : found->id;
}

bool MesaScheduler::CanBeStarted(const MesaInfo& entry) const {
  const std::uint32_t now = clock.Now(GetTimeStamp());
  const std::uint8_t not_for = PlayerProfile::QARoleGetCached() == EnumQAUserRole::QATester ? NO_QA : ONLY_QA;
  return entry.for_qa != not_for && entry.status == EnumMesaStatus::Active && entry.ftime > now &&
         (entry.prohibition_interval == 0 || entry.ftime - now > entry.prohibition_interval);
}

// HasActive is true until the player has seen the ending: what was won may be counted from levels that the next
// mini-event begins anew.
bool MesaScheduler::HasActive() const {
  static const MesaUIEventQueue::Types restart_event_types{EnumMesaUIEvent::RemindRestart, EnumMesaUIEvent::Started,
                                                           EnumMesaUIEvent::Finished};
  return std::ranges::any_of(all, [](const MesaBase* mesa) {
    return mesa->IsActive() || mesa->hub.ui_events.Count(mesa, &restart_event_types) > 0;
  });
}

// Says once what the player still has to do in the house.
bool MesaScheduler::CheckStoryLock(const MesaBase& mesa) {
  const StoryLockState state = story_lock.CheckState(mesa.id);
  if (state == StoryLockState::Open || !mesa.ShouldCheckStoryLock()) return false;
  if (state == StoryLockState::CanOpen && std::exchange(show_story_lock_wnd, false))
    story_lock.TryShowStoryLockAnnouncement(mesa.id, mesa.finish_stamp - GetTimeStamp(), true);
  return true;
}

// CheckDLC lets nothing start until the missing content has come, which it does by itself. If it can't, the others
// needn't wait.
bool MesaScheduler::CheckDLC(const MesaBase& mesa) {
  if (!dlcs || dlcs->CheckMesaDependencies(mesa.id)) return true;
  if (Platform::InternetIsTurnedOff() || std::ranges::count(without_content, mesa.id) > 0) return false;
  awaiting_dlcs = true;
  dlc_sync =
      dlcs->OnSyncEvent.Subscribe([this, id = mesa.id](DLCDependencies::SyncEvent event, float, const std::string&) {
        if (event != DLCDependencies::SyncEvent::Complete && event != DLCDependencies::SyncEvent::Error) return;
        without_content.push_back(id);  // CheckDLC looks here only while the content is missing
        awaiting_dlcs = false;
        dlc_sync = {};
      });
  return false;
}

void MesaScheduler::Tick(bool start_allowed, bool restart_allowed) {
  if (!start_allowed && !restart_allowed) return;
  if (!StartNext()) GrantFakes();
}

// StartNext returns whether a mini-event has started, or nothing may.
bool MesaScheduler::StartNext() {
  const IMesaScheduler& impl = GetImpl();
  for (MesaBase* mesa : all) {
    if (awaiting_dlcs || HasActive()) return true;
    if (std::ranges::count(mesa->hub.config.list, mesa->id) == 0) continue;  // it only comes to its end
    if (!impl.IsUnlocked(*mesa) || !mesa->gameplay->IsAvailable() || CheckStoryLock(*mesa) || !CheckDLC(*mesa))
      continue;
    const std::uint32_t entry = GetIdActiveAvailable(std::int32_t(mesa->id));
    if (entry == 0 && mesa->conf.duration_by_scheduler) continue;  // it would be over at once
    if (entry != 0) mesa->SyncWithRemote(*FindEntry(available, entry));
    // A mini-event begins as the player comes home from a level, or at once if there is none left to come home from.
    if (!ui_attention.Allow(EnumUIAttentionGroup::MESA_INTRO) && UIM3Helper::HasNextLevel()) continue;
    ui_attention.Paid(EnumUIAttentionGroup::MESA_INTRO);
    const bool is_restart = mesa->state != EnumMesaState::Inactive;
    if (is_restart)
      mesa->RemindRestart(entry);
    else
      mesa->Start(entry);
    OnStart(*mesa, is_restart);
    return true;
  }
  return false;
}

// Items that only look like mini-events. Their conditions see to it that they aren't given for ever.
void MesaScheduler::GrantFakes() {
  for (const ConfFakeMesa* fake : fakes) {
    if (awaiting_dlcs || HasActive()) return;
    if (!CheckVEXACondition(fake->start_condition) || story_lock.CheckState(fake->id) != StoryLockState::Open) continue;
    auto event = GameAnalytics::MakeEvent<EventFakeStartMesa>();
    event.mesa_id = fake->id;
    GameAnalytics::EventBegin(event);
    player_inventory.IInventory::Add(fake->id, 1);
    GameAnalytics::EventCommit();
  }
}

Task<bool> MesaScheduler::Sync() {
  auto asking = GetImpl().Sync();
  // The game may start anew while the servers think; then nobody is here any more.
  const std::weak_ptr alive = alive_;
  const MesaSyncStatus status = co_await asking.ToItsEnd();
  if (alive.expired() || !status.success) co_return false;
  clock.Set(status.stamp, GetTimeStamp());
  list.Hear(clock, GetTimeStamp());
  const auto has_next = [&](const MesaInfo& known) {
    return std::ranges::any_of(status.available_mesas, [&](const MesaInfo& listed) {
      return listed.stime > known.stime && CanBeStarted(listed);
    });
  };
  std::vector<MesaInfo> entries;
  for (const MesaInfo& known : available | std::views::reverse) {
    const auto found = FindEntry(status.available_mesas, known.id);
    MesaBase* const mesa = FindMesaById(std::uint32_t(known.type));
    const bool is_played = mesa && mesa->IsActive() && mesa->schedule_entry_id == known.id;
    if (found != status.available_mesas.end())
      entries.insert(entries.begin(), *found);
    else if (is_played && clock.SecondsTo(known.ftime, GetTimeStamp()) > 0 &&
             !list.HasDropped(known.id, has_next(known)))
      entries.insert(entries.begin(), known);
    else if (mesa)
      mesa->SyncWithRemote(Finished(known));
  }
  for (const MesaInfo& entry : status.available_mesas)
    if (FindEntry(entries, entry.id) == entries.end()) entries.push_back(entry);
  available = std::move(entries);
  for (MesaBase* mesa : all)
    if (const MesaInfo* const entry = FindEntryOf(*mesa)) mesa->SyncWithRemote(*entry);
  co_return true;
}

MesaHubLocalData MesaScheduler::GetDataToSave() {
  MesaHubLocalData data;
  clock.Save(data);
  list.Save(data);
  data.available = available;
  return data;
}

void MesaScheduler::OnLoad(MesaHubLocalData& data) {
  clock.Load(data);
  list.Load(data);
  available = std::move(data.available);
}

void MesaScheduler::AfterGameLoaded() {
  for (MesaBase* mesa : all)
    if (const MesaInfo* const entry = FindEntryOf(*mesa)) {
      mesa->SyncWithRemote(*entry);
      mesa->AfterGameLoaded();
    }
}

}  // namespace game
