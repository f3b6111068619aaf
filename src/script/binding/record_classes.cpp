/*
 * Builds script classes out of record tables: each field becomes a symbol with a getter and a
 * setter that work on the raw address of the field. Records listed in BOXES are values, so a write
 * makes a new box and puts it into the script's variable. Other records are objects that are
 * changed in place, and reading one out of another record gives a Part, which finds its address
 * anew at each use. Reads go from getter through ReadField to ReadValue, writes from setter
 * through WriteField to WriteValue or WriteList.
 */
#include "script/binding/record_classes.h"

#include "engine/base/numbers.h"
#include "records/localised.h"
#include "records/match3/levels.h"
#include "records/shared/shared.h"
#include "records/shop/billing.h"
#include "script/binding/native.h"
#include "script/binding/value.h"

namespace game {
namespace {

// A value record travels as a box with a copy, which nobody changes.
struct Box {
  const RecordTable& record;
  ObjectRef (*make)();
  ObjectRef (*put)(const void* record);
  const void* (*open)(const ObjectRef& box);
  ObjectRef (*change)(const ObjectRef& box, const Field& field, const DynVal& value);  // gives another box
};

void WriteField(const Field& field, void* at, const DynVal& value);

// The change works on a copy and boxes that, so other script values that share the old box keep
// their old contents.
template <class R>
constexpr Box BOX{
    R::TABLE,
    [] { return ObjectRef::Box(R{}); },
    [](const void* record) { return ObjectRef::Box(*static_cast<const R*>(record)); },
    [](const ObjectRef& box) -> const void* { return &box.Unbox<R>(); },
    [](const ObjectRef& box, const Field& field, const DynVal& value) {
      R changed = box.Unbox<R>();
      WriteField(field, field.in(&changed), value);
      return ObjectRef::Box(std::move(changed));
    },
};
// A value record must be listed here; one that is not is handled as a class record and looked up
// as a BaseMetaStruct.
constexpr const Box* BOXES[] = {&BOX<ConfVEXA>, &BOX<ConfBillingItemRef>, &BOX<M3ConfPos>};

// BoxOf gives none for a class record, which scripts see as itself.
const Box* BoxOf(const RecordTable& record) {
  // Tables are compared by address, so a record has to be described by the very R::TABLE object
  // that its Box refers to.
  for (const Box* box : BOXES)
    if (&box->record == &record) return box;
  return nullptr;
}

// Get already throws for an object that is no record at all and gives null for none; the table
// check then refuses a record of an unrelated class, before a field offset is applied to it.
BaseMetaStruct& ClassRecord(const ObjectRef& value, const RecordTable& record) {
  auto* object = value.Get<BaseMetaStruct>();
  if (!object) native::FailMissing(std::string(record.name));
  if (!object->getTable().DerivesFrom(record))
    throw Error(std::string(object->getTable().name) + " is no " + std::string(record.name));
  return *object;
}

const void* RecordIn(const ObjectRef& value, const RecordTable& record) {
  const Box* box = BoxOf(record);
  return box ? box->open(value) : &ClassRecord(value, record);
}

// ---- reading

// Part finds a record inside of another one, or an item of its list. A list may move its items, and lose them, while a
// script holds one.
struct Part {
  // Every step is repeated at each call, and the owner may itself be a Part, so a chain such as
  // a.b.c is walked from its root. None comes back once the owner is gone or the index is past the
  // end: index 2 finds nothing after the list has shrunk to two items.
  BaseMetaStruct* operator()() const {
    const Box* box = BoxOf(*record);
    const void* at = box ? box->open(owner) : owner.TryGet<BaseMetaStruct>();
    if (!at) return nullptr;
    at = field->in(at);
    if (field->list) {
      const ListOps::Span items = field->list->span(at);
      at = index < items.count ? items.first + index * field->list->stride : nullptr;
    }
    return static_cast<BaseMetaStruct*>(const_cast<void*>(at));
  }

