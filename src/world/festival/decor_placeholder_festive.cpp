#include "world/festival/decor_placeholder_festive.h"

#include "records/progression/items.h"
#include "world/locations/slot_registries.h"

namespace game {

std::string DecorPlaceholderFestive::GetSelectedDecorPrefab() {
  if (HasPreview()) return selected_preview;
  const ProtoFestiveDecor* chosen = FestiveDecorState::GetSelectedDecor(slot);
  return chosen ? chosen->prefab : default_prefab;
}

void DecorPlaceholderFestive::Refresh(bool animated) {
  const std::string prefab = GetSelectedDecorPrefab();
  if (!animated && prefab == current_displayed_prefab && (prefab.empty() || !IsEmpty(runtime_displayed_go.Get())))
    return;
  if (prefab.empty())
    RemoveExisting();
  else
    Display(animated);
  for (const Ref<SceneObject>& object : objects_to_hide)
    if (object) object->SetActive(prefab.empty());
  current_displayed_prefab = prefab;
}

Subscription DecorPlaceholderFestive::SubscribeToSelection() {
  return FestiveDecorState::OnSelectionChanged.Subscribe([this](EnumFestiveDecorSlot changed_slot, bool animated) {
    if (changed_slot == slot) Refresh(animated);
  });
}

void DecorPlaceholderFestive::RegisterPlaceholder() {
  if (auto* registry = Owner().GetInParents<FestiveDecorSlotRegistry>()) registry->RegisterPlaceholder(slot, *this);
  registered = true;
}

void DecorPlaceholderFestive::OnDisabled() {
  DecorPlaceholderWithPreview::OnDisabled();
  registered = false;
}

void DecorPlaceholderFestive::LateUpdate() {
  if (!registered) RegisterPlaceholder();
  DecorPlaceholderWithPreview::LateUpdate();
}

}  // namespace game
