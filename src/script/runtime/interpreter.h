// Interpreter turns the syntax trees of script modules into behaviour trees, and holds what running trees share: the
// value stack on which nodes pass arguments and results, the variables, and the calls in progress.
//
// There is one for the whole process, used on the main thread only. Trees that wait in the middle of an expression
// leave values on the one stack; the parallel contexts keep those of different tasks and branches apart.
#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "script/binding/value.h"
#include "script/modules/syntax_tree.h"
#include "script/runtime/behavior_tree.h"
#include "script/runtime/fast_stack.h"

namespace game {

class BaseScope;
class FuncBaseCallNode;
class FuncNode;
class FuncSymbol;
class IModuleLoader;
class Symbol;

enum class ExecutionFlowState : std::int32_t { Regular, Return, Break, Continue };

// FuncArgsInfo tells which arguments a call passes: their number, and which of the parameters with a default were left
// out.
struct FuncArgsInfo {
  static constexpr int ARGS_NUM_BITS = 6;
  static constexpr std::uint32_t ARGS_NUM_MASK = 63;
  static constexpr int MAX_ARGS = 63;
  static constexpr int MAX_DEFAULT_ARGS = 26;

  int CountArgs() const { return static_cast<int>(bits & ARGS_NUM_MASK); }
  // k counts the parameters that have a default.
  bool IsDefaultArgUsed(int k) const { return k < MAX_DEFAULT_ARGS && (bits >> (ARGS_NUM_BITS + k) & 1); }

  std::uint32_t bits = 0;
};

struct CallStackInfo {
  std::uint32_t module_id = 0;
  std::string module_name;
  std::string func_name;
  std::uint32_t func_id = 0;
  std::int32_t func_hash = 0;
  std::uint32_t line_num = 0;
};

struct StackValue {
  DynVal* dv = nullptr;
  const BehaviorTreeNode* node_ctx = nullptr;  // the parallel context that it was pushed in
  std::uint64_t serial = 0;                    // later values have greater ones

  std::string ToString() const;
};

class Interpreter final : public AST_Visitor {
 public:
  // These functions come with the symbols of native functions and classes.
  using FuncNodeCreator = std::function<NodePtr()>;
  using ClassCreator = std::function<void(DynVal& instance)>;
  using FieldGetter = std::function<void(const DynVal& instance, DynVal& result)>;
  using FieldSetter = std::function<void(DynVal& instance, const DynVal& value)>;
  using FieldRef = std::function<DynVal*(const DynVal& instance)>;  // the stored member itself

  static Interpreter& instance() { return *_instance; }

  // Init empties everything and starts over with these symbols and modules.
  void Init(BaseScope& scope, IModuleLoader* loader);

  // Values

  void PushValue(DynVal* value) {
    if (stack.IsFull()) [[unlikely]]
      value->RefMod(DynVal::DISCARD | DynVal::OBJ_DISCARD);  // the push will tell
    stack.Push({value, curr_ctx, ++last_serial});
    value->Retain();
  }
  // PopValue gives a value to read at once: it may already be back in the pool.
  DynVal* PopValue() { return PopValueEx(DynVal::RELEASE | DynVal::OBJ_RELEASE_KEEP); }
  // PopPlain is for a value read by its number, text or identity: a list that nobody else holds goes with it.
  DynVal* PopPlain() { return PopValueEx(DynVal::RELEASE | DynVal::OBJ_RELEASE); }
  // PopRef is for parameters by reference: the value isn't given back.
  DynVal* PopRef() { return PopValueEx(DynVal::RELEASE_KEEP | DynVal::OBJ_RELEASE_KEEP); }
  // `Take` gives a value to work with for the length of a block; it goes at the end if nobody else holds it.
  Unheld Take() { return Unheld(PopRef()); }
  // TakeOwn gives the same, but the caller's own to change: a copy when somebody else holds it.
  Unheld TakeOwn() { return PeekValue()->Refs() == 1 ? Take() : Unheld(PopValue()->ValueClone()); }
  // PopInto moves the top of the stack into a variable.
  void PopInto(DynValDict& table, std::uint64_t name) {
    DynVal* value = PeekValue();
    if (DynVal* stored = table.TryGet(name)) {
      stored->Assign(*value);
    } else if (value->Refs() == 1) {
      stack.DropLast();  // the table takes over what the stack held
      return table.Adopt(name, value);
    } else {
      DynVal* copy = value->ValueClone();
      copy->Retain();
      table.Adopt(name, copy);
    }
    stack.DropLast();
    value->Release();
  }
  DynVal* PopValueEx(int op) {
    DynVal* value = PeekValue();
    stack.DropLast();
    value->RefMod(op);
    return value;
  }
  DynVal* PeekValue() const {
    if (stack.IsEmpty() || stack.Last().node_ctx != curr_ctx) [[unlikely]]
      FailPop();
    return stack.Last().dv;
  }
  // StackMark marks the top of the stack; values pushed later lie above the mark, wherever they are moved.
  std::uint64_t StackMark() const { return last_serial; }
  bool HasValueSince(std::uint64_t mark) const {
    return !stack.IsEmpty() && stack.Peek().node_ctx == curr_ctx && stack.Peek().serial > mark;
  }
  // PopValuesUntilMark releases what the context pushed since the mark; 0 marks the bottom.
  void PopValuesUntilMark(std::uint64_t mark, const BehaviorTreeNode* ctx) {
    if (last_serial != mark && !stack.IsEmpty()) PopValuesBetween(mark, last_serial, ctx);
  }
  void PopValuesBetween(std::uint64_t mark, std::uint64_t newer_mark, const BehaviorTreeNode* ctx);

