/*
 * Runs the HUD over an event's place from its opening until the player leaves. Open passes the
 * event in through the init callback, Start builds the panels from it, and InitState picks the
 * piece that the marker points at. ShowTask, HideTask and UpdateDecors then move the marker and
 * the bar on as decor is won. Leaving goes through LeavePlace, which closes the place and returns
 * the event to idle. base_gvnt has to be set before Start, and the bar's methods work only after
 * it.
 */
#include "events/location/ui_gvnt_location_hud.h"

#include "common/g.h"
#include "competitions/tournaments/hud/tmnt_button.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/location/ui_gvnt_location.h"
#include "events/windows/gvnt_windows.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory.h"
#include "progression/lives/lives_counter_view.h"
#include "records/events/rewards.h"
#include "save/configs.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr int LOCATION_HUD_ORDER = 999;
constexpr const char* TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim";
constexpr const char* TASK_SLOT = "task_slot";
// Looked up inside TASK_SLOT, not from the window's root.
constexpr const char* TASK_ICON = "task_anim/task_btn/image/icon_slot";

// IsThere doesn't count a HUD that is closing: it leaves room for the next.
bool IsThere() {
  // Loading counts too, because OpenAsync takes time: two calls in quick succession would
  // otherwise bring two HUDs.
  return UI::Exists<UIGvntLocationHud>(UI::Loading | UI::Open);
}

}  // namespace

// At home the event's HUD would wait for the house's to go, which stays hidden as long as anything waits.
void UIGvntLocationHud::Open(const ConfUI& conf, GvntBase& gvnt, bool with_anim) {
  if (IsThere() || !G::self->idle_mode->IsUIModeGvnt()) return;
  // The callback keeps a bare pointer to the event, so the event has to outlive the loading and
  // the HUD itself.
  const auto init = [gvnt = &gvnt, with_anim](UIWindowBase& window) {
    auto& hud = dynamic_cast<UIGvntLocationHud&>(window);
    hud.base_gvnt = gvnt;
    hud.with_anim = with_anim;
  };
  UI::OpenAsync(conf, {.init = init}).Forget();
}

void UIGvntLocationHud::Show(const GvntBase& gvnt, bool with_anim) {
  if (IsThere()) return;
  // The hub is asked by type, so whichever event of that type is available now takes the place of
  // the one passed in.
  const GvntBase* const current = gvnt.hub.FindAvailable(gvnt.info.type);
  (current ? *current : gvnt).ui_actions.LocationHud(with_anim);  // it leads home also from an event that is gone
}

void UIGvntLocationHud::Start() {
  // The window loads asynchronously, so the mode that Open checked may have changed by now.
  // started is still false on this way out, which makes OnClose lead the player home.
  if (!G::self->idle_mode->IsUIModeGvnt()) return CloseSelf();
  // The cast to a reference throws for an event without a place. InitProgress reads gvnt_ln, so
  // this has to come before it.
  gvnt_ln = &dynamic_cast<IGvntWithLocation&>(*base_gvnt);
  levels_manager = base_gvnt->hub.m3_levels;
  AsComponent<Canvas>(Owner()).order = LOCATION_HUD_ORDER;
  Part("ui_safe_area/back_btn_anchor/back_btn_anim/back_btn_img").OnPress([this] { BackToMainLocation(); });
  InitState();
  InitTopPanel();
  InitProgress();
  cont_left_icon_tmp = Part("ui_safe_area/left_panel_anchor/left_panel_anim/icon_anchor_01");
  cont_left_icon_tmp->SetActive(false);
  TmntButton::AddHighSocietyIcon(*this);
  const Place play = Part("ui_safe_area/play_btn_anchor/play_btn_anim");
  play_button = std::make_unique<BtnPlayNextLevel>(play, *levels_manager, OnNextLevel, true);
  InitTask();
  fly_vfx = Part("fly_vfx");
  start_finish_vfx = Part("start_finish_vfx");
  for (const Ref<SceneObject>& effect : {fly_vfx, start_finish_vfx}) effect->SetActive(false);
  levels_manager->GetMainSequence()->conductor.ResetAmountLevelsInRow();
  // With new decor to show, the marker and the bar wait for ShowTask and the ShowAnim methods;
  // otherwise this routine brings both in by itself.
  if (!with_anim) StartRoutine(StartAnimation(this));
  // Set last: until then Update does nothing, and OnClose takes the window for one that has
  // failed.
  started = true;
}

// The first piece that the player doesn't have.
void UIGvntLocationHud::InitState() {
  const GvntHub& hub = base_gvnt->hub;
  const auto& mansion = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt);
  // Cleared first, so that it stays null when the player has every piece. With A owned and B and C
  // missing, the loop takes B, and the check of next_decor then passes over C.
  next_decor = nullptr;
  for (const ItemAmount& item : GvntExtensions::GetGvntLocationDecors(mansion, *hub.configs))
    if (!next_decor && !hub.inventory->Has(item.proto_id, 1))
      next_decor = hub.configs->Find<ProtoGvntLocationDecor>(item.proto_id);
}

void UIGvntLocationHud::InitTopPanel() {
  const Place top = Part(TOP_PANEL);
  InitLivesCounter(top["top_panel_layout/life_counter/time_counter"]);
  InitMoneyCounter(top["top_panel_layout/coins_counter/plate"]);
  const Place timer = top["btn_anchor/timer_counter"];
  timer.Show();
  GvntWindows::ShowTimeLeft(timer["counter/plate/text_counter"], *base_gvnt);
  const Place help = top["btn_anchor/help_btn"];
  help.Show();
  help.OnPress([this] { base_gvnt->ui_actions.Info(); });
}

