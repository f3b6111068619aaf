// CutsceneDecorManager remembers, for each prop that cutscenes brought, the cutscene that last left it in the world.
#pragma once

#include <cstdint>
#include <set>
#include <unordered_map>
#include <vector>

#include "records/save/world.h"
#include "save/persistent.h"

namespace game {

class CutsceneDecor;
class CutsceneScene;
struct CutsceneObjectTimeline;

class CutsceneDecorManager final : public IPersistent {
 public:
  void Load(DataGame& data) override;
  void Save(DataGame& data) override;
  void Clear();

  std::uint32_t GetCutsceneId(std::uint32_t decor_id) const;  // 0: it is not in the world
  std::uint32_t GetCutsceneId(const CutsceneDecor& decor) const;
  bool IsActive(const CutsceneDecor& decor) const { return GetCutsceneId(decor) != 0; }

  // SaveCutsceneDecor keeps the decor as the timeline leaves it; its object is shown or hidden accordingly.
  void SaveCutsceneDecor(CutsceneDecor& decor, const CutsceneScene& cutscene, const CutsceneObjectTimeline& timeline);
  void SaveCutsceneDecor(std::uint32_t decor_id, std::uint32_t cutscene_id, bool is_active);

  // Hidden until the game is started anew.
  void SaveCutsceneDecorTemp(std::uint32_t decor_id, bool is_active);
  bool IsHided(std::uint32_t decor_id) const { return hided_decors.contains(decor_id); }

  std::vector<DataCutsceneDecor> data_cutscene_decor;

 private:
  std::unordered_map<std::uint32_t, std::size_t> decor_id2data;
  std::set<std::uint32_t> hided_decors;
};

}  // namespace game
