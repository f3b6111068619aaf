/*
 * Adds visits to levels and to the windows around them: lessons, special boards, wins, losses and
 * what is shown before the start. The local add in AddBoardVisits gives a visit its level and
 * returns the new state, so that a caller can still change it. No trip home is added here, so a
 * lead that needs the house calls ComeHome itself. Such leads set up seasons, offers or clubs
 * first and start the level last.
 */
#include "clubs/clubs_hub.h"
#include "common/settings.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/limits.h"
#include "records/match3/sequences.h"
#include "records/shop/ads.h"
#include "save/configs.h"
#include "shop/offers/windows/sales/ui_starfall.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/game/test_ads.h"
#include "testing/game/test_features.h"
#include "testing/game/test_season.h"
#include "testing/game/test_tmnts.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

void OpenLevelWindow(PlayedGame& game) {
  game.ComeHome();
  game.Press("play_btn");
  game.Await<UIM3LevelDescription>();
}

void WinEndlessRainbows(PlayedGame& game) {
  // The item is in the inventory before the window opens, so the window finds it there.
  game.inventory().Add(G::self->conf->ValidID("@item/endless_rainbow_30"), 1);
  OpenLevelWindow(game);
}

void OfferSuperRainbow(PlayedGame& game) {
  game.ComeHome();
  // The reward is changed in the season's own record, not in a copy, so the change lasts beyond
  // this function. It has to come before the level's window.
  const_cast<ProtoBattlePass*>(RunSeason().GetProto())->podium.main_reward =
      std::uint32_t(EnumStock::M3_BOOSTER_SUPER_RAINBOW);
  OpenLevelWindow(game);
}

void PlayForDoubleMedals(PlayedGame& game) {
  game.ComeHome();
  // The season is started before the offer that doubles its medals.
  RunSeason();
  StagedOffers::Run("double_medals");
  game.OpenLevel();
  game.Step(6);  // the bubble at the medals comes and goes
}

void WinWithRewardCards(PlayedGame& game) {
  game.ComeHome();
  ClubInfo& club = G::self->clubs_hub->last_club.emplace();  // a marathon is the club's
  club.id = 1;
  club.members = 5;
  // The hub below gets a bare pointer, so the marathon has to outlive this function; the static
  // owner sees to that.
  static std::unique_ptr<TmntBakeryMarathon> marathon;
  marathon = std::make_unique<TmntBakeryMarathon>(*G::self->tmnt_hub, TestTmnt::MakeInfo(EnumTmntType::BakeryMarathon),
                                                  *G::self->clubs_hub);
  // The streak is stored under the marathon's id, so the marathon must have been made by now.
  G::self->limits->Set({EnumLimit::tmnt_bakery_marathon_win_streak, marathon->Info().id}, 7, G::GetTimeStamp());
  SwitchOn(EnumFeature::NEW_UI_M3_WIN);
  G::self->tmnt_hub->available = {marathon.get()};
  game.OpenLevel();
  game.WinOnBoard();
}

// The card comes once the player has spent some lives.
void LoseWithoutBoosters(PlayedGame& game) {
  OpenVideos(EnumAdPlacement::M3StartFreeBooster);
  // Each booster that the video would give is taken down to zero, so the player has none of them
  // left.
  for (const ItemAmount& booster : AdsSettings().ads_m3_start_free_booster_reward)
    game.inventory().SetTotalAmount(booster.proto_id, 0);
  game.OpenLevel();
  game.MakeMove();
  game.Step(3);
  G::self->limits->Remove(EnumLimit::ads_video_m3_start_free_booster_m3lives_use);
  // The loss is declared directly. As moves can be bought, the offer of moves comes first; going
  // back refuses it and leads to the window for another try.
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  game.PressBack();
  game.Await<UIM3LevelDescription>();
}

void WinInStarfall(PlayedGame& game) {
  game.ComeHome();
  StagedOffers::Run("starfall");
  // During this offer the button leads to the offer's window and not straight to the level, so
  // OpenLevel is replaced by single steps.
  game.Press("play_btn");
  game.Await<UIStarfall>();
  game.Press("green_btn");
  game.EnterLevel();
  game.WinOnBoard();
}

