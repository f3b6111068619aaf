// TranslatedLabel shows the text that a layout gives its label in the player's language.
#pragma once

#include <string>

#include "common/l.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/label.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "ui/ui.h"

namespace game {

class TranslatedLabel final : public Component {
 public:
  static constexpr const char* NAME = "translated";
  static void Fields(auto&) {}

  void Start() override {
    auto* const label = Owner().Get<Label>();
    if (!label) return;
    source = label->text;
    Translate();
    language_change = UI::onLanguageChange.Subscribe([this] { Translate(); });
  }

 private:
  void Translate() { Owner().Get<Label>()->text = L::T(source); }

  std::string source;
  Subscription language_change;
};

}  // namespace game
