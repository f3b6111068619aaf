/*
 * Saves and restores a target through a CutsceneTargetState component, added to it when absent,
 * and moves the scan indices of the tracks to either end.
 */
#include "world/cutscenes/model/cutscene_object_timeline.h"

#include "world/cutscenes/cutscene_target_state.h"

namespace game {

void CutsceneObjectTimeline::SaveTarget(SceneObject* target, bool force) {
  if (target) target->GetOrAdd<CutsceneTargetState>().Save(force);
}

void CutsceneObjectTimeline::ResetTarget(SceneObject* target, bool force) {
  if (!target) return;
  if (force || !target->GetInParents<IgnoreCutsceneStateRollback>()) target->GetOrAdd<CutsceneTargetState>().Load();
}

void CutsceneObjectTimeline::MoveLastIndexToEnd() {
  // An empty list gets 0, as size() - 1 would wrap round to a huge index.
  ForeachTrack([](const auto& nodes, std::size_t& last_index) { last_index = nodes.empty() ? 0 : nodes.size() - 1; });
}

void CutsceneObjectTimeline::ResetLastIndex() {
  ForeachTrack([](const auto&, std::size_t& last_index) { last_index = 0; });
}

}  // namespace game
