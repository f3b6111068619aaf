// A column of the HUD with one icon for each timed feature. It has room for a few: those that run go first, and of them
// the one that began last.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/object.h"

namespace game {

class IIdleHudActivityEventIcon {
 public:
  // TryGetEventInfo tells whether there is such a feature at all; both values are set in any case.
  virtual bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) = 0;
  virtual void Check() = 0;  // looks at its feature, and shows or hides itself
  virtual void TryShow(bool show) = 0;
  virtual bool IsVisible() const = 0;
  virtual bool TryClaimPendingDisplayedScore() = 0;  // whether it began to show points that were not shown yet
  virtual bool IsInAnimation() const = 0;
  virtual void HandleLanguageChange() = 0;

 protected:
  ~IIdleHudActivityEventIcon() = default;
};

// The icons are components of the window that has the column.
class ActivityIcons {
 public:
  static constexpr std::uint32_t PRIORITY_TIME_BOOST = 60 * 24 * 3600;  // for those that run

  explicit ActivityIcons(std::int32_t limit) : limit(limit) {}

  void Add(IIdleHudActivityEventIcon& icon) { places.push_back({&icon}); }
  bool Check();  // whether an icon began to show new points
  bool IsInAnimation() const;
  void HandleLanguageChange();
  std::int32_t Count() const { return std::int32_t(places.size()); }
  std::int32_t CountVisible() const;

 private:
  struct Slot {
    IIdleHudActivityEventIcon* icon;
    std::uint32_t time = 0;
    bool is_broken = false;  // costs this icon, until the next HUD
  };
  template <class Work>
  static void Try(Slot& place, const Work& work);
  static std::uint32_t CompareTime(IIdleHudActivityEventIcon* icon);

  const std::int32_t limit;
  std::vector<Slot> places;
};

}  // namespace game