void UIGvntLocationHud::InitProgress() {
  const Place bar = Part(TOP_PANEL)["top_panel_layout/progressbar_anim"];
  gvnt_progress = std::make_unique<UIGvntProgress>(
      base_gvnt->progress(), *base_gvnt->hub.configs,
      UIGvntProgress::Layout{bar, Part("toolltip_gift"), "text_progress", gvnt_ln->GetGiftPaths(), ""});
}

void UIGvntLocationHud::InitTask() {
  const Place slot = Part(TASK_SLOT);
  slot["task_anim/task_btn"].OnPress([this] { OnClickTask(); });
  auto& animator = slot.As<Animator>();
  animator.SetTrigger("closed");
  // PlaceTask puts this size back before it draws, so each icon is fitted into the same box and
  // not into whatever the last one left.
  default_size_delta = slot[TASK_ICON].As<RectTransform>().SizeDelta();
  StartRoutine(ShakeTask(&animator));
}

// Shakes the marker every five seconds while it is open. The animator may be gone after the wait,
// so it is checked again before use, and the loop ends with it.
Task<void> UIGvntLocationHud::ShakeTask(Ref<Animator> task) {
  while (task) {
    co_await Seconds(5);
    if (task && task->CurrentTag() == NameHash("opened")) task->SetTrigger("shake");
  }
}

// The marker comes after half a second, and the bar and its boxes follow once it is placed.
Task<void> UIGvntLocationHud::StartAnimation(Ref<UIGvntLocationHud> hud) {
  co_await PlaceTaskLater(hud, 0.5f);
  hud->gvnt_progress->UpdateProgress();
  hud->gvnt_progress->UpdateBoxes({.show_next_reward = true});
}

Task<void> UIGvntLocationHud::PlaceTaskLater(Ref<UIGvntLocationHud> hud, float delay) {
  co_await Seconds(delay);
  hud->PlaceTask();
}

// PlaceTask puts the task beside the piece's object in the open location.
void UIGvntLocationHud::PlaceTask() {
  const Place slot = FindPart(TASK_SLOT);
  // With no piece left to win, or no slot in the window, nothing is drawn or moved.
  if (!next_decor || !slot) return;
  const Place icon = slot[TASK_ICON];
  icon->Get<RectTransform>()->SetSizeDelta(default_size_delta);
  icon.Draw(next_decor->icon, SpriteFit::FitInto);
  auto& animator = slot.As<Animator>();
  animator.Play("open");

  // UI::Any finds the place's window in whatever state it is. Without the window, a listed object
  // or a match for its path, target is null and the marker is placed from a default Vec2 plus the
  // offsets.
  auto* const location = UI::Find<UIGvntLocation>(UI::Any);
  const Place target = location && !next_decor->list.empty()
                           ? location->GetRootSceneObject().Find(next_decor->list.front().path)
                           : nullptr;
  // An object at (100, 40) with marker offsets of -20 and 60 puts the marker at (80, 100).
  const Vec2 place = target ? target->Get<RectTransform>()->AnchoredPosition() : Vec2();
  slot->Get<RectTransform>()->SetAnchoredPosition(place +
                                                  Vec2{next_decor->marker_x_offset, next_decor->marker_y_offset});
}

// The next piece is looked up again, since the inventory may have grown since Start; the marker
// follows 0.2 seconds later.
void UIGvntLocationHud::ShowTask() {
  InitState();
  StartRoutine(PlaceTaskLater(this, 0.2f));
}

// OnClose calls this as well, even when Start has not built the HUD, so a missing slot is
// tolerated.
void UIGvntLocationHud::HideTask() {
  if (const Place slot = FindPart(TASK_SLOT)) slot.As<Animator>().SetTrigger("cancel");
}

// Brings the bar, the boxes and the marker up to date at once, without the delay of ShowTask.
// InitState has to run before PlaceTask, which draws next_decor.
void UIGvntLocationHud::UpdateDecors() {
  gvnt_progress->UpdateProgress();
  gvnt_progress->UpdateBoxes({.show_next_reward = true});
  InitState();
  PlaceTask();
}

void UIGvntLocationHud::OnClickTask() {
  if (GvntExtensions::IsSpecialShopMode(*base_gvnt))
    base_gvnt->ui_actions.SpecialShop();
  else
    base_gvnt->ui_actions.Remind();
}

void UIGvntLocationHud::BackToMainLocation() {
  CloseSelf();
  LeavePlace();
}

// The event is cast anew here and gvnt_ln is not used, because OnClose can come this way before
// Start has set it.
void UIGvntLocationHud::LeavePlace() {
  UI::Close<UIGvntLocation>();
  dynamic_cast<IGvntWithLocation&>(*base_gvnt).ReturnToIdle();
}

void UIGvntLocationHud::Update() {
  if (!started) return;
  CheckNewClubGifts();
  CheckBankMarketingActions(false);
  CheckActivities();
}

// The event's field opens over the place before its HUD has come.
bool UIGvntLocationHud::OnAndroidBack() {
  if (UI::HaveOpenWindowOrDialog()) return false;
  BackToMainLocation();
  return true;
}

void UIGvntLocationHud::OnClose() {
  if (!started && base_gvnt) LeavePlace();  // it has failed, and nothing else leads home
  // The bar is missing when Start closed the window early.
  if (gvnt_progress) gvnt_progress->Dispose();
  HideTask();
  UIHudElements::OnClose();
}

void UIGvntLocationHud::HandleLanguageChange() {
  SetupLivesCounterMaxLabel();
  money_counter->ForceRefresh();
}

}  // namespace game
