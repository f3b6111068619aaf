/*
 * Recomputes the padding each frame from the free width in the parent.
 */
#include "ui/widgets/centers_few.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/canvas/layout_group.h"

namespace game {

void CentersFew::LateUpdate() {
  auto& group = AsComponent<HorizontalGroup>(Owner());
  // Without its own share taken off, padding added earlier would count as content.
  const float needed = group.PreferredSize().x - 2 * added;
  const float free = AsComponent<RectTransform>(*Owner().Parent()).Size().x - needed;
  const float add = std::max(free, 0.f) / 2;
  group.padding.left += add - added;
  group.padding.right += add - added;
  added = add;
}

}  // namespace game
