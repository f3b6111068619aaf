// The leaves that expressions and assignments compile to. They do all their work in init: pop the operands from the
// value stack, the right one first, and push the result.
#pragma once

#include <cstdint>
#include <string>

#include "records/script/syntax_tree.h"
#include "script/binding/value.h"
#include "script/runtime/block_nodes.h"

namespace game {

class FieldSymbol;

// EnumText gives the name of an enumeration's value, or its number when it has none.
template <class E>
std::string EnumText(E value) {
  const auto* item = TableOf(value).find(std::int32_t(value));
  return item ? std::string(item->name) : std::to_string(std::int32_t(value));
}

class LiteralNode final : public InstantNode {
 public:
  explicit LiteralNode(const AST_Literal& node) : node(node) {}
  void init() override;

 private:
  const AST_Literal& node;
};

class UnaryOpNode final : public InstantNode {
 public:
  explicit UnaryOpNode(const AST_UnaryOpExp& node) : type(node.type) {}
  void init() override;

 private:
  EnumUnaryOp type;
};

// Operand knows where an operator finds an operand: in a literal or a local variable, which need no way over the stack,
// or on it.
class Operand {
 public:
  explicit Operand(const AST_Base* expression);
  Operand(const Operand&) = delete;
  ~Operand();

  bool IsOnStack() const { return !literal && !variable.n; }
  const DynVal& Get() const;

 private:
  DynVal* literal = nullptr;
  HashedName variable;
};

// BinaryOpNode is every operator but AND and OR.
class BinaryOpNode final : public InstantNode {
 public:
  explicit BinaryOpNode(const AST_BinaryOpExp& node);
  void init() override;
  BHS Test(bool& holds) override;  // a comparison needs no value for its result

  const Operand left, right;

 private:
  bool Compares() const { return type >= EnumBinaryOp::GT && type <= EnumBinaryOp::NQ; }
  bool Compare() const;

  EnumBinaryOp type;
};

// LogicOpNode is AND and OR over two groups. The second doesn't run when the first decides.
class LogicOpNode final : public GroupNode {
 public:
  explicit LogicOpNode(EnumBinaryOp type) : type(type) {}
  void init() override;
  BHS execute() override;

 private:
  EnumBinaryOp type;
};

class TypeCastNode final : public InstantNode {
 public:
  explicit TypeCastNode(const AST_TypeCast& node) : ntype(node.ntype) {}
  void init() override;

 private:
  std::uint32_t ntype;
};

class VarAccessNode final : public InstantNode {
 public:
  enum Mode : std::int32_t { READ, WRITE, DECLARE, READ_GLOBAL, WRITE_GLOBAL };

  VarAccessNode(HashedName name, std::int32_t mode) : name(std::move(name)), mode(mode) {}
  void init() override;

 private:
  void Access() const;
  void Declare() const;

  HashedName name;
  std::int32_t mode;
};

class MVarAccessNode final : public InstantNode {
 public:
  enum Mode : std::int32_t {
    NOTHING,
    READ,          // object -> value
    WRITE,         // value, object ->
    WRITE_INSIDE,  // object, value -> object
    WRITE_LAST,    // object, value ->
    READ_INSIDE,   // object -> object, value
    REFERENCE,     // object -> the stored value itself
  };

  MVarAccessNode(std::uint32_t scope_ntype, HashedName name, std::int32_t mode)
      : scope_ntype(scope_ntype), name(std::move(name)), mode(mode) {}
  void init() override;

 private:
  const FieldSymbol& Member();
  void Read(const FieldSymbol& field, DynVal& object) const;
  void Write(const FieldSymbol& field, DynVal& object, DynVal& value) const;

  std::uint32_t scope_ntype;
  HashedName name;
  std::int32_t mode;
  const FieldSymbol* cls_member = nullptr;
};

class IncNode final : public InstantNode {
 public:
  explicit IncNode(HashedName name) : name(std::move(name)) {}
  void init() override;

 private:
  HashedName name;
};

class DecNode final : public InstantNode {
 public:
  explicit DecNode(HashedName name) : name(std::move(name)) {}
  void init() override;

 private:
  HashedName name;
};

class ConstructNode final : public InstantNode {
 public:
  explicit ConstructNode(HashedName ntype) : ntype(std::move(ntype)) {}
  void init() override;

 private:
  HashedName ntype;
};

class PopValueNode final : public InstantNode {
 public:
  void init() override;
};

class Array_NewNode final : public InstantNode {
 public:
  void init() override;
};

class Array_AddNode final : public InstantNode {
 public:
  explicit Array_AddNode(bool push_arr) : push_arr(push_arr) {}
  void init() override;

 private:
  bool push_arr;  // the array stays on the stack
};

class Array_AtNode final : public InstantNode {
 public:
  void init() override;
};

class Array_SetAtNode final : public InstantNode {
 public:
  void init() override;
};

class Array_RemoveAtNode final : public InstantNode {
 public:
  void init() override;
};

}  // namespace game
