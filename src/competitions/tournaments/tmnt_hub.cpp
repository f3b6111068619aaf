/*
 * Keeps the player's tournaments, places, scores and unclaimed rewards in step with the servers'
 * answers and with the save. Sync fetches an answer and Apply merges it: what must outlast the
 * servers' list is added to it first, then the tournament objects, places and metrics are brought
 * in line. The objects belong to all, which isn't shortened here, while available points at the
 * current ones, with active tournaments last, an order that the lookups rely on. The schedule gets
 * metrics to send, and reports them sent, through the two callbacks set in the constructor.
 */
#include "competitions/tournaments/tmnt_hub.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "clubs/clubs_hub.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "progression/inventory/limits.h"
#include "records/net/tournament_calls.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

constexpr std::uint32_t ANNOUNCED_BEFORE = 86'400, ANNOUNCED_UNTIL = 900;  // seconds before the start

// A race that is made anew keeps its table, by which its winner is paid.
std::unique_ptr<ITmnt> MakeRainbowRush(TmntHub& hub, const TmntInfo& info,
                                       const std::vector<std::unique_ptr<ITmnt>>& all) {
  auto made = std::make_unique<TmntRainbowRush>(hub, info);
  for (const auto& tmnt : all) {
    const auto* const former = dynamic_cast<const TmntRainbowRush*>(tmnt.get());
    // Objects that Apply took out of available still stand in all, so their table can be taken
    // from there. The newest comes last, after the older ones of the same id.
    if (former && former->Info().id == info.id) made->TakeTable(*former);
  }
  return made;
}

// IsInRace says whether a race runs, or waits for its end to be seen.
bool IsInRace(const TmntRainbowRush& rush) {
  return rush.WasStarted() && !rush.IsClosed();
}

// Owes asks what is allowed only once the player's club is known: before, a club's prize would be refused.
bool Owes(const TmntHub& hub, const ITmnt& tmnt, const TmntPlace& place) {
  if (hub.clubs_hub->my_last_club_has_been_checked && !tmnt.RewardIsAllowed(place)) return false;
  const auto* const rout = dynamic_cast<const TmntIndividual*>(&tmnt);
  const auto* const in_league = dynamic_cast<const TmntPlaceIndividual*>(&place);
  // Two things can be owed: a reward that still waits in rewards, or an unclaimed goal of golden
  // medals. The second needs the league, which only a place in the individual tournament has.
  return hub.rewards.CountForTmnt(place.info.id) > 0 ||
         (rout && in_league && rout->GetUnclaimedGoldenMedalsReward(in_league->league).reward);
}

// What was paid in a tournament is remembered as long as its medals are, however long the player was away.
void KeepMarksOfPayments(Limits& limits, const std::vector<DataTmntMetric>& metrics, std::uint32_t now) {
  using enum EnumLimit;
  for (const DataTmntMetric& metric : metrics)
    for (const EnumLimit kind : {tmnt_participation_rewarded, tmnt_golden_medals_last_seen_count}) {
      Limit mark;
      // Only marks that exist are renewed. A missing one isn't made, since it would tell of a
      // payment that never took place.
      if (!limits.TryGetLimit({kind, metric.tmnt_id}, mark)) continue;
      mark.mtime = now;
      limits.Replace(mark);
    }
}

// GoesOn says whether the player has scored in a tournament that has time left, though the answer lacks it. The next
// one of its kind ends it.
bool GoesOn(const TmntHub& hub, const ITmnt& tmnt, const std::vector<TmntInfo>& listed, ServerList& list) {
  const bool has_next = std::ranges::any_of(listed, [&](const TmntInfo& next) {
    return next.type == tmnt.Info().type && next.status == EnumTmntStatus::Active;
  });
  // With an active successor in the answer the rest isn't asked. Otherwise the player must have
  // scores here, time must be left, and the list must not count the tournament as dropped.
  return !has_next && hub.HasMetrics(tmnt) && tmnt.SecondsLeft(hub.GetTime()) > 0 && !list.HasDropped(tmnt.Info().id);
}

