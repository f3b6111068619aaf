/*
 * Draws one collection's plate from the collection's state and configuration. DrawCollectionPlate
 * first works out whether the plate must look locked, passes that to DrawPlateLook for background,
 * pattern and icon, then switches the state parts on or off and writes their texts. Each part is
 * set explicitly on every call, so a plate can be redrawn after its state changes.
 */
#include "progression/collections/windows/collection_plate.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "ui/place.h"

namespace game {
namespace {

// PLATE_PATTERNS follow the numbers in the names of the plate's children.
constexpr CollectionGroupPattern PLATE_PATTERNS[] = {
    CollectionGroupPattern::rhombus,   CollectionGroupPattern::stars,      CollectionGroupPattern::lines,
    CollectionGroupPattern::flowers,   CollectionGroupPattern::pattern_05, CollectionGroupPattern::pattern_06,
    CollectionGroupPattern::pattern_07};

// Only one background and at most one pattern stay visible. A background missing from its table
// leaves all the colours hidden, and a pattern missing from PLATE_PATTERNS hides all the patterns.
// The number counts from 1 and is padded to two digits, so stars, the second entry, is pattern_02.
void DrawPlateLook(Place plate, const ConfCollection& conf, bool is_locked) {
  const Place colors = plate["plate_anchor/plate_image"];
  SetActiveAllChildren(colors, false);
  if (const EnumItem* color = TableOf(conf.background).find(std::int32_t(conf.background))) colors[color->name].Show();
  for (int number = 1; const CollectionGroupPattern pattern : PLATE_PATTERNS)
    plate[Format("plate_anchor/mask/pattern_{0:00}", {number++})].Show(conf.pattern == pattern);

  // Decor and dress icons sit in different places, so each call shows its own place only for its
  // own type. The sprite is drawn only where the icon is visible.
  const auto draw_icon = [&](const char* path, CollectionGroupType kind) {
    const Place icon = plate[path];
    icon.Show(!is_locked && conf.type == kind);
    if (icon->IsActiveSelf()) icon.Draw(conf.icon, SpriteFit::PreserveHeight);
  };
  draw_icon("plate_anchor/mask/icon", CollectionGroupType::decor);
  draw_icon("collection_dress_icon_placeholder", CollectionGroupType::dress);
}

}  // namespace

void DrawCollectionPlate(Place plate, const Collection& collection, bool lacks_content) {
  // An unlocked collection without its content looks locked but gets no lock. Offline, for
  // example, waits and is_locked are both true: the icon, red mark and green button are hidden and
  // plate_no_inet is shown, while plate_lock stays hidden because it asks IsLocked itself.
  const bool waits = lacks_content && !collection.IsLocked(), is_locked = collection.IsLocked() || waits;
  const bool is_offline = Platform::InternetIsTurnedOff();
  const auto show = [&](const char* path, bool is_shown) { plate[path].Show(is_shown); };
  DrawPlateLook(plate, collection.conf, is_locked);
  show("red_mark", !is_locked && collection.NeedToShowMark());
  show("plate_loading", waits && !is_offline);
  show("plate_no_inet", waits && is_offline);
  show("plate_lock", collection.IsLocked());
  show("progressbar", collection.IsOpened());
  show("progress_earned_tag", collection.IsReceived());
  show("green_btn", !is_locked && collection.IsCollected());

  plate["plate_loading/text"].Write(L::T("Загружается"));
  plate["plate_no_inet/text"].Write(L::T("Нет интернета"));
  plate["plate_lock/text"].Write(L::T("Откроется на уровне {0}", {collection.conf.min_level}));
  plate["green_btn/image/text"].Write(L::T("Забрать"));
  plate["progressbar/txt"].Write(UICollectionHelper::FmtCardsCount(collection));
  UICollectionHelper::ShowProgress(plate["progressbar"], collection);
  UICollectionHelper::ShowFirstReward(plate["progressbar/booster_icon"], collection);
}

}  // namespace game
