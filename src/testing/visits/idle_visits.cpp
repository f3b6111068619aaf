/*
 * Adds visits that show the house and the popups over it. AtHome gives them one shared state, and
 * the leads differ in what they do to the game before the window comes. Most of them come home
 * first and go on from there; the doubled reward wins a level first and comes home after.
 */
#include "common/l.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_last_level.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/lives/ui_add_lives.h"
#include "progression/mail/ui_mail.h"
#include "testing/game/played_game.h"
#include "testing/game/test_ads.h"
#include "testing/game/test_features.h"
#include "testing/visits/visits.h"
#include "world/quests/quest_system.h"

namespace game {
namespace {

void PostALetter(PlayedGame& game) {
  game.ComeHome();
  // The letters manager is swapped at home, and the second ComeHome follows the swap, so the house
  // is entered with the test letters before one is posted.
  TestLetters& letters = ReplaceAtHome<TestLetters>(game.root().letters_manager);
  game.ComeHome();
  letters.Post(L::T("Квитанция принята"), L::T("Мы нашли вашу посылку. Кота пришлось с неё снять."),
               {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), 250),
                IInventory::MakeItem(std::uint32_t(EnumStock::M3_BOOSTER_HAMMER), 2)});
  game.Step(1);
}

GameState AtHome(std::string name, std::string about, std::function<void(PlayedGame&)> lead) {
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 5,
          .stock = {{EnumStock::MONEY, 2450}, {EnumStock::M3_STAR, 2}},
          .knows_everything = true,
          .lead = std::move(lead)};
}

}  // namespace

void AddIdleVisits(Visits& visits) {
  visits.push_back(AtHome("hud", "the house, with a letter in the mailbox", PostALetter));
  visits.push_back(AtHome("letter", "a letter that brings something", [](PlayedGame& game) {
    PostALetter(game);
    game.Press("post_icon");
    game.Await<UIMail>();
  }));
  visits.push_back(AtHome("task_popup", "the task at a marker", [](PlayedGame& game) {
    game.ComeHome();
    UI::Find<UIIdleHud>()->QuestPopupShow(game.root().quests()->GetActiveAt(0));
    game.Step(1);
  }));
  visits.push_back(AtHome("no_lives", "the ways to more lives", [](PlayedGame& game) {
    game.ComeHome();
    // Adds the negative of what the player holds: 5 lives get -5 and 0 get 0, so none are left
    // either way.
    game.root().player_lives->Add(-game.Has(EnumStock::M3_LIFE));
    game.Press("play_btn");
    game.Await<UIAddLives>();
  }));
  visits.push_back(AtHome("double_reward", "the offer to double a level's coins", [](PlayedGame& game) {
    // Videos are opened before the win, so that the placement has them when the reward is offered.
    OpenVideos(EnumAdPlacement::DoubleLevelReward);
    game.WinLevel();
    game.ComeHome();
  }));
  visits.push_back(AtHome("last_level", "every level has been played", [](PlayedGame& game) {
    game.ComeHome();
    UILastLevel::Open({});
    game.Await<UILastLevel>();
  }));
}

}  // namespace game
