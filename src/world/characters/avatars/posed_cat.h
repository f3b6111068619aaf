// PosedCat is the cat in a window that has no other use for code: the layout widgets/cat says what he does.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class PosedCat final : public Component {
 public:
  static constexpr const char* NAME = "posed_cat";
  static constexpr const char* SHORT_FIELD = "clip";
  static void Fields(auto& field) { field("clip", &PosedCat::clip); }

  void Start() override;

  std::string clip;  // one of his own: "sad"
};

}  // namespace game
