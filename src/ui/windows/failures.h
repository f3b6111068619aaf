// HasFailed tells whether the last window of a class has failed, so that nobody waits for what it would have done.
#pragma once

namespace game {

class WindowClass;

bool HasFailed(const WindowClass& type);
void ForgetFailure(const WindowClass& type);  // another window of the class is being opened
void ForgetFailures();

}  // namespace game
