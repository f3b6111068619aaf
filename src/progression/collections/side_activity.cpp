#include "common/side_activities.h"
#include "progression/collections/collections_manager.h"
#include "progression/collections/ui_collections_helper.h"
#include "records/progression/collections.h"
#include "save/saved_rows.h"

namespace game {

SideActivity MakeSideActivity(CollectionsManager& collections) {
  const auto CheckCollections = [&collections](const SideActivityFrame&) { collections.Tick(); };
  return {.name = "collections",
          .saved = {{&collections, {Rows<&DataGame::collections, kNames<ConfCollectionGroup, &DataCollection::id>>()}}},
          .check = CheckCollections,
          .check_fullscreen_dialog = UICollectionsHelper::CheckFullscreenDialog};
}

}  // namespace game
