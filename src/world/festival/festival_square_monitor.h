// The festival square: each of its zones hears taps, and a finger that stays opens the choice of the zone's theme.
#pragma once

#include <memory>
#include <string>

#include "engine/input/pointer_events.h"
#include "records/enum_names.h"
#include "records/world/locations_enums.h"
#include "world/decor/replacement_monitor.h"

namespace game {

class GeoSocietyLocationManager;

class FestivalSquareTapHandler final : public Component,
                                       public PointerDownHandler,
                                       public PointerUpHandler,
                                       public DragHandler {
 public:
  static constexpr const char* NAME = "festival_square_tap_handler";
  static void Fields(auto& field) {
    field("zone", &FestivalSquareTapHandler::ZoneName, &FestivalSquareTapHandler::SetZoneName);
  }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;

  std::string ZoneName() const { return std::string(ToEnumName<EnumFestivalZone>(std::int32_t(zone))); }
  void SetZoneName(const std::string& name) { zone = ParseEnum<EnumFestivalZone>(name); }

  inline static Event<SceneObject& /*handler*/, EnumTap, SceneObject* /*tapped*/> OnTapEvent;

  EnumFestivalZone zone = EnumFestivalZone::None;
};

class FestivalSquareReplacementMonitor final : public ReplacementMonitor<std::shared_ptr<GeoSocietyLocationManager>> {
 public:
  using ReplacementMonitor::ReplacementMonitor;

  void OpenUIShop(SceneObject& target);  // as if the player had asked for it
  Shop GetShop(SceneObject& pending_object) override;

 private:
  bool CheckExistingUI(const Shop& shop) override;
  bool IsPlayerBusy() override;
  Subscription SetupOnTapEvent() override;
  void OnIndicatorDone(SceneObject& done_object, const Shop& shop, bool complete) override;
  void Open(const Shop& shop) const;
};

}  // namespace game
