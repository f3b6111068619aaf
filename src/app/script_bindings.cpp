#include "app/script_bindings.h"

#include "analytics/natives/analytics_natives.h"
#include "app/bot/bot_natives.h"
#include "app/root_natives.h"
#include "battlepass/natives/battle_pass_natives.h"
#include "events/fields/field_natives.h"
#include "events/natives/gvnt_natives.h"
#include "match3/nodes/board_natives.h"
#include "match3/nodes/window/window_natives.h"
#include "minievents/minievents_natives.h"
#include "progression/inventory/inventory_natives.h"
#include "script/binding/auto_bindings.h"
#include "script/binding/native.h"
#include "script/natives/core_natives.h"
#include "tutorials/tutorial_natives.h"
#include "ui/natives/control_natives.h"
#include "ui/natives/scene_natives.h"
#include "ui/natives/ui_natives.h"
#include "world/quests/natives.h"
#include "world/world_natives.h"

namespace game {

void VEXA_AutoBindings::Register(GlobalScope& symbols) {
  VEXA_DLL_AutoBindings::Register(symbols);
  for (const NativeList* feature : {&DiagnosticNatives(),    &ReflectionNatives(),    &VectorNatives(),
                                    &SceneNatives(),         &MotionNatives(),        &UINatives(),
                                    &ControlNatives(),       &DragNatives(),          &TutorialNatives(),
                                    &TutorialHouseNatives(), &InventoryNatives(),     &BoardNatives(),
                                    &WindowNatives(),        &WorldNatives(),         &QuestNatives(),
                                    &RootNatives(),          &BotStateNatives(),      &BotInputNatives(),
                                    &AnalyticsNatives(),     &PlayerInfoNatives(),    &OfferNatives(),
                                    &GvntNatives(),          &GvntUINatives(),        &FestivalNatives(),
                                    &BattlePassNatives(),    &BattlePassBotNatives(), &BackyardDecorNatives(),
                                    &EventFieldNatives(),    &MiniEventNatives()})
    feature->Register(symbols);
}

}  // namespace game
