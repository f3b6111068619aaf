// The servers' part in the tests of levels: they count how often each has been handed out.
#pragma once

#include <cstdint>
#include <map>
#include <utility>

namespace game {

class Gateway;

class LevelTestingService {
 public:
  explicit LevelTestingService(Gateway& gateway);

  std::map<std::pair<std::uint32_t, std::uint32_t>, std::uint32_t> uses;  // by test and level
};

}  // namespace game
