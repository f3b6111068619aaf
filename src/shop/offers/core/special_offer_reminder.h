// SpecialOfferReminder opens the windows of running offers again: each offer's at most once in each run of the game,
// only one between two levels, and none that has come by itself in the same run.
#pragma once

#include <cstdint>
#include <vector>

#include "save/persistent.h"

namespace game {

class SpecialOffer;

struct RemindSpecialOffer {
  bool OnRemind() const;  // false: its window can't be shown now

  SpecialOffer* special_offer;
  bool force;  // it comes before the others
};

class SpecialOfferReminder final : public IPersistent {
 public:
  void AddRemind(SpecialOffer& offer, bool force) { reminds.push_back({&offer, force}); }
  void Forget() { reminds.clear(); }  // the offers go
  bool CheckReminds();                // whether a window was opened

  // An offer pauses itself when its window opens.
  void MakePauseOnSession(std::uint32_t offer_id);
  bool CheckPauseOnSession(std::uint32_t offer_id) const;  // whether it may remind

  void Load(DataGame& state) override;  // a new run begins
  void Save(DataGame&) override {}

 private:
  static bool TryRemind(const RemindSpecialOffer& remind);

  std::vector<RemindSpecialOffer> reminds;
};

}  // namespace game
