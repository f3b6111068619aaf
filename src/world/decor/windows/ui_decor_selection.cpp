#include "world/decor/windows/ui_decor_selection.h"

#include "common/in_game_events.h"
#include "common/l.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/drawing/camera.h"
#include "ui/place.h"
#include "ui/widgets/numbered_places.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/camera/idle_camera_control.h"
#include "world/decor/decor_placeholder.h"
#include "world/decor/decor_state.h"
#include "world/decor/highlighting_decor.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/object_animation.h"
#include "world/markers.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene_context.h"

namespace game {

void UIDecorSelection::Start() {
  const Place select_btn = Part("ui_safe_area/select_btn_anchor/select_btn_anim/select_btn");
  select_btn["image/txt"].Write(L::T("Выбрать"));
  select_btn.OnPress([this] { ConfirmSelection(); });
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").OnPress([this] { CloseSelf(); });
  FillContent();
  UIMarkersUtil::Hide();
  UIIdleHudBase::Hide();
}

void UIDecorSelection::FillContent() {
  Init();
  CreatePreview();
  preview->FocusCamera(source_placeholder.Get());
  // A save may hold an option that the shop no longer has; the placeholder shows the first then.
  const std::int32_t saved = preview->GetSavedChoiceIndex();
  SelectSlot(saved < std::ssize(shop->items) ? saved : 0, true);
  light_go = Place(G::self->idle_mode->camera_control->cam->Owner())["camera_light_buffer/light"];
  light_go->SetActive(true);
  Highlight();
}

void UIDecorSelection::CreatePreview() {
  try {
    preview = std::make_unique<DecorPreview>(*shop, *configs, *G::self->cutscene_decor_states);
  } catch (const std::exception&) {
    const std::string source = source_placeholder ? source_placeholder->Owner().Path() : "";
    Log::ErrorRemote(Format("Failed to create decor preview for placeholder '{0}'", {source})).Forget();
    throw;
  }
}

void UIDecorSelection::Highlight() {
  highlighting = &HighlightingDecor::Instance();
  std::vector<Component*> targets;
  if (source_placeholder)
    for (const Ref<DecorPlaceholder>& placeholder : preview->placeholders) targets.push_back(placeholder.Get());
  highlighting->SetTarget(targets);
}

void UIDecorSelection::SetupSlots() {
  const Place column = Part("select_plate_anchor/select_plate_anim/select_plate");
  std::int32_t item = 0;
  for (SceneObject* const plate : FillRow(column, {"plate_0{0}"}, shop->items.size())) SetupSlot(*plate, item++);
}

void UIDecorSelection::SetupSlot(Place plate, std::int32_t item_index) {
  const ConfShopItemDecor& item = shop->items[std::size_t(item_index)];
  plate["plate_selected"].Show(item_index == selected_item_index);
  for (const char* icon : {"mask/icon", "plate_selected/mask/icon"})
    plate[icon].Draw(item.showcase_image, SpriteFit::FitInto);
  ShowPrice(plate, item);
  plate.OnPress([this, item_index] { SelectSlot(item_index, false); });
}

void UIDecorSelection::SelectSlot(std::int32_t index, bool force) {
  if (choice_confirmed || (!force && index == selected_item_index)) return;
  selected_item_index = index;
  preview->Show(index);
  SetupSlots();
  ShowPrice(Part("ui_safe_area/select_btn_anchor/select_btn_anim/select_btn"), shop->items.at(std::size_t(index)));
}

void UIDecorSelection::ConfirmSelection() {
  if (choice_confirmed) return;
  CheckPurchase(shop->items.at(std::size_t(selected_item_index)), std::bind_front(&UIDecorSelection::OnApproved, this));
}

void UIDecorSelection::OnApproved(const ConfShopItemBase& shop_item, PurchaseResult result) {
  if (result == PurchaseResult::NoMoney) return;
  if (result == PurchaseResult::Success && !DoPurchase(shop_item)) return;
  CompleteWithItemSelected(selected_item_index);
}

void UIDecorSelection::CompleteWithItemSelected(std::int32_t item_id) {
  const std::int32_t previous = preview->GetSavedChoiceIndex();
  choice_confirmed = true;
  is_for_task = G::self->quests()->task_context.InProgress();
  ApplyWorldChanges(item_id);
  G::self->in_game_events->Fire(EnumInGameEvent::DecorSelected, std::uint32_t(item_id), shop->id);
  CloseSelf();
  if (previous != item_id) MakeSpawnForPlaceholders();
}

void UIDecorSelection::ApplyWorldChanges(std::int32_t item_id) const {
  for (const std::string& path : shop->affected_placeholders) DecorState::SetSelectedItemId(path, item_id);
}

void UIDecorSelection::MakeSpawnForPlaceholders() const {
  for (const Ref<DecorPlaceholder>& placeholder : preview->placeholders)
    if (auto* animation = placeholder ? placeholder->Owner().GetInChildren<ObjectAnimation>() : nullptr)
      animation->PlaySpawn();
}

void UIDecorSelection::RollbackChoice() {
  if (G::self->in_game_events) G::self->in_game_events->Fire(EnumInGameEvent::DecorSelectionCancelled);
  Rollback(DecorPreview::RollbackMode::Full);
}

void UIDecorSelection::Rollback(DecorPreview::RollbackMode mode) {
  WorldScene* world = G::self->location_context ? G::self->location_context->world.get() : nullptr;
  if (world && preview) preview->Rollback(mode, *world);
}

void UIDecorSelection::ResetHighlighting() {
  if (highlighting) highlighting->ResetTarget();
}

void UIDecorSelection::OnClose() {
  ResetHighlighting();
  if (choice_confirmed && is_for_task)
    preview->LeaveToScene();
  else if (choice_confirmed)
    Rollback(DecorPreview::RollbackMode::OnlyActiveState);
  else
    RollbackChoice();
  if (light_go) light_go->SetActive(false);
  UIShopBase::OnClose();
}

bool UIDecorSelection::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
