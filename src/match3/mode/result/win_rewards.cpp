#include "match3/mode/result/win_rewards.h"

#include <algorithm>
#include <initializer_list>

#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/text/format.h"
#include "events/mahjong/gvnt_mahjong.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "records/battlepass/battle_pass.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/item_pictures.h"

namespace game {
namespace {

using WinItem = WinRewards::WinRewardItem;

WinItem Won(const char* icon, std::int64_t amount) {
  return {std::string("icons/you_won_screen_icons/") + icon, std::uint32_t(amount)};
}

WinItem FirstWon(std::initializer_list<WinItem> items) {
  for (const WinItem& item : items)
    if (!item.is_empty()) return item;
  return {};
}

WinItem WonInRace(const M3GameSession& game, const LevelSequence& levels) {
  const auto* tmnt = levels.CanBeUsedInTmnt() ? game.FindLastAttachedTmnt<TmntRainbowRush>() : nullptr;
  const RainbowRush* rush = levels.CanBeUsedInRainbowRush() ? game.FindLastAttachedRainbowRush() : nullptr;
  const Regatta* regatta = levels.CanBeUsedInRegatta() ? game.FindLastAttachedRegatta() : nullptr;
  const Race* race = levels.CanBeUsedInDerby() ? G::self->derby_hub->FindActiveRace() : nullptr;
  return FirstWon({Won("rainbow_rush_yws", tmnt && tmnt->IsStarted() ? tmnt->last_score() : 0),
                   Won("rainbow_rush_yws", rush && rush->IsStarted() && !rush->IsCompleted() ? rush->last_score() : 0),
                   Won("royal_regatta_yws", regatta && regatta->IsJoinedRound() ? regatta->my_last_claimed_score : 0),
                   Won("race_yws", race != nullptr)});
}

// A live event's boxes are shown by the picture of the smallest one, and counted. Mahjong counts the turns in its boxes
// instead.
WinItem WonInLiveEvent(const M3GameSession& game, const LevelSequence& levels) {
  const auto* event = levels.CanBeUsedInGvnt() ? game.FindLastAttachedGvnt<GvntWinStreaksRewards>() : nullptr;
  if (!event || !event->IsReadyToReward()) return {};
  const std::uint32_t streak = std::min(event->GetLastProgress(), event->GetMaxProgress());
  const ItemAmount won = event->PickMainReward(game.GetDifficulty(), streak);
  if (won.amount == 0) return {};
  Configs& configs = *G::self->conf;
  const ItemAmount first = event->PickMainReward(game.GetDifficulty(), 0);
  const std::uint32_t pictured = first.amount == 0 ? won.proto_id : first.proto_id;
  const auto* const box = configs.Find<ProtoMysteryBox>(pictured);
  return {box && !box->yws_icon.empty() ? box->yws_icon : GetRewardIcon(configs, IInventory::MakeItem(pictured, 1)),
          dynamic_cast<const GvntMahjong*>(event) ? event->GetAmountRewardPopup() : std::uint32_t(won.amount)};
}

WinItem WonInBattlePass(const M3GameSession& game, const LevelSequence& levels) {
  const BattlePass* pass = levels.CanBeUsedInBattlePass() ? FindLastAttachedBattlePass(game) : nullptr;
  if (!pass) return {};
  const ProtoBattlePass& proto = *pass->GetProto();
  return {proto.medal_yws.empty() ? proto.medal_path : proto.medal_yws, pass->pending_displayed_score};
}

WinItem WonInTournament(const M3GameSession& game, const LevelSequence& levels) {
  if (!levels.CanBeUsedInTmnt()) return {};
  const auto* individual = game.FindLastAttachedTmnt<TmntIndividual>();
  const auto* bugz = game.FindLastAttachedTmnt<TmntBugz>();
  return FirstWon({Won("assembly_yws", individual ? individual->last_score : 0),
                   Won("tournament_yws", game.FindLastAttachedTmnt<TmntClubs>() != nullptr),
                   Won("garden_walk_yws", bugz ? bugz->last_score : 0),
                   Won("cache_yws", game.FindLastAttachedTmnt<TmntChest>() != nullptr),
                   Won("bakery_marathon_yws", game.FindLastAttachedTmnt<TmntBakeryMarathon>() != nullptr)});
}

}  // namespace

void WinRewards::Show(Place counters, const M3GameSession& game) {
  for (int i = 0; i < counters->ChildCount(); ++i) counters->Child(i).SetActive(false);
  counters["coin_counter_anchor"].Show();
  int number = 0;
  for (const auto won : {WonInRace, WonInLiveEvent, WonInBattlePass, WonInTournament}) {
    const WinItem item = won(game, *game.GetLevelSequence());
    if (item.is_empty()) continue;
    const Place slot = counters[Format("counter_anchor_0{0}", {++number})];
    slot.Show();
    slot["counter_anim/text_counter"].Write(std::to_string(item.amount));
    slot["counter_anim/counter"].Draw(item.icon, SpriteFit::PreserveHeight);
  }
}

}  // namespace game
