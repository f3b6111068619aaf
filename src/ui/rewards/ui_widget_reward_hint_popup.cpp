#include "ui/rewards/ui_widget_reward_hint_popup.h"

#include <span>

#include "common/fmt.h"
#include "common/g.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"

namespace game {
namespace {

constexpr std::string_view HINT_SLOT = "bonus_{0:00}";

SceneObject* FindHintLine(SceneObject& plate, std::string_view name, std::string_view other_name) {
  SceneObject* line = FindRecursive(plate, name);
  return line ? line : FindRecursive(plate, other_name);
}

std::size_t CountSlots(Place line) {
  int count = 0;
  while (line.Find(Format(HINT_SLOT, {count + 1}))) ++count;
  return static_cast<std::size_t>(count);
}

// FillHintLine gives the rewards that found no room. The last line is made longer for them if it can be.
std::span<const SettledItem> FillHintLine(Configs& configs, Place line, std::span<const SettledItem> rewards,
                                          bool is_last) {
  line.Show(!rewards.empty());
  const std::size_t wanted = is_last ? rewards.size() : std::min(rewards.size(), CountSlots(line));
  const std::vector<SceneObject*> slots = FillPlaces(line, HINT_SLOT, wanted);
  for (std::size_t i = 0; i < slots.size(); ++i)
    UIWidgetRewardHintPopup::SetRewardToSlot(configs, *slots[i], rewards[i]);
  return rewards.subspan(slots.size());
}

std::string HintCaption(const ConfBase& conf, const ItemAmount& reward) {
  if (dynamic_cast<const ProtoDecorToken*>(&conf) || dynamic_cast<const ProtoFestiveDecor*>(&conf))
    return static_cast<const ProtoItem&>(conf).name();
  if (const auto seconds = UIRewardUtils::GetDuration(conf, reward))
    return fmt::FmtIntervalHuman(*seconds, {.short_time = true});
  return Format("x{0:N0}", {reward.amount});
}

}  // namespace

void UIWidgetRewardHintPopup::Display(const SettledItems& rewards, SceneObject& attach_point, bool is_interactive) {
  Init(is_interactive);
  FillSlots(rewards);
  PositionAt(attach_point);
  Show();
}

// Init begins anew in a copy of a bubble, whose values still lead to the original.
void UIWidgetRewardHintPopup::Init(bool is_interactive) {
  if (layout == &Owner()) return;
  layout = &Owner();
  root = Part("gifts_message_anim");
  slot_root = root["plate_01"];
  anims = &AddComponentOnce<UIAnimHelper>(*layout);
  const auto hide = [popup = Ref(this)] {
    if (popup) popup->Hide();
  };
  const Place background_tap = root["background_tap"];
  background_tap.Show(is_interactive);
  if (is_interactive)
    background_tap.OnQuietPress(hide);
  else
    slot_root.OnQuietPress([] {});
  if (auto* window = Owner().GetInParents<UIWindowBase>()) window->AddCloseCb(hide);
}

void UIWidgetRewardHintPopup::PositionAt(SceneObject& attach_point) {
  layout->transform.SetPosition(attach_point.transform.Position());
  auto& rect = EnsureComponent<RectTransform>();
  rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2{0, -150});
}

// Playing ends a closing that is under way, which hides it.
void UIWidgetRewardHintPopup::Show() {
  layout->SetActive(true);
  anims->Play(NameHash("open"));
  if (!layout->IsActiveSelf()) Show();
}

UIWidgetRewardHintPopup& UIWidgetRewardHintPopup::Of(Place bubble) {
  auto& popup = AddComponentOnce<UIWidgetRewardHintPopup>(bubble);
  popup.Init(true);
  return popup;
}

void UIWidgetRewardHintPopup::ShowAt(const SceneObject& chest, Place bubble, const SettledItems& rewards) {
  UIWidgetRewardHintPopup& popup = Of(bubble);
  bubble->transform.SetPosition(chest.transform.Position());
  FillSlots(popup.slot_root, rewards, std::nullopt);
  popup.Show();
}

void UIWidgetRewardHintPopup::Hide() {
  if (!layout->IsActive()) return Disable();
  if (anims->IsPlayingAnything() && AsComponent<Animator>(*layout).IsIn("close")) return;  // it closes already
  anims->PlayThenDo(NameHash("close"), [popup = Ref(this)] {
    if (popup) popup->Disable();
  });
}

void UIWidgetRewardHintPopup::FillSlots(Place slot_root, const SettledItems& rewards) {
  const std::vector<SceneObject*> slots = FillPlaces(slot_root, "bonus_0{0}", rewards.size());
  for (std::size_t i = 0; i < slots.size(); ++i) {
    if (auto* label = GetFirstComponent<Label>(*slots[i]))
      label->text = UIRewardUtils::GetRewardName(rewards[i], false);
    if (auto* image = GetFirstComponent<Image>(*slots[i]))
      UIExtensions::SetImage(*image, UIRewardUtils::GetIcon(rewards[i], true), SpriteFit::PreserveHeight);
  }
}

void UIWidgetRewardHintPopup::FillSlots(Place root, const SettledItems& rewards,
                                        const std::optional<std::string>& title) {
  FillSlots(root, rewards, title, *G::self->conf);
}

void UIWidgetRewardHintPopup::FillSlots(Place root, SettledItems rewards, const std::optional<std::string>& title,
                                        Configs& configs) {
  if (title) root["text_title"].Write(*title);
  if (const Place main_line = FindRecursive(root, "bonus_line03_layout")) {
    std::optional<ItemAmount> main_reward;
    rewards = SelectMainReward(std::move(rewards), main_reward);
    main_line.Show(main_reward.has_value());
    if (main_reward) SetRewardToSlot(configs, main_line["bonus_01"], *main_reward);
  }
  SceneObject* const first = FindHintLine(root, "bonus_line01_layout", "bonus_top");
  SceneObject* const second = FindHintLine(root, "bonus_line02_layout", "bonus_bottom");
  const auto rest = FillHintLine(configs, first ? Place(*first) : root, rewards, !second);
  if (second) FillHintLine(configs, *second, rest, true);
}

SettledItems UIWidgetRewardHintPopup::SelectMainReward(SettledItems rewards, std::optional<ItemAmount>& main_reward) {
  auto chosen = rewards.end();
  for (auto reward = rewards.begin(); reward != rewards.end(); ++reward) {
    const ConfBase* conf = UIRewardUtils::GetConf(*reward);
    const bool is_first_avatar = chosen == rewards.end() && dynamic_cast<const ProtoGvntPlayerAvatar*>(conf);
    if (is_first_avatar || dynamic_cast<const ProtoFestiveDecor*>(conf)) chosen = reward;
  }
  main_reward.reset();
  if (chosen == rewards.end()) return rewards;
  main_reward = *chosen;
  rewards.erase(chosen);
  return rewards;
}

void UIWidgetRewardHintPopup::SetRewardToSlot(Configs& configs, Place slot, const ItemAmount& reward) {
  const auto* known = configs.Find<ConfBase>(reward.proto_id);
  slot.Show(known);
  if (!known) return;
  const ConfBase& conf = *known;
  slot["placeholder_60x60"].Draw(UIRewardUtils::GetIcon(conf, true), SpriteFit::PreserveHeight);
  if (const Place label = slot.Find("text")) label.Write(HintCaption(conf, reward));
}

}  // namespace game
