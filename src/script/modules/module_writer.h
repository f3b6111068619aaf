// Writer makes the syntax tree of one module from the statements of builder.h. It knows which function it is at, so
// that a mistake is told with its place.
#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "script/modules/builder.h"
#include "script/modules/symbols.h"

namespace game::vexa {

template <class Record>
Record WithChildren(Records children) {
  Record record;
  record.children = std::move(children);
  return record;
}

inline AST_Block Block(EnumBlock type, Records children) {
  auto block = WithChildren<AST_Block>(std::move(children));
  block.type = type;
  return block;
}

inline AST_Call Access(EnumCall type, std::string_view name, std::uint32_t scope = 0) {
  AST_Call call;
  call.type = type;
  call.nname1 = HashedName::Hash(name);
  call.name = name;
  call.scope_ntype = scope;
  return call;
}

inline const std::uint32_t ARRAY = HashedName::Hash("[]");

class Writer {
 public:
  // A draft finds out which functions have a result, and doesn't know it before.
  Writer(std::vector<Module>& modules, Module& module, const BaseScope& symbols, bool draft)
      : modules(modules), module_(module), symbols(symbols), draft(draft) {}

  AST_Module WriteModule();

  // Value gives one record that leaves one value.
  Poly<AST_Base> Value(const Expr& expr);
  // Condition gives a node that leaves one value, for blocks that count their children.
  Poly<AST_Base> Condition(const Expr& expr);
  Records Statements(const Body& body);
  // Branches gives every statement as one node.
  Records Branches(const Body& body);

  int WriteCall(const Name& function, const std::vector<Expr>& args, Records& records);
  int WriteMethod(const Expr& object, const Name& method, const std::vector<Expr>& args, Records& records);
  AST_Call MemberAccess(EnumCall type, const Name& field);
  std::uint32_t FindClass(const Name& cls);
  AST_Call FunctionValue(const Name& function);
  AST_LambdaDecl WriteLambda(const std::vector<Var>& params, const Body& body, const std::vector<Var>& by_reference);
  AST_Call Variable(EnumCall type, const std::string& name);
  std::string HiddenVariable() { return "#" + std::to_string(++hidden); }
  void SetHasResult() { has_result = true; }
  [[noreturn]] void Fail(const std::string& what) const;

 private:
  static Poly<AST_Base> One(Records records);
  AST_FuncDecl WriteFunction(Module::Func& function);
  void Declare(AST_FuncDecl& decl, const std::string& name) const;
  void WriteParamsAndBody(AST_FuncDecl& decl, const std::vector<Param>& params, const Body& body);
  // FindScript sets the call's module when it finds one.
  const Module::Func* FindScript(const std::string& name, AST_Call& call);
  std::pair<std::uint32_t, const Symbol*> FindMember(const std::string& name);
  int PassNativeArgs(AST_Call& call, const std::vector<Expr>& args, const FuncBindSymbol& native);
  void PassArgs(AST_Call& call, const std::vector<Expr>& args, int params, int defaults);

  std::vector<Module>& modules;
  Module& module_;
  const BaseScope& symbols;
  const bool draft;
  std::string where;
  std::uint32_t line = 0;
  std::set<std::string> variables;  // that the function has named so far
  std::set<std::string> around;     // that a lambda can take along
  std::set<std::uint32_t> imports;
  bool has_result = false;
  int lambdas = 0;
  int hidden = 0;
};

}  // namespace game::vexa
