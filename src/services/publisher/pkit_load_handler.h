// PKITLoadHandler turns the bonuses that the publisher's server sends into rewards that wait for the player, like those
// of the offerwall.
#pragma once

#include <string>
#include <vector>

#include "services/publisher/publisher_sdk.h"

namespace game {

class PKITLoadHandler final : public IPKITServerDataDelegate {
 public:
  struct PKITBonus {
    std::string code, id, object_id, cnt;
  };

  void OnServerDataLoaded(const std::string& json) override;
  static std::vector<PKITBonus> ExtractBonuses(const std::string& json);  // those before the first mistake

 private:
  static void HandleBonuses(const std::string& json);
};

}  // namespace game
