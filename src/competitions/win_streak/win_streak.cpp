/*
 * Counts wins in a row and turns them into steps, whose boosters are added when a level begins.
 * The count is the newest record in the hub, and each change appends a record. At the start of a
 * level it is copied to cur_wins; the first turn already records the loss, and a win then appends
 * a higher record over it. WinStreakBase handles the subscription to the level's end, WinStreakExt
 * the steps and records.
 */
#include "competitions/win_streak/win_streak.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "competitions/win_streak/windows/ui_win_streak_main_base.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/sim.h"
#include "progression/inventory/limits.h"
#include "records/analytics/competition_events.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"
#include "ui/ui.h"

namespace game {

const ConfWinStreak& WinStreakBase::conf() const {
  return hub.configs.Get<ConfWinStreak>(data_.win_streak_id);
}

bool WinStreakBase::IsUnlocked() const {
  return CheckVEXACondition(conf().start_condition);
}

// An ended streak gives 0, and the comparison keeps the unsigned subtraction from wrapping: with
// ftime 1000, time 940 gives 60 and time 1005 gives 0.
std::uint32_t WinStreakBase::SecondsLeft(std::uint32_t local_time) const {
  if (conf().duration == 0) return 1;
  return data_.ftime > local_time ? data_.ftime - local_time : 0;
}

bool WinStreakBase::HasWelcomed() const {
  return hub.limits.IsMax({EnumLimit::win_streak_welcomed, data_.id});
}

void WinStreakBase::MarkWelcomed() {
  hub.limits.Inc({EnumLimit::win_streak_welcomed, data_.id}, hub.GetTime());
}

std::uint64_t WinStreakBase::GetPriority() const {
  return CompetitiveActivitiesUtils::CalcPriority(SecondsLeft(hub.GetTime()), data_.ftime);
}

// The simulation has to be attached before this call, since OnAttachToM3Meta puts the boosters
// into m3.
void WinStreakBase::AttachToM3Meta(GameModeM3& meta) {
  m3_meta = &meta;
  on_meta_event = meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionEnd && IsActive())
      OnLevelFinished(event.arg == GameModeM3::ARG_SESSION_WON);
  });
  OnAttachToM3Meta();
}

void WinStreakBase::DetachFromM3Meta(GameModeM3&) {
  on_meta_event.Leave();
  m3_meta = nullptr;
}

WinStreakExt::WinStreakExt(WinStreakHub& its_hub, DataPersonalWinStreak row) : WinStreakBase(its_hub, row) {
  // Read before the first records are added, so a new streak has shown 0 wins while its count is
  // already 1, and windows can show that first win.
  last_showed_win = GetAmountWins();
  if (hub.FindNewestRecord(row.id)) return;
  AddRecord(0);
  AddRecord(1);
}

// During a level the newest record may already be the loss written on the first turn, so a nonzero
// cur_wins takes precedence.
std::uint32_t WinStreakExt::GetAmountWins() const {
  if (cur_wins != 0) return cur_wins;
  const DataWinStreak* newest = hub.FindNewestRecord(data().id);
  return newest ? newest->value : 0;
}

// Each step states the wins it needs after the one before. With needs of 1 and 2, one win
// completes step 1, two wins still give 1, three give 2, and more stay at 2. The argument is
// signed so that callers may ask for wins - 1 at zero wins.
std::uint32_t WinStreakExt::GetStep(std::int64_t wins) const {
  const auto& steps = conf().progress;
  for (std::size_t i = 0; i < steps.size(); ++i) {
    const std::int64_t needed = steps[i].amount_of_wins_before;
    if (wins <= needed) return std::uint32_t(i) + (wins == needed);
    wins -= needed;
  }
  return std::uint32_t(steps.size());
}

std::string WinStreakExt::OfStep(const std::vector<std::string>& list, std::uint32_t step) {
  // The check for an empty list must come first, as size() - 1 would wrap.
  return list.empty() ? std::string() : list[std::min<std::size_t>(step, list.size() - 1)];
}

