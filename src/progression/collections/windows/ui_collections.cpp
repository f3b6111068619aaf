/*
 * Draws the album page and routes its presses. Start fills it from the manager in G: counters,
 * joker icon, token bar, then rows of two groups with a plate for each collection. The drawn
 * groups are remembered together with their places, so that DrawGroup can repaint one without
 * building it again; Update does so when awaited content arrives or the connection changes, and
 * Redraw when a dialog is done. Collecting goes through the manager first, and the windows that
 * follow are chained as callbacks, each running the next one.
 */
#include "progression/collections/windows/ui_collections.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "engine/motion/animator.h"
#include "progression/collections/windows/collection_plate.h"
#include "progression/collections/windows/ui_collection_gain_cards.h"
#include "progression/collections/windows/ui_collection_helper.h"
#include "progression/collections/windows/ui_collection_reward.h"
#include "progression/collections/windows/ui_collection_use_joker.h"
#include "progression/collections/windows/ui_collections_joker_guide.h"
#include "progression/inventory/gvnt_items.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/motion/tween.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/ui_tooltip.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {
namespace {

// ShowTooltip and HideTooltip use such a path twice: for the object to show or hide, and for the
// Animator that sits on it.
constexpr const char* NO_CARDS_TOOLTIP = "tooltip_text";
constexpr const char* BONUS_TOOLTIP = "ui_safe_area/tooltip_decor";

CollectionsManager& Albums() {
  return *G::self->collections;
}

// With a cost of 120, 30 tokens give 0.25. A cost of zero or less gives 0, so there is no division
// by it.
float ShareOfJoker(std::int64_t tokens) {
  const float cost = Albums().GetCardCost(CollectionItemType::joker);
  return cost > 0 ? float(tokens) / cost : 0;
}

// One opened collection is enough, if its group's content is there. The number of jokers is not
// asked, so the jokers' window can be opened with none.
bool CanUseJoker() {
  return std::ranges::any_of(Albums().groups, [](const CollectionGroup& group) {
    return std::ranges::any_of(group.collections, &Collection::IsOpened) && !Albums().CheckLockedByDLC(group.id);
  });
}

// InitGroup names each clone this way and DrawGroup finds it again by the same name, so
// index_in_group must be unique within a group. Index 3 gives collections_part_03.
std::string PlateName(const Collection& collection) {
  return Format("collections_part_{0:00}", {collection.index_in_group});
}

void FillPreviewSlot(Place slot, const ItemAmount& item, std::string label) {
  const std::string icon = UIRewardUtils::GetIcon(item, true);
  // An item without an icon hides the whole slot; the icon and label set below then stay unseen.
  slot.Show(!icon.empty());
  slot["icon_plate/icon_placeholder"].Draw(icon, SpriteFit::PreserveHeight);
  slot["text"].Write(std::move(label));
}

// FillPreviewSlot draws the first of the items, and hides the slot when there is none.
void FillPreviewSlot(Place slot, const SettledItems& items, std::string label) {
  if (items.empty()) return slot.Hide();
  FillPreviewSlot(slot, items.front(), std::move(label));
}

// OpeningCards deals the cards that are among the rewards before it goes on.
std::function<void()> OpeningCards(const SettledItems& rewards, std::function<void()> then) {
  // Each pass copies the chain so far into a new link before replacing it, so the last reward ends
  // up outermost: for A and B, B opens first, then A, then what was passed in. With no rewards
  // that comes back unchanged.
  for (const ItemAmount& reward : rewards)
    then = [reward, then] { UICollectionGainCards::Open(reward, nullptr, then); };
  return then;
}

}  // namespace

// Paths are relative to the main screen's animated part. The tooltips and the right panel lie
// outside it and are reached through Part.
Place UICollections::Screen(std::string_view path) {
  return Part("ui_safe_area/collections_main_screen_anchor/collections_main_screen_anim")[path];
}

void UICollections::Start() {
  if (!UIIdleHudBase::IsHidden()) UIIdleHudBase::Hide();  // when it comes back from the jokers' window
  Albums().UpdateProgress(0);
  Part(TOP_PANEL)["title"].Write(L::T("Ваша коллекция"));
  Part(TOP_PANEL)["info_btn"].OnQuietPress(
      [] { UI::OpenAsync(WindowClass::Named("UICollectionsGeneralGuide"), {.wait_other_ui = false}).Forget(); });
  SetupTabs("collection_btn");
  Part("ui_safe_area/right_panel_anchor/right_panel_anim/collection_btn/counter").Hide();
  InitTooltips();
  UpdateCounters();
  for (const char* button : {"joker_icon_anchor", "joker_zero_icon_anchor"})
    Screen(button).OnPress([this] { ShowUIUseJoker(); });
  UpdateJokerIcon();  // before tokens are exchanged: new jokers show when they have flown in
  InitProgressbar();
  InitContent();
}

