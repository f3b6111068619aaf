// The collections' windows share these functions: they draw a card or a collection's progress, and open the dialogs
// that come in one form for decor and one for dresses.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "common/settled_items.h"
#include "engine/scene/scene_object.h"
#include "progression/collections/collections_manager.h"
#include "ui/place.h"

namespace game {

enum class CollectionCardState : std::int32_t { Back = 0, Active = 1, Selected = 2, Hidden = 3, Inactive = 4 };

namespace UICollectionHelper {

inline constexpr const char* CONTINUE_BUTTON = "continue_btn_anchor/continue_btn_anim/continue_btn";

SceneObject& MakeCard(SceneObject& place, const std::string& name);  // in the middle of the place
void InitCard(Place object, const ConfCollectionItem& card, CollectionCardState state);
void InitCard(Place object, const ConfCollectionItem& card, Collection& collection);  // as its page has it
void InitCard(Place object, const ConfCollectionItem& card, bool is_selected);        // to be bought or not
std::string GetCardName(const ConfCollectionItem& card);
std::string GetCardIcon(const ConfCollectionItem& card);
bool IsOwned(const ConfCollectionItem& card);

// Shows one of the container's slots for each card, and hides the others.
using SlotFiller = std::function<void(SceneObject& slot, const ConfCollectionItem& card)>;
void FillSlots(Place container, const Collection& collection, const SlotFiller& fill);

std::string FmtCardsCount(const Collection& collection);  // "4/6"
void ShowProgress(Place bar, const Collection& collection);
void ShowFirstReward(SceneObject& booster_icon, const Collection& collection);
std::string GetBoosterIconPath(const ItemAmount& reward);  // empty for an item without a child there
std::string GetBonusText(const ItemAmount& bonus);         // what kind of thing it is, or how much

// The continuation runs when the dialog closes.
void ShowUICollection(Collection& collection, std::function<void()> and_then);
void ShowUICollectionCompleted(Collection& collection, const SettledItems& given, std::function<void()> and_then);
void ShowUICollectionsGroupBonus(SettledItems rewards, std::function<void()> and_then);

}  // namespace UICollectionHelper

}  // namespace game
