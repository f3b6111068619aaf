// This bench opens a bundle, and compares that with reading its index with msgpack-cxx into the same kind of table.
#include <msgpack.hpp>

#include "records/match3/elements.h"
#include "save/config_bundle.h"
#include "tools/bench/bench.h"

namespace {

using namespace game;

constexpr int RECORDS = 20000;

std::string Bundle() {
  ConfigBundle bundle;
  for (int i = 0; i < RECORDS; ++i) {
    M3ConfChip chip;
    bundle.Add("@m3/chips/kind_" + std::to_string(i), chip);
  }
  return bundle.Write(1);
}

Bench opening("open 20,000 configuration records", [](Bench& bench) {
  const std::string bytes = Bundle();
  bench.ours([=] {
    Configs configs;
    configs.Load(std::make_unique<MemoryStream>(bytes));
    keep(configs);
  });
  bench.against("msgpack-cxx", [=] {
    const std::string copy = bytes;  // as the stream takes one
    std::uint32_t size;
    std::memcpy(&size, copy.data() + 5, sizeof size);
    std::vector<std::array<std::uint32_t, 6>> entries;
    msgpack::unpack(copy.data() + 9, size).get().convert(entries);
    std::unordered_map<std::uint32_t, std::uint32_t> ids, strids;
    ids.reserve(entries.size());
    strids.reserve(entries.size());
    for (std::uint32_t i = 0; i < entries.size(); ++i) {
      ids.emplace(entries[i][1], i);
      strids.emplace(entries[i][2], i);
    }
    keep(ids);
    keep(strids);
  });
});

}  // namespace
