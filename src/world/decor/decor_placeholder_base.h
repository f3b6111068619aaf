// DecorPlaceholderBase is a place in a location where the player chooses what stands. It shows one decor object and
// reports taps on it. Until the camera comes near, an empty dummy stands in for the decor.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "assets/assets.h"
#include "engine/base/event.h"
#include "engine/input/pointer_events.h"
#include "records/world/characters_enums.h"
#include "world/camera/camera_focus_data.h"
#include "world/camera/spatial.h"

namespace game {

class DecorPlaceholderBase : public Component,
                             public PointerDownHandler,
                             public PointerUpHandler,
                             public DragHandler,
                             public ISpatialActor2D {
 public:
  using TapEventDelegate = Event<SceneObject& /*placeholder*/, EnumTap, SceneObject* /*tapped*/>;
  static constexpr const char* FALLBACK_PREFAB = "decor/placeholder";
  static void Fields(auto& field) { field("strid", &DecorPlaceholderBase::Strid, &DecorPlaceholderBase::SetStrid); }

  virtual void Refresh(bool animated) = 0;
  virtual void ForceDecommission() = 0;  // it no longer follows what the player chooses
  void Display(bool animated);           // what is selected, in place of what it shows
  void RemoveExisting();
  void DisableDecorCulling() { is_in_active_area = true; }
  CameraFocusData GetFocusViewport();

  static bool IsEmpty(const SceneObject* decor);  // none, or the dummy
  static void SetupTapArea(SceneObject& decor);
  // ToLocationChildPath turns a path as shops list it into one below the location's object; nothing for another
  // location's.
  static std::optional<std::string> ToLocationChildPath(std::string_view path, std::string_view current_location_name);

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void CancelTap(EnumTap tap) { GetTapDelegate()(Owner(), tap, nullptr); }

  Rect GetAABB(const ISpace2D&) override;
  void OnActiveAreaEnter() override;
  void OnActiveAreaExit() override {}

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { ForceDecommission(); }
  void OnDestroyed() override { ForceDecommission(); }

  // Strid is the placeholder's path as shops list it, which gives its id.
  std::string Strid() const { return strid_; }
  void SetStrid(std::string strid);

  std::uint32_t id = 0;
  Ref<SceneObject> runtime_displayed_go;
  Event<SceneObject& /*decor*/> OnDisplay;

  inline static ProfilingStopwatch stopwatch;  // of loads in the background
  inline static std::int32_t concurrent_loadings_count = 0;

 protected:
  virtual TapEventDelegate& GetTapDelegate() = 0;
  virtual std::string GetSelectedDecorPrefab() = 0;  // empty: nothing stands here
  virtual SceneObject& SetupDecorInstance(SceneObject& decor);
  static void PrepareLocationObjects(SceneObject& decor);
  std::string BadPrefabMessage(std::size_t index) const;

 private:
  static SceneObject& CreateEmpty();
  static Assets::Params GetAssetParams();
  static Task<void> DisplayAsync(Ref<DecorPlaceholderBase> placeholder);
  SceneObject* ResolveDecorInstance();
  void Display(SceneObject* decor, bool animated);
  void ApplyDepthOrder();
  SceneObject& FindRootParent() const;

  std::string strid_;
  bool is_in_active_area = false;
};

}  // namespace game
