#include "script/modules/builder.h"

#include <algorithm>
#include <set>

#include "core/coding/lz4_block.h"
#include "records/meta.h"
#include "records/msgpack.h"
#include "script/modules/builtin_symbols.h"
#include "script/runtime/interpreter.h"

namespace game::vexa {

namespace {

template <class Record>
Record WithChildren(Records children) {
  Record record;
  record.children = std::move(children);
  return record;
}

AST_Block Block(EnumBlock type, Records children) {
  auto block = WithChildren<AST_Block>(std::move(children));
  block.type = type;
  return block;
}

AST_Call Access(EnumCall type, std::string_view name, std::uint32_t scope = 0) {
  AST_Call call;
  call.type = type;
  call.nname1 = HashedName::Hash(name);
  call.name = name;
  call.scope_ntype = scope;
  return call;
}

const std::uint32_t kArray = HashedName::Hash("[]");

}  // namespace

// Writes one module, and knows which function it is at.
class Writer {
 public:
  // A draft finds out which functions have a result, and doesn't know it before.
  Writer(std::vector<Module>& modules, Module& module, const BaseScope& symbols, bool draft)
      : modules_(modules), module_(module), symbols_(symbols), draft_(draft) {}

  AST_Module WriteModule() {
    AST_Module tree;
    tree.nname = module_.Id();
    tree.name = module_.name;
    Records functions;
    for (Module::Func& function : module_.functions) functions.emplace_back(WriteFunction(function));
    where_ = "its globals";
    for (const Stmt& statement : module_.globals) statement.write(*this, functions);
    if (!imports_.empty()) {
      AST_Import import;
      import.modules.assign(imports_.begin(), imports_.end());
      tree.children.emplace_back(std::move(import));
    }
    std::move(functions.begin(), functions.end(), std::back_inserter(tree.children));
    return tree;
  }

