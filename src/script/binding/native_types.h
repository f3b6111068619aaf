// ScriptType<T> carries a C++ type through script values: it names the script's type, reads and writes.
//
//   int, enumerations, std::uint32_t, std::int64_t   int        truncated and saturated, see engine/base/numbers.h
//   float, double                                    float
//   bool                                             bool       true for exactly 1
//   std::string                                      string
//   T*, Ref<T>, std::shared_ptr<T>                   the class  nil for none
//   any other class                                  the class  a copy of the record
//   Vec3, Quat                                       Vector3, Quaternion
//   std::vector<T>                                   T[]
//   ScriptFunction                                   void^()
//   ScriptValue                                      any        the value itself
//   ObjectRef                                        any        its object; numbers, booleans and texts boxed
#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/numbers.h"
#include "script/binding/value.h"

namespace game {

class FuncCtx;

// ScriptValue is a value that native code keeps.
class ScriptValue {
 public:
  ScriptValue() : ScriptValue(*DynVal::NewNil()) {}
  explicit ScriptValue(DynVal& value) : value_(&value) { value_->Retain(); }
  ScriptValue(const ScriptValue& other) : ScriptValue(*other.value_) {}
  ScriptValue& operator=(ScriptValue other) noexcept {
    std::swap(value_, other.value_);
    return *this;
  }
  ~ScriptValue() { value_->Release(); }

  DynVal& operator*() const { return *value_; }
  DynVal* operator->() const { return value_; }

 private:
  DynVal* value_;
};

// ScriptFunction is a function value that native code keeps, perhaps none. A task manager or brain runs it.
class ScriptFunction {
 public:
  ScriptFunction() = default;
  explicit ScriptFunction(FuncCtx* fct);
  ScriptFunction(const ScriptFunction& other) : ScriptFunction(other.fct_) {}
  ScriptFunction(ScriptFunction&& other) noexcept : fct_(std::exchange(other.fct_, nullptr)) {}
  ScriptFunction& operator=(ScriptFunction other) noexcept {
    std::swap(fct_, other.fct_);
    return *this;
  }
  ~ScriptFunction();

  explicit operator bool() const { return fct_ != nullptr; }
  FuncCtx* Get() const { return fct_; }

