/*
 * Draws cards, progress and rewards by showing and hiding ready-made children of the objects it is
 * given, and opens the dialogs that show them. InitCard clears a card first and then hands it to
 * the function for its state, which reveals what that state needs, so the same card can be redrawn
 * as its state changes. Ownership is read from the player's inventory on each call and is not kept
 * here. The dialog functions pick a window by name, then set its fields through the reference they
 * get back.
 */
#include "progression/collections/windows/ui_collection_helper.h"

#include <algorithm>

#include "assets/assets.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "progression/collections/windows/ui_collection_completed.h"
#include "progression/collections/windows/ui_collection_page.h"
#include "progression/collections/windows/ui_collections_group_bonus.h"
#include "progression/inventory/find_item.h"
#include "progression/inventory/gvnt_items.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/windows/notices.h"

namespace game::UICollectionHelper {
namespace {

// Returning the child lets a caller find it, show it and use it in one expression. The parent is
// left as it is, so DrawFace reveals "frame" as well as the parts inside it.
Place Reveal(Place parent, std::string_view path) {
  const Place child = parent[path];
  child.Show();
  return child;
}

// An unopened card, which stands for one that can't be drawn, looks like a silver one.
void ShowByRarity(Place parent, const ConfCollectionItem& card, const char* gold, const char* silver) {
  // The two conditions are opposites, so exactly one child is on afterwards, whatever was on
  // before. A type other than gold counts as silver.
  parent[gold].Show(card.type == CollectionItemType::gold);
  parent[silver].Show(card.type != CollectionItemType::gold);
}

// Each colour of the background is a child with the colour's name.
void InitBackgroundCard(SceneObject& plate, const ConfCollectionItem& card, bool is_active) {
  SetActiveAllChildren(plate, false);
  // The colours of an inactive card sit one level deeper, in "plate_desaturate". That level is
  // cleared as well, or a colour revealed there for an earlier card could stay on beside the new
  // one.
  const Place colors = is_active ? Place(plate) : Reveal(plate, "plate_desaturate");
  if (!is_active) SetActiveAllChildren(colors, false);
  // The name in the enum's table serves as the child's path. A value missing from the table
  // reveals no colour and leaves the plate without one.
  if (const EnumItem* color = TableOf(card.background).find(std::int32_t(card.background))) Reveal(colors, color->name);
}

// The Active, Selected and Inactive states share this face. It reveals one of the two decor
// placeholders and does not hide the other, so it relies on InitCard having hidden the card's
// children beforehand.
void DrawFace(Place object, const ConfCollectionItem& card, bool is_active) {
  InitBackgroundCard(Reveal(object, "plate"), card, is_active);
  const Place frame = Reveal(object, "frame");
  ShowByRarity(frame, card, "gold", "silver");
  frame["frame_desaturate"].Show(!is_active);
  object["text_active"].Write(GetCardName(card));
  object["text_active"].Show(is_active);
  (Reveal(object, is_active ? "decor_placeholder" : "decor_placeholder_desaturate"))
      .Draw(GetCardIcon(card), SpriteFit::FitInto);
}

// A hidden card gets a shape in its rarity and its name. Neither plate nor icon is drawn, so the
// player learns what is missing but does not see its picture.
void SetHiddenStateOfCard(SceneObject& object, const ConfCollectionItem& card) {
  ShowByRarity(object, card, "card_gold_inactive", "card_silver_inactive");
  Reveal(object, "text_inactive").Write(GetCardName(card));
}

// DrawFace with false has just shown "frame_desaturate", so the gold or silver child chosen inside
// it becomes visible. The tint and alpha plates lie directly under the card and are chosen by
// rarity in the same way.
void SetInactiveStateOfCard(Place object, const ConfCollectionItem& card) {
  DrawFace(object, card, false);
  ShowByRarity(object["frame/frame_desaturate"], card, "gold", "silver");
  ShowByRarity(object, card, "tint_gold_plate", "tint_silver_plate");
  ShowByRarity(object, card, "alpha_gold_plate", "alpha_silver_plate");
}

// This is the active face with a coloured plate and a mark on top. Each redraw in this state fires
// the mark's trigger again.
void SetSelectedStateOfCard(SceneObject& object, const ConfCollectionItem& card) {
  DrawFace(object, card, true);
  ShowByRarity(object, card, "colored_gold_plate", "colored_silver_plate");
  Reveal(object, "green_mark").As<Animator>().SetTrigger("open");
}

// Zero stands for "no dress", and the callers test for it.
std::uint32_t DressIn(const SettledItems& rewards) {
  return GvntExtensions::SeparateGvntItems(rewards, *G::self->conf).FirstDressId();
}

// DressOf also finds the dress of a collection whose reward the player has taken, and can't have again.
std::uint32_t DressOf(const Collection& collection) {
  // The settled rewards count while the collection has not been received. If they hold no dress,
  // or it has been received, the configured rewards are searched instead, and 0 comes out when
  // those have none either.
  if (const std::uint32_t to_come = DressIn(collection.GetRewards()); to_come && !collection.IsReceived())
    return to_come;
  const auto* const dress = FindItem<ProtoDressFestive>(collection.conf.rewards, *G::self->conf);
  return dress ? dress->id : 0;
}

// The cast is to a reference, so a name that belongs to another class of window throws
// std::bad_cast instead of giving null. Callers set the remaining fields after this returns.
// UICollectionBase::Start dereferences its collection, so it has to run later than OpenNotice.
template <class Window>
Window& OpenCollectionDialog(const char* name, std::uint32_t dress_id, std::function<void()> and_then) {
  auto& window = dynamic_cast<Window&>(OpenNotice(WindowClass::Named(name)));
  window.dress_id = dress_id;
  // An empty std::function throws when it is called, so it is not registered at all.
  if (and_then) window.AddCloseCb(std::move(and_then));
  return window;
}

// The collection's type decides the window, not the dress id: a decor collection gets 0 even if
// the caller found a dress. The window keeps a plain pointer, so the collection must outlive it.
template <class Window>
void OpenByKind(Collection& collection, const char* for_decor, const char* for_dress, std::uint32_t dress_id,
                std::function<void()> and_then) {
  const bool is_dress = collection.conf.type == CollectionGroupType::dress;
  OpenCollectionDialog<Window>(is_dress ? for_dress : for_decor, is_dress ? dress_id : 0, std::move(and_then))
      .collection = &collection;
}

}  // namespace

// The parent is set before ResetLocal because the local transform is relative to the parent; that
// order centres the card in its place. No state has been drawn yet, so callers go on to InitCard.
SceneObject& MakeCard(SceneObject& place, const std::string& name) {
  SceneObject& card = *Assets::Request(G::self->collections->conf.card_prefab);
  card.SetName(name);
  card.SetParent(&place, Keep::Local);
  card.transform.ResetLocal();
  AsComponent<Animator>(card).Play("opened");
  return card;
}

// Hiding all children first means that no state has to know the one before it. Going from Selected
// to Active, for example, drops the green mark and the coloured plate, which DrawFace alone would
// leave on.
void InitCard(Place object, const ConfCollectionItem& card, CollectionCardState state) {
  SetActiveAllChildren(object, false);
  switch (state) {
    case CollectionCardState::Back: return ShowByRarity(Reveal(object, "card_backside"), card, "gold", "silver");
    case CollectionCardState::Active: return DrawFace(object, card, true);
    case CollectionCardState::Selected: return SetSelectedStateOfCard(object, card);
    case CollectionCardState::Hidden: return SetHiddenStateOfCard(object, card);
    case CollectionCardState::Inactive: return SetInactiveStateOfCard(object, card);
  }
}

void InitCard(Place object, const ConfCollectionItem& card, Collection& collection) {
  InitCard(object, card, IsOwned(card) ? CollectionCardState::Active : CollectionCardState::Hidden);
  // The mark is set after the state is drawn, because that call hides it with the other children.
  // A missing card gets no mark even if the collection asks for one.
  object["red_mark"].Show(IsOwned(card) && collection.NeedToShowMark(card.id));
}

void InitCard(Place object, const ConfCollectionItem& card, bool is_selected) {
  // Among the unselected cards the missing ones look active and the owned ones inactive, since the
  // missing ones are those a joker can buy. The page's overload treats ownership the other way
  // round.
  const auto unselected = IsOwned(card) ? CollectionCardState::Inactive : CollectionCardState::Active;
  InitCard(object, card, is_selected ? CollectionCardState::Selected : unselected);
}

bool IsOwned(const ConfCollectionItem& card) {
  return G::self->player_inventory->Has(card.id, 1);
}

// The first source that matches wins: the card's own name, then festive decor, then society decor,
// then clothes. A card with none of these gets an empty name.
std::string GetCardName(const ConfCollectionItem& card) {
  Configs& configs = *G::self->conf;
  if (std::string own = card.name(); !own.empty()) return own;
  if (const auto* decor = configs.Find<ProtoFestiveDecor>(card.decor)) return decor->name();
  if (const auto* decor = configs.Find<ProtoGeoSocietyDecor>(card.decor)) return decor->name();
  const auto* const clothes = configs.Find<ProtoClothesItem>(card.clothes_item);
  return clothes ? clothes->name() : "";
}

// Unlike the name, the card's own icon comes last: it is used when neither decor nor clothes are
// found.
std::string GetCardIcon(const ConfCollectionItem& card) {
  Configs& configs = *G::self->conf;
  if (const auto* decor = configs.Find<ProtoFestiveDecor>(card.decor)) return decor->showcase_icon;
  if (const auto* decor = configs.Find<ProtoGeoSocietyDecor>(card.decor)) return decor->icon;
  const auto* const clothes = configs.Find<ProtoClothesItem>(card.clothes_item);
  return clothes ? clothes->icon : card.icon;
}

// More cards than the layout has room for stand in two longer rows, and are smaller.
void FillSlots(Place container, const Collection& collection, const SlotFiller& fill) {
  const std::vector<SceneObject*> slots = FillPlaces(container, "slot_{0:00}", collection.cards.size());
  auto& grid = container.As<GridGroup>();
  // Half the slots, rounded up, make two rows: 9 slots need (9 + 1) / 2 = 5 columns. The maximum
  // keeps the layout's own column count when that is larger, so few cards do not spread out.
  grid.columns = std::max(grid.columns, (int(slots.size()) + 1) / 2);
  // The columns are set first because the preferred width depends on them. A container 600 wide
  // whose grid wants 800 is scaled by 0.75; one with room to spare gives a share above 1, which is
  // cut to 1. The factor multiplies the present scale, so a second fill would start from the
  // reduced one.
  const float share = container.As<RectTransform>().Size().x / grid.PreferredSize().x;
  container->transform.SetLocalScale(container->transform.LocalScale() * std::min(share, 1.0f));
  for (std::size_t i = 0; i < slots.size(); ++i) fill(*slots[i], *collection.cards[i]);
}

std::string FmtCardsCount(const Collection& collection) {
  return Format("{0}/{1}", {collection.GetCardsClaimed(), collection.GetCardsCount()});
}

void ShowProgress(Place bar, const Collection& collection) {
  // Both counts become floats before the division. As integers, 4 of 6 would give 0 instead of
  // about 0.67.
  const float share = float(collection.GetCardsClaimed()) / float(collection.GetCardsCount());
  LinearSmoothProgressBar::Setup(bar).SetProgress(share, false);
}

// Shows the first of the rewards and ignores the rest. The early return also guards front(), which
// must not be called on an empty list.
void ShowFirstReward(SceneObject& booster_icon, const Collection& collection) {
  SetActiveAllChildren(booster_icon, false);
  const SettledItems rewards = collection.GetRewards();
  booster_icon.SetActive(!rewards.empty());
  if (rewards.empty()) return;
  const ItemAmount& reward = rewards.front();
  if (const std::string icon = GetBoosterIconPath(reward); !icon.empty())
    Reveal(booster_icon, icon);
  else
    Reveal(booster_icon, "other").Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::FitInto);
  Reveal(booster_icon, "text_counter").Write(UIExtensions::FmtAmount(reward));
}

