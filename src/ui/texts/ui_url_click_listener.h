// UIUrlClickListener opens the links of a text, <link=https://...>, in the player's browser.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/canvas/label.h"
#include "engine/device/program.h"
#include "engine/input/pointer_events.h"

namespace game {

class UIUrlClickListener final : public Component, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "url_click_listener";
  static void Fields(auto& field) { field("text", &UIUrlClickListener::text_field); }

  static UIUrlClickListener& Setup(Label& label);  // on its scroll view, if it has one

  void Start() override;
  void OnPointerClick(PointerEvent& event) override;
  void Rebind(const CloneMap& copy) override { text_field = copy(text_field); }

  Ref<Label> text_field;  // its own, unless set
  std::function<void(const std::string&)> open_link = OpenWebPage;
};

}  // namespace game
