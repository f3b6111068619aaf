#include <gtest/gtest.h>

#include <chrono>
#include <mutex>
#include <optional>
#include <thread>

#include "account/sign_in/ui_attention_restore.h"
#include "engine/device/files.h"
#include "engine/device/program.h"
#include "progression/inventory/inventory.h"
#include "records/autogen_bundle.h"
#include "records/net/account_calls.h"
#include "records/net/save_calls.h"
#include "testing/game/running_game.h"
#include "testing/servers/loopback_server.h"
#include "testing/servers/scripted_gateway.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"

namespace game {
namespace {

constexpr const char* PLATE = "attention_new(Clone)/plate_anchor/plate_anim/";
constexpr const char* SURE =
    "confirmation_window_attention(Clone)/plate_anchor/plate_anim/green_and_red_btn_anchor/green_btn";
constexpr const char* TRY_AGAIN = "message_screen(Clone)/plate_anchor/plate_anim/green_btn_anchor/green_btn";

// MainGateway also has another game of the player's.
struct MainGateway {
  LoopbackServer::Reply Answer(const LoopbackServer::Request& request) {
    const std::lock_guard guard(lock);
    const std::int32_t code = CodeOf(request.body);
    switch (code) {
      case RPC_CREATE_PLAYER::CODE: {
        RPC_RSP_CREATE_PLAYER created;
        created.player_id = 7;
        created.ext_id = "me";
        return {.body = ReplyBytes(code, created)};
      }
      case RPC_LOGIN::CODE: {
        RPC_RSP_LOGIN session;
        session.ticket = "ticket";
        return {.body = ReplyBytes(code, session)};
      }
      case RPC_SAVE_GAME::CODE:
        ++saves;
        return {.body = takes_saves ? ReplyBytes(code, RPC_RSP_SAVE_GAME()) : ErrorBytes(-1, "?")};
      case RPC_CHECK_SAVE_CONFLICT::CODE: return {.body = ReplyBytes(code, RPC_RSP_CHECK_SAVE_CONFLICT())};
      case RPC_GET_IDENTITY::CODE: return {.body = ReplyBytes(code, other)};
      case RPC_RESTORE_GAME::CODE: return Restore(request.body);
      default: return {.body = ErrorBytes(-1, "?")};
    }
  }
  LoopbackServer::Reply Restore(const std::string& body) {
    MsgPackDataReader reader(body);
    std::int32_t code = 0;
    RPC_REQ_RESTORE_GAME request;
    reader.BeginContainer();
    reader.ReadI32(code);
    Meta::SyncSafe(MetaSyncContext::NewForRead(AutogenBundle::createById, reader), request);
    outcome += request.keep_my_data ? "mine;" : "other;";
    RPC_RSP_RESTORE_GAME restored;
    restored.restored.ext_id = "she";
    restored.restored.player.id = 8;
    if (lost_games-- <= 0) restored.restored.levels.emplace_back().level_sequence_proto_id = 1;
    if (failures-- > 0) restored.error = RpcErrorRestoreGame(1);
    return {.body = ReplyBytes(code, restored)};
  }