// A tournament that still owes the player something outlasts the servers' list. So does one that goes on, and a race
// that was begun, until its end has been seen.
void KeepUnpaid(const TmntHub& hub, ServerList& list, TmntSyncStatus& status) {
  // This runs before Apply compares the answer with available. What is added here then looks as if
  // the servers had listed it, and Apply needs no special case for it.
  for (ITmnt* const tmnt : hub.available) {
    TmntInfo info = tmnt->Info();
    const bool is_listed = std::ranges::count(status.available_tmnt, info.id, &TmntInfo::id) != 0;
    auto* const race = dynamic_cast<TmntRainbowRush*>(tmnt);
    // The flag is set anew with each answer, before listed tournaments are skipped, so a race that
    // comes back to the list loses its unlisted state.
    if (race) race->is_listed = is_listed;
    if (is_listed) continue;
    const bool is_on = race ? IsInRace(*race) : GoesOn(hub, *tmnt, status.available_tmnt, list);
    const TmntPlace* const place = hub.FindPlace(*tmnt);
    if (!is_on && !(place && Owes(hub, *tmnt, *place))) continue;
    // Kept only for what it owes, the tournament must not count as running any more. Its status
    // changes in the answer, so Apply replaces the old object with a finished one.
    if (!is_on) info.status = EnumTmntStatus::Finished;
    status.available_tmnt.push_back(info);
    if (!place) continue;
    // Apply is about to replace places by those of the answer, and the old entry goes with them,
    // so the answer needs its own copy. The copy also takes the changed info, so that place and
    // tournament agree on the status.
    status.places.emplace_back(static_cast<TmntPlace*>(place->clone().release()));
    status.places.back()->info = info;
  }
}

}  // namespace

// The schedule is built from *api, so api has to be declared before it in the class. Without a
// maker there is no schedule, and then neither Sync nor GetRatings may reach the point where they
// use it.
TmntHub::TmntHub(TmntServices services, std::unique_ptr<TmntAPI> its_api,
                 const std::function<std::unique_ptr<ITmntSchedule>(TmntAPI&)>& make_schedule)
    : TmntServices(std::move(services)),
      api(std::move(its_api)),
      schedule(make_schedule ? make_schedule(*api) : nullptr) {
  if (!schedule) return;
  schedule->Init([this](Metrics& list) { GetUnsentMetrics(list); },
                 [this](const Metrics& list) { MarkSentMetrics(list); });
}

TmntHub::~TmntHub() = default;

ConfTmnt& TmntHub::config() const {
  return SettingsOf<ConfTmnt>(*configs, "@tmnt");
}

// The schedule

// A call fails when the hub goes while it is under way, and the demo answers in the next frame.
Task<bool> TmntHub::Sync(bool dev_skip_lock_check) {
  if (!dev_skip_lock_check && !IsUnlocked()) co_return false;
  TmntSyncStatus status = co_await schedule->Sync();
  // Only the address is compared, and no member is touched before that, because this object may no
  // longer exist after the wait.
  if (!status.success || G::self->tmnt_hub.Get() != this) co_return false;
  Apply(std::move(status));
  co_return true;
}

