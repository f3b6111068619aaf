#include "competitions/tmnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "testing/game/played_game.h"
#include "testing/game/stand_in_features.h"
#include "testing/game/test_features.h"
#include "testing/game/test_season.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

struct MarathonOfSeven : Running<TmntBakeryMarathon> {
  std::int64_t GetWinStreak() const override { return 7; }
  std::int64_t GetBestScore() const override { return 7; }
};

void OpenLevelWindow(PlayedGame& game) {
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
}

void OfferSuperRainbow(PlayedGame& game) {
  game.ComeHome();
  const_cast<ProtoBattlePass*>(RunSeason().GetProto())->podium.main_reward =
      std::uint32_t(EnumStock::M3_BOOSTER_SUPER_RAINBOW);
  OpenLevelWindow(game);
}

void WinWithRewardCards(PlayedGame& game) {
  static MarathonOfSeven marathon;
  game.ComeHome();
  SwitchOn(EnumFeature::NEW_UI_M3_WIN);
  G::self->tmnt_hub->available = {&marathon};
  game.OpenLevel();
  game.WinOnBoard();
}

void EndTheLevels(PlayedGame& game) {
  LevelSequence& levels = *G::self->m3_levels->FindMainSequence();
  const_cast<ProtoLevelSequence&>(*levels.conf).cycle_through_levels = false;
  levels.SetLevel(levels.GetLevelsCount());
  game.ComeHome();
  game.Press("play_btn");
  game.WaitFor("UILastLevel");
}

}  // namespace

void AddBoardVisits(Visits& visits) {
  const auto add = [&](const char* name, const char* about, int level, void (*lead)(PlayedGame&)) -> GameState& {
    return visits.emplace_back(
        GameState{.name = name, .about = about, .level = level, .knows_everything = true, .lead = lead});
  };
  const auto open_level = [](PlayedGame& game) { game.OpenLevel(); };
  add("piece_lesson", "a new piece is explained", 43, open_level).knows_everything = false;
  add("zones", "a board in two zones", 34, open_level);
  add("burning_booster", "a level that gives a hammer for free", 17, open_level);
  add("bonus_level", "a level of coins between two main ones", 31, OpenLevelWindow);
  add("super_rainbow", "the battle pass's booster, of a stand-in season", 12, OfferSuperRainbow).stock = {
      {EnumStock::M3_BOOSTER_SUPER_RAINBOW, 1}, {EnumStock::M3_BOOSTER_SUPER_RAINBOW_LIFE, 2}};
  add("victory_cards", "the victory window with cards, and a stand-in marathon", 12, WinWithRewardCards);
  add("levels_ended", "a main sequence that does not go round is over", PlayedGame::LEVELS, EndTheLevels);
}

}  // namespace game