bool WinStreakExt::IsBee() const {
  return WinStreakExtensions::IsWinStreakBee(conf().id);
}

bool WinStreakExt::IsBeeInSheepsClothing() const {
  return WinStreakExtensions::IsWinStreakBeeInSheepsClothing(conf().id);
}

void WinStreakExt::TryShowWinStreakMainUI(bool wait_other_ui) {
  if (conf().main_ui.empty()) return;
  // The window opens asynchronously and receives a bare pointer, so the streak must still exist
  // when init runs.
  const auto init = [this](UIWindowBase& window) { dynamic_cast<UIWinStreakMainBase&>(window).win_streak = this; };
  UI::OpenAsync(conf().main_ui, {.init = init, .wait_other_ui = wait_other_ui}).Forget();
}

// The boosters of every step that is reached come with the level.
void WinStreakExt::OnAttachToM3Meta() {
  cur_wins = GetAmountWins();
  // Without a simulation there are no boosters to give and no turn to wait for; need_catch_event
  // stays as it was.
  if (!m3) return;
  for (std::uint32_t step = 0; step < GetStep(cur_wins); ++step)
    for (const ItemAmount& item : conf().progress[step].reward) m3->boosters->bonuses->push_back(item);
  on_board_event = m3->OnEvent.Subscribe([this](M3Event event) { OnEvent(event); });
  need_catch_event = true;
}

// OnEvent counts a level as lost from the first turn on, unless it is finished, whatever ends it.
void WinStreakExt::OnEvent(M3Event event) {
  if (event != M3Event::NewTurn) return;
  // With 4 wins and a rollback to 1, the records read 4, 1 after this turn, and 4, 1, 5 if the
  // level is won.
  ResetWin();
  on_board_event.Leave();
  need_catch_event = false;
}

// Falls back to the rollback count of the last completed step, or to 0 if there is none, which
// also keeps step - 1 from wrapping.
void WinStreakExt::ResetWin() {
  const std::uint32_t step = GetStep(cur_wins);
  AddRecord(step == 0 ? 0 : conf().progress[step - 1].rollback_wins);
}

void WinStreakExt::OnLevelFinished(bool is_won) {
  if (is_won)
    AddRecord(cur_wins + 1);
  else if (need_catch_event)
    ResetWin();
  on_board_event.Leave();
  need_catch_event = false;
  // Must be cleared before GetCurStep, which would otherwise report the step from the beginning of
  // the level.
  cur_wins = 0;
  auto event = GameAnalytics::MakeEventWinStreak<EventWinStreakStep>(data().win_streak_id, data().id);
  event.step = GetCurStep();
  GameAnalytics::Event(std::move(event));
}

void WinStreakExt::AddRecord(std::uint32_t wins) {
  DataWinStreak record;
  record.win_streak_id = data().id;
  record.value = wins;
  record.is_personal = IsPersonal();
  hub.AddRecord(record);
}

namespace WinStreakExtensions {

using enum EnumWinStreakType;

bool IsWinStreakBee(EnumWinStreakType type) {
  return type == Bee || type == Bee_autoplay || type == Bee_infinite;
}

bool IsWinStreakSheep(EnumWinStreakType type) {
  return type == Sheep || type == Sheep_test;
}

bool IsWinStreakBeeInSheepsClothing(EnumWinStreakType type) {
  return type == BeeInSheepsClothing || type == BeeInSheepsClothing_autoplay || type == BeeInSheepsClothing_infinite;
}

// Null and streaks without steps give false.
bool IsInfinite(const IWinStreak* streak) {
  const auto* stepped = dynamic_cast<const WinStreakExt*>(streak);
  return stepped && stepped->IsInfinite();
}

}  // namespace WinStreakExtensions

}  // namespace game