void UICollections::InitTooltips() {
  Part("tooltip_text/gifts_message_anim/plate_01/text").Write(L::T("Пока нет доступных карт для обмена"));
  Part("tooltip_text/gifts_message_anim/background_tap").OnPress([this] {
    StartRoutine(HideTooltip(NO_CARDS_TOOLTIP));
  });
  AddComponentOnce<UITooltipBackground>(Part("ui_safe_area/tooltip_decor/background_tap")).OnCloseTooltip = [this] {
    StartRoutine(HideTooltip(BONUS_TOOLTIP));
  };
  for (const char* tooltip : {NO_CARDS_TOOLTIP, BONUS_TOOLTIP}) Part(tooltip).Hide();
}

void UICollections::UpdateCounters() {
  const auto fill = [this](const char* counter, std::string title, std::int64_t count, std::int32_t total) {
    Screen(counter)["top_text"].Write(std::move(title));
    Screen(counter)["plate/text_counter"].Write(Format("{0}/{1}", {count, total}));
  };
  fill("set_countert", L::T("Наборы"), Albums().GetGroupsClaimed(), Albums().GetGroupsCount());
  fill("card_countert", L::T("Карты"), Albums().GetCardsClaimed(), Albums().GetCardsCount());
}

// Only the counter is hidden when there are no jokers, not joker_icon_anchor itself, whose image
// is the target of the flight in PlayAnimJokerTokens.
void UICollections::UpdateJokerIcon() {
  const std::int64_t jokers = Albums().GetJokerCount();
  Screen("joker_zero_icon_anchor").Show(jokers == 0);
  Screen("joker_icon_anchor/counter").Show(jokers > 0);
  Screen("joker_icon_anchor/counter/text_counter").Write(std::to_string(jokers));
}

void UICollections::InitProgressbar() {
  Screen("progressbar_anchor").OnPress([] {
    UI::OpenAsync<UICollectionsJokerGuide>({.wait_other_ui = false}).Forget();
  });
  // The exchange comes before the count is read, so that the text and the bar show what is left
  // after it.
  const std::int32_t new_jokers = Albums().ReplaceJokerTokensToJokers();
  const std::int64_t tokens = Albums().GetJokerTokensCount();
  // Stores the present count as seen and hands back the earlier one, from which the bar starts.
  // Redraw compares with this value, and so plays the bar again only when the count has changed
  // since.
  const std::int64_t tokens_seen = std::exchange(Albums().joker_cards_last_seen, tokens);
  Screen("progressbar_anchor/text_progress_counter")
      .Write(Format("{0}/{1}", {tokens, Albums().GetCardCost(CollectionItemType::joker)}));
  StartRoutine(PlayAnimJokerTokens(new_jokers, tokens_seen));
}

// Replays the way from the tokens last seen to those left now. With a cost of 100, 80 seen, two
// new jokers and 30 left, the bar starts at 0.8, fills to 1, drops to 0, fills and drops once
// more, and then grows to 0.3. The counter stays hidden meanwhile, because its text already holds
// the final number.
Task<void> UICollections::PlayAnimJokerTokens(std::int32_t new_jokers, std::int64_t tokens_seen) {
  constexpr float STEP_TIME = 0.7f;
  const Place counter = Screen("progressbar_anchor/text_progress_counter");
  counter.Hide();
  auto& bar = LinearSmoothProgressBar::Setup(Screen("progressbar_anchor/progressbar/progressbar"));
  bar.SetProgress(ShareOfJoker(tokens_seen), false);
  co_await Seconds{0.5f};

  if (new_jokers > 0) Sound::PlayOnceAt("sound/ui/heart_collection/get_delivery");
  for (std::int32_t i = 0; i < new_jokers; ++i) {
    bar.SetProgress(1, true, STEP_TIME);
    co_await Seconds{STEP_TIME};
    // The drop is not animated, so the next filling starts from an empty bar.
    bar.SetProgress(0, false);
  }
  const std::int64_t tokens = Albums().GetJokerTokensCount();
  // After a new joker the bar stands at 0, so the remainder has to grow even if it equals
  // tokens_seen. Without one, the bar moves only if the count differs.
  if (tokens >= 1 && (new_jokers > 0 || tokens != tokens_seen)) bar.SetProgress(ShareOfJoker(tokens), true, STEP_TIME);
  if (new_jokers > 0) {
    Sound::PlayOnceAt("sound/ui/booster_fly");
    const Tween::PickupLooks looks{-1, 0, {0, -1}, 0, 0};
    co_await Tween::RoutinePickup(Screen("progressbar_anchor/icon_right"), Screen("joker_icon_anchor/image/icon"),
                                  STEP_TIME, looks, false);
    UpdateJokerIcon();
  }
  counter.Show();
}

