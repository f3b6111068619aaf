/*
 * Lets C++ code spell out script modules and turns them into syntax trees and packed bytes. An
 * Expr or Stmt is a closure: composing them only captures their parts, and records appear when a
 * Writer runs them. Each closure appends to the given Records and returns how many values it
 * leaves behind, which is 0 for statements. Names are therefore looked up at writing time, when
 * all modules are known. Compile runs the closures twice, so they must not use up what they
 * captured.
 */
#include "script/modules/builder.h"

#include "core/coding/lz4_block.h"
#include "records/meta.h"
#include "records/msgpack.h"
#include "script/modules/module_writer.h"

namespace game::vexa {

// Expressions

namespace {

Expr Literal(EnumLiteral type, double number, std::string text = "") {
  return Expr([=](Writer&, Records& records) {
    AST_Literal literal;
    literal.type = type;
    literal.nval = number;
    // The text is copied, not moved, because the same closure runs again in the second pass of
    // Compile.
    literal.sval = text;
    records.emplace_back(std::move(literal));
    return 1;
  });
}

Expr Binary(EnumBinaryOp type, const Expr& a, const Expr& b) {
  return Expr([=](Writer& writer, Records& records) {
    AST_BinaryOpExp operation;
    operation.type = type;
    // Operands become children of the operation, left before right, and not records in front of it
    // as with member access.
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

// The closure keeps the pointer and not the text, so type has to outlive it; the callers here pass
// string literals.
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

// Differs from BlockOf in having the body written by Branches instead of Statements, for blocks
// whose entries are alternatives or run side by side.
Stmt BranchesOf(EnumBlock type, Body body) {
  return Stmt([=](Writer& writer, Records& records) {
    records.emplace_back(Block(type, writer.Branches(body)));
    return 0;
  });
}

}  // namespace

Expr::Expr(double number) : Expr(Literal(EnumLiteral::NUM, number)) {}
// The truth value travels as a number: true is 1 and false is 0.
Expr::Expr(bool truth) : Expr(Literal(EnumLiteral::BOOL, truth)) {}
Expr::Expr(const std::string& text) : Expr(Literal(EnumLiteral::STR, 0, text)) {}
Expr::Expr(std::nullptr_t) : Expr(Literal(EnumLiteral::NIL, 0)) {}

Var::Var(const char* name, bool is_global)
    : Expr([name = std::string(name), is_global](Writer& writer, Records& records) {
        // A global is accessed by name alone, whereas any other variable is left to the writer to
        // resolve.
        records.emplace_back(is_global ? Access(EnumCall::GVAR, name) : writer.Variable(EnumCall::VAR, name));
        return 1;
      }),
      name(name),
      is_global(is_global) {}
Var::Var(const char* name) : Var(name, false) {}
Var Var::Global(const char* name) {
  return Var(name, true);
}

// The operators compute nothing: they nest closures in the order given by C++ precedence, so a + b
// * c puts the product inside the sum.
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
// Overloaded && and || don't skip their right side in C++, so both operands are always built. Here
// that only means that both appear in the tree.
Expr operator&&(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::AND, a, b);
}
Expr operator||(const Expr& a, const Expr& b) {
  return Binary(EnumBinaryOp::OR, a, b);
}
Expr operator!(const Expr& a) {
  return Unary(EnumUnaryOp::NOT, a);
}
// A negated expression becomes a NEG operation around its operand, even when that is a literal.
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
  // How many values a call leaves is known only to the writer, so its answer is passed on; a Stmt
  // or SetAll acts on it.
  return Expr([=](Writer& writer, Records& records) { return writer.WriteCall(function, args, records); });
}

Expr CallOnWith(const Expr& object, Name method, std::vector<Expr> args) {
  return Expr([=](Writer& writer, Records& records) { return writer.WriteMethod(object, method, args, records); });
}

Expr RunWith(const Expr& function, std::vector<Expr> args) {
  return Expr([=](Writer& writer, Records& records) {
    // The function value goes in front of the call, which picks it up from there. The arguments go
    // inside the call as children, and cargs_bits tells how many there are.
    records.push_back(writer.Value(function));
    AST_Call call = Access(EnumCall::FUNC_PTR_POP, "");
    call.cargs_bits = std::uint32_t(args.size());
    for (const Expr& arg : args) call.children.push_back(writer.Value(arg));
    records.emplace_back(std::move(call));
    // No value is reported, so a statement made of this adds no AST_PopValue.
    return 0;
  });
}

Expr Member(const Expr& object, Name field) {
  return Expr([=](Writer& writer, Records& records) {
    // The object has to be written before the access that works on it.
    records.push_back(writer.Value(object));
    records.emplace_back(writer.MemberAccess(EnumCall::MVAR, field));
    return 1;
  });
}

Expr New(Name cls) {
  return Expr([=](Writer& writer, Records& records) {
    AST_New construct;
    // The class is looked up during writing and not when New is called, so the expression can be
    // built before any writer exists.
    construct.ntype = writer.FindClass(cls);
    construct.type = cls.text;
    records.emplace_back(std::move(construct));
    return 1;
  });
}

Expr List(std::vector<Expr> items) {
  return Expr([=](Writer& writer, Records& records) {
    AST_JsonArr array;
    array.ntype = ARRAY;
    for (const Expr& item : items) {
      // The marker stands between items and not after the last: a and b give a, marker, b, and an
      // empty list has no children at all.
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
    // The access takes no name, as it finds the list and the index in the two records before it,
    // in that order.
    records.emplace_back(Access(EnumCall::ARR_IDX, "", ARRAY));
    return 1;
  });
}

Expr Count(const Expr& list) {
  return Expr([=](Writer& writer, Records& records) {
    records.push_back(writer.Value(list));
    // The type is always ARRAY, so this needs no lookup by the writer, unlike Member.
    records.emplace_back(Access(EnumCall::MVAR, "Count", ARRAY));
    return 1;
  });
}

Expr Succeeds(Body body) {
  return Expr([=](Writer& writer, Records& records) {
    records.emplace_back(Block(EnumBlock::EVAL, writer.Statements(body)));
    // The 1 is what sets this apart from the statement blocks: the outcome of the body is left as
    // a value, fit for a condition.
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
    // This writes the function itself as a value, for example for RunWith, where CallWith would
    // write a call to it.
    records.emplace_back(writer.FunctionValue(function));
    return 1;
  });
}

// Statements

Stmt::Stmt(const Expr& expr)
    : write([expr](Writer& writer, Records& records) {
        // Results that nobody uses have to be dropped, or they would pile up. A call that leaves
        // two values is followed by two AST_PopValue records, and one that leaves none by nothing.
        for (int values = expr.write(writer, records); values > 0; --values) records.emplace_back(AST_PopValue());
        return 0;
      }) {}

namespace {

// Store expects the value to be there already, so callers write the value first.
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
    // The number of results comes out only while the call is being written, so a mismatch shows up
    // here and not when SetAll is called. Three variables for two results fail.
    if (call.write(writer, records) != int(variables.size())) writer.Fail("as many variables as results are needed");
    // The variables are stored in the order in which they were given.
    for (const Var& variable : variables) Store(writer, variable, records);
    return 0;
  });
}

Stmt SetMember(const Expr& object, Name field, const Expr& value) {
  return Stmt([=](Writer& writer, Records& records) {
    // The value comes before the object, the reverse of how the assignment reads, because MVARW
    // expects them in this order.
    records.push_back(writer.Value(value));
    records.push_back(writer.Value(object));
    records.emplace_back(writer.MemberAccess(EnumCall::MVARW, field));
    return 0;
  });
}

Stmt SetAt(const Expr& list, const Expr& index, const Expr& value) {
  return Stmt([=](Writer& writer, Records& records) {
    // As in SetMember, the value goes first; the list and the index follow in the order that At
    // uses.
    for (const Expr& part : {value, list, index}) records.push_back(writer.Value(part));
    records.emplace_back(Access(EnumCall::ARR_IDXW, "", ARRAY));
    return 0;
  });
}

Stmt Add(const Expr& list, const Expr& value) {
  // The call becomes a Stmt on return, so whatever it leaves behind is popped.
  return CallOnWith(list, "[].Add", {value});
}

Stmt If(const Expr& condition, Body then, Body otherwise) {
  return Stmt([=](Writer& writer, Records& records) {
    Records parts;
    parts.push_back(writer.Condition(condition));
    parts.emplace_back(Block(EnumBlock::SEQ, writer.Statements(then)));
    // The block has two parts, or three with an alternative. An empty one is left out altogether
    // instead of becoming an empty SEQ.
    if (!otherwise.empty()) parts.emplace_back(Block(EnumBlock::SEQ, writer.Statements(otherwise)));
    records.emplace_back(Block(EnumBlock::IF, std::move(parts)));
    return 0;
  });
}

Stmt While(const Expr& condition, Body body) {
  return Stmt([=](Writer& writer, Records& records) {
    Records parts;
    // The condition is always the first part and the body the second.
    parts.push_back(writer.Condition(condition));
    parts.emplace_back(Block(EnumBlock::SEQ, writer.Statements(body)));
    records.emplace_back(Block(EnumBlock::WHILE, std::move(parts)));
    return 0;
  });
}

Stmt For(const Var& index, const Expr& first, const Expr& end, Body body) {
  const Stmt count([index](Writer&, Records& records) {
    AST_Inc increment;
    // The increment names its variable by hash only, so it doesn't go through the writer as other
    // accesses do.
    increment.nname = HashedName::Hash(index.name);
    records.emplace_back(std::move(increment));
    return 0;
  });
  // Counting up is the last step of each round. The body is this function's own copy, so the
  // caller's stays as it was.
  body.push_back(count);
  return Stmt([=](Writer& writer, Records& records) {
    // The start is stored once, while end is part of the loop's condition and is worked out anew
    // for each round. From 0 to 3 the body sees 0, 1 and 2; if first is not below end, it doesn't
    // run.
    Set(index, first).write(writer, records);
    return While(index < end, body).write(writer, records);
  });
}

Stmt ForEach(const Var& item, const Expr& list, Body body) {
  return Stmt([=](Writer& writer, Records& records) {
    // Var copies the name, so the temporary string behind c_str may go at the end of the line. The
    // names can only be had here, as they come from the writer.
    const Var all(writer.HiddenVariable().c_str());
    const Var index(writer.HiddenVariable().c_str());
    // The item is fetched before the caller's statements, so they can use it from the start.
    Body each{Set(item, At(all, index))};
    each.insert(each.end(), body.begin(), body.end());
    // The list expression is evaluated once into a hidden variable. Used directly, it would run
    // again for each Count and each At.
    Set(all, list).write(writer, records);
    // The length is read again before each round, so items that the body appends are visited too.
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
    // The writer is told here that the function has a result; a Return without a value doesn't do
    // so.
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
// Defer, Paral, ParalAll and Prio have their entries written as branches, while Seq, Forever and
// the two Until blocks take theirs as one run of statements.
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
  // The body is only stored and gets written in Compile, so it may call functions that are added
  // later.
  functions.push_back({function, std::move(params), std::move(body)});
  return *this;
}

Module& Module::Global(const Var& variable, const Expr& initial) {
  // The globals are the variables of a module while it loads.
  globals.push_back(Set(Var(variable.name.c_str()), initial));
  return *this;
}

// The names are hashed without a check that such a module or function exists.
ConfVEXA Reference(std::string_view module, std::string_view function) {
  ConfVEXA reference;
  reference.mod_id = HashedName::Hash(module);
  reference.fn = HashedName::Hash(function);
  return reference;
}

std::vector<AST_Module> Compile(std::vector<Module> modules, const BaseScope& symbols) {
  // The trees of this first pass are thrown away; what lasts is what the writers note in modules.
  // The pass has to finish for all modules before the second begins, so that a module can refer to
  // one further down the list.
  for (Module& module : modules) Writer(modules, module, symbols, true).WriteModule();
  std::vector<AST_Module> trees;
  for (Module& module : modules) trees.push_back(Writer(modules, module, symbols, false).WriteModule());
  return trees;
}

std::string Pack(std::vector<Module> modules, const BaseScope& symbols, ModuleBinaryFormat format) {
  // The modules are moved along because Compile works on a copy of its own.
  return PackTrees(Compile(std::move(modules), symbols), format);
}

std::string PackTrees(const std::vector<AST_Module>& trees, ModuleBinaryFormat format) {
  MsgPackEncoder bundle;
  // The bundle starts with the number of trees. For each one follow its format, the hash of its
  // name and its bytes.
  bundle.WriteI32(std::int32_t(trees.size()));
  for (AST_Module tree : trees) {
    MsgPackDataWriter writer;
    Meta::SyncRecord(MetaSyncContext::NewForWrite(writer), tree);
    std::string bytes(writer.bytes());
    if (format == ModuleBinaryFormat::FMT_LZ4) {
      std::string size;
      // The size goes out in four bytes, lowest first: 300 becomes 2C 01 00 00. The shift is by 8
      // * i, and the mask applies to its result.
      for (int i = 0; i < 4; ++i) size += char(bytes.size() >> 8 * i & 0xFF);
      // An LZ4 block doesn't record its unpacked size, so the size is put in front. It has to be
      // taken before bytes is replaced by the packed form.
      bytes = size + ToLz4(bytes);
    }
    // Format and name stay outside of the packed bytes, so a reader knows both before unpacking
    // anything.
    bundle.WriteI32(std::int32_t(format));
    bundle.WriteU32(tree.nname);
    bundle.WriteRaw(bytes);
  }
  return std::string(bundle.bytes());
}

}  // namespace game::vexa
