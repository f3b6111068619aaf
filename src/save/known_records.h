// KnownRecords gives the records of a list that there are. A release may have taken the others away, and whoever names
// them goes on with the rest.
#pragma once

#include <cstdint>
#include <vector>

#include "save/configs.h"

namespace game {

template <class T>
std::vector<const T*> KnownRecords(Configs& configs, const std::vector<std::uint32_t>& ids) {
  std::vector<const T*> known;
  for (const std::uint32_t id : ids)
    if (const auto* record = configs.Find<T>(id)) known.push_back(record);
  return known;
}

}  // namespace game
