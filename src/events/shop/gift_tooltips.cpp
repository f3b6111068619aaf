/*
 * Makes a bubble for each gift and ties its opening to a tap on that gift. The overload with
 * rewards goes through the plain one, then fills the plate of the bubble it gets back. The list of
 * bubbles also tells whether a template is still free, so after Clear the next Add uses the
 * template itself again.
 */
#include "events/shop/gift_tooltips.h"

#include <algorithm>
#include <optional>

#include "common/g.h"
#include "common/object_tree.h"
#include "progression/rewards/reward_utils.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui_extensions.h"

namespace game {

// Keeps the order: a box followed by coins gives the box's possible items, then the coins. Two
// boxes that share an item list it twice.
SettledItems GiftTooltips::Unpacked(const SettledItems& rewards) {
  SettledItems items;
  for (const SettledItem& reward : rewards) {
    const auto* const box = G::self->conf->Find<ProtoBoosterBox>(reward.proto_id);
    const SettledItems content = box ? RewardUtils::GetAllUniqueItems(box->reward) : SettledItems{reward};
    items.insert(items.end(), content.begin(), content.end());
  }
  return items;
}

Place GiftTooltips::Add(SceneObject& tpl, Place gift) {
  const bool is_taken = std::ranges::any_of(tooltips, [&](const auto& tooltip) { return tooltip == &tpl; });
  const Place tooltip = is_taken ? CloneTpl(tpl) : tpl;
  tooltip.Hide();
  tooltips.emplace_back(tooltip);
  gift.OnPress([popup = Ref(&UIWidgetRewardHintPopup::Of(tooltip)), tooltip, gift] {
    // The place is taken at the tap, so a gift that has moved since Add is still met. Only x
    // changes; the height stays the template's.
    UIExtensions::SetX(tooltip, tooltip->Parent()->transform.PointToLocal(gift->transform.Position()).x);
    popup->Show();
  });
  return tooltip;
}

void GiftTooltips::Add(SceneObject& tpl, Place gift, const SettledItems& rewards, const std::string& title) {
  const Place plate = Add(tpl, gift)["gifts_message_anim/plate_01"];
  UIWidgetRewardHintPopup::FillSlots(plate, Unpacked(rewards), title.empty() ? std::nullopt : std::optional(title));
}

}  // namespace game
