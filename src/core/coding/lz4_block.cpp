/*
 * Packs bytes into a bare LZ4 block and unpacks them again. Such a block does not record its
 * unpacked size, so decoding starts from a guess and retries with more room.
 */
#include "core/coding/lz4_block.h"

#include <lz4.h>

#include <algorithm>

#include "engine/base/error.h"

namespace game {

std::string ToLz4(std::string_view bytes) {
  if (bytes.size() > LZ4_MAX_INPUT_SIZE) throw Error("too many bytes for one LZ4 block");
  std::string block(std::size_t(LZ4_compressBound(int(bytes.size()))), '\0');
  block.resize(std::size_t(LZ4_compress_default(bytes.data(), block.data(), int(bytes.size()), int(block.size()))));
  return block;
}

std::optional<std::string> FromLz4(std::string_view block, std::size_t expected_size) {
  // No block grows to more than 255 times its size.
  const std::size_t most = std::min<std::size_t>(block.size() * 255, LZ4_MAX_INPUT_SIZE);
  if (block.size() > LZ4_MAX_INPUT_SIZE) return std::nullopt;
  std::size_t room = std::min(expected_size ? expected_size : block.size() * 4, most);
  while (true) {
    std::string bytes(room, '\0');
    const int size = LZ4_decompress_safe(block.data(), bytes.data(), int(block.size()), int(room));
    if (size >= 0) {
      bytes.resize(std::size_t(size));
      return bytes;
    }
    // The decoder answers with a negative number both for too little room and for a broken block,
    // so only a failure with the most room proves the block broken.
    if (room == most) return std::nullopt;
    room = std::min(room * 4 + 64, most);
  }
}

}  // namespace game
