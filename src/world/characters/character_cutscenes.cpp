// State that a character and its saved row take from cutscenes.
#include "common/g.h"
#include "core/log.h"
#include "progression/record_names.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "world/characters/animation_player.h"
#include "world/characters/character.h"
#include "world/characters/character_state_manager.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/cutscenes/leftovers.h"
#include "world/cutscenes/model/proto2node.h"
#include "world/idle/game_mode_idle.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// Only the last animation of the timeline counts; without one the player goes back to its idle.
void KeepLastAnimation(AnimationPlayer& player, const CutsceneProtoObjectTimeline& timeline) {
  if (timeline.animation.empty()) return player.Idle();
  player.StandAfter(Proto2Node::ToNode(timeline.animation.back()));
}

}  // namespace

// The order of the tests matters: G::self is read only once InGame has held. A component that was
// never set up has no prototype and is left alone.
void Character::Start() {
  if (proto && G::InGame() && G::self->idle_mode) G::self->idle_mode->PlayIdleCutscene(*this, idle_cutscene);
}

// Takes the first transform of the timeline, the place where the idle cutscene begins, while
// StateFromCutscene takes the last. The timeline is found by the prototype's scene name, not by
// the object's path, so a suffix on the object's name doesn't matter. Without a timeline or a
// transform the character stays where it is.
void Character::GetInitinitialStateFromIdleCutscene() {
  if (!proto->idle_cutscene_force_transform || passive) return;
  const auto* cutscene = configs->Find<CutsceneProtoScene>(idle_cutscene);
  const auto* timeline =
      cutscene ? CutsceneProtoSceneExtension::GetTimelineByPath(*cutscene, GetSceneName(*proto)) : nullptr;
  if (!timeline || timeline->transform.empty()) return;
  const CutsceneTimelineTransform first = Proto2Node::ToNode(timeline->transform.front());
  Placement().SetPosition(first.GetInitialPosition());
  Placement().SetRotation(first.GetInitialRotation());
}

void Character::StateFromCutscene(Configs& configs, std::uint32_t cutscene_id, WorldScene& world_scene) {
  if (cutscene_id == 0) return;
  const std::string path = Owner().Path();
  // A save may name a cutscene that the game no longer has.
  const auto* cutscene = configs.Find<CutsceneProtoScene>(cutscene_id);
  const auto* timeline = cutscene ? CutsceneProtoSceneExtension::GetTimelineByPath(*cutscene, path) : nullptr;
  // An unknown cutscene and one without a timeline for this path both end here, and the character
  // stays as it was.
  if (!timeline) return Log::Error("Don't find timeline for " + path);
  const auto stand = [&] {
    if (timeline->transform.empty()) return;
    // The place in the timeline is shifted by the world's offset for the cutscene's preview point.
    const Vec3 offset = world_scene.GetOffset(cutscene->preview_point);
    CutscenePlayer::ApplyTransform(Owner(), Proto2Node::ToNode(timeline->transform.back()), 1, offset);
  };
  const auto dress = [&] {
    if (timeline->customization.empty()) return;
    const CutsceneTimelineCustomization last = Proto2Node::ToNode(timeline->customization.back());
    if (last.post_playback_state != CutscenePostPlaybackCustomizationState::EMPTY)
      CutscenePlayer::ApplyCustomization(*this, last);
  };
  const auto move = [&] {
    // Init gives the root of a group no AnimationPlayer, so there would be nothing to dereference
    // here.
    if (!is_group) KeepLastAnimation(*Owner().Get<AnimationPlayer>(), *timeline);
  };
  TryLeftover(*cutscene, stand);
  TryLeftover(*cutscene, dress);
  TryLeftover(*cutscene, move);
}

// A group that has a timeline of its own comes and goes by that one, whatever its members do.
void CharacterStateManager::SaveCharacterState(const Character& character, const CutsceneScene& cutscene,
                                               const CutsceneObjectTimeline& timeline) {
  const SceneObject* group = character.Owner().Parent();
  const bool is_member = group && group->Get<Character>();
  // Members share the group's prototype and so its id, under which the state is saved; a member's
  // state would go to the same id as the group's.
  if (is_member && CutsceneProtoSceneExtension::GetTimelineByPath(*cutscene.proto, group->Path())) return;
  const auto& nodes = timeline.activate;
  // A timeline without activation nodes counts as active; otherwise its last node decides.
  const bool is_active = nodes.empty() || CutsceneScene::GetLastStateForActivate(nodes.back());
  SaveCharacterState(character.proto->id, cutscene.proto->id, is_active);
}

// Returns the first match in the world's list if several characters share a prototype. The game
// and its location context must exist; only the world may be absent.
Character* FindCharacter(std::uint32_t proto_id) {
  WorldScene* world = G::self->location_context->world.get();
  if (!world) return nullptr;
  for (const Ref<Character>& character : world->characters)
    if (character && character->proto->id == proto_id) return character.Get();
  return nullptr;
}

void EquipDress(const ProtoDress& dress) {
  if (Character* character = FindCharacter(std::uint32_t(dress.character))) character->DressEquip(dress, true);
}

}  // namespace game
