#include "engine/drawing/camera.h"
#include "records/world/characters.h"
#include "ui/ui.h"
#include "world/characters/animation_player.h"
#include "world/characters/character.h"
#include "world/characters/character_focus.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/model/animation_curve_extension.h"
#include "world/cutscenes/player/bubble.h"
#include "world/decor/decor_placeholder.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location_object.h"
#include "world/locations/lock_part.h"
#include "world/rendering/iso.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

using AnimationCurveExtension::Evaluate01;

void ApplyPostPlaybackForCustomization(const CutsceneTimelineCustomization& node, Character& character) {
  if (node.post_playback_state == CutscenePostPlaybackCustomizationState::LEAVE_AS_IS) {
    CutscenePlayer::ApplyCustomization(character, node);
    return character.SkinRememberEquipped();
  }
  character.UnequipHands(node.hands);
  if (node.dress_id != 0 || node.change_current_dress_variant != EnumDressVariant::None) character.DressEquipDefault();
  if (node.skin_id != 0) character.SkinEquip(nullptr);
}

void SetLocationObjectState(SceneObject& target, std::int32_t state, bool is_active) {
  if (auto* object = target.Get<LocationObject>()) object->SetState(state, is_active);
}

void PlaceFocus(const Character& character, CharacterFocus& focus, const CutsceneCharacterFocus& wanted) {
  if (wanted.enabled) focus.poi->transform.SetPosition(character.Placement().Position() + wanted.position);
  focus.target = wanted.enabled ? focus.poi : nullptr;
}

void RemoveVFX(CutsceneTimelineVFX& node) {
  if (node.spawned_vfx) node.spawned_vfx->Destroy();
  node.spawned_vfx = nullptr;
  node.is_play = false;
}

}  // namespace

// Scan visits the nodes from the last index up to the first one of the future. The visit answers whether the next scan
// may start there.
template <class Node, class Visit>
void CutscenePlayer::Scan(std::vector<Node>& nodes, std::size_t& last_index, Visit visit) {
  for (std::size_t i = last_index; i < nodes.size(); ++i) {
    if (visit(nodes[i])) last_index = i;
    if (IsFuture(nodes[i])) break;
  }
}

void CutscenePlayer::UpdateTimeline(CutsceneObjectTimeline& timeline, bool frame_skip) {
  if (!timeline.target) return;
  UpdateTimelineTransform(timeline);
  UpdateTimelineCustomization(timeline);
  UpdateTimelineActivation(timeline);
  if (!timeline.use_animator) UpdateTimelineAnimation(timeline);
  UpdateTimelineFocus(timeline);
  UpdateTimelineVFX(timeline);
  if (!frame_skip) UpdateTimelineBubble(timeline);
}

void CutscenePlayer::UpdateTimelineTransform(CutsceneObjectTimeline& timeline) {
  Scan(timeline.transform, timeline.transform_last_index, [&](CutsceneTimelineTransform& node) {
    const bool plays = IsPlayTime(node);
    if (plays || node.is_play) ApplyTransform(*timeline.target, node, plays ? Time01(node) : 1, transform_offset);
    return node.is_play = plays;
  });
}

void CutscenePlayer::ApplyTransform(SceneObject& target, const CutsceneTimelineTransform& node, float time,
                                    Vec3 offset) {
  Transform& transform = target.transform;
  if (node.mode == CutsceneTransformApplyMode::PATH) {
    VertexPath& path = node.GetVertexPath();
    if (path.points.empty()) return;
    const float share = Clamp01(Evaluate01(node.path_easing_curve, time));  // an easing may swing beyond the end
    path.EvaluateTransform(share, transform, node.move_back, true, true);
  } else {
    const float turned = node.angle->rotate_on * Evaluate01(node.rotatoin_easing_curve, time);
    transform.SetPosition(node.position);
    transform.SetRotation(Quat::AngleAxis(node.angle->start_angle + turned, {0, 1, 0}));
  }
  transform.SetPosition(transform.Position() + offset + Vec3{0, node.update_iso_order ? node.y_offset : 0, 0});
  if (!node.update_iso_order) return;
  static std::vector<IsoDepth*> isos;
  isos.clear();
  target.CollectInChildren(isos);
  for (IsoDepth* iso : isos) iso->UpdateOrder(node.iso_order_offset);
}

