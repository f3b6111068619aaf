// Patches make a new file of an old one. They come from outside: every length and offset is checked, and a patch that
// makes no sense is an answer, never a crash.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/coding/stream.h"

namespace game {

// XDiff is the content server's own format.
class XDiff {
 public:
  enum Result : std::int32_t {
    SUCCESS = 0,
    TOO_SHORT = -1,
    SOURCE_CHECKSUM = -2,
    UNKNOWN_OPERATION = -3,
    TRUNCATED = -4,  // the patch or the source ends inside of an operation
    TOO_LARGE = -5,
    SOURCE_LENGTH = -20,
  };
  static Result Bpatch(Stream& src, Stream& dlt, Stream& res, std::int64_t largest);

 private:
  static bool CopyFromTo(Stream& src, Stream& dest, std::int64_t size, std::string& tmp_buf);
};

// ApplyBsdiff reads the bsdiff 4 format. Its answer is empty on success, else it says what is wrong.
std::string ApplyBsdiff(std::string_view old_file, std::string_view patch, std::string& new_file, std::size_t largest);

enum class DiffType { XDIFF, BSDIFF };
// DoTryPatch goes from files to a file of at most so many bytes, on any thread. Its answer is empty on success, else it
// says what is wrong.
std::string DoTryPatch(DiffType type, const std::string& old_path, const std::string& patch_path,
                       const std::string& dst_path, std::size_t largest);

}  // namespace game
