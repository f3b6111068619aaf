/*
 * Ties the window classes of live events to the prefabs they are built from, together with the
 * layout settings and, for some, a row of values special to one window. RegisterEventWindows runs
 * a helper for each group of windows and then lists the types that need an opener. A class that
 * serves one window is registered with its layout alone; a class that serves several is registered
 * once for each, under different names. The code opens no window and keeps no state of its own:
 * everything goes into WindowClass and NeedsOpener.
 */
#include "events/windows/register_event_windows.h"

#include "events/announcements/gvnt_announcements.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/decor/ui_festive_decor_preview.h"
#include "events/decor/ui_geo_society_decor_auto_apply.h"
#include "events/dresses/ui_dress_preview.h"
#include "events/dresses/ui_gvnt_dress_rewards.h"
#include "events/garden/garden_popups.h"
#include "events/garden/ui_gvnt_growing_plants.h"
#include "events/geo_society/geo_society_windows.h"
#include "events/geo_society/ui_geo_society_intro.h"
#include "events/location/gvnt_location_windows.h"
#include "events/location/ui_gvnt_location.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/location/ui_gvnt_locations.h"
#include "events/location/ui_transition_mansion_theater.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field_buy_hints.h"
#include "events/rewards/gvnt_reward_windows.h"
#include "events/rewards/ui_festive_milestone_reward.h"
#include "events/rewards/ui_gvnt_booster_box_reward.h"
#include "events/rewards/ui_gvnt_final_converted_reward.h"
#include "events/rewards/ui_gvnt_location_reward.h"
#include "events/shop/ui_gvnt_decor_shop.h"
#include "events/shop/ui_gvnt_reward_track.h"
#include "events/shop/ui_gvnt_special_shop.h"
#include "events/shop/ui_milestones_progress.h"
#include "events/tmnt/ui_gvnt_tmnt.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/shared_layouts.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// Fields left out of a layout keep the defaults of its struct, so a short entry here still has a
// type, a tint and a modal setting. Changing those defaults changes these windows too.
void RegisterShops() {
  WindowClass::Register<UIGvntDecorShop>({.prefab = "ui/slagger_birthday_shop"});
  WindowClass::Register<UIGvntGrowingPlantsDecorShop>({.prefab = "ui/helloween_shop"});
  WindowClass::Register<UIMilestonesProgress>(
      {.prefab = "ui/slagger_birthday_progress", .has_tint = false, .is_modal = true});
  // This prefab also serves UIGvntSpecialShopOld below, so a change to its hierarchy has to suit
  // both classes.
  WindowClass::Register<UIGvntDecorMilestones>({.prefab = "ui/event/chinese_ny2021/chinese_ny2021_shop"});
  WindowClass::Register<UIGvntDecorRewards>({.prefab = "ui/event/christmas22/christmas22_shop"});
  // One class, two windows: the name tells them apart and the row in the middle carries what
  // differs. This entry sets the currency icon alone and takes the row's defaults for the rest.
  WindowClass::Register<UIGvntSpecialShop>("UIGvntSpecialShop", {.currency_icon = "progress_egg_icon"},
                                           {.prefab = "ui/event/spring21/spring21_shop"});
  // Here the two switches are turned off explicitly. Designated initializers must follow the order
  // in which the fields are declared, so a new field goes in at its declared place, not simply at
  // the end.
  WindowClass::Register<UIGvntSpecialShop>(
      "UIGvntSpecialShopOld",
      {.currency_icon = "progress_candlecane_icon", .waits_for_tutorial = false, .has_default_text = false},
      {.prefab = "ui/event/chinese_ny2021/chinese_ny2021_shop"});
  WindowClass::Register<UIGvntTmnt>({.prefab = "ui/slagger_birthday_top"});
  WindowClass::Register<UIGvntTmntInfo>({.prefab = "ui/slagger_birthday_top_guide", .type = UIType::DIALOG});
}

