// Censor masks listed words in a text. A "*" in a word stands for any run of characters, a "?" for any one.
#pragma once

#include <string>
#include <vector>

namespace game {

class Censor {
 public:
  explicit Censor(std::vector<std::string> censoredWords = {}) : CensoredWords(std::move(censoredWords)) {}

  // Every match becomes as many stars as it is long. Words match whole, whatever their case.
  std::string CensorText(const std::string& text) const;

  const std::vector<std::string> CensoredWords;  // in the order in which they are applied
};

}  // namespace game
