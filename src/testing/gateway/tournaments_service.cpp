/*
 * Plays the tournament servers from one shared map of tournaments, whose opponents get fixed
 * scores when a test announces them. The game's sync brings in metrics, closes what has run out,
 * and carries back the tournaments, the player's places and the rewards granted so far. Scores are
 * not stored for the player: they are worked out from the metrics whenever a ranking, table or
 * reward is needed. Rank is the base for places and tables alike, so a change to its order shifts
 * rewards and promotions too.
 */
#include "testing/gateway/tournaments_service.h"

#include <algorithm>

#include "common/g.h"
#include "competitions/tournaments/tmnt_extensions.h"
#include "records/net/tournament_calls.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

constexpr std::uint32_t STEP = 5;  // between the opponents' scores
constexpr std::uint32_t MOVE_UP = 3, MOVE_DOWN = 3;

// Needs G::self with its configuration in place. The constructor does not call this, so the
// service can be made earlier than that; medal scores, milestones and place rewards do.
ConfTmnt& Config() {
  return SettingsOf<ConfTmnt>(*G::self->conf, "@tmnt");
}

// Decides what the keys of a tournament's scores mean: club ids for these two types, player ids
// for the others. Announce, Rank, PlayerIdx and KnowsPlayer must agree on it.
bool ClubsCompete(EnumTmntType type) {
  return type == EnumTmntType::Clubs || type == EnumTmntType::BakeryMarathon;
}

}  // namespace

// The handlers hold this service's address, so it must stay in place for as long as the gateway
// can call them. Ratings of an id that was not announced are refused by a throw; early
// announcements are not in that map, so they are refused too.
TournamentsService::TournamentsService(Gateway& gateway) : gateway(gateway), clubs(gateway.Get<ClubsService>()) {
  gateway.On<RPC_TMNT_SYNC>([this](RPC_TMNT_SYNC& call) { Sync(call); });
  gateway.On<RPC_TMNT_GET_RATINGS>([this](RPC_TMNT_GET_RATINGS& call) {
    const auto found = tournaments.find(call.req.tmnt_id);
    if (found == tournaments.end()) throw Gateway::Refusal();
    call.rsp.ratings = Rate(found->second);
  });
  gateway.On<RPC_GET_CONTESTS_FOR_ANNOUNCEMENTS>(
      [this](RPC_GET_CONTESTS_FOR_ANNOUNCEMENTS& call) { call.rsp.contests = announcements; });
}

// Ids follow the map's size, so erasing a tournament could make a later one reuse an id. The
// reference stays good while others are added, as map nodes do not move.
TournamentsService::Tournament& TournamentsService::Announce(EnumTmntType type, std::uint32_t duration) {
  if (clubs.clubs.empty()) clubs.Populate();
  const auto id = std::uint32_t(tournaments.size()) + 1;
  Tournament& made = tournaments[id];
  made.info.id = id;
  made.info.type = type;
  made.info.status = EnumTmntStatus::Active;
  made.info.ctime = made.info.stime = made.info.srtime = gateway.now();
  made.info.ftime = made.info.stime + duration;
  for (const auto& [club_id, club] : clubs.clubs) {
    if (ClubsCompete(type)) {
      // The right side is evaluated before the new key is inserted, so the first club gets 0, the
      // second 5 and the third 10. The player's own club is among them and starts with its share.
      made.scores[club_id] = std::uint32_t(made.scores.size()) * STEP;
      continue;
    }
    // Members are taken club by club until eleven have a score. The first gets (0 + 1) * 5 = 5 and
    // the eleventh 55; the player is left out, since Rank adds that row from the metrics.
    for (const ClubMember& member : club.members)
      if (member.player_id != clubs.player_id && made.scores.size() < OPPONENTS)
        made.scores[member.player_id] =
            type == EnumTmntType::Chest ? 1 : std::uint32_t(made.scores.size() + 1) * STEP;  // cups add up
  }
  return made;
}

// Ids start at 101, apart from those of running tournaments as long as there are at most a hundred
// of these. The result points into a vector, so finish with it before announcing another.
TmntInfo& TournamentsService::AnnounceEarly(EnumTmntType type, std::uint32_t seconds_before) {
  TmntInfo& info = announcements.emplace_back();
  info.id = 100 + std::uint32_t(announcements.size());
  info.type = type;
  info.status = EnumTmntStatus::Incoming;
  info.stime = info.srtime = gateway.now() + seconds_before;
  return info;
}

