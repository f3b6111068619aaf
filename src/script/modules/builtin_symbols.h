// The symbols that the runtime makes itself: the built-in types and functions, arrays, and what scripts declare.
#pragma once

#include <memory>

#include "script/modules/symbols.h"

namespace game {

namespace SymbolTable {

extern const std::shared_ptr<BuiltInTypeSymbol> _null, _boolean, _string, _int, _float, _void, _enum, _any;

// CreateBuiltins makes a global scope with bool, string, int, float, void, enum, any, arrays, suspend, yield, nop, fail
// and check.
std::unique_ptr<GlobalScope> CreateBuiltins();
void InitBuiltins(GlobalScope& globals);
bool IsChildClass(const Type* type, const Type* super);

}  // namespace SymbolTable

// ArrayTypeSymbol is an array type, and has the nodes that work on its arrays.
class ArrayTypeSymbol : public ClassSymbol {
 public:
  ArrayTypeSymbol(BaseScope& scope, TypeRefPtr original);

  virtual void CreateArr(DynVal& array) const = 0;
  virtual void Create_Count(const DynVal& array, DynVal& count) const = 0;
  virtual NodePtr Create_New() const = 0;
  virtual NodePtr Create_Add(bool push_arr = false) const = 0;
  virtual NodePtr Create_At() const = 0;
  virtual NodePtr Create_SetAt() const = 0;
  virtual NodePtr Create_RemoveAt() const = 0;

  TypeRefPtr original;  // the element type
};

// GenericArrayTypeSymbol is the type of every script array, whatever its elements are.
class GenericArrayTypeSymbol final : public ArrayTypeSymbol {
 public:
  static const HashedName GENERIC_CLASS_TYPE;

  explicit GenericArrayTypeSymbol(BaseScope& scope) : ArrayTypeSymbol(scope, std::make_shared<TypeRef>()) {}

  void CreateArr(DynVal& array) const override;
  void Create_Count(const DynVal& array, DynVal& count) const override;
  NodePtr Create_New() const override;
  NodePtr Create_Add(bool push_arr) const override;
  NodePtr Create_At() const override;
  NodePtr Create_SetAt() const override;
  NodePtr Create_RemoveAt() const override;
};

// ListOf gives the list inside the value of a script array; anything else is an error.
DynValList& ListOf(const DynVal& array);

// Symbols for script declarations; each refers to the record that it was made from.

class FuncSymbolAST final : public FuncSymbol {
 public:
  FuncSymbolAST(const Scope* enclosing, const AST_FuncDecl& decl);
  const AST_FuncDecl& decl;
};

class LambdaSymbol final : public FuncSymbol {
 public:
  LambdaSymbol(const Scope* enclosing, const AST_LambdaDecl& decl);
  const AST_LambdaDecl& decl;
};

// Instances of a ClassSymbolAST are tables of their members, and carry the hash of the class name as their number.
class ClassSymbolAST final : public ClassSymbol {
 public:
  ClassSymbolAST(HashedName name, const AST_ClassDecl& decl, const ClassSymbol* parent = nullptr);
  const AST_ClassDecl& decl;

 private:
  void Create(DynVal& instance) const;
};

class FieldSymbolAST final : public FieldSymbol {
 public:
  FieldSymbolAST(HashedName name, HashedName type);
};

class EnumSymbolAST final : public EnumSymbol {
 public:
  using EnumSymbol::EnumSymbol;
};

}  // namespace game
