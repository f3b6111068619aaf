#include "events/merge/windows/ui_gvnt_merge_field_guide_chips.h"

#include <algorithm>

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
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char* kLevels = "pivot/levels_horizontal_panel";
constexpr const char* kTooltip = "tooltip_easter";

}  // namespace

void UIGvntMergeFieldGuideChips::SafeStart() {
  if (anims) anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  Configs& configs = *base_gvnt->hub.configs;
  const ConfMergeField& conf =
      base_gvnt->hub.merge_fields->GetField(dynamic_cast<const IActivityWithMergeField&>(*base_gvnt)).conf;
  const std::uint32_t wanted = configs.Get<ProtoMergeItem>(chip_id).group;
  const auto found = std::ranges::find(conf.groups, wanted, &ConfMergeGroup::id);
  const ConfMergeGroup& group = found == conf.groups.end() ? conf.groups.at(0) : *found;
  ChildText("pivot/title/text", group.name());

  int level = 0;
  for (std::size_t i = 0; i < conf.allowed_items.size(); ++i) {
    const auto& item = configs.Get<ProtoMergeItem>(conf.allowed_items[i]);
    if (item.group != group.id) continue;
    SceneObject* const slot = FindChild(Format("{0}/level_slot_{1:00}", {kLevels, level + 1}));
    if (!slot) break;
    FillSlot(*slot, item, ++level, base_gvnt->progress().IsResourceSeen(std::int32_t(i)));
  }
  HideRest(level);
  tooltip = FindChild(std::string(kLevels) + "/" + kTooltip);
  if (tooltip) {
    UIExtensions::ChildText(*tooltip, "gifts_message_anim/plate_01/text_title", L::T("Вам нужен этот предмет!"));
    tooltip->SetActive(false);
  }
  ChildText("pivot/text_down", L::T("Соедените 2 одинаковых предмета, чтобы получить предмет следующего уровня"));
  ChildText("pivot/green_btn_anchor/green_btn/image/text", L::T("Понятно"));
  for (const char* button : {"pivot/green_btn_anchor/green_btn", "pivot/close_btn"})
    MakeButton(button, [this] { CloseSelf(); });
  StartRoutine(ShowTooltipAtFirst());
}

void UIGvntMergeFieldGuideChips::FillSlot(SceneObject& slot, const ProtoMergeItem& item, int level, bool is_known) {
  const bool is_chip = item.id == chip_id;
  slot.SetActive(true);
  game::GetChild(slot, "question").SetActive(!is_known && !is_chip);
  game::GetChild(slot, "back_grad").SetActive(is_chip);
  SceneObject& chip = game::GetChild(slot, "chip");
  chip.SetActive(is_known || is_chip);
  UIExtensions::SetImage(chip, item.icon, UIExtensions::SpriteFit::PreserveHeight);
  UIExtensions::ChildText(slot, "text_level", Format(L::T("Уровень {0} /note {0} - level of the item"), {level}));
  if (!is_chip) return;
  chip_slot = &slot;
  MakeButton(slot, [this] { ShowTooltip(); });
}

// The arrow that leads into a slot goes with it. A row's first slot has none.
void UIGvntMergeFieldGuideChips::HideRest(int used) {
  for (int i = used; i < GetChild(kLevels).ChildCount(); ++i) {
    if (SceneObject* const slot = FindChild(Format("{0}/level_slot_{1:00}", {kLevels, i + 1}))) slot->SetActive(false);
    if (i % COLUMNS_COUNT == 0) continue;
    if (SceneObject* const arrow = FindChild(Format("{0}/arrow_{1:00}", {kLevels, i - i / COLUMNS_COUNT})))
      arrow->SetActive(false);
  }
}

Task<void> UIGvntMergeFieldGuideChips::ShowTooltipAtFirst() {
  co_await Seconds{1.2f};
  if (chip_slot) ShowTooltip();
}

void UIGvntMergeFieldGuideChips::ShowTooltip() {
  if (!tooltip) return;
  tooltip->transform.SetLocalPosition(chip_slot->transform.LocalPosition() + Vec3(20, 0));
  tooltip->SetActive(true);
  if (SceneObject* const catcher = game::FindChild(*tooltip, "gifts_message_anim/background_tap"))
    catcher->SetActive(false);
  auto& animator = AsComponent<Animator>(*tooltip);
  if (IsOpen(animator)) return;
  animator.SetTrigger("open");
  hiding.Stop();
  hiding = StartRoutine(HideTooltip());
}

Task<void> UIGvntMergeFieldGuideChips::HideTooltip() {
  co_await Seconds{2};
  auto& animator = AsComponent<Animator>(*tooltip);
  const auto is_closed = [&animator] { return animator.IsIn("closed"); };
  animator.SetTrigger("close");
  co_await Until(is_closed);
  tooltip->SetActive(false);
}

}  // namespace game
