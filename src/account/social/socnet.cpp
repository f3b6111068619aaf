/*
 * Owns the networks and passes calls on to them. The constructor makes the first, Init ties the
 * login events of each to the shared OnLoginEvent through a bare `this`, and Replace swaps one for
 * another.
 */
#include "account/social/socnet.h"

#include <utility>

#include "common/g.h"

namespace game {

FacebookNetwork* G::facebook() const {
  return socnet ? socnet->Get<FacebookNetwork>() : nullptr;
}

Socnet::Socnet() {
  networks.push_back(std::make_unique<FacebookNetwork>());
}

void Socnet::Init() {
  for (const auto& network : networks)
    network->Init([this](INetwork& sender, LoginEvent event) { OnLoginEvent(sender, event); });
}

void Socnet::LogOut() {
  for (const auto& network : networks) network->LogOut();
}

void Socnet::Replace(const std::type_info& old_class, std::unique_ptr<INetwork> network) {
  for (auto& place : networks) {
    // typeid of a reference gives the object's real class, so a network merely derived from the
    // old class is passed over.
    if (const INetwork& old = *place; typeid(old) != old_class) continue;
    place = std::move(network);
    return;
  }
  networks.push_back(std::move(network));
}

}  // namespace game
