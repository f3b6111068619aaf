// The publisher's services: consent, the geo lookup, its other games.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "engine/engine_ns.h"
#include "engine/task.h"

namespace game {

class Limits;

class GeoInfoRequestPKIT {
 public:
  // The server's time in Unix seconds, or none when it can't be had.
  Task<std::optional<double>> Perform() { co_return std::nullopt; }  // stub: asks the publisher's services

  std::function<void(const std::string&)> OnLogMsg;
  std::string country_code;
};

class PKITBridge {};  // stub: the publisher's services

class PKITShowcaseDelegate {
 public:
  PKITShowcaseDelegate(PKITBridge&, Limits&, std::function<std::uint32_t()>) {}  // stub: shows the publisher's other games
};

class ICCPAManager {};  // stub: the consent that some countries ask for

class DeeplinkRetriever {};     // stub: links that lead into the game
class AnnouncementsManager {};  // stub: the maker's announcements

}  // namespace game
