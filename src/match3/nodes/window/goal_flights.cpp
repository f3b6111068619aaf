// Flights of collected pieces to their goals' counters.
#include <cmath>
#include <optional>

#include "engine/base/easing.h"
#include "engine/base/random.h"
#include "engine/canvas/image.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/nodes/window/conf_arc.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/view/board_layers.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_m3.h"
#include "records/match3/script_kinds_enums.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr int SHADOW_BELOW = 2000;

SceneObject& CloneShadow(const SceneObject& shadow, VFX& under) {
  SceneObject& copy = shadow.Clone(&under.Owner());
  copy.SetName("shadow");
  SetLayerRecursive(copy, under.Owner().Layer());
  return copy;
}

Ref<Sprite> PictureOf(const VFX& vfx) {
  if (const auto* sprite = GetFirstComponent<SpriteRenderer>(vfx.Owner())) return sprite->sprite;
  const auto* image = GetFirstComponent<Image>(vfx.Owner());
  return image ? image->sprite : nullptr;
}

// DrawShadow gives the shadow the shape of what it lies under.
SpriteRenderer* DrawShadow(SceneObject& shadow, VFX& vfx) {
  auto* renderer = GetFirstComponent<SpriteRenderer>(shadow);
  const auto* icon = GetFirstComponent<SpriteRenderer>(vfx.Owner());
  shadow.transform.SetLocalScale(Vec3::One());
  shadow.transform.SetLocalPosition({});
  if (renderer) {
    renderer->sprite = PictureOf(vfx);
    renderer->sorting_layer = BoardLayers::HUD_LAYER;
    renderer->order = (icon ? icon->order : 0) - SHADOW_BELOW;
  }
  shadow.SetActive(true);
  return renderer;
}

// The icon rides on the animation of its collection until that lets go of it, and then flies an arc to the target.
class GoalFlight {
 public:
  GoalFlight(VFX& vfx, VFX& vfx2, M3GoalAnimType anim_type, Vec3 target_pos, float duration, TweenFuncType ease_func,
             bool copy_scale, bool need_add_shadow)
      : vfx(&vfx),
        vfx2(&vfx2),
        target_pos(target_pos),
        duration(duration),
        easing(EasingOf(int(ease_func))),
        copy_scale(copy_scale),
        start_pos(vfx.Placement().LocalPosition()),
        total_time(Scenes::Get().clock.delta),
        place_on_panel(FindOnPanel(target_pos)) {
    // Another flight on the same animation takes over its events.
    auto& events = vfx2.Owner().GetOrAdd<AnimationEventListner>().on_event;
    events.Clear();
    blend_time = events.Subscribe([this](const std::string& name) {
      if (name == "BlendTime") LetGo();
    });
    if (anim_type == M3GoalAnimType::REPLACE)
      vfx2.Placement().SetLocalScale(Vec3::One() * (1 + Random::Shared().Value()));
    if (need_add_shadow) AddShadow();
  }
  GoalFlight(const GoalFlight&) = delete;

  // Step tells whether the flight has arrived.
  bool Step() {
    if (!vfx || !vfx2) return true;
    const Transform& chip = Place(vfx2->Owner())["chip"]->transform;
    if (shadow && template_shadow)
      shadow->OwnMaterial().SetVector("_Offset", template_shadow->SharedMaterial().GetVector("_Offset"));
    if (copy_scale && !end_anim) vfx->Placement().SetLocalScale(chip.LocalScale());
    if (follow) CheckAnimationEnd();
    if (follow) {
      const Vec3 ride = chip.Position();
      vfx->Placement().SetLocalPosition(start_pos + Vec3{ride.XY()});
      return false;
    }
    total_time += Scenes::Get().clock.delta;
    if (place_on_panel) arc.pos4 = UI::camera->ViewportToWorld(*place_on_panel) - start_pos;
    const bool arrived = total_time >= duration;
    vfx->Placement().SetLocalPosition(start_pos + (arrived ? arc.pos4 : arc.Point(Ease(easing, total_time, duration))));
    return arrived;
  }

 private:
  void AddShadow() {
    const SceneObject* of_animation = Place(vfx2->Owner()).Find("chip/shadow");
    const Place own = Place(vfx->Owner()).Find("shadow");
    if (!of_animation) {
      if (own) own.Hide();
      return;
    }
    shadow = DrawShadow(own ? own : Place(CloneShadow(*of_animation, *vfx)), *vfx);
    template_shadow = GetFirstComponent<SpriteRenderer>(*of_animation);
  }

