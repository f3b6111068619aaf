// Socnet holds the social networks of this build and passes on what they say about logins.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <typeinfo>
#include <vector>

#include "account/social/facebook_network.h"
#include "account/social/socnet_person_info_cache.h"
#include "engine/base/event.h"

namespace game {

class Socnet {
 public:
  static constexpr std::int32_t PreferredAvatarResolution = 144;  // a picture's height

  Socnet();

  void Init();
  void LogOut();  // of all

  template <class T>
  T* Get() const {
    for (const auto& network : networks)
      if (auto* found = dynamic_cast<T*>(network.get())) return found;
    return nullptr;
  }

  // DebugReplace puts the new network in the place of the first of exactly the old class, or else behind all others.
  // The new one is not initialised.
  template <class TOld, class TNew>
  void DebugReplace() {
    Replace(typeid(TOld), std::make_unique<TNew>());
  }

  Event<INetwork&, LoginEvent> OnLoginEvent;
  SocnetPersonInfoCache saved_profiles;  // of all networks; a logout leaves them

 private:
  void Replace(const std::type_info& old_class, std::unique_ptr<INetwork> network);

  std::vector<std::unique_ptr<INetwork>> networks;
};

}  // namespace game
