// ModuleLoader reads the bundle file of precompiled script modules. The file is indexed once; a module's tree is
// decoded when somebody asks.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "records/script/syntax_tree.h"
#include "script/modules/hashed_name.h"

namespace game {

class IModuleLoader {
 public:
  virtual ~IModuleLoader() = default;
  // LoadModule gives none when there is no such module.
  virtual std::unique_ptr<AST_Module> LoadModule(const HashedName& id) = 0;
  virtual bool HasModule(const HashedName& id) const = 0;
};

enum class ModuleBinaryFormat : std::int32_t {
  FMT_BIN,       // the tree's bytes
  FMT_LZ4,       // their number, and the bytes as an LZ4 block
  FMT_FILE_REF,  // the path of a file that holds them
};

class ModuleLoader final : public IModuleLoader {
 public:
  // In strict mode a module that can't be read whole is an error; otherwise it is used as far as it was read.
  ModuleLoader(std::string source, bool strict);

  std::unique_ptr<AST_Module> LoadModule(const HashedName& id) override;
  bool HasModule(const HashedName& id) const override { return entries.contains(id.n); }
  int Count() const { return int(entries.size()); }

 private:
  struct Entry {
    ModuleBinaryFormat format;
    std::string_view payload;
  };
  void Load();
  std::string_view DecodeBin(const Entry& entry);

  std::string source;
  bool strict;
  std::unordered_map<std::uint64_t, Entry> entries;
  std::string decoded;  // the module being read
};

// `retired_modules` has the trees of earlier loads. Functions that the game still holds refer to them.
inline auto& retired_modules = *new std::vector<std::unique_ptr<AST_Module>>;

// ExtensibleModuleLoader asks several loaders in turn. Its owner changes the list directly.
class ExtensibleModuleLoader final : public IModuleLoader {
 public:
  std::unique_ptr<AST_Module> LoadModule(const HashedName& id) override;
  bool HasModule(const HashedName& id) const override;

  std::vector<std::unique_ptr<IModuleLoader>> loaders;
};

}  // namespace game