// The child's name can't be derived from the item's: the hammer, for one, has "collections_stamp".
// An item without a child is logged as an error and gives an empty path, on which ShowFirstReward
// draws the item's own icon in "other".
std::string GetBoosterIconPath(const ItemAmount& reward) {
  switch (EnumStock(reward.proto_id)) {
    case EnumStock::M3_BOOSTER_GLOVE: return "collections_glove";
    case EnumStock::M3_BOOSTER_HAMMER: return "collections_stamp";
    case EnumStock::M3_BOOSTER_SLEDGEHAMMER: return "collections_feather";
    case EnumStock::MONEY: return "collections_coin";
    case EnumStock::M3_BOOSTER_DOUBLE_ROCKET: return "collections_bugs";
    case EnumStock::M3_BOOSTER_HBBOMB: return "collections_bomb";
    case EnumStock::M3_BOOSTER_RAINBOW: return "collections_rainbow";
    case EnumStock::M3_BOOSTER_BONUS_MOVES: return "collections_bonus_plate";
    default: break;
  }
  Configs& configs = *G::self->conf;
  // An item found in both tables does not get the heart and goes on to the error below.
  if (configs.Find<ProtoTimedBoosterItem>(reward.proto_id) && !configs.Find<ProtoTimedBonusItem>(reward.proto_id))
    return "collections_infinity_heart";
  Log::Error(Format("unknown collection reward: {0}", {reward.proto_id}));
  return "";
}

