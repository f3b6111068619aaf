// HasFailed tells whether a window of the class has failed since the game began. Nobody has to wait for the next one.
#pragma once

namespace game {

class WindowClass;

bool HasFailed(const WindowClass& type);
void ForgetFailures();

}  // namespace game
