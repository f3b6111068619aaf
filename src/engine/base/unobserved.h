// What a task threw that nobody can ask for any more: it failed, and every handle to it is gone.
#pragma once

#include <exception>
#include <functional>

namespace engine {

// Called in the next frame. Without a handler such failures stay quiet.
void SetUnobservedFailureHandler(std::function<void(const std::exception_ptr&)> handler);

}  // namespace engine
