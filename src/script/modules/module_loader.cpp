/*
 * Indexes a bundle of precompiled script modules when the loader is made, and decodes a module's
 * tree each time LoadModule is asked for it. Load keeps the format and a view of the payload under
 * the module's id; the views point into the bundle's text, so `source` must stay unchanged as long
 * as the loader lives. LoadModule has DecodeBin turn the payload into plain bytes and reads the
 * tree from them. ExtensibleModuleLoader puts the same questions to a list of loaders.
 */
#include "script/modules/module_loader.h"

#include <algorithm>

#include "core/coding/lz4_block.h"
#include "core/coding/referenced_file.h"
#include "engine/base/error.h"
#include "records/meta.h"
#include "records/msgpack.h"
#include "records/registry.h"

namespace game {

namespace {

// No module is near this size; a larger claim is a broken file.
constexpr std::uint32_t MAX_MODULE_SIZE = 64 << 20;

void Verify(MetaIoError code) {
  if (code != MetaIoError::NONE) throw Error("The script bundle is malformed");
}

Poly<IMetaStruct> MakeRecord(std::uint32_t class_id) {
  const RecordTable* table = FindById(RecordsMadeBy("vexa"), class_id);
  return Poly<IMetaStruct>(table ? table->create() : nullptr);
}

}  // namespace

ModuleLoader::ModuleLoader(std::string bundle, bool strict) : source(std::move(bundle)), strict(strict) {
  Load();
}

void ModuleLoader::Load() try {
  MsgPackDataReader reader(source);
  std::int32_t count = 0;
  Verify(reader.ReadI32(count));
  for (; count > 0; --count) {
    std::int32_t format = 0;
    std::uint32_t id = 0;
    Entry entry;
    Verify(reader.ReadI32(format));
    Verify(reader.ReadU32(id));
    Verify(reader.ReadRaw(entry.payload));
    // The number isn't checked here. An unknown format is an error only when DecodeBin meets it,
    // so the other modules of the bundle stay usable.
    entry.format = static_cast<ModuleBinaryFormat>(format);
    if (!entries.emplace(id, entry).second) throw Error("Key already exists: " + std::to_string(id));
  }
} catch (const MsgPackFormatError&) {
  Verify(MetaIoError::GENERIC);
}

std::unique_ptr<AST_Module> ModuleLoader::LoadModule(const HashedName& id) {
  const auto entry = entries.find(id.n);
  if (entry == entries.end()) return nullptr;
  MsgPackDataReader reader(DecodeBin(entry->second));
  auto module = std::make_unique<AST_Module>();
  const MetaIoError code = Meta::SyncSafe(MetaSyncContext::NewForRead(MakeRecord, reader), *module);
  if (code != MetaIoError::NONE && strict) throw Error("Can't load module " + id.ToString());
  return module;
}

std::string_view ModuleLoader::DecodeBin(const Entry& entry) {
  switch (entry.format) {
    case ModuleBinaryFormat::FMT_BIN: return entry.payload;
    case ModuleBinaryFormat::FMT_LZ4: {
      if (entry.payload.size() < 4) throw Error("A compressed script module lacks its size");
      std::uint32_t size = 0;
      // The size stands lowest byte first, so the loop starts at the highest: 0, 0, 0, 0x70 gives
      // 0x70000000, which the limit refuses before anything is unpacked.
      for (int i = 3; i >= 0; --i) size = size << 8 | std::uint8_t(entry.payload[std::size_t(i)]);
      if (size > MAX_MODULE_SIZE) throw Error("A script module of " + std::to_string(size) + " bytes");
      auto plain = FromLz4(entry.payload.substr(4), size);
      if (!plain) throw Error("A compressed script module is malformed");
      // The view that is returned points into `decoded`, which the next compressed or referenced
      // module overwrites. A tree must be read before the next call.
      return decoded = std::move(*plain);
    }
    case ModuleBinaryFormat::FMT_FILE_REF: return decoded = ReadReferencedFile(std::string(entry.payload));
  }
  throw Error("Unknown format: " + std::to_string(std::int32_t(entry.format)));
}

// The first loader that gives a module wins, so earlier loaders in the list hide later ones. An
// error from one of them ends the search.
std::unique_ptr<AST_Module> ExtensibleModuleLoader::LoadModule(const HashedName& id) {
  for (const auto& loader : loaders)
    if (auto module = loader->LoadModule(id)) return module;
  return nullptr;
}

bool ExtensibleModuleLoader::HasModule(const HashedName& id) const {
  return std::ranges::any_of(loaders, [&](const auto& loader) { return loader->HasModule(id); });
}

}  // namespace game
