// Chance plays weeks of the whole game here. RANDOM_PLAYERS=300 RANDOM_DAYS=60 plays more of them, and longer;
// RANDOM_ALBUM=FOLDER keeps pictures of what they meet.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>

#include "account/profile/player_profile.h"
#include "core/text/format.h"
#include "records/events/base.h"
#include "save/game_data.h"
#include "save/save_diff.h"
#include "save/settings_of.h"
#include "testing/game/album.h"
#include "testing/game/other_device.h"
#include "testing/game/random_player.h"
#include "testing/game/with_everything.h"
#include "testing/gateway/derby_service.h"
#include "testing/gateway/live_events_service.h"
#include "testing/gateway/rainbow_rush_service.h"
#include "testing/gateway/regatta_service.h"
#include "testing/gateway/river_rumble_service.h"
#include "testing/gateway/tournaments_service.h"
#include "testing/resident_memory.h"

namespace game {
namespace {

const int PLAYERS = std::getenv("RANDOM_PLAYERS") ? std::atoi(std::getenv("RANDOM_PLAYERS")) : 3;
const int DAYS = std::getenv("RANDOM_DAYS") ? std::atoi(std::getenv("RANDOM_DAYS")) : 4;

constexpr int LAST_LEVEL = 200;  // of the story

constexpr std::uint32_t REMEMBERED = 2 * PlayedGame::DAY;  // for so long do the servers tell of what is over

template <class Contest>
bool IsOver(std::vector<Contest>& held) {
  std::erase_if(held, [](const Contest& one) { return one.ftime + REMEMBERED < G::GetTimeStamp(); });
  return held.empty() || held.back().ftime <= G::GetTimeStamp();
}

bool IsOver(std::vector<RiverRumbleTimetableItem>& held) {
  const auto end = [](const RiverRumbleTimetableItem& one) { return one.start_stamp + one.duration; };
  std::erase_if(held, [&](const auto& one) { return end(one) + REMEMBERED < G::GetTimeStamp(); });
  return held.empty() || end(held.back()) <= G::GetTimeStamp();
}

// HoldCompetitions begins new ones when the last are over.
void HoldCompetitions(Gateway& gateway) {
  auto& live = gateway.Get<LiveEventsService>();
  if (live.events.empty() || live.events.back().ftime <= G::GetTimeStamp()) {
    const auto& kinds = SettingsOf<ConfGvnt>(*G::self->conf, "@gvnt").demo_gvnts;
    if (!live.events.empty()) live.End(live.events.back());
    live.Announce(kinds[live.events.size() % kinds.size()].gvnt_type);
  }
  auto& derbies = gateway.Get<DerbyService>();
  auto& regattas = gateway.Get<RegattaService>();
  auto& rumbles = gateway.Get<RiverRumbleService>();
  auto& rushes = gateway.Get<RainbowRushService>();
  if (IsOver(derbies.derbies)) derbies.Begin(2 * PlayedGame::DAY, 3);
  if (IsOver(regattas.regattas)) regattas.Hold(3 * PlayedGame::DAY);
  if (IsOver(rushes.rushes)) rushes.Begin(2 * PlayedGame::DAY);
  if (IsOver(rumbles.timetable)) rumbles.Begin(PlayedGame::DAY);
  auto& tournaments = gateway.Get<TournamentsService>();
  for (const EnumTmntType type :
       {EnumTmntType::Individual, EnumTmntType::Champs, EnumTmntType::Clubs, EnumTmntType::Chest, EnumTmntType::Bugz,
        EnumTmntType::RainbowRush, EnumTmntType::BakeryMarathon})
    if (!tournaments.Holds(type)) tournaments.Announce(type);
}

// The servers know a row of the save by its key alone, and take two with the same one for one.
void ExpectDistinctKeys(GameData& game_data) {
  DataGame nothing, state;
  game_data.FillState(state);
  std::vector<DataClassIds> keys;
  GetDiff(nothing, state, nullptr, &keys);
  for (const DataClassIds& table : keys)
    EXPECT_EQ(std::ranges::adjacent_find(table.ids), table.ids.end())
        << "Records of the class " << table.class_id << " have two rows of a kind";
}

struct World {
  bool with_server = false, servers_fail = false, has_releases = false, has_two_devices = false;
};

void PlayForDays(int seed, const World& world) {
  GameState state = WithEverything(8 + seed * 7 % 40);
  state.stock = {{EnumStock::MONEY, seed % 3 * 5000}};
  state.with_server = world.with_server;
  state.has_offers = true;
  const char* const album_folder = std::getenv("RANDOM_ALBUM");
  if (album_folder) state.language = EnumLanguage::en;
  if (world.with_server) state.before_start = nullptr;
  if (world.has_two_devices) state = WithOtherDevice(std::move(state));
  PlayedGame game(state);
  game.ExpectError("[TECH_SUPPORT_UPDATE]");                           // goes to support with whoever asks for it
  game.ExpectError("Suspicious payment - empty rewards");              // a pass's ticket has none
  G::self->player_profile->name = "Марта";                             // clubs let nobody go without one
  if (world.servers_fail || world.has_releases) game.ExpectError("");  // the maker is told of whatever is wrong
  if (world.servers_fail) game.gateway.lies = seed;
  RandomPlayer player(game, seed);
  if (world.has_releases) player.releases.emplace(seed);
  if (world.has_two_devices) player.JoinOnOtherDevice();
  std::optional<Album> album;
  if (album_folder) album.emplace(game, Format("{0}/{1}", {album_folder, seed}));
  const bool tells_more = std::getenv("RANDOM_DAYS") != nullptr;
  const Subscription listening = ListenToLog([&](const LogEvent& event) {
    if (tells_more && event.text.find("Nobody has called the HUD back") != event.text.npos)
      std::printf("The HUD was forgotten after:%s\n", player.Diary(5).c_str());
  });
  try {
    for (int day = 0; day < DAYS && game.UnexpectedErrors().empty(); ++day) {
      HoldCompetitions(game.gateway);
      player.PlayForADay();
      for (int wins = 0;
           album && !world.servers_fail && wins < 3 && game.level() < LAST_LEVEL && game.Has(EnumStock::M3_LIFE);
           ++wins)
        game.WinLevel();  // else hardly anything would be won before its end
      if (tells_more && day % 10 == 9)
        std::printf("day %d: %d MB, a save of %d KB\n", day + 1, ResidentMemory(),
                    int(std::filesystem::file_size(GameData::DEFAULT_DATA_FILE()) >> 10));
    }
    if (!world.servers_fail) ExpectDistinctKeys(*game.root().game_data);
  } catch (const std::exception& error) {
    ADD_FAILURE() << error.what();
    if (const char* folder = std::getenv("RANDOM_PICTURES")) game.SavePicture(Format("{0}/{1}.png", {folder, seed}));
  }
  if (tells_more) {
    std::printf("level %d; windows:", game.level());
    for (const std::string& window : game.windows_seen) std::printf(" %s", window.c_str());
    std::printf("\n");
  }
  if (testing::Test::HasFailure() || !game.UnexpectedErrors().empty())
    ADD_FAILURE() << "What the player did:" << player.Diary();
}

class RandomPlayers : public testing::TestWithParam<int> {};
class PlayersOfALiveGame : public testing::TestWithParam<int> {};
class PlayersWithTwoDevices : public testing::TestWithParam<int> {};

TEST_P(RandomPlayers, AlwaysFindHomeAndMeetNoError) {
  PlayForDays(GetParam(), {.with_server = GetParam() % 2 == 0});
}

// A third of them get releases, a third have failing servers, a third have both.
TEST_P(PlayersOfALiveGame, KeepWhatTheyHaveWon) {
  const bool servers_fail = GetParam() % 3 != 0;
  PlayForDays(GetParam(), {.with_server = servers_fail || GetParam() % 2 == 0,
                           .servers_fail = servers_fail,
                           .has_releases = GetParam() % 3 != 1});
}

// Half of them have a newer release on one device than on the other.
TEST_P(PlayersWithTwoDevices, FindOnEitherWhatTheServersWereTold) {
  PlayForDays(GetParam(), {.with_server = true, .has_releases = GetParam() % 2 == 0, .has_two_devices = true});
}

constexpr auto BY_SEED = [](const auto& player) { return std::to_string(player.param); };
INSTANTIATE_TEST_SUITE_P(Seed, RandomPlayers, testing::Range(1, PLAYERS + 1), BY_SEED);
INSTANTIATE_TEST_SUITE_P(Seed, PlayersOfALiveGame, testing::Range(1, PLAYERS + 1), BY_SEED);
INSTANTIATE_TEST_SUITE_P(Seed, PlayersWithTwoDevices, testing::Range(1, PLAYERS + 1), BY_SEED);

}  // namespace
}  // namespace game
