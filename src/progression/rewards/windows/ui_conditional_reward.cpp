/*
 * Shows up to MAX_SLOTS rewards in rows and gives them out in a closing animation. Start finds the
 * slots and fills them; Next then lets CollectRewards run once. Ordinary items fly off, while a
 * collection card is left out of the flight and gets a window of its own afterwards. Throughout,
 * slots[i] belongs to rewards[i], so the two must keep the same order.
 */
#include "progression/rewards/windows/ui_conditional_reward.h"

#include <utility>

#include "common/l.h"
#include "core/text/format.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "records/progression/stock_enums.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr std::size_t kSlotsInARow = 5;
constexpr float kFadeDelay = 0.25f;
constexpr float kLandingScale = 1.1111f;

bool IsCollectionCard(const ItemAmount& item) {
  return item.proto_id == std::uint32_t(EnumStock::COLLECTION_CARD);
}

}  // namespace

void UIConditionalReward::Open(std::vector<ItemAmount> rewards, std::function<void()> on_collect) {
  UI::OpenAsync<UIConditionalReward>([=](UIConditionalReward& window) {
    window.rewards = rewards;
    window.on_collect = on_collect;
  }).Forget();
}

void UIConditionalReward::Start() {
  ChildText("plate_anchor/plate_anim/ui_safe_area/title_txt", L::T("Ваша награда!"));
  continue_btn = &GetChild("plate_anchor/plate_anim/continue_btn_anchor/continue_btn");
  UIExtensions::SetupContinueButton(*continue_btn);
  MakeButton(*continue_btn, [this] { Next(); });
  SetupSlots();
  FillSlots();
}

void UIConditionalReward::SetupSlots() {
  SceneObject& rows = GetChild("plate_anchor/plate_anim/reward_layouts");
  SetActiveAllChildren(rows, false);
  // Rows count from 1, while the slot number runs on across them: k = 4 gives layout_01/reward_05
  // and k = 5 gives layout_02/reward_06. Unused slots are hidden, and a row is switched on only
  // when it holds a reward.
  for (std::size_t k = 0; k < MAX_SLOTS; ++k) {
    SceneObject* const slot =
        game::FindChild(rows, Format("layout_{0:00}/reward_{1:00}/reward_01", {k / kSlotsInARow + 1, k + 1}));
    if (!slot) continue;
    slot->Parent()->SetActive(k < rewards.size());
    if (k >= rewards.size()) continue;
    slot->Parent()->Parent()->SetActive(true);
    slots.push_back(slot);
  }
}

void UIConditionalReward::FillSlots() {
  for (std::size_t i = 0; i < slots.size(); ++i) RewardSlots::Fill(*slots[i], rewards[i]);
}

void UIConditionalReward::Next() {
  // Hiding the button below also serves as the mark that collecting has begun, so a second press
  // or the back key returns here.
  if (!continue_btn || !continue_btn->IsActiveSelf() || anims->helper->IsBusy()) return;
  continue_btn->SetActive(false);
  CollectRewards();
}

bool UIConditionalReward::OnAndroidBack() {
  Next();
  return true;
}

void UIConditionalReward::CollectRewards() {
  using namespace SysScript;
  UIRewardUtils::Flight way{.additional_delay = kFadeDelay, .target_scale = kLandingScale};
  if (!slots.empty()) way.slots_offset = game::GetChild(*slots.front(), "icon_placeholder").transform.LocalPosition();
  std::vector<SceneObject*> flying;
  std::vector<ItemAmount> items;
  // Slots and items are filtered together, so that the flight still gets lists that match by
  // index.
  for (std::size_t i = 0; i < slots.size(); ++i) {
    if (IsCollectionCard(rewards[i])) continue;
    flying.push_back(slots[i]);
    items.push_back(rewards[i]);
  }

  auto flight = Script::Seq(MakeNode<DelegateGuard>([] { UI::SetUserInteractionRequiredFlag(true); },
                                                    [] { UI::SetUserInteractionRequiredFlag(false); }),
                            UIRewardUtils::BuildRewardsFlightScript(flying, items, way));
  const Ref<Animator> animator = &EnsureComponent<Animator>();
  auto fade = Script::Seq(MakeNode<WaitForSec>(kFadeDelay),
                          MakeNode<DelegateExecOnce>([animator] { animator->SetTrigger("close"); }));
  // The flight and the fade run side by side, and what PrepareCards returns runs only after the
  // flight. PrepareCards itself is called here, while the script is being built, so the card's
  // icon is cloned before the window starts to close.
  anims->AnimationClose = RunnableNode(
      Script::ParalAll(Script::Seq(std::move(flight), MakeNode<DelegateExecOnce>(PrepareCards())), std::move(fade)));
  anims->can_block_other_uis = false;
  CloseSelf();
}

// Picks what follows the flight. With a collection card it is the card window, which receives
// on_collect to pass on; otherwise it is on_collect itself. The search stops at the first card.
std::function<void()> UIConditionalReward::PrepareCards() {
  for (std::size_t i = 0; i < slots.size(); ++i) {
    if (!IsCollectionCard(rewards[i])) continue;
    const Ref<SceneObject> card_icon = &CloneTpl(game::GetChild(*slots[i], "icon_placeholder"));
    card_icon->SetParent(UI::flight_reward.Get());
    return [cards = rewards[i], card_icon, then = on_collect] {
      UICollectionGainCards::Open(cards, card_icon.Get(), then);
    };
  }
  return on_collect;
}

}  // namespace game
