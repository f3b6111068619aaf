/*
 * Carries out the operators, variable accesses, member accesses and array steps of compiled
 * expressions on the virtual machine's value stack. Operands come off in the reverse of the order
 * they were pushed in, and a result goes on for the next node. BinaryOpNode can bypass the stack
 * through Operand, which reads literals and local variables where they are. Failures such as a
 * missing class or an unknown mode are thrown as Error.
 */
#include "script/runtime/expression_nodes.h"

#include "engine/base/numbers.h"
#include "script/modules/builtin_symbols.h"
#include "script/runtime/interpreter.h"

namespace game {

namespace {

void Push(DynVal* value) {
  Vm().PushValue(value);
}

DynVal* ValueOf(const AST_Literal& literal) {
  switch (literal.type) {
    case EnumLiteral::NUM: return DynVal::NewNum(literal.nval);
    case EnumLiteral::BOOL: return DynVal::NewBool(literal.nval == 1);
    case EnumLiteral::STR: return DynVal::NewStr(literal.sval);
    case EnumLiteral::NIL: return DynVal::NewNil();
  }
  throw Error("Bad literal:" + EnumText(literal.type));
}

}  // namespace

void LiteralNode::init() {
  Push(ValueOf(node));
}

void UnaryOpNode::init() {
  const double operand = Vm().PopPlain()->num();
  switch (type) {
    case EnumUnaryOp::NEG: return Push(DynVal::NewNum(-operand));
    // Only exactly 1 counts as true here, so NOT gives true for 0 and also for 2.
    case EnumUnaryOp::NOT: return Push(DynVal::NewBool(operand != 1));
  }
  throw Error("Unsupported unary op:" + EnumText(type));
}

// Literals and plain variables are remembered here. Anything else, a missing expression included,
// leaves both fields empty, and Get then pops the stack. The literal is made once and retained
// until the destructor, since many runs may read it.
Operand::Operand(const AST_Base* expression) {
  if (!expression) return;
  // Equal table addresses identify the record's type, which the static_cast relies on.
  if (&expression->getTable() == &AST_Literal::TABLE) {
    literal = ValueOf(static_cast<const AST_Literal&>(*expression));
    literal->Retain();
  } else if (&expression->getTable() == &AST_Call::TABLE) {
    const auto& call = static_cast<const AST_Call&>(*expression);
    if (call.type == EnumCall::VAR) variable = AST_Util::Name(call);
  }
}

Operand::~Operand() {
  if (literal) literal->Release();
}

const DynVal& Operand::Get() const {
  if (literal) return *literal;
  return variable.n ? *Vm().GetScopeValue(variable) : *Vm().PopPlain();
}

BinaryOpNode::BinaryOpNode(const AST_BinaryOpExp& node)
    : left(node.children.size() > 0 ? node.children[0].get() : nullptr),
      right(node.children.size() > 1 ? node.children[1].get() : nullptr),
      type(node.type) {}

bool BinaryOpNode::Compare() const {
  // The right operand was pushed last and lies on top, so it must be read first: for 5 > 3 on the
  // stack, 3 comes off before 5.
  const DynVal& second = right.Get();
  const DynVal& first = left.Get();
  switch (type) {
    case EnumBinaryOp::GT: return first.num() > second.num();
    case EnumBinaryOp::LT: return first.num() < second.num();
    case EnumBinaryOp::GTE: return first.num() >= second.num();
    case EnumBinaryOp::LTE: return first.num() <= second.num();
    case EnumBinaryOp::EQ: return first.IsEqual(second);
    default: return !first.IsEqual(second);
  }
}

BHS BinaryOpNode::Test(bool& holds) {
  if (!Compares()) return InstantNode::Test(holds);
  holds = Compare();
  return BHS::SUCCESS;
}

void BinaryOpNode::init() {
  if (Compares()) return Push(DynVal::NewBool(Compare()));
  // Both operands stay readable until the result is taken from the pool.
  const DynVal& second = right.Get();
  const DynVal& first = left.Get();
  const double a = first.num();
  const double b = second.num();
  switch (type) {
    case EnumBinaryOp::ADD:
      // One STRING operand is enough to make ADD join texts; the sum is used only when neither is
      // one.
      if (first.type() != DynVal::STRING && second.type() != DynVal::STRING) return Push(DynVal::NewNum(a + b));
      return Push(DynVal::NewStr(first.TextOrNumber() + second.TextOrNumber()));
    case EnumBinaryOp::SUB: return Push(DynVal::NewNum(a - b));
    case EnumBinaryOp::MUL: return Push(DynVal::NewNum(a * b));
    case EnumBinaryOp::DIV: return Push(DynVal::NewNum(a / b));
    case EnumBinaryOp::MOD: {
      const std::int32_t divisor = ToInt(b);
      const std::int32_t dividend = ToInt(a);
      // A zero divisor gives the dividend back, so 7 % 0 is 7. The divisor -1 gives 0 without
      // dividing, because the smallest 32-bit integer % -1 overflows, which is undefined in C++.
      // Fractions are cut before: 7.9 % 3 is 7 % 3, which is 1.
      return Push(DynVal::NewNum(divisor == 0 ? dividend : divisor == -1 ? 0 : dividend % divisor));
    }
    case EnumBinaryOp::BIT_OR: return Push(DynVal::NewNum(ToInt(a) | ToInt(b)));
    case EnumBinaryOp::BIT_AND: return Push(DynVal::NewNum(ToInt(a) & ToInt(b)));
    default: throw Error("Unsupported binary op:" + EnumText(type));
  }
}

void LogicOpNode::init() {
  if (Count() != 2) throw Error("Bad children count: " + std::to_string(Count()));
  if (type != EnumBinaryOp::AND && type != EnumBinaryOp::OR) throw Error("Unsupported logic op:" + EnumText(type));
  GroupNode::init();
}

BHS LogicOpNode::execute() {
  while (true) {
    const BHS status = Child(currentPosition).run();
    // currentPosition stays put, so after RUNNING the same operand is resumed on the next call.
    if (status == BHS::RUNNING || status == BHS::FAILURE) return status;
    const bool operand = Vm().PopPlain()->bval();
    // True decides OR and false decides AND. For true AND false, the first operand decides
    // nothing, the second runs, and its false becomes the result.
    const bool decided = operand == (type == EnumBinaryOp::OR);
    if (decided || currentPosition == 1) {
      Push(DynVal::NewBool(operand));
      return BHS::SUCCESS;
    }
    currentPosition = 1;
  }
}

void TypeCastNode::init() {
  static const std::uint64_t to_int = SymbolTable::_int->name.n;
  static const std::uint64_t to_string = SymbolTable::_string->name.n;
  const Unheld value = Vm().TakeOwn();
  if (ntype == to_int) {
    // The number is read first, because discarding the object and setting the new content change
    // the same value.
    const double number = value->num();
    value->RefMod(DynVal::OBJ_DISCARD);
    value->SetNum(ToInt(number));
  } else if (ntype == to_string && value->type() != DynVal::STRING) {
    const double number = value->num();
    value->RefMod(DynVal::OBJ_DISCARD);
    value->SetStr(NumberText(number));
  }
  Push(value);
}

// Variables

void VarAccessNode::init() {
  if (mode == READ)
    Push(Vm().GetScopeValue(name));
  else
    Access();
}

void VarAccessNode::Access() const {
  switch (mode) {
    case WRITE: return Vm().PopIntoScope(name);
    case DECLARE: return Declare();
    case READ_GLOBAL: return Push(Vm().GetGlobalValue(name));
    case WRITE_GLOBAL: return Vm().PopIntoGlobal(name);
  }
  throw Error("Unknown mode: " + std::to_string(mode));
}

void VarAccessNode::Declare() const {
  const Unheld nil(DynVal::NewNil());
  // Declaring a known name again, as in a loop, sets its value to nil in place, so what shares
  // that DynVal sees the nil too.
  if (DynVal* known = Vm().TryGetScopeValue(name))
    known->Assign(*nil);
  else
    Vm().SetScopeValue(name, nil);
}

void IncNode::init() {
  Vm().GetScopeValue(name)->AddNumber(1);
}
void DecNode::init() {
  Vm().GetScopeValue(name)->AddNumber(-1);
}

const FieldSymbol& MVarAccessNode::Member() {
  // The lookup is done on first use and kept. A failed one throws before cls_member is set, so the
  // next run tries again.
  if (cls_member) return *cls_member;
  const auto* cls = dynamic_cast<const ClassSymbol*>(Vm().Symbols().resolve(scope_ntype));
  if (!cls) throw Error("Class binding not found: " + std::to_string(scope_ntype));
  const Symbol* member = cls->ResolveMember(name);
  if (!member) throw Error("Member not found: " + name.ToString());
  const auto* field = dynamic_cast<const FieldSymbol*>(member);
  if (!field) throw Error("Not implemented");
  cls_member = field;
  return *field;
}

void MVarAccessNode::Read(const FieldSymbol& field, DynVal& object) const {
  const Unheld result(DynVal::New());
  field.getter(object, *result);
  Push(result);
}

void MVarAccessNode::Write(const FieldSymbol& field, DynVal& object, DynVal& value) const {
  if (!field.setter) throw Error("Member can't be written: " + name.ToString());
  field.setter(object, value);
}

void MVarAccessNode::init() {
  if (mode == NOTHING) return;
  const FieldSymbol& field = Member();
  switch (mode) {
    case READ: return Read(field, *Vm().Take());
    case READ_INSIDE: return Read(field, *Vm().PeekValue());
    case REFERENCE: {
      const Unheld object = Vm().Take();
      if (!field.getref) throw Error("Member can't be referred to: " + name.ToString());
      return Push(field.getref(*object));
    }
    case WRITE: {
      const Unheld object = Vm().Take();
      return Write(field, *object, *Vm().Take());
    }
    case WRITE_INSIDE: {
      // The value lies above the object, so it has to be taken before PeekValue can see the
      // object.
      const Unheld value = Vm().Take();
      return Write(field, *Vm().PeekValue(), *value);
    }
    case WRITE_LAST: {
      // This Take is a statement of its own because C++ leaves the order of evaluating arguments
      // open, and the value must come off before the object.
      const Unheld value = Vm().Take();
      return Write(field, *Vm().Take(), *value);
    }
  }
}

void ConstructNode::init() {
  const auto* cls = dynamic_cast<const ClassSymbol*>(Vm().Symbols().resolve(ntype));
  if (!cls) throw Error("Could not find class symbol: " + ntype.ToString());
  if (!cls->creator) throw Error("Class doesn't have a creator: " + ntype.ToString());
  const Unheld instance(DynVal::New());
  cls->creator(*instance);
  Push(instance);
}

void PopValueNode::init() {
  Vm().PopPlain();
}

// Arrays

void Array_NewNode::init() {
  Push(DynVal::NewObj(DynValList::New()));
}

void Array_AddNode::init() {
  // The element lies above the array. With push_arr the array is only peeked at, so further
  // elements can be added to it.
  const Unheld element = Vm().TakeOwn();
  if (push_arr)
    ListOf(*Vm().PeekValue()).Add(element);
  else
    ListOf(*Vm().Take()).Add(element);
}

void Array_AtNode::init() {
  const std::int32_t index = ToInt(Vm().PopPlain()->num());
  const Unheld array = Vm().Take();
  Push(ListOf(*array)[index]);
}

void Array_SetAtNode::init() {
  // From the bottom up the stack holds the element, the array and the index, so the element comes
  // off last.
  const std::int32_t index = ToInt(Vm().PopPlain()->num());
  const Unheld array = Vm().Take();
  ListOf(*array).Set(index, Vm().TakeOwn());
}

void Array_RemoveAtNode::init() {
  const std::int32_t index = ToInt(Vm().PopPlain()->num());
  ListOf(*Vm().Take()).RemoveAt(index);
}

}  // namespace game
