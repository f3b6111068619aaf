/*
 * Holds the state that running trees share: it resets everything for new symbols, groups the value
 * stack by parallel context, loads modules, resolves symbols and writes traces. Entering or
 * leaving a parallel context sorts the stack again so that the current context's values lie on
 * top, because popping looks at the last entry alone. Traces read the calls in progress, so they
 * must be taken before those calls are popped.
 */
#include "script/runtime/interpreter.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "records/script/syntax_tree.h"
#include "script/modules/module_loader.h"
#include "script/modules/symbols.h"
#include "script/runtime/function_nodes.h"

namespace game {

std::string StackValue::ToString() const {
  return dv->ToString() + " " + std::to_string(reinterpret_cast<std::uintptr_t>(dv)) +
         ", node: " + (node_ctx ? ShortTypeName(typeid(*node_ctx)) : "null");
}

Interpreter::Interpreter() = default;
Interpreter* const Interpreter::_instance = new Interpreter;

void Interpreter::Init(BaseScope& scope, IModuleLoader* loader) {
  node_stack.Clear();
  node_ctx_stack.Clear();
  curr_node = nullptr;
  curr_ctx = nullptr;
  mstack.Clear();
  curr_mem = nullptr;
  while (!stack.IsEmpty()) stack.PopFast().dv->Release();
  stack.Clear();
  call_stack.Clear();
  glob_mem.Clear();
  loaded_modules.clear();
  load_order.clear();
  // Symbols and nodes refer into the old syntax trees, so these are moved aside instead of
  // destroyed, and `modules` starts empty.
  std::ranges::move(std::exchange(modules, {}), std::back_inserter(retired_modules));
  symbols = &scope;
  module_loader = loader;
}

// Values

void Interpreter::PopValuesBetween(std::uint64_t mark, std::uint64_t newer_mark, const BehaviorTreeNode* ctx) {
  // Sorting mixes the serials of different contexts, so the loop tests each entry and doesn't stop
  // at a miss. With mark 5 and newer_mark 8, the context's serials 6 to 8 go. Going downwards
  // keeps the remaining indices valid after a removal.
  for (int i = stack.Count() - 1; i >= 0; --i) {
    const StackValue entry = stack[i];
    if (entry.node_ctx != ctx || entry.serial <= mark || entry.serial > newer_mark) continue;
    stack.RemoveAtFast(i);
    entry.dv->Release();
  }
}

void Interpreter::FailPop() {
  throw Error("No value on the stack");
}

// Parallel contexts

void Interpreter::PushStackParalCtx(const BehaviorTreeNode& node) {
  curr_ctx = node_ctx_stack.Push(&node);
  SortStackByNodeCtx(curr_ctx);
}

void Interpreter::PopStackParalCtx() {
  node_ctx_stack.DecFast();
  curr_ctx = node_ctx_stack.IsEmpty() ? nullptr : node_ctx_stack.Peek();
  SortStackByNodeCtx(curr_ctx);
}

// Moves the context's values above the others and keeps their order: for A, the stack A1 A2 B1
// becomes A1 B1 A2, then B1 A1 A2. `topmost_other` is the highest slot of another context and
// steps down with each move.
void Interpreter::SortStackByNodeCtx(const BehaviorTreeNode* node) {
  int topmost_other = -1;
  for (int i = stack.Count() - 1; i >= 0; --i) {
    if (stack[i].node_ctx != node) {
      if (topmost_other < 0) topmost_other = i;
    } else if (topmost_other >= 0) {
      stack.MoveTo(i, topmost_other--);
    }
  }
}

void Interpreter::HandValuesUp() {
  // Must run before the branch's context is popped: the one around it is then second from the top,
  // or none. The loop can stop at the first foreign value because the branch's own lie on top.
  const int around = node_ctx_stack.Count() - 2;
  for (int i = stack.Count() - 1; i >= 0 && stack[i].node_ctx == curr_ctx; --i)
    stack[i].node_ctx = around >= 0 ? node_ctx_stack[around] : nullptr;
}

// Calls

FuncArgsInfo Interpreter::GetFuncArgsInfo() const {
  // Calls by game code have no syntax tree and report no arguments. Bits of 66, or 2 + (1 << 6),
  // mean two arguments and the first default left out.
  const AST_Call* call = call_stack.Peek()->ast;
  return {call ? call->cargs_bits : 0};
}

// Variables

DynVal* Interpreter::TryGetScopeValue(const HashedName& name) const {
  DynVal* value = curr_mem ? curr_mem->TryGet(name.n) : nullptr;
  return value ? value : glob_mem.TryGet(name.n);
}

void Interpreter::FailScope() {
  throw Error("No function or module is running");
}
void Interpreter::FailVariable(const HashedName& name, const char* where) {
  throw Error("No such variable " + name.ToString() + where);
}

// Modules and symbols

void Interpreter::Interpret(const AST_Module& module) {
  Visit(&module);
}

const AST_Module* Interpreter::LoadModule(const HashedName& id) {
  if (id.n == 0 || loaded_modules.count(id.n)) return nullptr;
  if (!module_loader) throw Error("Module loader is not set");
  std::unique_ptr<AST_Module> module = module_loader->LoadModule(id);
  if (!module) throw Error("Could not load module: " + id.ToString());
  // Recorded before it is interpreted, so asking for the module again meanwhile, as circular
  // imports do, gives null instead of a second load.
  loaded_modules[id.n] = module->name;
  load_order.push_back(id.n);
  const AST_Module& loaded = *modules.emplace_back(std::move(module));
  Interpret(loaded);
  return &loaded;
}

BaseScope& Interpreter::Symbols() const {
  if (!symbols) throw Error("The interpreter has no symbols yet");
  return *symbols;
}

FuncSymbol* Interpreter::ResolveFuncSymbol(const AST_Call& call) const {
  // Stays null for other kinds of call. A name that isn't a function gives null too, but a missing
  // class or member throws.
  Symbol* symbol = nullptr;
  if (call.type == EnumCall::MFUNC)
    symbol = &ResolveClassMember(call.scope_ntype, AST_Util::Name(call));
  else if (call.type == EnumCall::FUNC)
    symbol = Symbols().resolve(AST_Util::Name(call));
  return dynamic_cast<FuncSymbol*>(symbol);
}

Symbol& Interpreter::ResolveClassMember(const HashedName& cls, const HashedName& member) const {
  const auto* symbol = dynamic_cast<ClassSymbol*>(Symbols().resolve(cls));
  if (!symbol) throw Error("Class binding not found: " + cls.ToString() + ", member: " + member.ToString());
  Symbol* found = symbol->ResolveMember(member);
  if (!found) throw Error("Member not found: " + member.ToString());
  return *found;
}

std::unique_ptr<FuncNode> Interpreter::GetFuncNode(const AST_Call& call) const {
  return FuncCtx::MakeFuncNode(ResolveFuncSymbol(call), nullptr);
}

void Interpreter::CheckFuncIsUnique(const HashedName& name) const {
  if (dynamic_cast<FuncSymbol*>(Symbols().resolve(name)))
    throw Error("Function is already defined: " + name.ToString());
}

void Interpreter::CheckNameIsUnique(const HashedName& name) const {
  Symbol* symbol = Symbols().resolve(name);
  if (dynamic_cast<ClassSymbol*>(symbol)) throw Error("Class is already defined: " + name.ToString());
  if (dynamic_cast<EnumSymbol*>(symbol)) throw Error("Enum is already defined: " + name.ToString());
}

// Traces

void Interpreter::GetCallStackInfo(std::vector<CallStackInfo>& list) const {
  // The topmost call isn't listed; it only gives the line that its caller has reached. With main,
  // step and a third call in progress, step gets the third call's line and main gets step's.
  for (int k = call_stack.Count() - 2; k >= 0; --k) {
    CallStackInfo& info = list.emplace_back();
    call_stack[k]->Describe(info);
    if (const auto module = loaded_modules.find(info.module_id); module != loaded_modules.end())
      info.module_name = module->second;
    const AST_Call* next = call_stack[k + 1]->ast;
    info.line_num = next ? next->line_num : 0;
  }
}

std::string Interpreter::GetStackTrace() const {
  std::vector<CallStackInfo> calls;
  GetCallStackInfo(calls);
  std::string text;
  for (const CallStackInfo& call : calls) {
    text += call.func_name.empty() ? std::to_string(call.func_id) : call.func_name;
    text += " () (at ";
    text += call.module_name.empty() ? std::to_string(call.module_id) : call.module_name + ".vexa";
    text += ":" + std::to_string(call.line_num) + ") " + std::to_string(call.func_hash) + "\n";
  }
  return text;
}

void Interpreter::KeepTrace() {
  const std::exception_ptr error = std::current_exception();
  // An error leaves the calls from the inside out. The innermost one stores the fullest trace, and
  // the outer ones recognise the same error and leave it alone.
  if (error == traced_error) return;
  traced_error = error;
  trace = GetStackTrace();
}

std::string Interpreter::TraceOfError() const {
  // Outside a handler current_exception is null, so without the first test it would match an empty
  // `traced_error`.
  return traced_error && traced_error == std::current_exception() ? trace : GetStackTrace();
}

}  // namespace game
