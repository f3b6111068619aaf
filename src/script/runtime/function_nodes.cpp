/*
 * Runs function calls: the argument nodes push their values, the body, which stands as the last
 * child, takes them, and a successful call leaves its result on the value stack. Calls of script
 * functions and function values attach a body for the time of one call and detach it in deinit, so
 * nested calls of one function don't share variables. Those bodies come from a pool kept by
 * function, or from a function value's context, which also carries captured variables and is
 * itself pooled by symbol. Clean-up goes through Ending, so one failing step doesn't keep the next
 * from running.
 */
#include "script/runtime/function_nodes.h"

#include "script/modules/builtin_symbols.h"

namespace game {

namespace {

// VariableScope has the variables of a function while it runs.
class VariableScope {
 public:
  explicit VariableScope(DynValDict& table) { Vm().PushScope(table); }
  VariableScope(const VariableScope&) = delete;
  ~VariableScope() { Vm().PopScope(); }
};

// LastVariableScope does the same for the function's end, which needs no place on the stack. The variables go with it.
class LastVariableScope {
 public:
  explicit LastVariableScope(DynValDict& table) : table(table), outer(Vm().SwapScope(&table)) {}
  LastVariableScope(const LastVariableScope&) = delete;
  ~LastVariableScope() {
    Vm().SwapScope(outer);
    table.Clear();
  }

