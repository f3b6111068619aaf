#include "content/scripts/modules.h"
#include "records/events/kinds_enums.h"

namespace game::content {

using namespace vexa;

// When the events with a board of tasks come, and their tasks with them.
Module QuestEventScripts() {
  constexpr int kPiratesLevel = 24, kCastleLevel = 30;
  const auto runs = [](EnumGvntType type) { return Call("GvntIsActive", int(type)); };
  Module events("quest_events");
  events.Function("pirates_may_come", {}, {Return(Call("PlayerInfoGetCurrentM3Level") >= kPiratesLevel)});
  events.Function("castle_may_open", {}, {Return(Call("PlayerInfoGetCurrentM3Level") >= kCastleLevel)});
  events.Function("pirates_are_here", {}, {Return(runs(EnumGvntType::Pirate21))});
  events.Function("castle_is_open", {}, {Return(runs(EnumGvntType::DarkCastle21))});
  const auto lesson = [](const char* board) {
    return Body{
        Call("UIShowCurrentGvnt"),
        Seq(Remark("Выполняйте задания на уровнях!\nЗа каждое вы получите награду, а её можно обменять на украшения.",
                   board))};
  };
  events.Function("pirates_lesson", {}, lesson("UIGvntQuestTasksMain"));
  events.Function("castle_lesson", {}, lesson("UIGvntQuestTaskV2Main"));
  return events;
}

}  // namespace game::content
