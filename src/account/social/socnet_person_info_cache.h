// SocnetPersonInfoCache keeps the persons that were fetched, in memory and in files, for when the network fails.
#pragma once

#include <string>

#include "account/social/network.h"
#include "core/owned.h"

namespace game {

class SocnetPersonInfoCache {
 public:
  void Set(const SocNetPerson& person);
  SocNetPerson Get(const std::string& id);  // not valid if it has none

 private:
  struct Store;
  Store& store();

  Owned<Store> cache_;  // made when it is first needed
};

}  // namespace game
