/*
 * Describes the festival squares as a side activity: which saved rows belong to them and which
 * bundles they need. The bundles come from a resolver that walks the zones and passes the id of
 * each available theme to the shared dependencies, which add to the output list.
 */
#include "common/side_activities.h"
#include "net/content/dlc_resolvers.h"
#include "records/progression/rewards.h"
#include "save/saved_rows.h"
#include "world/festival/festival_zone_registry.h"

namespace game {
namespace {

constexpr auto HAS_THEME = NAMES<ProtoGeoSocietyLocationTheme, &DataLocationTheme::theme_id>;

class FestivalSquareDLCDeps final : public ISideActivityDLCResolver {
 public:
  FestivalSquareDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const FestivalZoneRegistry& square)
      : deps(std::move(deps)), square(square) {}
  void ResolveDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const FestivalZoneRegistry& square;
};

void FestivalSquareDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  // Themes are read from the zones on each call, so one that is added later is included the next
  // time.
  square.ForeachZone([&](const GeoSocietyLocationManager& zone) {
    for (const auto* theme : zone.GetAvailableThemes()) deps->Resolve(theme->id, out_list);
  });
}

}  // namespace

// The registry is held by pointer and by reference, also in the resolvers made here, so it must
// outlive them all.
SideActivity MakeSideActivity(FestivalZoneRegistry& squares) {
  return {.name = "festival squares",
          .saved = {{&squares, {Rows<&DataGame::location_themes, HAS_THEME>()}}},
          .bundles_of = DLCActivity::FestivalSquare,
          .bundles = [&squares](const auto& deps) { return std::make_shared<FestivalSquareDLCDeps>(deps, squares); }};
}

}  // namespace game
