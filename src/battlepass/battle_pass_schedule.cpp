#include "battlepass/battle_pass_schedule.h"

#include "analytics/remote_switch.h"
#include "common/g.h"
#include "common/settings.h"
#include "engine/device/preferences.h"
#include "records/json.h"
#include "records/net/battle_pass_calls.h"
#include "world/quests/quest.h"

namespace game {

BattlePassScheduleProd::BattlePassScheduleProd(std::unique_ptr<IBattlePassAPI> api, std::uint32_t min_level,
                                               std::function<std::uint32_t()> GetCurrentLevelNumber)
    : api(std::move(api)), min_level(min_level), GetCurrentLevelNumber(std::move(GetCurrentLevelNumber)) {}

// The player's own seasons come without servers.
bool BattlePassScheduleProd::IsUnlocked() const {
  return Settings::USE_SERVER && GetCurrentLevelNumber() >= min_level;
}

Task<BattlePassSyncStatus> BattlePassScheduleProd::Sync() {
  RPC_BATTLE_PASS_SYNC call;
  if (!co_await api->Call(call)) co_return BattlePassSyncStatus();
  co_return BattlePassSyncStatus{true, call.rsp.stamp, std::move(call.rsp.available)};
}

BattlePassScheduleDemo::BattlePassScheduleDemo(std::vector<ConfBattlePassDemo> list, GetQuests quests,
                                               GetRemoteSwitch remote_switch)
    : confs(std::move(list)), quests(std::move(quests)), remote_switch(std::move(remote_switch)) {
  if (const auto forced = ExtractFromPrefs()) {
    BattlePassSchedule::battle_pass_force_demo = true;
    confs = {*forced};
  }
}

Task<BattlePassSyncStatus> BattlePassScheduleDemo::Sync() {
  constexpr std::uint32_t BEGUN_BEFORE = 100;
  co_await NextFrame{};
  const std::uint32_t now = G::GetTimeStamp();
  BattlePassSyncStatus result{true, now, {}};
  for (const ConfBattlePassDemo& conf : confs) {
    if (IsHeldBack(conf)) continue;
    BattlePassInfo& info = result.available.emplace_back();
    info.id = conf.battle_pass_id;
    info.proto_id = conf.battle_pass_proto_id;
    info.ctime = info.stime = info.srtime = now - BEGUN_BEFORE;
    info.ftime = GetEndStamp(info.stime, conf, remote_switch());
    const bool is_over = info.ftime < now;
    info.status = is_over ? EnumBattlePassStatus::Finished : EnumBattlePassStatus::Active;
    info.frtime = is_over ? info.ftime : 0;
  }
  co_return result;
}

// A quest that nobody knows holds nothing back.
bool BattlePassScheduleDemo::IsHeldBack(const ConfBattlePassDemo& conf) const {
  const IQuestsRegistry* registry = quests();
  const Quest* quest = registry ? registry->GetById(conf.required_quest_id) : nullptr;
  return quest && !quest->IsComplete();
}

void BattlePassScheduleDemo::ForceStart(std::uint32_t proto_id, std::uint32_t duration) {
  BattlePassSchedule::battle_pass_force_demo = true;
  ConfBattlePassDemo& conf = confs.emplace_back();
  conf.battle_pass_id = conf.battle_pass_proto_id = proto_id;
  conf.duration = duration;
  SaveToPrefs(conf);
}

std::optional<ConfBattlePassDemo> BattlePassScheduleDemo::ExtractFromPrefs() {
  const std::string text = Preferences::Get().GetString(PREF_KEY_CURRENT);
  ConfBattlePassDemo conf;
  std::string error;
  if (text.empty() || !FromJson(conf, text, error)) return {};
  return conf;
}

void BattlePassScheduleDemo::SaveToPrefs(const std::optional<ConfBattlePassDemo>& conf) {
  Preferences::Get().SetString(PREF_KEY_CURRENT, conf ? ToJson(*conf) : "");
}

std::uint32_t BattlePassScheduleDemo::GetEndStamp(std::uint32_t start, const ConfBattlePassDemo& conf,
                                                  const IRemoteSwitch* switches) {
  const bool is_set = switches && switches->IsSet(conf.qa_remote_switch_key);
  const std::int32_t remote_end = is_set ? switches->GetInt(conf.qa_remote_switch_key) : 0;
  return remote_end != 0 ? std::uint32_t(remote_end) : start + conf.duration;
}

BattlePassSchedule::BattlePassSchedule(std::unique_ptr<BattlePassScheduleProd> prod,
                                       std::unique_ptr<BattlePassScheduleDemo> demo)
    : prod(std::move(prod)), demo(std::move(demo)) {}

bool BattlePassSchedule::IsBattlePassDemoMode() {
  return battle_pass_force_demo || Settings::GAME_BATTLE_PASS_DEMO_MODE;
}

IBattlePassSchedule& BattlePassSchedule::GetImpl() const {
  if (IsBattlePassDemoMode()) return *demo;
  return *prod;
}

}  // namespace game