  // This copy keeps a shared or boxed owner alive as long as the part; a borrowed or scene object
  // is not held by it.
  ObjectRef owner;
  const RecordTable* record = nullptr;  // whose field it is
  const Field* field = nullptr;
  std::size_t index = 0;
};

void ReadNumber(const Field& field, const void* at, DynVal& result) {
  switch (field.kind) {
    case FieldKind::BOOL: return result.SetBool(*static_cast<const bool*>(at));
    case FieldKind::UINT8: return result.SetNum(*static_cast<const std::uint8_t*>(at));
    case FieldKind::UINT16: return result.SetNum(*static_cast<const std::uint16_t*>(at));
    case FieldKind::UINT32: return result.SetNum(*static_cast<const std::uint32_t*>(at));
    case FieldKind::INT64: return result.SetNum(double(*static_cast<const std::int64_t*>(at)));
    case FieldKind::UINT64: return result.SetNum(double(*static_cast<const std::uint64_t*>(at)));
    case FieldKind::FLOAT32: return result.SetNum(*static_cast<const float*>(at));
    case FieldKind::FLOAT64: return result.SetNum(*static_cast<const double*>(at));
    // Enumerations come here too and are read as 32 bits wide. Texts and records never arrive, as
    // ReadValue takes them first.
    default: return result.SetNum(*static_cast<const std::int32_t*>(at));
  }
}

// ReadValue reads the value that lies at `at`: the field's own, or one of its list.
void ReadValue(const Part& part, const void* at, DynVal& result) {
  const Field& field = *part.field;
  if (field.kind == FieldKind::STRING) {
    result.SetStr(*static_cast<const std::string*>(at));
  } else if (field.kind != FieldKind::RECORD) {
    ReadNumber(field, at, result);
  } else if (const Box* box = BoxOf(*field.record)) {
    result.SetObj(box->put(at));
  } else {
    result.SetObj(ObjectRef::Found(part));
  }
}

// The part is taken by value because its index counts through the list, and each record item keeps
// a copy with its own index. The script gets a new list, so adding to it leaves the record alone,
// while class records in it are still the live ones.
void ReadField(Part part, DynVal& result) {
  const void* at = part.field->in(RecordIn(part.owner, *part.record));
  const ListOps* list = part.field->list;
  if (!list) return ReadValue(part, at, result);
  DynValList* items = DynValList::New();
  result.SetObj(items);
  const ListOps::Span span = list->span(at);
  for (; part.index < span.count; ++part.index) {
    const Unheld item(DynVal::New());
    ReadValue(part, span.first + part.index * list->stride, *item);
    items->Add(item);
  }
}

// ---- writing

void WriteNumber(const Field& field, void* at, const DynVal& value) {
  const double n = value.num();
  switch (field.kind) {
    case FieldKind::BOOL: *static_cast<bool*>(at) = value.bval(); break;
    // Narrowing after ToUint keeps the low bits only: 300 is stored as 44.
    case FieldKind::UINT8: *static_cast<std::uint8_t*>(at) = std::uint8_t(ToUint(n)); break;
    case FieldKind::UINT16: *static_cast<std::uint16_t*>(at) = std::uint16_t(ToUint(n)); break;
    case FieldKind::UINT32: *static_cast<std::uint32_t*>(at) = ToUint(n); break;
    case FieldKind::INT64: *static_cast<std::int64_t*>(at) = ToInt(n); break;
    case FieldKind::UINT64: *static_cast<std::uint64_t*>(at) = ToUint(n); break;
    case FieldKind::FLOAT32: *static_cast<float*>(at) = float(n); break;
    case FieldKind::FLOAT64: *static_cast<double*>(at) = n; break;
    default: *static_cast<std::int32_t*>(at) = ToInt(n); break;
  }
}

void WriteValue(const Field& field, void* at, const DynVal& value) {
  if (field.kind == FieldKind::STRING) {
    *static_cast<std::string*>(at) = value.str();
  } else if (field.kind != FieldKind::RECORD) {
    WriteNumber(field, at, value);
  } else if (!value.obj() && !BoxOf(*field.record)) {
    // Nil resets a class record to its defaults. A value record given nil goes on to RecordIn
    // instead, where Unbox throws.
    ResetRecord({*field.record, at});
  } else {
    CopyRecord({*field.record, at}, {*field.record, RecordIn(value.obj(), *field.record)});
  }
}

// Items that a script read from the list go on as copies when the list is written anew.
void TakeOut(const ListOps::Span& list, std::size_t stride, DynValList& items) {
  for (int i = 0; i < items.Count(); ++i) {
    const auto* record = items[i]->obj().TryGet<BaseMetaStruct>();
    const auto* at = reinterpret_cast<const char*>(record);
    if (record && at >= list.first && at < list.first + list.count * stride)
      items[i]->SetObj(ObjectRef(std::shared_ptr<BaseMetaStruct>(record->clone().release())));
  }
}

// Texts and unsigned numbers are added to those already there; other lists are replaced.
void WriteList(const Field& field, void* list, const DynVal& value) {
  DynValList* items = value.obj().Get<DynValList>();
  if (field.kind != FieldKind::STRING && field.kind != FieldKind::UINT32) {
    if (items) TakeOut(field.list->span(list), field.list->stride, *items);
    field.list->resize(list, 0);
  }
  if (!items) native::FailMissing("list");
  // Zero for a list that was just emptied, otherwise the old length: writing one text to a list of
  // two starts at slot 2 and ends with three.
  std::size_t count = field.list->span(list).count;
  try {
    // The start of the storage is taken from resize on every pass, since growing may move the
    // items.
    for (int i = 0; i < items->Count(); ++i, ++count)
      WriteValue(field, field.list->resize(list, count + 1) + count * field.list->stride, *(*items)[i]);
  } catch (...) {
    // Only finished items are counted, so this drops the slot whose write failed: if the third
    // item of a new list throws, two remain.
    field.list->resize(list, count);
    throw;
  }
  items->TryDel();
}

void WriteField(const Field& field, void* at, const DynVal& value) {
  if (field.list)
    WriteList(field, at, value);
  else
    WriteValue(field, at, value);
}

// ---- classes

std::string TypeName(const Field& field) {
  // All integer widths share the name "int", so a list of UINT8 is "int[]".
  const auto item = [&]() -> std::string_view {
    switch (field.kind) {
      case FieldKind::STRING: return "string";
      case FieldKind::BOOL: return "bool";
      case FieldKind::FLOAT32:
      case FieldKind::FLOAT64: return "float";
      case FieldKind::ENUM: return field.enumeration->name;
      case FieldKind::RECORD: return field.record->name;
      default: return "int";
    }
  }();
  return std::string(item) + (field.list ? "[]" : "");
}

// The lambdas refer to the record table and the field without copying them, so both must outlive
// the class.
Interpreter::FieldGetter getter(const RecordTable& record, const Field& field) {
  if (!field.localised) {
    return [&](const DynVal& instance, DynVal& result) { ReadField({instance.obj(), &record, &field}, result); };
  }
  // The companion list has the text's name with one more underscore: `_text` goes with `__text`,
  // and scripts see `text`. It must exist, as the result of find is dereferenced at registration.
  const Field& list = *record.find("_" + std::string(field.name));
  return [&](const DynVal& instance, DynVal& result) {
    const void* at = RecordIn(instance.obj(), record);
    result.SetStr(LocalisedText(*static_cast<const std::string*>(field.in(at)),
                                *static_cast<const std::vector<std::string>*>(list.in(at))));
  };
}

Interpreter::FieldSetter setter(const RecordTable& record, const Field& field) {
  if (const Box* box = BoxOf(record))
    return
        [&, box](DynVal& instance, const DynVal& value) { instance.SetObj(box->change(instance.obj(), field, value)); };
  return [&](DynVal& instance, const DynVal& value) {
    WriteField(field, field.in(&ClassRecord(instance.obj(), record)), value);
  };
}

// A class record belongs to a shared pointer, so it lives until the last script value or native
// holder lets go.
Interpreter::ClassCreator creator(const RecordTable& record) {
  if (const Box* box = BoxOf(record)) return [box](DynVal& instance) { instance.SetObj(box->make()); };
  return [&](DynVal& instance) { instance.SetObj(ObjectRef(std::shared_ptr<BaseMetaStruct>(record.create()))); };
}

}  // namespace

void RegisterRecordClass(BaseScope& scope, const RecordTable& record) {
  // A record directly under BaseMetaStruct counts as having no base, so no script class is looked
  // up for it.
  const bool derived = record.base && record.base != &BaseMetaStruct::TABLE;
  const auto cls = derived ? std::make_shared<ClassBindSymbol>(HashedName(record.name), *scope.type(record.base->name),
                                                               creator(record))
                           : std::make_shared<ClassBindSymbol>(HashedName(record.name), creator(record));
  for (const Field& field : record.OwnFields()) {
    // The list half of a localised text gets no symbol of its own; the getter of the text reads
    // it.
    if (field.localised && field.list) continue;
    const std::string_view name = field.localised ? field.name.substr(1) : field.name;
    cls->define(std::make_shared<FieldSymbol>(HashedName(name), scope.type(TypeName(field)), getter(record, field),
                                              setter(record, field)));
  }
  scope.define(cls);
}

}  // namespace game
