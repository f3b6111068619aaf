// FillPlaces is for lists that the maker may lengthen or shorten under a layout with numbered places, such as "card_01"
// and "card_02". It shows as many places as the list needs and hides the others.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

// FillPlaces gives the places that are shown, in order. The name has a {0} for the number, which counts from 1. A
// longer list gets copies of the last place where the parent arranges its children by itself, or where the caller
// places them. Elsewhere there is no room for them: the answer has fewer places than the list has entries.
std::vector<SceneObject*> FillPlaces(Place parent, std::string_view name, std::size_t count,
                                     bool caller_places_them = false);

// FillRow is FillPlaces for places that stand side by side, or one below the other, without such a parent. A longer
// list makes them smaller, so that the row keeps its length. With each place may go others that the layout has beside
// it, such as its badge. The answer has the places of the first name.
std::vector<SceneObject*> FillRow(Place parent, std::initializer_list<std::string_view> names, std::size_t count);

}  // namespace game
