// The identifier of this device, the same for every run of this user.
#pragma once

#include <string>

namespace game {

const std::string& DeviceId();

}  // namespace game
