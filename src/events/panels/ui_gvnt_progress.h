// UIGvntProgress is an event's progress in a part of a window: a bar, a count, and boxes along it that say what they
// hold.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class Configs;
class GvntProgress;
class LinearSmoothProgressBar;

struct GvntBoxesShown {
  bool show_next_reward = false;
  bool show_all_unreceived = false;
};

class UIGvntProgress {
 public:
  struct Layout {
    Place root;
    SceneObject* tooltip;
    std::string counter_path;
    std::vector<std::string> gift_paths;
    std::string gift_paths_suffix;  // stands before each of them
  };

  // UIGvntProgress starts at what the player was last shown.
  UIGvntProgress(GvntProgress& progress, Configs& configs, Layout layout);
  UIGvntProgress(const UIGvntProgress&) = delete;
  ~UIGvntProgress() { Dispose(); }

  void UpdateProgress();
  void UpdateBoxes(GvntBoxesShown shown = {});
  Vec3 GetPosition() const;  // to where rewards fly
  void Dispose();            // the bar stands still

 private:
  void InitRewards(Configs& configs);
  void InitGiftButtons();
  SceneObject& Box(std::size_t index) const;
  std::size_t NextGift(std::int32_t claimed) const;
  std::size_t GiftIn(std::size_t box, std::int32_t claimed) const;
  void ShowProgress(std::int32_t claimed, bool smooth);
  void ShowBoxes(std::int32_t claimed, GvntBoxesShown shown);

  GvntProgress& progress;
  Layout layout;
  Ref<LinearSmoothProgressBar> progressbar;
  std::vector<SettledItems> rewards;  // those that are more than decor of the location
  std::vector<std::int32_t> indexes;  // and which rewards they are
};

}  // namespace game