  // One record that leaves one value.
  Poly<AST_Base> Value(const Expr& expr) {
    Records records;
    const int values = expr.write(*this, records);
    if (values != 1 && !draft_) Fail("a value is needed, not " + std::to_string(values));
    return One(std::move(records));
  }
  // A node that leaves one value, for blocks that count their children.
  Poly<AST_Base> Condition(const Expr& expr) {
    Records records;
    records.push_back(Value(expr));
    return Block(EnumBlock::GROUP, std::move(records));
  }
  Records Statements(const Body& body) {
    Records records;
    for (const Stmt& statement : body) statement.write(*this, records);
    return records;
  }
  // Every statement as one node.
  Records Branches(const Body& body) {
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

  int WriteCall(const Name& function, const std::vector<Expr>& args, Records& records) {
    line_ = function.line;
    AST_Call call = Access(EnumCall::FUNC, function.text);
    int results = 0;
    if (const Module::Func* script = FindScript(function.text, call)) {
      const auto defaults = std::count_if(script->params.begin(), script->params.end(),
                                          [](const Param& param) { return param.initial != nullptr; });
      PassArgs(call, args, static_cast<int>(script->params.size()), static_cast<int>(defaults));
      results = script->has_result;
    } else {
      const auto* native = dynamic_cast<const FuncBindSymbol*>(symbols_.resolve(HashedName(function.text)));
      if (!native) Fail("no function " + function.text);
      results = PassNativeArgs(call, args, *native);
    }
    records.emplace_back(std::move(call));
    return results;
  }

  int WriteMethod(const Expr& object, const Name& method, const std::vector<Expr>& args, Records& records) {
    line_ = method.line;
    const auto& [cls, member] = FindMember(method.text);
    const auto* native = dynamic_cast<const FuncBindSymbol*>(member);
    if (!native) Fail(method.text + " is no method");
    records.push_back(Value(object));
    AST_Call call = Access(EnumCall::MFUNC, native->name.s, cls);
    const int results = PassNativeArgs(call, args, *native);
    records.emplace_back(std::move(call));
    return results;
  }

  AST_Call MemberAccess(EnumCall type, const Name& field) {
    line_ = field.line;
    const auto& [cls, member] = FindMember(field.text);
    if (!dynamic_cast<const FieldSymbol*>(member)) Fail(field.text + " is no field");
    return Access(type, member->name.s, cls);
  }

  std::uint32_t FindClass(const Name& cls) {
    line_ = cls.line;
    if (!dynamic_cast<const ClassSymbol*>(symbols_.resolve(HashedName(cls.text)))) Fail("no class " + cls.text);
    return HashedName::Hash(cls.text);
  }

  AST_Call FunctionValue(const Name& function) {
    line_ = function.line;
    AST_Call call = Access(EnumCall::FUNC2VAR, function.text);
    if (!FindScript(function.text, call) && !symbols_.resolve(HashedName(function.text)))
      Fail("no function " + function.text);
    return call;
  }

  AST_LambdaDecl WriteLambda(const std::vector<Var>& params, const Body& body, const std::vector<Var>& by_reference) {
    AST_LambdaDecl lambda;
    const std::set<std::string> outer_variables = std::exchange(variables_, {});
    const bool outer_result = std::exchange(has_result_, false);
    const std::vector<Param> named(params.begin(), params.end());
    WriteParamsAndBody(lambda, named, body);
    Declare(lambda, "lambda " + std::to_string(++lambdas_));
    for (const std::string& variable : variables_) {
      const bool own = std::any_of(params.begin(), params.end(), [&](const Var& v) { return v.name == variable; });
      if (own || !outer_variables.count(variable)) continue;
      const bool ref =
          std::any_of(by_reference.begin(), by_reference.end(), [&](const Var& v) { return v.name == variable; });
      AST_UseParam& captured = lambda.useparams.emplace_back();
      captured.nname = HashedName::Hash(variable) | (ref ? kByReference : 0);
      captured.name = variable;
    }
    variables_ = outer_variables;
    has_result_ = outer_result;
    return lambda;
  }

  AST_Call Variable(EnumCall type, const std::string& name) {
    variables_.insert(name);
    return Access(type, name);
  }
  std::string HiddenVariable() { return "#" + std::to_string(++hidden_); }
  void SetHasResult() { has_result_ = true; }
  [[noreturn]] void Fail(const std::string& what) const {
    throw Error("Script " + module_.name + ", " + where_ + ", line " + std::to_string(line_) + ": " + what);
  }

 private:
  static Poly<AST_Base> One(Records records) {
    if (records.size() == 1) return std::move(records[0]);
    return WithChildren<AST_Interim>(std::move(records));
  }

  AST_FuncDecl WriteFunction(Module::Func& function) {
    where_ = function.name;
    variables_.clear();
    has_result_ = false;
    AST_FuncDecl decl;
    WriteParamsAndBody(decl, function.params, function.body);
    Declare(decl, function.name);
    function.has_result = has_result_;
    return decl;
  }

  void Declare(AST_FuncDecl& decl, const std::string& name) const {
    decl.nname1 = HashedName::Hash(name);
    decl.nname2 = module_.Id();
    decl.name = name;
  }

  void WriteParamsAndBody(AST_FuncDecl& decl, const std::vector<Param>& params, const Body& body) {
    Records declared;
    for (const Param& param : params) {
      variables_.insert(param.name);
      AST_VarDecl record;
      record.nname = HashedName::Hash(param.name) | (param.by_reference ? kByReference : 0);
      record.name = param.name;
      if (param.initial) record.children.push_back(Value(*param.initial));
      declared.emplace_back(std::move(record));
    }
    decl.children.emplace_back(WithChildren<AST>(std::move(declared)));
    decl.children.emplace_back(Block(EnumBlock::FUNC, Statements(body)));
  }

  // Sets the call's module when it finds one.
  const Module::Func* FindScript(const std::string& name, AST_Call& call) {
    const auto colon = name.rfind(':');
    const std::string in = colon == name.npos ? module_.name : name.substr(0, colon);
    const std::string function = colon == name.npos ? name : name.substr(colon + 1);
    for (const Module& module : modules_) {
      if (module.name != in) continue;
      for (const Module::Func& found : module.functions) {
        if (found.name != function) continue;
        if (&module != &module_) imports_.insert(module.Id());
        call.nname1 = HashedName::Hash(function);
        call.nname2 = module.Id();
        call.name = function;
        return &found;
      }
    }
    return nullptr;
  }

  std::pair<std::uint32_t, const Symbol*> FindMember(const std::string& name) {
    const auto dot = name.find('.');
    const std::string cls = name.substr(0, dot);
    const auto* symbol = dynamic_cast<const ClassSymbol*>(symbols_.resolve(HashedName(cls)));
    if (!symbol) Fail("no class " + cls);
    const Symbol* member = dot == name.npos ? nullptr : symbol->ResolveMember(HashedName(name.substr(dot + 1)));
    if (!member) Fail("no member " + name);
    return {HashedName::Hash(cls), member};
  }

  int PassNativeArgs(AST_Call& call, const std::vector<Expr>& args, const FuncBindSymbol& native) {
    PassArgs(call, args, static_cast<int>(native.GetArgs().size()), native.def_args_num);
    const std::string& result = native.GetFuncType().ret_type->name.s;
    return result == "void" ? 0 : 1 + static_cast<int>(std::count(result.begin(), result.end(), ','));
  }

  void PassArgs(AST_Call& call, const std::vector<Expr>& args, int params, int defaults) {
    const int passed = static_cast<int>(args.size());
    if (passed > params || passed < params - defaults)
      Fail(call.name + " takes " + std::to_string(params - defaults) + " to " + std::to_string(params) +
           " arguments, not " + std::to_string(passed));
    call.line_num = line_;
    call.cargs_bits = static_cast<std::uint32_t>(passed);
    const int first_default = params - defaults;
    for (int i = passed; i < params; ++i) call.cargs_bits |= 1u << (FuncArgsInfo::ARGS_NUM_BITS + i - first_default);
    for (const Expr& arg : args) call.children.push_back(Value(arg));
  }

  std::vector<Module>& modules_;
  Module& module_;
  const BaseScope& symbols_;
  const bool draft_;
  std::string where_;
  std::uint32_t line_ = 0;
  std::set<std::string> variables_;  // that the function has named so far
  std::set<std::uint32_t> imports_;
  bool has_result_ = false;
  int lambdas_ = 0;
  int hidden_ = 0;
};

// Expressions

namespace {

Expr Literal(EnumLiteral type, double number, std::string text = "") {
  return Expr([=](Writer&, Records& records) {
    AST_Literal literal;
    literal.type = type;
    literal.nval = number;
    literal.sval = text;
    records.emplace_back(std::move(literal));
    return 1;
  });
}

Expr Binary(EnumBinaryOp type, const Expr& a, const Expr& b) {
  return Expr([=](Writer& writer, Records& records) {
    AST_BinaryOpExp operation;
    operation.type = type;
    operation.children.push_back(writer.Value(a));
    operation.children.push_back(writer.Value(b));
    records.emplace_back(std::move(operation));
    return 1;
  });
}

Expr Unary(EnumUnaryOp type, const Expr& a) {
  return Expr([=](Writer& writer, Records& records) {
    AST_UnaryOpExp operation;
    operation.type = type;
    operation.children.push_back(writer.Value(a));
    records.emplace_back(std::move(operation));
    return 1;
  });
}

Expr Cast(const char* type, const Expr& value) {
  return Expr([=](Writer& writer, Records& records) {
    AST_TypeCast cast;
    cast.ntype = HashedName::Hash(type);
    cast.type = type;
    cast.children.push_back(writer.Value(value));
    records.emplace_back(std::move(cast));
    return 1;
  });
}

Stmt BlockOf(EnumBlock type, Body body) {
  return Stmt([=](Writer& writer, Records& records) {
    records.emplace_back(Block(type, writer.Statements(body)));
    return 0;
  });
}

Stmt BranchesOf(EnumBlock type, Body body) {
  return Stmt([=](Writer& writer, Records& records) {
    records.emplace_back(Block(type, writer.Branches(body)));
    return 0;
  });
}

}  // namespace

Expr::Expr(double number) : Expr(Literal(EnumLiteral::NUM, number)) {}
Expr::Expr(bool truth) : Expr(Literal(EnumLiteral::BOOL, truth)) {}
Expr::Expr(const std::string& text) : Expr(Literal(EnumLiteral::STR, 0, text)) {}
Expr::Expr(std::nullptr_t) : Expr(Literal(EnumLiteral::NIL, 0)) {}

Var::Var(const char* name, bool is_global)
    : Expr([name = std::string(name), is_global](Writer& writer, Records& records) {
        records.emplace_back(is_global ? Access(EnumCall::GVAR, name) : writer.Variable(EnumCall::VAR, name));
        return 1;
      }),
      name(name),
      is_global(is_global) {}
Var::Var(const char* name) : Var(name, false) {}
Var Var::Global(const char* name) {
  return Var(name, true);
}

Expr operator+(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::ADD, a, b);
}
Expr operator-(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::SUB, a, b);
}
Expr operator*(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::MUL, a, b);
}
Expr operator/(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::DIV, a, b);
}
Expr operator%(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::MOD, a, b);
}
Expr operator<(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::LT, a, b);
}
Expr operator>(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::GT, a, b);
}
Expr operator<=(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::LTE, a, b);
}
Expr operator>=(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::GTE, a, b);
}
Expr operator==(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::EQ, a, b);
}
Expr operator!=(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::NQ, a, b);
}
Expr operator&(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::BIT_AND, a, b);
}
Expr operator|(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::BIT_OR, a, b);
}
Expr operator&&(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::AND, a, b);
}
Expr operator||(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::OR, a, b);
}
Expr operator!(const Expr& a) {
  return Unary(EnumUnaryOp::NOT, a);
}
Expr operator-(const Expr& a) {
  return Unary(EnumUnaryOp::NEG, a);
}

