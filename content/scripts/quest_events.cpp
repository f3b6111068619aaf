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
  return events;
}

}  // namespace game::content