// Two groups in a row.
void UICollections::InitContent() {
  const Place pattern = Screen("content/scroll_view/viewport/content/card_container");
  pattern.Hide();
  std::vector<CollectionGroup>& groups = Albums().groups;
  // Five groups make rows with first at 0, 2 and 4, and the rows are named after that index, not
  // after their own number. In the last row index 5 has no group, so the right card and its bonus
  // are hidden.
  for (std::size_t first = 0; first < groups.size(); first += 2) {
    const Place row = CloneTpl(pattern);
    row->SetName(Format("card_container_{0:00}", {first}));
    row.Show();
    for (const std::size_t side : {0u, 1u}) {
      const Place card = row[Format("card_{0:00}", {side + 1})];
      const Place bonus = row[Format("bonus_{0:00}", {side + 1})];
      const bool has_group = first + side < groups.size();
      card.Show(has_group);
      bonus.Show(has_group);
      if (has_group) InitGroup(card, bonus, groups[first + side]);
    }
  }
}

// The presses keep references to the group and its collections, and shown_groups keeps a pointer,
// so the manager's vectors must not be reallocated while the page is open.
void UICollections::InitGroup(Place card, Place bonus, CollectionGroup& group) {
  card["title"].Write(group.title());
  bonus["plate/text"].Write(L::T("Бонус"));
  bonus.OnPress([this, bonus, &group] { ShowUICollectionsGroupBonus(bonus, group); });
  const Place pattern = card["collections_part"];
  pattern.Hide();
  for (Collection& collection : group.collections) {
    const Place plate = CloneTpl(pattern);
    plate->SetName(PlateName(collection));
    plate.Show();
    plate.OnPress([this, &collection] { ShowUICollection(collection); });
    plate["green_btn"].OnQuietPress([this, &collection] { ShowUIPickUdCollection(collection); });
  }
  // The entry is stored before it is drawn, because DrawGroup writes into it the flags that Update
  // reads. The plates must have their names by now.
  shown_groups.push_back({&group, card, bonus});
  DrawGroup(shown_groups.back());
}

void UICollections::DrawGroup(UICollectionGroup& shown) {
  const CollectionGroup& group = *shown.gr;
  // The content of an album that the player can't open yet is no hurry, and the background brings only that of the
  // next.
  shown.waits_for_content = !group.IsLocked() && Albums().CheckLockedByDLC(group.id);
  // Kept as it was at drawing time, so Update notices a change of the connection in either
  // direction.
  shown.is_offline = Platform::InternetIsTurnedOff();
  for (const Collection& collection : group.collections)
    DrawCollectionPlate(shown.go[PlateName(collection)], collection, shown.waits_for_content);
  // This also settles the bonus after ShowUICollectionsGroupBonus has switched it off: the next
  // redraw brings it back only if the group still has one.
  shown.bonus->SetActive(group.HasGroupBonus());
  for (const char* sign : {"red_mark", "vfx_shining_pivot"}) shown.bonus[sign].Show(group.IsCollected());
}

void UICollections::Update() {
  for (UICollectionGroup& shown : shown_groups) {
    // DrawGroup sets both flags anew, so a change causes one redraw, and a group whose content has
    // come is no longer polled.
    if (!shown.waits_for_content) continue;
    const bool has_content = !Albums().CheckLockedByDLC(shown.gr->id);
    if (has_content || shown.is_offline != Platform::InternetIsTurnedOff()) DrawGroup(shown);
  }
}

// A collection may have paid parcels and stamps.
void UICollections::Redraw() {
  UpdateCounters();
  UpdateJokerIcon();
  if (Albums().GetJokerTokensCount() != Albums().joker_cards_last_seen) InitProgressbar();
  for (UICollectionGroup& shown : shown_groups) DrawGroup(shown);
}

// RedrawLater is for dialogs, which may close after this window has.
std::function<void()> UICollections::RedrawLater() {
  return [] {
    if (auto* window = UI::Find<UICollections>()) window->Redraw();
  };
}

void UICollections::ShowUICollection(Collection& collection) {
  // A press on a locked collection, or on one whose content is not there yet, does nothing.
  if (collection.IsLocked() || Albums().CheckLockedByDLC(collection.group_id)) return;
  UICollectionHelper::ShowUICollection(collection, RedrawLater());
}

