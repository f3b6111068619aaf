/*
 * Drives the row of start booster slots shown before a level. The panel gives each available id to
 * a slot, which keeps that id and a pointer to the board's boosters and works out its state
 * (locked, endless, lent, burning or plain stock) anew on every question. Update redraws the slots
 * from those answers, and the selection getters turn them into id lists for the session. Slots
 * must be initialised by ShowBoosters before they show anything, the opening sequence moves on
 * only through Tick, and Clean must run while the panel's owner still holds the board.
 */
#include "match3/mode/ui_horizontal_boosters.h"

#include <algorithm>

#include "common/fmt.h"
#include "common/object_tree.h"
#include "core/format.h"
#include "match3/session/game_session.h"
#include "match3/sim/boosters.h"
#include "progression/infinity_stock.h"
#include "script/nodes/flow_nodes.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char* SIGNS = "slot/icon_container/icon_container_tgl_anim/";

// Returns a reference into conf, so it is valid as long as conf is. A locked booster without a
// picture of its own for that state falls back to the normal one.
const std::string& PictureOf(const M3ConfBooster& conf, bool locked) {
  return locked && !conf.prefab_lock.empty() ? conf.prefab_lock : conf.prefab;
}

}  // namespace

M3Booster UIBoosterItem::GetBooster() const { return boosters ? boosters->Find(id) : M3Booster::None; }

bool UIBoosterItem::IsInfinityAtLevel() const { return boosters && boosters->HasInfinityAtLevel(id, level_id); }

bool UIBoosterItem::IsInfinity() const {
  // Endless either through the level itself or through the player's timed stock. The two are told
  // apart later, since only the timed kind shows a countdown.
  return !GetBooster().is_none() && (IsInfinityAtLevel() || (infinity_stock && infinity_stock->IsInfinity(id)));
}

bool UIBoosterItem::IsTemporary() const { return boosters && boosters->IsTemporary(GetBooster()); }

std::int64_t UIBoosterItem::GetAmountBurning() const {
  const M3Booster booster = GetBooster();
  // An endless booster reports no burning copies, so endlessness wins over burning wherever both
  // would apply. Otherwise burning copies and bonuses add up: 1 and 2 give 3.
  if (booster.is_none() || booster.conf->burning == 0 || IsInfinity()) return 0;
  return boosters->GetAmountBurning(booster.conf->burning) + boosters->GetAmountBonuses(booster.conf->burning);
}

bool UIBoosterItem::IsLocked() const {
  // A slot with a burning copy is judged by the lock of that copy, not of the plain booster.
  // Without boosters, before Init or after Clean, the slot counts as locked.
  return !boosters || boosters->IsLocked(IsBurning() ? boosters->Find(burning_id) : GetBooster());
}

bool UIBoosterItem::CanSelect() const {
  const M3Booster booster = GetBooster();
  return !booster.is_none() && !IsLocked() && (booster.amount > 0 || !IsSimple());
}

// The counterpart of CanSelect: for an unlocked plain booster, amount 0 means buy and amount 1
// means select.
bool UIBoosterItem::CanBuy() const { return !IsLocked() && GetBooster().amount <= 0 && IsSimple(); }

void UIBoosterItem::Init(const M3GameSession& game, M3Boosters& level_boosters, std::uint32_t booster_id,
                         const InfinityStock* endless) {
  boosters = &level_boosters;
  infinity_stock = endless;
  id = booster_id;
  level_id = game.level->id;
  const M3Booster booster = GetBooster();
  if (!booster.is_none()) {
    const std::uint32_t burning = booster.conf->burning;
    const bool burns = burning != 0 && (boosters->GetAmountBurning(burning) > 0 || boosters->GetAmountBonuses(burning) > 0);
    // Fixed once per Init. GetSelectedItems hands out this id instead of the plain one while the
    // slot burns.
    burning_id = burns ? burning : id;
  }
  // All the fields above must be set by now, as InitIcon asks IsLocked, which reaches the level
  // id, the endless stock and burning_id. InitIcon also finds the toggle, without which UpdateView
  // returns at once.
  InitIcon();
  UpdateView();
  // Climbs from the slot towards the root and stops at the first animator found.
  for (SceneObject* object = &Owner(); object && !booster_slot_animator; object = object->Parent())
    booster_slot_animator = object->Get<Animator>();
  // Level 14 has no flashing, level 15 does.
  if (game.level_number >= MIN_FLASHING_LEVEL && booster_slot_animator) flashing = StartRoutine(DoFlashAnim(booster_slot_animator));
}

