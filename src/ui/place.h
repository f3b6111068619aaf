// Place is a part of a window, and how the window speaks to it: row["plate/title"].Write(text). It refers to an object
// of the layout and knows whether that still lives; whatever else the object can do is asked with an arrow:
// row->transform. Functions that take a scene object take a Place as well.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/object.h"

namespace engine {
class Sprite;
}  // namespace engine

namespace game {

// SpriteFit tells how an image's box and its content are matched.
enum class SpriteFit : std::int32_t {
  None = 0,
  PreserveHeight = 1,
  PreserveWidth = 2,
  FitInto = 3,
  ByImage = 4,
  SyncImage = 5
};

class Place : public Ref<SceneObject> {
 public:
  Place() = default;  // nowhere, until it is set
  Place(std::nullptr_t) {}
  Place(SceneObject& object) : Ref(&object) {}
  Place(SceneObject* object) : Ref(object) {}
  Place(const Ref<SceneObject>& object) : Ref(object) {}

  // A path in brackets gives the part below this one, by its path in the layout. One that is missing throws; Find
  // answers with nowhere.
  Place operator[](std::string_view path) const { return GetChild(**this, path); }
  Place Find(std::string_view path) const { return FindChild(**this, path); }
  // `As` gives the component that the place must have.
  template <class T>
  T& As() const {
    return AsComponent<T>(**this);
  }

  void Show(bool is_shown = true) const { (*this)->SetActive(is_shown); }
  void Hide() const { Show(false); }
  void Write(std::string text) const;        // a place without a label is left alone
  void WriteInside(std::string text) const;  // into the first label that shows: a button's caption
  // `Draw` takes a picture or its path. An empty path leaves the place as it is.
  void Draw(const std::string& picture, SpriteFit fit = SpriteFit::None) const;
  void Draw(engine::Sprite& picture, SpriteFit fit = SpriteFit::None) const;
  // OnPress calls back at every press, in place of an earlier callback. A place without a button is left alone.
  void OnPress(std::function<void()> callback) const;
  void OnQuietPress(std::function<void()> callback) const;  // without the device's light pulse

  using Ref::operator==;
  bool operator==(const Place& other) const { return Get() == other.Get(); }
  bool operator==(SceneObject* other) const { return Get() == other; }
  operator SceneObject&() const { return **this; }
  operator SceneObject*() const { return Get(); }
};

}  // namespace game
