// Reads arbitrary bytes as every record there is. What can be read must come out the same when written and
// read again.
//
//   CXX=clang++-19 cmake -S . -B build/fuzz -G Ninja -DHOUSE_QUICK=ON -DHOUSE_FUZZ=ON -DHOUSE_SANITIZE=ON
//   cmake --build build/fuzz --target codec_fuzz && build/fuzz/bin/codec_fuzz -max_len=4096
#include <cstdlib>

#include "records/autogen_bundle.h"
#include "records/meta_data.h"
#include "records/registry.h"

using namespace game;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size < 3) return 0;
  const auto classes = RecordsMadeBy("game");
  const RecordTable& type = *classes.first[(data[0] | data[1] << 8) % classes.count];
  const auto opts = MetaSyncContextOpts(data[2] & 1);
  const std::string_view bytes(reinterpret_cast<const char*>(data) + 3, size - 3);

  Poly<IMetaStruct> record(type.create());
  if (MetaData::Load(*record, AutogenBundle::createById, bytes, opts) != MetaIoError::NONE) return 0;
  std::string written, again;
  if (MetaData::Save(*record, written) != MetaIoError::NONE) std::abort();
  Poly<IMetaStruct> copy(type.create());
  if (MetaData::Load(*copy, AutogenBundle::createById, written) != MetaIoError::NONE) std::abort();
  if (MetaData::Save(*copy, again) != MetaIoError::NONE || again != written) std::abort();
  return 0;
}
