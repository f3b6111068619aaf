// PotBoostPopup offers to speed a pot up: by a video, or at once for coins.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "events/families/gvnt_growing_plants.h"
#include "ui/place.h"

namespace game {

class UIWidgetBase;

// GardenPot is a pot as the garden's window shows it.
struct GardenPot {
  PotId id;
  Place root;  // its button
  Place go;    // its picture
};

class PotBoostPopup {
 public:
  static constexpr int AB_GVNT_AD_TIME_BOOST_DISABLED = 1;  // the group that is first offered videos alone

  void Setup(UIWidgetBase& window, SceneObject& popup);
  void Show(const GvntGrowingPlantsBase& gvnt, const GardenPot& pot, std::function<void()> on_ad,
            std::function<void()> on_instant);
  void HideFor(PotId id);  // nothing is left to speed up

 private:
  void Hide();
  void PlaceAt(const GardenPot& pot, bool is_above);
  void ShowAdPanel(const GvntGrowingPlantsBase& gvnt, PotId id, std::function<void()> on_ad);
  void ShowInstantPanel(const GvntGrowingPlantsBase& gvnt, PotId id, std::function<void()> on_instant);

  Ref<UIWidgetBase> window;
  Place popup;
  PotId shown_for;
};

}  // namespace game
