#include "progression/collections/windows/ui_collection_page.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "progression/collections/windows/ui_collection_use_joker.h"
#include "progression/collections/windows/ui_collections.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

void UICollectionBase::Start() {
  collection->ResetMark();
  SceneObject& panel = GetChild("object_pivot/object_anim");
  UIExtensions::ChildText(panel, "title/text", collection->conf.name());
  UIExtensions::ChildText(panel, "top_message_container/text", L::T("Коллекция собрана!"));
  game::GetChild(panel, "top_message_container").SetActive(!collection->IsOpened());
  UIExtensions::ChildText(panel, "bottom_message_container/text",
                          L::T(collection->IsOpened() ? row->promise : row->praise));
  UIExtensions::ChildButton(panel, "close_btn", [this] { CloseSelf(); });
  InitCards(game::GetChild(panel, "collection_container"));
  InitProgress(game::GetChild(panel, "progressbar_anchor"));
  InitTooltip();
  ShowDress(true);
}

void UICollectionBase::InitCards(SceneObject& container) {
  UICollectionHelper::FillSlots(container, *collection, [this](SceneObject& slot, const ConfCollectionItem& card) {
    UICollectionHelper::InitCard(UICollectionHelper::MakeCard(slot, "collection_card"), card, *collection);
    MakeButton(slot, [this, &slot, &card] { ShowTooltip(slot, card); });
  });
}

void UICollectionBase::InitProgress(SceneObject& anchor) {
  anchor.SetActive(collection->IsOpened());
  UIExtensions::ChildText(anchor, "text_progress_counter", UICollectionHelper::FmtCardsCount(*collection));
  UICollectionHelper::ShowProgress(game::GetChild(anchor, "progressbar/progressbar"), *collection);
  UICollectionHelper::ShowFirstReward(game::GetChild(anchor, "booster_icon"), *collection);
}

void UICollectionBase::InitTooltip() {
  ChildText("tooltip_btn/hide_message_anim/use_btn/image/text", L::T("Использовать"));
  MakeButton("tooltip_btn/hide_message_anim/use_btn", [this] { UseJoker(); });
  MakeButton("tooltip_btn/background_tap", [this] {
    hiding.Stop();
    hiding = StartRoutine(HideTooltip(0));
  });
  GetChild("tooltip_btn").SetActive(false);
}

void UICollectionBase::ShowTooltip(SceneObject& slot, const ConfCollectionItem& card) {
  if (G::self->collections->GetJokerCount() <= 0 || UICollectionHelper::IsOwned(card)) return;
  cur_card = &card;
  GetChild("tooltip_btn").SetActive(true);
  GetChild("tooltip_btn/background_tap").SetActive(true);
  GetChild("tooltip_btn/hide_message_anim").transform.SetPosition(slot.transform.Position() + Vec3{2, 0, 0});
  GetChild<Animator>("tooltip_btn").SetTrigger("open");
  hiding.Stop();
  hiding = StartRoutine(HideTooltip(1.5f));
}

Task<void> UICollectionBase::HideTooltip(float delay) {
  co_await Seconds{delay};
  GetChild("tooltip_btn/background_tap").SetActive(false);
  GetChild<Animator>("tooltip_btn").SetTrigger("close");
  co_await Seconds{0.5f};
  GetChild("tooltip_btn").SetActive(false);
}

void UICollectionBase::UseJoker() {
  UI::Close<UICollections>();
  GetChild("tooltip_btn").SetActive(false);
  UICollectionUseJokerBase::Open(collection, cur_card, true);
  CloseSelf();
}

}  // namespace game
