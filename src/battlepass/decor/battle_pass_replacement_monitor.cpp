#include "battlepass/decor/battle_pass_replacement_monitor.h"

#include "battlepass/decor/interactive_decor.h"
#include "common/g.h"
#include "engine/canvas/canvas.h"
#include "progression/inventory/inventory.h"
#include "records/battlepass/battle_pass.h"
#include "save/configs.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/markers.h"
#include "world/quests/world_ui_marker.h"

namespace game {

BattlePassReplacementMonitor::BattlePassReplacementMonitor(Configs& configs, const IInventory& inventory,
                                                           Action on_done)
    : OwnedDecorMonitor(std::move(on_done)), inventory(inventory) {
  configs.Foreach<ProtoBattlePassDecor>([this](const ProtoBattlePassDecor& decor) { all.push_back(&decor); });
  battle_pass_replacement_monitor = this;
}

BattlePassReplacementMonitor::~BattlePassReplacementMonitor() {
  if (battle_pass_replacement_monitor == this) battle_pass_replacement_monitor = nullptr;
}

void BattlePassReplacementMonitor::Enable(bool enable) {
  OwnedDecorMonitor::Enable(enable);
  BattlePassInteractiveDecorHandler::enable = enable;
}

void BattlePassReplacementMonitor::RefillOwnedBattlePassDecor() {
  owned_battle_pass_decor->decor.clear();
  for (const ProtoBattlePassDecor* decor : all)
    if (inventory.Has(decor->id, 1)) owned_battle_pass_decor->decor.push_back(decor);
}

BattlePassReplacementMonitor::Shop BattlePassReplacementMonitor::GetShop(SceneObject& pending_object) {
  if (!pending_object.GetInParents<DecorPlaceholderBattlePass>() || IsOtherDecorBeingChosen()) return nullptr;
  RefillOwnedBattlePassDecor();
  return owned_battle_pass_decor->decor.empty() ? nullptr : owned_battle_pass_decor;
}

bool BattlePassReplacementMonitor::CheckExistingUI(const Shop&) {
  return UI::Find<UIBattlePassDecorSelection>() != nullptr;
}

// A second tap takes the mark away.
void BattlePassReplacementMonitor::OnStaticTap(SceneObject& object) {
  if (!BattlePassInteractiveDecor::allow || !object.GetInChildren<BattlePassInteractiveDecor>()) return;
  const auto* open = UI::Find<UIInteractiveIndicator>();
  const bool is_same = open && open->target == &object;
  UI::Close<UIInteractiveIndicator>({.state_mask = UI::Open});
  if (!is_same) UIInteractiveIndicator::Open(object);
}

void UIInteractiveIndicator::Open(SceneObject& target) {
  UI::OpenAsync<UIInteractiveIndicator>({.init = [decor = Ref(&target)](UIInteractiveIndicator& window) {
    window.target = decor;
  }}).Forget();
}

void UIInteractiveIndicator::Start() {
  if (!target) return CloseSelf();
  const auto* mark = target->GetInChildren<QuestMarker>();
  WorldUIMarker::PutOver(mark ? &mark->Owner() : target.Get(), 0, *this);
  Part("interactive_mark_anim/interactive_mark_btn").OnPress([this] { Interact(); });
}

void UIInteractiveIndicator::Interact() {
  const auto* decor = target ? target->GetInChildren<BattlePassInteractiveDecor>() : nullptr;
  if (!decor) return;
  G::self->idle_mode->LoadEventCutscene(Configs::ID(decor->cutscene), {});
  CloseSelf();
}

}  // namespace game
