// UIFestivalSquareDecorSelection offers the themes for a zone of the festival square. Each is applied as it is tapped.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/world/locations_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class GeoSocietyLocationManager;
struct ProtoGeoSocietyLocationTheme;

class UIFestivalSquareDecorSelection final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIFestivalSquareDecorSelection";

  static void Open(const std::shared_ptr<GeoSocietyLocationManager>& location, std::function<void()> on_done);
  void GiveWay();  // to the next of its kind: who waits for it to close hears nothing

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override { return false; }

  EnumFestivalZone zone = EnumFestivalZone::None;
  std::shared_ptr<GeoSocietyLocationManager> location;
  std::vector<const ProtoGeoSocietyLocationTheme*> themes;

 private:
  std::int32_t FindSelected() const;
  void RefreshList();
  void ScrollToSelected();
  void FillPlate(Place plate, std::int32_t index);
  static Task<void> SelectTheme(Ref<UIFestivalSquareDecorSelection> window, std::int32_t index);

  std::int32_t selected_item_index = 0;  // the number of themes: none, the square is empty
};

}  // namespace game
