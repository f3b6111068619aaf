// The cipher of the save file: AES-128 in CBC mode under a key made from a password.
#pragma once

#include <string_view>

#include "core/coding/stream.h"

namespace game {

class AES {
 public:
  static constexpr std::int32_t KeyLength = 128;

  // Fills the last block up with zero bytes and closes the output. Gives the number of plain bytes.
  static std::int32_t Encrypt(Stream& input, Stream& output, std::string_view password);

  // Leaves the filling where it is and closes the input. Gives the number of bytes written. Throws Error for a length
  // that no cipher text has; a wrong password gives garbage.
  static std::int32_t Decrypt(Stream& input, Stream& output, std::string_view password);
};

}  // namespace game