Expr ToInt(const Expr& number) {
  return Cast("int", number);
}
Expr ToText(const Expr& value) {
  return Cast("string", value);
}

Expr CallWith(Name function, std::vector<Expr> args) {
  return Expr([=](Writer& writer, Records& records) { return writer.WriteCall(function, args, records); });
}

Expr CallOnWith(const Expr& object, Name method, std::vector<Expr> args) {
  return Expr([=](Writer& writer, Records& records) { return writer.WriteMethod(object, method, args, records); });
}

Expr RunWith(const Expr& function, std::vector<Expr> args) {
  return Expr([=](Writer& writer, Records& records) {
    records.push_back(writer.Value(function));
    AST_Call call = Access(EnumCall::FUNC_PTR_POP, "");
    call.cargs_bits = static_cast<std::uint32_t>(args.size());
    for (const Expr& arg : args) call.children.push_back(writer.Value(arg));
    records.emplace_back(std::move(call));
    return 0;
  });
}

Expr Member(const Expr& object, Name field) {
  return Expr([=](Writer& writer, Records& records) {
    records.push_back(writer.Value(object));
    records.emplace_back(writer.MemberAccess(EnumCall::MVAR, field));
    return 1;
  });
}

Expr New(Name cls) {
  return Expr([=](Writer& writer, Records& records) {
    AST_New construct;
    construct.ntype = writer.FindClass(cls);
    construct.type = cls.text;
    records.emplace_back(std::move(construct));
    return 1;
  });
}

