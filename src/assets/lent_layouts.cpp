/*
 * Releases borrowed layouts to the asset pool; the list is emptied first, so a second call
 * releases none twice.
 */
#include "assets/lent_layouts.h"

#include <utility>

#include "assets/assets.h"

namespace game {

void LentLayouts::GiveBack() {
  for (const Ref<SceneObject>& layout : std::exchange(layouts, {}))
    if (layout) Assets::Release(layout.Get());
}

}  // namespace game
