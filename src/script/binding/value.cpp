/*
 * Keeps the content, the holder counts and the pools of script values, lists and tables. A
 * container retains what it stores and releases what it drops; a value whose last holder releases
 * it goes back to its pool. A value passes its holders on to a counted object inside it, so
 * freeing a list can free the lists nested in it. That is why changing the content of a held value
 * has to move those counts too. Broken counting rules throw Error.
 */
#include "script/binding/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace game {

// DynVal

DynVal* DynVal::NewStr(std::string_view s) {
  DynVal* value = New();
  value->_type = STRING;
  value->_str = s;
  // Without this flag the next Reset would skip ResetRest and leave the text in a reused value.
  value->has_rest = true;
  return value;
}

DynVal* DynVal::NewNil() {
  DynVal* value = New();
  value->_type = NIL;
  return value;
}

void DynVal::SetStr(std::string_view s) {
  // The text must not be a view of this value's own string, because Reset clears that before the
  // copy.
  Reset();
  _type = STRING;
  _str = s;
  has_rest = true;
}

void DynVal::SetNumbers(double a, double b, double c, double d, double e) {
  // The type stays NONE after this, so the reader has to know that the slots hold a composite
  // value.
  Reset();
  _num = a;
  _num2 = b;
  _num3 = c;
  _num4 = d;
  _num5 = e;
  has_rest = true;
}

void DynVal::ResetRest() {
  _num2 = _num3 = _num4 = _num5 = 0;
  _str.clear();
  has_rest = false;
}

// This also runs when only the target has a rest. The source then has zeros and an empty text, so
// copying them clears the old ones, as when a number is assigned over a text.
void DynVal::CopyRest(const DynVal& other) {
  _num2 = other._num2;
  _num3 = other._num3;
  _num4 = other._num4;
  _num5 = other._num5;
  _str = other._str;
  has_rest = other.has_rest;
}

void DynVal::SetObj(ObjectRef object) {
  Reset();
  // The test has to come before the move, which may empty object. A null object makes the value
  // NIL.
  _type = object ? OBJ : NIL;
  _obj = std::move(object);
  _refc = _obj.TryGet<DynValRefcounted>();
}

std::string DynVal::TextOrNumber() const {
  return _type == STRING ? _str : NumberText(_num);
}

void DynVal::AddNumber(double difference) {
  if (_type == NUMBER)
    _num += difference;
  else
    Assign(*Unheld(NewNum(_num + difference)));
}

bool DynVal::IsEqual(const DynVal& other) const {
  const auto living_type = [](const DynVal& value) { return value._type == OBJ && !value._obj ? NIL : value.type(); };
  // Types are compared first, so True and 1 differ although both store 1. A NaN is unequal even to
  // itself.
  return living_type(*this) == living_type(other) && _num == other._num && _num2 == other._num2 &&
         _num3 == other._num3 && _num4 == other._num4 && _num5 == other._num5 && _str == other._str &&
         _obj == other._obj;
}

std::string DynVal::ToString() const {
  switch (_type) {
    case NUMBER: return NumberText(_num) + ":<NUMBER>";
    case BOOL: return (bval() ? "True" : "False") + std::string(":<BOOL>");
    case STRING: return _str + ":<STRING>";
    case OBJ: return _obj.TypeName() + ":<OBJ>";
    case NIL: return "<NIL>";
    case ENCODED: return "<ENCODED>";
    default: return "DYNVAL: type:" + std::to_string(_type);
  }
}

ObjectRef DynVal::ToAny() const {
  switch (_type) {
    case NUMBER: return ObjectRef::Box(_num);
    case BOOL: return ObjectRef::Box(bval());
    case STRING: return ObjectRef::Box(_str);
    case OBJ: return _obj;
    case NIL: return {};
    // An encoded value is not unpacked: the reference is to this DynVal itself.
    case ENCODED: return ObjectRef(const_cast<DynVal*>(this));
    default: throw Error("ToAny(): please support type: " + std::to_string(_type));
  }
}

void DynVal::MoveCounts(const DynVal& other) {
  // Each holder of the value accounts for one hold on the object inside. With two holders, the new
  // object gains 2 and the old one loses 2. Retaining first keeps the count above zero when both
  // are the same object.
  for (int holder = _refs; holder > 0; --holder) {
    if (other._refc) other._refc->Retain();
    if (_refc) _refc->Release(true);
  }
}

// RefMod calls this only with a counted object and at least one object bit, so the last branch
// stands for OBJ_DISCARD.
void DynVal::RefModObject(int op) {
  if (op & OBJ_RETAIN)
    _refc->Retain();
  else if (op & OBJ_RELEASE)
    _refc->Release(true);
  else if (op & OBJ_RELEASE_KEEP)
    _refc->Release(false);
  else
    _refc->TryDel();
}

DynVal* DynVal::Make() {
  ++pool_miss;
  auto* value = new DynVal;
  // A value made here goes straight to the caller with no holders and skips the -1 of a pooled
  // one.
  value->_refs = 0;
  return value;
}

void DynVal::PoolAlloc(int n) {
  // Del asks for one fresh value when the pool is empty, so that the value just given back isn't
  // the next to be handed out.
  for (; n > 0; --n) {
    ++pool_miss;
    Put(new DynVal);
  }
}

void DynVal::FailState() {
  throw Error("Invalid state");
}
void DynVal::FailRelease() const {
  throw Error(_refs == 0 ? "Double free" : "Invalid state");
}
void DynVal::FailDel(const DynVal& value) {
  throw Error("Deleting invalid object, refs " + std::to_string(value._refs));
}
void DynVal::FailBalance() {
  // More pooled values than were ever made means that one was put back twice.
  throw Error("Unbalanced New/Del " + std::to_string(pooled) + " " + std::to_string(pool_miss));
}

