// Links as they reach the game from outside.
#pragma once

#include <string>
#include <string_view>

#include "analytics/channels/appsflyer_bridge.h"
#include "engine/base/data.h"
#include "save/configs.h"

namespace game {

// FollowLink opens a link as the attribution service reports it.
inline void FollowLink(const std::string& link) {
  AFConversionDataListener::onAppOpenAttribution(Data::Record({{"link", link}}).Print());
}

inline std::string LinkToAnnouncement(std::string_view name) {
  return "brellwick://open/action/announcement/" + std::to_string(Configs::ID(name));
}

}  // namespace game
