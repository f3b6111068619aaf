// UIBlackFriday21 shows a ladder of packs, which are taken one after the other; some are free. Nothing else comes
// unasked while it is open.
#pragma once

#include <memory>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "shop/offers/offer_window.h"
#include "ui/place.h"

namespace game {

class SpecialOfferBlackFriday21;
class UIBlackFriday21;

// SpecialOfferBlackFriday21Item is a step of the ladder.
class SpecialOfferBlackFriday21Item {
 public:
  SpecialOfferBlackFriday21Item(Place root, OfferPtr pack, std::int32_t index, UIBlackFriday21& ui);

  void Refresh();  // after a step was taken

 private:
  SpecialOfferBlackFriday21& offer() const;
  bool IsPurchased() const;
  bool IsOpened() const;
  bool IsFree() const { return pack->usd_price == 0; }
  void FillRewards();  // settles them anew: a step taken before may have given what this one would
  void SetupTooltip();
  void SetupTooltipFreeReward();
  void ClickBuy();

  Place root;
  const OfferPtr pack;
  const std::int32_t index;
  UIBlackFriday21& ui;
  SettledItems rewards;  // as this player gets them
};

class UIBlackFriday21 final : public UIPackWindow {
 public:
  static constexpr const char* NAME = "UIBlackFriday21";

  UIBlackFriday21() = default;
  UIBlackFriday21(const UIBlackFriday21&) = delete;

  bool OnAndroidBack() override { return true; }
  void OnSuccessfulPurchase() override;  // or a claim

 private:
  friend SpecialOfferBlackFriday21Item;

  void Fill() override;
  void Show(bool show);
  Task<void> AnimRewards(std::vector<SceneObject*> slots, SettledItems rewards);
  static Task<void> CloseWindowAfterDelay(Ref<UIBlackFriday21> window, SettledItems rewards);
  Task<void> AnimOpenLock(Ref<SceneObject> lock);

  std::vector<std::unique_ptr<SpecialOfferBlackFriday21Item>> items;
};

// UIBlackFriday21Announce tells that the ladder is coming.
class UIBlackFriday21Announce final : public UIOfferWindow {
 public:
  static constexpr const char* NAME = "UIBlackFriday21Announce";
  void Start() override;
  bool OnAndroidBack() override { return true; }
};

}  // namespace game