std::string NumberText(double number) {
  if (std::isnan(number)) return "NaN";
  if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
  char text[32];
  // Plain digits serve from 1e-5 up to just below 1e15; beyond that the exponent form is used, so
  // 1e20 becomes "1e+20". Either form fits into 32 characters.
  const bool plain = std::abs(number) < 1e15 && (std::abs(number) >= 1e-5 || number == 0);
  const auto end = plain ? std::to_chars(text, text + sizeof text, number, std::chars_format::fixed).ptr
                         : std::to_chars(text, text + sizeof text, number, std::chars_format::scientific).ptr;
  // Zero is handled apart because to_chars would write a negative zero as "-0".
  return number == 0 ? "0" : std::string(text, end);
}

// HolderCount and the pools that lists and tables share the rules of

void HolderCount::Take() {
  if (refs != -1) throw Error("Expected to be released, refs " + std::to_string(refs));
  refs = 0;
}

void HolderCount::Rest() {
  if (refs != 0) throw Error("Freeing invalid object, refs " + std::to_string(refs));
  refs = -1;
}

namespace {

template <class T>
T* TakePooled(std::vector<T*>& pool, std::int32_t& misses) {
  if (pool.empty()) {
    ++misses;
    return new T;
  }
  T* item = pool.back();
  // The item given back last is taken first, unlike with values, where the oldest goes first.
  pool.pop_back();
  return item;
}

template <class T>
void GiveBack(std::vector<T*>& pool, std::int32_t misses, T* item) {
  pool.push_back(item);
  if (std::int32_t(pool.size()) > misses) throw Error("Unbalanced New/Del");
}

}  // namespace

// DynValList

DynValList* DynValList::New() {
  DynValList* list = TakePooled(pool, pool_miss);
  list->count.Take();
  return list;
}

void DynValList::Del(DynValList* list) {
  // Rest goes first, so that a list with holders throws while its content is still intact.
  list->count.Rest();
  list->Clear();
  GiveBack(pool, pool_miss, list);
}

void DynValList::Release(bool can_del) {
  count.Remove();
  // With can_del false the count may fall to zero without the list being pooled; a later TryDel
  // collects it.
  if (can_del) TryDel();
}

bool DynValList::TryDel() {
  if (count.refs != 0) return false;
  Del(this);
  return true;
}

std::size_t DynValList::Checked(int index) const {
  // The sign is tested before the conversion, which would turn -1 into a huge index.
  if (index < 0 || index >= Count())
    throw Error("Index " + std::to_string(index) + " is outside of a list of " + std::to_string(Count()));
  return std::size_t(index);
}

void DynValList::Set(int index, DynVal* value) {
  DynVal*& stored = lst[Checked(index)];
  value->Retain();  // first, in case that both are the same
  stored->Release();
  stored = value;
}

void DynValList::Add(DynVal* value) {
  value->Retain();
  // A value added twice is held twice, once for each place.
  lst.push_back(value);
}

void DynValList::RemoveAt(int index) {
  const auto at = lst.begin() + static_cast<std::ptrdiff_t>(Checked(index));
  DynVal* value = *at;
  // The entry leaves before the release, so the list never points at a value that is already back
  // in the pool.
  lst.erase(at);
  value->Release();
}

bool DynValList::Remove(DynVal* value) {
  // Only the first occurrence goes; the others keep their holds.
  const int index = IndexOf(value);
  if (index >= 0) RemoveAt(index);
  return index >= 0;
}

int DynValList::IndexOf(const DynVal* value) const {
  const auto found = std::find(lst.begin(), lst.end(), value);
  return found == lst.end() ? -1 : int(found - lst.begin());
}

void DynValList::Clear() {
  for (DynVal* value : lst) value->Release();
  lst.clear();
}

// DynValDict

DynValDict* DynValDict::New() {
  DynValDict* dict = TakePooled(pool, pool_miss);
  dict->count.Take();
  return dict;
}

DynValDict::~DynValDict() {
  // A table owned outside of the pool never passes through Del, so its values are released here.
  Clear();
}

void DynValDict::Del(DynValDict* dict) {
  dict->count.Rest();
  dict->Clear();
  GiveBack(pool, pool_miss, dict);
}

void DynValDict::Release(bool can_del) {
  count.Remove();
  if (can_del) TryDel();
}

bool DynValDict::TryDel() {
  if (count.refs != 0) return false;
  Del(this);
  return true;
}

void DynValDict::Index() {
  // An empty index marks the first time that the table exceeds SEARCHED: the 17th entry brings in
  // all 17, and later calls add just the newest.
  if (!index.empty()) {
    index[vars.back().name] = vars.back().value;
    return;
  }
  for (const Entry& entry : vars) index[entry.name] = entry.value;
}

DynVal* DynValDict::TryGetIndexed(std::uint64_t name) const {
  const auto found = index.find(name);
  return found == index.end() ? nullptr : found->second;
}

DynVal* DynValDict::Get(const HashedName& name) const {
  if (DynVal* value = TryGet(name)) return value;
  throw Error("The table has no value named " + name.ToString());
}

void DynValDict::CopyFrom(const DynValDict& other) {
  // A name already present keeps its DynVal and takes over the content. A new name shares the
  // DynVal of the other table, so later changes to it show in both.
  for (const Entry& entry : other.vars) Set(entry.name, entry.value);
}

void DynValDict::Clear() {
  for (const Entry& entry : vars) entry.value->Release();
  vars.clear();
  // The index has to be emptied as well, or Index would add only the newest entry when the table
  // grows big again.
  if (!index.empty()) index.clear();
}

}  // namespace game
