/*
 * Stores the state that a cutscene would end in, straight from its records, for characters,
 * location objects, decor and dresses. ApplySingleCutsceneChanges hands each timeline of the scene
 * to the functions for objects, characters and decor, which find their target by path or by scene
 * name. Calls have to follow the order of the story, since each works on what earlier ones have
 * stored, such as the dress being worn. ResetLocationState clears characters, objects and decor
 * before a replay.
 */
#include <ranges>

#include "common/g.h"
#include "progression/record_names.h"
#include "records/save/state.h"
#include "records/shop/shop.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "world/characters/character_facts.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/model/cutscene_scene.h"
#include "world/decor/decor_state.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/story/story_rewind_util.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

bool IsLeftActive(const CutsceneProtoObjectTimeline& timeline) {
  // The last node decides. Without nodes the timeline never switches its target, which then counts
  // as active.
  return timeline.activate.empty() || CutsceneScene::GetLastStateForActivate(timeline.activate.back());
}

bool IsTargetOf(const CutsceneProtoObjectTimeline& timeline, std::uint32_t record_id) {
  const auto* record = G::self->conf->Find<ConfBase>(record_id);
  // A timeline refers to its target by scene name, not by record id. An id without a record
  // matches nothing.
  return record && GetSceneName(*record) == timeline.target;
}

// A festive dress stays on, whatever the story has the character change into.
void ApplyCustomization(const CutsceneProtoTimelineCustomization& node, const ProtoCharacter& character,
                        const ProtoDress* festive_dress) {
  EquipmentManager& equipment = *G::self->equipment_manager;
  const bool takes_off = node.post_playback_state == CutscenePostPlaybackCustomizationState::EMPTY;
  // Shop, skin and dress are handled independently, and a 0 means that the node leaves that one
  // alone.
  if (node.shop_id != 0) {
    if (festive_dress)
      equipment.StoreDress(character.id, *festive_dress, G::self->conf->Find<ConfShopClothing>(node.shop_id));
    else
      equipment.ApplyDressFromShop(character.id, node.shop_id);
  }
  if (node.skin_id != 0) {
    if (takes_off)
      equipment.StoreSkin(character.id, nullptr);
    else
      equipment.StoreSkin(character.id, node.skin_id);
  }
  // A variant goes before new_dress: even when GetVariantDressId finds none, new_dress is not
  // looked at.
  if (node.change_current_dress_variant != EnumDressVariant::None) {
    if (const std::uint32_t variant = equipment.GetVariantDressId(character.id, node.change_current_dress_variant))
      equipment.StoreDress(character.id, variant, nullptr);
  } else if (node.new_dress != 0) {
    // The story's dress is stored first and the festive one after it, in the current shop, so that
    // the festive one has the last word.
    equipment.StoreDress(character.id, takes_off ? character.default_dress : node.new_dress, nullptr);
    if (festive_dress) equipment.StoreDressInCurrentShop(character.id, *festive_dress);
  }
}

}  // namespace

// The tables are emptied where they stand: the save goes on asking these very ones.
void StoryRewindUtil::ResetLocationState() {
  G& g = *G::self;
  g.character_states->ClearCharacterStates(*g.conf);
  g.cutscene_decor_states->Clear();
  DataGame empty;
  g.location_objects->Load(empty);
  DecorState::storage->Load(empty);
}

void StoryRewindUtil::ApplyQuestShop(std::uint32_t quest_id) {
  const auto* quest = G::InGame() ? G::self->conf->Find<ProtoQuest>(quest_id) : nullptr;
  if (!quest) return;
  // For a Wardrobe task the action's argument is the shop's id, and the character that the task
  // marks gets the dress. All such tasks of the quest are applied, however far the player had come
  // in it.
  for (const ConfQuestTask& task : quest->tasks)
    if (task.action.kind == EnumQuestActionKind::Wardrobe)
      G::self->equipment_manager->ApplyDressFromShop(task.marker_character_id, task.action.arg);
}

void StoryRewindUtil::ApplySingleCutsceneChangesAndSetAsDefault(std::uint32_t cutscene_id) {
  ApplySingleCutsceneChanges(cutscene_id);
  G::self->idle_mode->SetupForCutscene(cutscene_id);
}

