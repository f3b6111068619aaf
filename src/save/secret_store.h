// SecretStore keeps texts that only this user may read, each in a file of its own.
#pragma once

#include <string>
#include <string_view>

namespace game {

class SecretStore {
 public:
  static std::string Get(std::string_view name);    // empty when there is none
  static bool IsOutOfReach(std::string_view name);  // there is one, but it can't be read now
  static bool Set(std::string_view name, std::string_view value);
};

}  // namespace game
