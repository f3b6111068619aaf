// MergeRewardsPanel shows beside a merge field what the event gives at its end: a dress on its wearer, dummies, or the
// event's own place. A bar leads there, with the gifts on the way, and a button to where all rewards are.
#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "events/shop/gift_tooltips.h"
#include "records/shared/shared.h"
#include "ui/place.h"
#include "world/characters/avatars/animated_dressed_character.h"

namespace game {

class GvntBase;
class GvntProgress;
class LinearSmoothProgressBar;
class SmoothProgressText;
class UIWindowBase;

class MergeRewardsPanel {
 public:
  enum class Kind { Main, Bonus, Location, BonusLocation };

  MergeRewardsPanel(UIWindowBase& window, GvntBase& gvnt, Kind kind);
  MergeRewardsPanel(const MergeRewardsPanel&) = delete;

  SceneObject* dummies_root() const { return dummies.Get(); }  // where the dummies stand; may be none
  bool HasProgress() const { return bool(progressbar) || bool(text_progress); }
  void UpdateProgress();  // glides to what has been claimed

 private:
  bool IsBonus() const { return kind == Kind::Bonus || kind == Kind::BonusLocation; }
  bool HasLocation() const { return kind == Kind::Location || kind == Kind::BonusLocation; }
  void InitProgress();
  void InitGifts(Place bar);
  void InitButton();
  void InitAvatar();
  std::uint32_t GetDressToShow() const;  // 0: none
  void OpenRewards();

  UIWindowBase& window;
  GvntBase& gvnt;
  GvntProgress& progress;
  const Kind kind;
  Place root, dummies;
  Ref<LinearSmoothProgressBar> progressbar;
  Ref<SmoothProgressText> text_progress;
  std::map<std::int32_t, Ref<SceneObject>> gifts;  // on the bar, by the reward that has them
  GiftTooltips tooltips;
  std::unique_ptr<AnimatedDressedCharacter> avatar;
};

}  // namespace game
