// UIKeepInputOnBackBtn keeps what was typed when the back key ends the editing of the field beside it.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/canvas/input_field.h"

namespace game {

class UIKeepInputOnBackBtn final : public Component {
 public:
  void OnCreated() override;

 private:
  void OnKeyboardStatusChanged(KeyboardStatus status);
  void OnEditEnded();

  Ref<InputField> input;
  std::string prev_text;  // what stood there when the back key came; empty: nothing to put back
};

}  // namespace game
