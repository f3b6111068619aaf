// SeasonClubPresents gives a present to the whole club of a player who buys the season's golden ticket.
#pragma once

#include <cstdint>
#include <vector>

#include "clubs/club_presents.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"

namespace game {

class BattlePass;
class BattlePassHub;

class SeasonClubPresents final : public Object, public IClubPresents {
 public:
  explicit SeasonClubPresents(BattlePassHub& hub);

  std::optional<PresentNews> NewsOf(const DataClubGiftHistory& present) const override;
  std::optional<EnumClubGiftType> TypeOf(const PresentNews& news) const override;
  void Claim(const PresentNews& news, ClubGifts& mail) override;

 private:
  Task<void> OnBillingPurchase(std::vector<std::uint32_t> bought);
  void ScheduleBattlePassClubGiftForVip(const BattlePass& pass);
  const BattlePass* FindPass(const PresentNews& news) const;  // none that is over

  BattlePassHub& hub;
  Subscription purchases;
};

}  // namespace game
