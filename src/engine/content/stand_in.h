// A stand-in takes the place of a layout that the content does not have yet. What a window requires of it
// appears when the window asks: plainly drawn, labelled with its name, in rows. Its animators know open,
// opened, close and closed.
//
// Helpers that require a child or a component ask here before they complain:
//   SceneObject* child = from.Find(path);
//   if (!child) child = StandInChild(from, path);
#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace engine {

// StandIn marks the root of a stand-in.
class StandIn : public Component {
 public:
  std::string layout;
  std::vector<Ref<SceneObject>> cells;  // what has a place of its own
  int buttons = 0, others = 0;
  bool has_title = false, has_way_out = false;
  bool is_saved = false;

  void OnDisabled() override;
  void Rebind(const CloneMap& map) override {
    for (auto& cell : cells) cell = map(cell);
  }
};

void MakeStandIn(SceneObject& root, const std::string& layout);

// StandInChild makes the objects of the path that are missing. It gives none if the object belongs to a real layout.
SceneObject* StandInChild(SceneObject& from, std::string_view path);

// DressStandIn gives an object of a stand-in the looks of a component: "button", "text", "image", ...
bool DressStandIn(SceneObject& object, std::string_view component);

template <class T>
T* StandInComponent(SceneObject& object) {
  std::string_view name;
  if constexpr (requires { T::NAME; })
    name = T::NAME;
  else if constexpr (std::is_base_of_v<T, Image>)
    name = Image::NAME;
  else if constexpr (std::is_base_of_v<T, Button>)
    name = Button::NAME;
  if (!DressStandIn(object, name)) return nullptr;
  if constexpr (std::is_default_constructible_v<T>)
    return &object.GetOrAdd<T>();
  else
    return object.Get<T>();
}

// SetSavesLayouts says whether stand-ins write themselves to the content when their window closes, as the start of a
// real layout.
void SetSavesLayouts(bool saves);

}  // namespace engine
