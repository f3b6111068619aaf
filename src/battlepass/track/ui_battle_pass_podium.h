// UIBattlePassPodium shows what a season is played for, beside its track: its character in the new dress, or else the
// number of its last decor or the level of its booster.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

class BattlePass;
class Character;
struct ProtoBattlePassMainUICharacter;
struct ProtoCharacter;

class UIBattlePassPodium final : public Component {
 public:
  void Init(const BattlePass& pass, SceneObject* avatar_pivot);  // the pivot may be absent
  void UpdatePodium();                                           // after the booster was improved

 private:
  std::string GetText() const;
  void ShowCharacter(const ProtoCharacter& character, const ProtoBattlePassMainUICharacter& shown, SceneObject& pivot);
  static Task<void> PlayClips(Ref<Character> avatar, std::vector<std::string> clips);

  const BattlePass* pass = nullptr;
};

}  // namespace game
