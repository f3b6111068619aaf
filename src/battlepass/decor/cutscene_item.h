// CutsceneItem is something that a season's scene has left in the world. Before a decor's scene is shown again, the
// world is put back to how it was before that decor. After the season, or when the decor moves, it goes for good.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class BattlePassProgress;
struct BattlePassReward;
struct CutsceneProtoScene;

struct CutsceneItem {
  // The ground on which all seasons put up their decor. It stays, and changes its looks.
  static constexpr const char* START_GROUND = "decor_battle_pass_bp_start_ground/bp_start_ground";

  struct Hidden {
    std::vector<CutsceneItem> decors, characters;
  };

  // HideDecors hides what this reward and the later ones of its row have brought.
  static Hidden HideDecors(const BattlePassReward& reward, const BattlePassProgress& progress);
  static void HideDecors(const BattlePassReward& reward, Hidden& hidden);  // of this reward alone
  static void ShowDecors(const Hidden& hidden);
  static void Remove(const CutsceneProtoScene& scene);  // all that it has left

  std::uint32_t id;           // of the decor or character
  std::uint32_t cutscene_id;  // that has left it there
  Ref<SceneObject> object;
};

}  // namespace game
