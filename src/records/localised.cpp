/*
 * Picks a record's localised text through Meta::I18NPick, with "#" as the plural marker.
 */
#include "records/localised.h"

#include "records/meta.h"

namespace game {

std::string LocalisedText(const std::string& text, const std::vector<std::string>& list, double count) {
  return Meta::I18NPick(text, list, "#", count);
}

}  // namespace game
