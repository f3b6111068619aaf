#include "ui/rewards/ui_conditional_reward.h"

#include <utility>

#include "common/l.h"
#include "core/text/format.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/cards_apart.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

constexpr std::size_t SLOTS_IN_A_ROW = 5;
constexpr float FADE_DELAY = 0.25f;
constexpr float LANDING_SCALE = 1.1111f;

}  // namespace

void UIConditionalReward::Open(SettledItems rewards, std::function<void()> on_collect, const char* name) {
  const auto init = [=](UIConditionalReward& window) {
    window.rewards = rewards;
    window.on_collect = on_collect;
  };
  UI::OpenAsync<UIConditionalReward>(WindowClass::Named(name), {.init = init}).Forget();
}

void UIConditionalReward::Start() {
  Part("plate_anchor/plate_anim/ui_safe_area/title_txt").Write(L::T("Ваша награда!"));
  continue_btn = Part("plate_anchor/plate_anim/continue_btn_anchor/continue_btn");
  MakeContinueButton(continue_btn, [this] { Next(); });
  SetupSlots();
  for (std::size_t i = 0; i < slots.size(); ++i) FillSlot(*slots[i], rewards[i]);
}

void UIConditionalReward::SetupSlots() {
  const Place rows = Part("plate_anchor/plate_anim/reward_layouts");
  SetActiveAllChildren(rows, false);
  for (std::size_t k = 0; k < MAX_SLOTS; ++k) {
    SceneObject* const slot =
        rows.Find(Format("layout_{0:00}/reward_{1:00}/reward_01", {k / SLOTS_IN_A_ROW + 1, k + 1}));
    if (!slot) continue;
    slot->Parent()->SetActive(k < rewards.size());
    if (k >= rewards.size()) continue;
    slot->Parent()->Parent()->SetActive(true);
    slots.push_back(slot);
  }
}

void UIConditionalReward::FillSlot(Place slot, const ItemAmount& reward) {
  RewardSlots::Fill(slot, reward);
}

void UIConditionalReward::Next() {
  if (!continue_btn || !continue_btn->IsActiveSelf() || anims->helper->IsBusy()) return;
  continue_btn.Hide();
  CollectRewards();
}

bool UIConditionalReward::OnAndroidBack() {
  Next();
  return true;
}

void UIConditionalReward::OnClose() {
  UIWindowBase::OnClose();
  const bool is_collected = continue_btn && !continue_btn->IsActiveSelf();
  if (!is_collected && on_collect) on_collect();
}

void UIConditionalReward::CollectRewards() {
  using namespace SysScript;
  UIRewardUtils::Flight way{.additional_delay = FADE_DELAY, .target_scale = LANDING_SCALE};
  if (!slots.empty()) way.slots_offset = Place(*slots.front())["icon_placeholder"]->transform.LocalPosition();
  const CardsApart apart(slots, rewards, on_collect);
  auto flight = Script::Seq(MakeNode<DelegateGuard>([] { UI::SetUserInteractionRequiredFlag(true); },
                                                    [] { UI::SetUserInteractionRequiredFlag(false); }),
                            UIRewardUtils::BuildRewardsFlightScript(apart.slots, apart.rewards, way));
  const Ref<Animator> animator = &EnsureComponent<Animator>();
  auto fade = Script::Seq(MakeNode<WaitForSec>(FADE_DELAY),
                          MakeNode<DelegateExecOnce>([animator] { animator->SetTrigger("close"); }));
  anims->AnimationClose = RunnableNode(
      Script::ParalAll(Script::Seq(std::move(flight), MakeNode<DelegateExecOnce>(apart.then)), std::move(fade)));
  anims->can_block_other_uis = false;
  CloseSelf();
}

}  // namespace game