Expr List(std::vector<Expr> items) {
  return Expr([=](Writer& writer, Records& records) {
    AST_JsonArr array;
    array.ntype = kArray;
    for (const Expr& item : items) {
      if (!array.children.empty()) array.children.emplace_back(AST_JsonArrAddItem());
      array.children.push_back(writer.Value(item));
    }
    records.emplace_back(std::move(array));
    return 1;
  });
}

Expr At(const Expr& list, const Expr& index) {
  return Expr([=](Writer& writer, Records& records) {
    records.push_back(writer.Value(list));
    records.push_back(writer.Value(index));
    records.emplace_back(Access(EnumCall::ARR_IDX, "", kArray));
    return 1;
  });
}

Expr Count(const Expr& list) {
  return Expr([=](Writer& writer, Records& records) {
    records.push_back(writer.Value(list));
    records.emplace_back(Access(EnumCall::MVAR, "Count", kArray));
    return 1;
  });
}

Expr Succeeds(Body body) {
  return Expr([=](Writer& writer, Records& records) {
    records.emplace_back(Block(EnumBlock::EVAL, writer.Statements(body)));
    return 1;
  });
}

Expr Lambda(std::vector<Var> params, Body body, std::vector<Var> by_reference) {
  return Expr([=](Writer& writer, Records& records) {
    records.emplace_back(writer.WriteLambda(params, body, by_reference));
    return 1;
  });
}