// A scene that an update has removed leaves nothing behind.
void StoryRewindUtil::ApplySingleCutsceneChanges(std::uint32_t cutscene_id) {
  const auto* found = G::self->conf->Find<CutsceneProtoScene>(cutscene_id);
  if (!found) return;
  const CutsceneProtoScene& scene = *found;
  G::self->character_facts->AddFactsOf(scene);
  // Nothing here sorts the timelines by what they move. Objects take each one that has activate
  // nodes; characters and decor take only those whose target bears the name of one listed in the
  // scene.
  for (const CutsceneProtoObjectTimeline& timeline : scene.timelines) {
    ApplyStateForLocationObject(timeline);
    ApplyStateForCharacter(scene, timeline);
    ApplyStateForDecor(scene, timeline);
  }
  // Camera effects come after the timelines, so for an object that both touch, the camera's state
  // is stored last.
  for (const CutsceneProtoCamera& camera : scene.camera)
    for (const CameraProtoEffect& effect : camera.camera_effects)
      ApplyStateForLocationObject(effect.target, effect.is_active, 0);
}

void StoryRewindUtil::ApplyStateForLocationObject(const CutsceneProtoObjectTimeline& timeline) {
  for (const CutsceneProtoTimelineActivate& node : timeline.activate) {
    const bool active = timeline.use_animator ? node.is_active : CutsceneScene::GetLastStateForActivate(node);
    // A post_state of 0 or more wins over state: with state 1, a post_state of 2 gives 2, 0 gives
    // 0, and -1 gives 1.
    ApplyStateForLocationObject(timeline.target, active, node.post_state >= 0 ? node.post_state : node.state);
  }
}

void StoryRewindUtil::ApplyStateForLocationObject(const std::string& path, bool active, std::int32_t state) {
  G::self->location_objects->SaveLocationObjectState(LocationObject::GetUUID(path), active, state);
}

void StoryRewindUtil::ApplyStateForCharacter(const CutsceneProtoScene& scene,
                                             const CutsceneProtoObjectTimeline& timeline) {
  // The last match wins and ends the search: if characters {5, 9} both bear the target's name, 9
  // gets the state and 5 gets none.
  for (const std::uint32_t character_id : scene.characters | std::views::reverse) {
    if (!IsTargetOf(timeline, character_id)) continue;
    ApplyStateForCharacterActivate(scene, timeline, character_id);
    return ApplyStateForCharacterCustomization(timeline, character_id);
  }
}

void StoryRewindUtil::ApplyStateForCharacterActivate(const CutsceneProtoScene& scene,
                                                     const CutsceneProtoObjectTimeline& timeline,
                                                     std::uint32_t character_id) {
  G::self->character_states->SaveCharacterState(character_id, scene.id, IsLeftActive(timeline));
}

void StoryRewindUtil::ApplyStateForCharacterCustomization(const CutsceneProtoObjectTimeline& timeline,
                                                          std::uint32_t character_id) {
  Configs& configs = *G::self->conf;
  if (configs.Find<ProtoCharacterGroup>(character_id)) return;
  // Looked up once, before the nodes change anything, so a festive dress worn at the start counts
  // for the whole timeline.
  const ProtoDress* worn = G::self->equipment_manager->GetStoredDress(character_id);
  const ProtoDress* festive_dress = worn ? configs.Find<ProtoDressFestive>(worn->id) : nullptr;
  const auto* character = configs.Find<ProtoCharacter>(character_id);
  if (!character) return;
  for (const CutsceneProtoTimelineCustomization& node : timeline.customization)
    ApplyCustomization(node, *character, festive_dress);
}

void StoryRewindUtil::ApplyStateForDecor(const CutsceneProtoScene& scene, const CutsceneProtoObjectTimeline& timeline) {
  // Here the first match wins, whereas for characters it is the last.
  for (const std::uint32_t decor_id : scene.decor)
    if (IsTargetOf(timeline, decor_id))
      return G::self->cutscene_decor_states->SaveCutsceneDecor(decor_id, scene.id, IsLeftActive(timeline));
}

}  // namespace game
