// Reads arbitrary bytes as a save. What can be read must come out the same when written and read again.
//
//   CXX=clang++-19 cmake -S . -B build/fuzz -G Ninja -DHOUSE_QUICK=ON -DHOUSE_FUZZ=ON -DHOUSE_SANITIZE=ON
//   cmake --build build/fuzz --target save_form_fuzz && build/fuzz/bin/save_form_fuzz -max_len=8192 build/fuzz/saves
#include <cstdlib>

#include "engine/base/error.h"
#include "records/meta_data.h"
#include "records/save/state.h"
#include "save/save_form.h"

using namespace game;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string bytes(reinterpret_cast<const char*>(data), size);
  DataSave save, copy;
  if (size % 256 == 0) {  // now and then with the cipher, which takes most of the time
    try {
      MemoryStream file(bytes);
      ReadSave(save, file, "secret");
    } catch (const Error&) {
      // This error is the caller's to report.
    }
  }
  const PersistError read = ReadPlainSave(save, bytes);
  if (!read.IsOk()) return 0;
  std::string written, again;
  if (MetaData::Save(save, written) != MetaIoError::NONE || !ReadPlainSave(copy, written).IsOk()) std::abort();
  if (MetaData::Save(copy, again) != MetaIoError::NONE || again != written) std::abort();
  if (!IsWhole(copy, {PersistCode::OK, "", std::int64_t(written.size())}, (written.size() + 15) / 16 * 16))
    std::abort();
  return 0;
}
