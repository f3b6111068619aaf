/*
 * Keeps the registry of component classes, by name and by type, and copies declared fields between
 * components. Each lookup first calls CompleteClasses, which registers the engine's own classes
 * once.
 */
#include "engine/scene/component_class.h"

#include <map>

#include "engine/base/error.h"

namespace engine {
namespace {

struct Classes {
  std::map<std::string, std::unique_ptr<ComponentClass>, std::less<>> by_name;
  // Points into by_name, which owns the classes.
  std::map<const ComponentType*, const ComponentClass*> by_type;
  bool complete = false;
};
Classes classes;

void CompleteClasses() {
  // The flag is set before registering, so a lookup from within doesn't start it again.
  if (!std::exchange(classes.complete, true)) RegisterEngineComponents();
}

}  // namespace

void ComponentClass::Add(std::unique_ptr<ComponentClass> added) {
  // Adding a type again changes nothing; only a different type under a taken name is an error.
  if (classes.by_type.contains(added->type)) return;
  if (classes.by_name.contains(added->name)) throw Error("Two component classes are called " + added->name);
  // Must come before the next line, which moves the pointer away.
  classes.by_type[added->type] = added.get();
  classes.by_name[added->name] = std::move(added);
}

const ComponentClass* ComponentClass::Find(std::string_view name) {
  CompleteClasses();
  const auto found = classes.by_name.find(name);
  return found != classes.by_name.end() ? found->second.get() : nullptr;
}

const ComponentClass* ComponentClass::Of(const Component& component) {
  CompleteClasses();
  const auto found = classes.by_type.find(component.Type());
  return found != classes.by_type.end() ? found->second : nullptr;
}

std::vector<std::string> ComponentClass::Names() {
  CompleteClasses();
  std::vector<std::string> names;
  for (const auto& [name, known] : classes.by_name) names.push_back(name);
  return names;
}

const ComponentField* ComponentClass::Field(std::string_view field_name) const {
  for (const auto& field : fields)
    if (field->name == field_name) return field.get();
  return nullptr;
}

void CopyFields(const Component& from, const FieldScope& from_scope, Component& to, const FieldScope& to_scope) {
  const ComponentClass* known = ComponentClass::Of(from);
  if (!known) return;
  // Each value passes through its written form, written in one scope and read in the other. The
  // fields are those of the source's class, so both components should be of that class.
  for (const auto& field : known->fields) field->Read(to, field->Write(from, from_scope), to_scope);
}

}  // namespace engine
