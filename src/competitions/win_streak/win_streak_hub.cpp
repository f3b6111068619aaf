/*
 * Owns the streaks and the list of win records, and moves both to and from the save. Load restores
 * the records, then updates or creates streaks, and finally drops duplicates and old records; this
 * order matters, because a new streak looks up and adds records while it is being constructed.
 * Tick begins streaks once they are unlocked. Records are kept in order of adding, so the last one
 * for a streak is its present count.
 */
#include "competitions/win_streak/win_streak_hub.h"

#include <algorithm>
#include <utility>

#include "records/save/state.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

// Takes the first list by value, so the config it comes from stays unchanged.
std::vector<std::uint32_t> Joined(std::vector<std::uint32_t> list, const std::vector<std::uint32_t>& more) {
  list.insert(list.end(), more.begin(), more.end());
  return list;
}

// The maker may list a streak whose record is gone.
ConfWinStreakList WithRecords(ConfWinStreakList config, Configs& configs) {
  const auto is_gone = [&configs](std::uint32_t id) { return !configs.Find<ConfWinStreak>(id); };
  std::erase_if(config.list, is_gone);
  std::erase_if(config.autoplay_list, is_gone);
  return config;
}

}  // namespace

// Members are initialized in the order of their declaration, so configs must be declared before
// config, and config before all_proto_ids.
WinStreakHub::WinStreakHub(Configs& its_configs, GetStampCb get_time, Limits& limits)
    : configs(its_configs),
      GetTime(std::move(get_time)),
      limits(limits),
      config(WithRecords(SettingsOf<ConfWinStreakList>(configs, "@winstreak/all"), configs)),
      all_proto_ids(Joined(config.list, config.autoplay_list)) {}

IWinStreak* WinStreakHub::Find(std::uint32_t id) const {
  const auto found = std::ranges::find_if(all, [&](const auto& streak) { return streak->data().id == id; });
  return found == all.end() ? nullptr : found->get();
}

IWinStreak* WinStreakHub::FindActive(std::uint32_t win_streak_id) const {
  const auto fits = [&](const auto& streak) {
    return streak->data().win_streak_id == win_streak_id && streak->IsActive();
  };
  const auto found = std::ranges::find_if(all, fits);
  return found == all.end() ? nullptr : found->get();
}

// The pointers are not owning and last until the hub removes the streak.
std::vector<IWinStreak*> WinStreakHub::GetAttachables() const {
  std::vector<IWinStreak*> list;
  for (const auto& streak : all)
    if (streak->IsAttachable()) list.push_back(streak.get());
  return list;
}

// Begins unlocked streaks that are not active, and leaves active ones alone even when their time
// has run out. Begun at 1000 with a duration of 600, a streak gets ftime 1600; an endless one gets
// 0.
void WinStreakHub::Tick() {
  for (const auto& streak : all) {
    if (streak->IsActive() || !streak->IsUnlocked()) continue;
    DataPersonalWinStreak begun = streak->data();
    const std::uint32_t duration = streak->conf().duration;
    begun.status = EnumWinStreakStatus::Active;
    begun.stime = GetTime();
    begun.ftime = duration == 0 ? 0 : begun.stime + duration;
    streak->set_data(begun);
  }
}

void WinStreakHub::Load(DataGame& state) {
  ids.Reset();
  progress = state.win_streaks;
  // Every saved number is made known before a streak is created, since its first records draw new
  // numbers from ids.
  for (const DataWinStreak& row : progress) ids.Recognize(row.id);
  for (const DataPersonalWinStreak& row : state.personal_win_streaks) {
    if (!std::ranges::count(config.autoplay_list, row.win_streak_id)) continue;
    if (IWinStreak* known = Find(row.id))
      known->set_data(row);
    else
      CreateWinStreak(row);
  }
  // Listed kinds that the save does not have yet are created here, under their own id.
  for (const std::uint32_t id : config.autoplay_list)
    if (!Find(id)) CreateWinStreak(CreateDataPersonalWinStreak(id));
  // Duplicates go first; while one exists, RemoveObsoletes would find it by its number and keep
  // all its records.
  RemoveDuplicates();
  RemoveObsoletes();
}

void WinStreakHub::Save(DataGame& state) {
  state.win_streaks = progress;
  state.personal_win_streaks.clear();
  for (const auto& streak : all) state.personal_win_streaks.push_back(streak->data());
}

// The vector holds pointers, so the returned reference survives its growth.
IWinStreak& WinStreakHub::CreateWinStreak(DataPersonalWinStreak data) {
  IWinStreak& made = *all.emplace_back(std::make_unique<WinStreakExt>(*this, data));
  OnAdded(made);
  return made;
}

DataPersonalWinStreak WinStreakHub::CreateDataPersonalWinStreak(std::uint32_t win_streak_id) const {
  DataPersonalWinStreak data;
  // An autoplay streak uses its kind as its number, which is how Load finds it and
  // RemoveDuplicates tells it from a duplicate.
  data.id = data.win_streak_id = win_streak_id;
  data.stime = GetTime();
  return data;
}

// Saves of old versions may hold a second streak of a kind, under another number.
void WinStreakHub::RemoveDuplicates() {
  for (const std::uint32_t id : config.autoplay_list) {
    if (!Find(id)) continue;
    // Runs from the back, so that erasing an element does not shift one that is still to be
    // checked.
    for (std::size_t i = all.size(); i-- > 0;) {
      if (all[i]->data().win_streak_id != id || all[i]->data().id == id) continue;
      // Called before the erase, which destroys the streak.
      OnRemoved(*all[i]);
      all.erase(all.begin() + std::ptrdiff_t(i));
    }
  }
}

// A streak that is no longer listed may come back, and goes on with its last count.
void WinStreakHub::RemoveObsoletes() {
  std::vector<DataWinStreak> kept;
  // The address tells the newest row from equal ones, so progress must not change during the loop.
  // If streak 7 is gone and has counts 2, 3, 0, the row with 0 alone is kept.
  for (const DataWinStreak& row : progress)
    if (Find(row.win_streak_id) || FindNewestRecord(row.win_streak_id) == &row) kept.push_back(row);
  progress = std::move(kept);
}

// Searches from the end, where the newest rows are. The pointer goes stale once AddRecord lets the
// vector grow.
const DataWinStreak* WinStreakHub::FindNewestRecord(std::uint32_t streak_id) const {
  const auto newest = std::find_if(progress.rbegin(), progress.rend(),
                                   [=](const DataWinStreak& row) { return row.win_streak_id == streak_id; });
  return newest == progress.rend() ? nullptr : &*newest;
}

void WinStreakHub::AddRecord(DataWinStreak record) {
  // The number is assigned here, so whatever id the caller set is replaced.
  record.id = ids.NextId();
  progress.push_back(record);
}

}  // namespace game
