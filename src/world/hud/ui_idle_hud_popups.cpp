// The two popups in the HUD's own layout: the task at a marker, which is a state of the HUD's animation, and the offer
// to double a level's coins. They are never there together.
#include "common/g.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/offers.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/pointer/outside_click_handler.h"
#include "ui/sound/sound.h"
#include "world/hud/parts/double_level_reward_popup.h"
#include "world/hud/parts/quest_objective_popup.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_reward_milestones.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"

namespace game {

void UIIdleHud::InitQuestPopup() {
  quest_popup_root = Part("ui_safe_area/quest_task");
  quest_popup = std::make_unique<QuestObjectivePopup>(*quest_popup_root);
  AddComponentOnce<OutsideClickHandler>(*quest_popup_root).OnClickOutside = [this] { QuestPopupClose(); };
}

void UIIdleHud::QuestPopupShow(Quest& quest) {
  if (!quest_popup || !anims->helper->IsPlaying(UIAppearAnimations::StateOpened)) return;
  if (!G::self->main_story->GetCurrentQuestPack()) return;
  if (!double_level_reward_popup->IsVisible()) return OpenQuestPopup(quest);
  double_level_reward_popup->Hide([this, &quest] { QuestPopupShow(quest); });  // unless the HUD has left meanwhile
}

void UIIdleHud::OpenQuestPopup(Quest& quest) {
  const QuestPack& pack = *G::self->main_story->GetCurrentQuestPack();
  if (pack.rewards && pack.rewards->HasPendingRewards())
    quest_popup->SetupForRewardsPickup();
  else
    quest_popup->Setup(quest);
  Sound::PlayOnceAt("sound/ui/window_open");
  anims->helper->Play(UIAppearAnimations::StateQuestOpen);
  anims->AnimationClose = UIAppearAnimations::StateClose2;
}

void UIIdleHud::QuestPopupClose() {
  if (!anims->helper->IsPlaying(UIAppearAnimations::StateOpenedQuest)) return;
  Sound::PlayOnceAt("sound/ui/window_close");
  anims->helper->Play(UIAppearAnimations::StateQuestClose);
  UseDefaultCloseAnimation();
  StartRoutine(OfferDoubleRewardAtRest());
}

Task<void> UIIdleHud::OfferDoubleRewardAtRest() {
  while (!anims->helper->IsPlaying(UIAppearAnimations::StateOpened)) co_await NextFrame{};
  CheckAdDoubleLevelReward();
}

void UIIdleHud::InitDoubleLevelRewardPopup() {
  double_level_reward_popup = &AddComponentOnce<DoubleLevelRewardPopup>(Part("bottom_message_label"));
  double_level_reward_popup->Init();

  UIAnimHelper::Clip open(UIAppearAnimations::StateOpen);
  open.prepare_action = [this] {
    UseDefaultCloseAnimation();  // it may have been hidden with the task's popup
    CheckAdDoubleLevelReward();
  };
  anims->AnimationOpen = open;
  UseDefaultCloseAnimation();
}

void UIIdleHud::UseDefaultCloseAnimation() {
  UIAnimHelper::Clip close(UIAppearAnimations::StateClose);
  close.prepare_action = [this] { CloseDoubleRewardPopup(); };
  anims->AnimationClose = close;
}

void UIIdleHud::CheckAdDoubleLevelReward() {
  M3GameSession* const session = G::self->idle_mode->m3_mode->last_game;
  const bool can_be_doubled = session && session->is_win && session->displayed_money_reward != 0 &&
                              !session->money_reward_was_doubled && !session->IsBonusLevel();
  double_level_reward_offered = can_be_doubled && G::self->rewarded_ads->IsReady(DoubleLevelRewardPopup::AD_PLACEMENT);
  if (double_level_reward_offered) double_level_reward_popup->Show(*session);
}

void UIIdleHud::CloseDoubleRewardPopup() {
  if (double_level_reward_offered) double_level_reward_popup->Close();
}

}  // namespace game
