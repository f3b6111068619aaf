#include "ui/windows/ui_background_tint.h"

#include <utility>

#include "assets/assets.h"
#include "common/object_tree.h"
#include "engine/canvas/button.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/active_window.h"

namespace game {

void UIBackgroundClickHandler::OnCreated() {
  AsComponent<Button>(Owner()).on_click.AddAuthored([this] { OnClick(); });
}

void UIBackgroundClickHandler::OnClick() {
  UI::OnBackgroundClicked();
}

UIBackgroundTint& UIBackgroundTint::Create(SceneObject& parent) {
  SceneObject& object = *Assets::Request("ui/exclusive_ui_bg");
  object.SetParent(&parent, Keep::Local);
  SceneObject& copy = CloneTpl(object);  // before it becomes the tint
  auto& tint = AddComponentOnce<UIBackgroundTint>(object);

  copy.SetName("exclusive_ui_bg_crossfade");
  tint.crossfade = &copy;
  tint.crossfade_image = &AsComponent<Image>(copy);
  tint.crossfade_canvas = &AsComponent<Canvas>(copy);
  tint.crossfade_canvas->SetCamera(UI::camera.Get());
  AsComponent<Animator>(copy).SetEnabled(false);
  copy.SetActive(false);
  UIExtensions::EnableUIInput(*tint.crossfade_canvas, false);
  return tint;
}

void UIBackgroundTint::OnCreated() {
  animator = &AsComponent<Animator>(Owner());
  canvas = &AsComponent<Canvas>(Owner());
  image = &AsComponent<Image>(Owner());
  canvas->SetCamera(UI::camera.Get());
  canvas->sorting_layer = UIMeta::DEFAULT_HUD_LAYER;
  helper = &AddComponentOnce<UIAnimHelper>(Owner());
}

void UIBackgroundTint::AttachTo(UIWindowBase& ui) {
  if (is_active) {
    if (in_transition)
      Put(*canvas, PlaceUnder(ui));
    else if (last_attached_ui != &ui)
      SetupCrossfade();
  }
  Show(true, &ui).Forget();
}

Task<void> UIBackgroundTint::Show(bool active, Ref<UIWindowBase> ui) {
  if (active) last_attached_ui = ui;
  if (active && is_active) co_return;
  // Windows may come and go while it waits; only the latest has a say.
  struct Transition {
    Ref<UIBackgroundTint> tint;
    int number;
    bool IsLatest() const { return tint && tint->latest_transition == number; }
    ~Transition() {
      if (IsLatest()) tint->in_transition = false;
    }
  } transition{this, ++latest_transition};
  if (!active) {
    Disappear();
    co_return;
  }
  is_active = in_transition = true;
  const Ref<UIBackgroundTint> self = this;
  co_await Until{[self] { return !self || !self->helper || self->IsFading() || !self->helper->IsPlayingAnything(); }};
  if (!transition.IsLatest() || !in_transition || !canvas) co_return;
  if (!last_attached_ui || !UI::GetActiveWindow(*last_attached_ui)) co_return;
  Put(*canvas, PlaceUnder(*last_attached_ui));
  Appear();
}

bool UIBackgroundTint::IsFading() const {
  return Owner().IsActiveSelf() && animator->IsIn(ClipDisappear);
}

// A tint that was fading turns round from where it stands: else the house would light up between two windows.
void UIBackgroundTint::Appear() {
  const float alpha = IsFading() ? image->color.a : 0;
  Owner().SetActive(true);
  helper->Play(ClipAppear);
  if (alpha > 0) animator->Advance(0.01f);  // only now its own alpha counts
  for (int i = 0; i < 20 && image->color.a < alpha; ++i) animator->Advance(0.01f);
  if (!std::exchange(pending_crossfade, false)) return;
  helper->animator->Advance(0.001f);  // the low alpha that it starts with must show in this frame
  crossfade->SetActive(true);
  UpdateCrossfade();
}

void UIBackgroundTint::Disappear() {
  is_active = in_transition = false;
  crossfade->SetActive(false);
  if (!Owner().IsActiveSelf() || helper->IsPlayingAnything()) return;
  last_attached_ui = nullptr;
  UIAnimHelper::Clip fade = ClipDisappear;
  fade.blocks_ui = false;  // what comes to light can be tapped
  helper->PlayThenDo(fade, [this] {
    if (!is_active) Disable();
  });
}

void UIBackgroundTint::Disable() {
  Owner().SetActive(false);
}

// A tint that no window wants lets taps through, and goes unless the next window comes soon.
void UIBackgroundTint::Update() {
  const UI::ActiveWindow* top = UI::FindTopActiveWindowWithTint();
  const bool is_wanted = top && top->meta.has_background_tint() && (top->wnd || top->state == UI::Loading);
  image->takes_pointer = is_wanted;
  if (is_wanted)
    idle_seconds = 0;
  else if ((idle_seconds += Scenes::Get().clock.delta) > LONGEST_IDLE_TIME && !helper->IsBusy())
    Hide();
}

UIBackgroundTint::Depth UIBackgroundTint::PlaceUnder(const UIWindowBase& ui) {
  const Canvas& above = AsComponent<Canvas>(ui.Owner());
  return {SortingOrderFromTarget(above.order), above.sorting_layer};
}

void UIBackgroundTint::Put(Canvas& canvas, const Depth& place) {
  canvas.order = place.order;
  canvas.sorting_layer = place.layer;
}

void UIBackgroundTint::SetupCrossfade() {
  Put(*crossfade_canvas, {canvas->order, canvas->sorting_layer});
  is_active = false;
  pending_crossfade = true;
}

void UIBackgroundTint::UpdateCrossfade() {
  if (crossfade && crossfade->IsActive() && !pending_crossfade) SetCrossfadeAlpha(CrossfadeAlpha(image->color.a));
}

// CrossfadeAlpha returns the alpha of a layer which, below one of the given alpha, covers with it like a single one of
// 0.9.
float UIBackgroundTint::CrossfadeAlpha(float src_alpha) {
  constexpr float k = 1 / (1 - 0.9f);
  return src_alpha > 0.99f ? 0 : (src_alpha * k - k + 1) / ((src_alpha - 1) * k);
}

void UIBackgroundTint::SetCrossfadeAlpha(float cfa) {
  crossfade_image->color.a = cfa;
}

}  // namespace game