Expr Function(Name function) {
  return Expr([=](Writer& writer, Records& records) {
    records.emplace_back(writer.FunctionValue(function));
    return 1;
  });
}

// Statements

Stmt::Stmt(const Expr& expr)
    : write([expr](Writer& writer, Records& records) {
        for (int values = expr.write(writer, records); values > 0; --values) records.emplace_back(AST_PopValue());
        return 0;
      }) {}

namespace {

void Store(Writer& writer, const Var& variable, Records& records) {
  records.emplace_back(variable.is_global ? Access(EnumCall::GVARW, variable.name)
                                          : writer.Variable(EnumCall::VARW, variable.name));
}

}  // namespace

Stmt Set(const Var& variable, const Expr& value) {
  return Stmt([=](Writer& writer, Records& records) {
    records.push_back(writer.Value(value));
    Store(writer, variable, records);
    return 0;
  });
}

Stmt SetAll(std::vector<Var> variables, const Expr& call) {
  return Stmt([=](Writer& writer, Records& records) {
    if (call.write(writer, records) != static_cast<int>(variables.size()))
      writer.Fail("as many variables as results are needed");
    for (const Var& variable : variables) Store(writer, variable, records);
    return 0;
  });
}

Stmt SetMember(const Expr& object, Name field, const Expr& value) {
  return Stmt([=](Writer& writer, Records& records) {
    records.push_back(writer.Value(value));
    records.push_back(writer.Value(object));
    records.emplace_back(writer.MemberAccess(EnumCall::MVARW, field));
    return 0;
  });
}

Stmt SetAt(const Expr& list, const Expr& index, const Expr& value) {
  return Stmt([=](Writer& writer, Records& records) {
    for (const Expr& part : {value, list, index}) records.push_back(writer.Value(part));
    records.emplace_back(Access(EnumCall::ARR_IDXW, "", kArray));
    return 0;
  });
}

Stmt Add(const Expr& list, const Expr& value) {
  return CallOnWith(list, "[].Add", {value});
}

Stmt If(const Expr& condition, Body then, Body otherwise) {
  return Stmt([=](Writer& writer, Records& records) {
    Records parts;
    parts.push_back(writer.Condition(condition));
    parts.emplace_back(Block(EnumBlock::SEQ, writer.Statements(then)));
    if (!otherwise.empty()) parts.emplace_back(Block(EnumBlock::SEQ, writer.Statements(otherwise)));
    records.emplace_back(Block(EnumBlock::IF, std::move(parts)));
    return 0;
  });
}

Stmt While(const Expr& condition, Body body) {
  return Stmt([=](Writer& writer, Records& records) {
    Records parts;
    parts.push_back(writer.Condition(condition));
    parts.emplace_back(Block(EnumBlock::SEQ, writer.Statements(body)));
    records.emplace_back(Block(EnumBlock::WHILE, std::move(parts)));
    return 0;
  });
}

Stmt For(const Var& index, const Expr& first, const Expr& end, Body body) {
  const Stmt count([index](Writer&, Records& records) {
    AST_Inc increment;
    increment.nname = HashedName::Hash(index.name);
    records.emplace_back(std::move(increment));
    return 0;
  });
  body.push_back(count);
  return Stmt([=](Writer& writer, Records& records) {
    Set(index, first).write(writer, records);
    return While(index < end, body).write(writer, records);
  });
}

