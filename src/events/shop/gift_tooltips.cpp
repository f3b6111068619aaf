#include "events/shop/gift_tooltips.h"

#include <algorithm>
#include <optional>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "progression/rewards/reward_utils.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_window_base.h"

namespace game {
namespace {

// A box of boosters is told by what may be in it.
SettledItems Unpacked(const SettledItems& rewards) {
  SettledItems items;
  for (const SettledItem& reward : rewards) {
    const auto* const box = G::self->conf->Find<ProtoBoosterBox>(reward.proto_id);
    const SettledItems content = box ? RewardUtils::GetAllUniqueItems(box->reward) : SettledItems{reward};
    items.insert(items.end(), content.begin(), content.end());
  }
  return items;
}

}  // namespace

Place GiftTooltips::Add(SceneObject& tpl, Place gift) {
  const bool is_taken = std::ranges::any_of(tooltips, [&](const auto& tooltip) { return tooltip == &tpl; });
  const Place tooltip = is_taken ? CloneTpl(tpl) : tpl;
  tooltip.Hide();
  tooltips.emplace_back(tooltip);
  tooltip["gifts_message_anim/background_tap"].OnPress([this] { Hide(); });
  gift.OnPress([this, tooltip, gift] { ShowAt(*tooltip, *gift); });
  return tooltip;
}

void GiftTooltips::Add(SceneObject& tpl, Place gift, const SettledItems& rewards, const std::string& title) {
  const Place plate = Add(tpl, gift)["gifts_message_anim/plate_01"];
  UIWidgetRewardHintPopup::FillSlots(plate, Unpacked(rewards), title.empty() ? std::nullopt : std::optional(title));
}

void GiftTooltips::ShowAt(SceneObject& tooltip, const SceneObject& gift) {
  UIExtensions::SetX(tooltip, tooltip.Parent()->transform.PointToLocal(gift.transform.Position()).x);
  tooltip.SetActive(true);
  AsComponent<Animator>(tooltip).SetTrigger("open");
}

void GiftTooltips::Hide() {
  std::vector<Ref<SceneObject>> closing;
  for (const Ref<SceneObject>& tooltip : tooltips) {
    if (!tooltip || !tooltip->IsActiveSelf()) continue;
    AsComponent<Animator>(*tooltip).SetTrigger("close");
    closing.push_back(tooltip);
  }
  if (!closing.empty()) window->StartRoutine(HideLater(closing));
}

Task<void> GiftTooltips::HideLater(std::vector<Ref<SceneObject>> closing) {
  co_await Seconds(0.5f);
  for (const Ref<SceneObject>& tooltip : closing)
    if (tooltip) tooltip->SetActive(false);
}

}  // namespace game
