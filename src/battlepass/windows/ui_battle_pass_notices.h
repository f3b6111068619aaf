// Notices that a season shows when it begins and when it is over.
#pragma once

#include "battlepass/season_window.h"
#include "engine/base/task.h"
#include "ui/dialogs/ui_notice.h"

namespace game {

struct ProtoBoosterBox;

class UIBattlePassIntro final : public UINotice, public UIBattlePassBase {
 public:
  struct Row {
    bool has_own_texts = false;  // the season's texts say what it is about
  };

  void Start() override;
  void OnTimeRunOut() override;

  const Row* row = nullptr;

 private:
  void ShowSecondMessage();
  std::string GetDescription() const;
};

class UIBattlePassEnding final : public UINotice, public UIBattlePassBase {
 public:
  void Start() override;
};

// Hands out what was still due, which has been granted: boxes one after the other, and then all the rest together.
class UIBattlePassEndingWithRewards final : public UINotice, public UIBattlePassEndingWithRewardsBase {
 public:
  struct Row {
    bool is_one_by_one = false;  // the rest, too
  };

  void Start() override;
  void OnBackgroundClick() override { GiveRewards(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 private:
  void GiveRewards();
  Task<void> AnimGiveRewards();
  Task<void> ShowBoosterBox(const ProtoBoosterBox& box, SettledItems contents);
  static Task<void> ShowReward(BattlePass& pass, ItemAmount reward);

  bool is_handing_out = false;
};

}  // namespace game
