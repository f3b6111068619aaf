/*
 * Routes each syntax tree record to the visitor handler for its class, and reads the parts, names
 * and flags that records keep in packed form. Dispatch goes by the address of the table a record
 * reports, so Visit finds the handler and VisitChildren feeds the children of a record back into
 * Visit. The AST_Util functions split a variable's number into a name and a reference bit, and
 * New_UseParam puts the two together again.
 */
#include "script/modules/syntax_tree.h"

#include <unordered_map>

#include "core/log.h"
#include "engine/base/error.h"
#include "records/script/syntax_tree.h"
#include "script/runtime/behavior_tree.h"

namespace game {

// The match is exact: a record whose table merely derives from a listed one is refused with the
// same error as an unknown one.
void AST_Visitor::Visit(const AST_Base* node) {
  if (!node) throw Error("NULL node");
  using Handler = void (*)(AST_Visitor&, const AST_Base&);
// The lambda captures nothing, so it converts to a plain function pointer. Its static_cast holds
// because the key beside it is the table of that very class.
#define HANDLER(Class)                                                                                            \
  {                                                                                                               \
    &Class::TABLE, [](AST_Visitor& self, const AST_Base& node) { self.DoVisit(static_cast<const Class&>(node)); } \
  }
  // Built on the first call and shared by all visitors. A new record class needs an entry here as
  // well as its own DoVisit overload.
  static const std::unordered_map<const RecordTable*, Handler> handlers{
      HANDLER(AST_Interim),  HANDLER(AST_Block),       HANDLER(AST_Literal),    HANDLER(AST_Call),
      HANDLER(AST_VarDecl),  HANDLER(AST_LambdaDecl),  HANDLER(AST_FuncDecl),   HANDLER(AST_ClassDecl),
      HANDLER(AST_EnumDecl), HANDLER(AST_TypeCast),    HANDLER(AST_Return),     HANDLER(AST_Break),
      HANDLER(AST_PopValue), HANDLER(AST_BinaryOpExp), HANDLER(AST_UnaryOpExp), HANDLER(AST_New),
      HANDLER(AST_Inc),      HANDLER(AST_Dec),         HANDLER(AST_JsonObj),    HANDLER(AST_JsonArr),
      HANDLER(AST_JsonPair), HANDLER(AST_Import),      HANDLER(AST_Module)};
#undef HANDLER
  const auto handler = handlers.find(&node->getTable());
  if (handler == handlers.end()) throw Error("Not known type: " + std::string(node->getTable().name));
  handler->second(*this, *node);
}

// A null node or one without a child list is passed over, but a null entry within the list makes
// Visit throw.
void AST_Visitor::VisitChildren(const AST_Base* node) {
  const auto* children = node ? AST_Util::GetChildren(*node) : nullptr;
  if (!children) return;
  for (const auto& child : *children) Visit(child.get());
}

std::function<void(const std::string&)> Util::Error = [](const std::string& text) { Log::Error(text); };

namespace AST_Util {

namespace {

// An index past the end gives null, so a record with too few children reads as lacking that part.
const AST* ChildAt(const AST& node, std::size_t index) {
  return index < node.children.size() ? node.children[index].as<AST>() : nullptr;
}

}  // namespace

// The DerivesFrom test is what makes the static_cast valid. The result points into the node and
// lives no longer than it.
const std::vector<Poly<AST_Base>>* GetChildren(const AST_Base& node) {
  return node.getTable().DerivesFrom(AST::TABLE) ? &static_cast<const AST&>(node).children : nullptr;
}

const AST* fparams(const AST_FuncDecl& func) {
  return ChildAt(func, 0);
}
const AST* block(const AST_FuncDecl& func) {
  return ChildAt(func, 1);
}

// A parameter counts when it has a child of its own: of three parameters where two have one, the
// result is 2. Their positions aren't checked.
int GetDefaultArgsNum(const AST_FuncDecl& func) {
  int with_default = 0;
  if (const AST* params = fparams(func))
    for (const auto& param : params->children)
      if (const AST* variable = param.as<AST>(); variable && !variable->children.empty()) ++with_default;
  return with_default;
}

HashedName Name(const AST_FuncDecl& func) {
  return {func.nname1, func.nname2, func.name};
}
HashedName Name(const AST_ClassDecl& cls) {
  return {cls.nname, 0, cls.name};
}
HashedName ParentName(const AST_ClassDecl& cls) {
  return {cls.nparent, 0, cls.parent};
}
HashedName Name(const AST_EnumDecl& enumeration) {
  return {enumeration.nname, 0, enumeration.name};
}
// The mask strips the flag bits, so 0x20000123 and 0x123 give the same name; IsRef reads the bit
// dropped here.
HashedName Name(const AST_VarDecl& variable) {
  return {variable.nname & NAME_MASK, 0, variable.name};
}
HashedName Name(const AST_UseParam& captured) {
  return {captured.nname & NAME_MASK, 0, captured.name};
}
HashedName Name(const AST_Call& call) {
  return {call.nname1, call.nname2, call.name};
}
HashedName Name(const AST_New& construct) {
  return {construct.ntype, 0, construct.type};
}
HashedName Name(const AST_JsonPair& pair) {
  return {pair.nname, 0, pair.name};
}
bool IsRef(const AST_VarDecl& variable) {
  return variable.nname & BY_REFERENCE;
}
bool IsRef(const AST_UseParam& captured) {
  return captured.nname & BY_REFERENCE;
}

std::uint64_t nname(const AST_Call& call) {
  return HashedName::Join(call.nname1, call.nname2);
}

// A call without a second number takes the type of its scope instead, so equal names called from
// different scopes get different keys.
std::uint64_t FuncId(const AST_Call& call) {
  return HashedName::Join(call.nname1, call.nname2 ? call.nname2 : call.scope_ntype);
}

// With is_ref, 0x123 is stored as 0x20000123. The text is kept only under Util::DEBUG, so nothing
// may depend on it otherwise.
AST_UseParam New_UseParam(const HashedName& name, bool is_ref) {
  AST_UseParam captured;
  captured.nname = std::uint32_t(name.n) | (is_ref ? BY_REFERENCE : 0);
  if (Util::DEBUG) captured.name = name.s;
  return captured;
}

}  // namespace AST_Util
}  // namespace game
