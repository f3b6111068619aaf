// Ways in which layouts write the kinds of fields, and which of them are numbers that an animation can lead.
#pragma once

#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/data.h"
#include "engine/base/math.h"
#include "engine/scene/fields.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Sprite;

// FieldScope is the layout whose objects a field may name.
struct FieldScope {
  // Without a root no path can be resolved: FindInScope gives nullptr and PathInScope gives none.
  SceneObject* root = nullptr;
};

// ReadValue answers false if the data doesn't fit; the value is unchanged then.
bool ReadValue(const Data& data, const FieldScope&, bool& value);
bool ReadValue(const Data& data, const FieldScope&, int& value);
bool ReadValue(const Data& data, const FieldScope&, unsigned& value);  // render layers, by name
bool ReadValue(const Data& data, const FieldScope&, float& value);
bool ReadValue(const Data& data, const FieldScope&, std::string& value);
bool ReadValue(const Data& data, const FieldScope&, Vec2& value);
bool ReadValue(const Data& data, const FieldScope&, Vec3& value);
bool ReadValue(const Data& data, const FieldScope&, Color& value);
bool ReadValue(const Data& data, const FieldScope&, Insets& value);
bool ReadValue(const Data& data, const FieldScope&, Rect& value);
bool ReadValue(const Data& data, const FieldScope&, SortingLayer& value);
// Being no template, this one is preferred to the Ref<T> template below; a text means an art path
// here, not the path of an object.
bool ReadValue(const Data& data, const FieldScope&, Ref<Sprite>& value);
bool ReadValue(const Data& data, const FieldScope&, Data& value);

Data WriteValue(const FieldScope&, bool value);
Data WriteValue(const FieldScope&, int value);
Data WriteValue(const FieldScope&, unsigned value);
Data WriteValue(const FieldScope&, float value);
Data WriteValue(const FieldScope&, const std::string& value);
Data WriteValue(const FieldScope&, Vec2 value);
Data WriteValue(const FieldScope&, Vec3 value);
Data WriteValue(const FieldScope&, Color value);
Data WriteValue(const FieldScope&, Insets value);
Data WriteValue(const FieldScope&, Rect value);
Data WriteValue(const FieldScope&, SortingLayer value);
Data WriteValue(const FieldScope&, const Ref<Sprite>& value);
Data WriteValue(const FieldScope&, const Data& value);

// FindInScope gives the object that a path of the layout names; "" and "." are its root.
SceneObject* FindInScope(const FieldScope& scope, const Data& path);
// Gives none if there is no object, if the scope has no root, or if the object lies outside it,
// where no path from the root would reach.
Data PathInScope(const FieldScope& scope, const SceneObject* object);

// The position of a name is the number of its enumerator, so the enumerators have to count up from
// 0 in the order of NamesOf. With Names("simple", "sliced"), the text "sliced" gives 1.
template <class T>
requires std::is_enum_v<T>
bool ReadValue(const Data& data, const FieldScope&, T& value) {
  const auto names = NamesOf(T{});
  for (std::size_t i = 0; i < names.size(); ++i)
    if (data.IsText() && data.Text() == names[i]) return value = static_cast<T>(i), true;
  return false;
}
template <class T>
requires std::is_enum_v<T> Data WriteValue(const FieldScope&, T value) {
  // The value is the index into the names, so every enumerator that a field can hold needs a name
  // there.
  return NamesOf(T{})[static_cast<std::size_t>(value)];
}

template <class T>
bool ReadValue(const Data& data, const FieldScope& scope, Ref<T>& value) {
  SceneObject* object = FindInScope(scope, data);
  if constexpr (std::is_same_v<T, SceneObject>)
    value = object;
  else
    value = object ? object->Get<T>() : nullptr;
  // None clears the reference and counts as read. A path that finds no object, or an object
  // without a T, answers false.
  return value || data.IsNone();
}
template <class T>
Data WriteValue(const FieldScope& scope, const Ref<T>& value) {
  // A component is written as the path of its owner; reading finds it again through Get<T>, so the
  // path doesn't tell the class. An empty or gone reference gives none.
  if constexpr (std::is_same_v<T, SceneObject>)
    return PathInScope(scope, value.Get());
  else
    return PathInScope(scope, value ? &value->Owner() : nullptr);
}

template <class T>
bool ReadValue(const Data& data, const FieldScope& scope, std::vector<T>& value) {
  if (!data.IsList()) return false;
  // The items are read into a new list, so one misfit refuses them all and leaves the old list
  // whole. They start from defaults, not from the old items, which matters for a Vec3 given as two
  // numbers.
  std::vector<T> items(data.Items().size());
  for (std::size_t i = 0; i < items.size(); ++i)
    if (!ReadValue(data.Items()[i], scope, items[i])) return false;
  value = std::move(items);
  return true;
}
template <class T>
Data WriteValue(const FieldScope& scope, const std::vector<T>& value) {
  Data list = Data::List();
  for (const T& item : value) list.Add(WriteValue(scope, item));
  return list;
}

// NUMBERS_IN tells how many numbers a value is made of, up to four.
template <class T>
constexpr int NUMBERS_IN = std::is_same_v<T, Vec2>                                                            ? 2
                           : std::is_same_v<T, Vec3>                                                          ? 3
                           : std::is_same_v<T, Color> || std::is_same_v<T, Insets> || std::is_same_v<T, Rect> ? 4
                           : std::is_same_v<T, float> || std::is_same_v<T, int> || std::is_same_v<T, bool>    ? 1
                                                                                                              : 0;
template <class T>
void Spread(const T& value, float* numbers) {
  if constexpr (NUMBERS_IN<T> == 1)
    numbers[0] = static_cast<float>(value);
  else if constexpr (std::is_same_v<T, Vec2>)
    numbers[0] = value.x, numbers[1] = value.y;
  else if constexpr (std::is_same_v<T, Vec3>)
    numbers[0] = value.x, numbers[1] = value.y, numbers[2] = value.z;
  else {
    // Color, Insets and Rect get here and are taken apart in the order of their members. Gather
    // fills them in the same order, so Insets go left, bottom, right, top both ways.
    const auto& [a, b, c, d] = value;
    numbers[0] = a, numbers[1] = b, numbers[2] = c, numbers[3] = d;
  }
}
template <class T>
T Gather(const float* numbers) {
  // An animation may pass through values that a bool or an int can't hold. A bool turns true at
  // 0.5, so 0.4 is still false; an int takes the nearest whole number, with 2.5 becoming 3 and
  // -2.5 becoming -3.
  if constexpr (std::is_same_v<T, bool>)
    return numbers[0] >= 0.5f;
  else if constexpr (std::is_same_v<T, int>)
    return static_cast<int>(std::lround(numbers[0]));
  else if constexpr (std::is_same_v<T, float>)
    return numbers[0];
  else if constexpr (std::is_same_v<T, Vec2>)
    return {numbers[0], numbers[1]};
  else if constexpr (std::is_same_v<T, Vec3>)
    return {numbers[0], numbers[1], numbers[2]};
  else
    return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

}  // namespace engine
