/*
 * Shows the merge chain of one group and points a tooltip at the item chip_id. SafeStart picks the
 * group, collects its items from those the field allows and hands them to ShowChain, which fills
 * the slots of the layout and hides the arrows left over. FillSlot stores the wanted item's slot
 * in chip_slot, so the chain has to be filled before a tooltip can be placed. The tooltip opens by
 * itself after a delay and again on a tap on that slot; both ways go through ShowTooltip, which
 * keeps a single closing routine in hiding.
 */
#include "events/merge/windows/ui_gvnt_merge_field_guide_chips.h"

#include <algorithm>
#include <cmath>

#include "common/l.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/gvnt_hub.h"
#include "events/merge/merge_field.h"
#include "events/merge/merge_fields_manager.h"
#include "records/events/merge_field.h"
#include "save/configs.h"
#include "ui/motion/open_states.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"

namespace game {
namespace {

constexpr const char* LEVELS = "pivot/levels_horizontal_panel";
constexpr const char* TOOLTIP = "tooltip_easter";

}  // namespace

void UIGvntMergeFieldGuideChips::SafeStart() {
  if (anims) anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  Configs& configs = *base_gvnt->hub.configs;
  const ConfMergeField& conf =
      base_gvnt->hub.merge_fields->GetField(dynamic_cast<const IActivityWithMergeField&>(*base_gvnt)).conf;
  const std::uint32_t wanted = configs.Get<ProtoMergeItem>(chip_id).group;
  const auto found = std::ranges::find(conf.groups, wanted, &ConfMergeGroup::id);
  // An item whose group the field doesn't list falls back to the field's first group, and title
  // and chain then both show that one. The wanted item is not in it, so chip_slot stays empty and
  // no tooltip appears. Without any groups the title is blank and the chain is gathered by the
  // item's own group id.
  const ConfMergeGroup* const group = found != conf.groups.end() ? &*found
                                      : conf.groups.empty()      ? nullptr
                                                                 : &conf.groups[0];
  Part("pivot/title/text").Write(group ? group->name() : "");

  Chain chain;
  // The index matters as well as the item: IsResourceSeen is asked by the position in
  // allowed_items, not by the item's id. Filtering the list before this loop would shift the
  // positions and mark the wrong items as known.
  for (std::size_t i = 0; i < conf.allowed_items.size(); ++i) {
    const auto* const item = configs.Find<ProtoMergeItem>(conf.allowed_items[i]);
    if (item && item->group == (group ? group->id : wanted))
      chain.push_back({item, base_gvnt->progress().IsResourceSeen(std::int32_t(i))});
  }
  ShowChain(chain);
  tooltip = FindPart(std::string(LEVELS) + "/" + TOOLTIP);
  if (tooltip) {
    tooltip["gifts_message_anim/plate_01/text_title"].Write(L::T("Вам нужен этот предмет!"));
    tooltip.Hide();
  }
  Part("pivot/text_down").Write(L::T("Соедените 2 одинаковых предмета, чтобы получить предмет следующего уровня"));
  Part("pivot/green_btn_anchor/green_btn/image/text").Write(L::T("Понятно"));
  for (const char* button : {"pivot/green_btn_anchor/green_btn", "pivot/close_btn"})
    Part(button).OnPress([this] { CloseSelf(); });
  StartRoutine(ShowTooltipAtFirst());
}

// ShowChain leaves out the first levels if the layout has too few places to show the wanted item, too.
void UIGvntMergeFieldGuideChips::ShowChain(const Chain& chain) {
  const std::vector<SceneObject*> slots = FillPlaces(Part(LEVELS), "level_slot_{0:00}", chain.size());
  const auto is_chip = [this](const Level& level) { return level.item->id == chip_id; };
  const auto end = std::size_t(std::ranges::find_if(chain, is_chip) - chain.begin()) + 1;
  // The visible part ends with the wanted item if the places don't reach it from the start. With
  // 10 levels, 8 places and the wanted item ninth, end is 9 and first is 1, so levels 2 to 9 are
  // shown. If the item is missing, end is one more than the size and the row starts at level 1.
  const std::size_t first = end > chain.size() ? 0 : std::max(end, slots.size()) - slots.size();
  for (std::size_t i = 0; i < slots.size(); ++i) FillSlot(slots[i], chain[first + i], int(first + i) + 1);
  HideArrows(int(slots.size()));
}

// The wanted item is drawn even if the player has never had it; other unknown ones get the
// question mark. The number counts from the start of the whole chain, so levels that were left out
// still count.
void UIGvntMergeFieldGuideChips::FillSlot(Place slot, const Level& level, int number) {
  const auto& [item, is_known] = level;
  const bool is_chip = item->id == chip_id;
  slot["question"].Show(!is_known && !is_chip);
  slot["back_grad"].Show(is_chip);
  const Place chip = slot["chip"];
  chip.Show(is_known || is_chip);
  chip.Draw(item->icon, SpriteFit::PreserveHeight);
  slot["text_level"].Write(Format(L::T("Уровень {0} /note {0} - level of the item"), {number}));
  if (!is_chip) return;
  chip_slot = slot;
  slot.OnPress([this] { ShowTooltip(); });
}

// The arrow that leads into a slot goes with it. A row's first slot has none.
void UIGvntMergeFieldGuideChips::HideArrows(int used_slots) {
  // The child count is just an upper limit, as the tooltip is in the same panel; names that lead
  // to no arrow are skipped.
  for (int i = used_slots; i < Part(LEVELS)->ChildCount(); ++i) {
    if (i % COLUMNS_COUNT == 0) continue;
    // Arrows are numbered without a gap at the start of a row, so one is taken off for each row
    // before. With 4 columns slot 5 has arrow 5 - 1 = 4, and slot 9 has arrow 9 - 2 = 7.
    if (const Place arrow = FindPart(Format("{0}/arrow_{1:00}", {LEVELS, i - i / COLUMNS_COUNT}))) arrow.Hide();
  }
}

Task<void> UIGvntMergeFieldGuideChips::ShowTooltipAtFirst() {
  co_await Seconds{1.2f};
  if (chip_slot) ShowTooltip();
}

// The tooltip stands on the slot's right, or on its left where it would leave the window.
void UIGvntMergeFieldGuideChips::PlaceTooltip() {
  const Vec3 slot = chip_slot->transform.LocalPosition();
  const float side = slot.x > 0 ? -1 : 1;
  tooltip->transform.SetLocalPosition(slot + Vec3(20 * side, 0));
  const Place bubble = tooltip["gifts_message_anim"];
  // The absolute value makes the placing repeatable: a second call doesn't flip the bubble back.
  UIExtensions::SetX(*bubble, side * std::abs(bubble->transform.LocalPosition().x));
  // A scale of -1 mirrors the bubble for the left side. The text inside it gets the same scale,
  // and the two cancel out, so that it stays readable.
  for (const Place& part : {bubble, bubble["plate_01/text_title"]}) part->transform.SetLocalScale({side, 1, 1});
}

void UIGvntMergeFieldGuideChips::ShowTooltip() {
  if (!tooltip) return;
  PlaceTooltip();
  tooltip.Show();
  if (const Place catcher = tooltip.Find("gifts_message_anim/background_tap")) catcher.Hide();
  auto& animator = tooltip.As<Animator>();
  // A tap while the tooltip is open doesn't prolong its two seconds.
  if (IsOpen(animator)) return;
  animator.SetTrigger("open");
  // An earlier routine may still be waiting for the closing to end, and would hide the tooltip
  // that is opening now.
  hiding.Stop();
  hiding = StartRoutine(HideTooltip());
}

// The trigger only starts the closing. The object stays shown until the animator has reached its
// closed state, or the animation would be cut off.
Task<void> UIGvntMergeFieldGuideChips::HideTooltip() {
  co_await Seconds{2};
  auto& animator = tooltip.As<Animator>();
  const auto is_closed = [&animator] { return animator.IsIn("closed"); };
  animator.SetTrigger("close");
  co_await Until(is_closed);
  tooltip.Hide();
}

}  // namespace game
