#include "testing/game/played_game.h"

#include <gtest/gtest.h>

#include "analytics/ab_testing.h"
#include "analytics/remote_switch.h"
#include "app/script_bindings.h"
#include "assets/files/ext_files.h"
#include "common/feature_list.h"
#include "common/in_game_events.h"
#include "engine/device/files.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/register_m3_mode.h"
#include "match3/session/temporary_boosters.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/view/register_m3_view.h"
#include "match3/view/ui_m3.h"
#include "net/server_api.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/match3/rules.h"
#include "records/world/presentation.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "testing/scratch_folder.h"
#include "tutorials/contextual_tutorials.h"
#include "tutorials/tutorial.h"
#include "ui/loading/loading_tasks.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/motion/vfx.h"
#include "ui/register_ui.h"
#include "world/game_mode_idle.h"
#include "world/ui_idle_hud.h"
#include "world/world_scene_context.h"

namespace game {
namespace {

constexpr std::uint32_t INITIAL_WORLD_STATE = 115462295;

// The root without its servers and states.
class TestRoot final : public G {
 public:
  Task<bool> SaveStateAsync() override { co_return true; }
  void SaveStateLocal() override {}
  void RestartGame() override {}
  void UserInitiatedQuit() override {}
  void FatalStop() override {}
  void LoadConfigs() override {}
  std::uint32_t GetRegStamp() const override { return 0; }
  std::string GetRegVersion() const override { return {}; }
  Task<void> SendM3ReplayToServer(UIM3&, bool) override { co_return; }
  Task<AddIdentityResult> CheckIdentityConflict(EnumClientIdentity, std::string, std::function<void()>) override {
    co_return AddIdentityResult{};
  }
  bool FacebookIsConnected() const override { return false; }
  void FacebookLogin(std::function<void(SignInStatus)>) override {}
  void FacebookLogout() override {}
  bool IsInLocation() const override { return false; }
  bool IsInTheatre() const override { return false; }

  void Update() override {
    player_lives->Update();
    tutorial->Tick();
    VFX::TickAll(Scenes::Get().clock.delta);
    loader_tasks->Tick();
    if (idle_mode->m3_mode->is_in_level) idle_mode->m3_mode->Tick();
  }
};

}  // namespace

PlayedGame::PlayedGame() {
  RegisterUI();
  RegisterM3View();
  RegisterM3Mode();
  RegisterWorld();
  UILoadingFanBase::game.is_in_level = [] { return true; };
  UILoadingFanBase::game.hint = [] { return nullptr; };
  ScriptEnvironment::bindings = std::make_unique<VEXA_Bindings>();
  ExtFiles::Init("", false, {});
  ScriptEnvironment::open_file = [](const std::string& path) { return ExtFiles::GetStream(path); };
  ScriptEnvironment::Init();
  static const engine::ScratchFolder folder;
  GameFolders().data = folder.path;
  G::time_stamp_cached = now;
  CreateManagers();
}

PlayedGame::~PlayedGame() {
  UI::CloseAllImmediately();
  G::self->Owner().Destroy();
  Step();
  G::self = nullptr;
}

void PlayedGame::CreateManagers() {
  G& g = SceneObject::Create("root").Add<TestRoot>();
  G::self = &g;
  g.conf = std::make_unique<Configs>();
  ConfigsExtensions::Load(*g.conf);
  g.in_game_events = std::make_unique<InGameEvents>();
  g.tutorial = std::make_unique<Tutorial>();
  g.tutorial->Init(*g.in_game_events);
  g.contextual_tutorial =
      std::make_unique<ContextualTutorials>(*g.tutorial, g.conf->Get<ConfContextualTutorials>("@tutorial/contextual"));
  g.limits = std::make_unique<Limits>(g.conf->Get<ConfLimits>("@limits"));
  g.loader_tasks = std::make_unique<GameScriptTaskManager>(g, true);
  g.feature_list = std::make_unique<FeatureList>(
      g.conf->Get<ConfGlobalFeatureList>("@global/feature_list"), [] { return false; },
      [](std::uint32_t) { return -1; });
  g.special_offers = std::make_unique<SpecialOffersManager>();
  g.infinity_stock = std::make_unique<InfinityStock>(G::GetTimeStamp);
  g.player_inventory = std::make_unique<Inventory>(*g.infinity_stock);
  g.player_inventory->CheckDefaultItems(g.conf->Get<ConfInitialWorldState>(INITIAL_WORLD_STATE).items);
  g.temporary_boosters = std::make_unique<TemporaryBoosters>();
  g.ab_testing = std::make_unique<ABTesting>();
  g.remote_switch = std::make_unique<MockRemoteSwitch>();
  g.m3_levels = std::make_unique<LevelSequenceManager>(*g.conf, G::GetTimeStamp, *g.ab_testing, *g.remote_switch);
  g.loader = std::make_unique<LoadingTasksManager>(*g.loader_tasks);
  g.character_states = std::make_unique<CharacterStateManager>();
  g.cutscene_decor_states = std::make_unique<CutsceneDecorManager>();
  g.location_context =
      std::make_unique<WorldSceneContext>(*g.conf, *g.loader, *g.character_states, *g.cutscene_decor_states);
  const auto& rules = g.conf->Get<M3ConfRules>("@m3/rules");
  g.player_lives = std::make_unique<LivesRegenerator>(*g.player_inventory, rules.lives_regen_period_sec,
                                                      rules.lives_max, G::GetTimeStamp);
  g.idle_mode = &g.Owner().Add<GameModeIdle>();
  g.idle_mode->Init();
  g.idle_mode->InitAfterGameLoad();
  g.idle_mode->m3_mode->events.OnEvent.Add([this](const auto& event) { steps.push_back(event.e); });
  g.idle_mode->Enter();
}

GameModeM3& PlayedGame::mode() const {
  return *G::self->idle_mode->m3_mode;
}

bool PlayedGame::WaitFor(const std::string& window, float seconds) {
  const WindowClass* type = WindowClass::Find(window);
  if (!type || !StepUntil([type] { return UI::Find(*type) != nullptr; }, seconds)) return false;
  Step(1.5f);
  return true;
}

void PlayedGame::OpenLevel() {
  WaitFor("UIIdleHud");
  Tap("play_btn");
  WaitFor("UIM3LevelDescription");
  Tap("green_btn");
  StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30);
  Step(3);  // the goals pass by
}

void PlayedGame::MakeMove() {
  UIM3& board = *UIM3::active;
  M3Hint best;
  M3MatchHinter hinter;
  for (const auto& cell : board.m3->field->all_cells()) {
    M3Hint hint;
    if (hinter.MatchHint(*board.m3, cell.pos, hint) && (!best.IsValid() || hint.weight > best.weight)) best = hint;
  }
  if (!best.IsValid()) return;
  if (best.direction == M3HintDirection::SELF)
    board.m3_recorder->TryActivateAt(best.start_pos);
  else
    board.m3_recorder->TrySwap(best.start_pos, best.dest_pos());
}

bool PlayedGame::PlayToTheEnd(int moves) {
  const auto is_decided = [] {
    return !UIM3::active || !UIM3::active->game_phase || UIM3::active->m3->IsGameOver(true);
  };
  for (int i = 0; i < moves && !is_decided(); ++i) {
    if (!StepUntil([&] { return is_decided() || UIM3::active->m3->IsIdle(false, true); }, 60)) return false;
    if (!is_decided()) MakeMove();
    Step(0.1f);
  }
  return is_decided();
}

}  // namespace game