// Avatars, decor and dresses are named by their kind. Whatever else comes gets the text that
// UIRewardUtils makes for it.
std::string GetBonusText(const ItemAmount& bonus) {
  Configs& configs = *G::self->conf;
  const std::uint32_t id = bonus.proto_id;
  if (configs.Find<ProtoGvntPlayerAvatar>(id)) return L::T("Аватар");
  if (configs.Find<ProtoFestiveDecor>(id) || configs.Find<ProtoGeoSocietyDecor>(id) || configs.Find<ProtoDecor>(id))
    return L::T("Декор");
  return configs.Find<ProtoDressFestive>(id) ? L::T("Наряд") : UIRewardUtils::GetRewardName(bonus, true);
}

void ShowUICollection(Collection& collection, std::function<void()> and_then) {
  OpenByKind<UICollectionBase>(collection, "UICollectionDecor", "UICollectionDress", DressOf(collection),
                               std::move(and_then));
}

void ShowUICollectionCompleted(Collection& collection, const SettledItems& given, std::function<void()> and_then) {
  // A dress among the rewards just given takes precedence. Without one, DressOf looks through the
  // collection's own rewards.
  const std::uint32_t new_dress = DressIn(given);
  OpenByKind<UICollectionCompletedBase>(collection, UICollectionCompletedBase::DECOR, UICollectionCompletedBase::DRESS,
                                        new_dress != 0 ? new_dress : DressOf(collection), std::move(and_then));
}

void ShowUICollectionsGroupBonus(SettledItems rewards, std::function<void()> and_then) {
  // The dress is looked up before the rewards are moved into the window. There is no single
  // collection whose type could choose the window, so the presence of a dress does.
  const std::uint32_t dress_id = DressIn(rewards);
  const char* const name = dress_id != 0 ? "UICollectionsGroupBonusDress" : "UICollectionsGroupBonusDecor";
  auto& window = OpenCollectionDialog<UICollectionsGroupBonusBase>(name, dress_id, std::move(and_then));
  window.rewards = std::move(rewards);
}

}  // namespace game::UICollectionHelper
