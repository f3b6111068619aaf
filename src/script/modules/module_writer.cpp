/*
 * Turns the statements of a module into its syntax tree and checks names, argument counts and
 * values on the way. Statements and expressions call back into the writer, append records to the
 * list they are given, and expressions tell how many values they leave. Along the way the writer
 * gathers state that later steps use: the variables named so far, the modules to import, and
 * whether the function has a result. That last fact is stored in the module's own function, where
 * calls look it up, so a draft pass has to come before the real one.
 */
#include "script/modules/module_writer.h"

#include <algorithm>
#include <iterator>

#include "script/modules/builtin_symbols.h"
#include "script/runtime/interpreter.h"

namespace game::vexa {

AST_Module Writer::WriteModule() {
  AST_Module tree;
  tree.nname = module_.Id();
  tree.name = module_.name;
  Records functions;
  for (Module::Func& function : module_.functions) functions.emplace_back(WriteFunction(function));
  where = "its globals";
  // Records of the globals go behind those of the functions in the same list. Both can add to
  // `imports`, so the import record is made after them, though it stands first in the tree.
  for (const Stmt& statement : module_.globals) statement.write(*this, functions);
  if (!imports.empty()) {
    AST_Import import;
    import.modules.assign(imports.begin(), imports.end());
    tree.children.emplace_back(std::move(import));
  }
  std::move(functions.begin(), functions.end(), std::back_inserter(tree.children));
  return tree;
}

Poly<AST_Base> Writer::Value(const Expr& expr) {
  Records records;
  const int values = expr.write(*this, records);
  // In a draft, a call to a function that hasn't been written yet still counts as leaving no
  // value, so a wrong number is an error only in the real pass.
  if (values != 1 && !draft) Fail("a value is needed, not " + std::to_string(values));
  return One(std::move(records));
}

Poly<AST_Base> Writer::Condition(const Expr& expr) {
  Records records;
  records.push_back(Value(expr));
  return Block(EnumBlock::GROUP, std::move(records));
}

Records Writer::Statements(const Body& body) {
  Records records;
  for (const Stmt& statement : body) statement.write(*this, records);
  return records;
}

// The result has one node per statement, in the same order, so a position tells the statement. One
// that writes no record or several gets a group around them; one that writes a single block is
// taken as it is, without a second block around it.
Records Writer::Branches(const Body& body) {
  Records branches;
  for (const Stmt& statement : body) {
    Records records;
    statement.write(*this, records);
    if (records.size() == 1 && records[0].as<AST_Block>())
      branches.push_back(std::move(records[0]));
    else
      branches.emplace_back(Block(EnumBlock::GROUP, std::move(records)));
  }
  return branches;
}

// Returns how many values the call leaves. A script function is looked for first and so hides a
// host function of the same name.
int Writer::WriteCall(const Name& function, const std::vector<Expr>& args, Records& records) {
  line = function.line;
  AST_Call call = Access(EnumCall::FUNC, function.text);
  int results = 0;
  if (const Module::Func* script = FindScript(function.text, call)) {
    // Only the number of defaults is passed on. PassArgs takes them to be the last parameters.
    const auto defaults = std::count_if(script->params.begin(), script->params.end(),
                                        [](const Param& param) { return param.initial != nullptr; });
    PassArgs(call, args, int(script->params.size()), int(defaults));
    results = script->has_result;
  } else {
    const auto* native = dynamic_cast<const FuncBindSymbol*>(symbols.resolve(HashedName(function.text)));
    if (!native) Fail("no function " + function.text);
    results = PassNativeArgs(call, args, *native);
  }
  records.emplace_back(std::move(call));
  return results;
}

// The object's value is a record of its own ahead of the call, while the arguments are the call's
// children. The scope is the class that the text names, even when the member comes from a class it
// derives from.
int Writer::WriteMethod(const Expr& object, const Name& method, const std::vector<Expr>& args, Records& records) {
  line = method.line;
  const auto& [cls, member] = FindMember(method.text);
  const auto* native = dynamic_cast<const FuncBindSymbol*>(member);
  if (!native) Fail(method.text + " is no method");
  records.push_back(Value(object));
  AST_Call call = Access(EnumCall::MFUNC, native->name.s, cls);
  const int results = PassNativeArgs(call, args, *native);
  records.emplace_back(std::move(call));
  return results;
}

AST_Call Writer::MemberAccess(EnumCall type, const Name& field) {
  line = field.line;
  const auto& [cls, member] = FindMember(field.text);
  if (!dynamic_cast<const FieldSymbol*>(member)) Fail(field.text + " is no field");
  return Access(type, member->name.s, cls);
}

std::uint32_t Writer::FindClass(const Name& cls) {
  line = cls.line;
  if (!dynamic_cast<const ClassSymbol*>(symbols.resolve(HashedName(cls.text)))) Fail("no class " + cls.text);
  return HashedName::Hash(cls.text);
}

// For a script function, FindScript replaces the hash of the whole text with the function's own
// and adds the module id. For any other symbol the hash made by Access stays.
AST_Call Writer::FunctionValue(const Name& function) {
  line = function.line;
  AST_Call call = Access(EnumCall::FUNC2VAR, function.text);
  if (!FindScript(function.text, call) && !symbols.resolve(HashedName(function.text)))
    Fail("no function " + function.text);
  return call;
}

// Finds out what to capture by writing the body first. `variables` starts empty and afterwards
// holds each name that the lambda used; those that the outer function had named too, and that are
// no parameters, are captured. With a and b named outside, a parameter b, and a body that uses a,
// b and c, only a is captured.
AST_LambdaDecl Writer::WriteLambda(const std::vector<Var>& params, const Body& body,
                                   const std::vector<Var>& by_reference) {
  AST_LambdaDecl lambda;
  const std::set<std::string> outer_variables = std::exchange(variables, {});
  const std::set<std::string> further_out = std::exchange(around, outer_variables);
  // A result of the lambda must not count as one of the function around it, so the flag is put
  // aside and restored below.
  const bool outer_result = std::exchange(has_result, false);
  const std::vector<Param> named(params.begin(), params.end());
  WriteParamsAndBody(lambda, named, body);
  // The number is taken after the body is written, so an inner lambda gets the lower one: the
  // inner is "lambda 1" and the one around it "lambda 2".
  Declare(lambda, "lambda " + std::to_string(++lambdas));
  for (const std::string& variable : variables) {
    const bool own = std::any_of(params.begin(), params.end(), [&](const Var& v) { return v.name == variable; });
    if (own || !outer_variables.count(variable)) continue;
    const bool ref =
        std::any_of(by_reference.begin(), by_reference.end(), [&](const Var& v) { return v.name == variable; });
    AST_UseParam& captured = lambda.useparams.emplace_back();
    // The hash has its top four bits clear, which leaves room for a flag beside it.
    captured.nname = HashedName::Hash(variable) | (ref ? BY_REFERENCE : 0);
    captured.name = variable;
  }
  variables = outer_variables;
  around = further_out;
  has_result = outer_result;
  return lambda;
}

// A lambda in another one gets only what that one has named before.
AST_Call Writer::Variable(EnumCall type, const std::string& name) {
  if (type == EnumCall::VAR && !variables.contains(name) && !around.contains(name))
    Fail("nothing has set " + name + " before");
  // A name that is read from outside is noted here as well. WriteLambda relies on this to see that
  // it must be captured.
  variables.insert(name);
  return Access(type, name);
}

void Writer::Fail(const std::string& what) const {
  throw Error("Script " + module_.name + ", " + where + ", line " + std::to_string(line) + ": " + what);
}

// An empty list also gives an AST_Interim, so the caller gets a node in a draft too.
Poly<AST_Base> Writer::One(Records records) {
  if (records.size() == 1) return std::move(records[0]);
  return WithChildren<AST_Interim>(std::move(records));
}

AST_FuncDecl Writer::WriteFunction(Module::Func& function) {
  where = function.name;
  variables.clear();
  has_result = false;
  AST_FuncDecl decl;
  WriteParamsAndBody(decl, function.params, function.body);
  Declare(decl, function.name);
  // This is what WriteCall reads for callers. A call that is written before this point, such as a
  // recursive one, sees the value of the pass before.
  function.has_result = has_result;
  return decl;
}

void Writer::Declare(AST_FuncDecl& decl, const std::string& name) const {
  decl.nname1 = HashedName::Hash(name);
  decl.nname2 = module_.Id();
  decl.name = name;
}

// The declaration gets exactly two children, the parameters and the body, even when there are no
// parameters. The parameters are written first because the body may read only names that are in
// `variables` by then.
void Writer::WriteParamsAndBody(AST_FuncDecl& decl, const std::vector<Param>& params, const Body& body) {
  Records declared;
  for (const Param& param : params) {
    variables.insert(param.name);
    AST_VarDecl record;
    record.nname = HashedName::Hash(param.name) | (param.by_reference ? BY_REFERENCE : 0);
    record.name = param.name;
    if (param.initial) record.children.push_back(Value(*param.initial));
    declared.emplace_back(std::move(record));
  }
  decl.children.emplace_back(WithChildren<AST>(std::move(declared)));
  decl.children.emplace_back(Block(EnumBlock::FUNC, Statements(body)));
}

// The last colon parts module and function: "a:b:f" is f in the module "a:b". Without a colon only
// the module being written is searched. A match in another module is also noted as an import. The
// pointer leads into `modules` and holds while its vectors aren't changed.
const Module::Func* Writer::FindScript(const std::string& name, AST_Call& call) {
  const auto colon = name.rfind(':');
  const std::string in = colon == name.npos ? module_.name : name.substr(0, colon);
  const std::string function = colon == name.npos ? name : name.substr(colon + 1);
  for (const Module& module : modules) {
    if (module.name != in) continue;
    for (const Module::Func& found : module.functions) {
      if (found.name != function) continue;
      if (&module != &module_) imports.insert(module.Id());
      call.nname1 = HashedName::Hash(function);
      call.nname2 = module.Id();
      call.name = function;
      return &found;
    }
  }
  return nullptr;
}

// The first dot parts class and member. A text without a dot is taken as a class alone and ends in
// the "no member" error if that class exists.
std::pair<std::uint32_t, const Symbol*> Writer::FindMember(const std::string& name) {
  const auto dot = name.find('.');
  const std::string cls = name.substr(0, dot);
  const auto* symbol = dynamic_cast<const ClassSymbol*>(symbols.resolve(HashedName(cls)));
  if (!symbol) Fail("no class " + cls);
  const Symbol* member = dot == name.npos ? nullptr : symbol->ResolveMember(HashedName(name.substr(dot + 1)));
  if (!member) Fail("no member " + name);
  return {HashedName::Hash(cls), member};
}

int Writer::PassNativeArgs(AST_Call& call, const std::vector<Expr>& args, const FuncBindSymbol& native) {
  PassArgs(call, args, int(native.GetArgs().size()), native.def_args_num);
  const std::string& result = native.GetFuncType().ret_type->name.s;
  // A host function with several results has their types in one name, parted by commas: "void" is
  // 0 values, "int" is 1 and "int,string" is 2.
  return result == "void" ? 0 : 1 + int(std::count(result.begin(), result.end(), ','));
}

void Writer::PassArgs(AST_Call& call, const std::vector<Expr>& args, int params, int defaults) {
  const int passed = int(args.size());
  if (passed > params || passed < params - defaults)
    Fail(call.name + " takes " + std::to_string(params - defaults) + " to " + std::to_string(params) +
         " arguments, not " + std::to_string(passed));
  // This must come before the arguments are written, because a call among them moves `line` on.
  call.line_num = line;
  call.cargs_bits = std::uint32_t(passed);
  const int first_default = params - defaults;
  // Above the number of arguments stands a bit for each default that is to be filled in, counted
  // from the first parameter that has one. With 4 parameters, 2 defaults and 3 arguments,
  // first_default is 2, and only i = 3 sets a bit, the second of them. The check above keeps the
  // shift from falling below ARGS_NUM_BITS.
  for (int i = passed; i < params; ++i) call.cargs_bits |= 1u << (FuncArgsInfo::ARGS_NUM_BITS + i - first_default);
  for (const Expr& arg : args) call.children.push_back(Value(arg));
}

}  // namespace game::vexa
