// The cipher of the save file: AES-128 in CBC mode under a key made from a password.
#pragma once

#include <string_view>

#include "core/coding/stream.h"

namespace game {

class AES {
 public:
  static constexpr std::int32_t KeyLength = 128;

  // Encrypt fills the last block up with zero bytes and closes the output. It gives the number of plain bytes.
  static std::int32_t Encrypt(Stream& input, Stream& output, std::string_view password);

  // Decrypt leaves the filling where it is and closes the input. It gives the number of bytes written, and throws Error
  // for a length that no cipher text has; a wrong password gives garbage.
  static std::int32_t Decrypt(Stream& input, Stream& output, std::string_view password);
};

}  // namespace game
