#include "battlepass/decor/cutscene_item.h"

#include "battlepass/battle_pass_progress.h"
#include "common/g.h"
#include "progression/record_names.h"
#include "records/battlepass/battle_pass.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/locations/animated_location_object.h"

namespace game {

namespace {

SceneObject* FindShown(const ConfBase& record) {
  SceneObject* object = CutsceneUtils::FindGameObject(GetSceneName(record));
  return object && object->IsActiveSelf() ? object : nullptr;
}

void HideInWorld(SceneObject& object) {
  if (auto* animated = object.Get<AnimatedLocationObject>())
    animated->Hide();
  else
    object.SetActive(false);
}

}  // namespace

CutsceneItem::Hidden CutsceneItem::HideDecors(const BattlePassReward& reward, const BattlePassProgress& progress) {
  Hidden hidden;
  for (const BattlePassReward& later : reward.is_vip ? progress.rewards.vip_rewards : progress.rewards.regular_rewards)
    if (later.index >= reward.index) HideDecors(later, hidden);
  return hidden;
}

void CutsceneItem::HideDecors(const BattlePassReward& reward, Hidden& hidden) {
  Configs& configs = *G::self->conf;
  const auto* item = configs.Find<ProtoBattlePassCutsceneItem>(reward.shown_item().proto_id);
  const auto* const scene = item ? configs.Find<CutsceneProtoScene>(item->cutscene_id) : nullptr;
  if (!scene || !reward.IsClaimed()) return;

  CutsceneDecorManager& decors = *G::self->cutscene_decor_states;
  for (const std::uint32_t id : scene->decor) {
    SceneObject* object = FindShown(configs.Get<ProtoCutsceneDecor>(id));
    if (!object) continue;
    hidden.decors.push_back({id, decors.GetCutsceneId(id), object});
    decors.SaveCutsceneDecorTemp(id, false);
    HideInWorld(*object);
  }
  CharacterStateManager& characters = *G::self->character_states;
  for (const std::uint32_t id : scene->characters) {
    const auto& character = configs.Get<ProtoCharacter>(id);
    SceneObject* object = character.for_battle_pass ? FindShown(character) : nullptr;
    if (!object) continue;
    hidden.characters.push_back({id, characters.GetCutsceneId(id), object});
    characters.SaveCharacterStateTemp(id, false);
    object->SetActive(false);
  }
}

void CutsceneItem::ShowDecors(const Hidden& hidden) {
  for (const CutsceneItem& decor : hidden.decors) {
    G::self->cutscene_decor_states->SaveCutsceneDecorTemp(decor.id, true);
    if (decor.object) decor.object->SetActive(true);
  }
  for (const CutsceneItem& character : hidden.characters) {
    G::self->character_states->SaveCharacterStateTemp(character.id, true);
    if (character.object) character.object->SetActive(true);
  }
}

void CutsceneItem::Remove(const CutsceneProtoScene& scene) {
  Configs& configs = *G::self->conf;
  for (const std::uint32_t id : scene.decor) {
    if (id == Configs::ID("@decor/battle_pass/bp_start_ground")) continue;
    G::self->cutscene_decor_states->SaveCutsceneDecor(id, 0, false);
    if (SceneObject* object = CutsceneUtils::FindGameObject(GetSceneName(configs.Get<ProtoCutsceneDecor>(id))))
      HideInWorld(*object);
  }
  for (const std::uint32_t id : scene.characters) {
    const auto& character = configs.Get<ProtoCharacter>(id);
    if (!character.for_battle_pass) continue;
    G::self->character_states->SaveCharacterState(id, 0, false);
    if (SceneObject* object = CutsceneUtils::FindGameObject(GetSceneName(character))) object->SetActive(false);
  }
}

}  // namespace game