// The collection is collected before the first window opens, and the rewards travel in the
// callbacks as copies. The reward windows come first, then the cards, then the completed
// collection, and at last the redraw. If the page is gone by the time the cards are done, the
// completed collection is not shown.
void UICollections::ShowUIPickUdCollection(Collection& collection) {
  if (!collection.IsCollected()) return;
  const SettledItems rewards = Albums().CollectCollection(collection);
  const auto show_completed = [&collection, rewards] {
    if (UI::Find<UICollections>()) UICollectionHelper::ShowUICollectionCompleted(collection, rewards, RedrawLater());
  };
  ShowRewards(rewards, OpeningCards(rewards, show_completed));
}

// ShowRewards shows one reward after the other, but furniture only when it is new. A dress is worn in the window that
// follows.
void UICollections::ShowRewards(const SettledItems& rewards, std::function<void()> then) {
  // Runs from the last reward to the first, since each pass wraps the chain so far: the first
  // reward is wrapped last and opens first. The decrement inside the condition keeps the unsigned
  // index from wrapping, and an empty list goes straight to the callback.
  for (std::size_t i = rewards.size(); i-- > 0;) {
    const ItemAmount& reward = rewards[i];
    const bool is_worn = G::self->conf->Find<ProtoDress>(reward.proto_id);
    // Relies on the reward being in the inventory already. A total of 1 after receiving 1 means
    // new furniture; a total of 3 means that the player had some before.
    const bool is_known = G::self->conf->Find<ProtoDecor>(reward.proto_id) &&
                          G::self->player_inventory->GetTotalAmount(reward.proto_id) != reward.amount;
    // The first reward is shown even if it is a dress or known furniture, so a list that isn't
    // empty opens at least one window.
    if (i == 0 || (!is_worn && !is_known)) then = [reward, then] { UICollectionReward::Open(reward, then); };
  }
  then();
}

void UICollections::ShowUICollectionsGroupBonus(SceneObject& bonus, CollectionGroup& group) {
  if (group.IsCollected()) {
    // Switched off before collecting, so that it can't be pressed again while the windows are
    // running.
    bonus.SetActive(false);
    const SettledItems rewards = Albums().CollectCollectionsGroup(group);
    UICollectionHelper::ShowUICollectionsGroupBonus(rewards, OpeningCards(rewards, RedrawLater()));
  } else if (!group.IsReceived() && !Albums().CheckLockedByDLC(group.id)) {
    // An unfinished group only previews its rewards. Once the bonus is received, or while the
    // content is missing, a press does nothing.
    ShowDecorTooltip(bonus, group.GetRewards());
  }
}

void UICollections::ShowUIUseJoker() {
  if (!CanUseJoker()) return ShowTooltip(NO_CARDS_TOOLTIP);
  // The last argument keeps the jokers' window from waiting for others, as this page is still open
  // here and closes only afterwards.
  UICollectionUseJokerBase::Open(nullptr, nullptr, false);
  CloseSelf();
}

void UICollections::ShowDecorTooltip(SceneObject& target, const SettledItems& rewards) {
  const Place bubble = Part(BONUS_TOOLTIP)["gifts_message_anim"];
  bubble->transform.SetPosition(target.transform.Position());
  const GvntItems items = GvntExtensions::SeparateGvntItems(rewards, *G::self->conf);
  const SettledItems none;
  // Furniture fills one of two slots, and the empty list hides the other. A single piece gets the
  // plain label; with three, the double slot draws the first one's icon and writes the number 3.
  const bool is_several = items.decor.size() > 1;
  const Place plate = bubble["plate_01"];
  FillPreviewSlot(plate["icon_container_dress"], items.dresses, L::T("Наряд"));
  FillPreviewSlot(plate["icon_container_avatar"], items.avatars, L::T("Аватар"));
  FillPreviewSlot(plate["icon_container_single_decor"], is_several ? none : items.decor, L::T("Декор"));
  FillPreviewSlot(plate["icon_container_double_decor"], is_several ? items.decor : none,
                  L::T("{0} декора", {items.decor.size()}));
  const std::vector<SceneObject*> others = FillPlaces(plate, "icon_container_other_{0:00}", items.other.size());
  for (std::size_t i = 0; i < others.size(); ++i)
    FillPreviewSlot(others[i], items.other[i], UICollectionHelper::GetBonusText(items.other[i]));
  ShowTooltip(BONUS_TOOLTIP);
}

// Has to show the object first, because HideTooltip leaves it hidden.
void UICollections::ShowTooltip(const char* path) {
  Part(path).Show();
  Part(path).As<Animator>().SetTrigger("open");
}

Task<void> UICollections::HideTooltip(const char* path) {
  auto& animator = Part(path).As<Animator>();
  // A second tap while the tooltip is closing must not set the trigger again.
  if (animator.IsIn("close") || animator.IsIn("closed")) co_return;
  animator.SetTrigger("close");
  // Leaves the closing animation time to play before the object disappears.
  co_await Seconds{0.5f};
  Part(path).Hide();
}

}  // namespace game
