/*
 * Fills one collection's page in Start, from the collection that its opener has set. A press on a
 * missing card shows a tooltip that offers to use a joker and hides itself after a while. The
 * pending hide is kept in one routine, which is stopped before another starts. Accepting the offer
 * closes this page and passes the card to the joker window.
 */
#include "progression/collections/windows/ui_collection_page.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "progression/collections/windows/ui_collection_use_joker.h"
#include "progression/collections/windows/ui_collections.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

void UICollectionBase::Start() {
  collection->ResetMark();
  const Place panel = Part("object_pivot/object_anim");
  panel["title/text"].Write(collection->conf.name());
  panel["top_message_container/text"].Write(L::T("Коллекция собрана!"));
  // IsOpened is true while cards are still being gathered, so the message that the collection is
  // complete appears when it is false.
  panel["top_message_container"].Show(!collection->IsOpened());
  panel["bottom_message_container/text"].Write(L::T(collection->IsOpened() ? row->promise : row->praise));
  panel["close_btn"].OnQuietPress([this] { CloseSelf(); });
  InitCards(panel["collection_container"]);
  InitProgress(panel["progressbar_anchor"]);
  InitTooltip();
  ShowDress(true);
}

void UICollectionBase::InitCards(SceneObject& container) {
  UICollectionHelper::FillSlots(container, *collection, [this](Place slot, const ConfCollectionItem& card) {
    UICollectionHelper::InitCard(UICollectionHelper::MakeCard(slot, "collection_card"), card, *collection);
    // The handler keeps a reference to the card, which belongs to the collection and not to the
    // page.
    slot.OnPress([this, slot, &card] { ShowTooltip(slot, card); });
  });
}

void UICollectionBase::InitProgress(Place anchor) {
  anchor.Show(collection->IsOpened());
  anchor["text_progress_counter"].Write(UICollectionHelper::FmtCardsCount(*collection));
  UICollectionHelper::ShowProgress(anchor["progressbar/progressbar"], *collection);
  UICollectionHelper::ShowFirstReward(anchor["booster_icon"], *collection);
}

void UICollectionBase::InitTooltip() {
  Part("tooltip_btn/hide_message_anim/use_btn/image/text").Write(L::T("Использовать"));
  Part("tooltip_btn/hide_message_anim/use_btn").OnPress([this] { UseJoker(); });
  Part("tooltip_btn/background_tap").OnPress([this] {
    hiding.Stop();
    hiding = StartRoutine(HideTooltip(0));
  });
  Part("tooltip_btn").Hide();
}

// An update may have added a card to a page that has paid already. It would bring nothing for a joker.
void UICollectionBase::ShowTooltip(Place slot, const ConfCollectionItem& card) {
  if (collection->IsReceived()) return;
  if (G::self->collections->GetJokerCount() <= 0 || UICollectionHelper::IsOwned(card)) return;
  cur_card = &card;
  Part("tooltip_btn").Show();
  // HideTooltip hides the background half a second before the rest, so a press in between has to
  // bring it back separately.
  Part("tooltip_btn/background_tap").Show();
  Part("tooltip_btn/hide_message_anim")->transform.SetPosition(slot->transform.Position() + Vec3{2, 0, 0});
  Part("tooltip_btn").As<Animator>().SetTrigger("open");
  hiding.Stop();
  hiding = StartRoutine(HideTooltip(1.5f));
}

// After ShowTooltip the closing starts at 1.5 seconds, and the tooltip is gone at 2, once the
// animation has had its half second. The background goes first, so another tap on it can't restart
// the closing.
Task<void> UICollectionBase::HideTooltip(float delay) {
  co_await Seconds{delay};
  Part("tooltip_btn/background_tap").Hide();
  Part("tooltip_btn").As<Animator>().SetTrigger("close");
  co_await Seconds{0.5f};
  Part("tooltip_btn").Hide();
}

// The button stays hidden until ShowTooltip has set cur_card, so there is a card to pass on.
void UICollectionBase::UseJoker() {
  UI::Close<UICollections>();
  Part("tooltip_btn").Hide();
  UICollectionUseJokerBase::Open(collection, cur_card, true);
  CloseSelf();
}

}  // namespace game
