/*
 * Asks ICU, so letters and digits beyond ASCII count too.
 */
#include "core/text/characters.h"

#include <unicode/uchar.h>

namespace game {

bool IsLetterOrDigit(char32_t character) {
  return u_isalnum(static_cast<UChar32>(character));
}
// Gives -1 for anything but a decimal digit.
int DigitValue(char32_t character) {
  return u_charDigitValue(static_cast<UChar32>(character));
}

}  // namespace game
