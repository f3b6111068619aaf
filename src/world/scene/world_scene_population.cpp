// The characters and props of a world: those that its cutscene names, and those that earlier ones have left there.
#include <algorithm>

#include "assets/assets.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "progression/record_names.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "world/characters/character.h"
#include "world/characters/character_state_manager.h"
#include "world/characters/person_fade.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/cutscenes/lasting_props.h"
#include "world/locations/markers.h"
#include "world/scene/world_scene.h"

namespace game {
namespace {

bool ListsId(const std::vector<std::uint32_t>& ids, std::uint32_t id) {
  return std::ranges::count(ids, id) > 0;
}

// A location object on the prop itself must not hide all of it.
void PrepareObjectsOfProp(CutsceneDecor& decor) {
  if (!G::InGame()) return;
  const bool was_active = decor.Owner().IsActiveSelf();
  WorldScene::PrepareLocationObjects(decor.Owner());
  decor.Owner().SetActive(was_active);
}

}  // namespace

void WorldScene::InstantiateCharacters() {
  for (const ProtoCharacter* proto : proto_characters)
    if (!character_id2character.contains(proto->id)) LoadIdleCharacter(*proto);
  InstantiateCharactersFromStates();
}

void WorldScene::InstantiateCharactersFromStates() {
  for (const DataCharacterState& row : character_states.states()) {
    if (row.is_active == 0 || character_id2character.contains(row.character_id)) continue;
    const auto* proto = configs.Find<ProtoCharacter>(row.character_id);
    if (!proto) continue;
    const auto add = [&](Character& character) { AddCharacterAfterInstantiateFromState(character, row); };
    InitCharacter(ResolveOrLoadCharacter(*proto), *proto, add, true);
  }
}

Character& WorldScene::LoadIdleCharacter(const ProtoCharacter& proto) {
  Character& character = ResolveOrLoadCharacter(proto);
  InitCharacter(character, proto, std::bind_front(&WorldScene::AddCharacterAfterInstantiate, this), true);
  return character;
}

Character& WorldScene::ResolveOrLoadCharacter(const ProtoCharacter& proto) {
  Character* existing = ResolveExisting<Character>(proto, default_layer());
  return existing ? *existing : Character::Load(proto, configs, proto.prefab);
}

void WorldScene::InitCharacter(Character& character, const ProtoCharacter& proto,
                               const std::function<void(Character&)>& after_setup, bool init_group) {
  const bool is_group = init_group && Character::IsGroup(proto);
  character.Init(proto, configs, is_group, false);
  character.RefreshEquip();
  MoveToLayer(character.Owner(), default_layer());
  character_id2character[proto.id] = characters.size();
  after_setup(character);
  if (!is_group) return;
  for (int i = 0; i < character.Owner().ChildCount(); ++i) {
    Character& member = Character::Setup(character.Owner().Child(i), proto, configs, {.keeps_name = true});
    InitCharacter(member, proto, after_setup, false);
  }
}

// The idle mode asks for its characters after every scene, also for those that are here.
void WorldScene::AddCharacterAfterInstantiate(Character& character) {
  if (std::find(characters.begin(), characters.end(), &character) == characters.end())
    characters.emplace_back(&character);
  if (G::InGame()) PrepareLocationObjects(character.Owner());
}

void WorldScene::AddCharacterAfterInstantiateFromState(Character& character, const DataCharacterState& row) {
  character.StateFromCutscene(configs, row.cutscene_id, *this);
  characters.emplace_back(&character);
}

void WorldScene::InstantiateCutsceneDecor() {
  for (const ProtoCutsceneDecor* proto : proto_decor) {
    if (decor_id2decor.contains(proto->id) || !HasCutsceneDecorInTimeline(*proto, true)) continue;
    CutsceneDecor* decor = ResolveExisting<CutsceneDecor>(*proto);
    if (!decor) decor = CutsceneDecor::Load(*proto);
    if (!decor) continue;
    MoveToLayer(decor->Owner(), default_layer());
    decor_id2decor[proto->id] = decors.size();
    decors.emplace_back(decor);
    PrepareObjectsOfProp(*decor);
  }
  InstantiateCutsceneDecorFromStates();
}

void WorldScene::InstantiateCutsceneDecorFromStates() {
  for (const DataCutsceneDecor& row : cutscene_decor.data_cutscene_decor) {
    const auto* proto = configs.Find<ProtoCutsceneDecor>(row.proto_id);
    if (!proto || (decor_id2decor.contains(proto->id) && HasCutsceneDecorInTimeline(*proto, false))) continue;
    const std::uint32_t cutscene_id = cutscene_decor.IsHided(proto->id) ? 0 : row.cutscene_id;
    CutsceneDecor* decor = ResolveExisting<CutsceneDecor>(*proto);
    if (!decor && cutscene_id != 0) decor = CutsceneDecor::Load(*proto);
    if (!decor) continue;
    MoveToLayer(decor->Owner(), default_layer());
    decor->StateFromCutscene(configs, cutscene_id, *this);
    PrepareObjectsOfProp(*decor);
    if (decor_id2decor.emplace(proto->id, decors.size()).second) decors.emplace_back(decor);
  }
}

bool WorldScene::HasCutsceneDecorInTimeline(const ProtoCutsceneDecor& proto, bool check_child) const {
  const std::string name = GetSceneName(proto);
  for (const CutsceneProtoObjectTimeline& timeline : scene_proto->timelines)
    if (timeline.target == name || (check_child && timeline.target.starts_with(name + "/"))) return true;
  for (const CutsceneProtoCamera& node : scene_proto->camera)
    for (const auto& effect : node.camera_effects)
      if (effect.target == name) return true;
  return false;
}

// InitCharacterHandsEquipment loads hand items beforehand, so that nothing is loaded in the middle of the scene.
void WorldScene::InitCharacterHandsEquipment(const CutsceneProtoScene* scene) {
  if (!scene) return;
  for (const CutsceneProtoObjectTimeline& timeline : scene->timelines) {
    const SceneObject* target = CutsceneUtils::FindGameObject(timeline.target);
    auto* character = target ? target->Get<Character>() : nullptr;
    if (!character) continue;
    for (const auto& node : timeline.customization) character->EquipToHands(node.hands);
    character->FreeHands();
  }
}

void WorldScene::HideIrrelevantCharacters(const CutsceneProtoScene& scene, bool for_bp) {
  for (const Ref<Character>& character : characters)
    if (character && !ListsId(scene.characters, character->proto->id) &&
        (for_bp || !OutlivesItsScene(*character->proto)))
      character->Owner().SetActive(false);
}

void WorldScene::HideIrrelevantDecor(const CutsceneProtoScene& scene) {
  for (const Ref<CutsceneDecor>& decor : decors)
    if (decor && !ListsId(scene.decor, decor->proto->id)) decor->Owner().SetActive(false);
}

void WorldScene::SetupCharacterFromStates(CharacterStateManager& states, bool refresh_state) {
  for (auto last = characters.rbegin(); last != characters.rend(); ++last) {
    Character* character = last->Get();
    if (!character) continue;
    if (states.IsActive(*character)) {
      character->Owner().SetActive(true);
      if (refresh_state) character->StateFromCutscene(configs, states.GetCutsceneId(*character), *this);
    } else {
      character_id2character.erase(character->proto->id);
      Assets::Destroy(&character->Owner());
      *last = nullptr;
    }
  }
  std::erase(characters, nullptr);
}

void WorldScene::SetupCutsceneDecor(CutsceneDecorManager& manager) {
  for (const Ref<CutsceneDecor>& decor : decors)
    if (decor) decor->StateFromCutscene(configs, manager.GetCutsceneId(*decor), *this);
}

void WorldScene::CharactersShow(bool show) {
  for (const Ref<Character>& character : characters)
    if (character) ShowCharacter(*character, show);
}

void WorldScene::ShowCharacter(Character& character, bool show) {
  character.Owner().GetOrAdd<PersonFade>().Show(show);
}

SceneObject* WorldScene::CutsceneDecorFindMarker(std::uint32_t decor_id) const {
  for (const Ref<CutsceneDecor>& decor : decors) {
    if (!decor || decor->proto->id != decor_id) continue;
    const auto* marker = decor->Owner().GetInChildren<QuestMarker>();
    return marker ? &marker->Owner() : &decor->Owner();
  }
  return nullptr;
}

SceneObject* WorldScene::CharacterFindHead(std::uint32_t character_id) const {
  for (const Ref<Character>& character : characters)
    if (character && character->proto->id == character_id) return FindChild(character->Owner(), character->proto->head);
  return nullptr;
}

}  // namespace game
