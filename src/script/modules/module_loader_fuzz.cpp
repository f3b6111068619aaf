// Feeds the module reader with broken bundles, and the tree builder with what is read. Nothing is run. Built as the
// record reader's fuzzer, see records/codec_fuzz.cpp.
#include "script/modules/builtin_symbols.h"
#include "script/modules/module_loader.h"
#include "script/runtime/function_nodes.h"

using namespace game;

namespace {

void BuildTrees(const AST_Module& module) {
  const auto symbols = SymbolTable::CreateBuiltins();
  Interpreter& interpreter = Interpreter::instance();
  interpreter.Init(*symbols, nullptr);
  for (const auto& child : module.children) {
    const auto* function = child.as<AST_FuncDecl>();
    if (!function) continue;
    try {
      FuncNodeAST body(*function, nullptr);
      interpreter.Build(body, [&] { interpreter.Visit(AST_Util::block(*function)); });
    } catch (const Error&) {
    }
  }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  // The first bytes are the bundle's count, a format and an id; the rest is the module.
  try {
    ModuleLoader loader(std::string(reinterpret_cast<const char*>(data), size), true);
    for (std::uint32_t id = 0; id < 8; ++id)
      if (const auto module = loader.LoadModule(id)) BuildTrees(*module);
  } catch (const Error&) {
  }
  return 0;
}
