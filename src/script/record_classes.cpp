/*
 * Turns record tables into script classes, so that scripts can create records and read and write
 * their fields by name. RegisterRecordClass defines the class, and the getters and setters it
 * installs find the record behind a script value, go to the field's place in memory and convert by
 * the field's kind. Records reach scripts in two forms: the types in BOXES travel as boxed copies,
 * and a write puts a new box into the script's value, while other records are shared objects that
 * are changed in place.
 */
#include "script/record_classes.h"

#include "engine/numbers.h"
#include "records/localised.h"
#include "records/match3/levels.h"
#include "records/shared/shared.h"
#include "records/shop/billing.h"
#include "script/native.h"
#include "script/value.h"

namespace game {
namespace {

// A value record travels as a box with a copy, which nobody changes.
struct Box {
  const RecordTable& record;
  ObjectRef (*make)();
  // The pointer is cast without a check, so it must lead to a record of exactly this box's type.
  ObjectRef (*put)(const void* record);
  // The result points into the box and is good only as long as the box lives.
  const void* (*open)(const ObjectRef& box);
  ObjectRef (*change)(const ObjectRef& box, const Field& field, const DynVal& value);  // gives another box
};

void writeField(const Field& field, void* at, const DynVal& value);

template <class R>
constexpr Box BOX{
    R::TABLE,
    [] { return ObjectRef::Box(R{}); },
    [](const void* record) { return ObjectRef::Box(*static_cast<const R*>(record)); },
    [](const ObjectRef& box) -> const void* { return &box.Unbox<R>(); },
    [](const ObjectRef& box, const Field& field, const DynVal& value) {
      // The write goes to a copy, because several script values may hold the same box. Those that
      // still hold the old one keep the old field value.
      R changed = box.Unbox<R>();
      writeField(field, field.in(&changed), value);
      return ObjectRef::Box(std::move(changed));
    },
};
// Adding a type here changes how scripts see it: assigning it then passes a value, and no longer a
// reference to one shared record.
constexpr const Box* BOXES[] = {&BOX<ConfVEXA>, &BOX<ConfBillingItemRef>, &BOX<M3ConfPos>};

// None for a class record, which scripts see as itself.
const Box* boxOf(const RecordTable& record) {
  // Tables are told apart by address, so a copy of a table would not be recognised.
  for (const Box* box : BOXES)
    if (&box->record == &record) return box;
  return nullptr;
}

// Accepts the record itself or one derived from it, so a getter made for a base record also works
// on derived ones.
BaseMetaStruct& classRecord(const DynVal& value, const RecordTable& record) {
  auto* object = value.obj().Get<BaseMetaStruct>();
  // FailMissing is relied on not to return, as the object is used right after.
  if (!object) native::FailMissing(std::string(record.name));
  if (!object->getTable().derivesFrom(record))
    throw Error(std::string(object->getTable().name) + " is no " + std::string(record.name));
  return *object;
}

// For a class record this is the address of its BaseMetaStruct part, and field.in has to count
// from there.
const void* recordIn(const DynVal& value, const RecordTable& record) {
  const Box* box = boxOf(record);
  return box ? box->open(value.obj()) : &classRecord(value, record);
}

// ---- reading

// A record that lies inside of another one keeps that one alive.
ObjectRef partOf(const ObjectRef& owner, BaseMetaStruct& part) {
  // The deleter frees nothing, since the part belongs to the outer record. Its captured copy of
  // owner is what holds that record.
  return ObjectRef(std::shared_ptr<BaseMetaStruct>(&part, [owner](BaseMetaStruct*) {}));
}

void readNumber(const Field& field, const void* at, DynVal& result) {
  switch (field.kind) {
    case FieldKind::BOOL: return result.SetBool(*static_cast<const bool*>(at));
    case FieldKind::UINT8: return result.SetNum(*static_cast<const std::uint8_t*>(at));
    case FieldKind::UINT16: return result.SetNum(*static_cast<const std::uint16_t*>(at));
    case FieldKind::UINT32: return result.SetNum(*static_cast<const std::uint32_t*>(at));
    // Script numbers are doubles, which hold whole numbers exactly up to 2^53. Beyond that a
    // 64-bit value may be rounded: 9007199254740993 arrives as 9007199254740992.
    case FieldKind::INT64: return result.SetNum(double(*static_cast<const std::int64_t*>(at)));
    case FieldKind::UINT64: return result.SetNum(double(*static_cast<const std::uint64_t*>(at)));
    case FieldKind::FLOAT32: return result.SetNum(*static_cast<const float*>(at));
    case FieldKind::FLOAT64: return result.SetNum(*static_cast<const double*>(at));
    // Enums end up here too, so their fields must be stored in 32 bits.
    default: return result.SetNum(*static_cast<const std::int32_t*>(at));
  }
}

// The script gets a new list with copied items. Adding to it or changing an item leaves the record
// as it was until the list is assigned back to the field.
void readList(const Field& field, const void* list, DynVal& result) {
  DynValList* items = DynValList::New();
  result.SetObj(items);
  const ListOps::Span span = field.list->span(list);
  for (std::size_t i = 0; i < span.count; ++i) {
    // The item type is unknown here, so items are reached by their size: item 3 lies 3 * stride
    // after the first.
    const void* at = span.first + i * field.list->stride;
    const Unheld item(DynVal::New());
    if (field.kind == FieldKind::STRING) {
      item->SetStr(*static_cast<const std::string*>(at));
    } else if (field.kind != FieldKind::RECORD) {
      readNumber(field, at, *item);
    } else if (const Box* box = boxOf(*field.record)) {
      item->SetObj(box->put(at));
    } else {
      // A copy: the list may move its items while a script holds one.
      const auto copy = std::make_shared<Poly<BaseMetaStruct>>(static_cast<const BaseMetaStruct*>(at)->clone());
      // This pointer shares ownership of the Poly that holds the clone but leads to the record
      // inside it.
      item->SetObj(ObjectRef(std::shared_ptr<BaseMetaStruct>(copy, copy->get())));
    }
    items->Add(item);
  }
}

// Lists, texts, numbers and boxed records are handed out as copies. A class record is handed out
// in place, so a script that writes to the part changes the outer record.
void readField(const Field& field, const void* at, const ObjectRef& owner, DynVal& result) {
  if (field.list) {
    readList(field, at, result);
  } else if (field.kind == FieldKind::STRING) {
    result.SetStr(*static_cast<const std::string*>(at));
  } else if (field.kind != FieldKind::RECORD) {
    readNumber(field, at, result);
  } else if (const Box* box = boxOf(*field.record)) {
    result.SetObj(box->put(at));
  } else {
    result.SetObj(partOf(owner, *static_cast<BaseMetaStruct*>(const_cast<void*>(at))));
  }
}

// ---- writing

void writeNumber(const Field& field, void* at, const DynVal& value) {
  const double n = value.num();
  switch (field.kind) {
    case FieldKind::BOOL: *static_cast<bool*>(at) = value.bval(); break;
    // The cast keeps the low 8 bits, so larger numbers wrap: 300 is stored as 44.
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

void writeValue(const Field& field, void* at, const DynVal& value) {
  if (field.kind == FieldKind::STRING) {
    *static_cast<std::string*>(at) = value.str();
  } else if (field.kind != FieldKind::RECORD) {
    writeNumber(field, at, value);
  } else if (!value.obj() && !boxOf(*field.record)) {
    // A class record lies inside its owner and can't be absent, so assigning nil resets it
    // instead.
    resetRecord({*field.record, at});
  } else {
    // The contents are copied into the record that is already there. Later changes to the assigned
    // value don't reach the field, and parts handed out earlier show the new contents.
    copyRecord({*field.record, at}, {*field.record, recordIn(value, *field.record)});
  }
}

// Texts and unsigned numbers are added to those already there; other lists are replaced.
void writeList(const Field& field, void* list, const DynVal& value) {
  DynValList* items = value.obj().Get<DynValList>();
  const bool added = field.kind == FieldKind::STRING || field.kind == FieldKind::UINT32;
  if (!added) field.list->resize(list, 0);
  if (!items) native::FailMissing("list");
  // For the kinds that are added to, this is the number of items already present: assigning 3
  // texts to a list of 2 fills places 2 to 4 and leaves 5.
  std::size_t count = field.list->span(list).count;
  // The list grows by one in each round, and the address is taken from resize anew because growing
  // may move the items.
  for (int i = 0; i < items->Count(); ++i, ++count)
    writeValue(field, field.list->resize(list, count + 1) + count * field.list->stride, *(*items)[i]);
  items->TryDel();
}

void writeField(const Field& field, void* at, const DynVal& value) {
  if (field.list) writeList(field, at, value);
  else writeValue(field, at, value);
}

// ---- classes

std::string typeName(const Field& field) {
  // Whole numbers of different widths share the name "int", and a list adds brackets, so a FLOAT32
  // list is "float[]".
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

Interpreter::FieldGetter getter(const RecordTable& record, const Field& field) {
  if (!field.localised) {
    // The closure refers to the table and its field without copying them, so both must outlive the
    // script class. The same goes for the setters and creators below.
    return [&](const DynVal& instance, DynVal& result) {
      readField(field, field.in(recordIn(instance, record)), ObjectRef(instance.obj()), result);
    };
  }
  // A localised text has a companion list whose name has one more underscore: "_title" goes with
  // "__title". The result of find is used unchecked, so the table must contain that list.
  const Field& list = *record.find("_" + std::string(field.name));
  return [&](const DynVal& instance, DynVal& result) {
    const void* at = recordIn(instance, record);
    result.SetStr(localisedText(*static_cast<const std::string*>(field.in(at)),
                                *static_cast<const std::vector<std::string>*>(list.in(at))));
  };
}

Interpreter::FieldSetter setter(const RecordTable& record, const Field& field) {
  if (const Box* box = boxOf(record))
    return [&, box](DynVal& instance, const DynVal& value) { instance.SetObj(box->change(instance.obj(), field, value)); };
  return [&](DynVal& instance, const DynVal& value) {
    writeField(field, field.in(&classRecord(instance, record)), value);
  };
}

Interpreter::ClassCreator creator(const RecordTable& record) {
  if (const Box* box = boxOf(record)) return [box](DynVal& instance) { instance.SetObj(box->make()); };
  // The shared_ptr takes ownership of the new record, which then lives as long as a script value
  // or a part of it refers to it.
  return [&](DynVal& instance) { instance.SetObj(ObjectRef(std::shared_ptr<BaseMetaStruct>(record.create()))); };
}

}  // namespace

void RegisterRecordClass(BaseScope& scope, const RecordTable& record) {
  // Register a base before the records derived from it. If it isn't in the scope yet, the class is
  // made without a base and lacks the inherited fields, as only ownFields are defined below.
  const bool derived = record.base && scope.GetMembers().Contains(HashedName(record.base->name));
  const auto cls = derived ? std::make_shared<ClassBindSymbol>(HashedName(record.name),
                                                               *scope.type(record.base->name), creator(record))
                           : std::make_shared<ClassBindSymbol>(HashedName(record.name), creator(record));
  for (const Field& field : record.ownFields()) {
    // Such a list is the companion that the getter of a localised text reads, so scripts get no
    // field for it.
    if (field.localised && field.list) continue;
    // Scripts see a localised text without its leading underscore, so "_title" becomes "title".
    const std::string_view name = field.localised ? field.name.substr(1) : field.name;
    cls->define(std::make_shared<FieldSymbol>(HashedName(name), scope.type(typeName(field)), getter(record, field),
                                              setter(record, field)));
  }
  scope.define(cls);
}

}  // namespace game
