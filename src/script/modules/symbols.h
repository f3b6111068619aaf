// The symbol table in which scripts and the game meet: functions, classes, enumerations and types by hashed name.
//
// There is no scope per module. All declarations of the loaded modules stand in the interpreter's one global scope,
// beside the built-in types and the host's bindings.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/error.h"
#include "script/modules/hashed_name.h"
#include "script/runtime/interpreter.h"

namespace game {

class BaseScope;
class ClassSymbol;
class EnumSymbol;
class Symbol;

// UserError is a wrong definition of a symbol, or a wrong use of a bound array.
class UserError : public Error {
 public:
  using Error::Error;
};

class Type {
 public:
  virtual HashedName GetName() const = 0;

 protected:
  ~Type() = default;
};

class Scope {
 public:
  virtual HashedName GetScopeName() const = 0;
  virtual Symbol* resolve(const HashedName& name) const = 0;

 protected:
  ~Scope() = default;
};

// TypeRef is a type by name. The type may be defined later; the first use after that finds it.
class TypeRef {
 public:
  TypeRef() = default;
  TypeRef(const BaseScope* bindings, HashedName name) : name(std::move(name)), bindings(bindings) {}
  explicit TypeRef(const Type& type) : name(type.GetName()), type_(&type) {}

  bool IsEmpty() const { return !type_ && name.n == 0; }
  const Type* Get() const;  // none while it isn't defined

  HashedName name;

 private:
  const BaseScope* bindings = nullptr;  // none: the interpreter's current symbols
  mutable const Type* type_ = nullptr;
};
using TypeRefPtr = std::shared_ptr<const TypeRef>;

class Symbol {
 public:
  explicit Symbol(HashedName name, TypeRefPtr type = nullptr) : name(std::move(name)), type(std::move(type)) {}
  Symbol(const Symbol&) = delete;
  Symbol& operator=(const Symbol&) = delete;
  virtual ~Symbol() = default;

  std::string Location() const { return name.ToString() + "(?)"; }
  virtual std::string ToString() const;

  HashedName name;
  TypeRefPtr type;
  const Scope* scope = nullptr;  // that it was defined in last
  bool is_out_of_scope = false;
};
using SymbolPtr = std::shared_ptr<Symbol>;

// SymbolsDictionary has symbols in the order in which they came. They are found by number first, then by text.
class SymbolsDictionary {
 public:
  void Add(SymbolPtr symbol);
  bool Contains(const HashedName& name) const { return TryGetValue(name); }
  Symbol* TryGetValue(const HashedName& name) const;
  int Count() const { return static_cast<int>(list.size()); }
  Symbol& operator[](int index) const { return *list[static_cast<std::size_t>(index)]; }
  std::vector<std::string> GetStringKeys() const;
  auto begin() const { return list.begin(); }
  auto end() const { return list.end(); }

 private:
  std::unordered_map<std::uint64_t, Symbol*> hash2symb;
  std::unordered_map<std::string, Symbol*> str2symb;
  std::vector<SymbolPtr> list;
};

class BaseScope : public Scope {
 public:
  explicit BaseScope(const Scope* enclosing = nullptr) : enclosing_scope(enclosing) {}
  virtual ~BaseScope() = default;

  virtual std::string ToString() const;
  Symbol* resolve(const HashedName& name) const override;
  virtual void define(SymbolPtr symbol);
  const SymbolsDictionary& GetMembers() const { return symbols; }
  // `type` gives the one reference for this type name, whether or not the type exists already.
  TypeRefPtr type(std::string_view name);

 private:
  const Scope* enclosing_scope;
  SymbolsDictionary symbols;
  std::unordered_map<std::string, TypeRefPtr> type_cache;
};

class GlobalScope final : public BaseScope {
 public:
  HashedName GetScopeName() const override { return "global"; }
};

class ScopedSymbol : public Symbol, public Scope {
 public:
  explicit ScopedSymbol(HashedName name, const Scope* enclosing = nullptr)
      : Symbol(std::move(name)), enclosing_scope(enclosing) {}

  HashedName GetScopeName() const override { return name; }
  Symbol* resolve(const HashedName& name) const override;
  virtual void define(SymbolPtr symbol);
  virtual const Scope* GetParentScope() const { return GetEnclosingScope(); }
  const Scope* GetEnclosingScope() const { return enclosing_scope; }
  const SymbolsDictionary& GetMembers() const { return members; }

 protected:
  const Scope* enclosing_scope;
  SymbolsDictionary members;
};

class ClassSymbol : public ScopedSymbol, public Type {
 public:
  // The parent must be defined already.
  ClassSymbol(HashedName name, const TypeRef* parent, Interpreter::ClassCreator creator);

