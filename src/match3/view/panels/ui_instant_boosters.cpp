#include "match3/view/panels/ui_instant_boosters.h"

#include <algorithm>

#include "common/l.h"
#include "core/text/format.h"
#include "engine/base/busy.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/input/input.h"
#include "match3/session/game_session.h"
#include "match3/sim/rules/boosters.h"
#include "ui/sound/sound_components.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char* SELLER = "UIBuyingBoosters";
constexpr int REMINDER_ORDER = 20;   // above the panel's canvas
constexpr int BURNING_ORDER = -600;  // below what opens next

}  // namespace

UIM3::UIInstantBoosterItem::UIInstantBoosterItem(M3Sim& m3, UIM3& ui, Place slot)
    : gameObject(slot), root(slot["image"]), m3(m3), ui(ui) {
  root.OnPress([this] { OnClick(); });
  if (const Place label = root.Find("free_text/text")) label.Write(L::T("Бесплатно"));
  Init(0);
}

void UIM3::UIInstantBoosterItem::Init(std::uint32_t booster_id) {
  id = booster_id;
  amount_before_activation = 0;
  activated_simple_booster = is_active = false;
  const M3Booster booster = GetBooster();
  burning_id = booster.is_none() ? 0 : booster.conf->burning;
  SetupReminderVfx();
  tf = &root["text"].As<Label>();
  Update();
}

M3Booster UIM3::UIInstantBoosterItem::GetBooster() const {
  return m3.boosters->Find(id);
}

bool UIM3::UIInstantBoosterItem::HasBurning() const {
  return can_show_burning && m3.boosters->GetAmountBurning(burning_id) > 0;
}

bool UIM3::UIInstantBoosterItem::IsLocked(const M3Booster& booster) const {
  return m3.boosters->IsLocked(HasBurning() ? m3.boosters->Find(burning_id) : booster);
}

bool UIM3::UIInstantBoosterItem::IsInfinity(const M3Booster& booster) const {
  return !booster.is_none() && m3.boosters->HasInfinityAtLevel(booster.conf->id, ui.conf->id);
}

bool UIM3::UIInstantBoosterItem::IsSimple(const M3Booster& booster) const {
  return !booster.is_none() && !HasBurning() && !IsInfinity(booster);
}

void UIM3::UIInstantBoosterItem::Update() {
  const M3Booster booster = GetBooster();
  const bool is_burning = HasBurning();
  const std::int64_t shown = is_burning ? 0 : IsInfinity(booster) ? 1 : booster.amount;
  tf->text = shown == 0 ? "" : std::to_string(shown);
  root["free_text"].Show(is_burning);
  DrawBackgound(booster);
  DrawIcon(booster);
  DrawBurningVfx();
}

void UIM3::UIInstantBoosterItem::DrawBackgound(const M3Booster& booster) {
  const bool locked = IsLocked(booster), is_burning = HasBurning();
  if (auto* button = root->Get<Button>()) button->SetEnabled(!locked);
  if (auto* sound = root->Get<ClickSound>()) sound->SetEnabled(!locked);
  root["image_01"].Show(locked);
  root["image_02"].Show(!locked && !is_burning);
  root["image_burning"].Show(!locked && is_burning);
}

void UIM3::UIInstantBoosterItem::DrawIcon(const M3Booster& booster) {
  const Place placeholder = root["placeholder"];
  placeholder.Show();
  auto& image = placeholder.As<Image>();
  image.SetEnabled(!booster.is_none());
  if (booster.is_none()) return;
  const bool shows_lock = !HasBurning() && IsLocked(booster);
  UIExtensions::SetImage(image, shows_lock ? booster.conf->prefab_lock : booster.conf->prefab,
                         SpriteFit::PreserveHeight);
}

void UIM3::UIInstantBoosterItem::SetupReminderVfx() {
  const Place container = root["vfx_container"];
  container.Show();
  reminder_anim = container->Get<Animator>();
  const auto* panel = container->GetInParents<Canvas>();
  if (!panel) return;
  for (int i = 0; i < container->ChildCount(); ++i)
    if (auto* sprite = container->Child(i).Get<SpriteRenderer>()) {
      sprite->sorting_layer = panel->sorting_layer;
      sprite->order = panel->order + REMINDER_ORDER;
    }
}

