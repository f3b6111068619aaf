// ComponentClass is what layouts, animations and tools know of a component class: its name and its fields
// (fields.h).
//
// Each room lists its classes once, in the function that its start-up calls:
//   ComponentClass::Register<Image>();
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field_values.h"

namespace engine {

class ComponentField {
 public:
  ComponentField(std::string_view name, int numbers) : name(name), numbers(numbers) {}
  virtual ~ComponentField() = default;

  virtual bool Read(Component& component, const Data& data, const FieldScope& scope) const = 0;
  virtual Data Write(const Component& component, const FieldScope& scope) const = 0;
  virtual void GetNumbers(const Component& component, float* numbers) const = 0;
  virtual void SetNumbers(Component& component, const float* numbers) const = 0;

  const std::string name;
  const int numbers;  // that an animation can lead; 0 to 4
};

class ComponentClass {
 public:
  template <class T>
  static void Register();
  static const ComponentClass* Find(std::string_view name);
  static const ComponentClass* Of(const Component& component);
  static std::vector<std::string> Names();

  const ComponentField* Field(std::string_view name) const;

  std::string name;
  std::string short_field;  // the one that is meant when a layout gives a plain value in place of a record
  std::string whole_field;  // takes everything that the layout gives, record or not
  const ComponentType* type = nullptr;
  std::vector<std::unique_ptr<ComponentField>> fields;
  Component* (*on)(const SceneObject& object) = nullptr;  // the object's first component of this class, or none

 private:
  static void Add(std::unique_ptr<ComponentClass> added);
};

// FieldLister is what a class's Fields() talks to.
class FieldLister {
 public:
  explicit FieldLister(ComponentClass& of) : of_(of) {}

  template <class C, class V>
  void operator()(std::string_view name, V C::*member) {
    List<C, V>(
        name, [member](const C& c) -> const V& { return c.*member; },
        [member](C& c, V value) { c.*member = std::move(value); });
  }
  template <class C, class R, class D, class S, class V>
  void operator()(std::string_view name, R (C::*get)() const, S (D::*set)(V)) {
    List<D, std::decay_t<V>>(
        name, [get](const D& c) { return std::decay_t<V>((c.*get)()); },
        [set](D& c, std::decay_t<V> value) { (c.*set)(std::move(value)); });
  }

 private:
  template <class C, class V, class Get, class Set>
  void List(std::string_view name, Get get, Set set) {
    struct Field final : ComponentField {
      Field(std::string_view name, Get get, Set set) : ComponentField(name, NUMBERS_IN<V>), get(get), set(set) {}
      bool Read(Component& component, const Data& data, const FieldScope& scope) const override {
        auto& c = static_cast<C&>(component);
        V value = get(c);
        if (!ReadValue(data, scope, value)) return false;
        set(c, std::move(value));
        return true;
      }
      Data Write(const Component& component, const FieldScope& scope) const override {
        return WriteValue(scope, get(static_cast<const C&>(component)));
      }
      void GetNumbers(const Component& component, float* numbers) const override {
        if constexpr (NUMBERS_IN < V >> 0) Spread<V>(get(static_cast<const C&>(component)), numbers);
      }
      void SetNumbers(Component& component, const float* numbers) const override {
        if constexpr (NUMBERS_IN < V >> 0) set(static_cast<C&>(component), Gather<V>(numbers));
      }
      Get get;
      Set set;
    };
    of_.fields.push_back(std::make_unique<Field>(name, get, set));
  }

  ComponentClass& of_;
};

template <class T>
void ComponentClass::Register() {
  auto added = std::make_unique<ComponentClass>();
  added->name = T::NAME;
  added->type = &TypeOf<T>();
  added->on = [](const SceneObject& object) -> Component* { return object.Get<T>(); };
  FieldLister lister(*added);
  T::Fields(lister);
  if constexpr (requires { T::SHORT_FIELD; })
    added->short_field = T::SHORT_FIELD;
  else if (added->Field(added->name))
    added->short_field = added->name;
  if constexpr (requires { T::WHOLE_FIELD; }) added->whole_field = T::WHOLE_FIELD;
  Add(std::move(added));
}

// CopyFields goes from one component to another of the same class; paths in them count from the given roots.
void CopyFields(const Component& from, const FieldScope& from_scope, Component& to, const FieldScope& to_scope);

// RegisterEngineComponents names the engine's own classes; the first Find calls it.
void RegisterEngineComponents();

}  // namespace engine
