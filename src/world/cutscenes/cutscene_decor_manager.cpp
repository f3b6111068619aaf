/*
 * Keeps one row for each decor in a vector, with a map from the decor's id to the index of its
 * row. A row whose cutscene id is 0 stands for a decor that is hidden: it stays in the vector, so
 * the indices of the other rows remain valid, and Save leaves it out. Load adds to the rows that
 * are already held; Clear empties both containers together, as they make sense only as a pair.
 */
#include "world/cutscenes/cutscene_decor_manager.h"

#include "records/save/state.h"
#include "records/world/locations.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/model/cutscene_scene.h"

namespace game {

void CutsceneDecorManager::Load(DataGame& data) {
  for (const DataCutsceneDecor& row : data.cutscene_decor) {
    // The index is taken before the push, so it is that of the new row. If two rows name the same
    // decor, lookups find the later one.
    decor_id2data[row.proto_id] = data_cutscene_decor.size();
    data_cutscene_decor.push_back(row);
  }
}

void CutsceneDecorManager::Save(DataGame& data) {
  data.cutscene_decor.clear();
  for (const DataCutsceneDecor& row : data_cutscene_decor) {
    if (row.cutscene_id == 0) continue;
    data.cutscene_decor.push_back(row);
    // Ids are given anew from 1 without gaps: when the second of three rows is skipped, the others
    // are saved as 1 and 2.
    data.cutscene_decor.back().id = std::uint32_t(data.cutscene_decor.size());
  }
}

void CutsceneDecorManager::Clear() {
  data_cutscene_decor.clear();
  decor_id2data.clear();
}

std::uint32_t CutsceneDecorManager::GetCutsceneId(std::uint32_t decor_id) const {
  const auto found = decor_id2data.find(decor_id);
  return found == decor_id2data.end() ? 0 : data_cutscene_decor[found->second].cutscene_id;
}

std::uint32_t CutsceneDecorManager::GetCutsceneId(const CutsceneDecor& decor) const {
  return GetCutsceneId(decor.proto->id);
}

void CutsceneDecorManager::SaveCutsceneDecor(CutsceneDecor& decor, const CutsceneScene& cutscene,
                                             const CutsceneObjectTimeline& timeline) {
  const bool is_active = timeline.activate.empty() || CutsceneScene::GetLastStateForActivate(timeline.activate.back());
  SaveCutsceneDecor(decor.proto->id, cutscene.proto->id, is_active);
  decor.Owner().SetActive(is_active);
}

void CutsceneDecorManager::SaveCutsceneDecor(std::uint32_t decor_id, std::uint32_t cutscene_id, bool is_active) {
  if (!decor_id2data.contains(decor_id)) {
    // A decor without a row already reads as 0, so hiding it needs no row.
    if (!is_active) return;
    decor_id2data[decor_id] = data_cutscene_decor.size();
    data_cutscene_decor.emplace_back();
  }
  DataCutsceneDecor& row = data_cutscene_decor[decor_id2data[decor_id]];
  row.proto_id = decor_id;
  row.cutscene_id = is_active ? cutscene_id : 0;
}

void CutsceneDecorManager::SaveCutsceneDecorTemp(std::uint32_t decor_id, bool is_active) {
  if (is_active)
    hided_decors.erase(decor_id);
  else
    hided_decors.insert(decor_id);
}

}  // namespace game
