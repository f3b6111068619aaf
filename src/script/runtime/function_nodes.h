// Functions: their bodies, the calls that run them, and function values with the variables that they captured.
//
// A call pushes its arguments, the body takes them when it starts, and a result stays on the value stack. The bodies of
// script functions are built once and shared by all call sites: a call attaches one only while it runs, so that
// recursive and parallel calls have bodies of their own.
#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "records/script/syntax_tree.h"
#include "script/binding/value.h"
#include "script/runtime/block_nodes.h"
#include "script/runtime/interpreter.h"

namespace game {

class FuncBindSymbol;
class FuncCtx;
class FuncSymbol;
class LambdaSymbol;

// Bodies

class FuncNode : public SequentialNode {
 public:
  explicit FuncNode(FuncCtx* fct) : fct(fct) {}
  void init() override;
  void deinit() override;
  bool IsActive() const { return active; }  // from its start to its end, waiting or not

  virtual const AST_VarDecl* GetDeclArg(int /*i*/) const { return nullptr; }
  virtual int GetTotalArgsNum() const { return 0; }
  virtual int GetDefaultArgsNum() const { return 0; }
  int GetRequiredArgsNum() const { return GetTotalArgsNum() - GetDefaultArgsNum(); }
  virtual HashedName GetName() const { return {}; }

  FuncCtx* const fct;  // the function value that it belongs to, if any

 private:
  bool active = false;
};

class FuncNodeAST : public FuncNode {
 public:
  FuncNodeAST(const AST_FuncDecl& decl, FuncCtx* fct);

  void init() override;
  void deinit() override;
  BHS execute() override;
  const AST_VarDecl* GetDeclArg(int i) const override;
  int GetTotalArgsNum() const override { return static_cast<int>(params_.size()); }
  int GetDefaultArgsNum() const override { return defaults; }
  HashedName GetName() const override { return AST_Util::Name(decl); }

  const AST_FuncDecl& decl;

 protected:
  DynValDict mem;  // parameters and local variables

 private:
  struct Param {
    const AST_VarDecl* record;
    std::uint64_t name;
    bool by_reference;
  };
  void Inflate();
  void TakeArguments();

  std::vector<Param> params_;
  int defaults = 0;
  bool inflated = false;
};

// MethodNodeAST takes the object, which lies below the arguments, as "this".
class MethodNodeAST final : public FuncNodeAST {
 public:
  using FuncNodeAST::FuncNodeAST;
  void init() override;
};

class FuncNodeLambda final : public FuncNodeAST {
 public:
  FuncNodeLambda(const LambdaSymbol& symbol, FuncCtx& fct);
  void init() override;
};

// FuncNodeBind is a native function as a body.
class FuncNodeBind final : public FuncNode {
 public:
  FuncNodeBind(const FuncBindSymbol& symb, FuncCtx* fct);
  HashedName GetName() const override;

 private:
  const FuncBindSymbol& symb;
};

// Calls. Their children are the argument expressions and, last, the body. Most have it only while they run.

class FuncBaseCallNode : public GroupNode {
 public:
  explicit FuncBaseCallNode(const AST_Call* ast) : ast(ast) {}

  void init() override;
  void deinit() override;
  BHS execute() override;
  // Describe tells who is called, for stack traces.
  virtual void Describe(CallStackInfo& info) const;

  const AST_Call* const ast;  // none for calls by game code

 protected:
  void VisitPassedArgs();
  void Attach(FuncNode& body) { AddBorrowed(body); }
  void Detach(FuncNode& body);

 private:
  static constexpr std::uint64_t NOT_STARTED = ~std::uint64_t{0};  // no value lies above it

  std::uint64_t stack_mark = NOT_STARTED;
  const BehaviorTreeNode* stack_paral_ctx = nullptr;
};

// FuncCallNode calls a script function by name.
class FuncCallNode final : public FuncBaseCallNode {
 public:
  explicit FuncCallNode(const AST_Call& call) : FuncBaseCallNode(&call) {}
  void init() override;
  void deinit() override;