// The order of steps matters. The clock is set first, since later steps ask how much time is left.
// Rewards come before KeepUnpaid, which counts them to see what is owed. Places are filtered only
// when available is complete, and metrics go last, as their removal depends on which tournaments
// are left.
void TmntHub::Apply(TmntSyncStatus status) {
  clock.Set(status.stamp, GetTime());
  list.Hear(clock, GetTime());
  rewards.SyncWithRemote(status.rewards);
  KeepUnpaid(*this, list, status);
  std::erase_if(available, [&](ITmnt* tmnt) {
    const TmntInfo known = tmnt->Info();
    const auto latest = std::ranges::find_if(status.available_tmnt, [&known](const TmntInfo& info) {
      return info.id == known.id && info.type == known.type;
    });
    if (latest == status.available_tmnt.end()) return true;
    // An object lives through an answer only while its status stays the same. When Active becomes
    // Finished, the old object is told, leaves available and stays in all, and the loop below
    // makes a new one with the same id.
    if (latest->status == known.status) return false;
    tmnt->SyncWithRemote(*latest);  // a level that still reports to it must not count any more
    return true;
  });
  for (const TmntInfo& info : status.available_tmnt) {
    if (!FindAvailable(info.id)) {
      auto made = TryCreate(info);
      // TryCreate gives null for a kind it doesn't know. Such a tournament is passed over, and its
      // place is dropped further down.
      if (!made) continue;
      // The unique_ptr goes to all and the bare pointer to available. The pointer stays good when
      // all grows, because only the owning pointers move, not the tournaments.
      available.push_back(all.emplace_back(std::move(made)).get());
    }
    // Of two with one number, the first counts: one kind can't become another.
    ITmnt& tmnt = *FindAvailable(info.id);
    if (tmnt.Info().type == info.type) tmnt.SyncWithRemote(info);
  }
  // Active tournaments go to the back, and the order within both groups stays. From active A,
  // finished B and active C comes B, A, C, so a search from the end meets a running tournament
  // first.
  std::ranges::stable_partition(available, [](const ITmnt* tmnt) { return !TmntExtensions::IsActive(*tmnt); });
  places = std::move(status.places);
  std::erase_if(places, [this](const auto& place) { return !place || !FindAvailable(place->info.id); });
  RemoveObsoleteMetrics();
  TrackParticipationStats();
}

std::unique_ptr<ITmnt> TmntHub::TryCreate(const TmntInfo& info) {
  switch (info.type) {
    case EnumTmntType::Individual: return std::make_unique<TmntIndividual>(*this, info);
    case EnumTmntType::Champs: return std::make_unique<TmntChamps>(*this, info, *m3_levels);
    case EnumTmntType::Clubs: return std::make_unique<TmntClubs>(*this, info, *clubs_hub);
    case EnumTmntType::Chest: return std::make_unique<TmntChest>(*this, info, *clubs_hub);
    case EnumTmntType::Bugz: return std::make_unique<TmntBugz>(*this, info);
    case EnumTmntType::Gvnt: return std::make_unique<TmntGvnt>(*this, info);
    case EnumTmntType::RainbowRush: return MakeRainbowRush(*this, info, all);
    case EnumTmntType::BakeryMarathon: return std::make_unique<TmntBakeryMarathon>(*this, info, *clubs_hub);
    default: return nullptr;
  }
}

Task<TmntRatingsStatus> TmntHub::GetRatings(const ITmnt& tmnt) {
  if (!IsUnlocked()) co_return TmntRatingsStatus{};
  co_return co_await schedule->GetRatings(tmnt);
}

void TmntHub::CheckIncomingAnnotation() {
  RequestAnnotations().Forget();
}

Task<void> TmntHub::RequestAnnotations() {
  RPC_GET_CONTESTS_FOR_ANNOUNCEMENTS call;
  // A failed call or an empty answer leaves the earlier announcements as they were.
  if (co_await api->Call(call) && !call.rsp.contests.empty()) incoming_annotations = std::move(call.rsp.contests);
}

Task<bool> TmntHub::ForceChangeClubAvailable(const ITmnt& tmnt, std::uint32_t user_player_id) {
  // The place is read before the wait, since another answer may change places while the ratings
  // are loading.
  const std::int32_t place = FindRatingPlaceIdx(tmnt);
  const TmntRatingsStatus rated = co_await GetRatings(tmnt);
  const auto has_scored = [user_player_id](const std::vector<TmntRatingsClubsTeamMember>& members) {
    const auto me = std::ranges::find(members, user_player_id, &TmntRatingsClubsTeamMember::player_id);
    return me != members.end() && me->score != 0;
  };
  if (!rated.success) co_return false;
  if (const auto* chest = dynamic_cast<const TmntRatingsChest*>(rated.ratings.get()))
    co_return chest->cups_collected < chest->milestone.cups_required&& has_scored(chest->members);
  // Places count from 0, so this asks for the sixth place or a lower one. Without a place the
  // index is -1, and no change is offered. For a chest the club must have missed the cups of its
  // milestone instead. In both cases the player must have scored.
  if (const auto* clubs = dynamic_cast<const TmntRatingsClubs*>(rated.ratings.get()))
    co_return place > 4 && has_scored(clubs->team);
  co_return false;
}

