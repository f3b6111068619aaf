/*
 * FillPlaces walks the numbers upward, finding, requesting or cloning a place for each entry, and
 * hides the places beyond the count. FillRow measures the spacing of the places first, then lets
 * FillPlaces add the missing ones for each name, and at last moves and shrinks them about the
 * centre of the row.
 */
#include "ui/widgets/numbered_places.h"

#include <optional>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/stand_in.h"
#include "ui/place.h"

namespace game {

std::vector<SceneObject*> FillPlaces(Place parent, std::string_view name, std::size_t count, bool caller_places_them) {
  const auto name_of = [name](std::size_t index) { return Format(name, {std::int32_t(index) + 1}); };
  const bool makes_room = caller_places_them || parent->Get<LayoutGroup>();
  std::vector<SceneObject*> shown;
  // The loop runs past count to hide surplus places, and ends at the first number that has no
  // place.
  for (std::size_t i = 0;; ++i) {
    Place place = parent.Find(name_of(i));
    if (!place && i < count) place = engine::StandInChild(parent, name_of(i));
    if (!place && i < count && makes_room && !shown.empty()) {
      place = &CloneTpl(*shown.back());
      // Under its own number the copy is found by the next call, which then makes no second one.
      place->SetName(name_of(i));
      // The layout may list its places from the last one to the first.
      if (shown.size() > 1 && shown.back()->SiblingIndex() < shown.front()->SiblingIndex())
        place->SetSiblingIndex(shown.back()->SiblingIndex());
    }
    if (!place) return shown;
    place.Show(i < count);
    if (i < count) shown.push_back(place);
  }
}

std::vector<SceneObject*> FillRow(Place parent, std::initializer_list<std::string_view> names, std::size_t count) {
  const auto position_of = [parent](std::string_view name, std::size_t number) {
    const Place place = parent.Find(Format(name, {std::int32_t(number)}));
    return place ? std::optional(place.As<RectTransform>().AnchoredPosition()) : std::nullopt;
  };
  // The places are counted before FillPlaces runs, since its copies would count as well.
  const std::string_view main = *names.begin();
  std::size_t own = 0;
  while (position_of(main, own + 1)) ++own;
  const bool is_longer = own > 1 && count > own;
  const Vec2 first = position_of(main, 1).value_or(Vec2()), step = position_of(main, 2).value_or(first) - first;
  const Vec2 centre = first + step * ((float(own) - 1) / 2);
  // Three places 100 wide at 0, 100 and 200 that must hold five get a scale of 0.6: they stand
  // from -20 to 220 in steps of 60, and the outer edges stay at -50 and 250.
  const float scale = float(own) / float(count);

  std::vector<SceneObject*> row;
  for (const std::string_view name : names) {
    const Vec2 beside = position_of(name, 1).value_or(first) - first;
    const std::vector<SceneObject*> places = FillPlaces(parent, name, count, is_longer);
    if (name == main) row = places;
    for (std::size_t i = 0; is_longer && i < places.size(); ++i) {
      const Vec2 from_centre = step * (float(i) - (float(count) - 1) / 2) + beside;
      AsComponent<RectTransform>(*places[i]).SetAnchoredPosition(centre + from_centre * scale);
      places[i]->transform.SetLocalScale(places[i]->transform.LocalScale() * scale);
    }
  }
  return row;
}

}  // namespace game
