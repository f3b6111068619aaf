/*
 * Simulates one tournament on the device, from a configuration and saved scores that are read from
 * the preferences as JSON. A sync turns the hub's new metrics into points, derives the player's
 * place from the sorted scores, grants rewards and then stores the data, in this order because
 * each step uses the one before. Ratings are built on request from the same scores. Init has to
 * supply the metric callbacks before the first sync that has a configuration.
 */
#include "competitions/tournaments/tmnt_schedule_demo.h"

#include <algorithm>
#include <string>

#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/partnership_features.h"
#include "competitions/tournaments/tmnt_extensions.h"
#include "core/text/format.h"
#include "engine/base/random.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/json.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "save/settings_of.h"

namespace game {
namespace {

template <class T>
std::optional<T> Read(const char* key) {
  const std::string text = Preferences::Get().GetString(key);
  T record;
  std::string error;
  // Empty text and JSON that cannot be read into the record both give nullopt, so the caller
  // chooses the default.
  if (text.empty() || !FromJson({T::TABLE, &record}, text, error)) return std::nullopt;
  return record;
}

std::size_t IndexOf(const std::vector<EntityScore>& scores, std::uint32_t id) {
  const auto found = std::ranges::find(scores, id, &EntityScore::entity_id);
  return found == scores.end() ? 0 : std::size_t(found - scores.begin());
}

}  // namespace

TmntScheduleDemo::TmntScheduleDemo(ConfTmnt& config, GetId get_player_id, GetId get_club_id)
    : config(config),
      get_current_player_id_cb(std::move(get_player_id)),
      get_current_player_club_id_cb(std::move(get_club_id)),
      conf(Read<ConfTmntDemo>(CONF_KEY)),
      data(Read<TmntDemoData>(DATA_KEY).value_or(TmntDemoData())) {
  PartnershipFeatures::tmnt_force_demo = conf.has_value();
}

void TmntScheduleDemo::Init(GetMetrics get_unsent_metrics, MarkMetrics mark_sent_metrics) {
  get_unsent_metrics_cb = std::move(get_unsent_metrics);
  mark_sent_metrics_cb = std::move(mark_sent_metrics);
}

Task<TmntSyncStatus> TmntScheduleDemo::Sync() {
  // The schedule may be destroyed while the coroutine waits for the next frame. The Ref is empty
  // then, and no member may be touched.
  const Ref<TmntScheduleDemo> self = this;
  co_await NextFrame{};
  if (!self) co_return TmntSyncStatus{};  // the game has begun anew
  TmntSyncStatus status{.success = true, .stamp = G::time_stamp()};
  if (!conf) co_return status;
  const TmntInfo info = status.available_tmnt.emplace_back(MakeInfo());
  const Metrics metrics = TakeNewMetrics();
  // Metrics are taken even when the tournament is over, so late ones are used up without earning
  // points.
  if (info.status == EnumTmntStatus::Active) Score(metrics);
  GiveRewards(*status.places.emplace_back(MakePlace(info)), status.rewards);
  // Stored after the rewards, so that the last reward id and the lists of what was given outlast a
  // restart and nothing is granted twice.
  Preferences::Get().SetString(DATA_KEY, ToJson({TmntDemoData::TABLE, &data}));
  co_return status;
}

TmntInfo TmntScheduleDemo::MakeInfo() const {
  const std::uint32_t finish = conf->stime + conf->duration;
  // With a start at 1000 and a duration of 600 the finish is 1600: at 1600 the tournament is still
  // active, at 1601 it is finished.
  const bool is_over = finish < G::time_stamp();
  TmntInfo info;
  info.id = conf->tmnt_id;
  info.type = conf->tmnt_type;
  info.status = is_over ? EnumTmntStatus::Finished : EnumTmntStatus::Active;
  info.stime = info.srtime = info.ctime = conf->stime;
  info.ftime = finish;
  info.frtime = is_over ? finish : 0;
  return info;
}

// The hub hands over a tournament's whole history with every new metric. Each earns its points once.
TmntScheduleDemo::Metrics TmntScheduleDemo::TakeNewMetrics() {
  Metrics metrics;
  get_unsent_metrics_cb(metrics);
  mark_sent_metrics_cb(metrics);
  std::uint32_t newest = 0;
  for (const DataTmntMetric& metric : metrics) newest = std::max(newest, metric.id);
  // With 5 as the last scored id, a list up to 7 leaves 6 and 7 to score. If the newest is only 2,
  // the ids have started over, so known becomes 0 and both 1 and 2 count. An empty list leaves the
  // stored id as it is.
  const std::uint32_t last = data.last_scored_metric_id, known = newest < last ? 0 : last;  // or they count anew
  if (newest != 0) data.last_scored_metric_id = newest;
  std::erase_if(metrics,
                [&](const DataTmntMetric& metric) { return metric.tmnt_id != conf->tmnt_id || metric.id <= known; });
  return metrics;
}

void TmntScheduleDemo::Score(const Metrics& metrics) {
  const std::uint32_t me = get_current_player_id_cb(), my_club = get_current_player_club_id_cb();
  if (!TmntExtensions::IsForClubs(conf->tmnt_type)) {
    for (const DataTmntMetric& metric : metrics) AddScore(data.players_scores, me, PointsOf(metric));
    return;
  }
  // For clubs a metric's value is a club id, and the latest metric names the club that scores.
  const std::uint32_t club = metrics.empty() ? 0 : metrics.back().value;
  for (const DataTmntMetric& metric : metrics) {
    // The condition becomes 1 or 0 points. With the values 7, 7 and 9, and a nonzero level in
    // each, club 9 gets one point and the two earlier metrics bring none. Zero points still create
    // an entry, so a club can be in the table before it has any score.
    const std::uint32_t points = metric.value == club && metric.level != 0;
    if (club == my_club) AddScore(data.players_scores, me, points);
    AddScore(data.clubs_scores, club, points);
  }
}

// For the individual type the value is a kind of medal, which the configuration turns into points;
// otherwise it is the points themselves.
std::uint32_t TmntScheduleDemo::PointsOf(const DataTmntMetric& metric) const {
  return conf->tmnt_type == EnumTmntType::Individual
             ? TmntExtensions::GetMedalScore(config.individual.scores, EnumTmntMedal(metric.value))
             : metric.value;
}

void TmntScheduleDemo::AddScore(std::vector<EntityScore>& scores, std::uint32_t id, std::uint32_t points) {
  auto entry = std::ranges::find(scores, id, &EntityScore::entity_id);
  if (entry == scores.end()) {
    scores.emplace_back().entity_id = id;
    entry = scores.end() - 1;
  }
  entry->score += points;
  // Stable sorting keeps whoever was ahead in front on a tie: with A at 10 and B rising from 8 to
  // 10, A stays first.
  std::ranges::stable_sort(scores, std::greater<>(), &EntityScore::score);
}

Poly<TmntPlace> TmntScheduleDemo::MakePlace(const TmntInfo& info) const {
  const auto make = [&]<class Place>(Place place, bool of_club) {
    place.info = info;
    place.place_idx = std::uint32_t(of_club ? IndexOf(data.clubs_scores, get_current_player_club_id_cb())
                                            : IndexOf(data.players_scores, get_current_player_id_cb()));
    return Poly<TmntPlace>(place);
  };
  switch (info.type) {
    case EnumTmntType::Champs: return make(TmntPlaceChamps(), false);
    case EnumTmntType::Clubs: return make(TmntPlaceClubs(), true);
    case EnumTmntType::Chest: return make(TmntPlaceGvntGrowing(), false);
    case EnumTmntType::BakeryMarathon: return make(TmntPlaceBakeryMarathon(), true);
    default: return make(TmntPlaceIndividual(), false);
  }
}

// Rewards

void TmntScheduleDemo::GiveRewards(const TmntPlace& place, std::vector<DataTmntReward>& rows) {
  // Milestones are paid while the tournament still runs, and have their own record of what was
  // given.
  if (place.info.type == EnumTmntType::Chest) return GiveMilestones(place.info, rows);
  if (place.info.status != EnumTmntStatus::Finished) return;
  if (std::ranges::count(data.tmnt_rewards_given, place.info.id)) return;
  // Noted before the lookup, so a place without a reward is settled as well and not looked up
  // again at the next sync.
  data.tmnt_rewards_given.push_back(place.info.id);
  if (const auto* items = TmntExtensions::FindPlaceReward(place.info.type, place, config))
    AddRows(place.info, *items, 0, rows);
}

void TmntScheduleDemo::GiveMilestones(const TmntInfo& info, std::vector<DataTmntReward>& rows) {
  const std::uint32_t cups = ClubScore();
  auto given = std::ranges::find(data.tmnts_milestone_rewards_given, info.id, &GivenMilestoneRewards::tmnt_id);
  if (given == data.tmnts_milestone_rewards_given.end()) {
    data.tmnts_milestone_rewards_given.emplace_back().tmnt_id = info.id;
    given = data.tmnts_milestone_rewards_given.end() - 1;
  }
  for (const ConfTmntChestMilestone& milestone : config.chest.milestones) {
    // With 30 cups and milestones at 10, 20 and 50, the first two are given. At 55 cups a later
    // sync adds only the third, because the ids of the others are on the list.
    if (milestone.cups_required > cups || std::ranges::count(given->milestone_ids, milestone.id)) continue;
    given->milestone_ids.push_back(milestone.id);
    AddRows(info, milestone.rewards, milestone.id, rows);
  }
}

void TmntScheduleDemo::AddRows(const TmntInfo& info, const std::vector<ItemAmount>& items, std::uint32_t milestone_id,
                               std::vector<DataTmntReward>& rows) {
  for (const ItemAmount& item : items) {
    DataTmntReward& row = rows.emplace_back();
    row.player_id = get_current_player_id_cb();
    // With a last id of 0 and a start at 1000, two items get 1001 and 1002. A later tournament
    // that starts at 2000 goes on from 2001, or from 2006 if the last id is 2005. TmntRewards
    // finds a row by its id, so ids must not repeat.
    row.id = data.last_reward_id = std::max(data.last_reward_id, info.stime) + 1;  // each its own, also later ones
    row.tmnt_id = info.id;
    row.proto_id = item.proto_id;
    row.amount = std::uint32_t(item.amount);
    row.milestone_id = milestone_id;
  }
}

// Ratings

Task<TmntRatingsStatus> TmntScheduleDemo::GetRatings(const ITmnt& tmnt) {
  const Ref<TmntScheduleDemo> self = this;
  // Copied before the wait, since the tournament may be gone by the next frame.
  const std::uint32_t id = tmnt.Info().id;
  co_await NextFrame{};
  if (!self) co_return TmntRatingsStatus{};
  TmntRatingsStatus status{.success = true, .stamp = G::time_stamp()};
  if (conf && conf->tmnt_id == id) status.ratings = MakeRatings();
  co_return status;
}

template <class Reward>
std::vector<TmntRatingsCommonItem> TmntScheduleDemo::PlayerRows(Reward reward_of_place) const {
  std::vector<TmntRatingsCommonItem> rows;
  for (const EntityScore& entry : data.players_scores) {
    // The size before the new row is added is that row's place, from 0, which holds because the
    // scores are kept sorted. A null reward leaves the row's list empty.
    const std::vector<ItemAmount>* const reward = reward_of_place(std::uint32_t(rows.size()));
    TmntRatingsCommonItem& row = rows.emplace_back();
    row.player_id = entry.entity_id;
    row.score = entry.score;
    if (reward) row.reward = *reward;
  }
  return rows;
}

std::vector<TmntRatingsClubsTeamMember> TmntScheduleDemo::TeamRows() const {
  std::vector<TmntRatingsClubsTeamMember> rows;
  for (const EntityScore& entry : data.players_scores) {
    TmntRatingsClubsTeamMember& row = rows.emplace_back();
    row.player_id = entry.entity_id;
    row.score = entry.score;
    row.name = Format("Fake teammate {0}", {entry.entity_id});
  }
  return rows;
}

std::vector<TmntRatingsClubsItem> TmntScheduleDemo::ClubRows() const {
  std::vector<TmntRatingsClubsItem> rows;
  for (const EntityScore& entry : data.clubs_scores) {
    const auto* const reward = TmntExtensions::FindPlaceReward(std::uint32_t(rows.size()), config.clubs.rewards);
    TmntRatingsClubsItem& row = rows.emplace_back();
    row.club_id = entry.entity_id;
    row.club_name = Format("Fake club {0}", {entry.entity_id});
    // Flag and member count are drawn anew for each request, so they may differ between two tables
    // of the same club.
    row.club_flag = ClubFlag(Random::Shared().Range(1, 51));
    row.club_members = std::uint8_t(Random::Shared().Range(1, 255));
    row.score = entry.score;
    if (reward) row.reward = *reward;
  }
  return rows;
}

Poly<TmntRatings> TmntScheduleDemo::MakeRatings() const {
  const auto by_place = [](const std::vector<ConfTmntPlaceReward>& rewards) {
    // The function refers to the list in config and copies nothing, so it must not outlive that
    // list.
    return [&rewards](std::uint32_t idx) { return TmntExtensions::FindPlaceReward(idx, rewards); };
  };
  const auto clubs = [this]<class Table>(Table table) {
    table.clubs = ClubRows();
    table.team = TeamRows();
    return Poly<TmntRatings>(table);
  };
  switch (conf->tmnt_type) {
    case EnumTmntType::Individual:
    case EnumTmntType::Bugz: {
      TmntRatingsIndividual table;
      table.items = PlayerRows([this](std::uint32_t idx) {
        return TmntExtensions::FindIndividualPlaceReward(EnumTmntIndividualLeague::Lady, idx,
                                                         config.individual.rewards);
      });
      return Poly<TmntRatings>(table);
    }
    case EnumTmntType::Champs: {
      TmntRatingsChamps table;
      table.items = PlayerRows(by_place(config.champs.rewards));
      return Poly<TmntRatings>(table);
    }
    case EnumTmntType::Gvnt: {
      TmntRatingsGvntGrowing table;
      table.items = PlayerRows(by_place(config.gvnt.rewards));
      return Poly<TmntRatings>(table);
    }
    case EnumTmntType::RainbowRush: {
      TmntRatingsRainbowRush table;
      table.items = PlayerRows([](std::uint32_t) -> const std::vector<ItemAmount>* { return nullptr; });
      for (TmntRatingsCommonItem& player : table.items)  // a race counts only what has its time
        player.score_history.emplace_back().score = player.score;
      return Poly<TmntRatings>(table);
    }
    case EnumTmntType::Clubs: return clubs(TmntRatingsClubs());
    case EnumTmntType::BakeryMarathon: return clubs(TmntRatingsBakeryMarathon());
    case EnumTmntType::Chest: {
      TmntRatingsChest table;
      table.cups_collected = ClubScore();
      table.milestone = CurrentMilestone(table.cups_collected);
      table.members = TeamRows();
      return Poly<TmntRatings>(table);
    }
    default: return {};
  }
}

std::uint32_t TmntScheduleDemo::ClubScore() const {
  // Searched directly, because IndexOf gives 0 both for the leader and for a club without an
  // entry.
  const auto found = std::ranges::find(data.clubs_scores, get_current_player_club_id_cb(), &EntityScore::entity_id);
  return found == data.clubs_scores.end() ? 0 : found->score;
}

// The first that is still ahead, or the last.
ConfTmntChestMilestone TmntScheduleDemo::CurrentMilestone(std::uint32_t cups) const {
  const auto& milestones = config.chest.milestones;
  if (milestones.empty()) return {};
  const auto ahead =
      std::ranges::find_if(milestones, [cups](const auto& milestone) { return milestone.cups_required > cups; });
  if (ahead == milestones.end()) return milestones.back();
  ConfTmntChestMilestone milestone = *ahead;
  // Only the copy is changed, so config stays as it was. In the example it starts from 20, the
  // goal before; the first milestone keeps its own value.
  if (ahead != milestones.begin()) milestone.starts_from = (ahead - 1)->cups_required;
  return milestone;
}

std::unique_ptr<ITmntSchedule> MakeTmntSchedule(TmntAPI& gateway) {
  auto& settings = SettingsOf<ConfTmnt>(*G::self->conf, "@tmnt");
  // The getters look up G::self at each call, so they follow a change of level, player or club.
  // Without a club the id is 0.
  const auto get_level = [] { return G::self->m3_levels->GetCurrentLevelNumber(); };
  const auto get_player = [] { return G::self->game_data->PLAYER_ID(); };
  const auto get_club = [] { return G::self->clubs_hub->last_club ? G::self->clubs_hub->last_club->id : 0; };
  return std::make_unique<TmntSchedule>(
      std::make_unique<TmntScheduleProd>(gateway, settings.min_player_level, get_level),
      std::make_unique<TmntScheduleDemo>(settings, get_player, get_club));
}

}  // namespace game
