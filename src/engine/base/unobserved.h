// A failure is unobserved when nobody can ask for it any more: its task has failed, and every handle to that is gone.
#pragma once

#include <exception>
#include <functional>

namespace engine {

// The handler is called in the next frame. Without one such failures stay quiet.
void SetUnobservedFailureHandler(std::function<void(const std::exception_ptr&)> handler);

}  // namespace engine
