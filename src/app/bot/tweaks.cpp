#include "app/bot/tweaks.h"

#include <algorithm>
#include <initializer_list>

#include "assets/resource_sprites.h"
#include "core/device/test_results_output.h"
#include "core/log.h"
#include "engine/base/error.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/scene_object.h"
#include "records/progression/stories.h"
#include "save/configs.h"
#include "world/quests/windows/ui_quest_marker.h"

namespace game {

std::string Tweaks::FindProblem(const ConfQuestTask& task, const ProtoQuest& quest) {
  try {
    if (task.marker_character_id == 0 && task.marker_cutscene_decor_id == 0)
      UIQuestMarker::FindObjectToInteract(task, quest);
  } catch (const std::exception& error) {
    return error.what();
  }
  if (FindSpriteFromResource(quest.preview_image)) return {};
  return "No sprite prefab for quest icon " + quest.preview_image + ". Icon not wrapped with atlas?";
}

void Tweaks::ValidateQuestMarkers(Configs& configs) {
  std::string problems;
  configs.Foreach<ProtoQuest>([&](const ProtoQuest& quest) {
    const auto begins = [&](const char* start) { return quest.strid.starts_with(start); };
    if (std::ranges::any_of(std::initializer_list<const char*>{"@quest/fake", "@quest/prototype", "@quest/_fork"},
                            begins))
      return;
    for (const ConfQuestTask& task : quest.tasks)
      if (const std::string problem = FindProblem(task, quest); !problem.empty())
        problems += (problems.empty() ? "" : ", ") + problem + "\n";
  });
  TestResultsOutput results(true);
  if (!problems.empty()) throw Error(problems);
  Log::Info("Quest markers validation complete, passed ok!");
  results.AllOK();
}

bool Tweaks::EmulateTap(SceneObject& object) {
  auto* const handler = object.Get<PointerClickHandler>();
  if (!handler) return false;
  PointerEvent tap;
  tap.hit = tap.pressed = &object;
  handler->OnPointerClick(tap);
  return true;
}

}  // namespace game