void CutscenePlayer::UpdateTimelineCustomization(CutsceneObjectTimeline& timeline) {
  auto* character = timeline.customization.empty() ? nullptr : timeline.target->Get<Character>();
  if (!character) return;
  Scan(timeline.customization, timeline.customization_last_index, [&](CutsceneTimelineCustomization& node) {
    const bool played = std::exchange(node.is_play, IsPlayTime(node));
    if (node.is_play && !played) ApplyCustomization(*character, node);
    if (played && !node.is_play) ApplyPostPlaybackForCustomization(node, *character);
    return node.is_play && !played;
  });
}

void CutscenePlayer::ApplyCustomization(Character& character, const CutsceneTimelineCustomization& node) {
  const EquipmentManager& equipment = character.equipment_manager();
  const std::uint32_t dress_id =
      node.change_current_dress_variant == EnumDressVariant::None
          ? node.dress_id
          : equipment.GetVariantDressId(character.proto->id, node.change_current_dress_variant);
  character.DressEquip(dress_id);
  if (const ProtoDress* chosen = equipment.GetStoredDressFromShop(node.shop_id)) character.DressEquip(*chosen, false);
  character.EquipToHands(node.hands);
  if (node.skin_id != 0) character.SkinEquipTemp(node.skin_id);
}

void CutscenePlayer::RemoveCustomization() const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines)
    if (auto* character = timeline.target ? timeline.target->Get<Character>() : nullptr)
      for (const CutsceneTimelineCustomization& node : timeline.customization)
        ApplyPostPlaybackForCustomization(node, *character);
}

void CutscenePlayer::UpdateTimelineActivation(CutsceneObjectTimeline& timeline) {
  SceneObject& target = *timeline.target;
  Scan(timeline.activate, timeline.activate_last_index, [&](CutsceneTimelineActivate& node) {
    const bool played = std::exchange(node.is_play, IsPlayTime(node));
    if (node.is_play && !timeline.use_animator) {
      SetLocationObjectState(target, node.state, node.is_active);
      target.SetActive(node.is_active);
    } else if (node.is_play && !played) {
      UpdateTimelineActivationWithAnimator(target, node);
    } else if (played && !node.is_play) {
      if (!timeline.use_animator && node.post_playback_state != CutscenePostPlaybackState::LEAVE_AS_IS)
        target.SetActive(CutsceneScene::GetLastStateForActivate(node));
      if (node.post_state >= 0) SetLocationObjectState(target, node.post_state, node.is_active);
    }
    return node.is_play;
  });
}

void CutscenePlayer::UpdateTimelineActivationWithAnimator(SceneObject& target,
                                                          const CutsceneTimelineActivate& node) const {
  // The player has seen the old piece go, and the chosen one come, while choosing.
  const bool is_done = target.IsActiveSelf() == node.is_active && (!node.is_active || target.Get<DecorPlaceholder>());
  SetLocationObjectState(target, node.state, node.is_active);
  if (is_done && !is_rewind) return;
  auto* lock = target.Get<LockPart>();
  auto* animated = lock ? nullptr : target.GetInChildren<AnimatedLocationObject>(Search::AlsoInactive);
  if (!node.is_active) return animated && !is_rewind ? animated->Hide() : target.SetActive(false);
  target.SetActive(true);
  if (animated && !is_rewind) animated->Spawn(false);
  if (animated && is_rewind && !animated->skip_vfx) animated->SkipAnimation(1);
  if (lock) lock->Start();
}

void CutscenePlayer::UpdateTimelineAnimation(CutsceneObjectTimeline& timeline) {
  if (timeline.animation.empty()) return;
  FindAnimationForPlay(timeline);
  AnimationPlayer& player = *timeline.animation_component;
  player.PrepareForSample(!animation_for_play.empty());
  for (const CutsceneTimelineAnimation* node : animation_for_play) player.Play(*node, float(current_time));
  player.Sample();
}

// FindAnimationForPlay finds the animations that play, and those that have just ended, for their last pose.
void CutscenePlayer::FindAnimationForPlay(CutsceneObjectTimeline& timeline) {
  animation_for_play.clear();
  bool has_playing = false;
  Scan(timeline.animation, timeline.animation_last_index, [&](CutsceneTimelineAnimation& node) {
    if (IsFuture(node)) return false;
    const bool played = std::exchange(node.is_play, IsPlayTime(node));
    if (played || node.is_play) animation_for_play.push_back(&node);
    return node.is_play && !std::exchange(has_playing, true);
  });
}

