/*
 * Tests the module loader with bundles spelled out as MessagePack bytes, which pins the stored
 * form itself, and with a tree that was compiled and packed by the builder. They cover the three
 * formats, errors told while the bundle is indexed as against those told when a module is asked
 * for, the lenient mode, and a tree that is nested very deep.
 */
#include "script/modules/module_loader.h"

#include <utility>

#include "engine/device/files.h"
#include "records/meta.h"
#include "testing/error_of.h"
#include "testing/scratch_folder.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

std::string Bytes(std::initializer_list<int> bytes) {
  return {bytes.begin(), bytes.end()};
}

TEST(ModuleLoader, ReadsAModuleByteForByte) {
  // One module, plain, with the id 7: [[[AST_Break]], 5, "m"].
  const std::string tree = Bytes({0x93, 0x91, 0x91, 0xce, 0x05, 0x94, 0x08, 0x8a, 0x05, 0xa1, 0x6d});
  // The bundle is a count of one, format 0, id 7, and a text header with the length 11, which is
  // that of the tree.
  ModuleLoader loader(Bytes({1, 0, 7, 0xa0 + 11}) + tree, true);
  // The suffix picks the 32-bit constructor of HashedName. A plain 7 would fit the 32-bit and the
  // 64-bit one equally well and not compile.
  const auto module = loader.LoadModule(7u);
  ASSERT_TRUE(module);
  EXPECT_EQ(module->nname, 5u);
  EXPECT_EQ(module->name, "m");
  ASSERT_EQ(module->children.size(), 1u);
  EXPECT_TRUE(module->children[0].as<AST_Break>());
  EXPECT_EQ(loader.LoadModule(8u), nullptr);
}

TEST(ModuleLoader, ReadsEveryFormat) {
  const auto symbols = SymbolTable::CreateBuiltins();
  const vexa::Var a("a");
  std::vector<AST_Module> trees = vexa::Compile(
      {vexa::Module("m").Function("f", {a}, {vexa::For(a, 0, 100, {vexa::Call("nop"), vexa::Call("nop")})})}, *symbols);
  for (const auto format : {ModuleBinaryFormat::FMT_BIN, ModuleBinaryFormat::FMT_LZ4}) {
    ModuleLoader loader(vexa::PackTrees(trees, format), true);
    const auto module = loader.LoadModule("m");
    ASSERT_TRUE(module);
    EXPECT_TRUE(*module == trees[0]);
  }
  const ScratchFolder folder;
  // The referenced file is looked up in the packed folder, so the scratch folder takes its place
  // until the end of the test.
  const auto packed = std::exchange(GameFolders().packed, folder.path);
  WriteFile(folder / "module.bytes", Bytes({0x93, 0x90, 5, 0xa1, 'x'}));
  const auto load = [](const std::string& path) {
    // 0xda begins a text with a two-byte length, highest byte first. The high byte is 0 here, so
    // the helper works for paths of up to 255 bytes.
    ModuleLoader by_file(Bytes({1, 2, 7, 0xda, 0, int(path.size())}) + path, true);
    return by_file.LoadModule(7u)->name;
  };
  EXPECT_EQ(load("module.bytes"), "x");
  EXPECT_EQ(ErrorOf([&] { load("nowhere"); }), "no file nowhere");
  EXPECT_EQ(ErrorOf([&] { load("/dev/zero"); }), "a file outside of the game: /dev/zero");
  GameFolders().packed = packed;
}

TEST(ModuleLoader, RefusesBrokenBundles) {
  // These fail in the constructor: no count, a second module that never comes, a number in place
  // of a payload, a payload of nine bytes with one present, and an id used twice.
  const std::pair<std::string, const char*> at_once[] = {
      {"", "The script bundle is malformed"},
      {Bytes({2, 0, 7, 0xa0}), "The script bundle is malformed"},
      {Bytes({1, 0, 7, 3}), "The script bundle is malformed"},
      {Bytes({1, 0, 7, 0xa9, 1}), "The script bundle is malformed"},
      {Bytes({2, 0, 7, 0xa0, 0, 7, 0xa0}), "Key already exists: 7"},
  };
  for (const auto& [bundle, message] : at_once) EXPECT_EQ(ErrorOf([&] { ModuleLoader(bundle, true); }), message);

  // The id is made from a number and has no text, so its name in the messages begins with the
  // colon.
  const std::pair<std::string, const char*> when_asked[] = {
      {Bytes({1, 3, 7, 0xa0}), "Unknown format: 3"},
      {Bytes({1, 0, 7, 0xa0}), "Can't load module :7"},
      {Bytes({1, 0, 7, 0xa2, 0x92, 0x90}), "Can't load module :7"},                     // too few fields
      {Bytes({1, 0, 7, 0xa6, 0x93, 0x91, 0x91, 42, 5, 0xa0}), "Can't load module :7"},  // no such class
      {Bytes({1, 0, 7, 0xa4, 0x93, 0x90, 5, 0xc0}), "Can't load module :7"},            // nil for a text
      {Bytes({1, 1, 7, 0xa2, 1, 0}), "A compressed script module lacks its size"},
      {Bytes({1, 1, 7, 0xa5, 0, 0, 0, 0x70, 1}), "A script module of 1879048192 bytes"},
      {Bytes({1, 1, 7, 0xa6, 9, 0, 0, 0, 0xf0, 0xff}), "A compressed script module is malformed"},
  };
  for (const auto& [bundle, message] : when_asked) {
    // The loader is made outside of ErrorOf, so the test also shows that these bundles can be
    // indexed and fail only when the module is read.
    ModuleLoader loader(bundle, true);
    EXPECT_EQ(ErrorOf([&] { loader.LoadModule(7u); }), message);
  }
  ModuleLoader lenient(Bytes({1, 0, 7, 0xa2, 0x92, 0x90}), false);
  EXPECT_TRUE(lenient.LoadModule(7u)) << "used as far as it was read";
}

TEST(ModuleLoader, RefusesTreesThatAreNestedWithoutEnd) {
  std::string tree = Bytes({0x93, 0x91});
  for (int i = 0; i < 100000; ++i)
    tree += Bytes({0x92, 0xce, 0x0e, 0x54, 0xd5, 0x13, 0x91});  // an AST_Interim in the one before
  // A level takes 7 bytes, so the tree has 2 + 100000 * 7 = 700002 bytes, which is 0x000aae62, the
  // four-byte length after 0xdb.
  ModuleLoader loader(Bytes({1, 0, 7, 0xdb, 0, 0x0a, 0xae, 0x62}) + tree, true);
  EXPECT_EQ(ErrorOf([&] { loader.LoadModule(7u); }), "Can't load module :7");
}

}  // namespace
}  // namespace game
