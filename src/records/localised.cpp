#include "records/localised.h"

namespace game {

std::string localisedText(const std::string& text, const std::vector<std::string>&, double) {
  return text;  // stub: translation, plural lists and formats
}

}  // namespace game