// Pays by the ranking of this moment, and only if the player takes part. It does not look at the
// status, so a second call would pay again; Sync avoids that by ending active tournaments only.
void TournamentsService::End(Tournament& tournament) {
  tournament.info.status = EnumTmntStatus::Finished;
  tournament.info.ftime = tournament.info.frtime = gateway.now();
  if (KnowsPlayer(tournament)) Grant(tournament, RewardOf(tournament, PlayerIdx(tournament)), 0);
}

// The time is checked besides the status, because a tournament that has run out stays Active until
// a sync or a test ends it.
bool TournamentsService::Holds(EnumTmntType type) const {
  return std::ranges::any_of(tournaments, [&](const auto& known) {
    const TmntInfo& info = known.second.info;
    return info.type == type && info.status == EnumTmntStatus::Active && info.ftime > gateway.now();
  });
}

// The player takes part once a metric has been reported, even one worth no points. Where clubs
// compete, a club is needed as well, or there would be no row to rank.
bool TournamentsService::KnowsPlayer(const Tournament& tournament) const {
  return !tournament.metrics.empty() && (!ClubsCompete(tournament.info.type) || MyClub() != 0);
}

void TournamentsService::Sync(RPC_TMNT_SYNC& call) {
  // The order matters: metrics come in before anything is closed, so results sent with the sync
  // that ends a tournament still count. A metric with a known id replaces the earlier one, so
  // repeating a report adds nothing.
  for (const DataTmntMetric& metric : call.req.metrics)
    if (const auto known = tournaments.find(metric.tmnt_id);
        known != tournaments.end() && known->second.info.status == EnumTmntStatus::Active)
      known->second.metrics[metric.id] = metric;
  for (auto& [id, tournament] : tournaments)
    if (tournament.is_counted_at_once && tournament.info.status == EnumTmntStatus::Active &&
        tournament.info.ftime <= gateway.now())
      End(tournament);
  call.rsp.stamp = gateway.now();
  for (const auto& [id, tournament] : tournaments) {
    call.rsp.available.push_back(tournament.info);
    if (!KnowsPlayer(tournament)) continue;
    if (tournament.info.type == EnumTmntType::Chest) GrantMilestones(tournament);
    call.rsp.places.push_back(PlaceIn(tournament));
  }
  // Copied last, so that place rewards and milestones granted during this very call are included.
  // The list is sent whole each time.
  call.rsp.rewards = rewards;
}

// Scores

std::uint32_t TournamentsService::MyClub() const {
  // Zero stands for no club.
  const ClubsService::Club* const club = clubs.ClubOf(clubs.player_id);
  return club ? club->info.id : 0;
}

// A medal, a cup for each level, the longest streak, or what was counted.
std::uint32_t TournamentsService::PlayerScore(const Tournament& tournament) const {
  std::uint32_t score = 0;
  // Levels count once each whatever their number: metrics with levels 3, 0 and 7 make 2. The
  // marathon keeps its best value instead of a sum, so streaks of 4 and 6 make 6.
  for (const auto& [id, metric] : tournament.metrics) switch (tournament.info.type) {
      case EnumTmntType::Individual:
        score += TmntExtensions::GetMedalScore(Config().individual.scores, EnumTmntMedal(metric.value));
        break;
      case EnumTmntType::Clubs:
      case EnumTmntType::Chest: score += metric.level != 0; break;
      case EnumTmntType::BakeryMarathon: score = std::max(score, metric.value_extra1); break;
      default: score += metric.value;
    }
  return score;
}

// A competing club already has a row, and the player's points go on top: a club at 10 with 2 from
// the player has 12. A lone player has none, and gets one only after taking part.
TournamentsService::Scores TournamentsService::Rank(const Tournament& tournament) const {
  Scores ranked(tournament.scores.begin(), tournament.scores.end());
  const std::uint32_t me = ClubsCompete(tournament.info.type) ? MyClub() : clubs.player_id;
  const auto mine = std::ranges::find(ranked, me, &Scores::value_type::first);
  if (mine != ranked.end())
    mine->second += PlayerScore(tournament);
  else if (KnowsPlayer(tournament))
    ranked.emplace_back(me, PlayerScore(tournament));
  // Stable, so equal scores keep their order: ascending ids, with an appended player last. Against
  // opponents at 15, 10 and 5, a player with 10 comes third, at index 2.
  std::ranges::stable_sort(ranked, std::greater<>(), &Scores::value_type::second);
  return ranked;
}