  std::mutex lock;
  RPC_RSP_GET_IDENTITY other;
  bool takes_saves = true;
  int saves = 0, failures = 0, lost_games = 0;
  std::string outcome;  // what it was asked to go on with
};

struct OnlineGame : testing::Test {
  OnlineGame() : server([this](const auto& request) { return gateway.Answer(request); }) {
    Settings::RPC_GATEWAY = server.Url();
    game = std::make_unique<RunningGame>(true);
  }
  // WaitFor runs in real time: the servers are on a thread of their own.
  bool WaitFor(const std::function<bool()>& test) {
    for (int i = 0; i < 5000 && !test(); ++i) {
      game->Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return test();
  }
  bool ReachTitleScreen() {
    return WaitFor([this] { return game->game_mode() == GameMode::TitleScreen && game->IsShown(RunningGame::PLAY); });
  }
  void Begin(bool allow_keep_my_data) {
    game->root()
        .game_loop
        ->TryRestoreGame(
            EnumClientIdentity::EXT_ID, "she", allow_keep_my_data, [this] { ++continued; }, nullptr)
        .Forget();
  }

  MainGateway gateway;
  LoopbackServer server;
  std::unique_ptr<RunningGame> game;
  int continued = 0;
};

TEST_F(OnlineGame, LetsThePlayerChooseBetweenTwoGamesWhenThereIsAChoice) {
  const struct {
    const char* name;
    bool is_forced;
    std::uint32_t level;
    bool allow_keep_my_data, asks;
    const char* plate;  // what the player picks
    const char* outcome;
  } cases[] = {{"forced", true, 9, true, false, "", "other;"},
               {"an empty game", false, 1, true, false, "", "mine;"},
               {"an empty game that must be taken", false, 1, false, true, "plate_right_anchor", "other;"},
               {"kept", false, 9, true, true, "plate_left_anchor", "mine;"},
               {"kept against the rules", false, 9, false, true, "plate_left_anchor", "other;"}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.name);
    ASSERT_TRUE(ReachTitleScreen());
    gateway.other.player_id = 8;
    gateway.other.is_forced = each.is_forced;
    gateway.other.level = each.level;
    gateway.outcome.clear();
    Begin(each.allow_keep_my_data);
    Begin(each.allow_keep_my_data);  // one at a time
    if (each.asks) {
      ASSERT_TRUE(WaitFor([] { return UI::Find<UIAttentionRestore>() != nullptr; }));
      EXPECT_EQ(game->game_mode(), GameMode::Restoring);
      game->Step(1);
      game->Tap(std::string(PLATE) + "tgl_group/" + each.plate);
      game->Tap(std::string(PLATE) + "green_btn");
      game->Step(0.8f);
      game->Tap(SURE);
    }
    ASSERT_TRUE(WaitFor(
        [this] { return game->game_mode() != GameMode::TitleScreen && game->game_mode() != GameMode::Restoring; }));
    EXPECT_EQ(gateway.outcome, each.outcome);
    const std::string on_device = ReadFile(game->folder / "preferences.json").value_or("");
    EXPECT_EQ(on_device.find("battle_pass_hub") != on_device.npos, gateway.outcome == "mine;")
        << "its seasons are its own";
    EXPECT_EQ(game->root().game_data->EXT_ID() == "she", gateway.outcome == "other;");
    game->root().game_data->AttachToServer(7, "me", 0);
    game->root().game_data->Restore(true, {}).Forget();
  }
  EXPECT_EQ(continued, 0);
}

TEST_F(OnlineGame, AsksAgainWhenALoadingLevelHasClosedTheQuestion) {
  ASSERT_TRUE(ReachTitleScreen());
  gateway.other.player_id = 8;
  gateway.other.level = 9;
  Begin(true);
  ASSERT_TRUE(WaitFor([] { return UI::Find<UIAttentionRestore>() != nullptr; }));
  UI::CloseAllExcept({});
  EXPECT_TRUE(WaitFor([] { return UI::Find<UIAttentionRestore>() != nullptr; }));
  RequestQuit();
  game->Step();
  EXPECT_FALSE(UI::Exists<UIAttentionRestore>()) << "the player has left";
}

TEST_F(OnlineGame, TriesToRestoreUntilTheGameIsThere) {
  ASSERT_TRUE(ReachTitleScreen());
  gateway.other.player_id = 8;
  gateway.other.is_forced = true;
  gateway.other.level = 9;
  gateway.failures = 1;
  gateway.lost_games = 2;  // the second answer brings a game without any progress
  Begin(true);
  for (const char* so_far : {"other;", "other;other;"}) {
    const auto is_told = [&] {
      const std::lock_guard guard(gateway.lock);
      return gateway.outcome == so_far && UI::Find<UIMessage>();
    };
    ASSERT_TRUE(WaitFor(is_told));
    game->Step(1);
    game->Tap(TRY_AGAIN);
  }
  ASSERT_TRUE(WaitFor([this] { return game->game_mode() == GameMode::Loading; }));
  EXPECT_EQ(gateway.outcome, "other;other;other;");
  ASSERT_TRUE(ReachTitleScreen());
  EXPECT_EQ(game->root().game_data->EXT_ID(), "she");
  EXPECT_EQ(game->root().game_data->PLAYER_ID(), 8u);
}

TEST_F(OnlineGame, GoesOnWhenNobodyHasTheOtherIdentity) {
  ASSERT_TRUE(ReachTitleScreen());
  Begin(true);
  ASSERT_TRUE(WaitFor([this] { return continued == 1; }));
  EXPECT_EQ(game->game_mode(), GameMode::TitleScreen);
  EXPECT_FALSE(game->root().game_loop->restore_in_progress);
}

struct Saved {
  std::optional<bool> result;
  static Task<void> Save(Saved* saved) { saved->result = co_await Root::Get().SaveStateAsync(); }
};

TEST_F(OnlineGame, SavesTwiceAndTellsThePlayerOnlyWhenTheFileCantBeWritten) {
  ASSERT_TRUE(ReachTitleScreen());
  const auto save = [this] {
    Saved saved;
    gateway.saves = 0;
    Saved::Save(&saved).Forget();
    EXPECT_TRUE(WaitFor([&] { return saved.result.has_value(); }));
    return saved.result.value_or(false);
  };
  EXPECT_TRUE(save());

  gateway.takes_saves = false;
  game->root().player_inventory->Add(EnumStock::MONEY, 1);
  EXPECT_FALSE(save());
  EXPECT_EQ(gateway.saves, 2);
  EXPECT_FALSE(UI::Find<UIMaintenance>());

  gateway.takes_saves = true;
  std::filesystem::remove(game->folder / "game.dat");
  std::filesystem::create_directories(game->folder / "game.dat/in the way");
  game->root().player_inventory->Add(EnumStock::MONEY, 1);
  EXPECT_FALSE(save());
  EXPECT_EQ(gateway.saves, 0);
  EXPECT_TRUE(UI::Find<UIMaintenance>(UI::Any));
}

}  // namespace
}  // namespace game
