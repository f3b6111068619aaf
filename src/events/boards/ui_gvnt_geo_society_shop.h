// UIGvntGeoSocietyShop shows all that an event with quests gives for its currency, and which steps are done. It sells
// nothing: the board exchanges by itself. A step that was done since the player last looked is celebrated here.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "common/settled_items.h"
#include "events/boards/bonus_tooltip.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/events/rewards.h"
#include "ui/place.h"

namespace engine {
class ScrollView;
}

namespace game {

class GvntWithQuestRewards;

class UIGvntGeoSocietyShop final : public UIGvntShopBase {
 public:
  static constexpr const char* NAME = "UIGvntGeoSocietyShop";

  void SafeStart() override;
  void SafeUpdate() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

 private:
  struct Card {
    Place root;
    std::int32_t number;  // of the step, from 1
    std::uint32_t decor;  // 0: the step has nothing to celebrate
  };

  void InitTexts();
  void CountDone();
  void InitCards();
  void InitCard(const ConfGvntExchangeSpec& step, bool is_last);
  void InitGift(Place icon, const SettledItems& gift);
  bool IsCardExchanged(const Card& card) const;
  bool IsCardExchangeNotSeen(const Card& card) const;
  std::int32_t PlaceOfSeenMark(const Card& card) const;
  Task<void> ScrollAfterFirstTick();
  float GetPreviousCardPos() const;
  Task<void> PlayExchangeSeq(Card card);

  void ApplyReward(const SettledItems& reward);
  void OnFullPreview();
  void OnInfo();
  void OnExit();

  GvntWithQuestRewards* gvnt_gr = nullptr;
  std::unique_ptr<BonusTooltip> bonus_tooltip;
  std::vector<Card> card_views;
  Ref<ScrollView> scroll_rect;
  bool full_opened = false;
};

}  // namespace game
