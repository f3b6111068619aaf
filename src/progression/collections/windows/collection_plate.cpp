#include "progression/collections/windows/collection_plate.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// In the order of their children's numbers.
constexpr CollectionGroupPattern PLATE_PATTERNS[] = {
    CollectionGroupPattern::rhombus,   CollectionGroupPattern::stars,      CollectionGroupPattern::lines,
    CollectionGroupPattern::flowers,   CollectionGroupPattern::pattern_05, CollectionGroupPattern::pattern_06,
    CollectionGroupPattern::pattern_07};

void DrawPlateLook(SceneObject& plate, const ConfCollection& conf, bool is_locked) {
  SceneObject& colors = GetChild(plate, "plate_anchor/plate_image");
  SetActiveAllChildren(colors, false);
  if (const EnumItem* color = tableOf(conf.background).find(std::int32_t(conf.background)))
    GetChild(colors, color->name).SetActive(true);
  for (int number = 1; const CollectionGroupPattern pattern : PLATE_PATTERNS)
    GetChild(plate, Format("plate_anchor/mask/pattern_{0:00}", {number++})).SetActive(conf.pattern == pattern);

  const auto draw_icon = [&](const char* path, CollectionGroupType kind) {
    SceneObject& icon = GetChild(plate, path);
    icon.SetActive(!is_locked && conf.type == kind);
    if (icon.IsActiveSelf()) UIExtensions::SetImage(icon, conf.icon, UIExtensions::SpriteFit::PreserveHeight);
  };
  draw_icon("plate_anchor/mask/icon", CollectionGroupType::decor);
  draw_icon("collection_dress_icon_placeholder", CollectionGroupType::dress);
}

}  // namespace

void DrawCollectionPlate(SceneObject& plate, const Collection& collection, bool lacks_content) {
  const bool is_locked = collection.IsLocked() || lacks_content, is_offline = Platform::InternetIsTurnedOff();
  const auto show = [&](const char* path, bool is_shown) { GetChild(plate, path).SetActive(is_shown); };
  DrawPlateLook(plate, collection.conf, is_locked);
  show("red_mark", !is_locked && collection.NeedToShowMark());
  show("plate_loading", lacks_content && !is_offline);
  show("plate_no_inet", lacks_content && is_offline);
  show("plate_lock", collection.IsLocked());
  show("progressbar", collection.IsOpened());
  show("progress_earned_tag", collection.IsReceived());
  show("green_btn", !is_locked && collection.IsCollected());

  UIExtensions::ChildText(plate, "plate_loading/text", L::T("Загружается"));
  UIExtensions::ChildText(plate, "plate_no_inet/text", L::T("Нет интернета"));
  UIExtensions::ChildText(plate, "plate_lock/text", L::T("Откроется на уровне {0}", {collection.conf.min_level}));
  UIExtensions::ChildText(plate, "green_btn/image/text", L::T("Забрать"));
  UIExtensions::ChildText(plate, "progressbar/txt", UICollectionHelper::FmtCardsCount(collection));
  UICollectionHelper::ShowProgress(GetChild(plate, "progressbar"), collection);
  UICollectionHelper::ShowFirstReward(GetChild(plate, "progressbar/booster_icon"), collection);
}

}  // namespace game
