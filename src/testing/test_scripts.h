// TestScripts is an interpreter for tests, with some natives and modules written in C++. Its end checks that every
// value, list and table is back in its pool and that nothing lies on the stacks.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "script/binding/native.h"
#include "script/modules/builder.h"
#include "script/modules/builtin_symbols.h"
#include "script/modules/environment.h"
#include "script/runtime/task_manager.h"

namespace game {

class TestScripts {
 public:
  explicit TestScripts(std::initializer_list<const NativeList*> natives = {}) : symbols(SymbolTable::CreateBuiltins()) {
    ScriptEnvironment::Unload();
    for (const NativeList* list : natives) list->Register(*symbols);
    Interpreter::instance().Init(*symbols, &loader);
    values = DynVal::pool_miss - DynVal::PoolCount();
    lists = DynValList::pool_miss - DynValList::PoolCount();
    tables = DynValDict::pool_miss - DynValDict::PoolCount();
    frames = FramePool::InUse();
  }
  TestScripts(const TestScripts&) = delete;
  ~TestScripts() {
    Script::PoolRemoveUnused();
    FuncCallNode::PoolClear();
    FuncCtx::PoolClear();
    const std::uint64_t bottom = 0;
    EXPECT_FALSE(Interpreter::instance().HasValueSince(bottom)) << "values were left on the stack";
    Interpreter::instance().Init(*symbols, nullptr);
    EXPECT_EQ(DynVal::pool_miss - DynVal::PoolCount(), values) << "values are still held";
    EXPECT_EQ(DynValList::pool_miss - DynValList::PoolCount(), lists) << "lists are still held";
    EXPECT_EQ(DynValDict::pool_miss - DynValDict::PoolCount(), tables) << "tables are still held";
    EXPECT_EQ(FramePool::InUse(), frames) << "a wait or an undo step is still held";
  }

  void Add(std::vector<vexa::Module> modules) {
    loader.loaders.push_back(std::make_unique<ModuleLoader>(vexa::Pack(std::move(modules), *symbols), true));
  }
  // Run wraps the body in a function and module of its own and returns its result, all within a single tick.
  ScriptValue Run(vexa::Body body) {
    const std::string module = "test" + std::to_string(++runs);
    Add({vexa::Module(module).Function("main", {}, std::move(body))});
    return Call(module, "main");
  }
  ScriptValue Call(const std::string& module, const std::string& function, std::initializer_list<DynVal*> args = {}) {
    return VEXAExtensions::RunForResult(vexa::Reference(module, function), args);
  }

  std::unique_ptr<GlobalScope> symbols;

 private:
  ExtensibleModuleLoader loader;
  int runs = 0;
  int values = 0;
  int lists = 0;
  int tables = 0;
  int frames = 0;
};

}  // namespace game
