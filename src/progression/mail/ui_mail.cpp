/*
 * Fills the letter window from its letter: the button, the texts and one slot for each reward. The
 * letter must be set before Start, which uses it unchecked. The button and the Android back key
 * both end in CloseSelf, and nothing here calls the letter's OnRead.
 */
#include "progression/mail/ui_mail.h"

#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "progression/mail/letter.h"
#include "ui/lists/letter_scroll.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/texts/ui_url_click_listener.h"
#include "ui/ui_extensions.h"

namespace game {

void UIMail::Start() {
  const SettledItems rewards = letter->GetRewards();
  const Place button = Part("continue_btn_anchor/continue_btn_anim/green_btn");
  button["image/text"].Write(rewards.empty() ? L::T("Закрыть") : L::T("Забрать"));
  button.OnPress([this] { ReadLetter(); });
  FillTexts(Part("letter_screen_anchor/letter_screen_anim"));
  FillRewardPanel(Part("present_horizontal_panel"), rewards);
}

void UIMail::FillTexts(Place sheet) {
  sheet["title_txt"].Write(letter->GetTitle());
  // Emptied because the text goes into the label of the same name inside the scroll view.
  sheet["letter_txt"].Write("");
  sheet["signature_txt"].Write(letter->GetSignature());
  const Place scroll_view = sheet["scroll_view"];
  Label& text = scroll_view["viewport/rect_mask/letter_txt"].As<Label>();
  text.text = letter->GetText();
  UIUrlClickListener::Setup(text);
  AddComponentOnce<LetterScroll>(scroll_view);
}

void UIMail::FillRewardPanel(Place panel, const SettledItems& rewards) {
  const Place slot_template = panel["goal_slot"];
  // The slot serves only as a pattern: each clone is switched on by itself, and without rewards no
  // slot shows.
  slot_template.Hide();
  for (const ItemAmount& reward : rewards) {
    SceneObject& slot = slot_template->Clone(panel["3hs_backplate"]);
    slot.SetActive(true);
    FillRewardSlot(slot, reward);
  }
}

// FillRewardSlot names a reward that has no picture.
void UIMail::FillRewardSlot(Place slot, const ItemAmount& reward) {
  const std::string path = UIRewardUtils::GetIcon(reward, true);
  Image& icon = slot["goal_icon"].As<Image>();
  UIExtensions::SetImage(icon, path, SpriteFit::PreserveHeight);
  // An empty path means there is no picture, so the image is turned off.
  icon.SetEnabled(!path.empty());

  const std::string name = UIRewardUtils::GetRewardName(reward, false);
  // The cast yields null for a config that is no ProtoEntry, and the slot then shows the reward
  // name alone. An entry called "Lamp" with the reward name "x3" reads "Lamp: x3".
  const auto* const entry = path.empty() ? dynamic_cast<const ProtoEntry*>(UIRewardUtils::GetConf(reward)) : nullptr;
  slot["text_counter"].Write(entry ? Format("{0}: {1}", {entry->name(), name}) : name);
}

bool UIMail::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMail::alpha(float value) {
  AsComponent<CanvasGroup>(Owner()).alpha = value;
}

}  // namespace game