// A clip that follows itself gets a second name, under which it can fade into itself.
void CutscenePlayer::LoadClipsToCharacters() const {
  for (const CutsceneObjectTimeline& timeline : scene.timelines) {
    if (!timeline.target || timeline.animation.empty()) continue;
    AnimationPlayer& player = *timeline.animation_component;
    player.Initialize();
    std::string_view previous;
    for (const CutsceneTimelineAnimation& node : timeline.animation) {
      if (node.clip)
        player.AddClip(node.clip, node.clip_name == previous ? node.clip_name + "(Blend)" : node.clip_name);
      previous = node.clip_name;
    }
    player.Play();
    player.SetEnabled(true);
  }
}

void CutscenePlayer::UpdateTimelineFocus(CutsceneObjectTimeline& timeline) {
  auto* character = timeline.focus.empty() ? nullptr : timeline.target->Get<Character>();
  if (!character || !character->HaveFocus() || !character->current_focus) return;
  Scan(timeline.focus, timeline.focus_last_index, [&](CutsceneTimelineFocus& node) {
    const bool played = std::exchange(node.is_play, IsPlayTime(node));
    if (node.is_play) {
      PlaceFocus(*character, *character->current_focus, node.current);
      PlaceFocus(*character, *character->next_focus, node.next);
      character->between_focus_weight = 0;
    }
    if (node.is_play || played) character->UpdateFocusWeight(node.is_play ? Evaluate01(node.curve, Time01(node)) : 1);
    return node.is_play;
  });
}

void CutscenePlayer::UpdateTimelineVFX(CutsceneObjectTimeline& timeline) {
  if (is_rewind || speed == 0) return;
  Scan(timeline.vfx, timeline.vfx_last_index, [&](CutsceneTimelineVFX& node) {
    const bool plays = IsPlayTime(node);
    if (!plays && node.is_play && node.destroy_at_end) RemoveVFX(node);
    if (!plays || node.is_play || !node.vfx) return false;
    node.spawned_vfx = &AnimatedLocationObject::AttachVFX(*node.vfx, *timeline.target);
    Transform& effect = node.spawned_vfx->transform;
    effect.SetPosition(effect.Position() + node.position);
    effect.SetRotation(effect.Rotation() * node.rotation);
    node.is_play = true;
    return false;  // later effects may end before this one, so all are looked at every time
  });
}

void CutscenePlayer::RemoveVFXs() {
  for (CutsceneObjectTimeline& timeline : scene.timelines)
    for (CutsceneTimelineVFX& node : timeline.vfx)
      if (node.destroy_at_end) RemoveVFX(node);
}

// A timeline with bubble nodes has one bubble, which shows the first of them that plays.
void CutscenePlayer::UpdateTimelineBubble(CutsceneObjectTimeline& timeline) {
  if (timeline.bubble.empty()) return;
  Bubble& bubble = GetBubble();
  for (CutsceneTimelineBubble& node : timeline.bubble) {
    if (!IsTimeInPlayRange(node)) {
      node.is_play = node.is_left_out = false;
      continue;
    }
    if (lets_finish && !node.is_play && !node.is_left_out) node.is_left_out = !CanBeHeardOut(node, *timeline.target);
    if (!node.is_left_out) return bubble.UpdateState(node, *timeline.target, *UI::camera, *scene.camera, configs);
  }
  bubble.Hide();
}

// A line whose beginning the player has missed would be gone before it can be read.
bool CutscenePlayer::CanBeHeardOut(const CutsceneTimelineBubble& node, const SceneObject& speaker) const {
  const bool begins = current_frame() < node.start + 2;
  return begins && Bubble::IsHeard(speaker, *scene.camera, lets_finish) && !CutsceneLoader::OthersSpeak(*this);
}

Bubble& CutscenePlayer::GetBubble() {
  if (first_free_bubble_index == bubbles.size()) bubbles.push_back(&CutsceneLoader::GetBubble(*this));
  return *bubbles[first_free_bubble_index++];
}

}  // namespace game
