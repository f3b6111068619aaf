#include "battlepass/windows/ui_battle_pass_main_base.h"

#include <algorithm>

#include "battlepass/battle_pass_hub.h"
#include "engine/canvas/scroll_view.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {

void UIBattlePassMainBase::ScrollToDecor(std::uint32_t index, float time) {
  const std::vector<SceneObject*> cards = GetCards();
  for (const BattlePassReward& reward : battle_pass->GetProgress().rewards.vip_rewards) {
    if (!battle_pass->GetHub().configs.Find<ProtoBattlePassCutsceneItem>(reward.item().proto_id)) continue;
    if (index-- == 0) return ContentScrollTo(*cards.at(std::size_t(reward.index)), time);
  }
}

void UIBattlePassMainBase::ScrollToReward(std::uint32_t index, float time) {
  const std::size_t count = battle_pass->GetProgress().rewards.vip_rewards.size();
  if (count > 0) ContentScrollTo(*GetCards().at(std::min<std::size_t>(index, count - 1)), time);
}

void UIBattlePassMainBase::ScrollToBegin() {
  ContentScrollTo(*GetCards().front(), SCROLL_TIME);
}

void UIBattlePassMainBase::ScrollToEnd() {
  ContentScrollTo(*GetCards().back(), SCROLL_TIME);
}

void UIBattlePassMainBase::ScrollToEndUnlock() {
  const std::vector<SceneObject*> cards = GetCards();
  std::size_t index = 0;
  while (index + 1 < cards.size() && !IsLockedCard(index)) ++index;
  ContentScrollTo(*cards.at(index), SCROLL_TIME);
}

void UIBattlePassMainBase::ScrollActivate(bool state) {
  GetScroll().horizontal = state;
}

void UIBattlePassMainBase::ContentScrollTo(SceneObject& card, float time) {
  UIExtensions::ScrollTo(GetScroll(), this, AsComponent<RectTransform>(card), UIExtensions::Axis::Horizontal, time);
}

void UIBattlePassMainBase::ShowPodium() {
  auto& animator = EnsureComponent<Animator>();
  if (animator.IsIn(StateOpenedWithoutPodium)) animator.SetTrigger(StateOpenPodium);
}

NameHash UIBattlePassMainBase::GetStateAnimationOpen() const {
  return tutorial_mode ? StateOpenWithoutPodium : UIAppearAnimations::StateOpen;
}

}  // namespace game
