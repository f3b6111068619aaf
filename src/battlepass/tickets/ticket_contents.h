// TicketContents counts what the first steps of a season's golden row give, and what its ticket is good for.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "common/settled_items.h"

namespace game {

class BattlePass;
struct ProtoBattlePass;

class TicketContents {
 public:
  TicketContents(const BattlePass& pass, std::size_t steps);

  std::int64_t GetAmountBoosters() const;
  std::int64_t GetAmountBoxs() const;
  std::int64_t GetAmountRewardsByProtoId(std::uint32_t item_id) const;
  std::string GetTimeEndlessBoosters() const;  // empty: there are none
  std::string GetDecorIcon() const;            // of the season's last decor; empty: these steps don't give it

  // The most lives that the player can have.
  struct Lives {
    std::int64_t usual, with_ticket;
  };
  static Lives GetLives(const ProtoBattlePass& season);
  static std::string GetTimeOfLentBoosters(const ProtoBattlePass& season);  // such as "1 hour"; empty: it lends none
  static bool HasUniqueBooster(const ProtoBattlePass& season);              // the one that brings more moves
  static bool EndsWaitForRewards(const ProtoBattlePass& season);
  static bool EndsWaitForTasks(const ProtoBattlePass& season);
  static bool TreatsTheClub();  // a game without a server has none

 private:
  template <class Record>
  std::int64_t Count() const;

  SettledItems items;
  std::uint32_t decor = 0;
};

std::string OnDark(const std::string& text);  // with colours for a dark ground

}  // namespace game