// Counts from 0. Without a row for the player this is the number of rows, one past the last place,
// so callers check KnowsPlayer first.
std::uint32_t TournamentsService::PlayerIdx(const Tournament& tournament) const {
  const Scores ranked = Rank(tournament);
  const std::uint32_t me = ClubsCompete(tournament.info.type) ? MyClub() : clubs.player_id;
  return std::uint32_t(std::ranges::find(ranked, me, &Scores::value_type::first) - ranked.begin());
}

Poly<TmntPlace> TournamentsService::PlaceIn(const Tournament& tournament) const {
  // Takes the place by its concrete type, so that the Poly holds the derived record and not just
  // the common part.
  const auto make = [&]<class Place>(Place place) {
    place.info = tournament.info;
    place.place_idx = PlayerIdx(tournament);
    return Poly<TmntPlace>(place);
  };
  switch (tournament.info.type) {
    case EnumTmntType::Champs: return make(TmntPlaceChamps());
    case EnumTmntType::Clubs: return make(TmntPlaceClubs());
    case EnumTmntType::BakeryMarathon: return make(TmntPlaceBakeryMarathon());
    case EnumTmntType::Chest:
    case EnumTmntType::Gvnt: return make(TmntPlaceGvntGrowing());
    default: break;
  }
  TmntPlaceIndividual place;
  place.league = tournament.league;
  // Promotion is told only after the end, and for indexes 0 to 2.
  if (tournament.info.status == EnumTmntStatus::Finished && PlayerIdx(tournament) < MOVE_UP)
    place.promotion = EnumTmntPromotion::Up;
  return make(place);
}

// Tables

Poly<TmntRatings> TournamentsService::Rate(const Tournament& tournament) const {
  const auto players = [&]<class Table>(Table table) {
    table.items = PlayerRows(tournament);
    return Poly<TmntRatings>(table);
  };
  const auto of_clubs = [&]<class Table>(Table table) {
    table.clubs = ClubRows(tournament);
    table.team = TeamRows(tournament);
    return Poly<TmntRatings>(table);
  };
  switch (tournament.info.type) {
    case EnumTmntType::Champs: return players(TmntRatingsChamps());
    case EnumTmntType::Gvnt: return players(TmntRatingsGvntGrowing());
    case EnumTmntType::RainbowRush: return players(TmntRatingsRainbowRush());
    case EnumTmntType::Clubs: return of_clubs(TmntRatingsClubs());
    case EnumTmntType::BakeryMarathon: return of_clubs(TmntRatingsBakeryMarathon());
    case EnumTmntType::Chest: {
      TmntRatingsChest table;
      table.cups_collected = Cups(tournament);
      const auto& milestones = Config().chest.milestones;
      // Takes the first milestone still out of reach, which expects them in rising order. With
      // milestones at 10 and 20, 10 cups show the second, as the first is then reached; 25 cups
      // keep showing the last.
      const auto next = std::ranges::find_if(
          milestones, [&](const auto& milestone) { return milestone.cups_required > table.cups_collected; });
      if (!milestones.empty()) table.milestone = next == milestones.end() ? milestones.back() : *next;
      table.members = TeamRows(tournament);
      return Poly<TmntRatings>(table);
    }
    default: {
      TmntRatingsIndividual table;
      table.league_id = tournament.league;
      return players(table);
    }
  }
}

std::vector<TmntRatingsCommonItem> TournamentsService::PlayerRows(const Tournament& tournament) const {
  std::vector<TmntRatingsCommonItem> rows;
  const Scores ranked = Rank(tournament);
  for (const auto& [player, score] : ranked) {
    // Read before the row is added, so it is this row's index from 0.
    const auto place = std::uint32_t(rows.size());
    TmntRatingsCommonItem& row = rows.emplace_back();
    row.player_id = player;
    row.score = score;
    row.reward = RewardOf(tournament, place);
    if (place < MOVE_UP) row.promotion = EnumTmntPromotion::Up;
    // With twelve rows, indexes 9, 10 and 11 go down, as 9 + 3 reaches 12. In a table too short
    // for both groups, this later line wins over Up.
    if (place + MOVE_DOWN >= ranked.size()) row.promotion = EnumTmntPromotion::Down;
    if (score != 0) {
      TmntScoreHistory& step = row.score_history.emplace_back();
      step.score = score;
      step.ctime = score;  // a point a second
    }
    const ClubsService::Club* const club = clubs.ClubOf(player);
    if (!club) continue;
    row.name = std::ranges::find(club->members, player, &ClubMember::player_id)->name;
    row.club_id = club->info.id;
    row.club_name = club->info.name;
    row.club_flag = club->info.flag;
  }
  return rows;
}