void HearPraise(PlayedGame& game) {
  game.OpenLevel();
  // The end of a combo of 8 is reported directly, so no matches have to be made on the board.
  UIM3::active->m3->OnComboEnd(8);
}

void EndTheLevels(PlayedGame& game) {
  LevelSequence& levels = *G::self->m3_levels->FindMainSequence();
  game.SkipBonusLevels();
  // The level is set to the number of levels: with 50 of them it becomes 50. This is done before
  // the button is pressed.
  levels.SetLevel(levels.GetLevelsCount());
  game.ComeHome();
  game.Press("play_btn");
  game.WaitFor("UILastLevel");
}

// Levels on trial are offered besides the next one, to players of a build that is made for that.
void OfferPlaytest(PlayedGame& game) {
  game.Set(Settings::GAME_PLAYTEST_LEVELS_ENABLED, true);
  // This only stores the change. The entry is added when the function is called with the configs,
  // which is why OfferPlaytest is used as before_start and not as a lead.
  game.update = [](Configs& configs) {
    ConfM3LevelsPlaytest& playtest = configs.Get<ProtoM3LevelsSpec>("@m3/sequences/house").playtests.emplace_back();
    playtest.level_sequence = Configs::ID("@m3/sequences/tests");
  };
}

}  // namespace

void AddBoardVisits(Visits& visits) {
  // The lead is a plain function pointer, so a lambda passed here must not capture anything. The
  // reference returned may dangle after the next add, because the vector can grow; use it in the
  // same statement.
  const auto add = [&](const char* name, const char* about, int level, void (*lead)(PlayedGame&)) -> GameState& {
    return visits.emplace_back(
        GameState{.name = name, .about = about, .level = level, .knows_everything = true, .lead = lead});
  };
  const auto open_level = [](PlayedGame& game) { game.OpenLevel(); };
  // The add sets knows_everything to true, and a lesson would then count as learned, so the
  // lessons turn it off.
  add("piece_lesson", "a new piece is explained", 43, open_level).knows_everything = false;
  add("belt_lesson", "a belt is explained", 10, open_level).knows_everything = false;
  add("portal_lesson", "portals are explained", 11, open_level).knows_everything = false;
  add("room_lesson", "a second board is announced", 12, open_level).knows_everything = false;
  add("wall_lesson", "walls are explained", 24, open_level).knows_everything = false;
  add("zones", "a board in two zones", 34, open_level);
  add("burning_booster", "a level that gives a hammer for free", 17, open_level);
  add("double_medals", "a level while the season's medals count double", 15, PlayForDoubleMedals);
  add("free_booster", "a booster for a video, before another try", 12, LoseWithoutBoosters);
  add("four_stars", "a very hard level is won while stars count double", 16, WinInStarfall);
  add("praise", "what the board says of many matches in one turn", 12, HearPraise);
  add("bonus_level", "a level of coins between two main ones", 31, OpenLevelWindow);
  add("endless_rainbow", "rainbows for half an hour, before a level", 24, WinEndlessRainbows);
  add("super_rainbow", "the battle pass's booster, of a stand-in season", 12, OfferSuperRainbow).stock = {
      {EnumStock::M3_BOOSTER_SUPER_RAINBOW, 1}, {EnumStock::M3_BOOSTER_SUPER_RAINBOW_LIFE, 2}};
  add("victory_cards", "the victory window with cards, and a stand-in marathon", 12, WinWithRewardCards);
  add("playtest", "the house with a button for levels on trial", 12, [](PlayedGame& game) {
    game.ComeHome();
    // The visit fails with this text if the button is not shown.
    game.Require(game.IsShown("play_btn_test"), "No levels are on trial");
  }).before_start = OfferPlaytest;
  add("levels_ended", "the last of all levels is won", 52, EndTheLevels);
}

}  // namespace game
