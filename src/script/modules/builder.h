// Writes the scripts of our own content in C++ and packs them as the game reads them:
//
//   using namespace vexa;
//   Var m3("m3"), pos("pos"), chip("chip");
//   Module rules("m3/rules");
//   rules.Function("on_tap", {m3, pos}, {
//       Set(chip, Call("M3GetChip", m3, pos)),
//       If(chip == Nil || !Call("M3IsIdle", chip), {Return(false)}),
//       Call("M3AddTask", m3, Lambda({}, {Call("M3WaitTicks", 4), Call("M3DamageAt", m3, pos)})),
//       Return(Member(chip, "M3Chip.life") > 1),
//   });
//   std::string bundle = Pack({rules}, symbols);
//
// Names are checked against the symbols when a module is packed: a call of an unknown function, or one with a wrong
// number of arguments, is an error that names the line. Configuration refers to a function by Reference(module, name).
// Variables live as long as the function's run. A lambda takes along what it uses of them.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <type_traits>
#include <vector>

#include "records/script/syntax_tree.h"
#include "records/shared/shared.h"
#include "script/modules/module_loader.h"
#include "script/modules/symbols.h"

namespace game::vexa {

class Writer;
using Records = std::vector<Poly<AST_Base>>;
// Write appends the records, and answers how many values they leave on the stack.
using Write = std::function<int(Writer& writer, Records& records)>;

// Name is a name with the line where it stands.
struct Name {
  Name(const char* text, std::source_location at = std::source_location::current())
      : text(text), line(std::uint32_t(at.line())) {}
  std::string text;
  std::uint32_t line;
};

class Expr {
 public:
  explicit Expr(Write write) : write(std::move(write)) {}
  Expr(double number);
  Expr(int number) : Expr(double(number)) {}
  Expr(bool truth);
  Expr(const char* text) : Expr(std::string(text)) {}
  Expr(const std::string& text);
  Expr(std::nullptr_t);
  template <class E>
  requires std::is_enum_v<E> Expr(E item) : Expr(double(item)) {}

  Write write;
};
inline const Expr Nil = nullptr;

class Var : public Expr {
 public:
  explicit Var(const char* name);
  static Var Global(const char* name);  // of the whole program; a module sets its own with Module::Global

  std::string name;
  bool is_global = false;

 private:
  Var(const char* name, bool is_global);
};

// Stmt is a statement; an expression stands for one that drops its values.
class Stmt {
 public:
  Stmt(const Expr& expr);
  explicit Stmt(Write write) : write(std::move(write)) {}
  Write write;
};
using Body = std::vector<Stmt>;

Expr operator+(const Expr& a, const Expr& b);
Expr operator-(const Expr& a, const Expr& b);
Expr operator*(const Expr& a, const Expr& b);
Expr operator/(const Expr& a, const Expr& b);
Expr operator%(const Expr& a, const Expr& b);
Expr operator<(const Expr& a, const Expr& b);
Expr operator>(const Expr& a, const Expr& b);
Expr operator<=(const Expr& a, const Expr& b);
Expr operator>=(const Expr& a, const Expr& b);
Expr operator==(const Expr& a, const Expr& b);
Expr operator!=(const Expr& a, const Expr& b);
Expr operator&(const Expr& a, const Expr& b);
Expr operator|(const Expr& a, const Expr& b);
Expr operator&&(const Expr& a, const Expr& b);
Expr operator||(const Expr& a, const Expr& b);
Expr operator!(const Expr& a);
Expr operator-(const Expr& a);

// CallWith takes a native function, a function of the same module, or "module:function".
Expr CallWith(Name function, std::vector<Expr> args);
template <class... Args>
Expr Call(Name function, Args&&... args) {
  return CallWith(std::move(function), {Expr(std::forward<Args>(args))...});
}
// RunWith calls a function value.
Expr RunWith(const Expr& function, std::vector<Expr> args);
template <class... Args>
Expr Run(const Expr& function, Args&&... args) {
  return RunWith(function, {Expr(std::forward<Args>(args))...});
}
// CallOnWith calls "Class.Method" of an object.
Expr CallOnWith(const Expr& object, Name method, std::vector<Expr> args);
template <class... Args>
Expr CallOn(const Expr& object, Name method, Args&&... args) {
  return CallOnWith(object, std::move(method), {Expr(std::forward<Args>(args))...});
}
// Member reads "Class.field" of an object.
Expr Member(const Expr& object, Name field);
Expr New(Name cls);
Expr List(std::vector<Expr> items);
Expr At(const Expr& list, const Expr& index);
Expr Count(const Expr& list);
Expr ToInt(const Expr& number);
Expr ToText(const Expr& value);
// Succeeds tells whether the statements succeed.
Expr Succeeds(Body body);
// Lambda gets copies of the variables around it that it uses; those in `by_reference` it gets as they are.
Expr Lambda(std::vector<Var> params, Body body, std::vector<Var> by_reference = {});
Expr Function(Name function);  // as a value

Stmt Set(const Var& variable, const Expr& value);
// SetAll takes a call with several results: the first result goes into the first variable.
Stmt SetAll(std::vector<Var> variables, const Expr& call);
Stmt SetMember(const Expr& object, Name field, const Expr& value);
Stmt SetAt(const Expr& list, const Expr& index, const Expr& value);
Stmt Add(const Expr& list, const Expr& value);
Stmt If(const Expr& condition, Body then, Body otherwise = {});
Stmt While(const Expr& condition, Body body);
Stmt For(const Var& index, const Expr& first, const Expr& end, Body body);  // without the end
Stmt ForEach(const Var& item, const Expr& list, Body body);
Stmt Return();
Stmt Return(const Expr& value);
Stmt Break();
Stmt Seq(Body body);
Stmt Defer(Body body);
Stmt Paral(Body branches);
Stmt ParalAll(Body branches);
Stmt Prio(Body choices);
Stmt Forever(Body body);
Stmt UntilSuccess(Body body);
Stmt UntilFailure(Body body);

struct Param {
  Param(const Var& variable) : name(variable.name) {}
  Param(const Var& variable, const Expr& initial) : name(variable.name), initial(std::make_shared<Expr>(initial)) {}
  std::string name;
  std::shared_ptr<const Expr> initial;  // none: must be given
  bool by_reference = false;
};
inline Param ByReference(const Var& variable) {
  Param param(variable);
  param.by_reference = true;
  return param;
}

class Module {
 public:
  explicit Module(std::string name) : name(std::move(name)) {}
  Module& Function(const char* function, std::vector<Param> params, Body body);
  Module& Global(const Var& variable, const Expr& initial);

  std::uint32_t Id() const { return HashedName::Hash(name); }

  struct Func {
    std::string name;
    std::vector<Param> params;
    Body body;
    bool has_result = false;  // found out when it is written
  };
  std::string name;
  std::vector<Func> functions;
  Body globals;
};

ConfVEXA Reference(std::string_view module, std::string_view function);

// Compile gives the trees of the modules; Pack makes the bundle file that holds them.
std::vector<AST_Module> Compile(std::vector<Module> modules, const BaseScope& symbols);
std::string Pack(std::vector<Module> modules, const BaseScope& symbols,
                 ModuleBinaryFormat format = ModuleBinaryFormat::FMT_LZ4);
std::string PackTrees(const std::vector<AST_Module>& trees, ModuleBinaryFormat format);

}  // namespace game::vexa
