#include "app/states/game_states.h"

#include <ctime>

#include "analytics/game_analytics.h"
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/stats_util.h"
#include "app/bot/ext_bot.h"
#include "app/root.h"
#include "app/title/ui_title_screen.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/drawing/camera.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/analytics/app_events.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_manager.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

constexpr int FRAMES_BEFORE_PICTURE = 3;  // a window is made, starts, and is drawn

}  // namespace

// Until the window covers the screen there is nothing behind it to show.
Task<void> GameLoop::StateTitleScreen::ShowTitleScreen() {
  UI::camera->clears = true;
  UI::camera->background = {0, 0, 0, 1};
  const auto start_game = [] { TitleScreenStartGame().Forget(); };
  co_await UITitleScreen::Show(UITitleScreen::Mode::StartGame, nullptr, start_game);
  StatsUtil::SetScreen(EnumScreenFunnel::TitleScreen);
  UI::camera->clears = false;
  initial_loading_timer.reset();
  AssetLoadingPerformance::HintForeground();
  LoadingTimeMeasurement::ReportSinceGameStart(EnumGameLoadingInterval::TotalUntilTitleScreen);
}

// The screen also goes when the game restarts or ends while its book opens. In the next frame that is known.
Task<void> GameLoop::StateTitleScreen::TitleScreenStartGame() {
  Assets::UnloadUnused(0, AssetUnloadMode::Bundles);  // what loading has pooled is about to be used
  co_await NextFrame{};
  const Root& root = Root::Get();
  if (root.is_started && root.game_loop->current_mode() == GameMode::TitleScreen)
    root.game_loop->SwitchTo(GameMode::StoryManaged);
}

void GameLoop::StateStoryManaged::Enter() {
  Root& root = Root::Get();
  manager = root.main_story->manager.get();
  bool is_at_home = true;
  if (root.game_loop->current_mode() == GameMode::TitleScreen) manager->ResolveCurrentScene(is_at_home);
  is_world_hidden = !is_at_home;
  frames_of_cutscene = 0;
  if (is_at_home) root.location_context->EnableLocationRendering(true);
  root.location_context->bgm.ChangeMode(BackgroundMusicManager::Mode::Idle);
  SofaDebug();
  manager->Run();
}

void GameLoop::StateStoryManaged::Update() {
  Root& root = Root::Get();
  root.player_lives->Update();
  manager->Tick();
  if (is_world_hidden) ShowWorldInTime();
}

// The rooms stay hidden until a window that the cutscene begins with has been drawn over them.
void GameLoop::StateStoryManaged::ShowWorldInTime() {
  WorldSceneContext& context = *Root::Get().location_context;
  if (!context.cutscene_player || ++frames_of_cutscene <= FRAMES_BEFORE_PICTURE) return;
  is_world_hidden = false;
  context.EnableLocationRendering(true);
}

// SofaDebug reports why the sofa offer, which players miss, does not run for this one.
void GameLoop::StateStoryManaged::SofaDebug() {
  SpecialOffersManager& offers = *Root::Get().special_offers;
  const SpecialOffer* const sofa = offers.OfferByProtoId(Configs::ID("@marketing/offer/sofa"));
  if (!sofa || sofa->state == EnumSpecialOfferState::Running) return;

  const auto runs = [&](EnumSpecialOfferGroup group) {
    return offers.OfferByGroupCheckState(group, EnumSpecialOfferState::Running);
  };
  const bool is_far_enough = StatsUtil::GetMainPlaythroughM3LevelNumber() > 25;
  const bool was_long_ago = sofa->finish_stamp - 1 > 259199;  // 0 wraps, and counts as long ago
  SendSofaDebug(Format("check/L_{0}_GB_{1}_GT_{2}_T_{3}", {is_far_enough, !runs(EnumSpecialOfferGroup::GoldenBox),
                                                           !runs(EnumSpecialOfferGroup::GoldenTree), was_long_ago}));
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  SendSofaDebug("time/" + std::to_string(local.tm_hour));
}

void GameLoop::StateStoryManaged::SendSofaDebug(std::string name) {
  auto event = GameAnalytics::MakeEvent<EventSofaDebug>();
  event.name = std::move(name);
  GameAnalytics::Event(event);
}

void GameLoop::StateM3::Enter() {
  Root& root = Root::Get();
  root.location_context->EnableLocationRendering(false);
  UIMarkersUtil::Hide();
  root.location_context->bgm.ChangeMode(BackgroundMusicManager::Mode::M3);
  root.tutorial->Clear();
}

void GameLoop::StateM3::Update() {
  Root::Get().idle_mode->m3_mode->Tick();
  Root::Get().daily_quests->UpdateInM3();
}

void GameLoop::StateM3::Leave() {
  Root& root = Root::Get();
  root.tutorial->Clear();
  if (root.competitive_activities_starting_limiter) root.competitive_activities_starting_limiter->Reset();
  root.SaveStateAsync().Forget();
}

void GameLoop::StateExtBot::Enter() {
  const auto cmd = ExtCmd::TryLoad();
  if (!cmd) throw Error("the test bot has no command");
  ExtCmd::RemoveFile();
  ExtBot::Run(*Root::Get().conf, *cmd);
}

void GameLoop::StateRewindStory_TuneState::Enter() {
  StoryRewindUtil::RewindStory();
}

void GameLoop::StateRewindStory_TuneState::Update() {
  Root::Get().global_quests->Tick();
}

}  // namespace game