void UIM3::UIInstantBoosterItem::DrawBurningVfx() {
  if (HasBurning() == static_cast<bool>(burning_vfx)) return;
  if (burning_vfx) {
    VFX::Remove(burning_vfx);
    burning_vfx = nullptr;
    AddVfx("effects/m3/boosters/burning_booster_end_vfx");
    return;
  }
  burning_vfx = &AddVfx("effects/m3/boosters/burning_hud_icon_vfx");
  burning_vfx->manual = true;
}

VFX& UIM3::UIInstantBoosterItem::AddVfx(const std::string& path) {
  VFX& vfx = VFX::Create(path);
  vfx.Owner().SetActive(true);
  vfx.Owner().SetParent(root);  // the board changes its size beside the panel
  vfx.Placement().SetLocalPosition({});
  vfx.Placement().SetLocalScale(Vec3::One() * PIXELS_PER_UNIT);
  static const SortingLayer layer("HUD");
  SetRendererSortingOrderRecursive(vfx.Owner(), UI::GetNewSortingOrder() + BURNING_ORDER, &layer);
  return vfx;
}

void UIM3::UIInstantBoosterItem::OnClick() {
  ui.UpdateBoosterPanel();  // the time of an endless one may have run out
  const M3Booster booster = GetBooster();
  if (!m3.IsInteractive() || IsLocked(booster)) return;
  const bool is_burning = HasBurning();
  if (!is_burning && booster.amount < 1 && !IsInfinity(booster)) return Buy(booster);
  if (is_active && (!UI::input_enabled() || ui.IsTutorialMode())) return;
  Activate(!is_active);
  if (is_active)
    m3.boosters->ActivateInstantBooster(is_burning ? burning_id : id);
  else
    ui.SetBoosterMode(false);
}

// The board waits for the player, who may leave the level meanwhile.
void UIM3::UIInstantBoosterItem::Buy(const M3Booster& booster) {
  const auto offer = [window = Ref<UIM3>(&ui), booster](UIWindowBase& opened) {
    if (!window || !window->m3) return;
    window->m3->BlockInput(true);
    dynamic_cast<IBoosterBuying&>(opened).Init(
        booster, *window->m3->boosters,
        [window, id = booster.conf->id](const SettledItems&) {
          UIInstantBoosterItem* item =
              window && window->boosters_panel ? window->boosters_panel->FindBooster(id) : nullptr;
          if (item) item->OnBuy();
        },
        [window] {
          if (!window || !window->m3) return;
          window->m3->BlockInput(false);
          window->UpdateBoosterPanel();  // the bank's packs hold boosters, too
        });
  };
  UI::OpenAsync(SELLER, {.init = offer}).Forget();
}

void UIM3::UIInstantBoosterItem::OnBuy() {
  Update();
  OnClick();
}

void UIM3::UIInstantBoosterItem::Activate(bool active) {
  is_active = active;
  Update();
  CheckOutlay();
}

// CheckOutlay counts a booster that was used during the level as money spent on it.
void UIM3::UIInstantBoosterItem::CheckOutlay() {
  if (!ui.m3_session) return;
  const M3Booster booster = GetBooster();
  if (!IsSimple(booster)) {
    activated_simple_booster = false;
  } else if (is_active) {
    amount_before_activation = booster.amount;
    activated_simple_booster = true;
  } else if (activated_simple_booster && booster.amount < amount_before_activation) {
    ui.m3_session->AddOutlay(booster.conf->id, *ui.configs);
  }
}

void UIM3::UIInstantBoosterItem::ReminderShine() {
  if (reminder_anim && !IsLocked(GetBooster())) reminder_anim->SetTrigger("open");
}

