#include "script/modules/environment.h"

#include "engine/base/error.h"
#include "script/runtime/function_nodes.h"
#include "script/runtime/task_manager.h"

namespace game {

namespace {

std::string ReadBundle() {
  if (!ScriptEnvironment::open_file) throw Error("Nobody told the script environment how to open files");
  const std::unique_ptr<Stream> file = ScriptEnvironment::open_file(ScriptEnvironment::BundlePath);
  if (!file) throw Error(std::string("Can't open ") + ScriptEnvironment::BundlePath);
  std::string bytes(std::size_t(file->BytesLeft()), '\0');
  std::size_t size = 0;
  while (const std::size_t read = file->Read(bytes.data() + size, bytes.size() - size)) size += read;
  bytes.resize(size);
  return bytes;
}

// Symbols of earlier loads stay, as the trees do: functions that the game still holds refer to them.
auto& scopes = *new std::vector<std::unique_ptr<GlobalScope>>;

GlobalScope& NewScope() {
  return *scopes.emplace_back(std::make_unique<GlobalScope>());
}

// ClearPools empties the pools because they hold trees of the modules that were loaded so far.
void ClearPools() {
  Script::PoolRemoveUnused();
  FuncCallNode::PoolClear();
  FuncCtx::PoolClear();
}

}  // namespace

game::Interpreter& ScriptEnvironment::Interpreter() {
  Init();
  return game::Interpreter::instance();
}

void ScriptEnvironment::Init() {
  if (inited) return;
  if (!vexa_symbols) {
    DynVal::PoolAlloc(512);
    auto symbols = SymbolTable::CreateBuiltins();
    if (bindings) bindings->Register(*symbols);
    vexa_symbols = std::move(symbols);
  }
  DoLoad();
  inited = true;
}

void ScriptEnvironment::Load() {
  const bool loaded_before = inited;
  Init();
  if (loaded_before) DoLoad();
}

void ScriptEnvironment::Unload() {
  if (!std::exchange(inited, false)) return;
  ClearPools();
  game::Interpreter& interpreter = game::Interpreter::instance();
  const std::unique_ptr<ExtensibleModuleLoader> chain(dynamic_cast<ExtensibleModuleLoader*>(interpreter.module_loader));
  interpreter.Init(NewScope(), nullptr);
  vexa_symbols.reset();
  bindings.reset();
  open_file = nullptr;
}

void ScriptEnvironment::UnloadForGood() {
  Unload();
  const auto symbols = std::exchange(scopes, {});
  game::Interpreter::instance().Init(NewScope(), nullptr);
  ClearPools();  // what the global variables held has come back to them
  retired_modules.clear();
}

void ScriptEnvironment::DoLoad() {
  ClearPools();

  game::Interpreter& interpreter = game::Interpreter::instance();
  auto loader = std::make_unique<ModuleLoader>(ReadBundle(), true);
  const std::vector<std::uint64_t> in_use = interpreter.LoadedModules();
  auto* chain = dynamic_cast<ExtensibleModuleLoader*>(interpreter.module_loader);
  if (!chain) chain = new ExtensibleModuleLoader;  // for the rest of the process, as the interpreter
  if (chain->loaders.empty())
    chain->loaders.push_back(std::move(loader));
  else
    chain->loaders.back() = std::move(loader);

  GlobalScope& symbols = NewScope();
  for (const SymbolPtr& symbol : vexa_symbols->GetMembers()) symbols.define(symbol);
  interpreter.Init(symbols, chain);
  for (const std::uint64_t id : in_use)
    if (chain->HasModule(id)) interpreter.LoadModule(id);  // newer content may have done away with it
}

}  // namespace game
