// LetterScroll, beside the scroll view of a long text, shows its scroll bar only while the text is dragged.
#pragma once

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/image.h"
#include "engine/input/pointer_events.h"
#include "ui/place.h"

namespace game {

class LetterScroll final : public Component, public BeginDragHandler, public EndDragHandler {
 public:
  void Start() override { UpdateView(false); }
  void OnBeginDrag(PointerEvent&) override { UpdateView(true); }
  void OnEndDrag(PointerEvent&) override { UpdateView(false); }

 private:
  void UpdateView(bool is_shown) {
    Place(Owner())["scrollbar_vertical"].As<Image>().SetEnabled(is_shown);
    Place(Owner())["scrollbar_vertical/sliding_area/handle"].As<Image>().SetEnabled(is_shown);
  }
};

}  // namespace game
