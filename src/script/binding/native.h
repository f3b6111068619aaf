// NativeList makes the host's functions and classes known to scripts. A feature declares each of its own once:
//
//   void Script_M3SetIdle(M3Sim& m3, M3Chip* chip);                 acts at once
//   Wait<> Script_M3WaitTicks(int ticks);                           waits, see wait.h
//   Undo Script_TutorialBlockInputTemp();                           taken back when the script's block ends
//   std::tuple<bool, M3Pos> Script_M3FindPlace(M3Sim& m3);          two results
//
//   const NativeList& BoardNatives() {
//     static const NativeList natives{
//         Fn("M3SetIdle", Script_M3SetIdle, {"m3", "chip"}),
//         Fn("M3WaitTicks", Script_M3WaitTicks, {"ticks"}, 1),        the last parameters may have defaults
//         Fn("M3FindPlace", Script_M3FindPlace, {"m3"}),
//         Cls<M3Chip>("M3Chip", "M3ICellObject")                      an object; its parent's entry comes first
//             .Field<&M3Chip::life>("life")
//             .Method<&M3Chip::HasMark>("HasMark", {"mark"}),
//         Rec<M3Pos>("M3Pos").Field<&M3Pos::x>("x"),                  scripts hold copies
//     };
//     return natives;
//   }
//
// The script types follow from the C++ types (native_types.h). A T& must be given, a T* may be nil. Where a script
// knows a parameter, a field or a method's result by another type, write "type:M3Chips"; for a function's result
// .Returns("M3Chips").
#pragma once

#include <array>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "records/record.h"
#include "script/binding/native_types.h"
#include "script/modules/symbols.h"
#include "script/runtime/interpreter.h"
#include "script/runtime/wait.h"

namespace game {

// NativeFunction is what a script calls: everything that the runtime needs to know of one function.
struct NativeFunction {
  struct Param {
    std::string name;
    std::string type;
  };

  NativeFunction Returns(std::string type) && {
    result = std::move(type);
    return std::move(*this);
  }
  std::shared_ptr<FuncBindSymbol> MakeSymbol(BaseScope& scope) const;

  std::string name;
  std::string result;
  std::vector<Param> params;          // without the object of a method
  int popped = 0;                     // values that a call takes from the stack, the object among them
  std::vector<ScriptValue> defaults;  // of the last parameters
  NodePtr (*make_node)(const NativeFunction& function) = nullptr;
  void (*function)() = nullptr;
};

// NativeClass is a class of the host: its name, parent, creator and members. Cls and Rec make it.
class NativeClass {
 public:
  void Define(BaseScope& scope) const;

 protected:
  explicit NativeClass(std::string name) : name(std::move(name)) {}
  void AddField(std::string_view name, std::string type, Interpreter::FieldGetter getter,
                Interpreter::FieldSetter setter);
  void AddMethod(NativeFunction method, bool is_operator = false);

  std::string name;
  std::string parent_;
  Interpreter::ClassCreator creator_;  // none: scripts may not create it

 private:
  std::vector<std::function<void(ClassBindSymbol&, BaseScope&)>> members;
};

class NativeList {
 public:
  struct Entry {
    Entry(NativeFunction function);
    Entry(NativeClass cls);
    Entry(const NativeList& part);  // which outlives this list
    std::function<void(BaseScope&)> define;
  };

  NativeList(std::initializer_list<Entry> entries) : entries(entries) {}
  // Register enters the whole list into the scope, in order. A name that is there already is an error.
  void Register(BaseScope& scope) const;

 private:
  std::vector<Entry> entries;
};

// RegisterEnum enters an enumeration of the records: its name, and its items as numbers.
void RegisterEnum(BaseScope& scope, const EnumTable& enumeration);

namespace native {

// Arguments are those of one call, taken from the stack for the length of a block.
class Arguments {
 public:
  explicit Arguments(const NativeFunction& function);
  Arguments(const Arguments&) = delete;
  Arguments& operator=(const Arguments&) = delete;
  ~Arguments();

  DynVal& operator[](std::size_t index) const { return *values[index]; }