void UIBoosterItem::InitIcon() {
  const bool locked = IsLocked();
  SceneObject &backplate = GetChild(Owner(), "backplate_locked"), &slot = GetChild(Owner(), "slot");
  backplate.SetActive(locked);
  slot.SetActive(!locked);
  Image& image = locked ? GetChild<Image>(backplate, "icon") : GetChild<Image>(slot, "container/icon");
  const M3Booster booster = GetBooster();
  image.SetEnabled(!booster.is_none());
  if (!booster.is_none())
    UIExtensions::SetImage(image, PictureOf(*booster.conf, locked && !IsBurning()), UIExtensions::SpriteFit::PreserveHeight);
  toggle = &AsComponent<Toggle>(slot);
  SetSelection(false);
  // Old listeners are dropped first, so a repeated Init does not stack them.
  toggle->on_changed.Clear();
  toggle->on_changed.Add([this](bool is_on) { OnInteractiveToggle(is_on); });
}

void UIBoosterItem::SetSelection(bool selected) {
  is_selected = selected;
  if (toggle) UIExtensions::SetOnSilent(*toggle, selected);
}

// The board asks for the amounts anew in every frame, and so does the slot.
void UIBoosterItem::UpdateView() {
  if (!toggle || IsLocked()) return;
  const M3Booster booster = GetBooster();
  // Free means lent or burning, timed means endless by the clock but not by the level.
  const bool is_free = IsTemporary() || IsBurning(), is_timed = IsInfinity() && !IsInfinityAtLevel();
  ShowCounter(booster, is_free);
  GetChild(Owner(), "burning_free_plate").SetActive(is_free);
  if (SceneObject* mark = FindChild(Owner(), SIGNS + std::string("mark_icon")))
    mark->SetActive(is_selected && !is_timed && !is_free);
  GetChild(Owner(), SIGNS + std::string("plus_icon")).SetActive(CanBuy());
  GetChild(Owner(), "slot/container/frontplate_adv").SetActive(false);

  const bool interactive = !is_free && !is_timed;
  // Free and timed boosters come along anyway, so their toggle is held on without touching
  // is_selected. A plain one that has run out loses its selection here.
  if (!interactive) UIExtensions::SetOnSilent(*toggle, true);
  else if (booster.amount <= 0 && !IsInfinity()) SetSelection(false);
  GetChild(Owner(), "slot/container/frontplate_on").SetActive(!is_free && toggle->IsOn());
  GetChild(Owner(), "slot/container/image_burning").SetActive(is_free);
  // A booster that the level makes endless can be switched on by hand, but not off again.
  toggle->interactable = interactive && !(IsInfinityAtLevel() && is_selected);
}

void UIBoosterItem::ShowCounter(const M3Booster& booster, bool is_free) {
  SceneObject& counter = GetChild(Owner(), SIGNS + std::string("counter_backplate"));
  // The number gives way once the booster is selected. With 3 in stock an unselected plain slot
  // shows 3, and a selected one shows the mark instead.
  counter.SetActive(!is_selected && booster.amount > 0 && !is_free && !IsInfinity());
  UIExtensions::SetNumIfChanged(GetChild<Label>(counter, "text_counter"), std::int32_t(booster.amount));

  SceneObject& timer_plate = GetChild(Owner(), "infinity_counter_backplate");
  const bool is_timed = IsInfinity() && !IsInfinityAtLevel();
  timer_plate.SetActive(is_timed);
  // The stock is not null here: a booster that is endless, but not by the level, can only be so
  // through infinity_stock.
  if (is_timed) GetChild<Label>(timer_plate, "text_counter").text = fmt::FmtInterval(infinity_stock->GetTimeLeft(id));
}

