// DynVal is every value that scripts compute, pass, store and return; DynValList and DynValDict are their containers.
//
// All three are pooled and count their holders, so that a running script allocates nothing. A value that has just been
// given back stays readable until the pool hands it out again, which it does last: read a popped value at once.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "script/binding/object_ref.h"
#include "script/modules/hashed_name.h"

namespace game {

// DynValRefcounted is an object that values own a share of: a list, a table or a function value.
class DynValRefcounted {
 public:
  using ScriptRoot = DynValRefcounted;
  virtual void Retain() = 0;
  virtual void Release(bool can_del) = 0;
  virtual bool TryDel() = 0;  // back into its pool when nobody holds it

 protected:
  ~DynValRefcounted() = default;
};

// HolderCount is the count that lists, tables and function values share.
class HolderCount {
 public:
  void Add() {
    if (refs < 0) throw Error("Invalid state");
    ++refs;
  }
  void Remove() {
    if (refs == 0) throw Error("Double free");
    if (refs < 0) throw Error("Invalid state");
    --refs;
  }
  void Take();  // out of the pool
  void Rest();  // into it

  std::int32_t refs = -1;  // -1 while pooled
};

class alignas(64) DynVal {
 public:
  enum Type : std::uint8_t { NONE, NUMBER, BOOL, STRING, OBJ, NIL, ENCODED };

  // These bits say what RefMod does: first to the object inside, then to the value; at most one of each.
  enum : int {
    RETAIN = 1,
    RELEASE = 2,       // the last holder gives the value back
    RELEASE_KEEP = 4,  // never gives it back
    DISCARD = 8,       // gives it back if nobody took it
    OBJ_RETAIN = 0x10,
    OBJ_RELEASE = 0x20,
    OBJ_RELEASE_KEEP = 0x40,
    OBJ_DISCARD = 0x80,
  };

  static DynVal* New() {
    if (!first) return Make();
    DynVal* value = first;
    first = value->next;
    if (first)
      __builtin_prefetch(first);
    else
      last = nullptr;
    --pooled;
    value->Reset();
    value->_refs = 0;
    return value;
  }
  static DynVal* NewNum(double n) {
    DynVal* value = New();
    value->_type = NUMBER;
    value->_num = n;
    return value;
  }
  static DynVal* NewBool(bool b) {
    DynVal* value = New();
    value->_type = BOOL;
    value->_num = b;
    return value;
  }
  static DynVal* NewStr(std::string_view s);
  static DynVal* NewNil();
  template <class T>
  static DynVal* NewObj(T&& object) {
    DynVal* value = New();
    value->SetObj(std::forward<T>(object));
    return value;
  }

  void Reset() {
    _refc = nullptr;
    _type = NONE;
    _num = 0;
    _obj.Clear();
    if (has_rest) ResetRest();
  }
  void SetNum(double n) {
    Reset();
    _type = NUMBER;
    _num = n;
  }
  void SetBool(bool b) {
    Reset();
    _type = BOOL;
    _num = b;
  }
  void SetStr(std::string_view s);
  void SetNil() {
    Reset();
    _type = NIL;
  }
  // SetObj doesn't touch the object's count: holders of the value bring and take theirs.
  void SetObj(ObjectRef object);
  void SetObj(std::nullptr_t) { SetNil(); }
  template <class T>
  void SetObj(T* object) {
    SetObj(ObjectRef(object));
  }

  // A composite value, such as a vector, lies in the number slots. It has no type of its own.
  void SetNumbers(double a, double b, double c, double d = 0, double e = 0);
  std::array<double, 5> Numbers() const { return {_num, _num2, _num3, _num4, _num5}; }
  // An object may carry a number beside it.
  void SetNumberBeside(double n) { _num = n; }

  void ValueCopyFrom(const DynVal& other) {
    _type = other._type;
    _num = other._num;
    _obj = other._obj;
    if (has_rest || other.has_rest) CopyRest(other);
    _refc = other._refc;
  }
  // Assign copies the content for all holders: each gives up the old counted object and gets the new one.
  void Assign(const DynVal& other) {
    if (_refc || other._refc) MoveCounts(other);
    ValueCopyFrom(other);
  }
  // AddNumber changes the value into a number that differs from its present one by so much.
  void AddNumber(double difference);
  DynVal* ValueClone() const {
    DynVal* value = New();
    value->ValueCopyFrom(*this);
    return value;
  }

  std::int32_t Refs() const { return _refs; }
  Type type() const { return static_cast<Type>(_type); }
  double num() const { return _num; }
  bool bval() const { return _num == 1; }
  const std::string& str() const { return _str; }
  const ObjectRef& obj() const { return _obj; }
  // TextOrNumber gives the text of a text, and of anything else that of its number.
  std::string TextOrNumber() const;

  // An object of the scene that is gone equals nil.
  bool IsEqual(const DynVal& other) const;
  std::string ToString() const;
  // ToAny boxes what the value holds: a double, a bool or a text become objects of their own.
  ObjectRef ToAny() const;

  void RefMod(int op) {
    if (_refc && (op & 0xF0)) RefModObject(op);
    if (op & RETAIN) {
      if (_refs == -1) FailState();
      ++_refs;
    } else if (op & (RELEASE | RELEASE_KEEP)) {
      if (_refs <= 0) FailRelease();
      if (--_refs == 0 && (op & RELEASE)) Del(this);
    } else if ((op & DISCARD) && _refs == 0) {
      Del(this);
    }
  }
  void Retain() { RefMod(RETAIN | OBJ_RETAIN); }
  void Release() { RefMod(RELEASE | OBJ_RELEASE); }

