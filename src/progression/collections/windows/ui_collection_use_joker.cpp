/*
 * Lets the player choose missing cards and exchange jokers for them. Open decides which
 * collections are offered and may preselect a card; Start then builds the first plates, and more
 * follow on request. Toggle keeps the selection, the count of jokers left and the drawn cards in
 * step. The window is left through Confirm or Leave, which share one flag so that just one of them
 * takes effect, and both lead back to the collections.
 */
#include "progression/collections/windows/ui_collection_use_joker.h"

#include "common/g.h"
#include "common/l.h"
#include "core/collections.h"
#include "engine/canvas/button.h"
#include "engine/canvas/scroll_view.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "progression/collections/windows/ui_collections.h"
#include "progression/inventory/inventory.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char* JOKER_TOP_PANEL = "ui_safe_area/top_panel_anchor/top_panel_anim";
constexpr std::size_t PLATES_AT_ONCE = 3;

// The result points into the manager's groups and owns nothing, so those collections must stay in
// place while the window uses them.
std::vector<const Collection*> CollectionsForJokers(const CollectionsManager& manager) {
  std::vector<const Collection*> offered;
  for (const CollectionGroup& group : manager.groups) {
    if (group.IsLocked() || manager.CheckLockedByDLC(group.id)) continue;
    for (const Collection& collection : group.collections)
      if (collection.IsOpened()) offered.push_back(&collection);
  }
  return offered;
}

void ReopenCollections() {
  UI::OpenAsync<UICollections>().Forget();
}

}  // namespace

void UICollectionUseJokerBase::Open(const Collection* collection, const ConfCollectionItem* card, bool wait_other_ui) {
  const auto offered = collection ? std::vector{collection} : CollectionsForJokers(*G::self->collections);
  const auto init = [offered, card](UICollectionUseJokerBase& window) {
    window.opened_collections = offered;
    // Without this check a player with no jokers would start with one card selected and a count of
    // 0 - 1 = -1.
    if (card && G::self->collections->GetJokerCount() > 0) window.selected = {card->id};
  };
  // The number of collections picks the window, not the argument: a null collection with a single
  // one on offer also gets the single plate.
  const char* const name = offered.size() == 1 ? "UICollectionUseJokerSinglePlate" : "UICollectionUseJoker";
  UI::OpenAsync<UICollectionUseJokerBase>(WindowClass::Named(name), {.init = init, .wait_other_ui = wait_other_ui})
      .Forget();
}

void UICollectionUseJokerBase::Start() {
  const std::int64_t owned = G::self->collections->GetJokerCount();
  // A preselected card has its joker set aside already: 3 owned and 1 selected leave 2.
  joker_count = owned - std::ssize(selected);
  const Place top = Part(JOKER_TOP_PANEL);
  top["title/title_text"].Write(L::T("Применить Посылку"));
  top["title/bottom_text"].Write(L::T("Превратите посылку в любую недостающую карту!"));
  top["close_btn"].OnQuietPress([this] { Leave(); });
  Part("ui_safe_area/bottom_text").Write(L::T("У вас нет ни одной посылки"));
  Part("ui_safe_area/bottom_text").Show(owned == 0);

  const Place button = Part("ui_safe_area/bottom_btn");
  for (const char* label : {"image/text", "image_lock/text"}) button[label].Write(L::T("Применить"));
  button.Show(owned > 0);
  button.OnPress([this] { Confirm(); });
  if (row->scrolls) Part("ui_safe_area/scroll_btn").OnPress([this] { LoadNextPlates(); });
  ShowSelection();
  BuildPlates();
}

void UICollectionUseJokerBase::BuildPlates() {
  const Place pattern = Part(row->collection_container);
  // The pattern serves for cloning and stays hidden; FillPlate shows each clone.
  pattern.Hide();
  // With 7 collections the calls bring the total to 3, then 6, then 7. The scroll button goes once
  // all of them have plates.
  const std::size_t count = std::min(plates.size() + PLATES_AT_ONCE, opened_collections.size());
  while (plates.size() < count) {
    SceneObject& plate = CloneTpl(pattern);
    FillPlate(plate, *opened_collections[plates.size()]);
    plates.push_back(&plate);
  }
  if (row->scrolls) Part("ui_safe_area/scroll_btn").Show(count < opened_collections.size());
}