  static constexpr int MOST = 16;

 private:
  Arguments() = default;
  std::array<DynVal*, MOST> values{};
};

// `is_host` is true for a parameter that refers to an object of the host, not to the value that the script passed.
template <class A>
inline constexpr bool is_host = std::is_lvalue_reference_v<A> &&
                                (!std::is_const_v<std::remove_reference_t<A>> ||
                                 !std::is_copy_constructible_v<std::remove_cvref_t<A>>);

[[noreturn]] void FailMissing(const std::string& type);

template <class T>
T& Required(T* object) {
  if (!object) FailMissing(ScriptName<std::remove_const_t<T>>::Get());
  return *object;
}

template <class A>
decltype(auto) Read(const DynVal& value) {
  if constexpr (is_host<A>)
    return Required(value.obj().template Get<std::remove_cvref_t<A>>());
  else
    return ScriptType<std::remove_cvref_t<A>>::Read(value);
}

template <class A>
std::string TypeNameOf() {
  if constexpr (is_host<A>)
    return ScriptName<std::remove_cvref_t<A>>::Get();
  else
    return ScriptType<std::remove_cvref_t<A>>::Name();
}

template <class T>
void Push(T&& result) {
  const Unheld value(DynVal::New());
  ScriptType<std::remove_cvref_t<T>>::Write(*value, std::forward<T>(result));
  Interpreter::instance().PushValue(value);
}
// Results are pushed from the last to the first, so that the first lies on top.
template <class... T>
void Push(std::tuple<T...>&& results) {
  [&]<std::size_t... I>(std::index_sequence<I...>) {
    (Push(std::get<sizeof...(T) - 1 - I>(std::move(results))), ...);
  }
  (std::index_sequence_for<T...>());
}

template <class T>
struct ResultName {
  static std::string Get() { return TypeNameOf<T>(); }
};
template <>
struct ResultName<void> {
  static std::string Get() { return "void"; }
};
template <class First, class... Rest>
struct ResultName<std::tuple<First, Rest...>> {
  static std::string Get() { return (ResultName<First>::Get() + ... + ("," + ResultName<Rest>::Get())); }
};

// Callers are the nodes of native functions, one kind for each kind of answer.
template <class Base, class R, class... A>
class Caller : public Base {
 public:
  explicit Caller(const NativeFunction& function) : function(function) {}

 protected:
  R Call() const {
    const Arguments args(function);
    const auto call = reinterpret_cast<R (*)(A...)>(function.function);
    return [&]<std::size_t... I>(std::index_sequence<I...>)->R {
      return call(Read<A>(args[I])...);
    }
    (std::index_sequence_for<A...>());
  }

 private:
  const NativeFunction& function;
};

template <class R, class... A>
class Node final : public Caller<InstantNode, R, A...> {
 public:
  using Result = R;
  using Caller<InstantNode, R, A...>::Caller;
  void init() override {
    if constexpr (std::is_void_v<R>)
      this->Call();
    else
      Push(this->Call());
  }
};

template <class R, class... A>
class Node<OrFail<R>, A...> final : public Caller<BehaviorTreeTerminalNode, OrFail<R>, A...> {
 public:
  using Result = R;
  using Caller<BehaviorTreeTerminalNode, OrFail<R>, A...>::Caller;
  void init() override {
    OrFail<R> result = this->Call();
    status = result ? BHS::SUCCESS : BHS::FAILURE;
    if constexpr (!std::is_void_v<R>)
      if (result) Push(std::move(*result));
  }
  BHS execute() override { return status; }

 private:
  BHS status = BHS::SUCCESS;
};

template <class... A>
class Node<Undo, A...> final : public Caller<BehaviorTreeTerminalNode, Undo, A...> {
 public:
  using Result = void;
  using Caller<BehaviorTreeTerminalNode, Undo, A...>::Caller;
  void init() override {
    undo.Now();  // run again before its block has ended
    undo = this->Call();
  }
  void defer() override { undo.Now(); }

