/*
 * Init ties the hand names of the prototype to objects in the owner's tree, so it must run before
 * Equip, which looks hands up by name. Equip shows an item and starts its animation; Show creates
 * the item on first use and afterwards takes it from the hand's map, keyed by prefab. Items are
 * put away by deactivation, not destroyed.
 */
#include "world/characters/character_hands.h"

#include "assets/assets.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "engine/motion/clip_player.h"
#include "world/characters/animation_player.h"
#include "world/characters/character.h"

namespace game {

void CharacterHands::Init(Character& character) {
  for (const ProtoHand& hand : character.proto->hands) {
    // The first object found for a name is kept. A path that fails stores nothing, so a later
    // entry of that name can still fill it.
    if (hands.contains(hand.name)) continue;
    if (SceneObject* object = FindChild(Owner(), hand.path))
      hands[hand.name].hand = object;
    else
      Log::Error("Hand '" + hand.name + "' not found '" + hand.path + "'");
  }
}

void CharacterHands::Equip(const std::string& name, const std::string& animation, const ProtoHandItem& item) {
  const auto found = hands.find(name);
  if (found == hands.end()) return;
  Hand& hand = found->second;
  if (item.prefab.empty()) return Clear(hand);
  // This may add an empty entry. Show fills that same entry, so the reference is set by the time
  // the animation needs it.
  const Ref<SceneObject>& instance = hand.items[item.prefab];
  if (!instance || !instance->IsActiveSelf()) Show(hand, item);
  AnimationForHandItem(*instance, animation);
}

void CharacterHands::Show(Hand& hand, const ProtoHandItem& item) {
  // Hiding the hand's children first leaves one item visible in it.
  Clear(hand);
  Ref<SceneObject>& instance = hand.items[item.prefab];
  if (!instance) {
    instance = Assets::Request(item.prefab, {.parent = hand.hand.Get(), .world_position_stays = false});
    instance->transform.ResetLocal();
    instance->GetOrAdd<HandItem>().Init(item);
  }
  instance->SetActive(true);
  SetLayerRecursive(*instance, Owner().Layer(), RenderLayer("lighting"));
  // The item is sorted here because its holder is sorted again only when it moves.
  if (const Renderer* holder = GetFirstComponent<Renderer>(Owner()))
    SetRendererSortingOrderRecursive(*instance, holder->order, &holder->sorting_layer);
}

void CharacterHands::AnimationForHandItem(SceneObject& item, const std::string& animation) {
  if (animation.empty()) return;
  auto& player = item.GetOrAdd<ClipPlayer>();
  EnsureClip(player, animation);
  player.Queue(animation, QueueMode::Now);
  player.Sample();
}

void CharacterHands::Clear(const std::string& name) {
  if (const auto found = hands.find(name); found != hands.end()) Clear(found->second);
}

void CharacterHands::Clear(Hand& hand) {
  SetActiveAllChildren(*hand.hand, false);
}

}  // namespace game
