// RegisterServices makes the windows and components of the device's and the publisher's services known.
#pragma once

namespace game {

void RegisterServices();

}  // namespace game
