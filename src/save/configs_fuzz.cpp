// Reads arbitrary bytes as a bundle of the configuration, and every record in it. Built as the record reader's fuzzer,
// see records/codec_fuzz.cpp.
#include "engine/base/error.h"
#include "save/configs.h"

using namespace game;

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  Configs configs;
  configs.strict_loading_verification = false;
  configs.Load(std::make_unique<MemoryStream>(std::string(reinterpret_cast<const char*>(data), size)));
  for (int index = 0; index < configs.Count(); ++index) try {
      if (configs.Item(index).class_type()) configs.At(index);
    } catch (const engine::Error&) {
    }
  return 0;
}
