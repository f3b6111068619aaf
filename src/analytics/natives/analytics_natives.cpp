#include "analytics/natives/analytics_natives.h"

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "events/gvnt_hub.h"
#include "events/ui/gvnt_helper.h"
#include "match3/mode/game_mode_m3.h"
#include "script/binding/native.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

void Script_AnalyticsCorrectRewardBegin() {
  GameAnalytics::EventBegin(GameAnalytics::MakeEventM3<EventM3CorrectReward>());
}

void Script_AnalyticsGrantFreeBoosterBegin(EnumStock booster_id) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEventBooster<EventGrantTutorialBooster>(std::uint32_t(booster_id)));
}

void Script_AnalyticsCommit() {
  GameAnalytics::EventCommit();
}

void Script_AnalyticsTrackExtraMoves(std::int32_t moves_amount) {
  if (!G::InGame() || !G::self->idle_mode) return;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventM3<EventSpendBooster>());
  G::self->idle_mode->m3_mode->TrackExtraMoves(moves_amount);
  GameAnalytics::EventCommit();
}

void Script_AnalyticsGvntAction(EnumGvntType gvnt_type, std::string action_name) {
  if (const GvntBase* const gvnt = G::self->gvnt_hub->FindAvailable(gvnt_type))
    UIGvntHelper::AnalyticsLogAction(*gvnt, action_name);
}

void Script_AnalyticsCustomAction(std::string action_name) {
  auto event = GameAnalytics::MakeEvent<EventCustomAction>();
  event.action_path = std::move(action_name);
  GameAnalytics::Event(std::move(event));
}

void Script_AnalyticsSetAppScreen(EnumScreenFunnel screen) {
  StatsUtil::SetScreen(screen);
}

void Script_SofaSendDebugEvent(std::string event_name) {
  auto event = GameAnalytics::MakeEvent<EventSofaDebug>();
  event.name = std::move(event_name);
  GameAnalytics::Event(std::move(event));
}

const ConfABTest* FindTestForScript(std::uint32_t id) {
  return G::InGame() ? G::self->conf->Find<ConfABTest>(id) : nullptr;
}

std::int32_t Script_ABGetGroup(std::uint32_t ab_test_id) {
  const ConfABTest* const test = FindTestForScript(ab_test_id);
  return test ? G::self->ab_testing->GetGroupIndex({test->strid, test}) : ABTesting::ABTest::GROUP_INVALID;
}

EnumABTestClientStatus Script_ABGetStatus(std::uint32_t ab_test_id) {
  const ConfABTest* const test = FindTestForScript(ab_test_id);
  return test ? G::self->ab_testing->StorageRetrieveStatus({test->strid, test}) : EnumABTestClientStatus::None;
}

std::int32_t Script_RemoteSwitchGetInt(std::string key) {
  return G::self->remote_switch->GetInt(key);
}

std::string Script_RemoteSwitchGetString(std::string key) {
  return G::self->remote_switch->GetString(key);
}

}  // namespace

const NativeList& AnalyticsNatives() {
  static const NativeList natives{
      Fn("AnalyticsCorrectRewardBegin", Script_AnalyticsCorrectRewardBegin),
      Fn("AnalyticsGrantFreeBoosterBegin", Script_AnalyticsGrantFreeBoosterBegin, {"booster_id"}),
      Fn("AnalyticsCommit", Script_AnalyticsCommit),
      Fn("AnalyticsTrackExtraMoves", Script_AnalyticsTrackExtraMoves, {"moves_amount"}),
      Fn("AnalyticsGvntAction", Script_AnalyticsGvntAction, {"gvnt_type", "action_name"}),
      Fn("AnalyticsCustomAction", Script_AnalyticsCustomAction, {"action_name"}),
      Fn("AnalyticsSetAppScreen", Script_AnalyticsSetAppScreen, {"screen"}),
      Fn("SofaSendDebugEvent", Script_SofaSendDebugEvent, {"event_name"}),
      Fn("ABGetGroup", Script_ABGetGroup, {"ab_test_id"}),
      Fn("ABGetStatus", Script_ABGetStatus, {"ab_test_id"}),
      Fn("RemoteSwitchGetInt", Script_RemoteSwitchGetInt, {"key"}),
      Fn("RemoteSwitchGetString", Script_RemoteSwitchGetString, {"key"}),
  };
  return natives;
}

}  // namespace game
