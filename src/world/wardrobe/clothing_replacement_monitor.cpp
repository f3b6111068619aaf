/*
 * Lets the player change a character's clothes by opening a shop window filled with the dresses on
 * offer. GetShop builds that wardrobe, or returns null when there is nothing to choose, and both
 * OnIndicatorDone and OpenUIShop hand it to Open. OpenUIShop builds its own wardrobe and skips
 * CheckCondition as well as the test for a shop window that is already open. Both routes need idle
 * mode to be entered.
 */
#include "world/wardrobe/clothing_replacement_monitor.h"

#include "script/runtime/conditions.h"
#include "tutorials/tutorial.h"
#include "tutorials/tutorial_tags.h"
#include "world/characters/character.h"
#include "world/idle/game_mode_idle.h"
#include "world/wardrobe/equipment_manager.h"
#include "world/wardrobe/wardrobe.h"
#include "world/wardrobe/windows/ui_shop.h"

namespace game {

ClothingReplacementMonitor::ClothingReplacementMonitor(Configs& configs, Tutorial* tutorial,
                                                       EquipmentManager& equipment, Action on_done)
    : ReplacementMonitor(std::move(on_done)), configs(configs), tutorial(tutorial), equipment(equipment) {}

Subscription ClothingReplacementMonitor::SetupOnTapEvent() {
  return Character::OnTapEvent.Subscribe(std::bind_front(&ClothingReplacementMonitor::OnTapEvent, this));
}

bool ClothingReplacementMonitor::IsActive(EnumTutorialTag tag) const {
  return tutorial && IsActiveWithTag(tutorial->IsBusy(), tutorial->Tutorials(), configs, tag);
}

// Without a tutorial every object passes, even one that has no Character; GetShop is what turns
// such an object down.
bool ClothingReplacementMonitor::CheckCondition(SceneObject& object) {
  if (!tutorial) return true;
  const auto* character = object.Get<Character>();
  return !IsActive(EnumTutorialTag::ChangeDecor) && character &&
         CheckVEXACondition(character->proto->change_dress_condition);
}

// The order decides: RequireOnlyStoryDresses beats the two permissive cases below it. A character
// that requires a tutorial gets no collection when there is no tutorial object.
bool ClothingReplacementMonitor::OffersCollection(EnumTutorialTag required_tutorial) const {
  if (IsActive(EnumTutorialTag::RequireOnlyStoryDresses)) return false;
  if (required_tutorial == EnumTutorialTag::None || IsActive(EnumTutorialTag::RequireCollectedDresses)) return true;
  return tutorial && HasLearned(tutorial->Tutorials(), configs, required_tutorial);
}

ClothingReplacementMonitor::Shop ClothingReplacementMonitor::GetShop(SceneObject& object) {
  const auto* character = object.Get<Character>();
  if (!character || !equipment.HasWardrobe(character->proto->id)) return nullptr;
  const std::uint32_t id = character->proto->id;
  Shop wardrobe;
  if (OffersCollection(equipment.GetRequiredTutorial(id)))
    wardrobe = std::make_shared<WardrobeCollection>(configs, *G::self->items_history, equipment, id);
  else
    wardrobe = std::make_shared<WardrobeStory>(equipment, id);
  // A single dress leaves nothing to change into, so a wardrobe needs at least two offers.
  return wardrobe->GetItemsCount() >= 2 ? wardrobe : nullptr;
}

bool ClothingReplacementMonitor::CheckExistingUI(const Shop&) {
  return UI::Find<UIShop>() != nullptr;
}

void ClothingReplacementMonitor::OnIndicatorDone(SceneObject& object, const Shop& wardrobe, bool complete) {
  auto* character = object.Get<Character>();
  if (complete && character && G::self->idle_mode->entered) {
    // Leaving here skips CancelPendingTap, which every other path through this method reaches.
    if (CheckExistingUI(wardrobe)) return;
    Open(*character, wardrobe);
  }
  CancelPendingTap(EnumTap::CANCEL);
}

void ClothingReplacementMonitor::OpenUIShop(SceneObject& target) {
  auto* character = target.Get<Character>();
  if (!character || !G::self->idle_mode->entered) return;
  if (Shop wardrobe = GetShop(target)) Open(*character, std::move(wardrobe));
}

void ClothingReplacementMonitor::Open(Character& wearer, Shop wardrobe) {
  // OnEquip runs after this method has returned, so it holds the wearer through a Ref and tests it
  // again before use.
  const Ref<Character> character = &wearer;
  const auto OnEquip = [character, done = DoneCallback()] {
    if (!character) return;
    character->RefreshEquip();
    done();
  };
  const auto init = [character, wardrobe](UIShop& window) {
    window.character = character;
    window.shop = wardrobe;
    window.apply_immediate = true;
  };
  UI::OpenAsync<UIShop>({.init = init, .and_then = OnEquip}).Forget();
}

}  // namespace game
