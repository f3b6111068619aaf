// An announcement's subject is the feature that it is about. A subject keeps only an id, and looks its feature up
// whenever it is asked.
#pragma once

#include <cstdint>
#include <memory>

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
};

struct AnnouncementSubjectBuilder {
  static std::shared_ptr<const IAnnouncementSubject> Build(const ConfAnnouncementSubject& conf);
};

}  // namespace game
