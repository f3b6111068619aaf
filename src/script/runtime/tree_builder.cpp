// Visits of the interpreter that turn each record of a syntax tree into nodes and symbols.
#include "records/script/syntax_tree.h"
#include "script/modules/builtin_symbols.h"
#include "script/runtime/expression_nodes.h"
#include "script/runtime/function_nodes.h"
#include "script/runtime/interpreter.h"

namespace game {

namespace {

// FUNC has no node here because its children go straight into the function's own node. FOR has
// none either and ends in the error below, as does a value outside the enumeration.
std::unique_ptr<BehaviorTreeInternalNode> MakeBlock(EnumBlock type) {
  switch (type) {
    case EnumBlock::SEQ: return MakeNode<SequentialNode>();
    case EnumBlock::SEQ_: return MakeNode<SequentialNode_>();
    case EnumBlock::DEFER: return MakeNode<DeferNode>();
    case EnumBlock::PARAL: return MakeNode<ParallelNode>();
    case EnumBlock::PARAL_ALL: return MakeNode<ParallelAllNode>();
    case EnumBlock::PRIO: return MakeNode<PriorityNode>();
    case EnumBlock::FOREVER: return MakeNode<ForeverNode>();
    case EnumBlock::IF: return MakeNode<IfNode>();
    case EnumBlock::WHILE: return MakeNode<LoopNode>();
    case EnumBlock::GROUP: return MakeNode<GroupNode>();
    case EnumBlock::UNTIL_FAILURE: return MakeNode<MonitorFailureNode>();
    case EnumBlock::UNTIL_SUCCESS: return MakeNode<MonitorSuccessNode>();
    case EnumBlock::NOT: return MakeNode<InvertNode>();
    case EnumBlock::EVAL: return MakeNode<EvalNode>();
    case EnumBlock::FUNC:
    case EnumBlock::FOR: break;
  }
  throw Error("Unknown block type: " + EnumText(type));
}

// A name that isn't found and one that belongs to another kind of symbol both give null in the
// cast, and so the same error.
const ArrayTypeSymbol& ArrayType(std::uint32_t ntype) {
  const auto* type = dynamic_cast<const ArrayTypeSymbol*>(Interpreter::instance().Symbols().resolve(ntype));
  if (!type) throw Error("Could not find class binding: " + std::to_string(ntype));
  return *type;
}

}  // namespace

// Opens a node: what is appended from here to the matching `PopNode` becomes its child. The
// reference is taken first because `node` is empty after the move, when the parent owns it.
void Interpreter::PushAttachNode(std::unique_ptr<BehaviorTreeInternalNode> node) {
  BehaviorTreeInternalNode& attached = *node;
  if (curr_node) curr_node->addChild(std::move(node));
  PushNode(attached);
}

// Closes the innermost open node and makes the one around it current again, or none if it was the
// outermost. Each call must match one push, or later nodes end up under the wrong parent.
BehaviorTreeInternalNode& Interpreter::PopNode() {
  BehaviorTreeInternalNode& node = *node_stack.Pop();
  curr_node = node_stack.IsEmpty() ? nullptr : node_stack.Peek();
  return node;
}

// Adds a finished node without opening it, so the next one becomes its sibling. Nodes run in the
// order of these calls, which is why the visits below append operands before the operation that
// uses them.
void Interpreter::Append(NodePtr node) {
  if (!curr_node) throw Error("No node is under construction");
  curr_node->addChild(std::move(node));
}

void Interpreter::AppendWithChildren(std::unique_ptr<BehaviorTreeInternalNode> node, const AST& record) {
  PushAttachNode(std::move(node));
  VisitChildren(&record);
  PopNode();
}

// A group of one instant node is that node.
void Interpreter::AppendGroup(const AST& record) {
  // The group is built apart from the tree, since the number and kind of its children are known
  // only after the visit. One instant call is then appended bare; one child that waits, two
  // children or none keep the group around them.
  auto group = MakeNode<GroupNode>();
  Build(*group, [&] { VisitChildren(&record); });
  if (group->Children().size() == 1 && group->Children()[0]->IsInstant())
    Append(group->TakeFirst());
  else
    Append(std::move(group));
}

// An operand that the record lacks is passed on as null instead of being read past the end of the
// children.
void Interpreter::VisitOperand(const AST& operation, std::size_t index) {
  Visit(index < operation.children.size() ? operation.children[index].get() : nullptr);
}

// Declarations

void Interpreter::DoVisit(const AST_Module& module) {
  // Collects the nodes that the module's own statements make, such as those for its variables. It
  // is run once here and then dropped; declarations of functions and classes leave symbols
  // instead.
  GroupNode initialization;
  // The global scope is on top while the nodes are built and run, and both ways out take it off
  // again, so a failed module doesn't leave it behind.
  PushScope(glob_mem);
  try {
    Build(initialization, [&] { VisitChildren(&module); });
    const BHS status = initialization.run();
    // RUNNING is an error too, so nothing in a global initialization may wait for a later tick.
    if (status != BHS::SUCCESS) throw Error(std::string("Global initialization bad status: ") + Name(status));
  } catch (...) {
    PopScope();
    throw;
  }
  PopScope();
}

// The modules are loaded during the visit, so their symbols are there for the declarations that
// follow the import.
void Interpreter::DoVisit(const AST_Import& import) {
  for (const std::uint32_t id : import.modules) LoadModule(id);
}

// Makes no node of its own: the children land in whichever node is current.
void Interpreter::DoVisit(const AST_Interim& group) {
  VisitChildren(&group);
}

void Interpreter::DoVisit(const AST_FuncDecl& decl) {
  // The check must come before the definition, or the function would collide with itself.
  CheckFuncIsUnique(AST_Util::Name(decl));
  Symbols().define(std::make_shared<FuncSymbolAST>(&Symbols(), decl));
}

void Interpreter::DoVisit(const AST_LambdaDecl& decl) {
  const HashedName name = AST_Util::Name(decl);
  // A lambda's record is visited again whenever the function around it is built again. Its symbol
  // is then already there and is used as it is; the check for uniqueness would reject it. A symbol
  // of another kind under this name still goes through that check.
  if (!dynamic_cast<LambdaSymbol*>(Symbols().resolve(name))) {
    CheckFuncIsUnique(name);
    Symbols().define(std::make_shared<LambdaSymbol>(&Symbols(), decl));
  }
  AddFunctionValue(name);
}

void Interpreter::DoVisit(const AST_ClassDecl& decl) {
  const HashedName name = AST_Util::Name(decl);
  CheckNameIsUnique(name);
  // Null if the name doesn't resolve to a class.
  const auto* parent = dynamic_cast<const ClassSymbol*>(Symbols().resolve(AST_Util::ParentName(decl)));
  const auto cls = std::make_shared<ClassSymbolAST>(name, decl, parent);
  // Fields and methods are defined in the class before the class itself is, so a lookup by name
  // finds it complete. Children of other kinds are passed over.
  for (const auto& child : decl.children) {
    if (const auto* field = child.as<AST_VarDecl>())
      cls->define(std::make_shared<FieldSymbolAST>(AST_Util::Name(*field), field->ntype));
    else if (const auto* method = child.as<AST_FuncDecl>())
      cls->define(std::make_shared<FuncSymbolAST>(parent, *method));
  }
  Symbols().define(cls);
}

void Interpreter::DoVisit(const AST_EnumDecl& decl) {
  CheckNameIsUnique(AST_Util::Name(decl));
  Symbols().define(std::make_shared<EnumSymbolAST>(AST_Util::Name(decl)));
}

// Statements

void Interpreter::DoVisit(const AST_Block& block) {
  if (block.type == EnumBlock::GROUP) return AppendGroup(block);
  if (block.type != EnumBlock::FUNC) return AppendWithChildren(MakeBlock(block.type), block);
  // A function body has no block node, so it can be visited only while the function's own node is
  // the current one.
  if (!dynamic_cast<FuncNode*>(curr_node)) throw Error("Current node is not a func");
  VisitChildren(&block);
}

void Interpreter::DoVisit(const AST_Return& node) {
  // The value comes first, so it has been computed by the time the return runs.
  VisitChildren(&node);
  Append(MakeNode<ReturnNode>());
}

void Interpreter::DoVisit(const AST_Break&) {
  Append(MakeNode<BreakNode>());
}
void Interpreter::DoVisit(const AST_PopValue&) {
  Append(MakeNode<PopValueNode>());
}

void Interpreter::DoVisit(const AST_VarDecl& node) {
  // The initial value, if there is one, is computed ahead of the declaration.
  VisitChildren(&node);
  Append(MakeNode<VarAccessNode>(AST_Util::Name(node), VarAccessNode::DECLARE));
}

void Interpreter::DoVisit(const AST_Inc& node) {
  Append(MakeNode<IncNode>(node.nname));
}
void Interpreter::DoVisit(const AST_Dec& node) {
  Append(MakeNode<DecNode>(node.nname));
}

// Calls and other accesses by name

void Interpreter::DoVisit(const AST_Call& call) {
  // One record type stands for reads, writes, indexing and calls, and `type` picks the node. For
  // elements and members `scope_ntype` names the type that they belong to, while plain variables
  // need the name alone.
  const HashedName name = AST_Util::Name(call);
  switch (call.type) {
    case EnumCall::VAR: return Append(MakeNode<VarAccessNode>(name, VarAccessNode::READ));
    case EnumCall::VARW: return Append(MakeNode<VarAccessNode>(name, VarAccessNode::WRITE));
    case EnumCall::GVAR: return Append(MakeNode<VarAccessNode>(name, VarAccessNode::READ_GLOBAL));
    case EnumCall::GVARW: return Append(MakeNode<VarAccessNode>(name, VarAccessNode::WRITE_GLOBAL));
    case EnumCall::FUNC:
    case EnumCall::MFUNC: return AddFuncCallNode(call);
    case EnumCall::ARR_IDX: return Append(ArrayType(call.scope_ntype).Create_At());
    case EnumCall::ARR_IDXW: return Append(ArrayType(call.scope_ntype).Create_SetAt());
    case EnumCall::FUNC2VAR: return AddFunctionValue(name);
    case EnumCall::FUNC_PTR:
    case EnumCall::FUNC_PTR_POP: return Append(MakeNode<CallFuncPtr>(call));
    case EnumCall::MVAR: return Append(MakeNode<MVarAccessNode>(call.scope_ntype, name, MVarAccessNode::READ));
    case EnumCall::MVARW: return Append(MakeNode<MVarAccessNode>(call.scope_ntype, name, MVarAccessNode::WRITE));
    case EnumCall::MVARREF: return Append(MakeNode<MVarAccessNode>(call.scope_ntype, name, MVarAccessNode::REFERENCE));
  }
  throw Error("Unsupported call type: " + EnumText(call.type));
}

// Anything that isn't native gets a `FuncCallNode`. A native function's own node is used directly
// only if the call passes no arguments and the function has no defaults: with one default and none
// passed, `FuncBindCallNode` is still needed.
void Interpreter::AddFuncCallNode(const AST_Call& call) {
  const auto* native = dynamic_cast<const FuncBindSymbol*>(ResolveFuncSymbol(call));
  if (!native) return Append(MakeNode<FuncCallNode>(call));
  if (call.cargs_bits == 0 && native->def_args_num == 0) return Append(native->func_creator());
  Append(MakeNode<FuncBindCallNode>(call));
}

// Serves both lambdas and functions named as values. The symbol must exist by now, which is why
// the visit of a lambda defines it first.
void Interpreter::AddFunctionValue(const HashedName& name) {
  const auto* function = dynamic_cast<const FuncSymbol*>(Symbols().resolve(name));
  if (!function) throw Error("Could not find func:" + name.s);
  Append(MakeNode<PushFuncCtxNode>(*function));
}

// Expressions

void Interpreter::DoVisit(const AST_Literal& node) {
  Append(MakeNode<LiteralNode>(node));
}

void Interpreter::DoVisit(const AST_BinaryOpExp& node) {
  if (node.type != EnumBinaryOp::AND && node.type != EnumBinaryOp::OR) {
    auto operation = MakeNode<BinaryOpNode>(node);
    // Only operands that the operation takes from the stack get nodes. If the left one isn't on
    // the stack and the right one is a call, the nodes are the call and then the operation; a node
    // for the left one would leave a value that nobody takes.
    if (operation->left.IsOnStack()) VisitOperand(node, 0);
    if (operation->right.IsOnStack()) VisitOperand(node, 1);
    return Append(std::move(operation));
  }
  PushAttachNode(MakeNode<LogicOpNode>(node.type));
  for (const auto& operand : node.children) {
    // An operand may take several nodes, such as a call with its arguments. The group around it
    // gives the logic node exactly one child for each operand.
    PushAttachNode(MakeNode<GroupNode>());
    Visit(operand.get());
    PopNode();
  }
  PopNode();
}

void Interpreter::DoVisit(const AST_UnaryOpExp& node) {
  VisitChildren(&node);
  Append(MakeNode<UnaryOpNode>(node));
}

void Interpreter::DoVisit(const AST_TypeCast& node) {
  VisitChildren(&node);
  Append(MakeNode<TypeCastNode>(node));
}

void Interpreter::DoVisit(const AST_New& node) {
  Append(MakeNode<ConstructNode>(AST_Util::Name(node)));
}

void Interpreter::DoVisit(const AST_JsonObj& node) {
  // The object is made before its members, as each pair writes into it. For {x: 1, y: 2} the order
  // is construct, 1, write x, 2, write y.
  Append(MakeNode<ConstructNode>(node.ntype));
  VisitChildren(&node);
}

void Interpreter::DoVisit(const AST_JsonPair& node) {
  VisitChildren(&node);
  Append(MakeNode<MVarAccessNode>(node.scope_ntype, AST_Util::Name(node), MVarAccessNode::WRITE_INSIDE));
}

void Interpreter::DoVisit(const AST_JsonArr& node) {
  const ArrayTypeSymbol& type = ArrayType(node.ntype);
  Append(type.Create_New());
  // A marker among the children adds the item built before it. Children 1, marker, 2 give new, 1,
  // add, 2, add.
  for (const auto& child : node.children) {
    if (child.as<AST_JsonArrAddItem>())
      Append(type.Create_Add(true));
    else
      Visit(child.get());
  }
  // No marker follows the last item, so it is added here; an empty array has none to add.
  if (!node.children.empty()) Append(type.Create_Add(true));
}

}  // namespace game
