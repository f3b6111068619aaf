// The guides of a season: what it is about, how its points are earned, and what its golden ticket is good for.
#pragma once

#include <string>
#include <vector>

#include "battlepass/season_window.h"
#include "ui/dialogs/ui_guide.h"

namespace game {

// UIBattlePassGuideGeneral has a ticket that leads to the window which sells it.
class UIBattlePassGuideGeneral final : public UIGuide, public UIBattlePassBase {
 public:
  struct Row {
    std::vector<std::string> plates;  // none: the season's own texts, or the usual ones
  };

  void Start() override;

  const Row* row = nullptr;

 private:
  std::vector<std::string> GetPlates() const;
  void ShowGoldenTicket();
};

class UIBattlePassGuideEarnMedals final : public UIGuide, public UIBattlePassBase {
 public:
  struct Row {
    std::string message;  // none: the season's own texts, or the usual ones
    std::vector<std::string> plates;
    std::string title;  // none: the season's name
  };

  void Start() override;

  const Row* row = nullptr;

 private:
  Row GetTexts() const;
};

// The numbers in its texts are the most lives with the ticket and without it.
class UIBattlePassGuideGoldTicket final : public UIGuide, public UIBattlePassBase {
 public:
  static constexpr const char *LIVES = "Максимум жизней увеличится с {0} до {1}!", *FRAME = "Особенные рамка и имя",
                              *CLUB = "Подарок коллегам по клубу", *CLUB_FRIENDS = "Подарки друзьям по клубу",
                              *BOOSTER = "Уникальный бустер в подарок", *NO_WAIT = "Награды без тайм-аута";

  struct Row {
    std::vector<std::string> plates;
    bool has_main_reward = false;  // the last plate is the season's own text
  };

  void Start() override;

  const Row* row = nullptr;
};

}  // namespace game
