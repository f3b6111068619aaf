// CutsceneItem is something that a season's scene has left in the world. Before a decor's scene is shown again, the
// world is put back to how it was before that decor.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"

namespace game {

class BattlePassProgress;
struct BattlePassReward;

struct CutsceneItem {
  struct Hidden {
    std::vector<CutsceneItem> decors, characters;
  };

  // What this reward and the later ones of its row have brought.
  static Hidden HideDecors(const BattlePassReward& reward, const BattlePassProgress& progress);
  static void HideDecors(const BattlePassReward& reward, Hidden& hidden);  // of this reward alone
  static void ShowDecors(const Hidden& hidden);

  std::uint32_t id;           // of the decor or character
  std::uint32_t cutscene_id;  // that has left it there
  engine::Ref<engine::SceneObject> object;
};

}  // namespace game
