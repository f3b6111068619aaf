/*
 * Gives scripts access to the scene: objects and where they lie, windows, buttons, effects and
 * changes over time. Many functions take a plain Object, and SceneObjectOf leads from a component
 * or a scene object to the scene object behind it. Functions that wait look again once a tick and
 * hold what they need by Ref, type or name, since objects can go between two ticks. SceneNatives
 * at the end ties the functions to their script names, defaults and classes.
 */
#include "ui/natives/scene_natives.h"

#include <algorithm>
#include <map>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/math_utils.h"
#include "core/text/format.h"
#include "engine/base/easing.h"
#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene.h"
#include "records/match3/script_kinds_enums.h"
#include "save/configs.h"
#include "script/nodes/script_extensions.h"
#include "ui/motion/vfx.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/failures.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/ui_window_base.h"

namespace game {

// An object that is neither a component nor a scene object makes the reference cast throw
// std::bad_cast, so callers needn't test the result.
SceneObject& SceneObjectOf(Object& object) {
  auto* component = dynamic_cast<Component*>(&object);
  if (!component) return dynamic_cast<SceneObject&>(object);
  if (!component->Type()) throw Error("What a script has made itself belongs to no object of the scene");
  return component->Owner();
}

namespace {

auto& WindowTypes() {
  // The map is created on first use, so AddWindowType can be called before main, in any order of
  // the source files.
  static std::map<std::string_view, const WindowClass*> types;  // their names are literals
  return types;
}

}  // namespace

const WindowClass* FindWindowType(std::string_view name) {
  if (const WindowClass* window = WindowClass::Find(name)) return window;
  const auto found = WindowTypes().find(name);
  return found == WindowTypes().end() ? nullptr : found->second;
}

// The map keeps the name and the type by address, so both must outlive it; adding a name again
// replaces its type.
void AddWindowType(const char* name, const WindowClass& type) {
  WindowTypes()[name] = &type;
}

namespace {

Transform& PlaceOf(Object& object) {
  return SceneObjectOf(object).transform;
}

// Compares identity, and two nulls are equal. A component and its scene object are different
// objects here, though the component's transform and sceneObject are the same one.
bool EngineObject_Equals(Object* object, Object* v) {
  return object == v;
}
bool EngineObject_NotEquals(Object* object, Object* v) {
  return object != v;
}

// Stands behind sceneObject, gameObject and transform alike: what scripts get as a Transform is
// the scene object itself.
Object* Get_sceneObject(Object& object) {
  return &SceneObjectOf(object);
}
Vec3 Get_position(Object& object) {
  return PlaceOf(object).Position();
}
void Set_position(Object& object, Vec3 position) {
  PlaceOf(object).SetPosition(position);
}
Vec3 Get_localPosition(Object& object) {
  return PlaceOf(object).LocalPosition();
}
void Set_localPosition(Object& object, Vec3 position) {
  PlaceOf(object).SetLocalPosition(position);
}
Vec3 Get_localScale(Object& object) {
  return PlaceOf(object).LocalScale();
}
void Set_localScale(Object& object, Vec3 scale) {
  PlaceOf(object).SetLocalScale(scale);
}
Vec3 Get_forward(Object& object) {
  return PlaceOf(object).Forward();
}
Vec3 Get_right(Object& object) {
  return PlaceOf(object).Right();
}
Vec3 Get_up(Object& object) {
  return PlaceOf(object).Up();
}
Quat Get_rotation(Object& object) {
  return PlaceOf(object).Rotation();
}
void Set_rotation(Object& object, Quat rotation) {
  PlaceOf(object).SetRotation(rotation);
}

IScriptExtensions& ExtensionsOf(Object& object) {
  auto* agent = SceneObjectOf(object).Get<IScriptExtensions>();
  if (!agent) throw Error(SceneObjectOf(object).Path() + " runs no scripts");
  return *agent;
}
ScriptValue Component_GetExt(Object& object, std::uint32_t type_id) {
  return ExtensionsOf(object).GetExt(type_id);
}
void Component_AddExt(Object& object, const ScriptValue& ext) {
  ExtensionsOf(object).AddExt(*ext);
}

// A bone that isn't found is a failure of the call and not an error thrown. The position is read
// once and doesn't follow the bone.
OrFail<Vec3> Script_GetBonePos(Object& agent, std::string name) {
  SceneObject* bone = FindRecursive(SceneObjectOf(agent), name);
  if (!bone) return Fail{};
  return bone->transform.Position();
}
void Script_SceneObjectDestroy(SceneObject& go) {
  go.Destroy();
}
SceneObject* Script_SceneObjectFind(std::string path) {
  SceneObject* found = Scenes::Get().Find(path);
  // An object that exists but is inactive is reported as null.
  return found && found->IsActive() ? found : nullptr;
}

SceneObject* Script_FindChild(SceneObject& transform, std::string path) {
  return transform.Find(path);
}
std::vector<SceneObject*> Script_AllActiveChildren(SceneObject& transform) {
  std::vector<SceneObject*> active;
  for (int i = 0; i < transform.ChildCount(); ++i)
    if (transform.Child(i).IsActive()) active.push_back(&transform.Child(i));
  return active;
}
// Asks for the object's own flag, IsActiveSelf, where SceneObjectFind and AllActiveChildren ask
// IsActive. Null counts as inactive.
bool Script_IsActive(SceneObject* transform) {
  return transform && transform->IsActiveSelf();
}
void Script_SetActive(SceneObject& transform, bool active) {
  transform.SetActive(active);
}

SceneObject* UIWindow_FindChild(UIWindowBase& window, std::string path) {
  return FindChild(SceneObjectOf(window), path);
}
SceneObject* UIWindow_GetChild(UIWindowBase& window, std::string path) {
  SceneObject* child = UIWindow_FindChild(window, path);
  // A miss is logged but still returned as null; FindChild does the same search without the log
  // entry.
  if (!child) Log::Info("UIWindow.GetChild " + path + " in " + window.Owner().Name());
  return child;
}
Wait<SceneObject*> UIWindow_AwaitChild(UIWindowBase* waiting, std::string path, bool await_active) {
  // The step of this loop is the wait, so the window is tested again after each tick before it is
  // searched. The child is looked up anew each time, as it may be created late; a child that
  // exists but is inactive counts unless await_active is set.
  for (const Ref<UIWindowBase> window(waiting); window; co_await NextTick{}) {
    SceneObject* child = UIWindow_FindChild(*window, path);
    if (child && (!await_active || child->IsActiveSelf())) co_return child;
  }
  co_await Fail{};
  co_return nullptr;
}
// A name that stands for no window is one that isn't open.
UIWindowBase* Script_UIFind(std::string ui_type) {
  const WindowClass* type = FindWindowType(ui_type);
  return type ? UI::Find(*type) : nullptr;
}
bool Script_UIIsOpen(std::string ui_type) {
  return Script_UIFind(std::move(ui_type)) != nullptr;
}
void Script_UIOpen(std::string ui_type, std::uint32_t param_conf_id) {
  // Asks the class registry alone, so a name known just through AddWindowType can be found and
  // awaited but not opened here.
  const WindowClass* const type = WindowClass::Find(ui_type);
  if (!type) return Log::Error("A script can't open " + ui_type + ": there is no such window");
  // An id counts when the window is a UIConfigurableBase. Id 0, or id 7 for another kind of
  // window, leaves this false, and a window that NeedsOpener has is then refused.
  const bool shows_record = param_conf_id != 0 && WindowClass::Of<UIConfigurableBase>().IsAssignableFrom(*type);
  if (!shows_record && NeedsOpener::Has(*type))
    return Log::Error("A script can't open " + ui_type + ": it has nothing to show");
  if (shows_record && !G::self->conf->Find<ConfBase>(param_conf_id))
    return Log::Error(Format("A script can't open {0}: there is no record {1}", {ui_type, param_conf_id}));
  UI::NeedSendStats();
  // The id is captured by value, since the window may be set up after this function has returned.
  const auto configure = [param_conf_id](UIWindowBase& window) { UIExtensions::Configure(window, param_conf_id); };
  UI::OpenAsync(*type, {.init = configure}).Forget();
}
// The listener stays for as long as the subscription does, and the control.
template <class Control, class... Args>
Subscription ListenTo(Control& control, Listeners<Args...> Control::*listeners, std::function<void()> heard) {
  // Drops the event's arguments, so one handler serves a button's click and a toggle's change.
  const int id = (control.*listeners).Add([heard](Args...) { heard(); });
  return Subscription([control = Ref(&control), listeners, id] {
    if (control) (*control.*listeners).Remove(id);
  });
}
// Script_UIWaitButtonsClick fails when none of the buttons is left that could be clicked.
Wait<> Script_UIWaitButtonsClick(std::vector<SceneObject*> buttons) {
  bool is_clicked = false;
  const auto heard = [&is_clicked] { is_clicked = true; };
  // Declared after is_clicked, so the listeners are removed before the flag they write to goes.
  std::vector<Subscription> listening;
  std::vector<Ref<Selectable>> controls;
  for (SceneObject* object : buttons) {
    if (!object) continue;
    // The search goes upwards, so a script can name a label inside a button. A toggle is tried
    // when no button is found on the way up.
    if (auto* button = object->GetInParents<Button>()) {
      listening.push_back(ListenTo(*button, &Button::on_click, heard));
      controls.emplace_back(button);
    } else if (auto* toggle = object->GetInParents<Toggle>()) {
      listening.push_back(ListenTo(*toggle, &Toggle::on_changed, heard));
      controls.emplace_back(toggle);
    }
  }
  const auto is_there = [](const Ref<Selectable>& control) { return bool(control); };
  while (!is_clicked) {
    // none_of is true for an empty list, so a call in which no control was found fails at once and
    // doesn't wait for good.
    if (std::ranges::none_of(controls, is_there)) co_await Fail{};
    co_await NextTick{};
  }
}
void Script_UIClose(std::string ui_type) {
  if (UIWindowBase* window = Script_UIFind(std::move(ui_type))) window->CloseSelf();
}
// Script_UIAwait fails when the window can't be shown.
Wait<UIWindowBase*> Script_UIAwait(std::string ui_type) {
  const WindowClass* const type = FindWindowType(ui_type);
  // Waiting goes on while the type is unknown, hasn't failed, or is being loaded again after a
  // failure. The name is looked up afresh each round, so a type added later is found.
  const auto may_come = [type] { return !type || !HasFailed(*type) || UI::FindActiveWindow(*type, UI::Loading); };
  // An open window is returned without a tick, even if an earlier attempt to open it failed.
  do {
    if (UIWindowBase* window = Script_UIFind(ui_type)) co_return window;
    co_await NextTick{};
  } while (may_come());
  co_await Fail{};
  co_return nullptr;
}
Wait<> Script_UIAwaitGone(std::string ui_type) {
  while (Script_UIFind(ui_type)) co_await NextTick{};
}
Wait<> UIWindow_UIAwaitGone(UIWindowBase& window) {
  // Read before the first tick, while the window still exists. The wait is for the type, so
  // another open window of the same type prolongs it.
  const WindowClass& type = *window.window_class;
  while (UI::Find(type)) co_await NextTick{};
}

void VFX_SetLocalPosition(VFX& vfx, Vec3 value) {
  vfx.Placement().SetLocalPosition(value);
}
void VFX_SetLocalScale(VFX& vfx, Vec3 value) {
  vfx.Placement().SetLocalScale(value);
}
void VFX_SetRotationZ(VFX& vfx, float value) {
  Transform& place = vfx.Placement();
  // Turns the effect further from where it is: two calls with 30 make 60.
  place.SetLocalRotation(place.LocalRotation() * Quat::AngleAxis(value, {0, 0, 1}));
}
void VFX_SetLayer(VFX& vfx, std::string name) {
  vfx.Owner().SetLayer(RenderLayer(name));
}
void VFX_SetConvasSortingLayer(VFX& vfx, std::string name) {
  auto* canvas = vfx.Owner().Get<Canvas>();
  if (!canvas) return;
  canvas->override_sorting = true;
  canvas->sorting_layer = SortingLayer(name);
}
void VFX_SetSortingLayer(VFX& vfx, std::string name) {
  const SortingLayer layer(name);
  // Adding 0 leaves the sorting order as it was, so just the layer changes.
  AddRendererSortingOrderRecursive(vfx.Owner(), 0, &layer);
}
void VFX_AddSortingOrder(VFX& vfx, std::int32_t value) {
  AddRendererSortingOrderRecursive(vfx.Owner(), value);
}
void VFX_SetSortingOrder(VFX& vfx, std::int32_t value) {
  SetRendererSortingOrderRecursive(vfx.Owner(), value);
}
void SetAlpha(Renderer& renderer, float alpha) {
  Material& material = renderer.OwnMaterial();
  material.SetColor("_Color", material.GetColor().WithAlpha(alpha));
}
// Gives the renderers of the effect, children included, the same alpha; ChangeAlpha touches the
// one on the object itself.
void VFX_SetAlpha(VFX& vfx, float value) {
  for (Renderer* renderer : GetComponentsRecursive<Renderer>(vfx.Owner())) SetAlpha(*renderer, value);
}

VFX* Script_VFXCreate(std::string prefab, Object* parent) {
  VFX& vfx = VFX::Create(prefab);
  if (parent) vfx.Owner().SetParent(&SceneObjectOf(*parent));
  // Done after SetParent, so the effect ends up at the parent's origin with local scale 1,
  // whatever the prefab had. The rotation isn't set here.
  vfx.Placement().SetLocalScale(Vec3::One());
  vfx.Placement().SetLocalPosition({});
  return &vfx;
}
void Script_VFXRemove(VFX* vfx) {
  VFX::Remove(vfx);
}

void Script_VFXRemoveTutorialLongTapHand(VFX* vfx) {
  // Handed to G::self as a routine, so the script doesn't wait for it.
  G::self->StartRoutine(UIExtensions::DestroyTutorialLongTapHandVFX(vfx));
}

// Change shows each frame of a change for as long as the object lives. How it ends is up to the caller: the last frame
// falls short.
template <class Show>
Wait<> Change(Ref<Object> object, float duration, Show show) {
  // With duration 1 and frames of 0.4, show gets 0, 0.4 and 0.8, and 1.2 ends the loop. A duration
  // of 0 still shows one frame, and the object is tested before each show.
  for (float elapsed = 0; object && elapsed <= duration; elapsed += Scenes::Get().clock.delta) {
    show(*object, elapsed);
    co_await NextTick{};
  }
}

Wait<> Script_VFXRotateWithCustomEaseFunction(VFX& effect, float angle, float duration, float p0, float p1, float p2,
                                              float p3, float p4, float p5) {
  const Ref<VFX> vfx(&effect);
  // Each frame is computed from this start and not from the frame before, so rounding doesn't add
  // up.
  const Vec3 start = effect.Placement().LocalEuler();
  const auto turn = [=](Object& object, float elapsed) {
    // For a duration of 0 the division would be 0 by 0, so the share is set to 1.
    const float share = duration > 0 ? elapsed / duration : 1;
    // The curve's value scales the angle: at 0.5, an angle of 90 gives the start plus 45.
    PlaceOf(object).SetLocalEuler(
        start + Vec3{0, 0, angle * MathUtils::CalculateQuinticBezierPoint(share, p0, p1, p2, p3, p4, p5)});
  };
  co_await Change(Ref<Object>(&effect), duration, turn);
  // Ends on the full angle, even if the curve's last value isn't 1.
  if (vfx) vfx->Placement().SetLocalEuler(start + Vec3{0, 0, angle});
}

Wait<> Script_VFXChangeScale(Object& agent, Vec3 start_scale, Vec3 end_scale, float duration, TweenFuncType ease_func) {
  const Ref<Object> object(&agent);
  const Easing easing = EasingOf(int(ease_func));
  const auto scale = [=](Object& scaled, float elapsed) {
    PlaceOf(scaled).SetLocalScale(Lerp(start_scale, end_scale, Ease(easing, elapsed, duration)));
  };
  co_await Change(object, duration, scale);
  if (object) PlaceOf(*object).SetLocalScale(end_scale);
}

void SetAlphaOf(Object& object, float alpha) {
  auto* renderer = SceneObjectOf(object).Get<Renderer>();
  if (!renderer) throw Error(SceneObjectOf(object).Path() + " has no renderer whose alpha could change");
  SetAlpha(*renderer, alpha);
}

Wait<> Script_ChangeAlpha(Object& agent, float start_alpha, float end_alpha, float duration, TweenFuncType ease_func) {
  const Ref<Object> object(&agent);
  const Easing easing = EasingOf(int(ease_func));
  // Applied before the loop, so an object without a renderer raises its error before any waiting,
  // and the fade starts from the given value.
  SetAlphaOf(agent, start_alpha);
  const auto fade = [=](Object& faded, float elapsed) {
    // From 1 to 0.2, an eased share of 0.5 gives 1 + (0.2 - 1) * 0.5 = 0.6.
    SetAlphaOf(faded, start_alpha + (end_alpha - start_alpha) * Ease(easing, elapsed, duration));
  };
  co_await Change(object, duration, fade);
  if (object) SetAlphaOf(*object, end_alpha);
}

}  // namespace

const NativeList& SceneNatives() {
  // Built once, on the first call. SceneObject stands under EngineObject and not under Component,
  // so scripts get from it to position and scale through transform. A base class is listed before
  // those that name it.
  static const NativeList natives{
      Cls<Object>("EngineObject")
          .Method("Equals", EngineObject_Equals, {"v:EngineObject"})
          .Operator("==", EngineObject_Equals, {"v:EngineObject"})
          .Method("NotEquals", EngineObject_NotEquals, {"v:EngineObject"})
          .Operator("!=", EngineObject_NotEquals, {"v:EngineObject"}),
      Cls<Object>("Component", "EngineObject")
          .ReadOnly<Get_sceneObject>("sceneObject:SceneObject")
          .ReadOnly<Get_sceneObject>("gameObject:SceneObject")  // scripts know it by both names
          .ReadOnly<Get_sceneObject>("transform:Transform")
          .Property<Get_position, Set_position>("position")
          .Property<Get_localPosition, Set_localPosition>("localPosition")
          .Property<Get_localScale, Set_localScale>("localScale")
          .ReadOnly<Get_forward>("forward")
          .ReadOnly<Get_right>("right")
          .ReadOnly<Get_up>("up")
          .Property<Get_rotation, Set_rotation>("rotation")
          .ReadOnly<&Object::InstanceId>("hash_code")
          .Method("GetExt", Component_GetExt, {"type_id"})
          .Method("AddExt", Component_AddExt, {"ext"}),
      Cls<SceneObject>("SceneObject", "EngineObject")
          .ReadOnly<Get_sceneObject>("transform:Transform")
          .ReadOnly<&SceneObject::IsActiveSelf>("activeSelf"),
      Cls<Object>("Transform", "Component"),
      Cls<Button>("Button", "Component"),
      Cls<Toggle>("Toggle", "Component"),
      Fn("GetBonePos", Script_GetBonePos, {"agent:Component", "name"}),
      Fn("SceneObjectDestroy", Script_SceneObjectDestroy, {"go"}),
      Fn("SceneObjectFind", Script_SceneObjectFind, {"path"}),
      Fn("GetChild", Script_FindChild, {"transform:Transform", "path"}).Returns("Transform"),
      Fn("FindChild", Script_FindChild, {"transform:Transform", "path"}).Returns("Transform"),
      Fn("AllActiveChildren", Script_AllActiveChildren, {"transform:Transform"}).Returns("Transform[]"),
      Fn("IsActive", Script_IsActive, {"transform:Transform"}),
      Fn("SetActive", Script_SetActive, {"transform:Transform", "active"}),
      Cls<UIWindowBase>("UIWindow", "Component")
          .Method("GetChild:Transform", UIWindow_GetChild, {"path"})
          .Method("FindChild:Transform", UIWindow_FindChild, {"path"})
          .Method("AwaitChild:Transform", UIWindow_AwaitChild, {"path", "await_active"})
          .Method("UIAwaitGone", UIWindow_UIAwaitGone),
      Fn("UIIsOpen", Script_UIIsOpen, {"ui_type"}),
      Fn("UIClose", Script_UIClose, {"ui_type"}),
      Fn("UIOpen", Script_UIOpen, {"ui_type", "param_conf_id"}, 0),
      Fn("UIWaitButtonsClick", Script_UIWaitButtonsClick, {"buttons:Transform[]"}),
      Fn("UIAwait", Script_UIAwait, {"ui_type"}).Returns("UIWindow"),
      Fn("UIFind", Script_UIFind, {"ui_type"}).Returns("UIWindow"),
      Fn("UIAwaitGone", Script_UIAwaitGone, {"ui_type"}),
      Cls<VFX>("VFX", "Component")
          .Field<&VFX::tag_id>("tag_id")
          .Property<static_cast<Vec3 (VFX::*)() const>(&VFX::pos), static_cast<void (VFX::*)(Vec3)>(&VFX::pos)>("pos")
          .Property<static_cast<float (VFX::*)() const>(&VFX::ttl), static_cast<void (VFX::*)(float)>(&VFX::ttl)>("ttl")
          .Field<&VFX::manual>("manual")
          .Field<&VFX::dead>("dead")
          .Method("SetLocalPosition", VFX_SetLocalPosition, {"value"})
          .Method("SetLocalScale", VFX_SetLocalScale, {"value"})
          .Method("SetPosition", static_cast<void (*)(VFX&, Vec3)>([](VFX& vfx, Vec3 value) { vfx.pos(value); }),
                  {"value"})
          .Method("SetRotationZ", VFX_SetRotationZ, {"value"})
          .Method("SetLayer", VFX_SetLayer, {"name"})
          .Method("SetConvasSortingLayer", VFX_SetConvasSortingLayer, {"name"})
          .Method("SetSortingLayer", VFX_SetSortingLayer, {"name"})
          .Method("AddSortingOrder", VFX_AddSortingOrder, {"value"})
          .Method("SetSortingOrder", VFX_SetSortingOrder, {"value"})
          .Method("SetAlpha", VFX_SetAlpha, {"value"}),
      Fn("VFXCreate", Script_VFXCreate, {"prefab", "parent:Component"}, nullptr),
      Fn("VFXRemove", Script_VFXRemove, {"vfx"}),
      Fn("VFXRemoveTutorialLongTapHand", Script_VFXRemoveTutorialLongTapHand, {"vfx"}),
      Fn("VFXRotateWithCustomEaseFunction", Script_VFXRotateWithCustomEaseFunction,
         {"vfx", "angle", "duration", "p0", "p1", "p2", "p3", "p4", "p5"}),
      Fn("VFXChangeScale", Script_VFXChangeScale,
         {"agent:Component", "start_scale", "end_scale", "duration", "ease_func"}),
      Fn("ChangeAlpha", Script_ChangeAlpha, {"agent:Component", "start_alpha", "end_alpha", "duration", "ease_func"}),
      DeclareOnly("Self", "Component"),
  };
  return natives;
}

}  // namespace game
