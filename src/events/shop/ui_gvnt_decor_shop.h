// UIGvntDecorShopBase sells an event's decor from a shelf of cards, below a bar with up to four gifts for a growing
// collection. Pieces are bought and placed in the house itself; whatever leads there comes back here.
#pragma once

#include <cstdint>

#include "events/popups/ui_gvnt_not_enough.h"
#include "events/shop/gift_tooltips.h"
#include "events/shop/milestone_bar.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/place.h"

namespace engine {
class ScrollView;
}

namespace game {

struct ConfGvntDecorShop;
struct ProtoFestiveDecor;

class UIGvntDecorShopBase : public UIGvntShopBase {
 public:
  // A decor's name, picture and stars on a card.
  static void FillDecorInfo(Place plate, const ProtoFestiveDecor& decor, std::uint32_t level, bool is_new);

  void SafeStart() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

 protected:
  // Item is a piece of decor on the shelf, with its place in the shop.
  struct Item {
    std::int32_t index;
    const ProtoFestiveDecor* decor;
    std::int64_t cost;
  };

  virtual void OnExit();
  virtual void Init() {}
  virtual std::int32_t WhatIsMissing() const { return 0; }  // a mode of the window that says so
  std::string CollectedText() const;

  Place Shelf(std::string_view path) { return root[path]; }

  const ConfGvntDecorShop* shop = nullptr;
  GvntProgress* progress = nullptr;
  Place root;

 private:
  void SetupButtons();
  void AddCards();
  void AddCard(const Item& item, std::uint32_t level);
  void SetupProgressBar();
  void AddGiftTooltip(std::int32_t milestone, SceneObject& icon);
  void SetupProgressAnimation();
  Task<void> PresentMilestone(std::int32_t index);
  Task<void> ScrollWhenDrawn();
  float GetMostRelevantScrollPos() const;
  std::int32_t FindMostRelevantDecorIdx() const;
  void ProceedToPurchase(const Item& item);
  void ApplyDecor(const Item& item);
  void OpenPurchase(const Item& item, std::function<void()> on_close);
  void PreviewAction();

  Ref<ScrollView> scroll_rect;
  Ref<SceneObject> card_tpl;
  std::int32_t total_decor = 0;  // the last card's number and one more
  MilestoneBar progress_bar;
  GiftTooltips milestone_tooltips;
};

class UIGvntDecorShop final : public UIGvntDecorShopBase {
 public:
  static constexpr const char* NAME = "UIGvntDecorShop";

 private:
  void Init() override;
  void OnExit() override;
  void SetupTmntButton();
  bool NeedShowTmnt() const;
  void OnTmnt();
};

class UIGvntGrowingPlantsDecorShop final : public UIGvntDecorShopBase {
 public:
  static constexpr const char* NAME = "UIGvntGrowingPlantsDecorShop";

 private:
  std::int32_t WhatIsMissing() const override { return UIGvntGrowingPlantsNotEnough::Plants; }
};

}  // namespace game
