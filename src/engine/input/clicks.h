// `before_click` is told of whatever is about to be clicked, so that every button can answer.
#pragma once

#include <functional>

namespace engine {

class SceneObject;

inline std::function<void(const SceneObject&)> before_click;

}  // namespace engine
