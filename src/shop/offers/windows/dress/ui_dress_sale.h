// The windows of a dress sale. On the first visit a gust of wind brings the new dress; later its wearer has it on.
#pragma once

#include <memory>
#include <string>

#include "engine/base/task.h"
#include "shop/offers/offer_window.h"
#include "shop/offers/windows/dress/dress_show.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/place.h"

namespace game {

class UIDressSaleBase : public UIPackWindow {
 public:
  void OnClose() override;

 protected:
  struct Dressing {
    float before_wind, before_dress, after;  // seconds
  };

  void SetupTexts(const std::string& title, const std::string& timer);
  void InitDress(SceneObject& avatar_pivot);  // of the first pack
  UIAnimHelper::Clip MakeDressing(Dressing times, std::string wind);
  static bool ShowDressIcon(Place icon, const Offer& pack);  // false: it has none for this player
  static std::int64_t GetCoins(const Offer& pack);
  static SettledItems GetBoosters(const Offer& pack);

 private:
  Task<void> PlayDressing(Dressing times, std::string wind);

  std::unique_ptr<DressShow> show;  // none: the pack holds no dress
};

class UIDressSale final : public UIDressSaleBase {
 public:
  struct Row {
    std::string cards, wind;      // where the cards of the dress and the coins stand, and what blows
    bool comes_in_a_bag = false;  // which the player opens
  };

  const Row* row = nullptr;

 private:
  void Fill() override;
  void FillCards(const Offer& pack);
  void FillBoosters(const Offer& pack);
  void DefineOpenAnim();
  void OpenBag();
};

// Two packs with a dress in each.
class UIDressSaleTwo final : public UIDressSaleBase {
 public:
  static constexpr const char* NAME = "UIDressSaleTwo";
  static constexpr std::size_t ENSURE_PACK_COUNT = 2;

 private:
  void Fill() override;
  void FillSlot(std::size_t number, const OfferPtr& pack);
  static void FillBoosters(Place slot, const Offer& pack);
};

void RegisterDressSale();

}  // namespace game
