// TestResultsOutput gathers the errors that an automated check logs and prints them together. A check that ends without
// AllOK ends with an exception: the results wait for it and close with it.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/log.h"

namespace game {

class TestResultsOutput {
 public:
  enum class State : std::int32_t { Disabled, Regular, Exception, AllOK };

  explicit TestResultsOutput(bool enabled);
  TestResultsOutput(const TestResultsOutput&) = delete;
  TestResultsOutput& operator=(const TestResultsOutput&) = delete;
  ~TestResultsOutput() { Dispose(); }

  void AllOK();  // all tests passed
  void Dispose();
  State state() const;

 private:
  struct Results;
  std::shared_ptr<Results> results;
};

}  // namespace game
