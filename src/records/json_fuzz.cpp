// Reads arbitrary text as the JSON form of every record there is. What can be read must come out the same when written
// and read again. Built as the record reader's fuzzer, see records/codec_fuzz.cpp.
#include <cmath>
#include <cstdlib>

#include "engine/base/error.h"
#include "records/json.h"
#include "records/registry.h"

using namespace game;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size < 2) return 0;
  const auto classes = RecordsMadeBy("game");
  const RecordTable& type = *classes.first[(data[0] | data[1] << 8) % classes.count];
  const std::string_view text(reinterpret_cast<const char*>(data) + 2, size - 2);
  Poly<IMetaStruct> record(type.create()), copy(type.create());
  std::string error;
  if (!FromJson(*record, text, error)) return 0;
  try {
    const std::string written = ToJson(*record);
    if (!FromJson(*copy, written, error) || ToJson(*copy) != written) std::abort();
  } catch (const engine::Error&) {  // a required part is absent
  }
  return 0;
}