void UIBoosterItem::OnInteractiveToggle(bool is_on) {
  // The new toggle state is ignored; UpdateView switches the toggle back off because the amount is
  // 0 or less.
  if (CanBuy()) return UpdateView();  // stub: the window that sells boosters
  SetSelection(is_on);
  UpdateView();
}

void UIBoosterItem::Show() {
  if (booster_slot_animator) booster_slot_animator->SetTrigger("open");
  if (auto* animator = GetChild(Owner(), "infinity_counter_backplate").Get<Animator>()) animator->SetTrigger("open");
}

void UIBoosterItem::Clean() {
  // The routine goes first, then the pointers. From here on GetBooster gives None and UpdateView
  // does nothing.
  flashing.Stop();
  boosters = nullptr;
  toggle = nullptr;
}

Task<void> UIBoosterItem::DoFlashAnim(Ref<Animator> animator) {
  co_await Seconds{0.5f};
  while (animator) {
    while (animator && !animator->IsIn("opened")) co_await NextFrame{};
    // The animator may have gone during the wait above, hence the second test. A slot opened at
    // 0.3 s flashes at about 0.5 s and again at about 6 s.
    if (animator) animator->SetTrigger("flash");
    co_await Seconds{5.5f};
  }
}

UIHorizontalBoosters::UIHorizontalBoosters(SceneObject& panel) {
  panel.SetActive(true);
  for (int i = 1; i <= COUNT_START_BOOSTERS; ++i)
    items.push_back(&GetChild(panel, Format("slot_base_0{0}/booster_slot", {i})).GetOrAdd<UIBoosterItem>());
}

void UIHorizontalBoosters::ShowBoosters(const M3GameSession& game, M3Boosters& boosters, const InfinityStock* infinity_stock) {
  const auto& available = *game.boosters.available;
  auto opening = std::make_unique<SequentialNode>();
  // With 2 ids for 3 slots the last slot stays uninitialised: its id is 0 and it counts as locked.
  for (std::size_t i = 0; i < std::min(items.size(), available.size()); ++i) {
    const Ref<UIBoosterItem> item = items[i];
    item->Init(game, boosters, available[i], infinity_stock);
    opening->addChild(MakeNode<SysScript::DelegateExecOnce>([item] {
      if (item) item->Show();
    }));
    // The next slot opens when this animator reports the event; without an animator there is no
    // wait between them.
    if (auto* animator = item->Owner().Parent()->Get<Animator>())
      opening->addChild(MakeNode<SysScript::DelegateWaitAnimEvent>(*animator, "start_next_slot"));
  }
  script.Add(std::move(opening));
}

void UIHorizontalBoosters::Update() {
  for (const Ref<UIBoosterItem>& item : items) item->UpdateView();
}

std::vector<std::uint32_t> UIHorizontalBoosters::GetSelectedItems() const {
  std::vector<std::uint32_t> ids;
  for (const Ref<UIBoosterItem>& item : items)
    if (item->id != 0 && !item->IsLocked() && item->IsSelected()) ids.push_back(item->IsBurning() ? item->burning_id : item->id);
  return ids;
}

std::vector<std::uint32_t> UIHorizontalBoosters::GetSelectedSimpleItems() const {
  std::vector<std::uint32_t> ids;
  for (const Ref<UIBoosterItem>& item : items)
    if (item->id != 0 && item->IsSelected() && item->IsSimple()) ids.push_back(item->id);
  return ids;
}

void UIHorizontalBoosters::Activate(const M3Booster& booster) {
  // Matches the plain id or the burning one. IsSelected holds for whatever is not plain, so what
  // gets switched here is a plain booster with stock.
  for (const Ref<UIBoosterItem>& item : items)
    if (item->CanSelect() && !item->IsSelected() && (item->id == booster.conf->id || item->burning_id == booster.conf->id))
      item->SetSelection(true);
}

void UIHorizontalBoosters::ActivateAll() {
  for (const Ref<UIBoosterItem>& item : items)
    if (item->CanSelect() && !item->IsSelected()) item->SetSelection(true);
}

void UIHorizontalBoosters::Clean() {
  // Stopped before the slots are cleaned, so that no pending step opens a slot afterwards.
  script.Stop();
  for (const Ref<UIBoosterItem>& item : items)
    if (item) item->Clean();
}

}  // namespace game
