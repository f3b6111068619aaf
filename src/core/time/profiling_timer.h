// ProfilingTimer measures from its construction to its end, and then tells how long that was.
#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <utility>

namespace game {

class ProfilingTimer {
 public:
  using Callback = std::function<void(double seconds)>;

  explicit ProfilingTimer(std::string tag, Callback callback = nullptr)
      : tag(std::move(tag)), callback(std::move(callback)) {}
  ProfilingTimer(const ProfilingTimer&) = delete;
  ProfilingTimer& operator=(const ProfilingTimer&) = delete;
  ~ProfilingTimer() {
    if (callback) callback(elapsed());
  }

  double elapsed() const { return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(); }

 private:
  std::string tag;
  Callback callback;
  const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

}  // namespace game
