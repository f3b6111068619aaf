// Decor that opens a window when it is tapped between levels.
#pragma once

#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/input/pointer_events.h"

namespace game {

class DecorOpenUIBase : public Component, public PointerDownHandler, public PointerUpHandler, public DragHandler {
 public:
  static void Fields(auto& field) { field("transitions", &DecorOpenUIBase::LocationObjectTransitions); }

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void CancelTap() { tap = false; }

  void Start() override;

  std::vector<std::vector<int>> LocationObjectTransitions;  // [from, to]: what a tap makes of its object's state

 private:
  virtual void OpenUI() = 0;
  static bool ValidInput(const PointerEvent& event);
  void HandleLocationObjectTransition();

  bool tap = false;
};

// Shows a keepsake of the story again, once the player has found it.
class DecorOpenUI final : public DecorOpenUIBase {
 public:
  static constexpr const char* NAME = "decor_open_keepsake";
  static void Fields(auto& field) {
    DecorOpenUIBase::Fields(field);
    field("type", &DecorOpenUI::type);
  }

  std::string type;  // the name of a CutsceneDialogType

 private:
  void OpenUI() override;
};

class DecorOpenUIByType final : public DecorOpenUIBase {
 public:
  static constexpr const char* NAME = "decor_open_window";
  static void Fields(auto& field) {
    DecorOpenUIBase::Fields(field);
    field("type", &DecorOpenUIByType::type);
  }

  std::string type;  // the window's class

 private:
  void OpenUI() override;
};

}  // namespace game
