// The horoscope's window: a card for each level with its reward, the box in which the rewards gather, and the avatar
// that the levels with one try lead to.
#pragma once

#include <vector>

#include "common/settled_items.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "ui/place.h"

namespace game {

class UITooltip;

// The final reward's picture, won or missed.
class HoroscopeAvatar {
 public:
  explicit HoroscopeAvatar(const MesaGameplayM3Accumulation& gameplay)
      : HoroscopeAvatar(gameplay, gameplay.GetFirstFinalReward()) {}
  HoroscopeAvatar(const MesaGameplayM3Accumulation& gameplay, const ItemAmount& reward);
  bool exists() const { return !icon.empty(); }  // the final reward may be something else, or nothing
  void Show(Place place, bool is_won) const;
  std::string WayToIt() const;

 private:
  std::int32_t levels;
  std::string icon, lose_icon;  // small layouts; empty where the reward is no avatar
};

class UIMesaHoroscopeCardWidget {
 public:
  // A level need not have a reward.
  UIMesaHoroscopeCardWidget(std::int32_t level, bool has_one_try, Place card, const SettledItems& reward,
                            std::function<void()> on_play);

  void ResetCardView();
  // These functions show what the level is: next, ahead, won, lost. Each does so at once, or with its animation.
  void Activate(bool animated) { Show(animated ? "activate" : "activated"); }
  void Open(bool animated) { Show(animated ? "open" : "opened"); }
  void Close(bool animated) {
    reward_icon.Hide();  // it lies in the box
    Show(animated ? "close" : "closed");
  }
  void Fail(bool animated) { Show(animated ? "fail" : "failed"); }
  void StartFly();
  void StopFly();

  Place card, reward_icon;

 private:
  void Show(const char* state);

  Place counter_1, counter_2;
  Vec3 start_reward_positions;
};

class UIMesaHoroscope final : public UIMesaReplayWindow {
 public:
  static constexpr const char* NAME = "UIMesaHoroscope";

  void Start() override;
  void OnPlay();

  MesaHoroscope* horoscope = nullptr;
  std::int32_t displayed_progress = 0;

 private:
  const MesaGameplayM3Accumulation& gameplay() const { return *horoscope->m3_gameplay; }
  void SetupTopPanel();
  void SetupTooltips();
  void InitView();
  void InitAvatar();
  void DropCompletedLevels();

  UIMesaHoroscopeCardWidget& GetCard(std::int32_t level) { return cards.at(std::size_t(level) - 1); }
  void DisplayProgress(std::int32_t progress);
  void UpdateBoxProgressText(std::int32_t progress);
  void UpdateAvatarProgress(std::int32_t level, bool won, bool animated);
  void UpdateMainAvatar(std::int32_t progress, bool animated);
  void ShowAvatarTooltip();
  void ShowPendingRewardTooltip();

  Task<void> HandleMesaFinished(EventPtr uie) override;
  Task<void> AnimateUIEvent(EventPtr uie) override;
  Task<void> AnimateProgressChange(std::int32_t was, std::int32_t now);
  Task<void> AnimateFlyRewardToBox(std::int32_t level);
  Task<void> AnimateActivateNextCard(std::int32_t level);

  std::vector<UIMesaHoroscopeCardWidget> cards;
  Ref<UITooltip> disposable_level_tooltip, avatar_tooltip, pending_reward_tooltip;
  Place box_btn, cards_root, avatar_root;
};

}  // namespace game
