// These functions read the records of a script module's syntax tree for the runtime.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "script/modules/hashed_name.h"

namespace game {

template <class R>
class Poly;
struct AST;
struct AST_Base;
struct AST_BinaryOpExp;
struct AST_Block;
struct AST_Break;
struct AST_Call;
struct AST_ClassDecl;
struct AST_Dec;
struct AST_EnumDecl;
struct AST_FuncDecl;
struct AST_Import;
struct AST_Inc;
struct AST_Interim;
struct AST_JsonArr;
struct AST_JsonObj;
struct AST_JsonPair;
struct AST_LambdaDecl;
struct AST_Literal;
struct AST_Module;
struct AST_New;
struct AST_PopValue;
struct AST_Return;
struct AST_TypeCast;
struct AST_UnaryOpExp;
struct AST_UseParam;
struct AST_VarDecl;

// AST_Visitor calls the handler of a record's class.
class AST_Visitor {
 public:
  void Visit(const AST_Base* node);
  void VisitChildren(const AST_Base* node);

 protected:
  ~AST_Visitor() = default;

  virtual void DoVisit(const AST_Interim& node) = 0;
  virtual void DoVisit(const AST_Block& node) = 0;
  virtual void DoVisit(const AST_Literal& node) = 0;
  virtual void DoVisit(const AST_Call& node) = 0;
  virtual void DoVisit(const AST_VarDecl& node) = 0;
  virtual void DoVisit(const AST_LambdaDecl& node) = 0;
  virtual void DoVisit(const AST_FuncDecl& node) = 0;
  virtual void DoVisit(const AST_ClassDecl& node) = 0;
  virtual void DoVisit(const AST_EnumDecl& node) = 0;
  virtual void DoVisit(const AST_TypeCast& node) = 0;
  virtual void DoVisit(const AST_Return& node) = 0;
  virtual void DoVisit(const AST_Break& node) = 0;
  virtual void DoVisit(const AST_PopValue& node) = 0;
  virtual void DoVisit(const AST_BinaryOpExp& node) = 0;
  virtual void DoVisit(const AST_UnaryOpExp& node) = 0;
  virtual void DoVisit(const AST_New& node) = 0;
  virtual void DoVisit(const AST_Inc& node) = 0;
  virtual void DoVisit(const AST_Dec& node) = 0;
  virtual void DoVisit(const AST_JsonObj& node) = 0;
  virtual void DoVisit(const AST_JsonArr& node) = 0;
  virtual void DoVisit(const AST_JsonPair& node) = 0;
  virtual void DoVisit(const AST_Import& node) = 0;
  virtual void DoVisit(const AST_Module& node) = 0;
};

// A variable number with this bit is passed or captured by reference.
inline constexpr std::uint32_t BY_REFERENCE = 0x20000000;
inline constexpr std::uint32_t NAME_MASK = 0x0FFFFFFF;

namespace AST_Util {

const std::vector<Poly<AST_Base>>* GetChildren(const AST_Base& node);  // none for a record without a list of them
const AST* fparams(const AST_FuncDecl& func);  // the parameters; none when the record lacks them
const AST* block(const AST_FuncDecl& func);    // the body
int GetDefaultArgsNum(const AST_FuncDecl& func);

HashedName Name(const AST_FuncDecl& func);
HashedName Name(const AST_ClassDecl& cls);
HashedName ParentName(const AST_ClassDecl& cls);
HashedName Name(const AST_EnumDecl& enumeration);
HashedName Name(const AST_VarDecl& variable);
HashedName Name(const AST_UseParam& captured);
HashedName Name(const AST_Call& call);
HashedName Name(const AST_New& construct);
HashedName Name(const AST_JsonPair& pair);
bool IsRef(const AST_VarDecl& variable);
bool IsRef(const AST_UseParam& captured);

std::uint64_t nname(const AST_Call& call);
// FuncId is the key under which the bodies of the called function are pooled.
std::uint64_t FuncId(const AST_Call& call);
AST_UseParam New_UseParam(const HashedName& name, bool is_ref);

}  // namespace AST_Util

namespace Util {
// Error hears what scripts report as an error: the log, unless a test listens.
extern std::function<void(const std::string&)> Error;
}  // namespace Util

}  // namespace game
