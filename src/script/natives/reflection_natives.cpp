/*
 * Lets scripts find host types by name and work with objects through them. A script gets a
 * HostType from TypeOf or GetType, asks it for a field, property or method, and then reads, writes
 * or invokes through the callable kept in that member, passing the object as an argument. Lookups
 * walk plain lists and compare strings, and a miss mostly comes back as null rather than as an
 * error. The types themselves live in the list of HostTypes, which GetType may extend while
 * scripts run.
 */
#include "script/natives/core_natives.h"
#include "script/natives/host_types.h"

namespace game {

// The names given here are the ones under which ReflectionNatives registers the same classes, so a
// rename has to be made in both places.
template <>
struct ScriptName<HostType> {
  static std::string Get() { return "Type"; }
};
template <>
struct ScriptName<HostField> {
  static std::string Get() { return "FieldInfo"; }
};
template <>
struct ScriptName<HostProperty> {
  static std::string Get() { return "PropertyInfo"; }
};
template <>
struct ScriptName<HostMethod> {
  static std::string Get() { return "MethodInfo"; }
};

// Refusing a second type with the same full name keeps Find unambiguous. Short names may repeat,
// and Of then takes the type that was added first. Entries made by Of count too, so types should
// be added before scripts ask for them.
void HostTypes::Add(HostType type) {
  if (Find(type.full_name)) throw Error("The type " + type.full_name + " is registered twice");
  types.push_back(std::make_unique<HostType>(std::move(type)));
}

HostType* HostTypes::Find(std::string_view full_name) {
  for (const auto& type : types)
    if (type->full_name == full_name) return type.get();
  return nullptr;
}

// Matches the short name, unlike Find. An object of an unlisted type gets a new entry made from
// its type name alone, which later calls find again, so the type keeps one HostType.
HostType& HostTypes::Of(const ObjectRef& object) {
  const std::string name = object.TypeName();
  for (const auto& type : types)
    if (type->name == name) return *type;
  // The reference is to the heap object and not to the slot in the list, so it stays good when the
  // list grows.
  return *types.emplace_back(std::make_unique<HostType>(HostType{name, name}));
}

namespace {

// Serves properties as well, since a HostProperty is accepted where a HostField is expected.
ObjectRef GetValue(const HostField& field, const ObjectRef& obj) {
  return field.get(obj);
}
void SetValue(const HostField& field, const ObjectRef& obj, const ObjectRef& val) {
  // A member without a setter is read-only, and the script gets an error that names it.
  if (!field.set) throw Error(field.name + " can't be written");
  field.set(obj, val);
}
ObjectRef FieldInfo_GetValue(HostField& self, const ObjectRef& obj) {
  return GetValue(self, obj);
}
void FieldInfo_SetValue(HostField& self, const ObjectRef& obj, const ObjectRef& val) {
  SetValue(self, obj, val);
}
ObjectRef PropertyInfo_GetValue(HostProperty& self, const ObjectRef& obj) {
  return GetValue(self, obj);
}
void PropertyInfo_SetValue(HostProperty& self, const ObjectRef& obj, const ObjectRef& val) {
  SetValue(self, obj, val);
}
ObjectRef MethodInfo_Invoke(HostMethod& self, const ObjectRef& obj, const std::vector<ObjectRef>& args) {
  return self.invoke(obj, args);
}

// Gives the member that is number idx, from 0, among those with this name. The count goes down
// only on a name match: for A, B, A and idx 1, the first A lowers it to 0, B is passed over and
// the second A is returned. The pointer leads into the vector, so the vector must not change while
// a script holds it.
template <class Member>
Member* Named(std::vector<Member>& members, const std::string& name, int idx = 0) {
  for (Member& member : members)
    if (member.name == name && idx-- == 0) return &member;
  return nullptr;
}
HostType* Type_GetNestedType(HostType& self, const std::string& name) {
  // A nested type is found under the full name of its outer type, a plus sign and its own name, as
  // in "A.B+C".
  return HostTypes::Find(self.full_name + "+" + name);
}
HostField* Type_GetField(HostType& self, const std::string& name) {
  return Named(self.fields, name);
}
HostProperty* Type_GetProperty(HostType& self, const std::string& name) {
  return Named(self.properties, name);
}
HostMethod* Type_GetMethod(HostType& self, const std::string& name) {
  // Index 1 asks for a second method of that name. If there is one, the name alone doesn't settle
  // which is meant, and the script has to use GetMethodByIdx.
  if (Named(self.methods, name, 1)) throw Error(self.full_name + " has several methods called " + name);
  return Named(self.methods, name);
}
HostMethod* Type_GetMethodByIdx(HostType& self, const std::string& name, int idx) {
  // A negative index would only move further away from 0 in Named, so it is answered here.
  return idx < 0 ? nullptr : Named(self.methods, name, idx);
}

HostType* Script_TypeOf(const std::string& name, bool strict) {
  // "A.B, Mod" is looked up as "A.B". Without a comma, find gives npos and substr keeps the whole
  // name.
  HostType* type = HostTypes::Find(name.substr(0, name.find(',')));  // its module may follow
  if (!type && strict) throw Error("No type " + name);
  return type;
}
HostType* Script_GetType(const ObjectRef& obj) {
  if (!obj) throw Error("No object to take the type of");
  return &HostTypes::Of(obj);
}
ObjectRef Script_New(HostType& obj_type, const std::vector<ObjectRef>& args) {
  if (!obj_type.create) throw Error(obj_type.full_name + " has no constructor");
  return obj_type.create(args);
}
// The type isn't consulted: the result is a boxed 32-bit integer whichever enum is passed.
ObjectRef Script_EnumObj(HostType&, int enum_val) {
  return ObjectRef::Box(std::int32_t{enum_val});
}
IList* Script_ToIList(const ScriptValue& v) {
  return v->obj().Get<IList>();
}
IDictionary* Script_ToIDictionary(const ScriptValue& v) {
  return v->obj().Get<IDictionary>();
}

}  // namespace

const NativeList& ReflectionNatives() {
  static const NativeList natives{
      Cls<HostField>("FieldInfo")
          .Method("GetValue", FieldInfo_GetValue, {"obj"})
          .Method("SetValue", FieldInfo_SetValue, {"obj", "val"}),
      Cls<HostProperty>("PropertyInfo")
          .Method("GetValue", PropertyInfo_GetValue, {"obj"})
          .Method("SetValue", PropertyInfo_SetValue, {"obj", "val"}),
      Cls<HostMethod>("MethodInfo").Method("Invoke", MethodInfo_Invoke, {"obj", "args"}),
      Cls<HostType>("Type")
          .ReadOnly<&HostType::name>("Name")
          .Method("GetNestedType", Type_GetNestedType, {"name"})
          .Method("GetField", Type_GetField, {"name"})
          .Method("GetProperty", Type_GetProperty, {"name"})
          .Method("GetMethod", Type_GetMethod, {"name"})
          .Method("GetMethodByIdx", Type_GetMethodByIdx, {"name", "idx"}),
      Cls<IList>("IList")
          .ReadOnly<&IList::Count>("Count")
          .Method<&IList::IndexOf>("IndexOf", {"v"})
          .Method<&IList::At>("At", {"i"})
          .Method<&IList::Add>("Add", {"v"}),
      Cls<IDictionary>("IDictionary")
          .ReadOnly<&IDictionary::Count>("Count")
          .Method<&IDictionary::Contains>("Contains", {"v"})
          .Method<&IDictionary::At>("At", {"k"})
          .Method<&IDictionary::Add>("Add", {"k", "v"}),
      Fn("TypeOf", Script_TypeOf, {"name", "strict"}, false),
      Fn("GetType", Script_GetType, {"obj"}),
      Fn("New", Script_New, {"obj_type", "args"}),
      Fn("EnumObj", Script_EnumObj, {"enum_type", "enum_val"}),
      Fn("ToIList", Script_ToIList, {"v"}),
      Fn("ToIDictionary", Script_ToIDictionary, {"v"}),
  };
  return natives;
}

}  // namespace game
