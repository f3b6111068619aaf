/*
 * Implements the symbol table: scopes own their symbols through a SymbolsDictionary, and a lookup
 * that finds nothing goes on to the scope around it or, for a class, to its parent class. Types
 * are referred to by name through TypeRef, which can be made before the type is defined and finds
 * it on a later use. A function's type is its signature, renamed as arguments are added. Maps,
 * argument lists and type references hold plain pointers, so the symbols must outlive them.
 */
#include "script/modules/symbols.h"

namespace game {

namespace {

std::string Joined(const SymbolsDictionary& symbols) {
  std::string text;
  for (const SymbolPtr& symbol : symbols) text += (text.empty() ? "" : ",") + symbol->ToString();
  return text;
}

// Only this one dictionary is searched for a duplicate, so a symbol may hide one of the same name
// in an enclosing scope.
void AddNew(SymbolsDictionary& symbols, SymbolPtr symbol, const Scope& scope) {
  if (symbols.Contains(symbol->name))
    throw UserError(symbol->Location() + ": already defined symbol '" + symbol->name.s + "'");
  symbol->scope = &scope;
  symbols.Add(std::move(symbol));
}

}  // namespace

const Type* TypeRef::Get() const {
  if (type_ || name.n == 0) return type_;
  Symbol* symbol = (bindings ? *bindings : Interpreter::instance().Symbols()).resolve(name);
  // Nothing is remembered when the name is still unknown, so a later call looks again. Once found,
  // the type is kept and the scope isn't asked any more.
  if (!symbol) return nullptr;
  type_ = dynamic_cast<const Type*>(symbol);
  if (!type_) throw Error("Invalid cast: " + name.ToString() + " is no type");
  return type_;
}

std::string Symbol::ToString() const {
  return "<" + (scope ? scope->GetScopeName().ToString() + "." : "") + name.ToString() + ":" +
         (type ? type->name.s : "") + ">";
}

void SymbolsDictionary::Add(SymbolPtr symbol) {
  // `emplace` keeps the symbol that came first under a number or text; a later one still goes into
  // the list. The list owns the symbols, and the move into it must come last because the maps take
  // their pointers from `symbol`.
  hash2symb.emplace(symbol->name.n, symbol.get());
  if (!symbol->name.s.empty()) str2symb.emplace(symbol->name.s, symbol.get());
  list.push_back(std::move(symbol));
}

Symbol* SymbolsDictionary::TryGetValue(const HashedName& name) const {
  if (const auto found = hash2symb.find(name.n); found != hash2symb.end()) return found->second;
  // Functions of different modules may have the same text.
  if (name.s.empty() || name.n >> 32 != 0) return nullptr;
  // This finds a script function by bare text: it is stored under a number with its module id
  // above, which the hash of the text alone doesn't match.
  const auto found = str2symb.find(name.s);
  return found == str2symb.end() ? nullptr : found->second;
}

std::vector<std::string> SymbolsDictionary::GetStringKeys() const {
  std::vector<std::string> keys;
  for (const SymbolPtr& symbol : list) keys.push_back(symbol->name.s);
  return keys;
}

std::string BaseScope::ToString() const {
  return Joined(symbols);
}

Symbol* BaseScope::resolve(const HashedName& name) const {
  if (Symbol* symbol = symbols.TryGetValue(name)) return symbol;
  return enclosing_scope ? enclosing_scope->resolve(name) : nullptr;
}

void BaseScope::define(SymbolPtr symbol) {
  AddNew(symbols, std::move(symbol), *this);
}

TypeRefPtr BaseScope::type(std::string_view name) {
  if (name.empty()) throw Error("Bad type: ''");
  TypeRefPtr& cached = type_cache[std::string(name)];
  if (!cached) {
    const auto* known = dynamic_cast<const Type*>(resolve(name));
    // An unknown name gives a reference that asks this scope later, so the scope must outlive it.
    // It stays in the cache and serves later calls for the name, also once the type is defined.
    cached = known ? std::make_shared<TypeRef>(*known) : std::make_shared<TypeRef>(this, name);
  }
  return cached;
}

Symbol* ScopedSymbol::resolve(const HashedName& name) const {
  // A member that is out of scope ends the search with none; a symbol of the same name further out
  // isn't found in its place.
  if (Symbol* symbol = members.TryGetValue(name)) return symbol->is_out_of_scope ? nullptr : symbol;
  const Scope* parent = GetParentScope();
  return parent ? parent->resolve(name) : nullptr;
}

void ScopedSymbol::define(SymbolPtr symbol) {
  AddNew(members, std::move(symbol), *this);
}

ClassSymbol::ClassSymbol(HashedName class_name, const TypeRef* parent, Interpreter::ClassCreator creator)
    : ScopedSymbol(std::move(class_name)), creator(std::move(creator)) {
  if (!parent || parent->IsEmpty()) return;
  super_class = dynamic_cast<const ClassSymbol*>(parent->Get());
  // A parent that is named but not defined yet ends here too, since Get gives null for it.
  if (!super_class) throw UserError("parent class not resolved for " + name.ToString());
}

std::string ClassSymbol::ToString() const {
  return "class " + name.ToString() + ":{" + Joined(members) + "}";
}

void ClassSymbol::define(SymbolPtr symbol) {
  // A class can't define again what its direct parent has.
  if (super_class && super_class->GetMembers().Contains(symbol->name))
    throw UserError(symbol->Location() + ": already defined symbol '" + symbol->name.s + "'");
  ScopedSymbol::define(std::move(symbol));
}

const Scope* ClassSymbol::GetParentScope() const {
  return super_class ? super_class : enclosing_scope;
}

// Unlike `resolve`, this stays within the classes and also gives members that are out of scope.
Symbol* ClassSymbol::ResolveMember(const HashedName& name) const {
  for (const ClassSymbol* cls = this; cls; cls = cls->super_class)
    if (Symbol* member = cls->members.TryGetValue(name)) return member;
  return nullptr;
}

// A class counts as a subclass of itself.
bool ClassSymbol::IsSubclassOf(const ClassSymbol& other) const {
  for (const ClassSymbol* cls = this; cls; cls = cls->super_class)
    if (cls == &other) return true;
  return false;
}

void FuncType::AddArg(TypeRefPtr type, bool is_ref) {
  // The comma depends on `arg_types` still being without the new argument, and the text is taken
  // from `type` before it is moved away. After int, a string by reference makes the list "int,ref
  // string".
  args_text += (arg_types.empty() ? "" : ",") + std::string(is_ref ? "ref " : "") + type->name.s;
  arg_types.push_back(std::move(type));
  Update();
}

void FuncType::Update() {
  name = (ret_type ? ret_type->name.s : "") + "^(" + args_text + ")";
}

FuncSymbol::FuncSymbol(HashedName name, TypeRefPtr ret_type, const Scope* enclosing)
    : ScopedSymbol(std::move(name), enclosing), func_type(std::move(ret_type)) {
  SignatureChanged();
}

// The argument must have been defined as a member before. `args` only points to it, and `members`
// keeps it alive.
void FuncSymbol::DefineArg(const HashedName& name) {
  Symbol* member = members.TryGetValue(name);
  if (!member) throw Error("No such member: " + name.ToString());
  auto* arg = dynamic_cast<FuncArgSymbol*>(member);
  if (!arg) throw Error("Bad symbol");
  args.push_back(arg);
}

void FuncBindSymbol::define(SymbolPtr symbol) {
  // The name is copied because `symbol` is empty after the move.
  const HashedName name = symbol->name;
  FuncSymbol::define(std::move(symbol));
  DefineArg(name);
  func_type.AddArg(args.back()->type, args.back()->is_ref);
  // A TypeRef copies the name when it is made, so the old one would still show the signature
  // without this argument.
  SignatureChanged();
}

// The function must have its argument and return type before it is passed here, because both are
// checked at once.
void ClassBindSymbol::OverloadBinaryOperator(std::shared_ptr<FuncSymbol> function) {
  if (function->GetArgs().size() != 1) throw UserError("Operator overload must have exactly one argument");
  if (function->GetFuncType().ret_type->name.s == "void")
    throw UserError("Operator overload return value can't be void");
  define(std::move(function));
}

std::string EnumSymbol::ToString() const {
  std::string items;
  for (const SymbolPtr& item : members) items += (items.empty() ? "" : ",") + item->name.s;
  return "enum " + name.ToString() + ":{" + items + "}";
}

}  // namespace game
