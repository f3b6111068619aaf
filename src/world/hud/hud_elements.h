// UIHudElements is what all windows over the world have in common: coins and lives with their marks, the play button,
// the places that rewards fly to, and three columns of icons.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "core/time/time_utils.h"
#include "match3/mode/btn_play_next_level.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "ui/windows/ui_window_base.h"
#include "world/hud/icons/activity_icon_button.h"

namespace game {

class AnimatedStockCounterLabel;
class LivesCounterView;
class SpecialOffersManager;
class UIDailyQuestProgress;

class UIHudElements : public UIWindowBase {
 public:
  // A feature's icon, as a row.
  struct IconRow {
    std::string name;           // its container is "<name>_anchor", its body "<name>_anim"
    std::string asset = {};     // of the body; empty when the icon finds out by itself
    std::string reminder = {};  // the path of what shakes, below the container
    IconReminder::Priority priority = IconReminder::Priority::TMNT;
    float score_anim_delay = 0.7f;
  };

  void Init(LevelSequenceManager& levels, SpecialOffersManager* offers);  // before it starts
  static void ShowMark(Place mark, bool show);
  static void OnNextLevel(LevelSequence* sequence, BonusLevels* bonus_levels);

  // Coins
  void InitMoneyCounter(Place counter);
  void CheckBankMarketingActions(bool force);
  static bool IsBankMarketingActionsReady();
  static void ShowBillingUI();

  // Lives
  void InitLivesCounter(Place counter);
  void CheckNewClubGifts();
  void OnLivesIndicatorClick();
  bool LivesAdIsReady();
  void LivesAdForcePoll() { lives_ad_poll_interval.reset(); }

  // Icons. Containers come hidden; an icon shows itself when its column checks it.
  template <class Icon>
  Icon& AddLeftIcon(const IconRow& row) {
    return AddIcon<Icon>(left_icons, CreateContForActivityIcon(row.name, *cont_left_icon_tmp), row);
  }
  template <class Icon>
  Icon& AddRightIcon(const IconRow& row) {
    return AddIcon<Icon>(right_icons, CreateContForActivityIcon(row.name, *cont_right_icon_tmp), row);
  }
  template <class Icon>
  Icon& AddIcon(ActivityIcons& column, SceneObject& container, const IconRow& row) {
    Icon& icon = AddComponentOnce<Icon>(container);
    Enlist(icon, column, row);
    return icon;
  }
  SceneObject& CreateLeftIcon(const std::string& asset, const std::string& name);  // a container with its body
  SceneObject& CreateRightIcon(const std::string& asset, const std::string& name);
  static SceneObject& CreateContForActivityIcon(const std::string& name, const SceneObject& container_template);
  static Place CreateActivityIcon(const std::string& asset, SceneObject& container, const std::string& name);
  void CheckActivities();  // every frame
  void RefreshPlayButtons();
  void TryIcon(const std::string& name, const std::function<void()>& work);
  bool IsPlayingActivities() const;
  std::int32_t GetLeftIconsCount() const;

  // The house's HUD, and what only that has.
  static bool HomeIsOpen();
  virtual UIDailyQuestProgress* GetDailyQuestProgress() const { return nullptr; }
  virtual void ShowMesaTooltipFosterKid() {}
  void ShowMesaTooltipNestling() {}

  virtual IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t proto_id);
  virtual IRewardsFlightTarget* GetFlightTargetForCoins();
  virtual IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t proto_id);

  IconReminders icon_reminders;
  ActivityIcons left_icons{4}, right_icons{1}, bottom_icons{2};

 protected:
  static bool IsTenthFrame();
  void SetupLivesCounterMaxLabel();

  std::unique_ptr<BtnPlayNextLevel> play_button;
  LevelSequenceManager* levels_manager = nullptr;
  SpecialOffersManager* special_offers = nullptr;
  Ref<AnimatedStockCounterLabel> money_counter;
  Ref<LivesCounterView> lives_view;
  Ref<SceneObject> cont_left_icon_tmp, cont_right_icon_tmp;

 private:
  void Enlist(ActivityIconButton& icon, ActivityIcons& column, const IconRow& row);
  void SetupBankMarkReminder();
  void SetupLivesIconReminder();

  Ref<SceneObject> bank_mark;    // the offerwall pays more than usual
  Ref<SceneObject> action_mark;  // the bank gives more coins than usual
  Ref<SceneObject> gift_mark, advert_mark;
  TimeIntervalFlag sale_indicator_polling_stamp{30};
  std::set<std::string> broken_icons;
  std::optional<TimeIntervalFlag> lives_ad_poll_interval;
  bool lives_ad_ready = false;
};

// UIIdleHudExt is a HUD that other windows may hide.
class UIIdleHudExt : public UIHudElements, public UIIdleHudBase {};

}  // namespace game
