/*
 * Turns rows that describe C++ functions and classes into script symbols, and takes a native
 * call's arguments from the interpreter's stack. At registration a list runs its entries in order,
 * and each defines its symbol in the given scope. A class only collects steps while it is
 * declared; Define replays them once the scope is known. At run time a node holds an Arguments
 * object for the length of the call, and its destructor discards the values.
 */
#include "script/binding/native.h"

#include "script/runtime/function_nodes.h"

namespace game {

namespace {

// SplitParam takes "name" or "name:type", where that type stands for the given one.
NativeFunction::Param SplitParam(std::string_view param, std::string type) {
  const auto colon = param.find(':');
  if (colon == param.npos) return {std::string(param), std::move(type)};
  return {std::string(param.substr(0, colon)), std::string(param.substr(colon + 1))};
}

}  // namespace

// A null context is allowed and stands for no function; otherwise this Retain is paired with the
// Release in the destructor.
ScriptFunction::ScriptFunction(FuncCtx* fct) : fct_(fct) {
  if (fct_) fct_->Retain();
}
ScriptFunction::~ScriptFunction() {
  if (fct_) fct_->Release(true);
}

ScriptFunction ScriptType<ScriptFunction>::Read(const DynVal& value) {
  return ScriptFunction(value.obj().Get<FuncCtx>());
}
void ScriptType<ScriptFunction>::Write(DynVal& value, const ScriptFunction& function) {
  value.SetObj(function.Get());
}

std::shared_ptr<FuncBindSymbol> NativeFunction::MakeSymbol(BaseScope& scope) const {
  const auto row = std::make_shared<const NativeFunction>(*this);  // its nodes refer to it
  auto symbol = std::make_shared<FuncBindSymbol>(
      name, scope.type(result), [row] { return row->make_node(*row); }, int(defaults.size()));
  for (const Param& param : params) symbol->define(std::make_shared<FuncArgSymbol>(param.name, scope.type(param.type)));
  return symbol;
}

void NativeClass::AddField(std::string_view name, std::string type, Interpreter::FieldGetter getter,
                           Interpreter::FieldSetter setter) {
  // No scope is known yet, so the step keeps the names and callbacks, and the type is looked up
  // when Define runs it.
  members.push_back([param = SplitParam(name, std::move(type)), getter = std::move(getter), setter = std::move(setter)](
                        ClassBindSymbol& cls, BaseScope& scope) {
    cls.define(std::make_shared<FieldSymbol>(param.name, scope.type(param.type), getter, setter));
  });
}

void NativeClass::AddMethod(NativeFunction method, bool is_operator) {
  auto [name, result] = SplitParam(method.name, method.result);
  method.name = std::move(name);
  method.result = std::move(result);
  members.push_back([method = std::move(method), is_operator](ClassBindSymbol& cls, BaseScope& scope) {
    if (is_operator)
      cls.OverloadBinaryOperator(method.MakeSymbol(scope));
    else
      cls.define(method.MakeSymbol(scope));
  });
}

void NativeClass::Define(BaseScope& scope) const {
  // The refusal comes when a script tries to create the class, not at registration.
  const Interpreter::ClassCreator refuse = [](DynVal&) { throw Error("Not allowed"); };
  const auto& creator = creator_ ? creator_ : refuse;
  const auto cls = parent_.empty() ? std::make_shared<ClassBindSymbol>(name, creator)
                                   : std::make_shared<ClassBindSymbol>(name, *scope.type(parent_), creator);
  for (const auto& define : members) define(*cls, scope);
  scope.define(cls);
}

NativeList::Entry::Entry(NativeFunction function)
    : define([function = std::move(function)](BaseScope& scope) { scope.define(function.MakeSymbol(scope)); }) {}
NativeList::Entry::Entry(NativeClass cls) : define([cls = std::move(cls)](BaseScope& scope) { cls.Define(scope); }) {}
NativeList::Entry::Entry(const NativeList& part) : define([&part](BaseScope& scope) { part.Register(scope); }) {}

void NativeList::Register(BaseScope& scope) const {
  for (const Entry& entry : entries) entry.define(scope);
}

void RegisterEnum(BaseScope& scope, const EnumTable& enumeration) {
  const auto symbol = std::make_shared<EnumSymbol>(HashedName(enumeration.name));
  // Defining the enumeration before its items lets a name that is taken throw before any item is
  // made.
  scope.define(symbol);
  for (const EnumItem& item : enumeration)
    if (item.scripted) symbol->define(std::make_shared<EnumItemSymbol>(*symbol, HashedName(item.name), item.value));
}

NativeFunction DeclareOnly(const char* name, const char* result, std::vector<const char*> params, int defaults) {
  NativeFunction row;
  row.name = name;
  row.result = result;
  for (const char* param : params) row.params.push_back(SplitParam(param, "any"));
  // Only the number of defaults counts: MakeSymbol passes it on, and the node made below reads no
  // values.
  row.defaults.resize(std::size_t(defaults));
  row.make_node = [](const NativeFunction&) -> NodePtr { return MakeNode<BehaviorTreeTerminalNode>(); };
  return row;
}

namespace native {

// Delegating makes the object complete before the body runs, so if a pop throws, the destructor
// still discards the values already taken; slots not reached are null.
Arguments::Arguments(const NativeFunction& function) : Arguments() {
  Interpreter& interpreter = Interpreter::instance();
  const int with_default = int(function.defaults.size());
  const FuncArgsInfo passed = with_default > 0 ? interpreter.GetFuncArgsInfo() : FuncArgsInfo{};
  for (int i = function.popped - 1; i >= 0; --i) {
    // The last argument lies on top, hence the walk downwards. With two values and one default, i
    // = 1 gives k = 0 and may use the default, while i = 0 gives k = -1 and is popped in any case.
    // Nothing is popped for a default that is used.
    const int k = i - (function.popped - with_default);
    values[std::size_t(i)] =
        k >= 0 && passed.IsDefaultArgUsed(k) ? &*function.defaults[std::size_t(k)] : interpreter.PopRef();
  }
}

Arguments::~Arguments() {
  for (DynVal* value : values)
    if (value) value->RefMod(DynVal::DISCARD | DynVal::OBJ_DISCARD);
}

void FailMissing(const std::string& type) {
  throw Error("No object where a " + type + " is needed");
}

NativeFunction Describe(const char* name, std::string result, std::vector<std::string> types, const char* const* params,
                        std::size_t count) {
  NativeFunction row;
  row.name = name;
  row.result = std::move(result);
  row.popped = int(types.size());
  // This is 1 for a method, whose object has a type but no name, and 0 for a function. A method
  // with the types Animal and int and the one name n pops two values and gives n the type int.
  const std::size_t skipped = types.size() - count;
  for (std::size_t i = 0; i < count; ++i) row.params.push_back(SplitParam(params[i], types[skipped + i]));
  return row;
}

}  // namespace native
}  // namespace game
