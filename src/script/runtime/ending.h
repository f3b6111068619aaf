// Ending does all that has to be done when something ends, whichever of the steps fail.
#pragma once

#include <exception>

#include "engine/base/engine_ns.h"

namespace game {

class Ending {
 public:
  template <class Step>
  void Do(const Step& step) noexcept {
    try {
      step();
    } catch (...) {
      if (!error) error = std::current_exception();
    }
  }
  // `Tell` throws the first error, if there was one: it tells most.
  void Tell() const {
    if (error) std::rethrow_exception(error);
  }

 private:
  std::exception_ptr error;
};

}  // namespace game
