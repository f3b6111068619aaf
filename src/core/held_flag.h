// HeldFlag sets a flag for as long as it lives. As a field of a window it is given back however the window ends.
#pragma once

namespace game {

class [[nodiscard]] HeldFlag {
 public:
  explicit HeldFlag(bool& flag) : flag_(flag) { flag_ = true; }
  HeldFlag(const HeldFlag&) = delete;
  HeldFlag& operator=(const HeldFlag&) = delete;
  ~HeldFlag() { flag_ = false; }

 private:
  bool& flag_;
};

}  // namespace game
