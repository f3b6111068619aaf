#include "progression/mail/ui_mail.h"

#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "progression/inventory/inventory.h"
#include "progression/mail/letter.h"
#include "records/progression/stock_enums.h"
#include "ui/lists/letter_scroll.h"
#include "ui/rewards/cards_apart.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/texts/ui_url_click_listener.h"
#include "ui/ui_extensions.h"

namespace game {

void UIMail::Start() {
  const std::vector<ItemAmount> rewards = letter->GetRewards();
  SceneObject& button = GetChild("continue_btn_anchor/continue_btn_anim/green_btn");
  UIExtensions::ChildText(button, "image/text", rewards.empty() ? L::T("Закрыть") : L::T("Забрать"));
  MakeButton(button, [this] { ReadLetter(); });
  FillTexts(GetChild("letter_screen_anchor/letter_screen_anim"));
  FillRewardPanel(GetChild("present_horizontal_panel"), rewards);
}

void UIMail::FillTexts(SceneObject& sheet) {
  UIExtensions::ChildText(sheet, "title_txt", letter->GetTitle());
  UIExtensions::ChildText(sheet, "letter_txt", "");
  UIExtensions::ChildText(sheet, "signature_txt", letter->GetSignature());
  SceneObject& scroll_view = game::GetChild(sheet, "scroll_view");
  Label& text = game::GetChild<Label>(scroll_view, "viewport/rect_mask/letter_txt");
  text.text = letter->GetText();
  UIUrlClickListener::Setup(text);
  AddComponentOnce<LetterScroll>(scroll_view);
}

void UIMail::FillRewardPanel(SceneObject& panel, const std::vector<ItemAmount>& rewards) {
  SceneObject& slot_template = game::GetChild(panel, "goal_slot");
  slot_template.SetActive(false);
  for (const ItemAmount& reward : rewards) {
    SceneObject& slot = slot_template.Clone(&game::GetChild(panel, "3hs_backplate"));
    slot.SetActive(true);
    FillRewardSlot(slot, reward);
  }
}

// FillRewardSlot names a reward that has no picture.
void UIMail::FillRewardSlot(SceneObject& slot, const ItemAmount& reward) {
  const std::string path = UIRewardUtils::GetIcon(reward, true);
  Image& icon = game::GetChild<Image>(slot, "goal_icon");
  UIExtensions::SetImage(icon, path, UIExtensions::SpriteFit::PreserveHeight);
  icon.SetEnabled(!path.empty());

  const std::string name = UIRewardUtils::GetRewardName(reward, false);
  const auto* const entry = path.empty() ? dynamic_cast<const ProtoEntry*>(UIRewardUtils::GetConf(reward)) : nullptr;
  UIExtensions::ChildText(slot, "text_counter", entry ? Format("{0}: {1}", {entry->name(), name}) : name);
}

void UIMail::OnClose() {
  UIWindowBase::OnClose();
  ItemAmount cards = IInventory::MakeItem(std::uint32_t(EnumStock::COLLECTION_CARD), 0);
  if (letter) {  // none when it is closed while it loads
    for (const ItemAmount& reward : letter->GetRewards())
      if (reward.proto_id == cards.proto_id) cards.amount += reward.amount;
    letter->OnRead();
  }
  if (cards.amount > 0) return CardsApart::open(cards, nullptr, on_close);
  if (on_close) on_close();
}

bool UIMail::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMail::alpha(float value) {
  AsComponent<CanvasGroup>(Owner()).alpha = value;
}

}  // namespace game
