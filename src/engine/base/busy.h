// Busy sets a flag for as long as something goes on, however that ends: by its end, a failure, or a task that is
// cancelled.
#pragma once

namespace engine {

class Busy {
 public:
  explicit Busy(bool& flag) : flag_(flag) { flag_ = true; }
  ~Busy() { flag_ = false; }
  Busy(const Busy&) = delete;

 private:
  bool& flag_;
};

}  // namespace engine