void RegisterRewardWindows() {
  // The three milestone rewards share one class. The first two differ in their text, their prefab
  // and the is_special switch, so a change to the class reaches all three windows.
  WindowClass::Register<UIFestiveMilestoneRewardBase>(
      "UIFestiveMilestoneReward", {.text = "Вы собрали потрясающую коллекцию декораций!"},
      {.prefab = "ui/event/christmas22/christmas22_lockbox_screen", .type = UIType::DIALOG});
  WindowClass::Register<UIFestiveMilestoneRewardBase>(
      "UIFestiveSpecialMilestoneReward", {.text = "Вы смогли получить дополнительную награду!", .is_special = true},
      {.prefab = "ui/event/spring21/spring21_lockbox_screen", .type = UIType::DIALOG});
  // This row gives no text and sets offers_decor instead. Its prefab is used again for
  // UIGvntFinalConvertedReward, but there without the DIALOG type: the type belongs to the
  // registration and not to the prefab.
  WindowClass::Register<UIFestiveMilestoneRewardBase>("UIFestiveMilestoneRewardWithDecor", {.offers_decor = true},
                                                      {.prefab = "ui/flower_fest_present", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntBoosterBoxReward>({.prefab = "ui/event/christmas22/christmas22_lockbox_screen"});
  WindowClass::Register<UIGvntFinalConvertedReward>({.prefab = "ui/flower_fest_present"});
  // Both location rewards have the same class, prefab and default layout, and no row. The name is
  // all that separates them in this table, so merging the two entries would take away one of the
  // names.
  WindowClass::Register<UIGvntLocationReward>("UIGvntLocationSimpleReward",
                                              {.prefab = "ui/event/puzzle/01_pillow/puzzle_pillow_lockbox_screen"});
  WindowClass::Register<UIGvntLocationReward>("UIGvntLocationFinalReward",
                                              {.prefab = "ui/event/puzzle/01_pillow/puzzle_pillow_lockbox_screen"});
  // The path comes from a shared constant and not from a literal, so moving that layout means
  // changing SharedLayouts and not this entry.
  WindowClass::Register<UIGvntAvatarReward>({.prefab = SharedLayouts::AVATAR_REWARD, .type = UIType::DIALOG});
  WindowClass::Register<UIGvntClothesReward>({.prefab = "ui/event/_shared/reward_screen", .type = UIType::NONE});
  WindowClass::Register<UIGvntClothesItemReward>(
      {.prefab = "ui/event/_shared/you_win_part_clothes", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntFinalDecorReward>({.prefab = "ui/event/chinese_ny22/chinese_ny22_final_present"});
  WindowClass::Register<UIGvntFinalRewardDressWithAvatar>({.prefab = "ui/event/spring21/spring21_final_present"});
}

// The windows of this group all switch the tint off and are modal. Both values are written out in
// each entry, so a new decor window that should behave like its neighbours has to repeat them.
void RegisterDecorWindows() {
  WindowClass::Register<UIFestiveDecorBuy>(
      {.prefab = "ui/flower_fest_decoration_buy", .has_tint = false, .is_modal = true});
  WindowClass::Register<UIFestiveDecorAutoApply>(
      {.prefab = "ui/flower_fest_decoration_buy", .has_tint = false, .is_modal = true});
  // Three classes, this one and the two before it, are built on the same purchase prefab. Renaming
  // or removing a child object there can break any of them, not just the window being worked on.
  WindowClass::Register<UIGeoSocietyDecorAutoApply>(
      {.prefab = "ui/flower_fest_decoration_buy", .has_tint = false, .is_modal = true});
  WindowClass::Register<UIFestiveDecorFullPreview>(
      {.prefab = "ui/event/chinese_ny2021/chinese_ny_intro", .has_tint = false, .is_modal = true});
  WindowClass::Register<UIFestiveSingleDecorPreview>(
      {.prefab = "ui/slagger_birthday_fest_intro", .has_tint = false, .is_modal = true});
}

// These entries name a prefab and nothing else, so type, tint and modality are all left to the
// defaults.
void RegisterDressWindows() {
  WindowClass::Register<UIGvntDressRewards>(
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_outfits_screen"});
  WindowClass::Register<UIGvntDressWithAvatarPreview>({.prefab = "ui/event/christmas22/christmas22_intro_dress"});
  WindowClass::Register<UIGvntDressesPreview>({.prefab = "ui/event/sun_party22/sun_party22_intro_dress"});
  WindowClass::Register<UIGvntFinalDecorPreview>({.prefab = "ui/event/dark_castle21/dark_castle21_info"});
}

// Windows of the HUD type stand here beside ordinary ones, and most entries switch the tint off.
// The preview and the guide of the location leave has_tint at its default.
void RegisterPlaces() {
  WindowClass::Register<UIGvntLocation>(
      {.prefab = "ui/event/hills_greenhouse22/hills_greenhouse22_location", .type = UIType::NONE, .has_tint = false});
  WindowClass::Register<UIGvntLocationHud>(
      {.prefab = "ui/event/hills_greenhouse22/hills_greenhouse22_idle_screen", .type = UIType::HUD, .has_tint = false});
  WindowClass::Register<UIGvntLocationPreview>(
      {.prefab = "ui/event/hills_greenhouse22/hills_greenhouse22_location_preview"});
  WindowClass::Register<UIGvntLocationInfo>(
      {.prefab = "ui/event/hills_greenhouse22/hills_greenhouse22_guide_general", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntLocationCongratulations>(
      {.prefab = "ui/event/hills_greenhouse22/hills_greenhouse22_congratulations", .has_tint = false});
  // The row holds a path inside the prefab, which has to change along with it: the layout for one
  // location has its content directly under the safe area, while the one for many keeps it inside
  // a scroll view. Swapping a prefab without its path would point the class at the wrong object.
  WindowClass::Register<UIGvntLocations>("UIGvntOneLocation", {"ui_safe_area/content"},
                                         {.prefab = "ui/item_collection_rooms_first"});
  WindowClass::Register<UIGvntLocations>("UIGvntManyLocations", {"ui_safe_area/scroll_view/viewport/icons/content"},
                                         {.prefab = "ui/item_collection_rooms"});
  WindowClass::Register<UITransitionMansionTheater>(
      {.prefab = "ui/transition_mansion_theater", .type = UIType::HUD, .has_tint = false});
  WindowClass::Register<UIGvntGeoSocietyHud>(
      {.prefab = "ui/event/pirate21/pirate21_idle_screen", .type = UIType::HUD, .has_tint = false});
  // This prefab is registered twice with different types: as a HUD here, and with the default type
  // for UIGeoSocietyChoseTheme below.
  WindowClass::Register<UIDefGeoSocietyHud>(
      {.prefab = "ui/event/pirate21/pirate21_chose_decor", .type = UIType::HUD, .has_tint = false});
  WindowClass::Register<UIGeoSocietyAreaMarker>({.prefab = "ui/ui/quest_mark", .has_tint = false});
  WindowClass::Register<UIGeoSocietyAreaMarkerWithDecorProgress>({.prefab = "ui/quest_mark", .has_tint = false});
  WindowClass::Register<UIGeoSocietyChoseTheme>(
      {.prefab = "ui/event/pirate21/pirate21_chose_decor", .has_tint = false});
  WindowClass::Register<UIGeoSocietyIntro>({.prefab = "ui/event/pirate21/pirate21_intro", .has_tint = false});
  WindowClass::Register<UIGvntQuestsTutorialMask>({.prefab = "ui/event/gvnt_quests_ui_mask", .has_tint = false});
}

// The garden has two main windows of one class, with and without has_tmnt, each with its own
// prefab. The popups after them are classes of their own.
void RegisterGarden() {
  WindowClass::Register<UIGvntGrowingPlants>("UIGvntGrowingPlantsWithTmnt", {.has_tmnt = true},
                                             {.prefab = "ui/helloween_garden"});
  // The empty braces are a row with every field at its default. They keep the same three-argument
  // form as the entry above, so a setting can be added in place.
  WindowClass::Register<UIGvntGrowingPlants>("UIGvntGrowingPlantsWithoutTmnt", {}, {.prefab = "ui/flower_fest_garden"});
  WindowClass::Register<UIGvntGrowingPlantsWelcome>({.prefab = "ui/flower_fest_welcome"});
  WindowClass::Register<UIGvntGrowingPlantsInfo>({.prefab = "ui/helloween_info", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntGrowingPlantsGrownCongrats>(
      {.prefab = "ui/helloween_reward_for_plant", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntGrowingPlantsNewPot>({.prefab = "ui/helloween_pot_purchase", .type = UIType::DIALOG});
  WindowClass::Register<UIGvntGrowingPlantsPotTimeBoost>(
      {.prefab = "ui/flower_fest_time_reward", .type = UIType::DIALOG});
}

void RegisterAnnouncements() {
  WindowClass::Register<UIGvntVideoAnnouncement>(
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_preview"});
  WindowClass::Register<UIGvntCheese21Announcement>({.prefab = "ui/event/cheese21/cheese21_announcement"});
  // The coming-soon windows share a class and a prefab and differ only in the title in their row.
  // Another announcement of this kind needs a new name and title, but no new class.
  WindowClass::Register<UIGvntComingSoon>("UIGvntChristmasAnnouncement", {"Рождественская сказка"},
                                          {.prefab = "ui/event/christmas/christmas_announcement"});
  WindowClass::Register<UIGvntComingSoon>("UIGvntChineseNY21Announcement", {"Новый год в Поднебесной"},
                                          {.prefab = "ui/event/christmas/christmas_announcement"});
}

}  // namespace

// No helper uses anything that another one returns or stores in this code, so a new group can be
// added at any place among them.
void RegisterEventWindows() {
  RegisterShops();
  RegisterRewardWindows();
  RegisterDecorWindows();
  RegisterDressWindows();
  RegisterPlaces();
  RegisterGarden();
  RegisterAnnouncements();
  // UIGvntBase is a base class, listed beside two concrete windows. Its base_gvnt is null until
  // whoever opens the window fills it in.
  NeedsOpener::Add<UIGvntBase, UIGvntClothesItemReward, UIGvntMahjongFieldBuyHints>();
}

}  // namespace game
