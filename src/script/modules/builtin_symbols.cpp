/*
 * Builds the symbols through which scripts reach the built-in types, the built-in functions,
 * arrays and their own declared classes. A symbol here mostly carries a creator: a function symbol
 * makes a fresh node for the interpreter, a class symbol fills a DynVal with a new instance, and a
 * field symbol reads or writes one. InitBuiltins puts the types into a scope, then what is
 * declared in terms of them. Script arrays are DynValList objects reached through ListOf, while
 * instances of script classes are DynValDict tables, which ClassSymbolAST fills and FieldSymbolAST
 * accesses by member name.
 */
#include "script/modules/builtin_symbols.h"

#include "records/script/syntax_tree.h"
#include "script/runtime/block_nodes.h"
#include "script/runtime/expression_nodes.h"

namespace game {

namespace SymbolTable {

using BuiltIn = std::shared_ptr<BuiltInTypeSymbol>;
const BuiltIn _null = std::make_shared<BuiltInTypeSymbol>("null", 0);
const BuiltIn _boolean = std::make_shared<BuiltInTypeSymbol>("bool", 1);
const BuiltIn _string = std::make_shared<BuiltInTypeSymbol>("string", 2);
const BuiltIn _int = std::make_shared<BuiltInTypeSymbol>("int", 3);
const BuiltIn _float = std::make_shared<BuiltInTypeSymbol>("float", 4);
const BuiltIn _void = std::make_shared<BuiltInTypeSymbol>("void", 5);
const BuiltIn _enum = std::make_shared<BuiltInTypeSymbol>("enum", 6);
const BuiltIn _any = std::make_shared<BuiltInTypeSymbol>("any", 7);

std::unique_ptr<GlobalScope> CreateBuiltins() {
  auto globals = std::make_unique<GlobalScope>();
  InitBuiltins(*globals);
  return globals;
}

// The basic type symbols are shared by all scopes filled here, whereas the array type and the
// functions are made anew for each. _null is not defined in the scope.
void InitBuiltins(GlobalScope& globals) {
  for (const auto& type : {_boolean, _string, _int, _float, _void, _enum, _any}) globals.define(type);
  globals.define(std::make_shared<GenericArrayTypeSymbol>(globals));

  // Hands back the symbol after defining it, so that "check" below can still get its argument.
  const auto add = [&](const char* name, NodePtr (*creator)()) {
    auto function = std::make_shared<FuncBindSymbol>(name, globals.type("void"), creator);
    globals.define(function);
    return function;
  };
  add("suspend", [] { return NodePtr(new builtin::suspend); });
  add("yield", [] { return NodePtr(new builtin::yield); });
  add("nop", [] { return NodePtr(new builtin::nop); });
  add("fail", [] { return NodePtr(new builtin::fail); });
  add("check", [] {
    return NodePtr(new builtin::check);
  })->define(std::make_shared<FuncArgSymbol>("cond", globals.type("bool")));
}

// Null or a type that isn't a class gives false, since the casts then yield null.
bool IsChildClass(const Type* type, const Type* super) {
  const auto* cls = dynamic_cast<const ClassSymbol*>(type);
  const auto* super_class = dynamic_cast<const ClassSymbol*>(super);
  return cls && super_class && cls->IsSubclassOf(*super_class);
}

}  // namespace SymbolTable

// Arrays

ArrayTypeSymbol::ArrayTypeSymbol(BaseScope& scope, TypeRefPtr element)
    : ClassSymbol(element->name.s + "[]", nullptr, [this](DynVal& array) { CreateArr(array); }),
      original(std::move(element)) {
  // An element type named "int" makes the class "int[]". The base class reads that name before
  // `original` takes over the pointer, so the methods here must use `original`, not `element`.
  const auto method = [&](const char* name, TypeRefPtr result, const char* arg, TypeRefPtr type,
                          Interpreter::FuncNodeCreator creator) {
    auto function = std::make_shared<FuncBindSymbol>(name, std::move(result), std::move(creator));
    function->define(std::make_shared<FuncArgSymbol>(arg, std::move(type)));
    define(std::move(function));
  };
  // The creators call pure virtual methods through `this`. That works because they run later, when
  // the derived object is complete; calling one inside this constructor would fail. The symbol
  // must also outlive its methods.
  method("Add", scope.type("void"), "o", original, [this] { return Create_Add(); });
  method("At", original, "idx", scope.type("int"), [this] { return Create_At(); });
  method("RemoveAt", scope.type("void"), "idx", scope.type("int"), [this] { return Create_RemoveAt(); });
  define(std::make_shared<FieldSymbol>(
      "Count", scope.type("int"), [this](const DynVal& array, DynVal& count) { Create_Count(array, count); }, nullptr));
}

const HashedName GenericArrayTypeSymbol::GENERIC_CLASS_TYPE = "[]";

void GenericArrayTypeSymbol::CreateArr(DynVal& array) const {
  array.SetObj(DynValList::New());
}
void GenericArrayTypeSymbol::Create_Count(const DynVal& array, DynVal& count) const {
  count.SetNum(ListOf(array).Count());
}
NodePtr GenericArrayTypeSymbol::Create_New() const {
  return MakeNode<Array_NewNode>();
}
NodePtr GenericArrayTypeSymbol::Create_Add(bool push_arr) const {
  return MakeNode<Array_AddNode>(push_arr);
}
NodePtr GenericArrayTypeSymbol::Create_At() const {
  return MakeNode<Array_AtNode>();
}
NodePtr GenericArrayTypeSymbol::Create_SetAt() const {
  return MakeNode<Array_SetAtNode>();
}
NodePtr GenericArrayTypeSymbol::Create_RemoveAt() const {
  return MakeNode<Array_RemoveAtNode>();
}

// The result is the array's own list, not a copy, so changes through it show in the array.
DynValList& ListOf(const DynVal& array) {
  if (auto* list = array.obj().TryGet<DynValList>()) return *list;
  throw UserError("Not a DynValList: " + (array.obj() ? array.obj().TypeName() : array.ToString()));
}

// Script declarations

FuncSymbolAST::FuncSymbolAST(const Scope* enclosing, const AST_FuncDecl& decl)
    : FuncSymbol(AST_Util::Name(decl), nullptr, enclosing), decl(decl) {}

LambdaSymbol::LambdaSymbol(const Scope* enclosing, const AST_LambdaDecl& decl)
    : FuncSymbol(AST_Util::Name(decl), nullptr, enclosing), decl(decl) {}

// The creator captures `this`, and `decl` stays a reference, so the record must outlive the
// symbol.
ClassSymbolAST::ClassSymbolAST(HashedName name, const AST_ClassDecl& decl, const ClassSymbol* parent)
    : ClassSymbol(std::move(name), nullptr, [this](DynVal& instance) { Create(instance); }), decl(decl) {
  super_class = parent;
}

// Parents run first and all levels share one table. With B derived from A, A's Create makes the
// table and writes A's number, then B's adds its members and overwrites the number with its own.
void ClassSymbolAST::Create(DynVal& instance) const {
  if (super_class)
    super_class->creator(instance);
  else
    instance.SetObj(DynValDict::New());
  auto* members_of = instance.obj().TryGet<DynValDict>();
  // Shows up when an instance is made, not when the class is declared: the host's creator has left
  // something other than a table.
  if (!members_of) throw Error("A script class can't derive from a class of the host: " + name.ToString());
  instance.SetNumberBeside(decl.nname);
  for (const SymbolPtr& member : GetMembers()) {
    const Unheld value(DynVal::New());
    // Numbers, strings and bools are told apart by the hash of the type name; an enum needs the
    // resolved type. Enums start at 0 whatever items they have, and other types start as nil.
    const std::uint64_t type = member->type->name.n;
    if (type == SymbolTable::_float->name.n || type == SymbolTable::_int->name.n)
      value->SetNum(0);
    else if (type == SymbolTable::_string->name.n)
      value->SetStr("");
    else if (type == SymbolTable::_boolean->name.n)
      value->SetBool(false);
    else if (dynamic_cast<const EnumSymbol*>(member->type->Get()))
      value->SetNum(0);
    else
      value->SetNil();
    members_of->Set(member->name, value);
  }
}

namespace {

DynVal* MemberOf(const DynVal& instance, const HashedName& name) {
  auto* members = instance.obj().Get<DynValDict>();
  if (!members) throw Error("No object to take " + name.ToString() + " of");
  return members->Get(name);
}

}  // namespace

// The accessors capture the field name by value, so they don't depend on this symbol. Reading
// copies the value out, while the last accessor gives the member itself, to work on in place.
FieldSymbolAST::FieldSymbolAST(HashedName field, HashedName type)
    : FieldSymbol(
          field, std::make_shared<TypeRef>(nullptr, std::move(type)),
          [field](const DynVal& instance, DynVal& result) { result.ValueCopyFrom(*MemberOf(instance, field)); },
          [field](DynVal& instance, const DynVal& value) {
            // Called for its error alone: a value without a member table throws here, before the
            // table is used below.
            MemberOf(instance, field);
            instance.obj().Get<DynValDict>()->Set(field, Unheld(value.ValueClone()));
          },
          [field](const DynVal& instance) { return MemberOf(instance, field); }) {}

}  // namespace game
