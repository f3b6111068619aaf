// AnswerOnce wraps a callback that several ways may lead to, such as a dialog's buttons and its end: the first one
// counts.
#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace game {

template <class... Args>
std::function<void(Args...)> AnswerOnce(std::function<void(Args...)> answer) {
  return [waiting = std::make_shared<std::function<void(Args...)>>(std::move(answer))](Args... args) {
    if (*waiting) std::exchange(*waiting, nullptr)(std::forward<Args>(args)...);
  };
}

}  // namespace game
