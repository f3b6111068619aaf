// The windows in which mini-events offer more lives.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class MesaFosterKid;
class MesaNestling;

class UIMesaFosterKidAddLives final : public UIWindowBase {  // stub: the window
 public:
  static constexpr const char* kName = "UIMesaFosterKidAddLives";

  MesaFosterKid* foster_kid = nullptr;
};

class UIMesaNestlingAddLives final : public UIWindowBase {  // stub: the window
 public:
  static constexpr const char* kName = "UIMesaNestlingAddLives";

  MesaNestling* nestling = nullptr;
};

}  // namespace game