Task<void> TmntHub::OfferAnotherClub(std::uint32_t player_id) {
  const G& g = *G::self;
  ITmnt* const tmnt = g.tmnt_hub->FindLastClubsTmntForRaiting();
  if (!tmnt) co_return;
  const LimitId key{EnumLimit::club_force_change_check_tmnt, tmnt->Info().id};
  if (TmntExtensions::IsActive(*tmnt) || !TmntExtensions::IsFinished(*tmnt)) {
    // While the tournament runs or is being counted, the mark of its check is removed, so that the
    // check can take place once it has finished.
    g.limits->RemoveAllRelated(key);
    co_return;
  }
  const std::optional<ClubInfo> club = g.clubs_hub->last_club;
  const std::uint32_t rewarded_at = tmnt->Info().frtime;
  // A player who joined the club after the tournament was rewarded had no part in its result
  // there. The limit stops a second check of the same tournament.
  if (!club || rewarded_at < club->member_ctime || g.limits->IsMax(key)) co_return;

  const bool is_available = co_await g.tmnt_hub->ForceChangeClubAvailable(*tmnt, player_id);
  if (!g.clubs_hub) co_return;  // a restart takes the hub away
  g.limits->Inc(key, G::GetTimeStamp());
  // The first limit goes by tournament, this one by club, so a later tournament doesn't bring the
  // offer again for a club whose limit is used up.
  const LimitId change{EnumLimit::club_force_change_available, club->id};
  if (!is_available || g.limits->IsMax(change)) co_return;
  g.limits->Inc(change, G::GetTimeStamp());
  constexpr std::uint32_t ONE_DAY = 86400;
  // The subtraction is unsigned: if the reward's stamp lies ahead of the clock, the difference is
  // huge and no offer is made. One hour after the reward gives 3600, which is within the day.
  if (G::GetTimeStamp() - rewarded_at < ONE_DAY) g.clubs_hub->force_change_available = true;
}

// Looking tournaments up

ITmnt* TmntHub::FindAvailable(std::uint32_t id) const {
  const auto found = std::ranges::find_if(available, [id](const ITmnt* tmnt) { return tmnt->Info().id == id; });
  return found == available.end() ? nullptr : *found;
}

// The current object is preferred. For a tournament that has left available, the search goes
// through all from its end, because one id may have several objects there and the last made is the
// newest. An id that was never made throws.
ITmnt& TmntHub::Latest(std::uint32_t id) {
  if (ITmnt* const current = G::self->tmnt_hub->FindAvailable(id)) return *current;
  const auto& all = G::self->tmnt_hub->all;
  const auto found = std::find_if(all.rbegin(), all.rend(), [id](const auto& tmnt) { return tmnt->Info().id == id; });
  if (found == all.rend()) throw Error(Format("There has been no tournament {0}", {id}));
  return **found;
}

// FindAvailable prefers, of two tournaments of a kind, the one that runs: it stands behind the other.
ITmnt* TmntHub::FindAvailable(EnumTmntType type) const {
  if (type == EnumTmntType::RainbowRush) return FindLastAvailableRainbowRush();
  for (auto tmnt = available.rbegin(); tmnt != available.rend(); ++tmnt)
    if ((*tmnt)->Info().type == type) return *tmnt;
  return nullptr;
}

// Only the tournament that FindAvailable picks is tested. If that one isn't active or allowed,
// another of the same kind isn't looked for.
ITmnt* TmntHub::FindAllowed(EnumTmntType type) const {
  ITmnt* const found = FindAvailable(type);
  return found && TmntExtensions::IsActive(*found) && found->IsAllowed() ? found : nullptr;
}

