// Reports about a season.
#pragma once

#include "analytics/game_analytics.h"
#include "battlepass/battle_pass.h"
#include "records/analytics/progress_events.h"
#include "records/analytics/shop_events.h"

namespace game {

// T has to be an event record with both battle_pass_id and battle_pass_proto_id, or the template
// does not compile.
template <class T>
T MakeEventBattlePass(const BattlePass& pass) {
  T event = GameAnalytics::MakeEvent<T>();
  // The first id is the one FindById searches by. The second names the season's ProtoBattlePass in
  // the configs.
  event.battle_pass_id = pass.Info.id;
  event.battle_pass_proto_id = pass.Info.proto_id;
  return event;
}

inline void ReportBattlePassAction(const BattlePass& pass, const char* action) {
  auto event = MakeEventBattlePass<EventBattlePassCustom>(pass);
  event.action_name = action;
  GameAnalytics::Event(event);
}

void BattlePassOnboarding(const BattlePass& pass, EnumSideActivityOnboardingStep step);  // once for each

}  // namespace game