UIM3::UIInstantBoosters::UIInstantBoosters(M3Sim& m3, UIM3& ui, Place boosters_panel)
    : m3(m3), routine_host(boosters_panel->GetInChildren<Component>()) {
  for (int i = 1; i <= COUNT_START_BOOSTERS; ++i)
    items.push_back(std::make_unique<UIInstantBoosterItem>(m3, ui, boosters_panel[Format("helper_slot_0{0}", {i})]));
}

UIM3::UIInstantBoosters::~UIInstantBoosters() {
  shining.Stop();
}

void UIM3::UIInstantBoosters::ShowBoosters(const std::vector<std::uint32_t>& boosters) {
  Clean();
  for (std::size_t i = 0; i < std::min(items.size(), boosters.size()); ++i) items[i]->Init(boosters[i]);
}

void UIM3::UIInstantBoosters::Clean() {
  for (const auto& item : items) item->Clean();
}

void UIM3::UIInstantBoosters::Update() {
  for (const auto& item : items) item->Update();
}

void UIM3::UIInstantBoosters::Activate(bool active) {
  for (const auto& item : items) item->Activate(active);
}

void UIM3::UIInstantBoosters::UpdateBoosterItem(std::uint32_t id, bool can_show_burning) {
  for (const auto& item : items) {
    if (!item->Shows(id)) continue;
    item->can_show_burning = can_show_burning;
    item->Update();
  }
}

UIM3::UIInstantBoosterItem* UIM3::UIInstantBoosters::FindBooster(std::uint32_t id) const {
  const auto found = std::find_if(items.begin(), items.end(), [&](const auto& item) { return item->id == id; });
  return found == items.end() ? nullptr : found->get();
}

UIM3::UIInstantBoosterItem* UIM3::UIInstantBoosters::ItemFor(std::uint32_t id) const {
  const auto found = std::find_if(items.begin(), items.end(), [&](const auto& item) { return item->Shows(id); });
  return found == items.end() ? nullptr : found->get();
}

std::uint32_t UIM3::UIInstantBoosters::PlaceOf(std::uint32_t id) const {
  const auto found = std::ranges::find_if(items, [&](const auto& item) { return item->Shows(id); });
  return found == items.end() ? 1 : static_cast<std::uint32_t>(found - items.begin()) + 1;
}

bool UIM3::UIInstantBoosters::IsUnderPointer(std::uint32_t id) const {
  const UIInstantBoosterItem* item = ItemFor(id);
  const auto* button = item ? item->root->Get<RectTransform>() : nullptr;
  return button && button->Contains(UI::camera->ScreenToWorld(Input::Get().PointerPosition()));
}

bool UIM3::UIInstantBoosters::WasShowedBurning(std::uint32_t id) const {
  const UIInstantBoosterItem* item = ItemFor(id);
  return item && item->can_show_burning;
}

IRewardsFlightTarget* UIM3::UIInstantBoosters::GetFlightTargetForM3Boosters(std::uint32_t id) const {
  const UIInstantBoosterItem* item = ItemFor(id);
  return item ? &AddComponentOnce<RewardsFlightTargetSimple>(*item->gameObject) : nullptr;
}

void UIM3::UIInstantBoosters::Tick() {
  if (reminder_is_shining || m3.turns_left() < 1 || m3.turns_left() > REMIND_AFTER_TURNS_LEFT) return;
  if (reminder_turns_counter >= m3.turns_num() || !m3.IsIdle({.check_marks = true})) return;
  if (!routine_host || !routine_host->Owner().IsActive()) return;
  reminder_turns_counter = m3.turns_num();
  ReminderShine();
}

void UIM3::UIInstantBoosters::ReminderShine() {
  shining = routine_host->StartRoutine(ShineInTurn());
}

// ShineInTurn lets the boosters shine one after the other, over and over, for as long as the player thinks.
Task<void> UIM3::UIInstantBoosters::ShineInTurn() {
  const Busy reminding(reminder_is_shining);  // hiding the panel ends it, too
  do {
    for (std::size_t i = 0; i < items.size() && m3.IsIdle(); ++i) {
      items[i]->ReminderShine();
      co_await Seconds{1};
    }
    co_await Seconds{1};
  } while (m3.IsIdle());
}

}  // namespace game