  // An animation that has ended stands at its start again, as it does in its first frame.
  void CheckAnimationEnd() {
    if (vfx2->anim && vfx2->anim->NormalizedTime() > 0) return;
    if (started) {
      end_anim = true;
      LetGo();
    }
    started = true;
  }

  // Counters keep their place in the window while the board changes its size. A barrier's goal lies on the board.
  static std::optional<Vec3> FindOnPanel(Vec3 target) {
    const UICell* cell = UIM3::GetInputCell(target.XY());
    if (cell && UIM3::active && UIM3::active->m3->IsInActiveZone(cell->m3_pos)) return std::nullopt;
    return UI::camera->WorldToViewport(target);
  }

  void LetGo() {
    if (!follow || !vfx) return;
    follow = false;
    arc.pos1 = vfx->Placement().LocalPosition() - start_pos;
    arc.pos2 = arc.pos1 + Vec3{-0.25f, -0.55f, 0};
    arc.pos4 = target_pos - start_pos;
    const Vec3 way = arc.pos4 - arc.pos2;
    arc.pos3 = arc.pos2 + Vec3{0, -3, 0};
    if (way.Length() > 0.00001f) arc.pos3 += way * 0.25f;
  }

  const Ref<VFX> vfx, vfx2;
  const Vec3 target_pos;
  const float duration;
  const Easing easing;
  const bool copy_scale;
  const Vec3 start_pos;  // all places on the way count from here
  float total_time;
  const std::optional<Vec3> place_on_panel;  // in the window; none for a goal on the board
  bool follow = true, started = false, end_anim = false;
  ConfArc arc;
  Ref<SpriteRenderer> shadow, template_shadow;
  Subscription blend_time;
};

Wait<> Script_M3UIVFXFlyToGoal(VFX* vfx, VFX* vfx2, M3GoalAnimType anim_type, Vec3 target_pos, float duration,
                               TweenFuncType ease_func, bool copy_scale, bool need_add_shadow) {
  if (!vfx || !vfx2) co_return;
  GoalFlight flight(*vfx, *vfx2, anim_type, target_pos, duration, ease_func, copy_scale, need_add_shadow);
  while (!flight.Step()) co_await NextTick{};
}

void Script_M3UIVFXDrawGoalShadow(VFX& vfx) {
  Place shadow = Place(vfx.Owner()).Find("shadow");
  if (!shadow) {
    const Place animation = Assets::Request("effects/m3/chip_flight_vfx");
    if (const SceneObject* found = animation.Find("chip/shadow")) shadow = &CloneShadow(*found, vfx);
    Assets::Release(animation);
  }
  if (shadow) DrawShadow(shadow, vfx);
}

// Farther flights last longer, but not in proportion.
float Script_M3UIVFXGetDurationFlyToGoal(Vec3 start_pos, Vec3 target_pos) {
  const float dx = target_pos.x - start_pos.x, dy = target_pos.y - start_pos.y;
  const float distance = std::sqrt(dx * dx + dy * dy + 2500) - 50;
  return 0.1f * (std::nearbyint(distance * 100) / 100) + 0.35f;
}

// VFXDrawGoalIcon draws the collected object, or else the goal if the object has no picture.
void Script_VFXDrawGoalIcon(UIM3& ui, VFX& vfx, std::uint32_t goal_id, std::uint32_t obj_id) {
  Sprite* sprite = obj_id == 0 ? nullptr : UIM3::GetGoalSprite(obj_id, *ui.configs, false);
  if (!sprite) sprite = UIM3::GetGoalSprite(goal_id, *ui.configs, true);
  game::GetChild<SpriteRenderer>(vfx.Owner()).sprite = sprite;
}

}  // namespace

const NativeList& GoalFlightNatives() {
  static const NativeList natives{
      Fn("VFXDrawGoalIcon", Script_VFXDrawGoalIcon, {"ui", "vfx", "goal_id", "obj_id"}, 0),
      Fn("M3UIVFXFlyToGoal", Script_M3UIVFXFlyToGoal,
         {"vfx", "vfx2", "anim_type", "target_pos", "duration", "ease_func", "copy_scale", "need_add_shadow"},
         TweenFuncType::Linear, true, true),
      Fn("M3UIVFXGetDurationFlyToGoal", Script_M3UIVFXGetDurationFlyToGoal, {"start_pos", "target_pos"}),
      Fn("M3UIVFXDrawGoalShadow", Script_M3UIVFXDrawGoalShadow, {"vfx"}),
  };
  return natives;
}

}  // namespace game
