// UIAddLives says how the player's lives stand, and offers more: for coins, from the club, or for an advertisement.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "progression/inventory/periodic_regenerator.h"
#include "records/shared/shared.h"
#include "records/shop/ads_enums.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AnimatedStockCounterLabel;
struct AdShowResult;

class UIAddLives final : public UIWindowBase, public UIWindowWithAvatar {
 public:
  static constexpr const char* NAME = "UIAddLives";
  static constexpr EnumAdPlacement ADS_PLACEMENT = EnumAdPlacement::ClubsLivesInbox;
  static constexpr std::int64_t ADS_LIVES_REWARD = 1;

  void OnCreated() override { SetupOffer(); }
  void Start() override;
  void Update() override;
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("sly"); }

  void PurchaseLives();
  void CompleteLivesPurchase(const SettledItems& rewards);  // the bank has sold these
  void OnAdImpressionComplete(const AdShowResult& result);

 private:
  using State = PeriodicRegenerator::State;
  struct Descriptions {
    std::string header, sub_header, description;
  };

  static Descriptions ResolveDescriptions(State state);
  void SetupLivesCounter();
  void BindButtons();
  void FillDescription();
  bool FillButtons(State state);  // false: there is none
  ItemAmount DefineCost() const;

  Task<void> CloseWhenCounted();
  Task<void> CountCoinsAndPurchase();
  void AskLives();
  static Task<void> OpenClubsSoon();
  void GetFreeLives();
  void WatchAd();
  void ShowBillingUI();
  void GrantLivesReward(const AdShowResult& ad, std::int64_t added_lives);

  void SetupOffer();  // of what runs beside the story, and brings more lives

  ItemAmount cost;
  std::int32_t ab_group_index = -1;
  State prev_state = State::None;
  std::int64_t prev_count = 0;
  Ref<AnimatedStockCounterLabel> money;
  SettledItems purchases;  // made in the bank from here, and not yet shown
  std::shared_ptr<void> offer;
};

}  // namespace game
