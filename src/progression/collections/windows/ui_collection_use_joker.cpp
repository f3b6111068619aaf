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

std::vector<const Collection*> CollectionsForJokers(const CollectionsManager& manager) {
  std::vector<const Collection*> offered;
  for (const CollectionGroup& group : manager.groups) {
    if (manager.CheckLockedByDLC(group.id)) continue;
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
    if (card && G::self->collections->GetJokerCount() > 0) window.selected = {card->id};
  };
  const char* const name = offered.size() == 1 ? "UICollectionUseJokerSinglePlate" : "UICollectionUseJoker";
  UI::OpenAsync<UICollectionUseJokerBase>(WindowClass::Named(name), init, {}, wait_other_ui).Forget();
}

void UICollectionUseJokerBase::Start() {
  const std::int64_t owned = G::self->collections->GetJokerCount();
  joker_count = owned - std::ssize(selected);
  SceneObject& top = GetChild(JOKER_TOP_PANEL);
  UIExtensions::ChildText(top, "title/title_text", L::T("Применить Посылку"));
  UIExtensions::ChildText(top, "title/bottom_text", L::T("Превратите посылку в любую недостающую карту!"));
  UIExtensions::ChildButton(top, "close_btn", [this] { Leave(); });
  ChildText("ui_safe_area/bottom_text", L::T("У вас нет ни одной посылки"));
  GetChild("ui_safe_area/bottom_text").SetActive(owned == 0);

  SceneObject& button = GetChild("ui_safe_area/bottom_btn");
  for (const char* label : {"image/text", "image_lock/text"}) UIExtensions::ChildText(button, label, L::T("Применить"));
  button.SetActive(owned > 0);
  MakeButton(button, [this] { Confirm(); });
  if (row->scrolls) MakeButton("ui_safe_area/scroll_btn", [this] { LoadNextPlates(); });
  ShowSelection();
  BuildPlates();
}

void UICollectionUseJokerBase::BuildPlates() {
  SceneObject& pattern = GetChild(row->collection_container);
  pattern.SetActive(false);
  const std::size_t count = std::min(plates.size() + PLATES_AT_ONCE, opened_collections.size());
  while (plates.size() < count) {
    SceneObject& plate = CloneTpl(pattern);
    FillPlate(plate, *opened_collections[plates.size()]);
    plates.push_back(&plate);
  }
  if (row->scrolls) GetChild("ui_safe_area/scroll_btn").SetActive(count < opened_collections.size());
}

void UICollectionUseJokerBase::FillPlate(SceneObject& plate, const Collection& collection) {
  const CollectionGroup& group = *G::self->collections->GetGroup(collection.group_id);
  plate.SetName(Format("collection_{0}_{1}", {group.id, collection.index_in_group}));
  plate.SetActive(true);
  UIExtensions::ChildText(plate, "title", Format("{0}. {1}", {group.title(), collection.conf.name()}));
  UIExtensions::ChildText(plate, "card_countert/plate/text_counter", UICollectionHelper::FmtCardsCount(collection));

  SceneObject& bonus = game::GetChild(plate, "bonus_countert");
  bonus.SetActive(!collection.conf.rewards.empty());
  if (bonus.IsActiveSelf()) {
    const ItemAmount& reward = collection.conf.rewards.front();
    UIExtensions::SetImage(game::GetChild(bonus, "icon_container/icon"), UIRewardUtils::GetIcon(reward, true),
                           UIExtensions::SpriteFit::PreserveHeight);
    UIExtensions::ChildText(bonus, "plate/text_counter", UIExtensions::FmtAmount(reward));
  }
  UICollectionHelper::FillSlots(game::GetChild(plate, "card_container"), collection,
                                [this](SceneObject& slot, const ConfCollectionItem& card) { FillSlot(slot, card); });
}

void UICollectionUseJokerBase::FillSlot(SceneObject& slot, const ConfCollectionItem& card) {
  SceneObject& object = UICollectionHelper::MakeCard(game::GetChild(slot, "card_place"), "collection_card");
  UICollectionHelper::InitCard(object, card, Contains(selected, card.id));
  if (!UICollectionHelper::IsOwned(card)) MakeButton(slot, [this, &object, &card] { Toggle(object, card); });
}

void UICollectionUseJokerBase::LoadNextPlates() {
  const std::size_t first_new = std::min(plates.size(), opened_collections.size() - 1);
  BuildPlates();
  auto& scroll =
      GetChild<ScrollView>("ui_safe_area/collections_use_joker_anchor/collections_use_joker_anim/content/scroll_view");
  UIExtensions::ScrollTo(scroll, this, AsComponent<RectTransform>(*plates[first_new]), UIExtensions::Axis::Horizontal,
                         0.5f);
}

void UICollectionUseJokerBase::Toggle(SceneObject& object, const ConfCollectionItem& card) {
  const bool was_selected = std::erase(selected, card.id) > 0;
  if (!was_selected && joker_count == 0) return;
  if (!was_selected) selected.push_back(card.id);
  joker_count += was_selected ? 1 : -1;
  UICollectionHelper::InitCard(object, card, !was_selected);
  ShowSelection();
}

void UICollectionUseJokerBase::ShowSelection() {
  SceneObject& top = GetChild(JOKER_TOP_PANEL);
  UIExtensions::ChildText(top, "joker_icon_anchor/counter/text_counter", std::to_string(joker_count));
  game::GetChild(top, "joker_icon_anchor").SetActive(joker_count > 0);
  game::GetChild(top, "joker_icon_locked_anchor").SetActive(joker_count == 0);
  GetChild("ui_safe_area/bottom_btn/image").SetActive(!selected.empty());
  GetChild("ui_safe_area/bottom_btn/image_lock").SetActive(selected.empty());
}

void UICollectionUseJokerBase::Confirm() {
  if (selected.empty() || std::exchange(is_leaving, true)) return;
  const CollectionsManager::GeneratedCards cards = G::self->collections->ReplaceJokerToCards(selected);
  const ItemAmount jokers = IInventory::MakeItem(std::uint32_t(EnumStock::JOKER), std::ssize(cards));
  UICollectionGainCards::Open(jokers, cards, nullptr, ReopenCollections);
  CloseSelf();
}

// Not in OnClose: a restart closes every window, and must not open another.
void UICollectionUseJokerBase::Leave() {
  if (std::exchange(is_leaving, true)) return;
  ReopenCollections();
  CloseSelf();
}

bool UICollectionUseJokerBase::OnAndroidBack() {
  Leave();
  return true;
}

}  // namespace game
