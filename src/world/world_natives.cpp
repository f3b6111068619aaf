#include "world/world_natives.h"

#include "common/g.h"
#include "engine/input/event_system.h"
#include "engine/scene/layers.h"
#include "ui/natives/scene_natives.h"
#include "world/camera/idle_camera_control.h"
#include "world/characters/behaviour/base_ai.h"
#include "world/characters/character.h"
#include "world/decor/decor_replacement_monitor.h"
#include "world/festival/festival_square_monitor.h"
#include "world/festival/festive_replacement_monitor.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/wardrobe/clothing_replacement_monitor.h"

namespace game {
namespace {

Undo Script_TutorialTapThroughTemp(SceneObject& target) {
  const WorldScene* world = G::self->location_context->world.get();
  auto* eye = world ? world->camera->Get<ColliderRaycaster>() : nullptr;
  return eye ? TapThroughTo(target, *eye) : Undo();
}

SceneObject* Script_UIGetCurrentLocation() {
  const WorldSceneContext& context = *G::self->location_context;
  if (!context.HasLocations()) throw Error("No location is loaded");
  return &context.current_location()->Owner();
}

EnumCameraBoundsStage Script_CameraBoundsGetCurrentStage() {
  return IdleCameraControl::current_stage();
}

bool Script_CheckRecentStoryProgress() {
  return G::self->idle_mode->has_new_quest_progress();
}

std::int32_t Script_UIIdleHudGetSpecialOfferIconsCount() {
  return UIIdleHud::special_offer_icons_count;
}

std::int32_t Script_UIIdleHudGetLeftIconsCount() {
  const UIHudElements* const hud = UI::Find<UIHudElements>();
  return hud ? hud->GetLeftIconsCount() : 0;
}

// OpenSelection opens the choice as if the player had asked for it.
template <auto monitor>
void OpenSelection(SceneObject* target) {
  if (!target || !G::self->idle_mode) return;
  if (const auto& chooser = (*G::self->idle_mode).*monitor) chooser->OpenUIShop(*target);
}

BaseAI* AgentOf(Object* component) {
  return component ? SceneObjectOf(*component).Get<BaseAI>() : nullptr;
}

void Script_ScriptStart(Object& agent, ScriptFunction script) {
  BaseAI* ai = AgentOf(&agent);
  if (!ai) throw Error(SceneObjectOf(agent).Path() + " runs no scripts");
  ai->StartScript(std::move(script));
}

Wait<> Script_AnimEventWait(Object* agent, std::string name) {
  for (const Ref<BaseAI> ai = AgentOf(agent); ai; co_await NextTick{})
    if (std::ranges::find(ai->anim_events, name) != ai->anim_events.end()) co_return;
  co_await Fail{};
}

}  // namespace

Undo TapThroughTo(SceneObject& target, ColliderRaycaster& eye) {
  static const int tap_through = RenderLayer("TransparentFX");
  const unsigned mask = std::exchange(eye.event_mask, 1u << tap_through);
  const int layer = target.Layer();
  target.SetLayer(tap_through);
  return [=, eye = Ref<ColliderRaycaster>(&eye), target = Ref<SceneObject>(&target)] {
    if (eye) eye->event_mask = mask;
    if (target) target->SetLayer(layer);
  };
}

const NativeList& WorldNatives() {
  static const NativeList natives{
      Cls<Character>("Character", "Component").Creatable(),
      Fn("UIGetCurrentLocation", Script_UIGetCurrentLocation).Returns("Transform"),
      Fn("CameraBoundsGetCurrentStage", Script_CameraBoundsGetCurrentStage),
      Fn("CheckRecentStoryProgress", Script_CheckRecentStoryProgress),
      Fn("ScriptStart", Script_ScriptStart, {"agent:Component", "script"}),
      Fn("AnimEventWait", Script_AnimEventWait, {"agent:Component", "name"}),
      Fn("TutorialTapThroughTemp", Script_TutorialTapThroughTemp, {"target:Transform"}),
      Fn("UIIdleHudGetSpecialOfferIconsCount", Script_UIIdleHudGetSpecialOfferIconsCount),
      Fn("UIIdleHudGetLeftIconsCount", Script_UIIdleHudGetLeftIconsCount),
      Fn("OpenUIShop", OpenSelection<&GameModeIdle::reclothing>, {"target:Transform"}),
      Fn("OpenUIDecorSelection", OpenSelection<&GameModeIdle::redecorate>, {"target:Transform"}),
      Fn("OpenUIFestiveDecorSelection", OpenSelection<&GameModeIdle::reornament>, {"target:Transform"}),
      Fn("OpenUIFestivalSquareDecorSelection", OpenSelection<&GameModeIdle::resquare>, {"target:Transform"})};
  return natives;
}

}  // namespace game
