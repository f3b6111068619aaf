// These benches compare the interpreter with Lua's, and measure the tick of many waiting scripts.
#include <lua.hpp>

#include "script/binding/native.h"
#include "script/modules/builder.h"
#include "script/modules/builtin_symbols.h"
#include "script/runtime/task_manager.h"
#include "tools/bench/bench.h"

namespace game {
namespace {

using namespace vexa;

// Never returns: it waits for the next tick again each time it is resumed.
game::Wait<> Script_Forever() {
  while (true) co_await NextTick{};
}

const NativeList& Natives() {
  static const NativeList natives{Fn("Forever", Script_Forever)};
  return natives;
}

struct Unloading {
  ~Unloading() {
    // Static, because the interpreter keeps a pointer to its symbols after Init.
    static GlobalScope empty;
    Interpreter::instance().Init(empty, nullptr);
  }
};

// The modules stay until nobody holds what this gives: the benches of the game load its own.
std::shared_ptr<Unloading> Load(std::vector<Module> modules) {
  static const auto symbols = [] {
    auto scope = SymbolTable::CreateBuiltins();
    Natives().Register(*scope);
    return scope;
  }();
  static ExtensibleModuleLoader loader;
  // The interpreter keeps pointers to the scope and the loader, so both must outlive this call.
  // Each load gets a fresh scope that shares the built-in symbols, so the "main" of one bench
  // doesn't clash with that of another.
  static std::vector<std::unique_ptr<GlobalScope>> scopes;
  DynVal::PoolAlloc(512);
  loader.loaders.clear();
  loader.loaders.push_back(std::make_unique<ModuleLoader>(Pack(std::move(modules), *symbols), true));
  auto& scope = *scopes.emplace_back(std::make_unique<GlobalScope>());
  for (const SymbolPtr& symbol : symbols->GetMembers()) scope.define(symbol);
  Interpreter::instance().Init(scope, &loader);
  return std::make_shared<Unloading>();
}

// Each of the million passes makes one script call, as the Lua chunk does. The lambda holds
// `loaded`, so the module stays while the bench can run.
Bench loop("run a million steps of a script", [](Bench& bench) {
  const Var i("i"), a("a"), b("b");
  const auto loaded =
      Load({Module("loop")
                .Function("step", {a, b}, {Return(a + b)})
                .Function("main", {}, {Set(i, 0), While(i < 1000000, {Set(i, Call("step", i, 1))}), Return(i)})});
  bench.ours([loaded] { keep(VEXAExtensions::RunForResult(Reference("loop", "main"))->num()); });

  lua_State* lua = luaL_newstate();
  luaL_loadstring(lua,
                  "local function step(a, b) return a + b end\n"
                  "local i = 0\n"
                  "while i < 1000000 do i = step(i, 1) end\n"
                  "return i");
  bench.against("Lua", [lua] {
    // lua_call takes the function off the stack, so a copy of the compiled chunk is called.
    // Popping the result leaves the chunk on top for the next run.
    lua_pushvalue(lua, -1);
    lua_call(lua, 0, 1);
    keep(lua_tonumber(lua, -1));
    lua_pop(lua, 1);
  });
});

// The tasks are added once, outside the measured part. None of them can finish, as each waits in
// Forever, so the number of waiting scripts is the same for every run.
Bench tick("tick a thousand waiting scripts", [](Bench& bench) {
  const auto loaded = Load({Module("wait").Function("main", {}, {Seq({Call("Forever")})})});
  const auto tasks = std::make_shared<ScriptTaskManager>();
  for (int i = 0; i < 1000; ++i) tasks->Add(Reference("wait", "main"));
  bench.ours([loaded, tasks] { tasks->Tick(); });
});

}  // namespace
}  // namespace game
