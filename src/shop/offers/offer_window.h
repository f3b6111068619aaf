// UIOfferWindow is what the windows of special offers share: a character, the time that is left, and the way to the
// store. UIPackWindow sells packs. A window says only where its layout has them.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "shop/bank/pack_rewards.h"
#include "shop/billing/offer.h"
#include "shop/offers/special_offer_window.h"
#include "ui/place.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UIOfferWindow : public UISpecialOfferWindow, public UIWindowWithAvatar {
 public:
  UIAvatarSpec GetAvatarSpec() const override;  // whom the offer's record names
  bool OnAndroidBack() override;

 protected:
  enum class Minutes { IfAny, Always };  // in the last minute

  // Windows without paper, whose parts stand on the tint
  inline static const std::string TINT_TOP = "ui_safe_area/top_panel_anim/",
                                  TINT_BOTTOM = "ui_safe_area/bottom_panel_anim/",
                                  TINT_TIME = TINT_TOP + "time_counter_anchor/time_counter_anim/time_counter/text";
  static std::string ForTint(const std::string& text);   // that was written for paper
  static std::string OnTopPanel(std::string_view part);  // of a wide window
  void MakeCloseButton(std::string_view path);
  void SetupAvatar(std::string_view pivot = "texture_render/pivot");
  // The sentence has a place for the time, "{0}". If there is no sentence, the time stands alone.
  void SetupTimer(SceneObject& label, const std::string& sentence = "{0}", Minutes minutes = Minutes::IfAny);

  // The offer may have ended while the window is open. Then nothing is sold, and the window goes.
  void Buy(const OfferPtr& pack);
  void BuyIfStoreAnswers(const OfferPtr& pack);                // or else tells the player why it doesn't, and closes
  void ToBank(std::optional<OfferList> priority_offers = {});  // these first; closes, and leads there from the house
  void ReportClick() const;
  static void ReportOpening(std::string_view window);
  static void ReportButton(const std::string& button);
};

class UIPackWindow : public UIOfferWindow {
 public:
  void Start() override;

 protected:
  struct PlateParts {
    PackRewards::Paths rewards;
    const char* button = "btn";
    const char* old_price = nullptr;  // none: it isn't shown
  };

  // Places of the rewards on a plate without a panel behind them.
  static constexpr const char* FLAT_PLATE_REWARDS[] = {"bonus_set_pivot/panel_01_anchor/panel_01_pivot/panel_01",
                                                       "bonus_set_pivot/pivot_01_anchor/pivot_01/panel_02_anchor",
                                                       "bonus_set_pivot/pivot_01_anchor/pivot_01/panel_03_anchor",
                                                       "bonus_set_pivot/pivot_02_anchor/pivot_02/panel_04_anchor",
                                                       "bonus_set_pivot/pivot_02_anchor/pivot_02/panel_05_anchor",
                                                       "bonus_set_pivot/pivot_03_anchor/pivot_03/panel_06_anchor",
                                                       "bonus_set_pivot/pivot_03_anchor/pivot_03/panel_07_anchor",
                                                       "bonus_set_pivot/pivot_04_anchor/pivot_04/panel_08_anchor",
                                                       "bonus_set_pivot/pivot_04_anchor/pivot_04/panel_09_anchor"};

  virtual void Fill() = 0;  // once there are packs
  void FillPlate(Place plate, const OfferPtr& pack, const PlateParts& parts, std::function<void()> on_click);
  static void SetupBuyButton(Place button, const Offer& pack, std::function<void()> on_click);
  static void ShowOldPrice(Place label, const Offer& pack);  // unless it is the price of today
  static void ShowDiscount(Place mark, const Offer& pack, const char* number = "text_01", const char* word = "text_02");

  OfferList packs;
};

}  // namespace game
