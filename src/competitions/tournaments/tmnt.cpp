/*
 * Carries the state that the kinds of tournament share and turns the events of a level session
 * into calls of their hooks. The sim and the meta game attach separately, so one pointer may be
 * null while the other is set. Attempts are kept in the hub's limits under the tournament's id and
 * not in the object, so they do not depend on its lifetime.
 */
#include "competitions/tournaments/tmnt.h"

#include "competitions/tournaments/tmnt_hub.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "progression/inventory/limits.h"

namespace game {

void TmntBase::SyncWithRemote(const TmntInfo& new_info) {
  OnRemoteSync(new_info);
  info = new_info;
}

std::uint32_t TmntBase::SecondsLeft(std::uint32_t local_now) const {
  return hub.SecondsLeft(info, local_now);
}

void TmntBase::AttachToM3(M3Sim* sim) {
  m3 = sim;
  if (m3) OnAttachToM3();
}

void TmntBase::DetachFromM3(M3Sim*) {
  // The hook runs while m3 is still set. Detaching without a sim calls no hook.
  if (m3) OnDetachFromM3();
  m3 = nullptr;
}

void TmntBase::AttachToM3Meta(GameModeM3& meta) {
  m3_meta = &meta;
  on_meta_event = meta.events.OnEvent.Subscribe(
      [this](const GameModeM3::EventData& event) { OnM3MetaGameEvent(std::int32_t(event.e), event.arg); });
}

void TmntBase::DetachFromM3Meta(GameModeM3&) {
  on_meta_event.Leave();
  m3_meta = nullptr;
}

// For a win at the third try, the starts pass 0, 1 and 2 and the finish passes 3. A loss leaves
// the count as it is.
void TmntBase::OnM3MetaGameEvent(std::int32_t event, std::uint32_t arg) {
  if (info.status != EnumTmntStatus::Active) return;
  if (event == std::int32_t(GameModeM3::Event::SessionStart)) {
    OnLevelStart(GetLevelAttempts());
    IncLevelAttempt();
  } else if (event == std::int32_t(GameModeM3::Event::SessionEnd) && arg == GameModeM3::ARG_SESSION_WON) {
    const std::uint32_t attempts = GetLevelAttempts();
    // The count is gone before the hook runs, so overrides must use their argument and not
    // GetLevelAttempts.
    ResetLevelAttempts();
    OnLevelFinished(attempts);
  }
}

std::uint32_t TmntBase::GetLevelAttempts() const {
  return hub.limits->TryGetValue({EnumLimit::tmnt_level_attempt, info.id});
}

void TmntBase::IncLevelAttempt() {
  hub.limits->Inc({EnumLimit::tmnt_level_attempt, info.id}, hub.GetTime());
}

void TmntBase::ResetLevelAttempts() {
  hub.limits->Remove({EnumLimit::tmnt_level_attempt, info.id});
}

// Needs the meta game attached, as m3_meta is null otherwise.
std::uint32_t TmntBase::LevelId() const {
  return m3_meta->current_game->level->id;
}

void TmntBase::AddMetric(std::uint32_t level, std::uint32_t value, std::uint32_t ctime, std::uint32_t value_extra1) {
  DataTmntMetric metric;
  metric.level = level;
  metric.value = value;
  metric.ctime = ctime;
  metric.value_extra1 = value_extra1;
  hub.AddMetric(*this, metric);
}

}  // namespace game