 private:
  FuncCtx* fct_ = nullptr;
};

// The script's name of a C++ class; specialise it where a class has another name there.
template <class T>
struct ScriptName {
  static std::string Get() { return ShortTypeName(typeid(T)); }
};

// A record: scripts hold copies of it.
template <class T>
struct ScriptType {
  static std::string Name() { return ScriptName<T>::Get(); }
  static const T& Read(const DynVal& value) { return value.obj().template Unbox<T>(); }
  static void Write(DynVal& value, T record) { value.SetObj(ObjectRef::Box(std::move(record))); }
};

template <class T>
requires std::is_enum_v<T>
struct ScriptType<T> {
  static std::string Name() { return ScriptName<T>::Get(); }
  static T Read(const DynVal& value) { return static_cast<T>(ToInt(value.num())); }
  static void Write(DynVal& value, T item) { value.SetNum(static_cast<double>(item)); }
};

template <class T>
requires std::is_arithmetic_v<T>
struct ScriptType<T> {
  static std::string Name() { return std::is_same_v<T, bool> ? "bool" : std::is_integral_v<T> ? "int" : "float"; }
  static T Read(const DynVal& value) {
    if constexpr (std::is_same_v<T, bool>)
      return value.bval();
    else if constexpr (std::is_floating_point_v<T>)
      return static_cast<T>(value.num());
    else if constexpr (std::is_signed_v<T>)
      return static_cast<T>(ToInt(value.num()));
    else
      return static_cast<T>(ToUint(value.num()));
  }
  static void Write(DynVal& value, T number) {
    if constexpr (std::is_same_v<T, bool>)
      value.SetBool(number);
    else
      value.SetNum(static_cast<double>(number));
  }
};

template <>
struct ScriptType<std::string> {
  static std::string Name() { return "string"; }
  static const std::string& Read(const DynVal& value) { return value.str(); }
  static void Write(DynVal& value, const std::string& text) { value.SetStr(text); }
};

template <class T>
struct ScriptType<T*> {
  static std::string Name() { return ScriptName<std::remove_const_t<T>>::Get(); }
  static T* Read(const DynVal& value) { return value.obj().template Get<std::remove_const_t<T>>(); }
  static void Write(DynVal& value, T* object) { value.SetObj(ObjectRef(object)); }
};

template <class T>
struct ScriptType<Ref<T>> {
  static std::string Name() { return ScriptName<T>::Get(); }
  static Ref<T> Read(const DynVal& value) { return value.obj().template Get<T>(); }
  static void Write(DynVal& value, const Ref<T>& object) { value.SetObj(ObjectRef(object.Get())); }
};

template <class T>
struct ScriptType<std::shared_ptr<T>> {
  static std::string Name() { return ScriptName<T>::Get(); }
  static void Write(DynVal& value, std::shared_ptr<T> object) { value.SetObj(ObjectRef(std::move(object))); }
};

template <class T>
struct ScriptType<std::vector<T>> {
  static std::string Name() { return ScriptType<T>::Name() + "[]"; }
  static std::vector<T> Read(const DynVal& value) {
    const auto* list = value.obj().Get<DynValList>();
    if (!list) throw Error("No list where " + Name() + " is needed");
    std::vector<T> items;
    items.reserve(static_cast<std::size_t>(list->Count()));
    for (int i = 0; i < list->Count(); ++i) items.push_back(ScriptType<T>::Read(*(*list)[i]));
    return items;
  }
  static void Write(DynVal& value, std::vector<T> items) {
    DynValList* list = DynValList::New();
    value.SetObj(list);
    for (auto&& item : items) {
      const Unheld element(DynVal::New());
      ScriptType<T>::Write(*element, std::move(item));
      list->Add(element);
    }
  }
};

// Vectors and rotations lie in the number slots of the value, without an object.
struct VEXA_Vector3 {
  static void Encode(DynVal& value, float x, float y, float z) { value.SetNumbers(x, y, z); }
  static Vec3 Decode(const DynVal& value) {
    const auto n = value.Numbers();
    return {static_cast<float>(n[0]), static_cast<float>(n[1]), static_cast<float>(n[2])};
  }
};
struct VEXA_Quaternion {
  static void Encode(DynVal& value, float x, float y, float z, float w) { value.SetNumbers(x, y, z, w); }
  static Quat Decode(const DynVal& value) {
    const auto n = value.Numbers();
    return {static_cast<float>(n[0]), static_cast<float>(n[1]), static_cast<float>(n[2]), static_cast<float>(n[3])};
  }
};

template <>
struct ScriptType<Vec3> {
  static std::string Name() { return "Vector3"; }
  static Vec3 Read(const DynVal& value) { return VEXA_Vector3::Decode(value); }
  static void Write(DynVal& value, Vec3 v) { VEXA_Vector3::Encode(value, v.x, v.y, v.z); }
};
template <>
struct ScriptType<Quat> {
  static std::string Name() { return "Quaternion"; }
  static Quat Read(const DynVal& value) { return VEXA_Quaternion::Decode(value); }
  static void Write(DynVal& value, Quat q) { VEXA_Quaternion::Encode(value, q.x, q.y, q.z, q.w); }
};

template <>
struct ScriptType<ScriptValue> {
  static std::string Name() { return "any"; }
  static ScriptValue Read(const DynVal& value) { return ScriptValue(const_cast<DynVal&>(value)); }
  static void Write(DynVal& value, const ScriptValue& any) { value.ValueCopyFrom(*any); }
};
template <>
struct ScriptType<ObjectRef> {
  static std::string Name() { return "any"; }
  static ObjectRef Read(const DynVal& value) { return value.ToAny(); }
  static void Write(DynVal& value, ObjectRef object) { value.SetObj(std::move(object)); }
};
template <>
struct ScriptType<ScriptFunction> {
  static std::string Name() { return "void^()"; }
  static ScriptFunction Read(const DynVal& value);
  static void Write(DynVal& value, const ScriptFunction& function);
};

}  // namespace game