 private:
  DynValDict& table;
  DynValDict* const outer;
};

std::int32_t HashCode(const void* record) {
  return std::int32_t(reinterpret_cast<std::uintptr_t>(record) >> 4);
}

void DescribeDeclaration(const FuncNode& body, CallStackInfo& info) {
  const auto* script_function = dynamic_cast<const FuncNodeAST*>(&body);
  if (!script_function) return;
  const AST_FuncDecl& decl = script_function->decl;
  info.func_name = decl.name;
  info.func_id = decl.nname1;
  info.module_id = decl.nname2;
  info.func_hash = HashCode(&decl);
}

}  // namespace

// Bodies

void FuncNode::init() {
  active = true;
  SequentialNode::init();
}

void FuncNode::deinit() {
  Ending ending;
  ending.Do([this] { SequentialNode::deinit(); });
  active = false;
  ending.Tell();
}

FuncNodeAST::FuncNodeAST(const AST_FuncDecl& decl, FuncCtx* fct)
    : FuncNode(fct), decl(decl), defaults(AST_Util::GetDefaultArgsNum(decl)) {
  const AST* params = AST_Util::fparams(decl);
  if (!params) return;
  for (const auto& child : params->children) {
    const auto* param = child.as<AST_VarDecl>();
    if (!param) throw Error("Function " + AST_Util::Name(decl).ToString() + " has a parameter that is none");
    params_.push_back({param, param->nname & NAME_MASK, AST_Util::IsRef(*param)});
  }
}

const AST_VarDecl* FuncNodeAST::GetDeclArg(int i) const {
  return i >= 0 && i < GetTotalArgsNum() ? params_[std::size_t(i)].record : nullptr;
}

void FuncNodeAST::Inflate() {
  if (inflated) return;
  Vm().Build(*this, [this] { Vm().Visit(AST_Util::block(decl)); });
  // Set after Build, so a block that fails to compile is tried again on the next run.
  inflated = true;
}

void FuncNodeAST::TakeArguments() {
  // Arguments were pushed from left to right, so the last parameter's is on top: for f(a, b), b is
  // taken first.
  for (auto param = params_.rbegin(); param != params_.rend(); ++param) {
    if (param->by_reference)
      mem.Set(param->name, Vm().Take());
    else
      Vm().PopInto(mem, param->name);
  }
}

void FuncNodeAST::init() {
  Inflate();
  FuncNode::init();
  TakeArguments();
}

BHS FuncNodeAST::execute() {
  // The scope is pushed for each call of execute, so a function that returns RUNNING doesn't leave
  // its variables in force meanwhile.
  const VariableScope scope(mem);
  ExecutionFlowState& flow = Vm().execution_flow_state;
  for (; currentPosition < Count(); ++currentPosition) {
    BehaviorTreeNode& statement = Child(currentPosition);
    const BHS status = statement.Advance();
    const bool returned = flow == ExecutionFlowState::Return;
    // Return ends at this function: the flag goes back to Regular before Finish, and the
    // statements after it are skipped. SUCCESS is reported whatever the statement's own status
    // was.
    if (returned) flow = ExecutionFlowState::Regular;
    if (!statement.IsInstant()) statement.Finish(status);
    if (returned) return BHS::SUCCESS;
    if (status != BHS::SUCCESS) return status;
  }
  return BHS::SUCCESS;
}

void FuncNodeAST::deinit() {
  // Statements that are still cleaning up can reach the variables; the table is emptied
  // afterwards.
  const LastVariableScope scope(mem);
  FuncNode::deinit();
}

void MethodNodeAST::init() {
  static const std::uint64_t this_keyword_hashed_name = HashedName::Hash("this");
  FuncNodeAST::init();
  // The object was pushed before the arguments, so it is on top only once they are taken.
  mem.Set(this_keyword_hashed_name, Vm().TakeOwn());
}

FuncNodeLambda::FuncNodeLambda(const LambdaSymbol& symbol, FuncCtx& fct) : FuncNodeAST(symbol.decl, &fct) {}

void FuncNodeLambda::init() {
  // deinit empties mem, so the captured variables are copied in from the context for each run.
  mem.CopyFrom(fct->mem);
  FuncNodeAST::init();
}

FuncNodeBind::FuncNodeBind(const FuncBindSymbol& symb, FuncCtx* fct) : FuncNode(fct), symb(symb) {
  if (!symb.func_creator) throw Error("Function binding is not found: " + symb.name.ToString());
  addChild(symb.func_creator());
}

HashedName FuncNodeBind::GetName() const {
  return symb.name;
}

// Calls

void FuncBaseCallNode::init() {
  GroupNode::init();
  // The mark is taken before an argument runs; deinit uses it to remove what a cut-off call left
  // behind.
  stack_mark = Vm().StackMark();
  stack_paral_ctx = Vm().CurrentCtx();
}

BHS FuncBaseCallNode::execute() {
  // The body is the last child. With two arguments, children 0 and 1 are the arguments and 2 is
  // the body.
  const int args = Count() - 1;
  for (; currentPosition < args; ++currentPosition) {
    const BHS status = Child(currentPosition).RunInBlock();
    if (status != BHS::SUCCESS) return status;
  }
  Vm().PushCall(*this);
  try {
    const BHS status = Child(currentPosition).run();
    Vm().PopCall();
    return status;
  } catch (...) {
    // The trace is kept while this call still stands on the call stack; after PopCall it would be
    // missing.
    Vm().KeepTrace();
    Vm().PopCall();
    throw;
  }
}

void FuncBaseCallNode::deinit() {
  Ending ending;
  ending.Do([this] { GroupNode::deinit(); });
  // A successful call leaves its result on the stack, so values are dropped only for other
  // endings.
  if (currStatus != BHS::SUCCESS) Vm().PopValuesUntilMark(stack_mark, stack_paral_ctx);
  stack_mark = NOT_STARTED;
  ending.Tell();
}

void FuncBaseCallNode::Describe(CallStackInfo& info) const {
  if (!ast) {
    info.func_name = "?";
    return;
  }
  info.func_name = ast->name;
  info.func_id = ast->nname1;
  info.module_id = ast->nname2;
  info.func_hash = HashCode(ast);
}

void FuncBaseCallNode::VisitPassedArgs() {
  const auto count = std::size_t(FuncArgsInfo{ast->cargs_bits}.CountArgs());
  for (std::size_t i = 0; i < count; ++i) Vm().Visit(i < ast->children.size() ? ast->children[i].get() : nullptr);
}

void FuncBaseCallNode::Detach(FuncNode& body) {
  // The body may not be attached yet if init threw, hence the check. Popping leaves the body
  // alive, as it belongs to the call node or its function context.
  if (children.empty() || children.back() != &body) return;
  children.pop_back();
  body.currStatus = BHS::NONE;
}

FuncCallNode::FreeBodies& FuncCallNode::FindPool() {
  free = &pool[AST_Util::FuncId(*ast)];
  generation = pool_generation;
  return *free;
}

void FuncCallNode::init() {
  if (!body) {
    body = PoolRequest(*ast, MyPool());
    // The arguments are built once, and only now, because default values are found through the
    // body. The body itself is borrowed anew for each call, so a function that calls itself gets
    // another one at each depth.
    if (!built) Vm().Build(*this, [this] { VisitCallArgs(*body); });
    built = true;
    Attach(*body);
  }
  FuncBaseCallNode::init();
}

void FuncCallNode::deinit() {
  Ending ending;
  ending.Do([this] { FuncBaseCallNode::deinit(); });
  if (body) GiveBodyBack();
  ending.Tell();
}

void FuncCallNode::GiveBodyBack() {
  Detach(*body);
  // PoolClear makes free point into a pool that is gone, so the generation is compared before free
  // is used.
  if (generation == pool_generation)
    PoolFree(std::move(body), *free);
  else
    body.reset();  // the modules have been loaded anew meanwhile
}

void FuncCallNode::VisitCallArgs(const FuncNode& body) {
  const FuncArgsInfo args{ast->cargs_bits};
  const int required = body.GetRequiredArgsNum();
  int passed = 0;
  for (int j = 0; j < body.GetTotalArgsNum(); ++j) {
    // Example: one required parameter of three, with the first default used and two arguments
    // written. Parameter 0 takes written argument 0, parameter 1 its default and parameter 2
    // written argument 1.
    if (j >= required && args.IsDefaultArgUsed(j - required)) {
      const AST_VarDecl* param = body.GetDeclArg(j);
      if (param->children.empty())
        throw Error("Bad default arg at idx " + std::to_string(j) + ", func " + body.GetName().ToString());
      Vm().Visit(param->children[0].get());
    } else if (passed < args.CountArgs()) {
      const auto next = std::size_t(passed++);
      Vm().Visit(next < ast->children.size() ? ast->children[next].get() : nullptr);
    }
  }
}

FuncCallNode::PoolItem FuncCallNode::PoolRequest(const AST_Call& call, FreeBodies& free) {
  if (free.empty()) {
    PoolItem body = Vm().GetFuncNode(call);
    if (!dynamic_cast<FuncNodeAST*>(body.get())) throw Error("Not expected type of node");
    return body;
  }
  PoolItem body = std::move(free.back());
  free.pop_back();
  return body;
}

void FuncCallNode::PoolFree(PoolItem item, FreeBodies& free) {
  if (item->currStatus == BHS::RUNNING) throw Error(std::string("Bad status: ") + Name(item->currStatus));
  free.push_back(std::move(item));
}

void FuncCallNode::PoolClear() {
  pool.clear();
  ++pool_generation;
}

void FuncBindCallNode::init() {
  if (children.empty()) {
    const auto* symbol = dynamic_cast<FuncBindSymbol*>(Vm().ResolveFuncSymbol(*ast));
    if (!symbol) throw Error("Function binding is not found: " + AST_Util::Name(*ast).ToString());
    Vm().Build(*this, [&] {
      VisitPassedArgs();
      addChild(symbol->func_creator());
    });
  }
  FuncBaseCallNode::init();
}

void FuncUserCallNode::Describe(CallStackInfo& info) const {
  info.func_name = "?";
  DescribeDeclaration(body, info);
}

void CallFuncPtr::init() {
  if (!fct_) {
    if (ast->type == EnumCall::FUNC_PTR_POP)
      Hold(*Vm().Take());
    else
      Hold(*Vm().GetScopeValue(AST_Util::Name(*ast)));
    if (!built) Vm().Build(*this, [this] { VisitPassedArgs(); });
    built = true;
    Attach(fct_->GetNode());
  }
  FuncBaseCallNode::init();
}

void CallFuncPtr::Hold(const DynVal& function) {
  auto* fct = function.obj().Get<FuncCtx>();
  if (!fct) throw Error("No function to call: " + AST_Util::Name(*ast).ToString());
  // A context has one body and one set of variables, so a call that meets it in use, as in
  // recursion, works on a clone.
  fct_ = fct->IsInUse() ? fct->Clone() : fct;
  fct_->Retain();
  fct_->SetCalled(true);
}

void CallFuncPtr::deinit() {
  Ending ending;
  ending.Do([this] { FuncBaseCallNode::deinit(); });
  // The body has to stay attached until the base class has ended it; only then may the context go.
  ReleaseFunction();
  ending.Tell();
}

void CallFuncPtr::ReleaseFunction() {
  if (!fct_) return;
  // fct_ is emptied first, so a second release does nothing. Detach comes before Release, which
  // may send the context and its body to the pool.
  FuncCtx* function = std::exchange(fct_, nullptr);
  Detach(function->GetNode());
  function->SetCalled(false);
  function->Release(true);
}

// Function values

FuncCtx* FuncCtx::New(const FuncSymbol& fs) {
  std::vector<FuncCtx*>& resting = pool[&fs];
  FuncCtx* fct = resting.empty() ? new FuncCtx(fs) : resting.back();
  if (!resting.empty()) resting.pop_back();
  fct->count.Take();
  return fct;
}

void FuncCtx::Del(FuncCtx* fct) {
  fct->count.Rest();
  fct->mem.Clear();
  fct->fnode_busy = false;
  if (fct->fnode && fct->fnode->currStatus == BHS::RUNNING) {  // it was cut off, and would go on in the middle
    fct->fcall_node.reset();
    fct->fnode.reset();
  }
  pool[&fct->fs].push_back(fct);
}

void FuncCtx::Release(bool can_del) {
  count.Remove();
  if (can_del) TryDel();
}

bool FuncCtx::TryDel() {
  if (count.refs != 0) return false;
  Del(this);
  return true;
}

// Swapping the pool for an empty map first keeps the iteration valid when a deleted context sends
// others to rest; the outer loop then deletes those.
void FuncCtx::PoolClear() {
  // A context that goes may send those that its body held into the pool.
  while (!pool.empty())
    for (auto& [symbol, resting] : std::exchange(pool, {}))
      for (FuncCtx* fct : resting) delete fct;
}

FuncNode& FuncCtx::GetNode() {
  fnode_busy = true;
  if (!fnode) fnode = MakeFuncNode(&fs, this);
  return *fnode;
}

FuncUserCallNode& FuncCtx::GetCallNode() {
  if (!fcall_node) fcall_node = std::make_unique<FuncUserCallNode>(GetNode());
  // A kept call node skips GetNode, so the flag has to be set here as well.
  fnode_busy = true;
  return *fcall_node;
}

FuncCtx* FuncCtx::Clone() const {
  if (IsPooled()) throw Error("Invalid state");
  FuncCtx* clone = New(fs);
  if (const auto* lambda = dynamic_cast<const LambdaSymbol*>(&fs)) {
    for (const AST_UseParam& captured : lambda->decl.useparams) {
      DynVal* value = mem.Get(AST_Util::Name(captured));
      // A variable captured by reference shares its DynVal with the original, one captured by
      // value gets a clone of it.
      if (AST_Util::IsRef(captured))
        clone->mem.Set(AST_Util::Name(captured), value);
      else
        clone->mem.Set(AST_Util::Name(captured), Unheld(value->ValueClone()));
    }
  }
  return clone;
}

std::unique_ptr<FuncNode> FuncCtx::MakeFuncNode(const FuncSymbol* fs, FuncCtx* fct) {
  if (const auto* function = dynamic_cast<const FuncSymbolAST*>(fs)) {
    if (dynamic_cast<const ClassSymbol*>(fs->scope)) return std::make_unique<MethodNodeAST>(function->decl, fct);
    return std::make_unique<FuncNodeAST>(function->decl, fct);
  }
  // A lambda's body copies captured variables from its context, so without one it ends in the
  // error below.
  if (const auto* lambda = dynamic_cast<const LambdaSymbol*>(fs); lambda && fct)
    return std::make_unique<FuncNodeLambda>(*lambda, *fct);
  if (const auto* native = dynamic_cast<const FuncBindSymbol*>(fs)) return std::make_unique<FuncNodeBind>(*native, fct);
  throw Error("Unknown symbol type");
}

void PushFuncCtxNode::init() {
  Release();
  fct = FuncCtx::New(fs);
  fct->Retain();
  if (const auto* lambda = dynamic_cast<const LambdaSymbol*>(&fs)) {
    for (const AST_UseParam& captured : lambda->decl.useparams) {
      // Captured variables are read from the scope that is current when the function value is
      // pushed, not when it is called.
      DynVal* value = Vm().GetScopeValue(AST_Util::Name(captured));
      if (AST_Util::IsRef(captured))
        fct->mem.Set(AST_Util::Name(captured), value);
      else
        fct->mem.Set(AST_Util::Name(captured), Unheld(value->ValueClone()));
    }
  }
  Vm().PushValue(DynVal::NewObj(fct));
}

void PushFuncCtxNode::Release() {
  if (fct) std::exchange(fct, nullptr)->Release(true);
}

}  // namespace game