// The player's own race goes before one that could be begun.
TmntRainbowRush* TmntHub::FindLastAvailableRainbowRush() const {
  TmntRainbowRush* first = nullptr;
  for (ITmnt* tmnt : available) {
    auto* const rush = dynamic_cast<TmntRainbowRush*>(tmnt);
    if (!rush || !rush->IsAllowed() || TmntExtensions::IsFinished(*rush)) continue;
    // A race under way ends the search, wherever it stands. With an unstarted race before a
    // running one, the running one is returned; with two unstarted ones, the first.
    if (IsInRace(*rush)) return rush;
    if (!first) first = rush;
  }
  return first;
}

ITmnt* TmntHub::FindLastClubsTmntForRaiting() const {
  for (auto tmnt = available.rbegin(); tmnt != available.rend(); ++tmnt)
    if (TmntExtensions::IsForClubs((*tmnt)->Info().type) && !TmntExtensions::IsIncoming(**tmnt)) return *tmnt;
  return nullptr;
}

// The search goes from the end, so of several announcements of a kind it gives the last in the
// answer. The pointer leads into incoming_annotations and is good until the next answer replaces
// them.
const TmntInfo* TmntHub::FindFirstIncomingAnnotation(EnumTmntType type) const {
  if (!incoming_annotations) return nullptr;
  for (auto info = incoming_annotations->rbegin(); info != incoming_annotations->rend(); ++info)
    if (info->type == type) return &*info;
  return nullptr;
}

const TmntInfo* TmntHub::FindIncomingAnnotation(EnumTmntType type) const {
  // A kind that is already available isn't announced. Without an announcement seconds stays 0,
  // below the lower bound, so the result is null. A start in 3600 seconds is announced, one in 600
  // or 90000 is not.
  const TmntInfo* const info = FindAvailable(type) ? nullptr : FindFirstIncomingAnnotation(type);
  const std::uint32_t seconds = info ? SecondsToStart(*info, G::time_stamp()) : 0;
  return ANNOUNCED_UNTIL <= seconds && seconds <= ANNOUNCED_BEFORE ? info : nullptr;
}

// Time

std::uint32_t TmntHub::SecondsLeft(const TmntInfo& info, std::uint32_t local_now) const {
  return info.status == EnumTmntStatus::Active ? clock.SecondsTo(info.ftime, local_now) : 0;
}

std::uint32_t TmntHub::SecondsToStart(const TmntInfo& info, std::uint32_t local_now) const {
  return info.status == EnumTmntStatus::Active ? 0 : clock.SecondsTo(info.stime, local_now);
}

std::uint32_t TmntHub::ServerTimeOf(std::uint32_t local_stamp) const {
  const std::uint32_t now = GetTime();
  // The stamp is moved by the difference between the two clocks. With 1000 here, 1300 on the
  // server and a stamp of 940, the unsigned difference wraps, and the sum wraps back to 1240.
  return clock.Now(now) + (local_stamp - now);
}

// Places and their rewards

const TmntPlace* TmntHub::FindPlace(const ITmnt& tmnt) const {
  const auto found = std::ranges::find_if(places, [&](const auto& place) { return place->info.id == tmnt.Info().id; });
  return found == places.end() ? nullptr : found->get();
}

std::int32_t TmntHub::FindRatingPlaceIdx(const ITmnt& tmnt) const {
  const TmntPlace* const place = FindPlace(tmnt);
  return place ? std::int32_t(place->place_idx) : -1;
}

const TmntPlace* TmntHub::GetFinishedPlace(EnumTmntType type) const {
  const auto found = std::ranges::find_if(places, [type](const auto& place) {
    return place->info.type == type && place->info.status == EnumTmntStatus::Finished;
  });
  return found == places.end() ? nullptr : found->get();
}

// Looks from the given index on for a place whose tournament is available and allows its reward.
// The -1 of an earlier search passes straight through, so a finished walk stays finished.
std::int32_t TmntHub::GetTournamentRewardPlaceIdx(std::int32_t from) const {
  if (from == -1) return -1;
  for (std::size_t i = std::size_t(from); i < places.size(); ++i)
    if (const ITmnt* tmnt = FindAvailable(places[i]->info.id); tmnt && tmnt->RewardIsAllowed(*places[i]))
      return std::int32_t(i);
  return -1;
}

