// A plate of a treasury, and the hint of a plate that is still locked.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "records/offers/packs.h"
#include "records/progression/rewards.h"
#include "ui/place.h"

namespace game {

// The rewards of a plate, for when they fly away.
class FlightRewards final : public Component {
 public:
  // A free step gives its rewards, any other those of its pack.
  static SettledItems Of(const ConfSPecialOfferTreasuryReward& step);
  static std::string ButtonText(const ConfSPecialOfferTreasuryReward& step);  // "Free" or the price

  void OnDestroyed() override;  // the copy goes, too

  void Init();
  void Fill(Place pivot, const SettledItems& rewards, const std::function<void(SceneObject&)>& hint);
  void ShowParts();  // of the icons, so that copies of them are whole
  void Reset();      // the icons are back in their places

  std::vector<SceneObject*> slots_text, slots;
  SettledItems items;                        // one for each slot
  const ProtoBoosterBox* lockbox = nullptr;  // a box among them is opened in a window of its own
  SettledItems boxed_items;                  // of all boxes
  Ref<SceneObject> lockbox_go;
  Ref<SceneObject> lockbox_go_cln;  // stands for it while the window is hidden

 private:
  void SetupIcon(Place anchor, const SettledItem& reward);
  void SetupBoxIcon(Place pivot, const ProtoBoosterBox& box, const std::function<void(SceneObject&)>& hint);
  void FitInto(Place pivot, std::size_t rewards);  // many get smaller, and a lone one larger

  static constexpr float LONE_REWARD_SCALE = 1.7f;

  float usual_scale = 0;  // of the pivot; 0: it wasn't filled yet
};

// Attention tells whoever taps a locked plate what opens it. It shows one hint at a time; a tap on the hint ends it
// sooner.
class Attention final : public Component {
 public:
  void Run(Place message);
  void ForceHide();
  bool IsHide() const { return !is_shown; }

 private:
  Task<void> ShowMessage(Ref<SceneObject> message);
  Task<void> ForceHideMessage(Ref<SceneObject> message);

  Ref<SceneObject> shown_message;
  Routine hide;
  bool is_shown = false;
};

}  // namespace game