  // Parallel contexts

  void PushStackParalCtx(const BehaviorTreeNode& node);
  void PopStackParalCtx();
  const BehaviorTreeNode* CurrentCtx() const { return curr_ctx; }
  // HandValuesUp gives what the branch returns to the context around it.
  void HandValuesUp();

  // Calls

  FuncArgsInfo GetFuncArgsInfo() const;
  void PushCall(FuncBaseCallNode& call) { call_stack.Push(&call); }
  void PopCall() { call_stack.DecFast(); }

  // Variables

  void PushScope(DynValDict& table) {
    mstack.Push(curr_mem);
    curr_mem = &table;
  }
  void PopScope() { curr_mem = mstack.PopFast(); }
  // SwapScope is for the end of a function, which needs no place on the stack.
  DynValDict* SwapScope(DynValDict* table) { return std::exchange(curr_mem, table); }
  void SetScopeValue(const HashedName& name, DynVal* value) { Scope().Set(name.n, value); }
  void PopIntoScope(const HashedName& name) { PopInto(Scope(), name.n); }
  DynVal* GetScopeValue(const HashedName& name) const {
    if (DynVal* value = Scope().TryGet(name.n)) return value;
    FailVariable(name, " in scope");
  }
  DynVal* GetGlobalValue(const HashedName& name) const {
    if (DynVal* value = glob_mem.TryGet(name.n)) return value;
    FailVariable(name, " in global scope");
  }
  void SetGlobalValue(const HashedName& name, DynVal* value) { glob_mem.Set(name.n, value); }
  void PopIntoGlobal(const HashedName& name) { PopInto(glob_mem, name.n); }
  DynVal* TryGetScopeValue(const HashedName& name) const;

  // Modules and symbols

  void Interpret(const AST_Module& module);
  // LoadModule loads a module unless it is already there. It answers none for id 0 and for a module loaded before.
  const AST_Module* LoadModule(const HashedName& id);
  std::vector<std::uint64_t> LoadedModules() const { return load_order; }

  BaseScope& Symbols() const;
  FuncSymbol* ResolveFuncSymbol(const AST_Call& call) const;
  Symbol& ResolveClassMember(const HashedName& cls, const HashedName& member) const;
  std::unique_ptr<FuncNode> GetFuncNode(const AST_Call& call) const;
  void CheckFuncIsUnique(const HashedName& name) const;
  void CheckNameIsUnique(const HashedName& name) const;

  // Building trees

  void PushNode(BehaviorTreeInternalNode& node) { curr_node = node_stack.Push(&node); }
  void PushAttachNode(std::unique_ptr<BehaviorTreeInternalNode> node);
  BehaviorTreeInternalNode& PopNode();
  // The node receives what the visits append. Nothing half-built stays after an error.
  template <class Visits>
  void Build(BehaviorTreeInternalNode& node, Visits visits) {
    const int depth = node_stack.Count();
    PushNode(node);
    try {
      visits();
    } catch (...) {
      while (node_stack.Count() > depth) PopNode();
      node.RemoveChildren();
      throw;
    }
    PopNode();
  }

  // Traces, innermost caller first

  void GetCallStackInfo(std::vector<CallStackInfo>& list) const;
  std::string GetStackTrace() const;
  // KeepTrace is called where an error leaves a call: what it unwinds is still there.
  void KeepTrace();
  // TraceOfError is the trace of the error being handled, or else of the calls in progress.
  std::string TraceOfError() const;

