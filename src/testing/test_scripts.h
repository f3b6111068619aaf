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
    Interpreter::instance().Init(*symbols, &loader_);
    values_ = DynVal::pool_miss - DynVal::PoolCount();
    lists_ = DynValList::pool_miss - DynValList::PoolCount();
    tables_ = DynValDict::pool_miss - DynValDict::PoolCount();
    frames_ = FramePool::InUse();
  }
  TestScripts(const TestScripts&) = delete;
  ~TestScripts() {
    Script::PoolRemoveUnused();
    FuncCallNode::PoolClear();
    FuncCtx::PoolClear();
    const std::uint64_t bottom = 0;
    EXPECT_FALSE(Interpreter::instance().HasValueSince(bottom)) << "values were left on the stack";
    Interpreter::instance().Init(*symbols, nullptr);
    EXPECT_EQ(DynVal::pool_miss - DynVal::PoolCount(), values_) << "values are still held";
    EXPECT_EQ(DynValList::pool_miss - DynValList::PoolCount(), lists_) << "lists are still held";
    EXPECT_EQ(DynValDict::pool_miss - DynValDict::PoolCount(), tables_) << "tables are still held";
    EXPECT_EQ(FramePool::InUse(), frames_) << "a wait or an undo step is still held";
  }

  void Add(std::vector<vexa::Module> modules) {
    loader_.loaders.push_back(std::make_unique<ModuleLoader>(vexa::Pack(std::move(modules), *symbols), true));
  }
  // Run wraps the body in a function and module of its own and returns its result, all within a single tick.
  ScriptValue Run(vexa::Body body) {
    const std::string module = "test" + std::to_string(++runs_);
    Add({vexa::Module(module).Function("main", {}, std::move(body))});
    return Call(module, "main");
  }
  ScriptValue Call(const std::string& module, const std::string& function, std::initializer_list<DynVal*> args = {}) {
    return VEXAExtensions::RunForResult(vexa::Reference(module, function), args);
  }

  std::unique_ptr<GlobalScope> symbols;

 private:
  ExtensibleModuleLoader loader_;
  int runs_ = 0;
  int values_ = 0;
  int lists_ = 0;
  int tables_ = 0;
  int frames_ = 0;
};

}  // namespace game
