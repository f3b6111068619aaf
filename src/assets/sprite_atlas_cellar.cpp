/*
 * Takes bundle pictures off renderers and masks, remembers their paths on the same objects, and
 * loads them again later. ShelvePrepare names the location, ShelveSprites then fills its list of
 * shelves, and RestoreSprites uses that list up. The shelf is a component on the object itself, so
 * MissingSpriteRecovery can restore an object without knowing its location.
 */
#include "assets/sprite_atlas_cellar.h"

#include <filesystem>
#include <utility>

#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "core/time/profiling_timer.h"
#include "engine/base/busy.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/sprite_renderer.h"

namespace game {

class SpriteShelfBase : public Component {
 public:
  // Pictures that come with the program are never unloaded, and stay.
  void Shelve() {
    Ref<Sprite>* shown = OrigSprite();
    // A second call finds no picture and returns here, so the path remembered by the first one
    // isn't lost.
    if (!shown || !*shown || Assets::loader().IsFromResources((*shown)->Path(), AssetType::SpriteAtlas)) return;
    sprite_name = (*shown)->Path();
    *shown = nullptr;
  }

  // A picture whose bundle is not here yet is clear until it comes. One that was given meanwhile stays.
  void Restore() {
    // The path is taken out whatever follows, so restoring twice, by object and by location, loads
    // once.
    const std::string name = std::exchange(sprite_name, {});
    Ref<Sprite>* shown = OrigSprite();
    if (shown && !*shown && !name.empty()) *shown = &Sprite::Load(name);
  }

 private:
  virtual Ref<Sprite>* OrigSprite() = 0;  // none when what showed it is gone

  std::string sprite_name;  // its path; empty while nothing is shelved
};

namespace {

template <class Shower>
class SpriteShelfSingle final : public SpriteShelfBase {
  // The shower is looked up at each call and not kept, since it may be gone by the time of
  // restoring.
  Ref<Sprite>* OrigSprite() override {
    auto* shower = Owner().template Get<Shower>();
    return shower ? &shower->sprite : nullptr;
  }
};

template <class Shower>
void ShelveAll(SceneObject& object, std::vector<Ref<SpriteShelfBase>>& shelves) {
  for (Shower* shower : GetComponentsRecursive<Shower>(object)) {
    // One shelf per object and kind of shower, used again each time. It is listed even if it
    // shelved nothing; restoring it then does nothing.
    SpriteShelfBase& shelf = shower->Owner().template GetOrAdd<SpriteShelfSingle<Shower>>();
    shelf.Shelve();
    shelves.emplace_back(&shelf);
  }
}

}  // namespace

void SpriteAtlasCellar::AttributeAtlasToLocation(std::uint32_t location, const std::string& atlas_path) {
  // Only the file name without its last extension is kept: "a/b/icons.atlas" becomes "icons". The
  // set drops repeats.
  atlas_tags_by_location[location].insert(std::filesystem::path(atlas_path).stem().string());
}

// Must come before ShelveSprites, which files under the current location. Only the list is
// cleared; the shelves stay on their objects.
void SpriteAtlasCellar::ShelvePrepare(std::uint32_t location) {
  current_shelve_location_id = location;
  sprite_shelves_by_location[location].clear();
}

void SpriteAtlasCellar::ShelveSprites(SceneObject& object) {
  if (restoring_in_progress) return;
  auto& shelves = sprite_shelves_by_location[current_shelve_location_id];
  ShelveAll<SpriteRenderer>(object, shelves);
  ShelveAll<SpriteMask>(object, shelves);
}

void SpriteAtlasCellar::RestoreSprites(std::uint32_t location) {
  // Extracting removes the list, so another call without new shelving returns at the next line,
  // before it touches the atlases.
  const auto shelves = sprite_shelves_by_location.extract(location);
  if (!shelves) return;
  // While this is held, ShelveSprites does nothing, so pictures aren't taken off again in the
  // middle of restoring.
  const Busy restoring(restoring_in_progress);
  if (const auto atlases = atlas_tags_by_location.extract(location)) {
    const ProfilingTimer timer("Rebind atlases");
    for (const std::string& atlas : atlases.mapped())
      Assets::loader().RequestLateBindingAtlas(atlas, [](SpriteAtlas&) {});
  }
  const ProfilingTimer timer(Format("Restore sprite refs (loc '{0}')", {location}));
  // A reference is empty when its object has gone since it was shelved.
  for (const Ref<SpriteShelfBase>& shelf : shelves.mapped())
    if (shelf) shelf->Restore();
}

void MissingSpriteRecovery::RecoverMissingSprites(SceneObject& object) {
  const auto shelves = GetComponentsRecursive<SpriteShelfBase>(object);
  if (shelves.empty()) return;
  using enum AssetLoading::AtlasLateBindingApproach;
  auto& approach = Assets::loader().preferred_atlas_late_binding_approach;
  // The loader's setting is shared, so it is switched to Sync just for these shelves and put back
  // afterwards.
  const auto before = std::exchange(approach, Sync);
  for (SpriteShelfBase* shelf : shelves) shelf->Restore();
  approach = before;
}

}  // namespace game
