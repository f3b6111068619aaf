// Crawler presses everything that a finger can reach, then everything in what follows, and tells of errors, crashes,
// input that stays locked, debts, texts that don't fit, windows that a press opens and that wait unseen behind another,
// and places without a way home. Each press happens in a forked copy of the game, so that the next one finds the game
// as it was.
//
//   Crawler crawler(Crawler::Servers::Refuse);
//   crawler.Crawl({FindVisit("clubs")});
//   EXPECT_EQ(crawler.faults(), 0);  // they have been printed
#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <vector>

#include "testing/game/played_game.h"
#include "testing/visits/copies.h"

namespace game {

class Crawler {
 public:
  // Servers tells what they do from the moment when the game has been led to its state.
  enum class Servers { Answer, AnswerLate, Refuse, BreakOff, StaySilent, AreAway };

  explicit Crawler(Servers does = Servers::Answer, int most_presses_in_a_row = 12);

  void Crawl(const std::vector<GameState>& states, int at_once = 1);

  int presses() const;
  int windows() const;  // different ones
  int faults() const;

 private:
  struct Notes {
    std::atomic<int> presses, windows, faults;
    std::atomic<std::size_t> names[1 << 20];  // of what was seen, hashed; 0: free
  };

  void Visit(GameState state);
  void PressAll(PlayedGame& game, const std::string& trail, int presses_so_far);
  void Press(PlayedGame& game, const std::string& trail, Vec2 point, int presses_so_far);
  void GoHome(PlayedGame& game, const std::string& trail);
  void Check(const PlayedGame& game, const std::string& trail);
  void Wait(PlayedGame& game, const std::string& trail);
  void ReadTexts(PlayedGame& game, const std::string& trail);
  void InACopy(const std::string& trail, const std::function<void()>& act);
  void Tell(const std::string& trail, const std::string& fault);
  bool IsNew(const std::string& name);

  const Servers servers;
  const int most_presses;
  const SharedByCopies<Notes> notes;
  std::size_t errors_seen = 0;  // in the log of this copy
};

}  // namespace game