  static void Del(DynVal* value) {
    if (value->_refs != 0) FailDel(*value);
    value->_refs = -1;
    if (!first) PoolAlloc(1);
    Put(value);
    if (pooled > pool_miss) FailBalance();
  }
  static void PoolAlloc(int n);
  static int PoolCount() { return pooled; }
  static inline std::int32_t pool_miss = 0;  // values ever made

 private:
  DynVal() = default;
  DynVal(const DynVal&) = delete;
  static DynVal* Make();
  static void Put(DynVal* value) {
    value->next = nullptr;
    (last ? last->next : first) = value;
    last = value;
    ++pooled;
  }
  void RefModObject(int op);
  void MoveCounts(const DynVal& other);
  void ResetRest();
  void CopyRest(const DynVal& other);
  [[noreturn]] static void FailState();
  [[noreturn]] void FailRelease() const;
  [[noreturn]] static void FailDel(const DynVal& value);
  [[noreturn]] static void FailBalance();

  std::int32_t _refs = -1;  // holders; -1 while pooled
  std::uint8_t _type = NONE;
  bool has_rest = false;              // most values never touch what lies behind next
  DynValRefcounted* _refc = nullptr;  // the object inside, if it counts its holders
  double _num = 0;
  ObjectRef _obj;
  DynVal* next = nullptr;  // in the pool

  double _num2 = 0, _num3 = 0, _num4 = 0, _num5 = 0;
  std::string _str;

  // The pool is a list, oldest first.
  static inline DynVal* first = nullptr;
  static inline DynVal* last = nullptr;
  static inline std::int32_t pooled = 0;
};

// Unheld gives a value back at the end of the block if nobody took it meanwhile, also when an error leaves it.
class Unheld {
 public:
  explicit Unheld(DynVal* value) : value(value) {}
  Unheld(const Unheld&) = delete;
  Unheld& operator=(const Unheld&) = delete;
  ~Unheld() { value->RefMod(DynVal::DISCARD | DynVal::OBJ_DISCARD); }
  DynVal* operator->() const { return value; }
  DynVal& operator*() const { return *value; }
  operator DynVal*() const { return value; }

 private:
  DynVal* value;
};

// NumberText writes 3 as "3" and 0.5 as "0.5": the shortest text that reads back as the same number.
std::string NumberText(double number);

class DynValList final : public DynValRefcounted {
 public:
  static DynValList* New();
  static void Del(DynValList* list);
  void Retain() override { count.Add(); }
  void Release(bool can_del) override;
  bool TryDel() override;

  int Count() const { return static_cast<int>(lst.size()); }
  DynVal* operator[](int index) const { return lst[Checked(index)]; }
  void Set(int index, DynVal* value);
  void Add(DynVal* value);
  void RemoveAt(int index);
  bool Remove(DynVal* value);
  int IndexOf(const DynVal* value) const;  // by identity; -1 if absent
  bool Contains(const DynVal* value) const { return IndexOf(value) >= 0; }
  void Clear();

  std::int32_t Refs() const { return count.refs; }
  static int PoolCount() { return static_cast<int>(pool.size()); }
  static inline std::int32_t pool_miss = 0;

 private:
  std::size_t Checked(int index) const;

  std::vector<DynVal*> lst;
  HolderCount count;
  static inline auto& pool = *new std::vector<DynValList*>;  // never destroyed: values outlive all statics
};

// DynValDict has variables by name, in the order in which they came.
class DynValDict final : public DynValRefcounted {
 public:
  struct Entry {
    std::uint64_t name;
    DynVal* value;
  };

  DynValDict() = default;  // for owners outside of the pool
  DynValDict(const DynValDict&) = delete;
  DynValDict& operator=(const DynValDict&) = delete;
  ~DynValDict();
  static DynValDict* New();
  static void Del(DynValDict* dict);
  void Retain() override { count.Add(); }
  void Release(bool can_del) override;
  bool TryDel() override;

  // A stored value keeps its identity and takes over the content, so that all its holders see it.
  void Set(std::uint64_t name, DynVal* value) {
    if (DynVal* stored = TryGet(name)) return stored->Assign(*value);
    value->Retain();
    Adopt(name, value);
  }
  // Adopt takes a new variable together with the hold that the caller has on its value.
  void Adopt(std::uint64_t name, DynVal* value) {
    vars.push_back({name, value});
    if (vars.size() > SEARCHED) Index();
  }
  void Set(const HashedName& name, DynVal* value) { Set(name.n, value); }
  DynVal* TryGet(std::uint64_t name) const {
    if (vars.size() > SEARCHED) return TryGetIndexed(name);
    for (const Entry& entry : vars)
      if (entry.name == name) return entry.value;
    return nullptr;
  }
  DynVal* TryGet(const HashedName& name) const { return TryGet(name.n); }
  DynVal* Get(const HashedName& name) const;
  void CopyFrom(const DynValDict& other);
  void Clear();

  int Count() const { return static_cast<int>(vars.size()); }
  const std::vector<Entry>& Entries() const { return vars; }
  std::int32_t Refs() const { return count.refs; }
  static int PoolCount() { return static_cast<int>(pool.size()); }
  static inline std::int32_t pool_miss = 0;

 private:
  // SEARCHED is the size up to which a walk over the entries beats hashing.
  static constexpr std::size_t SEARCHED = 16;
  DynVal* TryGetIndexed(std::uint64_t name) const;
  void Index();

  std::vector<Entry> vars;
  std::unordered_map<std::uint64_t, DynVal*> index;  // of big tables
  HolderCount count;
  static inline auto& pool = *new std::vector<DynValDict*>;
};

}  // namespace game
