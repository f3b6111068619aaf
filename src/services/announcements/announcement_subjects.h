// An announcement's subject is the feature that it is about. A subject keeps only an id, and looks its feature up
// whenever it is asked.
#pragma once

#include <cstdint>
#include <memory>

#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "world/quests/story_lock.h"

namespace game {

struct ConfAnnouncementSubject;

class IAnnouncementSubject {
 public:
  virtual ~IAnnouncementSubject() = default;
  virtual bool IsAllowed() const = 0;             // it runs, and is open to this player
  virtual void Show() const = 0;                  // its own main window
  virtual std::uint32_t GetEndStamp() const = 0;  // 0 unless it runs
  virtual std::int32_t CountTasksToCompleteStory() const = 0;
  virtual std::uint32_t GetMinLevel() const = 0;
  virtual bool HasOwnLockWindow() const { return false; }  // says in a window of its own that the story holds it back
};

// CountTasksThatHoldBack counts the tasks that are left until the story lets the features of a kind of record begin.
// All locks of a feature count the same, so a new one answers for the hub's.
template <class Record>
std::int32_t CountTasksThatHoldBack() {
  return StoryLock<Record>(G::self->conf.Get(), G::self->player_inventory.Get()).CountTasksToCompleteStory();
}

struct AnnouncementSubjectBuilder {
  static std::shared_ptr<const IAnnouncementSubject> Build(const ConfAnnouncementSubject& conf);
};

}  // namespace game
