// Browser leads the player to a page on the web, and says so when it can't.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace game {

struct Browser {
  // A web address has "http" or "https", a host, and nothing that a program could read as more than an address.
  static bool IsWebAddress(std::string_view url);

  static bool TryOpen(const std::string& url);
  static void Open(const std::string& url);  // or tells the player that it can't

  static std::function<bool(const std::string& url)> system;  // tests put their own here
};

}  // namespace game