 private:
  Undo undo;
};

template <class R, class... A>
class Node<Wait<R>, A...> final : public Caller<BehaviorTreeTerminalNode, Wait<R>, A...> {
  static_assert(((!std::is_reference_v<A> || is_host<A>)&&...), "what a wait is given must outlast the call");

 public:
  using Result = R;
  using Caller<BehaviorTreeTerminalNode, Wait<R>, A...>::Caller;
  void init() override {
    undo.Now();
    wait = this->Call();
  }
  BHS execute() override {
    const auto state = wait.Poll();
    if (state == Wait<R>::State::Waiting) return BHS::RUNNING;
    if (state == Wait<R>::State::Failed) return BHS::FAILURE;
    if constexpr (!std::is_void_v<R>) Push(wait.TakeResult());
    return BHS::SUCCESS;
  }
  void deinit() override {
    if (!wait) return;
    undo = wait.TakeKept();
    wait = {};
  }
  void defer() override { undo.Now(); }

 private:
  Wait<R> wait;
  Undo undo;
};

// Describe is the type-free part: names and types of the parameters. Of a method's types the first is that of its
// object.
NativeFunction Describe(const char* name, std::string result, std::vector<std::string> types, const char* const* params,
                        std::size_t count);

template <class Param, class D>
ScriptValue DefaultOf(const D& given) {
  const Unheld value(DynVal::New());
  ScriptType<Param>::Write(*value, Param(given));
  return ScriptValue(*value);
}

template <class R, class... A, class... D>
NativeFunction Declare(const char* name, R (*function)(A...), const char* const* params, std::size_t count,
                       const D&... defaults) {
  static_assert(sizeof...(A) <= Arguments::MOST);
  static_assert(sizeof...(D) <= sizeof...(A), "more defaults than parameters");
  NativeFunction row =
      Describe(name, ResultName<typename Node<R, A...>::Result>::Get(), {TypeNameOf<A>()...}, params, count);
  [&]<std::size_t... I>(std::index_sequence<I...>) {
    constexpr std::size_t first = sizeof...(A) - sizeof...(D);
    (row.defaults.push_back(
         DefaultOf<std::remove_cvref_t<std::tuple_element_t<first + I, std::tuple<A...>>>>(defaults)),
     ...);
  }
  (std::index_sequence_for<D...>());
  row.make_node = [](const NativeFunction& of) -> NodePtr { return std::make_unique<Node<R, A...>>(of); };
  row.function = reinterpret_cast<void (*)()>(function);
  return row;
}

// CallMember is a member function as a plain one whose first parameter is the object.
template <auto member, class Self, class R, class... A>
R CallMember(Self self, A... args) {
  if constexpr (std::is_pointer_v<Self>)
    return (Required(self).*member)(std::forward<A>(args)...);
  else
    return (self.*member)(std::forward<A>(args)...);
}
template <auto member, class Self, class T, class R, class... A>
constexpr auto Unbound(R (T::*)(A...)) {
  return &CallMember<member, Self, R, A...>;
}
template <auto member, class Self, class T, class R, class... A>
constexpr auto Unbound(R (T::*)(A...) const) {
  return &CallMember<member, Self, R, A...>;
}

}  // namespace native

template <class R, class... A, std::size_t N, class... D>
NativeFunction Fn(const char* name, R (*function)(A...), const char* const (&params)[N], const D&... defaults) {
  static_assert(N == sizeof...(A), "one name for each parameter");
  return native::Declare(name, function, params, N, defaults...);
}
template <class R>
NativeFunction Fn(const char* name, R (*function)()) {
  return native::Declare(name, function, nullptr, 0);
}
// DeclareOnly declares a name that modules may mention but nothing stands behind: a call reads nothing, pushes nothing
// and succeeds.
NativeFunction DeclareOnly(const char* name, const char* result, std::vector<const char*> params = {},
                           int defaults = 0);

// ClassOf has the members of a class that scripts see as an object (Copied false) or hold copies of (true).
template <class T, bool Copied>
class ClassOf : public NativeClass {
 public:
  using Self = std::conditional_t<Copied, T, T*>;

  explicit ClassOf(const char* name) : NativeClass(name) {}

