/*
 * Gathers what the golden row of a season gives and answers questions about it for the windows
 * that advertise the ticket. The constructor copies the rewards of the first steps into items and
 * settles decor; the counting methods then only read these two. The static methods don't need such
 * a list: they look into the season's ticket, its rewards part or its quests part, and answer with
 * zero, empty or false when that is absent.
 */
#include "battlepass/tickets/ticket_contents.h"

#include <ranges>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_progress.h"
#include "clubs/clubs_hub.h"
#include "common/fmt.h"
#include "common/g.h"
#include "core/text/text.h"
#include "progression/global_quests/global_quest.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/match3/boosters.h"
#include "records/progression/rewards.h"
#include "records/progression/stock_enums.h"
#include "records/shop/shop.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {

TicketContents::TicketContents(const BattlePass& pass, std::size_t steps) {
  const auto* track = BattlePassExtensions::GetPart<ProtoBattlePassPartRewards>(*pass.GetProto(), *G::self->conf);
  // Without a rewards part items stays empty and decor 0, so the counts are 0 and the texts empty.
  if (!track) return;
  // The view ends with the row, so steps may be larger than the number of rewards.
  for (const BattlePassReward& reward : pass.GetProgress().rewards.vip_rewards | std::views::take(steps)) {
    const ItemAmount item = reward.shown_item();
    items.emplace_back(item.proto_id, item.amount);
  }
  if (track->decors.empty()) return;
  const std::uint32_t last = track->decors.back().proto_id;
  // Taking the whole row always gives the last decor. With a row of 30, 30 steps are enough, while
  // 10 give it only if it is among the items just collected, so the loop has to run first.
  if (steps >= track->vip.size() || GetAmountRewardsByProtoId(last) > 0) decor = last;
}

template <class Record>
std::int64_t TicketContents::Count() const {
  // Amounts are summed, not entries: 3 of one booster and 2 of another make 5. An id that isn't
  // found as a Record adds nothing.
  std::int64_t total = 0;
  for (const ItemAmount& item : items)
    if (G::self->conf->Find<Record>(item.proto_id)) total += item.amount;
  return total;
}

std::int64_t TicketContents::GetAmountBoosters() const {
  return Count<M3ConfBooster>();
}

std::int64_t TicketContents::GetAmountBoxs() const {
  return Count<ProtoBoosterBox>();
}

std::int64_t TicketContents::GetAmountRewardsByProtoId(std::uint32_t item_id) const {
  std::int64_t total = 0;
  for (const ItemAmount& item : items)
    if (item.proto_id == item_id) total += item.amount;
  return total;
}

std::string TicketContents::GetTimeEndlessBoosters() const {
  std::uint32_t seconds = 0;
  for (const ItemAmount& item : items)
    if (const ConfBase* record = UIRewardUtils::GetConf(item))
      seconds += UIRewardUtils::GetDuration(*record, item).value_or(0);
  return seconds == 0 ? "" : fmt::FmtIntervalHuman(seconds, {.short_time = true});
}

std::string TicketContents::GetDecorIcon() const {
  return decor == 0 ? "" : UIRewardUtils::GetIcon(decor, false);
}

TicketContents::Lives TicketContents::GetLives(const ProtoBattlePass& season) {
  const std::int64_t usual = G::self->player_lives->default_max_value();
  const ProtoTicket* ticket = BattlePassExtensions::FindTicket(season);
  const std::int64_t more =
      ticket ? BattlePassExtensions::GetAmountRewards(*ticket, std::uint32_t(EnumStock::M3_LIFE_MAX)) : 0;
  // A usual maximum of 5 and a ticket with 3 give {5, 8}. Without a ticket both numbers are equal,
  // which callers can take as no gain.
  return {usual, usual + more};
}

std::string TicketContents::GetTimeOfLentBoosters(const ProtoBattlePass& season) {
  const ProtoTicket* ticket = BattlePassExtensions::FindTicket(season);
  if (!ticket) return {};
  // The first reward of this kind decides the text; later ones are not added to it.
  for (const ItemAmount& item : ticket->rewards)
    if (const auto* lent = G::self->conf->Find<ProtoInfinityStock>(item.proto_id))
      return fmt::FmtIntervalApprox(UIRewardUtils::GetDuration(*lent, item).value_or(0));
  return {};
}

bool TicketContents::HasUniqueBooster(const ProtoBattlePass& season) {
  const ProtoTicket* ticket = BattlePassExtensions::FindTicket(season);
  return ticket &&
         BattlePassExtensions::GetAmountRewards(*ticket, std::uint32_t(EnumStock::M3_BOOSTER_BONUS_MOVES)) > 0;
}

bool TicketContents::EndsWaitForRewards(const ProtoBattlePass& season) {
  const auto* track = BattlePassExtensions::GetPart<ProtoBattlePassPartRewards>(season, *G::self->conf);
  return track && track->unlock_time != 0 && track->version != EnumBattlePassRewardsPartVersion::ABSOLUTE_PRICE;
}

bool TicketContents::EndsWaitForTasks(const ProtoBattlePass& season) {
  const auto* tasks = BattlePassExtensions::GetPart<ProtoBattlePassPartQuests>(season, *G::self->conf);
  const GlobalQuest* quest =
      tasks ? BattlePassExtensions::GetQuest(tasks->quest_permanent, *G::self->global_quests, false) : nullptr;
  // A null quest, whether the part or the quest itself is absent, counts as no wait.
  return quest && quest->conf.regen_interval != 0;
}

bool TicketContents::TreatsTheClub() {
  return G::self->clubs_hub->HasClubsToJoin();
}

std::string OnDark(const std::string& text) {
  return ReplaceAll(text, "#a9070a", "#FFDE00");
}

}  // namespace game
