// The remote offers service: it hands out the timetable that a test has written, and takes statistics. It refuses
// clients that lack its token.
#pragma once

#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/online/network.h"

namespace game {

class Gateway;

class RemoteOffersService {
 public:
  static constexpr const char *PATH = "/remote_offers/", *TOKEN = "the token of the tests";
  explicit RemoteOffersService(Gateway& gateway);

  std::string timetable = "{}";                // what it answers, as it is
  std::vector<std::string> syncs, statistics;  // what it was sent
  int statistics_status = 200;

 private:
  static bool IsLetIn(const HttpRequest& request);
};

}  // namespace game
