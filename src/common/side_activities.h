// SideActivities is the list of what runs beside the story: competitions, live events, seasons, mini-events, offers,
// quests. Loading, saving, the frame, a level and the house walk it, and ask each entry the same few questions.
//
// docs/side_activities.md tells how an entry is added.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/time/time_utils.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class ILocalPersistentBase;
class IM3MetaAttachment;
class M3GameSession;
struct SideActivityFrame;

using LevelFollowers = std::vector<IM3MetaAttachment*>;

// SideActivity is one entry. Its feature makes it, and leaves out what it has no answer to.
struct SideActivity {
  std::string name;  // by which the maker hears of it

  ILocalPersistentBase* on_device = nullptr;  // what it keeps on this device, beside the save
  bool needs_story = false;                   // reads that only when the story is known

  std::function<Task<bool>()> sync;  // asks the servers
  bool syncs_at_start = true;
  std::function<void(const SideActivityFrame&)> check;  // every frame at home

  std::function<LevelFollowers(const M3GameSession&)> followers;  // who follows this level, in their order
  bool follows_interrupted_levels = false;                        // also one that is settled at the next start

  std::function<bool()> check_fullscreen_dialog;  // opens what it wants to show at home, and says whether it does

  TimeIntervalFlag last_check{0};
};

// SideActivityFrame is a frame at home, as one entry sees it.
struct SideActivityFrame {
  bool Passed(double seconds) const { return activity.last_check.Passed(real_time, seconds); }
  void SyncEvery(double seconds) const;

  SideActivity& activity;
  double real_time;
  bool is_online;
};

class SideActivities {
 public:
  using List = std::vector<SideActivity*>;

  void Add(SideActivity activity);  // to the end: it is asked after all others
  const List& Entries() const { return list; }

  Task<void> SyncAtStart();                      // all at once
  void Check(double real_time, bool is_online);  // every frame at home
  bool CheckFullscreenDialogs();                 // whether one has taken the screen
  List ThoseWhoFollowInterruptedLevels() const;

 private:
  std::vector<std::unique_ptr<SideActivity>> owned;
  List list;
};

}  // namespace game
