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
#include "events/windows/ui_festival_square_decor_selection.h"
#include "events/windows/ui_festive_decor_selection.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/festival/ui_owned_decor_selection.h"
#include "world/wardrobe/windows/ui_clothes_reward.h"

namespace game {
namespace {

void RegisterShops() {
  WindowClass::Register<UIGvntDecorShop>();
  WindowClass::Register<UIGvntGrowingPlantsDecorShop>();
  WindowClass::Register<UIMilestonesProgress>();
  WindowClass::Register<UIGvntDecorMilestones>();
  WindowClass::Register<UIGvntDecorRewards>();
  WindowClass::Register<UIGvntSpecialShop>("UIGvntSpecialShop", {.currency_icon = "progress_egg_icon"});
  WindowClass::Register<UIGvntSpecialShop>(
      "UIGvntSpecialShopOld",
      {.currency_icon = "progress_candlecane_icon", .waits_for_tutorial = false, .has_default_text = false});
  WindowClass::Register<UIGvntTmnt>();
  WindowClass::Register<UIGvntTmntInfo>();
}

void RegisterRewardWindows() {
  WindowClass::Register<UIFestiveMilestoneRewardBase>("UIFestiveMilestoneReward",
                                                      {.text = "Вы собрали потрясающую коллекцию декораций!"});
  WindowClass::Register<UIFestiveMilestoneRewardBase>(
      "UIFestiveSpecialMilestoneReward", {.text = "Вы смогли получить дополнительную награду!", .is_special = true});
  WindowClass::Register<UIFestiveMilestoneRewardBase>("UIFestiveMilestoneRewardWithDecor", {.offers_decor = true});
  WindowClass::Register<UIGvntBoosterBoxReward>();
  WindowClass::Register<UIGvntFinalConvertedReward>();
  WindowClass::Register<UIGvntLocationReward>("UIGvntLocationSimpleReward");
  WindowClass::Register<UIGvntLocationReward>("UIGvntLocationFinalReward");
  WindowClass::Register<UIGvntAvatarReward>();
  WindowClass::Register<UIGvntClothesReward>();
  WindowClass::Register<UIGvntClothesItemReward>();
  WindowClass::Register<UIGvntFinalDecorReward>();
  WindowClass::Register<UIGvntFinalRewardDressWithAvatar>();
}

void RegisterDecorWindows() {
  WindowClass::Register<UIFestiveDecorBuy>();
  WindowClass::Register<UIFestiveDecorAutoApply>();
  WindowClass::Register<UIGeoSocietyDecorAutoApply>();
  WindowClass::Register<UIFestiveDecorFullPreview>();
  WindowClass::Register<UIFestiveSingleDecorPreview>();
  WindowClass::Register<UIFestiveDecorSelection>("UIFestiveDecorSingleSelection", {.max_slots = 1});
  WindowClass::Register<UIFestiveDecorSelection>("UIFestiveDecorDoubleSelection", {.max_slots = 2});
  WindowClass::Register<UIFestiveDecorSelection>("UIFestiveDecorTripleSelection", {.max_slots = 3});
  WindowClass::Register<UIFestiveDecorSelection>("UIFestiveDecorMultipleSelection", {.max_slots = 0});
  WindowClass::Register<UIFestivalSquareDecorSelection>();
}

void RegisterDressWindows() {
  WindowClass::Register<UIGvntDressRewards>();
  WindowClass::Register<UIGvntDressWithAvatarPreview>();
  WindowClass::Register<UIGvntDressesPreview>();
  WindowClass::Register<UIGvntFinalDecorPreview>();
}

void RegisterPlaces() {
  WindowClass::Register<UIGvntLocation>();
  WindowClass::Register<UIGvntLocationHud>();
  WindowClass::Register<UIGvntLocationPreview>();
  WindowClass::Register<UIGvntLocationInfo>();
  WindowClass::Register<UIGvntLocationCongratulations>();
  WindowClass::Register<UIGvntLocations>("UIGvntOneLocation", {"ui_safe_area/content"});
  WindowClass::Register<UIGvntLocations>("UIGvntManyLocations", {"ui_safe_area/scroll_view/viewport/icons/content"});
  WindowClass::Register<UITransitionMansionTheater>();
  WindowClass::Register<UIGvntGeoSocietyHud>();
  WindowClass::Register<UIDefGeoSocietyHud>();
  WindowClass::Register<UIGeoSocietyAreaMarker>();
  WindowClass::Register<UIGeoSocietyAreaMarkerWithDecorProgress>();
  WindowClass::Register<UIGeoSocietyChoseTheme>();
  WindowClass::Register<UIGeoSocietyIntro>();
  WindowClass::Register<UIGvntQuestsTutorialMask>();
}

void RegisterGarden() {
  WindowClass::Register<UIGvntGrowingPlants>("UIGvntGrowingPlantsWithTmnt", {.has_tmnt = true});
  WindowClass::Register<UIGvntGrowingPlants>("UIGvntGrowingPlantsWithoutTmnt", {});
  WindowClass::Register<UIGvntGrowingPlantsWelcome>();
  WindowClass::Register<UIGvntGrowingPlantsInfo>();
  WindowClass::Register<UIGvntGrowingPlantsGrownCongrats>();
  WindowClass::Register<UIGvntGrowingPlantsNewPot>();
  WindowClass::Register<UIGvntGrowingPlantsPotTimeBoost>();
}

void RegisterAnnouncements() {
  WindowClass::Register<UIGvntVideoAnnouncement>();
  WindowClass::Register<UIGvntCheese21Announcement>();
  WindowClass::Register<UIGvntComingSoon>("UIGvntChristmasAnnouncement", {"Рождественская сказка"});
  WindowClass::Register<UIGvntComingSoon>("UIGvntChineseNY21Announcement", {"Новый год в Поднебесной"});
}

}  // namespace

void RegisterEventWindows() {
  RegisterShops();
  RegisterRewardWindows();
  RegisterDecorWindows();
  RegisterDressWindows();
  RegisterPlaces();
  RegisterGarden();
  RegisterAnnouncements();
  NeedsOpener::Add<UIGvntBase, UIOwnedDecorSelection, UIFestivalSquareDecorSelection, UIClothesReward,
                   UIGvntClothesItemReward, UIGvntMahjongFieldBuyHints>();
}

}  // namespace game