Stmt ForEach(const Var& item, const Expr& list, Body body) {
  return Stmt([=](Writer& writer, Records& records) {
    const Var all(writer.HiddenVariable().c_str());
    const Var index(writer.HiddenVariable().c_str());
    Body each{Set(item, At(all, index))};
    each.insert(each.end(), body.begin(), body.end());
    Set(all, list).write(writer, records);
    return For(index, 0, Count(all), each).write(writer, records);
  });
}

Stmt Return() {
  return Stmt([](Writer&, Records& records) {
    records.emplace_back(AST_Return());
    return 0;
  });
}

Stmt Return(const Expr& value) {
  return Stmt([=](Writer& writer, Records& records) {
    writer.SetHasResult();
    AST_Return record;
    record.children.push_back(writer.Value(value));
    records.emplace_back(std::move(record));
    return 0;
  });
}

Stmt Break() {
  return Stmt([](Writer&, Records& records) {
    records.emplace_back(AST_Break());
    return 0;
  });
}

Stmt Seq(Body body) {
  return BlockOf(EnumBlock::SEQ, std::move(body));
}
Stmt Defer(Body body) {
  return BranchesOf(EnumBlock::DEFER, std::move(body));
}
Stmt Forever(Body body) {
  return BlockOf(EnumBlock::FOREVER, std::move(body));
}
Stmt UntilSuccess(Body body) {
  return BlockOf(EnumBlock::UNTIL_SUCCESS, std::move(body));
}
Stmt UntilFailure(Body body) {
  return BlockOf(EnumBlock::UNTIL_FAILURE, std::move(body));
}
Stmt Paral(Body branches) {
  return BranchesOf(EnumBlock::PARAL, std::move(branches));
}
Stmt ParalAll(Body branches) {
  return BranchesOf(EnumBlock::PARAL_ALL, std::move(branches));
}
Stmt Prio(Body choices) {
  return BranchesOf(EnumBlock::PRIO, std::move(choices));
}

// Modules

Module& Module::Function(const char* function, std::vector<Param> params, Body body) {
  functions.push_back({function, std::move(params), std::move(body)});
  return *this;
}

Module& Module::Global(const Var& variable, const Expr& initial) {
  // The globals are the variables of a module while it loads.
  globals.push_back(Set(Var(variable.name.c_str()), initial));
  return *this;
}

ConfVEXA Reference(std::string_view module, std::string_view function) {
  ConfVEXA reference;
  reference.mod_id = HashedName::Hash(module);
  reference.fn = HashedName::Hash(function);
  return reference;
}

std::vector<AST_Module> Compile(std::vector<Module> modules, const BaseScope& symbols) {
  for (Module& module : modules) Writer(modules, module, symbols, true).WriteModule();
  std::vector<AST_Module> trees;
  for (Module& module : modules) trees.push_back(Writer(modules, module, symbols, false).WriteModule());
  return trees;
}

std::string Pack(std::vector<Module> modules, const BaseScope& symbols, ModuleBinaryFormat format) {
  return PackTrees(Compile(std::move(modules), symbols), format);
}

std::string PackTrees(const std::vector<AST_Module>& trees, ModuleBinaryFormat format) {
  MsgPackEncoder bundle;
  bundle.WriteI32(static_cast<std::int32_t>(trees.size()));
  for (AST_Module tree : trees) {
    MsgPackDataWriter writer;
    Meta::SyncRecord(MetaSyncContext::NewForWrite(writer), tree);
    std::string bytes(writer.bytes());
    if (format == ModuleBinaryFormat::FMT_LZ4) {
      std::string size;
      for (int i = 0; i < 4; ++i) size += static_cast<char>(bytes.size() >> 8 * i & 0xFF);
      bytes = size + ToLz4(bytes);
    }
    bundle.WriteI32(static_cast<std::int32_t>(format));
    bundle.WriteU32(tree.nname);
    bundle.WriteRaw(bytes);
  }
  return std::string(bundle.bytes());
}

}  // namespace game::vexa