// Claims for one place and returns the index from which to go on, or -1 at the end. If only place
// 1 of three is allowed, a call from 0 returns 2, and the next call returns -1. A place without
// waiting rewards is still given, with milestone_items empty.
std::int32_t TmntHub::ClaimFinishedPlaceAndRewards(std::int32_t from_place_idx, const TmntPlace*& place,
                                                   std::optional<MilestoneItems>& milestone_items) {
  place = nullptr;
  milestone_items.reset();
  const std::int32_t idx = GetTournamentRewardPlaceIdx(from_place_idx);
  if (idx == -1) return -1;
  place = places[std::size_t(idx)].get();
  std::optional<std::uint32_t> milestone;
  for (TmntRewards::Iterator at = rewards.GetIterator(); at.Next();) {
    // Until a milestone is chosen, value_or compares the reward's milestone with itself, so the
    // first known item chooses it. With waiting rewards of milestones 3, 3 and 4, this call takes
    // both of 3 and leaves 4 for a later claim.
    if (at.reward.tmnt_id != place->info.id || at.reward.milestone_id != milestone.value_or(at.reward.milestone_id))
      continue;
    if (!configs->Find<ConfBase>(at.reward.proto_id)) continue;  // it waits for a version that knows it
    milestone = at.reward.milestone_id;
    if (!milestone_items) milestone_items.emplace();
    (*milestone_items)[*milestone].push_back(Inventory::MakeItem(at.reward.proto_id, at.reward.amount));
    rewards.ClaimOne(at.reward);
  }
  return idx + 1;
}

// Metrics

void TmntHub::AddMetric(const ITmnt& tmnt, DataTmntMetric metric) {
  // The id has to be higher than those of the tournament's earlier metrics. GetUnsentMetrics looks
  // at the highest id only and would miss a new metric with a lower one.
  metric.id = ids.NextId();
  metric.tmnt_id = tmnt.Info().id;
  metric.tmnt_type = tmnt.Info().type;
  metrics.push_back(metric);
}

// GetUnsentMetrics returns all metrics of a tournament as soon as one of them is new.
void TmntHub::GetUnsentMetrics(Metrics& list) const {
  std::unordered_map<std::uint32_t, std::uint32_t> newest;
  for (const DataTmntMetric& metric : metrics) newest[metric.tmnt_id] = std::max(newest[metric.tmnt_id], metric.id);
  for (const DataTmntMetric& metric : metrics) {
    const auto sent = last_sent_max_tmnt_metrics_ids.find(metric.tmnt_id);
    // With metrics 5 and 7 in a tournament, a last sent id of 5 puts both in the list, and 7 puts
    // in neither. A tournament that was never sent has no entry and goes whole.
    if (sent != last_sent_max_tmnt_metrics_ids.end() && sent->second == newest[metric.tmnt_id]) continue;
    list.push_back(metric);
    list.back().SetDirtyMask();
  }
}

// The highest ids are taken from the list that was sent, not from metrics. A metric added while
// the call was under way is therefore still new for the next one.
void TmntHub::MarkSentMetrics(const Metrics& list) {
  std::unordered_map<std::uint32_t, std::uint32_t> newest;
  for (const DataTmntMetric& metric : list) newest[metric.tmnt_id] = std::max(newest[metric.tmnt_id], metric.id);
  for (const auto& [tmnt, id] : newest) last_sent_max_tmnt_metrics_ids[tmnt] = id;
}

std::int32_t TmntHub::CountMetrics(const ITmnt& tmnt) const {
  return std::int32_t(std::ranges::count(metrics, tmnt.Info().id, &DataTmntMetric::tmnt_id));
}

// The servers may leave out a tournament that goes on. Its scores stay until the next one of its kind has begun.
void TmntHub::RemoveObsoleteMetrics() {
  const auto has_successor = [this](const DataTmntMetric& metric) {
    return std::ranges::any_of(available, [&metric](const ITmnt* tmnt) {
      return tmnt->Info().type == metric.tmnt_type && TmntExtensions::IsActive(*tmnt);
    });
  };
  // Both conditions are needed: scores of a tournament that is still available stay even when
  // another of its kind is active.
  std::erase_if(metrics,
                [&](const DataTmntMetric& metric) { return !FindAvailable(metric.tmnt_id) && has_successor(metric); });
}

