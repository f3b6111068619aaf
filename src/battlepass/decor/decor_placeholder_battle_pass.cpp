#include "battlepass/decor/decor_placeholder_battle_pass.h"

#include "records/battlepass/battle_pass.h"
#include "world/locations/location_object.h"

namespace game {

std::string DecorPlaceholderBattlePass::GetSelectedDecorPrefab() {
  if (HasPreview()) return selected_preview;
  const ProtoBattlePassDecor* chosen = BattlePassDecorState::GetSelectedDecor(slot);
  return chosen ? chosen->prefab : "";
}

void DecorPlaceholderBattlePass::Refresh(bool animated) {
  const bool is_empty = GetSelectedDecorPrefab().empty();
  if (is_empty)
    RemoveExisting();
  else
    Display(animated);
  for (const Ref<SceneObject>& object : objects_to_hide) {
    if (!object) continue;
    object->SetActive(is_empty);
    if (auto* location_object = object->Get<LocationObject>()) location_object->SetEnabled(is_empty);
  }
}

// Unlike other decor it stays where its own layout places it.
SceneObject& DecorPlaceholderBattlePass::SetupDecorInstance(SceneObject& decor) {
  decor.SetParent(&Owner(), Keep::Local);
  decor.SetName(Owner().Name());
  PrepareLocationObjects(decor);
  SetupTapArea(decor);
  return decor;
}

Subscription DecorPlaceholderBattlePass::SubscribeToSelection() {
  return BattlePassDecorState::OnSelectionChanged.Subscribe([this](EnumBattlePassDecorSlot changed, bool animated) {
    if (changed == slot) Refresh(animated);
  });
}

}  // namespace game
