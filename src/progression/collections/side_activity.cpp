/*
 * Ties the collections into the game's side activities: MakeSideActivity returns a record of
 * callbacks that tick the manager, save its groups, name the bundles to load and offer an activity
 * at home. The bundle callback builds a CollectionDLCDeps, which reads the manager's groups
 * whenever it is asked, so its answer follows their current state. The activity at home opens
 * cards the player holds unopened.
 */
#include "common/g.h"
#include "common/side_activities.h"
#include "net/content/dlc_resolvers.h"
#include "progression/collections/collections_helper.h"
#include "progression/collections/collections_manager.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/inventory/inventory.h"
#include "records/progression/collections.h"
#include "save/saved_rows.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/activities/script_game_activity.h"

namespace game {
namespace {

class CollectionDLCDeps final : public ISideActivityDLCResolver {
 public:
  CollectionDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const CollectionsManager& hub)
      : deps(std::move(deps)), hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  inline static const BundleNames collection_dlc_deps{"ui_event_collections", "event_collections_prefabs"};
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const CollectionsManager& hub;
};

void CollectionDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  // Nothing is added until collections can start. After that come the shared bundles and those of
  // the first group alone.
  if (!hub.CanStart()) return;
  AppendNames(out_list, collection_dlc_deps);
  if (!hub.groups.empty()) deps->Resolve(hub.groups.front().id, out_list);
}

// GetAllDependencies asks for the open groups and only the next few locked ones.
void CollectionDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  AppendNames(out_list, collection_dlc_deps);
  // Counts the locked groups passed so far. With one open group and then five locked ones, the
  // open one and three locked ones are resolved; an open group further on still gets in, because
  // IsLocked is tested before the count.
  int locked = 0;
  for (const CollectionGroup& group : hub.groups)
    if (!group.IsLocked() || ++locked <= 3) deps->Resolve(group.id, out_list);
}

// Many windows give cards that they don't open, like that of a calendar or a video.
void OpenCardsLeft() {
  const auto unopened = std::uint32_t(EnumStock::COLLECTION_CARD);
  const ItemAmount cards = IInventory::MakeItem(unopened, G::self->player_inventory->GetTotalAmount(unopened));
  if (cards.amount == 0 || !G::self->collections->IsEnabled()) return;
  // Hiding comes after the early return, since the HUD is shown again only by the callback given
  // to Open, which runs it even if no card can be shown.
  UIIdleHudBase::Hide();
  UICollectionGainCards::Open(cards, nullptr, UIIdleHudBase::Show);
}

}  // namespace

SideActivity MakeSideActivity(CollectionsManager& collections) {
  // The manager is captured by reference here and in the bundle callback, so it must outlive the
  // returned activity.
  const auto CheckCollections = [&collections](const SideActivityFrame&) { collections.Tick(); };
  return {
      .name = "collections",
      .saved = {{&collections, {Rows<&DataGame::collections, NAMES<ConfCollectionGroup, &DataCollection::id>>()}}},
      .check = CheckCollections,
      .bundles_of = DLCActivity::Collection,
      .bundles = [&collections](const auto& deps) { return std::make_shared<CollectionDLCDeps>(deps, collections); },
      .check_fullscreen_dialog = UICollectionsHelper::CheckFullscreenDialog,
      .activity_at_home =
          [] {
            return std::make_unique<ScriptActivity>("Cards left", MakeNode<IdleReadyForActivity>(),
                                                    MakeNode<SysScript::DelegateExec>(OpenCardsLeft));
          }};
}

}  // namespace game
