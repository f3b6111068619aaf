#include "competitions/river_rumble/river_rumble_icon_controller.h"

#include <algorithm>

#include "common/g.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"

namespace game {
namespace {

using enum EnumRiverRumbleStatus;

std::uint32_t EndOf(const RiverRumbleTimetableItem& item) {
  return item.start_stamp + item.duration;
}

std::uint32_t SecondsUntil(std::uint32_t stamp) {
  return stamp > G::time_stamp() ? stamp - G::time_stamp() : 0;
}

}  // namespace

// A contest that the player has joined is never on offer beside that.
void RiverRumbleMainScreenIconController::Sync() {
  const std::uint32_t now = G::time_stamp();
  LevelSequence* const sequence = RiverRumbleHub::ResolveLevelSequence(RiverRumbleHub::MIN_LEVEL_COUNT);
  joined.clear();
  std::ranges::copy_if(hub.joined, std::back_inserter(joined), [&](const RiverRumble* rumble) {
    const bool is_open =
        rumble->status == Active || (rumble->status == LoseFinished && hub.IsAvailable(*rumble, sequence));
    return is_open && now < rumble->GetFinishTime();
  });
  std::ranges::stable_sort(joined, {}, &RiverRumble::GetFinishTime);

  timetable.clear();
  std::ranges::copy_if(hub.timetable, std::back_inserter(timetable), [&](const RiverRumbleTimetableItem& item) {
    const bool is_joined =
        std::ranges::count(hub.joined, item.id, [](const RiverRumble* rumble) { return rumble->id; });
    return item.start_stamp <= now && now < EndOf(item) && now + item.min_time_until_end_for_start <= EndOf(item) &&
           !is_joined && hub.IsAvailable(item, sequence);
  });
  std::ranges::stable_sort(timetable, {}, EndOf);
}

std::pair<const RiverRumbleTimetableItem*, RiverRumble*> RiverRumbleMainScreenIconController::GetItems() const {
  return {timetable.empty() ? nullptr : &timetable.back(), Last()};
}

bool RiverRumbleMainScreenIconController::IsActiveMark() const {
  const RiverRumble* const rumble = Last();
  if (rumble && rumble->status == Active) return false;
  if (rumble && rumble->status == LoseFinished && rumble->FindProto()) return rumble->CooldownEnd() < G::time_stamp();
  return !timetable.empty();
}

bool RiverRumbleMainScreenIconController::CanShowProgress() const {
  return Last() && Last()->status == Active;
}

std::uint32_t RiverRumbleMainScreenIconController::GetProgress() const {
  return Last() ? std::min(Last()->progress, Last()->target_progress) : 0;
}

std::uint32_t RiverRumbleMainScreenIconController::GetTotalProgress() const {
  return Last() ? Last()->target_progress : 0;
}

std::uint32_t RiverRumbleMainScreenIconController::GetTimeLeft() const {
  const RiverRumble* const rumble = Last();
  if (!rumble) return timetable.empty() ? 0 : SecondsUntil(EndOf(timetable.back()));
  const bool is_cooling_down = rumble->status == LoseFinished && G::time_stamp() < rumble->CooldownEnd();
  return SecondsUntil(is_cooling_down ? rumble->CooldownEnd() : rumble->GetFinishTime());
}

std::uint32_t RiverRumbleMainScreenIconController::GetDiffProgress() const {
  const RiverRumble* const rumble = Last();
  if (!rumble || rumble->status != Active || rumble->SecondsLeft() == 0) return 0;
  const std::uint32_t seen = rumble->GetSeenProgress();
  rumble->SeenProgress();
  return rumble->progress > seen ? rumble->progress - seen : 0;
}

// Click is called again when the player has joined, and then leads to the contest.
void RiverRumbleMainScreenIconController::Click() {
  if (RiverRumbleHub::CheckDLCLockedWithUI()) return;
  RiverRumble* const rumble = Last();
  if (!rumble) {
    if (!timetable.empty())
      UIRiverRumbleWelcome::Show(
          hub, timetable.back(), [this] { Click(); }, true);
  } else if (rumble->status == LoseFinished) {
    OpenLost(*rumble);
  } else if (rumble->status == Active) {
    OpenRunning(*rumble);
  }
}

void RiverRumbleMainScreenIconController::OpenLost(RiverRumble& rumble) {
  if (G::time_stamp() < rumble.CooldownEnd())
    UIRiverRumbleRestart::Show(rumble, true);
  else
    UIRiverRumbleWelcome::Show(
        hub, rumble, [this] { Click(); }, true);
}

void RiverRumbleMainScreenIconController::OpenRunning(RiverRumble& rumble) {
  const auto show = [&its_hub = hub, &rumble] { its_hub.ShowMainScreen(rumble); };
  if (rumble.show_choose_players)
    show();
  else
    UIRiverRumbleChooseOpponent::Show(rumble, hub.preview_players, {.on_close = show});
}

}  // namespace game