std::vector<TmntRatingsClubsItem> TournamentsService::ClubRows(const Tournament& tournament) const {
  std::vector<TmntRatingsClubsItem> rows;
  for (const auto& [club_id, score] : Rank(tournament)) {
    const auto found = clubs.clubs.find(club_id);
    // A skipped club takes no place, since places count the rows made: the next club moves up and
    // gets the reward of that place.
    if (found == clubs.clubs.end()) continue;  // dissolved meanwhile
    const ClubInfo& club = found->second.info;
    const auto place = std::uint32_t(rows.size());
    TmntRatingsClubsItem& row = rows.emplace_back();
    row.club_id = club_id;
    row.club_name = club.name;
    row.club_flag = club.flag;
    row.club_members = std::uint8_t(club.members);
    row.score = score;
    row.reward = RewardOf(tournament, place);
  }
  return rows;
}

// TeamRows of competing clubs credit the other members with nothing: only the player has won something.
std::vector<TmntRatingsClubsTeamMember> TournamentsService::TeamRows(const Tournament& tournament) const {
  std::vector<TmntRatingsClubsTeamMember> rows;
  const ClubsService::Club* const club = clubs.ClubOf(clubs.player_id);
  // Without a club there is no team, and so Cups gives 0.
  if (!club) return rows;
  for (const ClubMember& member : club->members) {
    // In a chest tournament the mates' scores lie here under their player ids. A mate beyond the
    // eleven opponents has none and shows 0.
    const auto score = tournament.scores.find(member.player_id);
    TmntRatingsClubsTeamMember& row = rows.emplace_back();
    row.player_id = member.player_id;
    row.name = member.name;
    row.score = member.player_id == clubs.player_id ? PlayerScore(tournament)
                : score == tournament.scores.end()  ? 0
                                                    : score->second;
  }
  std::ranges::stable_sort(rows, std::greater<>(), &TmntRatingsClubsTeamMember::score);
  return rows;
}

// Adds up the whole team: a player with 3 cups and four mates with 1 each make 7.
std::uint32_t TournamentsService::Cups(const Tournament& tournament) const {
  std::uint32_t cups = 0;
  for (const TmntRatingsClubsTeamMember& member : TeamRows(tournament)) cups += member.score;
  return cups;
}

// Rewards

std::vector<ItemAmount> TournamentsService::RewardOf(const Tournament& tournament, std::uint32_t place_idx) const {
  // An individual place serves as the carrier of league and index for every type. No configured
  // reward gives an empty list, which Grant turns into no rows.
  TmntPlaceIndividual place;
  place.league = tournament.league;
  place.place_idx = place_idx;
  const auto* const items = TmntExtensions::FindPlaceReward(tournament.info.type, place, Config());
  return items ? *items : std::vector<ItemAmount>();
}

void TournamentsService::Grant(const Tournament& tournament, const std::vector<ItemAmount>& items,
                               std::uint32_t milestone_id) {
  for (const ItemAmount& item : items) {
    DataTmntReward& row = rewards.emplace_back();
    row.player_id = clubs.player_id;
    // Taken after the row is added, so ids count from 1 across all tournaments. Each item has its
    // own row.
    row.id = std::uint32_t(rewards.size());
    row.tmnt_id = tournament.info.id;
    row.proto_id = item.proto_id;
    row.amount = std::uint32_t(item.amount);
    row.milestone_id = milestone_id;
  }
}

void TournamentsService::GrantMilestones(const Tournament& tournament) {
  for (const ConfTmntChestMilestone& milestone : Config().chest.milestones) {
    // The rows already granted are the only memory of a reached milestone, which keeps repeated
    // syncs from paying twice. Place rewards carry milestone id 0, so a milestone's own id must
    // differ from it.
    const bool is_granted = std::ranges::any_of(rewards, [&](const DataTmntReward& row) {
      return row.tmnt_id == tournament.info.id && row.milestone_id == milestone.id;
    });
    if (!is_granted && milestone.cups_required <= Cups(tournament)) Grant(tournament, milestone.rewards, milestone.id);
  }
}

}  // namespace game
