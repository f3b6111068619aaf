// UISlotsRecycler makes the scroll view beside it a list of any length: only the rows near the view have objects, and
// one that scrolls out serves the next that comes in. kit/list is laid out for it.
//
// The content's first child holds the templates; the spacing of its group is the step from one row to the next.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/canvas/scroll_view.h"

namespace game {

class UISlotsRecycler final : public Component {
 public:
  static constexpr int INVALID_INDEX = -1;

  struct Slot {
    Ref<SceneObject> go;  // none while the row is out of sight
    Ref<SceneObject> tpl;
    int data_index = INVALID_INDEX;
    Vec2 expected_position;
    Vec2 visible_zone_normalized{-1, 2};  // from and to which progress of the scrolling it has an object
  };

  void Init();          // once the three callbacks are set
  void BuildContent();  // again when the rows have changed
  void UpdateSlots();   // in every frame; call it to have the rows at once
  Vec2 GetSlotExpectedPos(int index) const;

  void LateUpdate() override { UpdateSlots(); }

  std::function<int()> GetCount;
  std::function<SceneObject&(int index)> GetTplForSlot;
  std::function<void(SceneObject& row, int index)> FillSlotContent;
  std::vector<Slot> slots;

 private:
  static constexpr Vec2 NOWHERE{-std::numeric_limits<float>::infinity(), -std::numeric_limits<float>::infinity()};

  void CalcTotalContentSizes();
  bool SlotIsVisible(const Slot& slot) const;
  void FillSlot(Slot& slot);
  SceneObject& FetchSlotObject(Slot& slot);
  void DisposeSlot(Slot& slot);

  std::map<std::int32_t, std::deque<Ref<SceneObject>>> objects_pool;  // by the template's instance id
  Vec2 padding, spacing;
  Vec2 pitch;  // the room that a row takes
  Ref<ScrollView> scroll;
  Vec2 last_normalized_pos = NOWHERE;
  float last_scroll_measure = 0;  // 0 at the list's start, 1 at its end
};

}  // namespace game
