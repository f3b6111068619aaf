/*
 * Checks the battle passes of the seasons: their rows of rewards, tasks, presents to clubs, and
 * whether the parts of a season fit together. CheckTrack, CheckTasks and CheckPresent each look at
 * one record by itself. CheckSeason then collects a season's parts through PartsOf and compares
 * the medals they give with the prices of the rewards. CheckSeasons runs them all, and at the end
 * holds the list of individual seasons against the flag in each season.
 */
#include <algorithm>

#include "core/text/format.h"
#include "records/battlepass/battle_pass.h"
#include "records/match3/boosters.h"
#include "records/progression/global_quests.h"
#include "records/progression/items.h"
#include "records/shared/player_avatars.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

using Rewards = std::vector<ProtoBattlePassRewardForMedals>;

// PartsOf lists the season's parts of one kind.
template <class Part>
std::vector<const Part*> PartsOf(const ProtoBattlePass& season, Configs& content) {
  std::vector<const Part*> parts;
  // Find gives null for an id whose record isn't of this kind, so the parts of other kinds drop
  // out here. The order of season.parts is kept.
  for (const std::uint32_t id : season.parts)
    if (const auto* part = content.Find<Part>(id)) parts.push_back(part);
  return parts;
}

// The first reward may be a gift, and who has the ticket may get any number of them at once. Only the chest behind both
// rows opens again, and takes medals each time.
void CheckTrack(const ProtoBattlePassPartRewards& track, const Refuse& refuse) {
  const Rewards &regular = track.regular, &vip = track.vip;
  // With absolute prices an amount of 0 is accepted, and an additional vip reward doesn't count as
  // a chest.
  const bool is_sum = track.version == EnumBattlePassRewardsPartVersion::ABSOLUTE_PRICE;
  // With 30 regular rewards, vip may have none, 30 or 31. The one more is the place of the chest.
  if (!vip.empty() && vip.size() != regular.size() && vip.size() != regular.size() + 1)
    refuse(track,
           Format("has {0} vip rewards, and needs {1} or {2}", {vip.size(), regular.size(), regular.size() + 1}));
  // The loop starts at 1 because the first reward may be free. The number in the message counts
  // from 0 as well.
  for (std::size_t i = 1; i < regular.size(); ++i)
    if (regular[i].price.proto_id == 0 || (!is_sum && regular[i].price.amount == 0))
      refuse(track, Format("needs regular[{0}].price", {i}));
  // If this is true, vip has at least one entry, which the calls of back() below depend on.
  const bool has_chest = vip.size() > regular.size() && !is_sum;
  const auto opening_again = std::ranges::count(regular, true, &ProtoBattlePassRewardForMedals::reopen) +
                             std::ranges::count(vip, true, &ProtoBattlePassRewardForMedals::reopen);
  // The bool counts as 0 or 1, so this allows one reopening reward if it is the chest, and none
  // otherwise. If the chest and one regular reward reopen, 2 > 1 refuses the track.
  if (opening_again > (has_chest && vip.back().reopen))
    refuse(track, "has a reward that reopens, and is no chest behind the others");
  // Prices in the vip row aren't checked above. A chest that reopens for 0 medals could be opened
  // without end.
  if (has_chest && vip.back().reopen && vip.back().price.amount == 0)
    refuse(track, "needs a price for the chest that reopens");
}

// The tab of tasks promises new ones to who has done them.
void CheckTasks(const ProtoBattlePassPartQuests& part, Configs& content, const Refuse& refuse) {
  for (const ConfBattlePassQuestSlot* slot : {&part.quest_daily, &part.quest_permanent}) {
    const auto* const quest = content.Find<ConfGlobalQuest>(slot->quest_id);
    // A quest comes again if it has an interval, or if it both starts by itself and can be
    // restarted. One of these two flags alone isn't enough.
    if (quest && quest->regen_interval == 0 && !(quest->auto_start && quest->can_be_restarted))
      refuse(part, "has " + quest->strid + ", which never comes again");
  }
}

// The window of a present to the club shows nothing but its picture.
void CheckPresent(const ProtoBattlePassClubGift& present, Configs& content, const Refuse& refuse) {
  // The same id is looked up among several kinds of records, since a present may be any of them. A
  // picture from a decor or an avatar makes up for a missing item icon, but not for a booster's
  // missing showcase_icon.
  const auto* const booster = content.Find<M3ConfBooster>(present.proto_id);
  const auto* const item = content.Find<ProtoItem>(present.proto_id);
  const bool has_own_picture =
      content.Find<ProtoFestiveDecor>(present.proto_id) || content.Find<ProtoGvntPlayerAvatar>(present.proto_id);
  if ((booster && booster->showcase_icon.empty()) || (item && item->icon.empty() && !has_own_picture))
    refuse(present, "gives " + NameIn(content)(present.proto_id) + ", which has no picture");
}

void CheckSeason(const ProtoBattlePass& season, Configs& content, const Refuse& refuse) {
  if (season.offer_golden_ticket != 0 && season.golden_ticket_info.ui_class.empty())
    refuse(season, "sells a ticket, and needs golden_ticket_info");
  if (season.is_individual && season.duration == 0 && season.min_duration == 0) refuse(season, "needs duration");
  const auto tracks = PartsOf<ProtoBattlePassPartRewards>(season, content);
  if (tracks.empty()) return;  // it lasts, and gives nothing
  if (season.main_ui.ui_class.empty()) refuse(season, "has rewards, and needs main_ui");
  // The checks below read only tracks[0], so they would say nothing about a second track.
  if (tracks.size() > 1) return refuse(season, "has more than one ProtoBattlePassPartRewards among its parts");
  std::vector<std::uint32_t> medals;
  // There is one entry for each part, with repeats kept. The comparison below depends on that.
  for (const auto* part : PartsOf<ProtoBattlePassPartMedalsForLevels>(season, content))
    medals.push_back(part->currency);
  for (const auto* part : PartsOf<ProtoBattlePassPartQuests>(season, content)) medals.push_back(part->currency);
  if (medals.empty()) refuse(season, "needs a part that gives medals");
  for (const Rewards* row : {&tracks[0]->regular, &tracks[0]->vip})
    for (const ProtoBattlePassRewardForMedals& reward : *row)
      if (reward.price.proto_id != 0 && std::ranges::count(medals, reward.price.proto_id) != std::ssize(medals))
        return refuse(season, "gives other medals than its rewards cost");
}

}  // namespace

void CheckSeasons(Configs& content, const Refuse& refuse) {
  content.Foreach<ProtoBattlePassPartRewards>([&](const auto& track) { CheckTrack(track, refuse); });
  content.Foreach<ProtoBattlePassPartQuests>([&](const auto& part) { CheckTasks(part, content, refuse); });
  content.Foreach<ProtoBattlePassClubGift>([&](const auto& present) { CheckPresent(present, content, refuse); });
  content.Foreach<ProtoBattlePass>([&](const ProtoBattlePass& season) { CheckSeason(season, content, refuse); });
  content.Foreach<ConfSeasons>([&](const ConfSeasons& record) {
    for (const std::uint32_t id : record.individual)
      if (const auto* season = content.Find<ProtoBattlePass>(id); season && !season->is_individual)
        refuse(*season, "needs is_individual, since " + record.strid + " lists it");
  });
}

}  // namespace game
