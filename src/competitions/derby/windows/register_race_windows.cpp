#include "competitions/derby/windows/register_race_windows.h"

#include "analytics/channels/devtodev_analytics.h"
#include "analytics/event_paths.h"
#include "analytics/resource_log/resource_actions.h"
#include "competitions/derby/windows/race_row.h"
#include "competitions/derby/windows/ui_race_chest_congrats.h"
#include "competitions/derby/windows/ui_race_intro_screen.h"
#include "competitions/derby/windows/ui_race_main_screen.h"
#include "engine/scene/component_class.h"
#include "records/analytics/competition_events.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

std::vector<ServiceCall> RaceFinishCall(const EventRaceFinish& event) {
  const ServiceParameters parameters{
      {"derby_id", event.derby_id}, {"race_id", event.race_id},         {"stime", event.stime},
      {"ftime", event.ftime},       {"race_number", event.race_number}, {"progress", event.progress},
      {"place", event.place},       {"ltv_usd", event.ltv_usd},         {"rfm", event.rfm},
      {"reg_time", event.reg_time}};
  return {{"event", "RaceFinishEvent", parameters}};
}

}  // namespace

void RegisterRaceWindows() {
  ComponentClass::Register<UIRaceParticipantCredentialsView>();
  ComponentClass::Register<UIRaceParticipantProgressView>();
  ComponentClass::Register<UIRaceParticipantResultView>();
  WindowClass::Register<UIRaceChestCongrats>({.prefab = "ui/booster_reward", .type = UIType::DIALOG});
  WindowClass::Register<UIRaceIntroScreenWinter22>({.prefab = "ui/event/race/race_welcome"});
  WindowClass::Register<UIRaceMainScreenWinter22>({.prefab = "ui/event/race/race_main_screen"});
  WindowClass::Register<UIGuide>(
      "UIRaceMainGuide",
      {{{"title/text", "Как играть в скачки?"},
        {"plate_01_anchor/plate_01_anim/text_01", "Проходи уровни, чтобы двигаться вперед"},
        {"plate_02_anchor/plate_02_anim/text_01", "Приди к финишу раньше других"},
        {"plate_03_anchor/plate_03_anim/text_01", "Получи ценные награды за призовые места!"}}},
      {.prefab = "ui/event/race/race_guide", .type = UIType::DIALOG});
  EventPaths::Add({On<EventRaceReward>([](auto& e) { return EventPaths::Path("/derby/reward/place_{0}", e.place); })});
  AddResourceActions({On<EventRaceReward>(EnumResourceGameAction::RaceReward)});
  DevToDevAnalytics::Add({On<EventRaceFinish>(RaceFinishCall)});
}

}  // namespace game