  ExecutionFlowState execution_flow_state = ExecutionFlowState::Regular;
  IModuleLoader* module_loader = nullptr;

 private:
  Interpreter();

  void DoVisit(const AST_Module& node) override;
  void DoVisit(const AST_Import& node) override;
  void DoVisit(const AST_Interim& node) override;
  void DoVisit(const AST_FuncDecl& node) override;
  void DoVisit(const AST_LambdaDecl& node) override;
  void DoVisit(const AST_ClassDecl& node) override;
  void DoVisit(const AST_EnumDecl& node) override;
  void DoVisit(const AST_Block& node) override;
  void DoVisit(const AST_Call& node) override;
  void DoVisit(const AST_Return& node) override;
  void DoVisit(const AST_Break& node) override;
  void DoVisit(const AST_PopValue& node) override;
  void DoVisit(const AST_Literal& node) override;
  void DoVisit(const AST_BinaryOpExp& node) override;
  void DoVisit(const AST_UnaryOpExp& node) override;
  void DoVisit(const AST_TypeCast& node) override;
  void DoVisit(const AST_New& node) override;
  void DoVisit(const AST_Inc& node) override;
  void DoVisit(const AST_Dec& node) override;
  void DoVisit(const AST_VarDecl& node) override;
  void DoVisit(const AST_JsonObj& node) override;
  void DoVisit(const AST_JsonPair& node) override;
  void DoVisit(const AST_JsonArr& node) override;
  void AddFuncCallNode(const AST_Call& call);
  void AddFunctionValue(const HashedName& name);
  void Append(NodePtr node);
  void AppendGroup(const AST& record);
  void VisitOperand(const AST& operation, std::size_t index);
  void AppendWithChildren(std::unique_ptr<BehaviorTreeInternalNode> node, const AST& record);

  void SortStackByNodeCtx(const BehaviorTreeNode* node);
  DynValDict& Scope() const {
    if (!curr_mem) FailScope();
    return *curr_mem;
  }
  [[noreturn]] static void FailPop();
  [[noreturn]] static void FailScope();
  [[noreturn]] static void FailVariable(const HashedName& name, const char* where);

  static Interpreter* const _instance;

  FastStack<BehaviorTreeInternalNode*, 128> node_stack;
  BehaviorTreeInternalNode* curr_node = nullptr;  // receives the nodes built next
  FastStack<DynValDict*, 129> mstack;             // those around the current one
  DynValDict* curr_mem = nullptr;                 // of the running function or the module being initialised
  DynValDict glob_mem;
  FastStack<StackValue, 256> stack;
  FastStack<FuncBaseCallNode*, 255> call_stack;
  FastStack<const BehaviorTreeNode*, 131> node_ctx_stack;
  const BehaviorTreeNode* curr_ctx = nullptr;
  std::uint64_t last_serial = 0;

  BaseScope* symbols = nullptr;
  std::map<std::uint64_t, std::string> loaded_modules;
  std::vector<std::uint64_t> load_order;
  std::vector<std::unique_ptr<AST_Module>> modules;  // symbols and nodes refer into these

  std::exception_ptr traced_error;
  std::string trace;
};

// FreshFlow is for scripts that run while a return or a break may be on its way through the code around them; it goes
// on afterwards.
class FreshFlow {
 public:
  explicit FreshFlow(Interpreter& interpreter)
      : flow(interpreter.execution_flow_state), before(std::exchange(flow, ExecutionFlowState::Regular)) {}
  FreshFlow(const FreshFlow&) = delete;
  FreshFlow& operator=(const FreshFlow&) = delete;
  ~FreshFlow() { flow = before; }

 private:
  ExecutionFlowState& flow;
  const ExecutionFlowState before;
};

// ParallelContext is a branch or task during its tick: its values lie on top of the stack.
class ParallelContext {
 public:
  ParallelContext(Interpreter& interpreter, const BehaviorTreeNode& node) : interpreter(interpreter) {
    interpreter.PushStackParalCtx(node);
  }
  ParallelContext(const ParallelContext&) = delete;
  ParallelContext& operator=(const ParallelContext&) = delete;
  ~ParallelContext() { interpreter.PopStackParalCtx(); }

 private:
  Interpreter& interpreter;
};

inline Interpreter& Vm() {
  return Interpreter::instance();
}

}  // namespace game