void TmntHub::TrackParticipationStats() {
  for (const ITmnt* tmnt : available)
    if (TmntExtensions::IsActive(*tmnt) && FindPlace(*tmnt)) TmntExtensions::StatsTrackJoined(*tmnt, *this);
}

void TmntHub::OnItemCollect(std::uint32_t proto_id, std::int64_t amount) {
  for (ITmnt* tmnt : available)
    if (auto* collects = dynamic_cast<ITmntItemCollect*>(tmnt); collects && TmntExtensions::IsActive(*tmnt))
      collects->OnItemCollect(proto_id, amount);
}

// The player's own runs

DataTmnt* TmntHub::FindPersonal(std::uint32_t tmnt_id) {
  const auto found = std::ranges::find(personal, tmnt_id, &DataTmnt::id);
  return found == personal.end() ? nullptr : &*found;
}

void TmntHub::Activate(const TmntInfo& info, std::uint32_t stime, std::uint32_t ftime) {
  DataTmnt* run = FindPersonal(info.id);
  if (!run) {
    run = &personal.emplace_back();
    run->id = info.id;
    run->type = info.type;
  }
  // A run that exists is begun again with new times, and its group is kept. There is one entry for
  // each tournament id.
  run->status = EnumTmntStatus::Active;
  run->stime = stime;
  run->ftime = ftime;
}

void TmntHub::ChangePersonal(std::uint32_t tmnt_id, EnumTmntStatus status) {
  if (DataTmnt* run = FindPersonal(tmnt_id)) run->status = status;
}

void TmntHub::SetRatingId(std::uint32_t tmnt_id, std::uint32_t rating_id) {
  if (DataTmnt* run = FindPersonal(tmnt_id)) run->group = rating_id;
}

std::int32_t TmntHub::GetStatsABGroup() const {
  return ab_testing->GetGroupFromConf("@ab_tests/tmnt_welcom_only_for_newbie_2023_2");
}

// The save

void TmntHub::Load(DataGame& state) {
  // The counter starts over and is then shown the ids of the loaded metrics, before AddMetric asks
  // it for new ones.
  ids.Reset();
  metrics = state.tmnt_metrics;
  for (const DataTmntMetric& metric : metrics) ids.Recognize(metric.id);
  KeepMarksOfPayments(*limits, metrics, GetTime());
  personal = state.tmnt;
  for (DataTmnt& run : personal) {
    // The end of a race that was shown and not left, because the game ended in between, shows once more.
    if (run.status == EnumTmntStatus::Finished) run.status = EnumTmntStatus::Active;
    // The race is set up after its status has been turned back, so it sees itself as active. A
    // race that isn't available at this moment is passed over here.
    if (auto* rush = dynamic_cast<TmntRainbowRush*>(FindAvailable(run.id))) rush->InitParams(run);
  }
  rewards.Load(state);
}

void TmntHub::Save(DataGame& state) {
  state.tmnt_metrics = metrics;
  state.tmnt = personal;
  rewards.Save(state);
}

TmntHubLocalData TmntHub::GetDataToSave() {
  TmntHubLocalData data;
  clock.Save(data);
  list.Save(data);
  // Only the infos are saved, in their present order, so active tournaments are still last when
  // OnLoad makes the objects anew.
  for (const ITmnt* tmnt : available) data.available.push_back(tmnt->Info());
  data.places = places;
  return data;
}

void TmntHub::OnLoad(TmntHubLocalData& data) {
  clock.Load(data);
  list.Load(data);
  // Only the pointers go. The objects stay in all, so a reference to an earlier one still holds.
  available.clear();
  places = std::move(data.places);
  std::erase_if(places, [](const auto& place) { return !place; });
  if (!IsUnlocked()) return;  // the servers are no longer asked about them
  for (const TmntInfo& info : data.available)
    if (auto made = TryCreate(info)) available.push_back(all.emplace_back(std::move(made)).get());
}

}  // namespace game