  // ReadOnly takes a data member, or a member function that answers it.
  template <auto member>
  ClassOf&& ReadOnly(std::string_view name) && {
    AddField(name, TypeOf<member>(), Getter<member>, nullptr);
    return std::move(*this);
  }
  template <auto member>
  ClassOf&& Field(std::string_view name) && {
    AddField(name, TypeOf<member>(), Getter<member>, [](DynVal& instance, const DynVal& value) {
      Change(instance, [&](T& object) { object.*member = ScriptType<Value<member>>::Read(value); });
    });
    return std::move(*this);
  }
  // Property takes member functions, or plain ones that take the object by reference.
  template <auto get, auto set>
  ClassOf&& Property(std::string_view name) && {
    AddField(name, TypeOf<get>(), Getter<get>, [](DynVal& instance, const DynVal& value) {
      Change(instance, [&](T& object) { std::invoke(set, object, ScriptType<Value<get>>::Read(value)); });
    });
    return std::move(*this);
  }

  template <auto member, std::size_t N, class... D>
  ClassOf&& Method(const char* name, const char* const (&params)[N], const D&... defaults) && {
    return std::move(*this).Method(name, native::Unbound<member, Self>(member), params, defaults...);
  }
  template <auto member>
  ClassOf&& Method(const char* name) && {
    return std::move(*this).Method(name, native::Unbound<member, Self>(member));
  }
  // This Method takes a plain function whose first parameter is the object.
  template <class R, class S, class... A, std::size_t N, class... D>
  ClassOf&& Method(const char* name, R (*function)(S, A...), const char* const (&params)[N], const D&... defaults) && {
    static_assert(N == sizeof...(A), "one name for each parameter but the object");
    AddMethod(native::Declare(name, function, params, N, defaults...));
    return std::move(*this);
  }
  template <class R, class S>
  ClassOf&& Method(const char* name, R (*function)(S)) && {
    AddMethod(native::Declare(name, function, nullptr, 0));
    return std::move(*this);
  }
  // Operator takes "==" and "!=".
  template <class R, class S, class A>
  ClassOf&& Operator(const char* name, R (*function)(S, A), const char* const (&param)[1]) && {
    AddMethod(native::Declare(name, function, param, 1), true);
    return std::move(*this);
  }

 protected:
  template <auto member>
  using Value = std::remove_cvref_t<std::invoke_result_t<decltype(member), T&>>;
  template <auto member>
  static std::string TypeOf() {
    return ScriptType<Value<member>>::Name();
  }
  template <auto member>
  static void Getter(const DynVal& instance, DynVal& result) {
    if constexpr (Copied) {
      T copy = ScriptType<T>::Read(instance);
      ScriptType<Value<member>>::Write(result, std::invoke(member, copy));
    } else {
      ScriptType<Value<member>>::Write(result, std::invoke(member, native::Read<T&>(instance)));
    }
  }
  // A changed copy replaces the one in this value alone.
  template <class Step>
  static void Change(DynVal& instance, Step step) {
    if constexpr (Copied) {
      T copy = ScriptType<T>::Read(instance);
      step(copy);
      ScriptType<T>::Write(instance, std::move(copy));
    } else {
      step(native::Read<T&>(instance));
    }
  }
};

// Cls is an object of the host.
template <class T>
class Cls : public ClassOf<T, false> {
 public:
  explicit Cls(const char* name, const char* parent = "") : ClassOf<T, false>(name) { this->parent_ = parent; }
  // Scripts may create it; it lives as long as a script holds it.
  Cls&& Creatable() && {
    this->creator_ = [](DynVal& instance) { instance.SetObj(ObjectRef(std::make_shared<T>())); };
    return std::move(*this);
  }
};

// Rec is a record; a new one is a copy of the initial one.
template <class T>
class Rec : public ClassOf<T, true> {
 public:
  explicit Rec(const char* name, T initial = {}) : ClassOf<T, true>(name) {
    this->creator_ = [initial](DynVal& instance) { ScriptType<T>::Write(instance, initial); };
  }
};

}  // namespace game
