/*
 * Tests the event channel, the feature list, the switching of game modes and the settings. The
 * first three work on local objects, with lambdas and a recording state in place of the game. The
 * settings tests write real files into a scratch folder, and their fixture makes that the packed
 * folder and clears the cached version before and after each test.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "common/events_system.h"
#include "common/feature_list.h"
#include "common/game_loop.h"
#include "common/platform.h"
#include "common/settings.h"
#include "engine/base/error.h"
#include "engine/device/files.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

struct Outer {
  enum class Event { LoadingComplete = 4 };
};
// EventText finds this by the argument's namespace, and so writes the name without looking for an
// enum table.
const char* NameOf(Outer::Event) {
  return "LoadingComplete";
}

struct Exchange {
  int amount = 0;
  std::string ToString() const { return "Added 1001 x" + std::to_string(amount); }
};

TEST(EventsSystem, TellsListenersInTheirOrderAndWritesEvents) {
  EventsSystem<Exchange> channel;
  // Nobody listens yet, so the 1 must not turn up in what is heard.
  channel.Fire({1});
  std::string heard;
  auto first = channel.OnEvent.Subscribe([&](const auto& payload) { heard += "a" + std::to_string(payload.e.amount); });
  auto second = channel.OnEvent.Subscribe([&](const auto& payload) {
    heard += "b" + std::to_string(payload.arg);
    // The first listener is removed while the event is being told. It has had the 5 by then, so
    // the first Fire gives a5b7 and the next one b8 alone.
    first.Leave();
  });
  channel.Fire({5}, 7, 9);
  channel.Fire({6}, 8);
  EXPECT_EQ(heard, "a5b7b8");
  const std::string text = EventsSystem<Exchange>::Payload{{5}, 0, 0}.ToString();
  // Just the end is compared, because the type's name begins with the compiler's own spelling of
  // the unnamed namespace.
  EXPECT_TRUE(text.ends_with("Exchange.Added 1001 x5, arg: 0, sender id: 0")) << text;
  const std::string mode = EventsSystem<Outer::Event>::Payload{Outer::Event::LoadingComplete, 1, 2}.ToString();
  EXPECT_TRUE(mode.ends_with("Outer+Event.LoadingComplete, arg: 1, sender id: 2")) << mode;
}

TEST(FeatureList, DecidesByStateOrByTheFirstTest) {
  using enum EnumFeatureState;
  ConfGlobalFeatureList list;
  const auto add = [&list](EnumFeature feature, EnumFeatureState state) -> ConfFeatureList& {
    ConfFeatureList& entry = list.features.emplace_back();
    entry.feature = feature;
    entry.state = state;
    return entry;
  };
  add(EnumFeature::UI_ATTENTION, ON);
  add(EnumFeature::UI_WAIT_TYPE, QA);
  add(EnumFeature::TCF, OFF_QA);
  add(EnumFeature::ANR_SUPERVISOR, OFF);
  ConfFeatureListABTest test;
  test.ab_test = 77;
  test.group_index = {2, 3};
  test.state_for_group = ON;
  // For this second test the lambda below answers group 2, which is in group_index. If it were
  // consulted, UPDATE_OFFER would stay on when the group for 77 becomes 1.
  ConfFeatureListABTest other = test;
  other.ab_test = 78;
  add(EnumFeature::UPDATE_OFFER, OFF).ab_test = {test, other};

  bool is_qa = false;
  std::int32_t group = 3;
  const FeatureList features(
      list, [&] { return is_qa; }, [&](std::uint32_t id) { return id == 77 ? group : 2; });
  // The names come in the order of the enum's table, not in that of the calls to add.
  const auto on = [&] {
    std::string found;
    for (const EnumItem& item : TableOf(EnumFeature{}))
      if (features.IsEnable(EnumFeature(item.value))) found += std::string(item.name) + " ";
    return found;
  };
  EXPECT_EQ(on(), "UI_ATTENTION UPDATE_OFFER TCF ");
  // The same FeatureList must notice both changes, as it asks the lambdas at each question. A
  // tester gets UI_WAIT_TYPE and loses TCF, and group 1 is outside {2, 3}, which turns
  // UPDATE_OFFER off.
  is_qa = true;
  group = 1;
  EXPECT_EQ(on(), "UI_WAIT_TYPE UI_ATTENTION ");

  // The pointers that features holds may not survive this append, so the question goes to a new
  // FeatureList. For a tester the first entry, OFF_QA, means off, while the one added here would
  // mean on.
  add(EnumFeature::TCF, ON);
  const FeatureList doubled(
      list, [&] { return is_qa; }, [&](std::uint32_t) { return group; });
  EXPECT_FALSE(doubled.IsEnable(EnumFeature::TCF)) << "of two entries the first counts";
}

TEST(GameLoop, SwitchesModes) {
  // Enter also writes the mode that is current at that moment. "+Loading(Connecting)" thus shows
  // that the loop changes current_mode after Enter, not before.
  struct Recorder : GameLoop::State {
    Recorder(GameMode mode, GameLoop& loop, std::string& log) : mode(mode), loop(loop), log(log) {}
    GameMode GetMode() const override { return mode; }
    void Enter() override { log += std::string("+") + NameOf(mode) + "(" + NameOf(loop.current_mode()) + ") "; }
    void Leave() override { log += std::string("-") + NameOf(mode) + " "; }
    GameMode mode;
    GameLoop& loop;
    std::string& log;
  };
  GameLoop loop;
  std::string log;
  loop.Register(std::make_unique<Recorder>(GameMode::Connecting, loop, log));
  loop.Register(std::make_unique<Recorder>(GameMode::Loading, loop, log));
  loop.SwitchTo(GameMode::Connecting);
  EXPECT_TRUE(loop.TrySwitchTo(GameMode::Loading));
  // TrySwitchTo refuses the mode that is already current, while SwitchTo leaves it and enters it
  // again, as the last pair in the log shows.
  EXPECT_FALSE(loop.TrySwitchTo(GameMode::Loading));
  loop.SwitchTo(GameMode::Loading);
  // No state is registered for this mode. The error must come before the current state is left, so
  // the log has no further "-Loading".
  EXPECT_THROW(loop.SwitchTo(GameMode::M3Editor), Error);
  EXPECT_EQ(loop.current_mode(), GameMode::Loading);
  EXPECT_EQ(log, "+Connecting(None) -Connecting +Loading(Connecting) -Loading +Loading(Loading) ");
}

class SettingsFiles : public testing::Test {
 protected:
  void SetUp() override {
    GameFolders().packed = folder.path;
    // The cache is static and would carry the version of one test into the next.
    BuildVersionInfo::cached_instance.reset();
  }
  void TearDown() override {
    GameFolders().packed = packed;
    BuildVersionInfo::cached_instance.reset();
  }
  void Write(const char* name, std::string_view text) { std::ofstream(folder / name) << text; }

  const ScratchFolder folder;
  // Initialised before SetUp runs, so it still holds the folder that TearDown has to put back.
  const std::filesystem::path packed = GameFolders().packed;
};

TEST_F(SettingsFiles, ReadTheVersionOnceThereIsOne) {
  EXPECT_EQ(Settings::VERSION(), "1.0");
  // This parses but is not a record, so the defaults are answered and not cached, and the next
  // file is still read.
  Write("build_version_info.json", "[]");
  EXPECT_EQ(Settings::VERSION(), "1.0");
  Write("build_version_info.json", R"({"GAME_VERSION": "1.23.4", "GAME_VERSION_CODE": 12})");
  EXPECT_EQ(Settings::VERSION(), "1.23.4");
  // The version is cached by now, so this file changes nothing: the code stays 12.
  Write("build_version_info.json", R"({"GAME_VERSION": "2"})");
  EXPECT_EQ(Settings::VERSION_CODE(), 12u);
  EXPECT_EQ(Settings::VERSION_BRANCH(), "default");
  EXPECT_EQ(Platform::GetRemoteHeader(), "1.23.4;2");
}

TEST_F(SettingsFiles, GiveADeploymentsAddresses) {
  // The server ends with a slash, which must not be doubled in the gateway's address, and the
  // level is text where a number belongs, which must leave it at 0.
  Write("settings.json", R"({"GAME_SERVER": "https://play.example/", "USE_SERVER": false, "STATS_TOKEN": "t",
                            "GAME_CLUB_MIN_LEVEL": "five", "VERSION": "9"})");
  Settings::Load(folder / "settings.json");
  EXPECT_EQ(Settings::DAILY_QUESTS_GATEWAY, "https://play.example/gateway_dailyquests");
  EXPECT_EQ(Settings::HTTP_EXT_FILES_ROOT, "");
  EXPECT_FALSE(Settings::USE_SERVER);
  EXPECT_EQ(Settings::STATS_TOKEN, "t");
  EXPECT_EQ(Settings::GAME_CLUB_MIN_LEVEL, 0);
  // The fixture doesn't restore this static, and false would reach later tests in the same
  // process.
  Settings::USE_SERVER = true;
}

}  // namespace
}  // namespace game
