// IProfanityFilter takes the words out of a name that other players should not have to read.
#pragma once

#include <string>

#include "core/text/censor.h"

namespace game {

class IProfanityFilter {
 public:
  virtual ~IProfanityFilter() = default;
  virtual std::string Censor(const std::string& raw_string) const = 0;
};

// NaiveProfanityFilter goes by the configuration's list of words.
class NaiveProfanityFilter final : public IProfanityFilter {
 public:
  NaiveProfanityFilter();
  std::string Censor(const std::string& raw_string) const override;

 private:
  const game::Censor censor;
};

}  // namespace game