void UICollectionUseJokerBase::FillPlate(Place plate, const Collection& collection) {
  const CollectionGroup& group = *G::self->collections->GetGroup(collection.group_id);
  plate->SetName(Format("collection_{0}_{1}", {group.id, collection.index_in_group}));
  plate.Show();
  plate["title"].Write(Format("{0}. {1}", {group.title(), collection.conf.name()}));
  plate["card_countert/plate/text_counter"].Write(UICollectionHelper::FmtCardsCount(collection));

  const Place bonus = plate["bonus_countert"];
  const SettledItems rewards = collection.GetRewards();
  bonus.Show(!rewards.empty());
  if (!rewards.empty()) {
    const ItemAmount& reward = rewards.front();
    bonus["icon_container/icon"].Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::PreserveHeight);
    bonus["plate/text_counter"].Write(UIExtensions::FmtAmount(reward));
  }
  UICollectionHelper::FillSlots(plate["card_container"], collection,
                                [this](SceneObject& slot, const ConfCollectionItem& card) { FillSlot(slot, card); });
}

void UICollectionUseJokerBase::FillSlot(Place slot, const ConfCollectionItem& card) {
  SceneObject& object = UICollectionHelper::MakeCard(slot["card_place"], "collection_card");
  UICollectionHelper::InitCard(object, card, Contains(selected, card.id));
  // Each drawn copy is recorded under the card's id, so that Toggle can find it again.
  shown_cards.emplace(card.id, &object);
  // An owned card gets no handler and so can't be selected.
  if (!UICollectionHelper::IsOwned(card)) slot.OnPress([this, &card] { Toggle(card); });
}

void UICollectionUseJokerBase::LoadNextPlates() {
  // The index is taken before BuildPlates adds to the plates. With 3 of 7 built it is 3, the first
  // new plate; with all 7 built it is limited to 6, so that it still names a plate.
  const std::size_t first_new = std::min(plates.size(), opened_collections.size() - 1);
  BuildPlates();
  auto& scroll =
      Part("ui_safe_area/collections_use_joker_anchor/collections_use_joker_anim/content/scroll_view").As<ScrollView>();
  UIExtensions::ScrollTo(scroll, this, AsComponent<RectTransform>(*plates[first_new]), UIExtensions::Axis::Horizontal,
                         0.5f);
}

// Several collections may have the same card.
void UICollectionUseJokerBase::Toggle(const ConfCollectionItem& card) {
  // The erase returns how many ids it removed, so it both deselects the card and tells whether it
  // was selected.
  const bool was_selected = std::erase(selected, card.id) > 0;
  // With no joker left a new choice is ignored, but a selected card can still be given back.
  if (!was_selected && joker_count == 0) return;
  if (!was_selected) selected.push_back(card.id);
  // The jokers left and the selected cards together make up the number owned when the window
  // started.
  joker_count += was_selected ? 1 : -1;
  for (auto [shown, end] = shown_cards.equal_range(card.id); shown != end; ++shown)
    UICollectionHelper::InitCard(shown->second, card, !was_selected);
  ShowSelection();
}

// The counter shows the jokers left, not those owned. With the last one assigned, the locked icon
// appears while the button is ready to confirm.
void UICollectionUseJokerBase::ShowSelection() {
  const Place top = Part(JOKER_TOP_PANEL);
  top["joker_icon_anchor/counter/text_counter"].Write(std::to_string(joker_count));
  top["joker_icon_anchor"].Show(joker_count > 0);
  top["joker_icon_locked_anchor"].Show(joker_count == 0);
  Part("ui_safe_area/bottom_btn/image").Show(!selected.empty());
  Part("ui_safe_area/bottom_btn/image_lock").Show(selected.empty());
}

void UICollectionUseJokerBase::Confirm() {
  // The selection is tested first, so a press with nothing chosen does not set the flag. In the
  // other order it would, and Leave would then do nothing.
  if (selected.empty() || std::exchange(is_leaving, true)) return;
  const CollectionsManager::GeneratedCards cards = G::self->collections->ReplaceJokerToCards(selected);
  const ItemAmount jokers = IInventory::MakeItem(std::uint32_t(EnumStock::JOKER), std::ssize(cards));
  // The collections reopen as the continuation, after the new cards have been shown, so Confirm
  // does not reopen them itself.
  UICollectionGainCards::Open(jokers, cards, nullptr, ReopenCollections);
  CloseSelf();
}

// Leave reopens the collections here and not in OnClose: a restart closes every window, and must not open another.
void UICollectionUseJokerBase::Leave() {
  if (std::exchange(is_leaving, true)) return;
  ReopenCollections();
  CloseSelf();
}

// The back button takes the same way out as the close button, so the collections reopen here too.
bool UICollectionUseJokerBase::OnAndroidBack() {
  Leave();
  return true;
}

}  // namespace game
