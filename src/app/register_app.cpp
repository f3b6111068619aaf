#include "app/register_app.h"

#include "account/register_account.h"
#include "analytics/screen_track_on_enable.h"
#include "app/bot/debug_components.h"
#include "app/content/ui_asset_download_prompt.h"
#include "app/special_offer_mock.h"
#include "app/title/cats_minigame.h"
#include "app/title/ui_cats_reward.h"
#include "app/title/ui_splash_screen.h"
#include "app/title/ui_title_screen.h"
#include "battlepass/register_battle_pass.h"
#include "clubs/register_clubs.h"
#include "common/active_state_logger.h"
#include "competitions/register_competitions.h"
#include "engine/scene/component_class.h"
#include "events/fields/register_fields.h"
#include "events/register_event_boards.h"
#include "events/windows/register_event_windows.h"
#include "match3/mode/register_m3_mode.h"
#include "match3/view/register_m3_view.h"
#include "minievents/register_minievents.h"
#include "progression/collections/windows/register_collections.h"
#include "progression/daily_quests/windows/register_daily_quests.h"
#include "progression/register_progression.h"
#include "progression/rewards/register_rewards.h"
#include "progression/rewards/ui_samsung_install_reward.h"
#include "progression/ui_pet.h"
#include "services/register_services.h"
#include "shop/ads/register_ads.h"
#include "shop/offers/windows/register_offer_windows.h"
#include "shop/register_bank.h"
#include "shop/ui_money_reward.h"
#include "ui/ui.h"
#include "ui/windows/shared_layouts.h"
#include "ui/windows/window_class.h"
#include "world/characters/register_characters.h"
#include "world/cutscenes/register_cutscenes.h"
#include "world/festival/register_festival.h"
#include "world/idle/register_idle.h"
#include "world/quests/natives.h"
#include "world/scene/register_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/ui_replacement_indicator.h"

namespace game {
namespace {

void RegisterStoryAndLevels() {
  RegisterAccount();
  RegisterM3View();
  RegisterM3Mode();
  RegisterIdle();
  RegisterLivesAndLetters();
  RegisterWorldScene();
  RegisterQuestWindows();
  RegisterCutscenes();
  RegisterCharactersAndDecor();
}

void RegisterWhatRunsBesideThem() {
  const WindowClass::BesideTheStory here;
  WindowClass::Register<UICatsReward>({.prefab = SharedLayouts::REWARD, .type = UIType::DIALOG});
  WindowClass::Register<UIMoneyReward>({.prefab = "ui/club_reward", .type = UIType::DIALOG});
  WindowClass::Register<UIPet>({.prefab = "ui/pet_naming"});
  WindowClass::Register<UIReplacementIndicator>(
      {.prefab = "ui/click_indicator", .type = UIType::NONE, .has_tint = false, .is_exclusive = false});
  WindowClass::Register<UISamsungInstallReward>(
      {.prefab = "ui/samsung_reward", .sorting_layer = "System", .type = UIType::DIALOG});
  RegisterBank();
  RegisterClubs();
  RegisterEventFields();
  RegisterEventWindows();
  RegisterCompetitions();
  RegisterAds();
  RegisterRewards();
  RegisterEventBoards();
  RegisterDailyQuests();
  RegisterCollections();
  RegisterBattlePass();
  RegisterMiniEvents();
  RegisterOfferWindows();
  RegisterFestival();
  RegisterServices();
}

}  // namespace

void RegisterApp() {
  RegisterStoryAndLevels();
  RegisterWhatRunsBesideThem();
  ComponentClass::Register<ActiveStateLogger>();
  ComponentClass::Register<CatsMinigameScene>();
  ComponentClass::Register<DebugCrashOnQuit>();
  ComponentClass::Register<ScreenTrackOnEnable>();
  ComponentClass::Register<SpecialOfferMock>();
  WindowClass::Register<UIAssetDownloadPrompt>(
      {.prefab = "ui/download_resources", .sorting_layer = "System", .type = UIType::NONE});
  WindowClass::Register<UISplashScreen>(
      {.prefab = "ui/splash_screen", .sorting_layer = "Loading", .type = UIType::NONE, .has_tint = false});
  WindowClass::Register<UITitleScreen>(
      {.prefab = "ui/entrance_screen", .sorting_layer = "Loading", .type = UIType::NONE, .has_tint = false});

  WorldSceneContext::chapter_screen = {.show =
                                           [](std::function<void()> on_open, std::function<void()> on_complete) {
                                             UITitleScreen::Show(UITitleScreen::Mode::SwitchChapter, std::move(on_open),
                                                                 std::move(on_complete))
                                                 .Forget();
                                           },
                                       .close = [] { UI::Close<UITitleScreen>({.state_mask = UI::Open}); }};
}

}  // namespace game