  std::string ToString() const override;
  HashedName GetName() const override { return name; }
  void define(SymbolPtr symbol) override;
  const Scope* GetParentScope() const override;
  // ResolveMember finds a member of the class or of the classes that it derives from.
  Symbol* ResolveMember(const HashedName& name) const;
  bool IsSubclassOf(const ClassSymbol& other) const;

  const ClassSymbol* super_class = nullptr;
  Interpreter::ClassCreator creator;
};

class VariableSymbol : public Symbol {
 public:
  using Symbol::Symbol;
};

class FuncArgSymbol : public VariableSymbol {
 public:
  FuncArgSymbol(HashedName name, TypeRefPtr type, bool is_ref = false)
      : VariableSymbol(std::move(name), std::move(type)), is_ref(is_ref) {}
  bool is_ref;
};

class FieldSymbol : public VariableSymbol {
 public:
  FieldSymbol(HashedName name, TypeRefPtr type, Interpreter::FieldGetter getter, Interpreter::FieldSetter setter,
              Interpreter::FieldRef getref = nullptr)
      : VariableSymbol(std::move(name), std::move(type)),
        getter(std::move(getter)),
        setter(std::move(setter)),
        getref(std::move(getref)) {}

  Interpreter::FieldGetter getter;
  Interpreter::FieldSetter setter;  // none: read only
  Interpreter::FieldRef getref;
};

// FuncType is the signature of a function, named by its text: "bool^(int,string)".
class FuncType : public Type {
 public:
  explicit FuncType(TypeRefPtr ret_type = nullptr) : ret_type(std::move(ret_type)) { Update(); }
  HashedName GetName() const override { return name; }
  void AddArg(TypeRefPtr type, bool is_ref);

  TypeRefPtr ret_type;
  std::vector<TypeRefPtr> arg_types;

 private:
  void Update();

  HashedName name;
  std::string args_text;
};

class FuncSymbol : public ScopedSymbol {
 public:
  FuncSymbol(HashedName name, TypeRefPtr ret_type, const Scope* enclosing = nullptr);

  const FuncType& GetFuncType() const { return func_type; }
  const Type* GetReturnType() const { return func_type.ret_type ? func_type.ret_type->Get() : nullptr; }
  const std::vector<FuncArgSymbol*>& GetArgs() const { return args; }
  // DefineArg makes a member an argument.
  void DefineArg(const HashedName& name);

 protected:
  void SignatureChanged() { type = std::make_shared<TypeRef>(func_type); }

  FuncType func_type;
  std::vector<FuncArgSymbol*> args;
};

// FuncBindSymbol is a function of the host.
class FuncBindSymbol final : public FuncSymbol {
 public:
  FuncBindSymbol(HashedName name, TypeRefPtr ret_type, Interpreter::FuncNodeCreator func_creator, int def_args_num = 0)
      : FuncSymbol(std::move(name), std::move(ret_type)),
        func_creator(std::move(func_creator)),
        def_args_num(def_args_num) {}
  // `define` takes only arguments, in their order.
  void define(SymbolPtr symbol) override;

  Interpreter::FuncNodeCreator func_creator;
  int def_args_num;  // trailing arguments that a call may leave out
};

// ClassBindSymbol is a class of the host.
class ClassBindSymbol final : public ClassSymbol {
 public:
  ClassBindSymbol(HashedName name, Interpreter::ClassCreator creator)
      : ClassSymbol(std::move(name), nullptr, std::move(creator)) {}
  ClassBindSymbol(HashedName name, const TypeRef& super_class, Interpreter::ClassCreator creator)
      : ClassSymbol(std::move(name), &super_class, std::move(creator)) {}
  void OverloadBinaryOperator(std::shared_ptr<FuncSymbol> function);
};

class EnumSymbol : public ScopedSymbol, public Type {
 public:
  explicit EnumSymbol(HashedName name) : ScopedSymbol(std::move(name)) {}
  std::string ToString() const override;
  HashedName GetName() const override { return name; }
};

class EnumItemSymbol final : public Symbol, public Type {
 public:
  EnumItemSymbol(const EnumSymbol& en, HashedName name, std::int32_t val) : Symbol(std::move(name)), en(en), val(val) {}
  HashedName GetName() const override { return en.name; }

  const EnumSymbol& en;
  std::int32_t val;
};

class BuiltInTypeSymbol final : public Symbol, public Type {
 public:
  BuiltInTypeSymbol(HashedName name, int type_index) : Symbol(std::move(name)), type_index(type_index) {}
  HashedName GetName() const override { return name; }
  int type_index;
};

}  // namespace game
