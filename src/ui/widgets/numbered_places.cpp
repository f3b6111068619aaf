#include "ui/widgets/numbered_places.h"

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/layout_group.h"
#include "engine/content/stand_in.h"
#include "ui/place.h"

namespace game {

std::vector<SceneObject*> FillPlaces(Place parent, std::string_view name, std::size_t count, bool caller_places_them) {
  const auto name_of = [name](std::size_t index) { return Format(name, {std::int32_t(index) + 1}); };
  const bool makes_room = caller_places_them || parent->Get<LayoutGroup>();
  std::vector<SceneObject*> shown;
  for (std::size_t i = 0;; ++i) {
    Place place = parent.Find(name_of(i));
    if (!place && i < count) place = engine::StandInChild(parent, name_of(i));
    if (!place && i < count && makes_room && !shown.empty()) {
      place = &CloneTpl(*shown.back());
      place->SetName(name_of(i));
    }
    if (!place) return shown;
    place.Show(i < count);
    if (i < count) shown.push_back(place);
  }
}

}  // namespace game
