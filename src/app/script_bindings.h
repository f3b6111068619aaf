// The root list of everything that scripts know of the game. A feature adds its list here.
#pragma once

#include "script/modules/environment.h"

namespace game {

struct VEXA_AutoBindings {
  static void Register(GlobalScope& symbols);  // the data model first, then the features
};

class VEXA_Bindings final : public UserBindings {
 public:
  void Register(GlobalScope& symbols) override { VEXA_AutoBindings::Register(symbols); }
};

}  // namespace game
