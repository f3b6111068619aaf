/*
 * Answers a sync with the list of live events and the schedule's own time. The production schedule
 * makes one call to the server, while the demo schedule makes its events up from configuration
 * around the present moment. In both, ApplyProgress comes last, so that what the save knows of an
 * event wins.
 */
#include "events/schedule/gvnt_schedule.h"

#include <optional>

#include "analytics/remote_switch.h"
#include "common/g.h"
#include "common/partnership_features.h"
#include "engine/device/preferences.h"
#include "events/gvnt_hub.h"
#include "records/json.h"
#include "records/net/gvnt_calls.h"
#include "world/quests/quest.h"

namespace game {
namespace {

constexpr std::uint32_t SECONDS_SINCE_DEMO_START = 100;

// ApplyProgress lets the player's progress in the event overrule the schedule. The save has that progress even on a
// device that has never seen the event.
void ApplyProgress(GvntInfo& info) {
  const GvntHub* const hub = G::self->gvnt_hub.Get();
  // Without a hub, or for an event that the save doesn't know, the info stays as the schedule made
  // it.
  if (const GvntProgress* const known = hub ? hub->progress->GetProgress(info.id) : nullptr) known->LayOver(info);
}

// Testers put an event of their own there.
std::optional<ConfGvntDemo> ExtractFromPrefs() {
  const std::string text = Preferences::Get().GetString("GvntScheduleDemo_CurrentBP");
  ConfGvntDemo conf;
  std::string error;
  // Empty or unreadable text gives nothing, and the configured list stays in force.
  return !text.empty() && FromJson(conf, text, error) ? std::optional(conf) : std::nullopt;
}

}  // namespace

GvntScheduleProd::GvntScheduleProd(std::unique_ptr<GvntAPI> api, std::uint32_t min_level,
                                   std::function<std::uint32_t()> GetCurrentLevelNumber)
    : api(std::move(api)), min_level(min_level), GetCurrentLevelNumber(std::move(GetCurrentLevelNumber)) {}

GvntScheduleProd::~GvntScheduleProd() = default;

Task<GvntSyncStatus> GvntScheduleProd::Sync() {
  RPC_GVNT_SYNC call;
  // A failed call gives success = false and an empty list, so callers must check success before
  // they take the list for the truth.
  if (!co_await api->Call(call)) co_return GvntSyncStatus();  // also after a restart, which takes the schedule away
  GvntSyncStatus status{true, call.rsp.stamp, std::move(call.rsp.available)};
  for (GvntInfo& info : status.available_gvnt) ApplyProgress(info);
  co_return status;
}

GvntScheduleDemo::GvntScheduleDemo(std::vector<ConfGvntDemo> configured, GetQuests quests, GetSwitch remote_switch)
    : confs(std::move(configured)), quests(std::move(quests)), remote_switch(std::move(remote_switch)) {
  // The stored event replaces the whole list. Events of type None are dropped after that, so a
  // stored None leaves the list empty and the demo mode off.
  if (const std::optional<ConfGvntDemo> own = ExtractFromPrefs()) confs = {*own};
  std::erase_if(confs, [](const ConfGvntDemo& conf) { return conf.gvnt_type == EnumGvntType::None; });
  PartnershipFeatures::gvnt_force_demo = !confs.empty();
}

Task<GvntSyncStatus> GvntScheduleDemo::Sync() {
  const std::uint32_t now = G::GetTimeStamp();
  GvntSyncStatus status{true, now, {}};
  for (const ConfGvntDemo& conf : confs)
    if (IsListed(conf)) status.available_gvnt.push_back(MakeInfo(conf, now));
  co_await NextFrame{};
  co_return status;
}

// An id that belongs to no quest holds nothing back.
bool GvntScheduleDemo::IsListed(const ConfGvntDemo& conf) const {
  const Quest* const required = quests()->GetById(conf.required_quest_id);
  return !required || required->IsComplete();
}

// The switch holds a moment, not a duration. Unset or 0, it leaves the end at start + duration.
std::uint32_t GvntScheduleDemo::GetEndStamp(std::uint32_t start, const ConfGvntDemo& conf) const {
  IRemoteSwitch* const switches = remote_switch();
  const std::int32_t end =
      switches && switches->IsSet(conf.qa_remote_switch_key) ? switches->GetInt(conf.qa_remote_switch_key) : 0;
  return end != 0 ? std::uint32_t(end) : start + conf.duration;
}

GvntInfo GvntScheduleDemo::MakeInfo(const ConfGvntDemo& conf, std::uint32_t now) const {
  // At now = 10000 the start is 9900, and a duration of 3600 ends the event at 13500.
  const std::uint32_t start = now - SECONDS_SINCE_DEMO_START, end = GetEndStamp(start, conf);
  GvntInfo info;
  info.id = conf.gvnt_id;
  info.type = conf.gvnt_type;
  // An event that ends at this very second is still Active.
  info.status = end < now ? EnumGvntStatus::Finished : EnumGvntStatus::Active;
  info.ctime = info.stime = info.srtime = start;
  info.ftime = end;
  info.frtime = end < now ? end : 0;
  // The lookup goes by info.id, so the id must be set by now.
  ApplyProgress(info);
  return info;
}

}  // namespace game
