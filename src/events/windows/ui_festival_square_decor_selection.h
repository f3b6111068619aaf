// UIFestivalSquareDecorSelection offers the themes for a zone of the festival square.
#pragma once

#include <functional>
#include <memory>

#include "records/world/locations_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class GeoSocietyLocationManager;

class UIFestivalSquareDecorSelection final : public UIWindowBase {
 public:
  static void Open(const std::shared_ptr<GeoSocietyLocationManager>&, const std::function<void()>& on_done) {
    on_done();  // stub: the window
  }
  void ResetDoneDelegate() {}  // stub: the next window of its kind goes on in its place

  EnumFestivalZone zone = EnumFestivalZone::None;
};

}  // namespace game
