// Controllers of a live event's icon. What the icon shows and does depends on how the event is played, so each family
// has its own.
#pragma once

#include <cstdint>
#include <memory>

#include "core/time/time_utils.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class GvntBase;
struct ItemAmount;

class IGvntHudIconController {
 public:
  virtual ~IGvntHudIconController() = default;
  virtual void OnActivate(bool is_active) = 0;  // the icon appears or goes
  virtual void Refresh() {}                     // while it is there
  virtual bool NeedToShowMark() = 0;
  virtual std::uint32_t ClaimPendingDisplayedScore() = 0;  // what the last level gave, once
  virtual void OnClick() = 0;
};

class GvntHudIconController : public IGvntHudIconController {
 public:
  struct Parts {
    Ref<SceneObject> top_counter;        // of the HUD; may be none
    Place score_anim_anchor_obj;         // of the icon; may be none
    TimeIntervalFlag& click_rate_limit;  // of the icon and the counter together
  };

  // Create returns null for an event of no known family.
  static std::unique_ptr<IGvntHudIconController> Create(GvntBase& gvnt, const Parts& parts);
  // Open does what a tap on any mark of the event leads to: its shop, its main window, the offer of more time, or its
  // end.
  static void Open(GvntBase& gvnt);

  void OnActivate(bool) override {}
  void OnClick() override { Open(gvnt); }

 protected:
  GvntHudIconController(GvntBase& gvnt, const Parts& parts) : gvnt(gvnt), parts(parts) {}

  bool IsIntroduced() const;
  bool HasSomethingToClaim() const;  // by its shop
  void ShowScoreIcon(int index) const;
  std::uint32_t ClaimBoxes(const ItemAmount* box, std::uint32_t amount, int icon) const;

  GvntBase& gvnt;
  const Parts parts;
};

}  // namespace game
