// Clubs compete in win streaks: every won level bakes one more cupcake, a lost or abandoned one drops them all.
#pragma once

#include <cstdint>

#include "competitions/tournaments/tmnt_kinds.h"
#include "net/content/dlc_resolvers.h"

namespace game {

class TmntBakeryMarathon : public TmntForClubs, public IDLCDependent {
 public:
  TmntBakeryMarathon(TmntHub& its_hub, TmntInfo its_info, ClubsHub& clubs);

  bool IsAllowed() const override;
  BundleNames GetDLCDeps() const override { return {"event_bakery_marathon_prefabs", "ui_event_bakery_marathon"}; }
  void AttachToM3Meta(GameModeM3& meta) override;
  void DetachFromM3Meta(GameModeM3& meta) override;

  std::uint32_t GetWinStreak() const;
  std::uint32_t GetBestScore() const;
  std::uint32_t GetLastSeenBestScore() const;
  void SawBestScore();
  bool CheckWelcomeTutorial();  // whether it was started now

 private:
  void OnLevelFinished(std::uint32_t) override {}  // it follows the levels by itself
  void OnWin();
  void OnLoss();
  void Lose();

  Subscription on_level_event;
};

}  // namespace game
