// Reads arbitrary bytes as a package, and as a layout that is then built. Built as the record reader's fuzzer, see
// records/codec_fuzz.cpp.
#include <sys/mman.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/content/layout.h"
#include "engine/drawing/sprite.h"
#include "engine/scene/scene.h"

using namespace engine;

namespace {

void ReadPackage(std::string_view bytes) {
  static const int file = memfd_create("package", 0);
  static const std::string path = "/proc/self/fd/" + std::to_string(file);
  if (ftruncate(file, 0) != 0 || pwrite(file, bytes.data(), bytes.size(), 0) != ssize_t(bytes.size())) std::abort();
  if (const auto package = Package::Read(path)) package->Repack(Package::Compression::None);
}

void BuildLayout(std::string_view text) {
  try {
    const Data layout = Data::Parse(text);
    Scenes scenes;
    ApplyLayout(SceneObject::Create("layout"), layout, "fuzz");
    scenes.Step(0.1f);
  } catch (const Error&) {
  }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static const Subscription quiet = ListenToLog([](const LogEvent&) {});
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  bytes.starts_with("HOUSEPK") ? ReadPackage(bytes) : BuildLayout(bytes);
  return 0;
}
