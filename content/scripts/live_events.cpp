#include "content/scripts/modules.h"
#include "records/events/kinds_enums.h"

namespace game::content {

using namespace vexa;

// When the live events come that have no field of their own, and what is taught of them. Those without a server come
// one after another: each waits for its level, and for the one before it to end.
Module LiveEventScripts() {
  Module events("events");
  const std::pair<const char*, int> first_levels[] = {{"flowers_may_come", 21},
                                                      {"birthday_may_come", 29},
                                                      {"pirates_may_come", 35},
                                                      {"castle_may_open", 41},
                                                      {"lanterns_may_come", 47}};
  for (const auto& [name, level] : first_levels)
    events.Function(name, {}, {Return(Call("GvntGetActive") == 0 && Call("PlayerInfoGetCurrentM3Level") >= level)});
  events.Function("pirates_are_here", {}, {Return(Call("GvntIsActive", int(EnumGvntType::Pirate21)))});
  events.Function("castle_is_open", {}, {Return(Call("GvntIsActive", int(EnumGvntType::DarkCastle21)))});

  constexpr const char* tasks =
      "Выполняйте задания на уровнях!\nЗа каждое вы получите награду, а её можно обменять на украшения.";
  const auto lesson = [&](const char* name, const char* window, const char* says) {
    events.Function(name, {}, {Call("UIShowCurrentGvnt"), Seq(Remark(says, window))});
  };
  lesson("flowers_lesson", "UIGvntGrowingPlantsWithoutTmnt",
         "Семена лежат на уровнях.\nСажайте их сюда, и вырастут цветы!");
  lesson("birthday_lesson", "UIGvntDecorShop", "Собирайте слоников на уровнях\nи меняйте их на украшения!");
  lesson("lanterns_lesson", "UIGvntDecorMilestones", "Каждая победа зажигает фонарики.\nЗа них дом украсят к зиме!");
  lesson("pirates_lesson", "UIGvntQuestTasksMain", tasks);
  lesson("castle_lesson", "UIGvntQuestTaskV2Main", tasks);
  return events;
}

}  // namespace game::content
