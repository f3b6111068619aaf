// Applies arbitrary bytes as a patch of either format. The result never exceeds what was allowed. Built as the record
// reader's fuzzer, see records/codec_fuzz.cpp.
#include <cstdlib>

#include "assets/files/patches.h"

using namespace game;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  constexpr std::size_t LARGEST = 1 << 16;
  const std::string patch(reinterpret_cast<const char*>(data), size), old_file(5000, 'o');
  std::string new_file;
  const std::string problem = ApplyBsdiff(old_file, patch, new_file, LARGEST);
  if (new_file.size() > LARGEST) std::abort();

  // The format begins with the old file's checksum and length.
  MemoryStream source(""), delta(std::string(8, '\0') + patch), result;
  const auto code = XDiff::Bpatch(source, delta, result, LARGEST);
  if (code == XDiff::SUCCESS && result.Length() > std::int64_t(LARGEST)) std::abort();
  return 0;
}
