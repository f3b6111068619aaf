/*
 * Pops a label up at a point of the world, lets it rise and fade, and gives it back to the pool.
 * Create borrows an entity, picks the child label for the style and starts a timeline; Update then
 * drives the timeline and releases the entity when it has run out. The screen point is taken once,
 * at the start, so the text keeps its place on the screen while the camera moves.
 */
#include "ui/texts/f_text.h"

#include "engine/base/error.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "ui/ui.h"

namespace game {

FText& FText::Create(std::string text, Vec3 position, EnumFTextStyle style, float time_scale) {
  FText& floating = Entity::Reuse<FText>("floating_text");
  floating.Owner().SetParent(UI::flight_reward.Get(), Keep::Local);
  floating.style = style;
  floating.screen_pos = UI::camera->WorldToScreen(position);
  floating.label = SelectCachedChildLabel(floating.Owner(), style);
  if (!floating.label) {
    // Goes back to the pool before the throw, or the entity would stay lent out with nothing to
    // end it.
    Entity::Release(&floating);
    throw Error("The floating text has no label for style " + std::to_string(int(style)));
  }
  floating.label->text = std::move(text);
  floating.Float(time_scale);
  return floating;
}

std::string_view FText::GetStyleName(EnumFTextStyle style) {
  switch (style) {
    case EnumFTextStyle::HIT: return "txt_hit";
    case EnumFTextStyle::CRITICAL_HIT: return "txt_critical_hit";
    default: return "";
  }
}

void FText::FillLabelCache(const SceneObject& root) {
  for (const EnumFTextStyle style : {EnumFTextStyle::HIT, EnumFTextStyle::CRITICAL_HIT})
    for (int i = 0; i < root.ChildCount(); ++i)
      if (root.Child(i).Name() == GetStyleName(style)) label_cache.emplace_back(style, i);
}

Label* FText::SelectCachedChildLabel(SceneObject& root, EnumFTextStyle style) {
  // The indices found in the first entity serve all later ones, so each needs the same order of
  // children.
  if (label_cache.empty()) FillLabelCache(root);
  Label* selected = nullptr;
  for (const auto& [shown, index] : label_cache) {
    root.Child(index).SetActive(shown == style);
    if (shown == style) selected = root.Child(index).Get<Label>();
  }
  return selected;
}

Label* FText::SelectChildLabel(SceneObject& root, EnumFTextStyle style) {
  SetActiveAllChildren(root, false);
  SceneObject* child = style == EnumFTextStyle::NONE ? nullptr : root.Find(GetStyleName(style));
  if (!child) return nullptr;
  child->SetActive(true);
  return child->Get<Label>();
}

void FText::Float(float time_scale) {
  // Only the fade follows time_scale. A critical hit fades from 0.45 s to 1.0 s at scale 1; a
  // plain hit at scale 2 fades from 0.15 s to 0.425 s.
  const float hold = style == EnumFTextStyle::CRITICAL_HIT ? 0.3f : 0;
  flow.emplace();
  flow->Add(0, APPEAR_TIME, Easing::QuadraticEaseOut, [this](float t) { TweenAppear(t); });
  flow->Add(APPEAR_TIME + hold, DISAPPEAR_TIME / time_scale, Easing::QuadraticEaseIn,
            [this](float t) { TweenDisappear(t); });
  TweenAppear(0);
}

void FText::Update() {
  if (!flow) return;
  flow->Tick(Scenes::Get().clock.delta);
  if (!flow->IsRunning()) TweenComplete();
}

void FText::Show(float height, float scale, float alpha) {
  Transform& place = Placement();
  place.SetPosition(UI::camera->ScreenToWorld(screen_pos));
  // The height is added in the parent's units, after the world position is set, and z is flattened
  // to 0.
  place.SetLocalPosition({place.LocalPosition().x, place.LocalPosition().y + height, 0});
  place.SetLocalScale(Vec3::One() * scale);
  label->color.a = alpha;
}

void FText::OnReuse() {
  screen_pos = {};
  style = EnumFTextStyle::NONE;
  label = nullptr;
  flow.reset();
}

}  // namespace game
