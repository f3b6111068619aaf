/*
 * Fills the row of start boosters and keeps it up to date. ShowBoosters gives each slot its
 * booster by Init and opens the slots one after another, and Update then redraws them from the
 * level's boosters, so amounts are not stored here. What a slot does keep is the player's choice,
 * is_selected; a free or timed booster shows as on without changing it. A tap changes that choice
 * or, if the booster has to be bought first, opens the purchase, after which OnBuy sets it. Clean
 * stops the opening and cuts the slots off from the level.
 */
#include "match3/mode/start/ui_horizontal_boosters.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/panels/ui_buying_boosters.h"
#include "progression/inventory/infinity_stock.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "shop/stock_counter.h"
#include "ui/motion/tween.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/rewards/ui_flight_reward.h"
#include "ui/sound/sound_components.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"

namespace game {
namespace {

constexpr const char* SIGNS = "slot/icon_container/icon_container_tgl_anim/";

const std::string& PictureOf(const M3ConfBooster& conf, bool locked) {
  return locked && !conf.prefab_lock.empty() ? conf.prefab_lock : conf.prefab;
}

}  // namespace

M3Booster UIBoosterItem::GetBooster() const {
  return boosters ? boosters->Find(id) : M3Booster::None;
}

bool UIBoosterItem::IsInfinityAtLevel() const {
  return boosters && boosters->HasInfinityAtLevel(id, level_id);
}

bool UIBoosterItem::IsInfinity() const {
  return !GetBooster().is_none() && (IsInfinityAtLevel() || (infinity_stock && infinity_stock->IsInfinity(id)));
}

bool UIBoosterItem::IsTemporary() const {
  return boosters && boosters->IsTemporary(GetBooster());
}

std::int64_t UIBoosterItem::GetAmountBurning() const {
  const M3Booster booster = GetBooster();
  // A real booster here also means that boosters isn't null, so the sum below needs no test of its
  // own. With 1 burning and 2 as bonuses it is 3.
  if (booster.is_none() || booster.conf->burning == 0 || IsInfinity()) return 0;
  return boosters->GetAmountBurning(booster.conf->burning) + boosters->GetAmountBonuses(booster.conf->burning);
}

// A burning copy may also come while the window is open.
std::uint32_t UIBoosterItem::burning_id() const {
  return IsBurning() ? GetBooster().conf->burning : id;
}

bool UIBoosterItem::IsLocked() const {
  // The lock is that of the copy that the slot stands for, so an unlocked burning copy opens the
  // slot of a booster that is itself still locked. A slot without boosters counts as locked.
  return !boosters || boosters->IsLocked(boosters->Find(burning_id()));
}

// For a real booster that isn't locked, CanSelect and CanBuy are opposites: a simple one with an
// amount of 2 can be selected, with 0 it can be bought.
bool UIBoosterItem::CanSelect() const {
  const M3Booster booster = GetBooster();
  return !booster.is_none() && !IsLocked() && (booster.amount > 0 || !IsSimple());
}

bool UIBoosterItem::CanBuy() const {
  return !IsLocked() && GetBooster().amount <= 0 && IsSimple();
}

void UIBoosterItem::Init(const M3GameSession& game, M3Boosters& level_boosters, std::uint32_t booster_id,
                         const InfinityStock* endless) {
  boosters = &level_boosters;
  infinity_stock = endless;
  id = booster_id;
  level_id = game.level->id;
  InitIcon();
  UpdateView();
  SetupBoosterVFXSorting();
  booster_slot_animator = Owner().GetInParents<Animator>();
  if (game.level_number >= MIN_FLASHING_LEVEL && booster_slot_animator)
    flashing = StartRoutine(DoFlashAnim(booster_slot_animator));
}

void UIBoosterItem::InitIcon() {
  const bool locked = IsLocked();
  const Place backplate = Place(Owner())["backplate_locked"], slot = Place(Owner())["slot"];
  backplate.Show(locked);
  slot.Show(!locked);
  image = locked ? &backplate["icon"].As<Image>() : &slot["container/icon"].As<Image>();
  const M3Booster booster = GetBooster();
  image->SetEnabled(!booster.is_none());
  if (!booster.is_none())
    UIExtensions::SetImage(*image, PictureOf(*booster.conf, locked && !IsBurning()), SpriteFit::PreserveHeight);
  if (const Place label = Place(Owner()).Find("burning_free_plate/text")) label.Write(L::T("Бесплатно"));
  toggle = &slot.As<Toggle>();
  SetSelection(false);
  // The slot may be set up more than once; without Clear a tap would be handled twice.
  toggle->on_changed.Clear();
  toggle->on_changed.Add([this](bool is_on) { OnInteractiveToggle(is_on); });
}

void UIBoosterItem::SetSelection(bool selected) {
  is_selected = selected;
  if (toggle) UIExtensions::SetOnSilent(*toggle, selected);
}

void UIBoosterItem::SetupBoosterVFXSorting() {
  const auto* canvas = Owner().GetInParents<Canvas>();
  const SortingLayer layer = canvas->EffectiveLayer();
  SetRendererSortingOrderRecursive(*Owner().Parent(), canvas->EffectiveOrder() + SORTING_ORDER_BOOSTER_VFX, &layer);
}

// The board asks for the amounts anew in every frame, and so does the slot.
void UIBoosterItem::UpdateView() {
  // A locked slot stays as InitIcon drew it, and an interrupted one waits until its flying booster
  // has landed.
  if (!toggle || interrupted || IsLocked()) return;
  const M3Booster booster = GetBooster();
  const bool is_free = IsTemporary() || IsBurning(), is_timed = IsTimed();
  ShowCounter(booster, is_free);
  ShowTimer(is_timed);
  const Place free_plate = Place(Owner())["burning_free_plate"];
  free_plate.Show(is_free);
  // This runs again and again, so the animation is started only from its closed state.
  if (auto* animator = free_plate->Get<Animator>(); is_free && animator && animator->IsIn("closed"))
    animator->SetTrigger("open");
  DrawBurningVfx(is_free);
  if (const Place mark = Place(Owner()).Find(SIGNS + std::string("mark_icon")))
    UIExtensions::SetActiveWithAnimation(mark, is_selected && !is_timed && !is_free);
  Place(Owner())[SIGNS + std::string("plus_icon")].Show(CanBuy());
  Place(Owner())["slot/container/frontplate_adv"].Hide();

  // A free or timed booster switches the toggle on but leaves is_selected alone, so the slot falls
  // back to the player's own choice afterwards. That choice is dropped when the last copy has gone
  // and the booster isn't endless.
  const bool interactive = !is_free && !is_timed;
  if (!interactive)
    UIExtensions::SetOnSilent(*toggle, true);
  else  // what came along by itself stays behind once its time is over
    SetSelection(is_selected && (booster.amount > 0 || IsInfinity()));
  Place(Owner())["slot/container/frontplate_on"].Show(!is_free && toggle->IsOn());
  Place(Owner())["slot/container/image_burning"].Show(is_free);
  // A booster that is endless at this level can't be deselected once it is selected.
  toggle->interactable = interactive && !(IsInfinityAtLevel() && is_selected);
  if (auto* sound = toggle->Owner().Get<ClickSound>()) sound->SetEnabled(toggle->interactable);
}

// For an ordinary booster the amount, the mark and the plus sign take turns: 3 in stock show as a
// number, after selection as the mark, and a simple booster with 0 gets the plus from UpdateView.
void UIBoosterItem::ShowCounter(const M3Booster& booster, bool is_free) {
  const Place counter = Place(Owner())[SIGNS + std::string("counter_backplate")];
  counter.Show(!is_selected && booster.amount > 0 && !is_free && !IsInfinity());
  UIExtensions::SetNumIfChanged(counter["text_counter"].As<Label>(), std::int32_t(booster.amount));
}

void UIBoosterItem::ShowTimer(bool is_timed) {
  const Place plate = Place(Owner())["infinity_counter_backplate"];
  plate.Show(is_timed);
  // The view is added when the time begins and removed when it ends; infinity_timer tells the
  // calls in between that it is there.
  if (!is_timed) {
    if (infinity_timer) infinity_timer->Owner().Remove(*infinity_timer);
    infinity_timer = nullptr;
  } else if (!infinity_timer) {
    infinity_timer = &plate["text_counter"]->Add<TimerView>();
    infinity_timer->format = TimerView::Format::Interval;
    infinity_timer->Init([this] { return infinity_stock->GetTimeLeft(id); });
  }
}

// A flame on the picture, which goes out when the free booster is gone.
void UIBoosterItem::DrawBurningVfx(bool burns) {
  // Only a change goes on from here, so the end effect plays once, when a flame goes out, and not
  // on a slot that had none.
  if (burns == bool(burning_vfx)) return;
  if (burns) {
    burning_vfx = &AddVfx("effects/m3/boosters/burning_hud_icon_vfx");
    burning_vfx->manual = true;
  } else {
    VFX::Remove(std::exchange(burning_vfx, nullptr));
    AddVfx("effects/m3/boosters/burning_booster_end_vfx");
  }
}

VFX& UIBoosterItem::AddVfx(const std::string& path) {
  VFX& vfx = VFX::Create(path);
  vfx.Owner().SetActive(true);
  vfx.Owner().SetParent(Place(Owner())["slot/container"]);  // which also shows when the fire is out
  vfx.Placement().SetLocalPosition({});
  vfx.Placement().SetLocalScale(Vec3::One() * 150);
  const SortingLayer layer("HUD");
  SetRendererSortingOrderRecursive(vfx.Owner(), UI::GetNewSortingOrder() - 600, &layer);
  return vfx;
}

// A tap on a booster that the player has none of offers to buy it.
void UIBoosterItem::OnInteractiveToggle(bool is_on) {
  // The tap has already moved the toggle. For a purchase is_selected stays as it was, so the next
  // UpdateView moves the toggle back.
  if (CanBuy()) {
    if (UI::Exists<UIBuyingBoosters>()) return;
    return UIBuyingBoosters::Open(GetBooster(), *boosters, [item = Ref(this)](const SettledItems& purchases) {
      if (item) item->OnBuy(purchases);
    });
  }
  SetSelection(is_on);
  UpdateView();
}

// The player may press Play before all that was bought has flown in.
void UIBoosterItem::OnBuy(const SettledItems& purchases) {
  SetSelection(PlayerHasBooster());
  if (UI::Find<UIM3LevelDescription>()) StartRoutine(AnimatePurchases(purchases));
}

// AnimatePurchases shows what the player bought in the bank on the way: coins fly to their counter, all else comes as
// rewards.
Task<void> UIBoosterItem::AnimatePurchases(SettledItems purchases) {
  const auto [coins, others] = SeparateBoosterItems(ExcludeDress(purchases, *G::self->conf));
  if (!others.empty()) UIFlightReward::Show(others);
  co_await Seconds{0.3f};
  const Ref<UIM3LevelDescription> window = UI::Find<UIM3LevelDescription>();
  if (coins <= 0 || !window) co_return;
  const Place counter_layout = &window->money_counter_layout(), safe_area = &window->ui_safe_area();
  counter_layout.Show();
  const Place plate = counter_layout["plate"];
  const Ref<AnimatedStockCounterLabel> money = &UIExtensions::SetupDefaultMoneyCounter(*window, plate);
  // The stock already holds the new coins. After 200 were bought on top of 300, the label starts
  // at 500 - 200 = 300 and counts up.
  money->offset = -coins;
  money->RefreshValue();
  UIExtensions::SetActiveWithAnimation(*safe_area, true);
  co_await Seconds{0.3f};
  if (auto* flight = plate->Get<CoinsFlightAnimation>()) flight->FireAndForget();
  co_await AnimatedStockCounterLabel::CountUp(money, 0.4f);
  co_await Seconds{1};
  // The window may close during any of the waits, so safe_area is tested again after them.
  if (safe_area) UIExtensions::SetActiveWithAnimation(*safe_area, false);
  co_await Seconds{0.3f};
  if (safe_area) safe_area->SetActive(false);
}

void UIBoosterItem::AddTemporary() {
  if (boosters) boosters->AddTemporary(GetBooster());
}

void UIBoosterItem::Show() {
  if (booster_slot_animator) booster_slot_animator->SetTrigger("open");
  if (auto* animator = Place(Owner())["infinity_counter_backplate"]->Get<Animator>()) animator->SetTrigger("open");
}

void UIBoosterItem::Clean() {
  flashing.Stop();
  if (infinity_timer) infinity_timer->Owner().Remove(*infinity_timer);
  // Without boosters and a toggle UpdateView returns at once, so a late Update doesn't redraw a
  // cleaned slot.
  boosters = nullptr;
  toggle = nullptr;
}

// The slot must be fully open before it flashes, and the Ref is tested after the waits because the
// animator can go during any of them. A round takes at least 5.5 seconds.
Task<void> UIBoosterItem::DoFlashAnim(Ref<Animator> animator) {
  co_await Seconds{0.5f};
  while (animator) {
    while (animator && !animator->IsIn("opened")) co_await NextFrame{};
    if (animator) animator->SetTrigger("flash");
    co_await Seconds{5.5f};
  }
}

UIHorizontalBoosters::UIHorizontalBoosters(Place panel, const M3IConfRepo& configs, bool is_bonus_level)
    : boosters_panel(panel) {
  panel.Show();
  for (int i = 1; i <= COUNT_START_BOOSTERS; ++i)
    items.push_back(&panel[Format("slot_base_0{0}/booster_slot", {i})]->GetOrAdd<UIBoosterItem>());
  if (const Place slot = panel.Find("double_rainbow_slot")) {
    super_rainbow_slot = &slot->GetOrAdd<UISuperRainbowItem>();
    super_rainbow_slot->Init(configs, is_bonus_level);
  }
}

void UIHorizontalBoosters::ShowBoosters(const M3GameSession& game, M3Boosters& boosters,
                                        const InfinityStock* infinity_stock) {
  const auto& available = *game.boosters.available;
  const std::size_t shown = std::min(items.size(), available.size());
  FillPlaces(boosters_panel, "slot_base_0{0}", shown);
  // Each slot opens when the animator of the one before it reaches start_next_slot; a slot without
  // an animator lets the next follow at once. The script runs later, so it holds the slots by Ref.
  auto opening = std::make_unique<SequentialNode>();
  for (std::size_t i = 0; i < shown; ++i) {
    const Ref<UIBoosterItem> item = items[i];
    item->Init(game, boosters, available[i], infinity_stock);
    opening->addChild(MakeNode<SysScript::DelegateExecOnce>([item] {
      if (item) item->Show();
    }));
    if (auto* animator = item->Owner().Parent()->Get<Animator>())
      opening->addChild(MakeNode<SysScript::DelegateWaitAnimEvent>(*animator, "start_next_slot"));
  }
  script.Add(std::move(opening));
}

void UIHorizontalBoosters::Update() {
  for (const Ref<UIBoosterItem>& item : items) item->UpdateView();
}

std::shared_ptr<std::vector<std::uint32_t>> UIHorizontalBoosters::GetSelectedItems() {
  // The same list is cleared and filled at each call, so a caller that keeps the pointer sees
  // later selections. Burning copies go in by their own id, which GetSelectedSimpleItems doesn't
  // do.
  tmp_list->clear();
  for (const Ref<UIBoosterItem>& item : items)
    if (item->IsSelected()) tmp_list->push_back(item->burning_id());
  return tmp_list;
}

std::vector<std::uint32_t> UIHorizontalBoosters::GetSelectedSimpleItems() const {
  std::vector<std::uint32_t> ids;
  for (const Ref<UIBoosterItem>& item : items)
    if (item->IsSelected() && item->IsSimple()) ids.push_back(item->id);
  return ids;
}

// Takes the id of the booster or of its burning copy, and only switches on. A locked slot or an
// empty simple one is passed over.
void UIHorizontalBoosters::Activate(const M3Booster& booster) {
  for (const Ref<UIBoosterItem>& item : items)
    if (item->CanSelect() && !item->IsSelected() &&
        (item->id == booster.conf->id || item->burning_id() == booster.conf->id))
      item->SetSelection(true);
}

void UIHorizontalBoosters::ActivateAll() {
  for (const Ref<UIBoosterItem>& item : items)
    if (item->CanSelect() && !item->IsSelected()) item->SetSelection(true);
}

UIBoosterItem* UIHorizontalBoosters::Find(std::uint32_t id) const {
  const auto found = std::ranges::find_if(items, [id](const Ref<UIBoosterItem>& item) {
    const M3Booster booster = item->GetBooster();
    return item->burning_id() == id || (!booster.is_none() && booster.conf->id == id);
  });
  return found == items.end() ? nullptr : found->Get();
}

void UIHorizontalBoosters::AddTemporary(std::uint32_t id, SceneObject* target) {
  UIBoosterItem* item = id != 0 ? Find(id) : nullptr;
  if (!item || !target) return;
  // Updating stops first, or the slot would show the free booster before the copy has flown there.
  item->InterruptUpdating();
  item->AddTemporary();
  SceneObject& copy = target->Clone();
  copy.SetActive(true);
  copy.SetParent(boosters_panel.Get(), Keep::Local);
  copy.transform.SetLocalScale(Vec3::One());
  // The copy starts where the target is but at the depth of the slot's picture, so it flies within
  // the plane of the row.
  Vec3 from = target->transform.Position();
  from.z = item->GetImage().Placement().Position().z;
  copy.transform.SetPosition(from);
  item->StartRoutine(FlyTemporary(item, &copy));
}

Task<void> UIHorizontalBoosters::FlyTemporary(Ref<UIBoosterItem> item, Ref<SceneObject> copy) {
  Tween::PickupReward(*copy, item->GetImage().Placement().Position(), 2, 1, 1);
  co_await Seconds{1};
  // The copy is destroyed even when the slot has gone, so it can't stay behind on the panel.
  if (copy) copy->Destroy();
  if (!item) co_return;
  item->ResumeUpdating();
  item->UpdateView();
}

void UIHorizontalBoosters::Clean() {
  // Stopped first, or a slot still waiting its turn could open after it was cleaned.
  script.Stop();
  if (super_rainbow_slot) super_rainbow_slot->Clean();
  for (const Ref<UIBoosterItem>& item : items)
    if (item) item->Clean();
}

}  // namespace game