  // FreeBodies are the bodies at rest of one function, most recently freed last.
  using PoolItem = std::unique_ptr<FuncNode>;
  using FreeBodies = std::vector<PoolItem>;
  static PoolItem PoolRequest(const AST_Call& call, FreeBodies& free);
  static void PoolFree(PoolItem item, FreeBodies& free);
  static void PoolClear();

 private:
  void VisitCallArgs(const FuncNode& body);
  void GiveBodyBack();
  FreeBodies& MyPool() { return generation == pool_generation ? *free : FindPool(); }
  FreeBodies& FindPool();

  PoolItem body;  // while the call runs
  bool built = false;
  FreeBodies* free = nullptr;
  int generation = 0;

  // `pool` goes by function id. It is never destroyed, as other pools.
  static inline auto& pool = *new std::unordered_map<std::uint64_t, FreeBodies>;
  static inline int pool_generation = 1;  // grows when the pool is cleared
};

// FuncBindCallNode calls a native function that has arguments or defaults.
class FuncBindCallNode final : public FuncBaseCallNode {
 public:
  explicit FuncBindCallNode(const AST_Call& call) : FuncBaseCallNode(&call) {}
  void init() override;
};

// FuncUserCallNode calls a function value for game code.
class FuncUserCallNode final : public FuncBaseCallNode {
 public:
  explicit FuncUserCallNode(FuncNode& body) : FuncBaseCallNode(nullptr), body(body) { Attach(body); }
  FuncNode& GetFuncNode() const { return body; }
  void Describe(CallStackInfo& info) const override;

 private:
  FuncNode& body;
};

// CallFuncPtr calls a function value in a variable or on the stack.
class CallFuncPtr final : public FuncBaseCallNode {
 public:
  explicit CallFuncPtr(const AST_Call& call) : FuncBaseCallNode(&call) {}
  ~CallFuncPtr() override { ReleaseFunction(); }
  void init() override;
  void deinit() override;

 private:
  void Hold(const DynVal& function);
  void ReleaseFunction();

  FuncCtx* fct_ = nullptr;  // held while the call runs
  bool built = false;
};

// Function values

class FuncCtx final : public DynValRefcounted {
 public:
  static FuncCtx* New(const FuncSymbol& fs);
  static void Del(FuncCtx* fct);
  void Retain() override { count.Add(); }
  void Release(bool can_del) override;
  bool TryDel() override;
  static void PoolClear();

  FuncNode& GetNode();
  FuncUserCallNode& GetCallNode();
  // `Clone` makes a function value of its own, with copies of what was captured by value.
  FuncCtx* Clone() const;
  // AutoClone gives the value itself, or a clone when its body has been handed out.
  FuncCtx* AutoClone() { return fnode_busy ? Clone() : this; }
  static std::unique_ptr<FuncNode> MakeFuncNode(const FuncSymbol* fs, FuncCtx* fct);

  // IsInUse tells whether a call has the body; another call then needs a clone.
  bool IsInUse() const { return called_ || (fnode && fnode->IsActive()); }
  void SetCalled(bool called) { called_ = called; }

  bool IsPooled() const { return count.refs == -1; }
  std::int32_t Refs() const { return count.refs; }

  const FuncSymbol& fs;
  DynValDict mem;  // captured variables

 private:
  explicit FuncCtx(const FuncSymbol& fs) : fs(fs) {}

  HolderCount count;
  std::unique_ptr<FuncNode> fnode;
  std::unique_ptr<FuncUserCallNode> fcall_node;
  bool fnode_busy = false;  // its body or call node was handed out
  bool called_ = false;
  static inline auto& pool = *new std::unordered_map<const FuncSymbol*, std::vector<FuncCtx*>>;
};

// PushFuncCtxNode pushes a new function value: a lambda with its captured variables, or a function by name.
class PushFuncCtxNode final : public BehaviorTreeTerminalNode {
 public:
  explicit PushFuncCtxNode(const FuncSymbol& fs) : fs(fs) {}
  ~PushFuncCtxNode() override { Release(); }
  void init() override;
  void defer() override { Release(); }

 private:
  void Release();

  const FuncSymbol& fs;
  FuncCtx* fct = nullptr;
};

}  // namespace game
