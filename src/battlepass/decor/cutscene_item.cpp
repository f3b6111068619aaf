#include "battlepass/decor/cutscene_item.h"

#include "battlepass/battle_pass_progress.h"
#include "common/g.h"
#include "progression/record_names.h"
#include "records/battlepass/battle_pass.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "save/known_records.h"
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

// ShowInWorld also ends the animation with which the object was going.
void ShowInWorld(SceneObject& object) {
  object.SetActive(true);
  if (auto* animated = object.Get<AnimatedLocationObject>()) animated->Idle();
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
  for (const ProtoCutsceneDecor* decor : KnownRecords<ProtoCutsceneDecor>(configs, scene->decor)) {
    SceneObject* object = FindShown(*decor);
    if (!object) continue;
    hidden.decors.push_back({decor->id, decors.GetCutsceneId(decor->id), object});
    decors.SaveCutsceneDecorTemp(decor->id, false);
    HideInWorld(*object);
  }
  CharacterStateManager& characters = *G::self->character_states;
  for (const ProtoCharacter* character : KnownRecords<ProtoCharacter>(configs, scene->characters)) {
    SceneObject* object = character->for_battle_pass ? FindShown(*character) : nullptr;
    if (!object) continue;
    hidden.characters.push_back({character->id, characters.GetCutsceneId(character->id), object});
    characters.SaveCharacterStateTemp(character->id, false);
    object->SetActive(false);
  }
}

void CutsceneItem::ShowDecors(const Hidden& hidden) {
  for (const CutsceneItem& decor : hidden.decors) {
    G::self->cutscene_decor_states->SaveCutsceneDecorTemp(decor.id, true);
    if (decor.object) ShowInWorld(*decor.object);
  }
  for (const CutsceneItem& character : hidden.characters) {
    G::self->character_states->SaveCharacterStateTemp(character.id, true);
    if (character.object) character.object->SetActive(true);
  }
}

void CutsceneItem::Remove(const CutsceneProtoScene& scene) {
  Configs& configs = *G::self->conf;
  for (const ProtoCutsceneDecor* decor : KnownRecords<ProtoCutsceneDecor>(configs, scene.decor)) {
    if (decor->strid == "@decor/battle_pass/bp_start_ground") continue;
    G::self->cutscene_decor_states->SaveCutsceneDecor(decor->id, 0, false);
    if (SceneObject* object = CutsceneUtils::FindGameObject(GetSceneName(*decor))) HideInWorld(*object);
  }
  for (const ProtoCharacter* character : KnownRecords<ProtoCharacter>(configs, scene.characters)) {
    if (!character->for_battle_pass) continue;
    G::self->character_states->SaveCharacterState(character->id, 0, false);
    if (SceneObject* object = CutsceneUtils::FindGameObject(GetSceneName(*character))) object->SetActive(false);
  }
}

}  // namespace game
