// SettingsOf gives the settings of a feature that runs beside the story. Without them the feature has nothing to offer,
// and the game goes on.
#pragma once

#include <string_view>

#include "save/configs.h"

namespace game {

template <class Record>
Record& SettingsOf(Configs& configs, std::string_view name) {
  static Record none;
  Record* const found = configs.Find<Record>(name);
  return found ? *found : none;
}

}  // namespace game
