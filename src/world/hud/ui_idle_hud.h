// UIIdleHud lies over the house between levels: lives, coins and stars on top, the book and the play button below, and
// on both sides the icons of whatever runs.
//
// ui_idle_hud.cpp builds it and follows the game; the columns, the club's icon and the two popups have a file each.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "records/clubs/settings_enums.h"
#include "ui/place.h"
#include "world/hud/hud_elements.h"

namespace game {

class DoubleLevelRewardPopup;
class IconAdsChest;
class IconFacebook;
class IconMail;
class MesaBase;
class Quest;
class QuestObjectivePopup;
class SpecialOffer;

class UIIdleHud final : public UIIdleHudExt, public IRewardsFlightTargetUI {
 public:
  static constexpr const char* NAME = "UIIdleHud";
  static constexpr std::uint32_t CROSS_PROMO_INDICATOR_UNLOCK_LEVEL = 14;
  static constexpr std::uint32_t FB_ICON_LOCK_LEVEL = 300;  // the last that shows it
  static constexpr std::uint32_t RIGHT_ICONS_LIMIT = 4;     // more are reported
  static constexpr float WAIT_BEFORE_START_SHAKE_PARTY_SEC = 6;

  UIIdleHud();
  ~UIIdleHud() override;

  bool IsFullyOpen() const { return is_fully_open; }
  UIDailyQuestProgress* GetDailyQuestProgress() const override;  // none in a layout without the bar
  static void ShowUISettings();

  // The task at a marker
  void QuestPopupShow(Quest& quest);
  void QuestPopupClose();

  // The right column
  bool HasRightIcons();
  void RefreshSpecialOffers();
  void ShowMesaTooltipFosterKid() override;
  static bool CanShowFacebook();
  static bool HasUnreadNews();
  static bool HasDressSale();

  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnClose() override;
  void OnRelease() override { offers_refreshed.Leave(); }
  void HandleLanguageChange() override;
  bool OnAndroidBack() override;
  bool CanBeTop() const override { return false; }

  IRewardsFlightTarget* GetFlightTargetForCoins() override { return UIHudElements::GetFlightTargetForCoins(); }
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t proto_id) override {
    return UIHudElements::GetFlightTargetForLives(proto_id);
  }
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t proto_id) override {
    return UIHudElements::GetFlightTargetForM3Boosters(proto_id);
  }
  IRewardsFlightTarget* GetFlightTargetForStar() override;
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t) override { return nullptr; }
  bool IsReadyForRewardTargetFlight() override;
  std::uint32_t Priority() const override { return 0; }

  std::function<void()> after_full_open;  // once

  inline static Event<> OnFullOpen;
  inline static std::int32_t special_offer_icons_count = -1;  // until they are first drawn
  inline static std::uint32_t right_icons_count = 0;

 private:
  Place TopPanel();
  Place BottomPanel();
  Place RightPanel();
  void LetGoOfLocked();
  void InitLeftPanel();
  void InitDailyQuestProgressBar();
  void InitPlayButton();
  void InitCounters();
  void InitBottomPanel();
  void InitSettingsCorner();
  void OnAnimationEvent(const std::string& name);
  void OnQuestEvent();
  Task<void> WaitFullOpen();
  Task<void> ShakeParty();

  void InitQuestPopup();
  void OpenQuestPopup(Quest& quest);
  Task<void> OfferDoubleRewardAtRest();
  void InitDoubleLevelRewardPopup();
  void UseDefaultCloseAnimation();
  void CheckAdDoubleLevelReward();
  void CloseDoubleRewardPopup();

  void InitClubIcon();
  void CheckClubsAvailability();
  void CheckClubNotification();
  void CheckMyLastClub();
  static void OnOpenedClubClick();
  static void OnClosedClubClick();

  void InitRightPanel();
  SceneObject& RightContainer(const std::string& asset, const std::string& name);
  template <class Icon>
  IconMail& InitMail(const std::string& name);
  void InitFacebookIcon();
  bool InitMesaIcons();  // whether one shows
  bool InitMesaButtons(MesaBase* mesa, const std::string& asset, const std::string& name,
                       const std::string& button_path);
  bool InitMesaAdvent();
  Task<void> CloseMesaTooltipLater();
  bool RefreshSpecialOffer(SpecialOffer& offer);
  bool RefreshSpecialOfferGoldCounterIcons(SpecialOffer& offer);
  void ClickSpecialOffer(SpecialOffer& offer);
  void FitRightPanel();
  std::uint32_t CalcRightIconsAmount() const;
  bool RecalcRightIconsAmount();  // whether it has changed
  void RecalcRightIconsAmountIfNecessary();
  static void CheckHudRightIconsLimitReached();
  static void TrySendHudRightIconsLimitReachedStats();
  static void SendHudRightIconsLimitReachedStats(std::uint32_t stamp, std::uint32_t amount);

  static constexpr float wait_after_shake = 3;

  Ref<AnimatedStockCounterLabel> stars_counter;
  Ref<UIDailyQuestProgress> daily_quest_progress;
  Ref<SceneObject> quest_popup_root;
  std::unique_ptr<QuestObjectivePopup> quest_popup;
  Ref<DoubleLevelRewardPopup> double_level_reward_popup;
  Place club_opened_button, club_closed_button;
  std::optional<ClubFlag> last_flag_club;
  std::unique_ptr<IconAdsChest> ads_chest_button;  // may be none
  Ref<IconMail> mail_button, mail_button_for_vip;
  std::unique_ptr<IconFacebook> fb_button;
  std::vector<Ref<SceneObject>> mesa_icons;
  Ref<SceneObject> mesa_tooltip_layout;
  Subscription animation_events, quest_events, offers_refreshed;
  bool can_accept_rewards = false;
  bool is_fully_open = false;
  bool double_level_reward_offered = false;
};

}  // namespace game
