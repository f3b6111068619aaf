// UIGeoSocietyDecorAutoApply places a piece that was just won in its zone of the festival square.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "events/decor/decor_stage.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

class GeoSocietyLocationManager;
class GvntProgress;
struct ProtoGeoSocietyDecor;

class UIGeoSocietyDecorAutoApply final : public UIGvntCompetitiveWithMarkers {
 public:
  static constexpr const char* NAME = "UIGeoSocietyDecorAutoApply";
  using Action = std::function<void()>;

  static void Open(GvntBase& gvnt, const ProtoGeoSocietyDecor& decor, GvntProgress& progress, std::int32_t index,
                   Action return_action);

  void DoStart() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  // Not owned: Open stores pointers to the caller's objects, which must outlive the window.
  const ProtoGeoSocietyDecor* decor_proto = nullptr;
  GvntProgress* progress = nullptr;
  std::int32_t progress_index = 0;
  Action return_action;

 private:
  void Apply();
  // Static, with its own references to window and zone, because it may outlast the window that
  // started it.
  static Task<void> ShowPlacement(Ref<UIGeoSocietyDecorAutoApply> window,
                                  std::shared_ptr<GeoSocietyLocationManager> zone, std::uint32_t decor_id);

  // Shared by all windows of this class, so a newly opened one also ignores its button while an
  // earlier piece is still appearing.
  inline static bool decor_application_anim_in_progress = false;

  bool already_owned = false;
  // Empty until DoStart finds an attached zone; Apply and OnClose test it.
  std::shared_ptr<GeoSocietyLocationManager> mgr;
  DecorStage stage;
};

}  // namespace game
