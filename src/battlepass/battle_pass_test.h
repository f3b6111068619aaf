// What the tests of seasons share.
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "progression/rewards/reward_utils.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "records/shop/shop.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"

namespace game {

// Early and late differ only in when the test buys the ticket; what is promised is the same for
// both.
enum class Ticket { None, FromTheStart, Late };

struct SeasonCase {
  const char* season;
  Ticket ticket;
  int taps;  // rewards that are claimed by hand; the others are left to the ending
  bool kills = false;
  bool ends_while_open = false;
};

// Inline, so that several test files can include it. It stands in the namespace of SeasonCase,
// where GoogleTest looks for it when it prints a parameter.
inline void PrintTo(const SeasonCase& of, std::ostream* out) {
  *out << of.season
       << (of.ticket == Ticket::None   ? ""
           : of.ticket == Ticket::Late ? ", ticket late"
                                       : ", ticket")
       << (of.kills ? ", killed" : "") << (of.ends_while_open ? ", ends while open" : "");
}

// A game in which the given season has just begun. A test calls EarnAll before ClaimNext, since
// rewards unlock only for medals that are in the inventory.
class SeasonGame {
 public:
  explicit SeasonGame(const SeasonCase& of)
      : of(of), game({.level = 26, .knows_everything = true, .has_battle_pass = true}) {
    game.ComeHome();
    RunSeason(of.season);
  }

  // Do not keep the reference across Restart, Kill or End; call this again instead.
  BattlePass& pass() const { return *G::self->battle_pass_hub->FindAvailableByProtoId(Configs::ID(of.season)); }
  BattlePassPartRewards& track() const { return pass().GetProgress().rewards; }

  // Counts the regular row only. Calling it twice adds the medals twice.
  void EarnAll() {
    std::int64_t medals = 0;
    for (const BattlePassReward& reward : track().regular_rewards) medals += reward.price.amount;
    game.inventory().Add(track().GetMedalProtoId(), medals);
  }
  // BuyTicket buys it from the track, in the simulated store.
  void BuyTicket() {
    OpenTrack();
    game.Press("buy_queen_card/green_btn");
    game.Press("btn_green");
    EXPECT_TRUE(game.StepUntil([this] { return track().IsVip(); }, 30));
    game.ComeHome();
  }

  // OpenTrack waits until all that the medals buy has been shown.
  void OpenTrack() {
    // Safe to call with the track open, as ClaimNext and End do without asking.
    if (!pass().IsMainUIOpened()) pass().OpenMainUI();
    game.Await<UIBattlePassMainBase>();
    game.StepUntil([this] { return !track().HasRewardsReadyToUnlock(track().GetMedalAmount(), G::GetTimeStamp()); },
                   60);
    game.Step(1);
    game.StepUntil([] { return UI::input_enabled(); }, 60);
  }

  // ClaimNext taps the reward's button, to which the track is scrolled. The player looks at what it brings, unless the
  // game is killed.
  void ClaimNext() {
    OpenTrack();
    for (auto* row : {&track().regular_rewards, &track().vip_rewards}) {
      for (const BattlePassReward& reward : *row) {
        // Rewards that are given without a tap and chests that open again are not for the player's
        // finger here, so they are passed over.
        const bool has_button = reward.IsUnlocked() && !reward.is_auto && !reward.reopen;
        if (!has_button || (reward.is_vip && !track().IsVip()) || reward.GetTimeLeft(G::GetTimeStamp()) != 0) continue;
        UI::Find<UIBattlePassMainBase>()->ScrollToReward(std::uint32_t(reward.index), 0);
        game.Step(0.5f);
        game.Press("card_" + std::to_string(reward.index) + (reward.is_vip ? "/plate_paid" : "/plate_free") +
                   "/green_btn");
        // What the tap brought must then be found again by the restarted game, which is why the
        // way home follows in both cases.
        if (of.kills) game.Kill();
        return game.ComeHome();
      }
    }
    FAIL() << "nothing to claim";
  }

  // Either ends the season under the open track, or restarts the game with the season's duration.
  // Both then wait for the ending, which hands over what was not claimed.
  void End() {
    if (of.ends_while_open) {
      OpenTrack();
      DataGame state;
      G::self->battle_pass_hub->Save(state);
      for (DataBattlePass& own : state.battle_pass) own.ftime = G::GetTimeStamp() - 1;
      // Loading may replace the season, so the line after it asks pass() again.
      G::self->battle_pass_hub->Load(state);
      pass().Info.ftime = G::GetTimeStamp() - 1;
    } else {
      game.Restart(pass().GetProto()->duration);
    }
    SeeTheEnd();
  }
  void SeeTheEnd() {
    // At most 20 rounds of 2 seconds and a way home, then a failure if the ending has not been
    // seen.
    for (int i = 0; i < 20 && !pass().GetProgress().HasSeenOutro(); ++i) {
      game.Step(2);
      game.ComeHome();
    }
    EXPECT_TRUE(pass().GetProgress().HasSeenOutro());
  }

  // Promised returns all that the rows give, boxes opened.
  std::map<std::uint32_t, std::int64_t> Promised() const {
    std::map<std::uint32_t, std::int64_t> items;
    const auto add = [&](const std::vector<BattlePassReward>& row) {
      for (const BattlePassReward& reward : row) {
        if (reward.reopen) continue;
        const ItemAmount item = reward.item();
        if (const auto* box = G::self->conf->Find<ProtoBoosterBox>(item.proto_id))
          for (const ItemAmount& one : RewardUtils::GetAllUniqueItems(box->reward)) items[one.proto_id] += one.amount;
        else if (!G::self->conf->Find<ProtoTimedBoosterItem>(item.proto_id) &&
                 EnumStock(item.proto_id) != EnumStock::COLLECTION_CARD)  // they are turned over
          items[item.proto_id] += item.amount;
      }
    };
    add(track().regular_rewards);
    if (of.ticket == Ticket::None) return items;
    add(track().vip_rewards);
    for (const ItemAmount& item : G::self->conf->Get<ProtoTicket>(track().GetVipProtoId()).rewards)
      items[item.proto_id] += item.proto_id == std::uint32_t(EnumStock::M3_LIFE_MAX) ? 0 : item.amount;  // that is lent
    return items;
  }

  const SeasonCase of;
  PlayedGame game;
};

// Searches the golden rows of all tracks for the item and returns the condition attached to it.
// The search does not stop at a match, so with several the last one counts; without one, the
// condition is a default one.
inline ConfVEXA FindCondition(Configs& configs, const char* item) {
  ConfVEXA condition;
  configs.Foreach<ProtoBattlePassPartRewards>([&](const ProtoBattlePassPartRewards& track) {
    for (const ProtoBattlePassRewardForMedals& reward : track.vip)
      for (const ItemAmount& one : reward.item)
        if (one.proto_id == Configs::ID(item)) condition = one.condition;
  });
  return condition;
}

}  // namespace game
