// Limiter counts how often something has happened, against how often it may.
#pragma once

#include <cstdint>

namespace game {

class Limiter {
 public:
  explicit Limiter(std::uint32_t limit) : limit(limit) {}

  bool IsMax() const { return std::int64_t{counter} >= std::int64_t{limit}; }
  void Inc() { ++counter; }
  void IncIfNotMax() {
    if (!IsMax()) Inc();
  }
  void Reset() { counter = 0; }

 private:
  const std::uint32_t limit;
  std::int32_t counter = 0;
};

}  // namespace game
