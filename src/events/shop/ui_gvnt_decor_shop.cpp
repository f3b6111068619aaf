/*
 * Runs an event's decor shop: a shelf of cards that lead to a purchase window, and a milestone bar
 * that hands out gifts. SafeStart resolves the shop config, the progress and the root first,
 * because the later steps read them, then builds the cards, then the bar, and scrolls a frame
 * later. Ownership comes from the inventory and placement from the seen marks in the progress;
 * together they choose a card's buttons. When the shop opens a purchase, a preview or a gift, it
 * closes itself and passes on a callback that brings the player back.
 */
#include "events/shop/ui_gvnt_decor_shop.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/place_view.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/canvas/scroll_view.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/shop/milestone_claims.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char* SHOP_CURRENCY =
    "ui_safe_area/top_panel_anchor/top_panel_anim/flower_counter_anchor/flower_counter";
constexpr const char* TMNT_PLATE = "table_right_btn_copy";

}  // namespace

// Stars are lit from the first child on: with level 2, children 0 and 1 are active and the rest
// are off. A plate without flower_counter goes without stars. is_new hides the mark panel, so its
// opening is triggered just for a piece already seen.
void UIGvntDecorShopBase::FillDecorInfo(Place plate, const ProtoFestiveDecor& decor, std::uint32_t level, bool is_new) {
  plate["text"].Write(decor.name());
  plate["card_image_container/icon"].Draw(decor.showcase_icon, SpriteFit::PreserveHeight);
  if (const Place stars = plate.Find("flower_counter"))
    for (std::int32_t i = 0; i < stars->ChildCount(); ++i) stars->Child(i).SetActive(std::uint32_t(i) < level);
  const Place mark = plate["mark_panel"];
  mark.Show(!is_new);
  if (!is_new) mark.As<Animator>().SetTrigger("_open");
}

// The event must be one that decorates the mansion, or the reference cast throws std::bad_cast.
// AddCards has to come before ScrollWhenDrawn, since it sets scroll_rect. Init runs once root,
// progress and the cards are ready, so an override may use them.
void UIGvntDecorShopBase::SafeStart() {
  const std::uint32_t shop_id = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt).GetShopId();
  shop = &base_gvnt->hub.configs->Get<ConfGvntDecorShop>(shop_id);
  progress = &base_gvnt->progress();
  root = Part(base_gvnt->ui_paths.shop_root);
  root["shelf_container/title/text"].Write(base_gvnt->GetTitle());
  SetupButtons();
  if (root.Find("shelf_container/text_counter")) root["shelf_container/text_counter"].Write(CollectedText());
  GvntWindows::ShowTimeLeft(Shelf("shelf_container/time_counter/text"), *base_gvnt);
  AddCards();
  Init();
  GvntExtensions::PostponeReminder(*base_gvnt);
  SetupProgressBar();
  StartRoutine(ScrollWhenDrawn());
}

std::string UIGvntDecorShopBase::CollectedText() const {
  return L::T("Собрано декора {0}/{1}", {progress->GetCurrentProgress(), progress->GetMaxProgress()});
}

void UIGvntDecorShopBase::SetupButtons() {
  // The handler calls the virtual OnExit, so a derived shop changes the close button by overriding
  // that method.
  Shelf("shelf_container/close_btn").OnPress([this] { OnExit(); });
  const auto on_info = [this] { base_gvnt->ui_actions.Info(); };
  Shelf("shelf_container/info_btn").OnPress(on_info);
  if (const Place view = root.Find("shelf_container/view_btn")) {
    view.Show(GvntMilestones::HasPreview(*base_gvnt, *shop));
    view.OnPress([this] { PreviewAction(); });
  }
  const Place currency = Part(SHOP_CURRENCY);
  currency.OnPress(on_info);
  UIExtensions::MakeStockCounter(currency["image/text_counter"], shop->currency);
  if (const Place icon = currency.Find("image/flower_icon"))
    icon.Draw(UIRewardUtils::GetIcon(std::uint32_t(shop->currency), true), SpriteFit::PreserveHeight);
}

// AddCards leaves a place in the shop for what milestones give, which gets a card once the player has it.
void UIGvntDecorShopBase::AddCards() {
  scroll_rect = &Shelf("shelf_container/scroll_view").As<ScrollView>();
  card_tpl = Place(scroll_rect->Owner())["viewport/content/card"];
  card_tpl->SetActive(false);
  Configs& configs = *base_gvnt->hub.configs;
  const ItemTypes decor{&ProtoFestiveDecor::TABLE};
  const auto& mansion = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt);
  // The walk's own index is ignored: a card is numbered by PlaceOfSeenMark, so that Item.index can
  // be used directly with IsItemSeen. Both lambdas refer to locals and must not outlive this
  // method.
  const auto add = [&](std::int32_t, std::uint32_t id, std::uint32_t level, std::int64_t cost) {
    const std::int32_t index = GvntExtensions::PlaceOfSeenMark(mansion, configs, id);
    AddCard({index, &configs.Get<ProtoFestiveDecor>(id), cost}, level);
    return true;
  };
  // Returns true with or without a card: a milestone piece that is not in the inventory is passed
  // over, because the test for it comes before add.
  const auto add_owned = [&](std::int32_t index, std::uint32_t id, std::uint32_t level, std::int64_t cost) {
    return !base_gvnt->hub.inventory->Has(id, 1) || add(index, id, level, cost);
  };
  // The first walk starts from 0 and its result is the start of the second, so milestone pieces
  // come after the sold ones.
  const std::int32_t sold = GvntExtensions::ForeachCards(*shop, configs, add, 0, decor);
  GvntExtensions::ForeachMilestones(*shop, configs, add_owned, sold, decor);
}

// Three looks are possible: a piece not owned has the buy button with its price, one owned but
// unseen has the button for placing it, and one owned and seen has neither.
void UIGvntDecorShopBase::AddCard(const Item& item, std::uint32_t level) {
  // Keeps the highest index plus one, whatever the order of the cards: indexes 1, 2 and 5 give 6.
  // GetMostRelevantScrollPos takes this less one as the number of cards.
  total_decor = std::max(total_decor, item.index + 1);
  const bool is_seen = progress->IsItemSeen(item.index), is_owned = base_gvnt->hub.inventory->Has(item.decor->id, 1);
  const Place card = CloneTpl(*card_tpl);
  card.Show();
  const Place plate = card["plate"];
  FillDecorInfo(plate, *item.decor, level, !is_seen);

  const Place buy = plate["green_btn"];
  buy.Show(!is_owned);
  buy["image/text"].Write(UIExtensions::FmtCoins(item.cost));
  // The handlers copy item, since the one AddCards passes is a temporary that is gone by the time
  // of a press.
  buy.OnPress([this, item] { ProceedToPurchase(item); });
  const Place place = plate["new_btn"];
  place.Show(is_owned && !is_seen);
  place["image/text"].Write(L::T("Поставить"));
  place["text_new"].Write(L::T("New!"));
  place.OnPress([this, item] { ApplyDecor(item); });
  if (is_owned) return;  // a campaign adds to what is bought
  UIGvntHelper::SetupConditionalReward(*base_gvnt->hub.conditional_rewards, base_gvnt->info.type, card,
                                       std::uint32_t(item.index + 1));
}

void UIGvntDecorShopBase::SetupProgressBar() {
  const auto add_tooltip = [this](std::int32_t milestone, SceneObject& icon) { AddGiftTooltip(milestone, icon); };
  progress_bar.Setup(*this, Shelf("shelf_container/progressbar_anchor/progressbar_anim/progressbar"), *progress,
                     add_tooltip);
  if (progress_bar.HasNewProgress()) SetupProgressAnimation();
}

// milestone must be the index of an existing reward, as the result of GetRewardAt is dereferenced
// at once.
void UIGvntDecorShopBase::AddGiftTooltip(std::int32_t milestone, SceneObject& icon) {
  Configs& configs = *base_gvnt->hub.configs;
  const SettledItems& reward = *progress->GetRewardAt(milestone);
  if (!GvntExtensions::IsDecorCard(reward, configs))
    return milestone_tooltips.Add(Part("gift_message_bonus"), icon, reward);
  const Place plate =
      Place(milestone_tooltips.Add(Part("gift_message_decor_bonus"), icon))["gifts_message_anim/plate_01"];
  const auto& decor = configs.Get<ProtoFestiveDecor>(reward.front().proto_id);
  plate["bonus/text"].Write(decor.name());
  plate["bonus/tree_icon"].Draw(decor.showcase_icon, SpriteFit::PreserveHeight);
  // The first item is the decor already drawn on the plate, so the slots get what follows it: a
  // decor with two more items leaves two. A decor alone leaves none, and the bottom part is
  // hidden.
  const SettledItems others(reward.begin() + 1, reward.end());
  const Place bottom = plate["bonus_bottom"];
  bottom.Show(!others.empty());
  UIWidgetRewardHintPopup::FillSlots(bottom, GiftTooltips::Unpacked(others));
}

// A gift that is reached is claimed now, and presented when the shop has opened; other progress shows as it opens.
void UIGvntDecorShopBase::SetupProgressAnimation() {
  std::vector<UIAnimHelper::Clip> steps = progress_bar.ShowNewProgress();
  if (progress_bar.ReachesGift()) {
    // With the bar's clips in front of StateClose, the bar fills as the first part of closing,
    // which PresentMilestone starts once the window is open.
    steps.emplace_back(UIAppearAnimations::StateClose);
    anims->AnimationClose = UIAnimHelper::Playback::Seq(std::move(steps));
    // ClaimNextReward runs here, while the argument is evaluated, and not after the wait inside
    // the task. The gift is therefore claimed even if the window goes away before it has opened.
    StartRoutine(PresentMilestone(GvntMilestones::ClaimNextReward(*base_gvnt, false)));
  } else {
    // StateOpen goes in front, so that the bar moves after the window has appeared.
    steps.insert(steps.begin(), UIAppearAnimations::StateOpen);
    anims->AnimationOpen = UIAnimHelper::Playback::Seq(std::move(steps));
  }
}

Task<void> UIGvntDecorShopBase::PresentMilestone(std::int32_t index) {
  co_await GvntWindows::UntilOpen(*this);
  CloseSelf();
  GvntMilestones::OpenReward(*base_gvnt, *shop, index, GvntWindows::ReturnToShop(*base_gvnt, false));
}

Task<void> UIGvntDecorShopBase::ScrollWhenDrawn() {
  // The position depends on the width of the content, so it is worked out a frame later, when the
  // new cards have been laid out.
  co_await NextFrame();
  scroll_rect->SetHorizontalPosition(GetMostRelevantScrollPos());
  // A saved position serves one opening and is then dropped.
  saved_scroll_pos = 0;
}

// GetMostRelevantScrollPos makes the most relevant card the first to be seen, or puts the shelf at its end.
float UIGvntDecorShopBase::GetMostRelevantScrollPos() const {
  if (scroll_to_saved_pos) return saved_scroll_pos;
  // room is how far the shelf can scroll. With a content of 2400, a view of 800 and total_decor
  // 13, room is 1600 and a card takes 200. Card 5 gives 1000 / 1600 = 0.625, while card 10 is cut
  // from 2000 to 1600 and gives 1.
  const float width = scroll_rect->content->Size().x, room = width - scroll_rect->View().Size().x;
  const float card = width / float(std::max(1, total_decor - 1));
  // A shelf that fits into the view has no room, and returning 0 avoids dividing by it.
  return room <= 0 ? 0 : std::min(card * float(FindMostRelevantDecorIdx()), room) / room;
}

// FindMostRelevantDecorIdx prefers a piece that was won and not placed yet; or else a piece that is still to be won.
std::int32_t UIGvntDecorShopBase::FindMostRelevantDecorIdx() const {
  std::vector<std::uint32_t> pieces;  // without those that an update has removed
  for (const ConfGvntShopCard& card : shop->shop_cards)
    if (base_gvnt->hub.configs->Find<ProtoFestiveDecor>(card.decor_id)) pieces.push_back(card.decor_id);
  const std::int32_t count = std::int32_t(std::ssize(pieces)), current = progress->GetCurrentProgress();
  const auto is_owned = [&](std::int32_t i) { return base_gvnt->hub.inventory->Has(pieces[std::size_t(i)], 1); };
  // Seen marks count from 1 and pieces from 0, hence i + 1.
  for (std::int32_t i = 0; i < count; ++i)
    if (is_owned(i) && !progress->IsItemSeen(i + 1)) return i;
  // With 10 pieces, 0 to 3 owned and a progress of 4, the answer is 4. If piece 2 were not owned,
  // it would be 2.
  for (std::int32_t i = 0; i < count; ++i)
    if (i >= current || !is_owned(i)) return i;
  // When everything is owned the last piece is chosen; an empty list gives 0 rather than -1.
  return std::max(0, count - 1);
}

void UIGvntDecorShopBase::OpenPurchase(const Item& item, std::function<void()> on_close) {
  // Read before CloseSelf, while the scroll view still belongs to an open window.
  saved_scroll_pos = scroll_rect->HorizontalPosition();
  CloseSelf();
  // Copies the event and the answer of WhatIsMissing, a virtual call on the window, so that the
  // callback does not need the window after it has closed.
  const auto not_enough = [gvnt = base_gvnt, missing = WhatIsMissing()] {
    gvnt->ui_actions.NotEnoughResources(missing);
  };
  UIFestiveDecorBuy::Open(*base_gvnt, *item.decor, std::uint32_t(shop->currency), item.cost, *progress, item.index,
                          std::move(on_close), not_enough);
}

// After a purchase the player sees how far the collection has grown.
void UIGvntDecorShopBase::ProceedToPurchase(const Item& item) {
  const auto back = GvntWindows::ReturnToShop(*base_gvnt, true),
             back_to_next = GvntWindows::ReturnToShop(*base_gvnt, false);
  // The seen mark is read when the purchase window closes, not when it opens. A piece placed in
  // between leads to the milestones first; otherwise the player goes straight back to the shop.
  OpenPurchase(item, [gvnt = base_gvnt, progress = progress, index = item.index, back, back_to_next] {
    progress->IsItemSeen(index) ? gvnt->ui_actions.MilestonesProgress(back_to_next) : back();
  });
}

// The piece is owned already, yet it goes through the same window as a purchase. The way back
// leaves out the view of the milestones.
void UIGvntDecorShopBase::ApplyDecor(const Item& item) {
  OpenPurchase(item, GvntWindows::ReturnToShop(*base_gvnt, true));
}

void UIGvntDecorShopBase::PreviewAction() {
  saved_scroll_pos = scroll_rect->HorizontalPosition();
  CloseSelf();
  // The final piece is looked up with Find, so the preview may be given a null pointer for it.
  base_gvnt->ui_actions.FullDecorPreview(GvntMilestones::AllFestiveDecor(*base_gvnt, *shop),
                                         base_gvnt->hub.configs->Find<ProtoFestiveDecor>(shop->final_decor_id),
                                         GvntWindows::ReturnToShop(*base_gvnt, true), false);
}

void UIGvntDecorShopBase::OnExit() {
  CloseSelf();
  base_gvnt->ui_actions.Main();
}

bool UIGvntDecorShopBase::OnAndroidBack() {
  OnExit();
  return true;
}

// CollectedText reads progress, which SafeStart has set by now. Both the message and the counter
// inside it are optional in the layout.
void UIGvntDecorShop::Init() {
  if (const Place message = root.Find("shelf_container/top_message")) {
    message["gifts_message_anim/plate_01/text_01"].Write(base_gvnt->texts.shop_description());
    if (const Place counter = message.Find("gifts_message_anim/plate_01/text_counter")) counter.Write(CollectedText());
    message.As<Animator>().SetTrigger("open");
  }
  SetupTmntButton();
}

// Replaces the base's exit for the close button, the background and the back button alike.
void UIGvntDecorShop::OnExit() {
  CloseSelf();
  GvntWindows::GoHome(*base_gvnt);
}

void UIGvntDecorShop::SetupTmntButton() {
  const Place plate = FindPart(TMNT_PLATE);
  if (!plate) return;
  // NeedShowTmnt can count a visit, so it is called once and its answer is read back from the
  // plate.
  plate.Show(NeedShowTmnt());
  if (!plate->IsActiveSelf()) return;
  plate["container/image/plate_container/image/plate/text"].Write(L::T("Клуб путешественников"));
  auto& place = AddComponentOnce<PlaceView>(plate["container/image/plate_container/base_plate/text_counter"]);
  place.tmnt_hub = G::self->tmnt_hub.Get();
  place.tmnt_type = EnumTmntType::Gvnt;
  plate.OnPress([this] { OnTmnt(); });
}

// The tournament waits for a later visit, so that the player meets one thing after the other.
bool UIGvntDecorShop::NeedShowTmnt() const {
  const GvntUIActions& actions = base_gvnt->ui_actions;
  // These checks come first, so that a visit without an allowed tournament does not use up the
  // welcome.
  if (!actions.Has(actions.conf.tmnt) || !G::self->tmnt_hub->FindAllowed<TmntGvnt>()) return false;
  Limits& limits = *base_gvnt->hub.limits;
  const LimitId welcomed{EnumLimit::tmnt_gvnt_welcomed, base_gvnt->info.id};
  // The limit is read before it is raised. With a maximum of 1, the first visit finds 0, counts
  // itself and hides the plate; the second finds 1 and shows it.
  const bool is_known = limits.IsMax(welcomed);
  limits.IncIfNotMax(welcomed, base_gvnt->hub.GetTime());
  return is_known;
}

void UIGvntDecorShop::OnTmnt() {
  // Looked up again, because the tournament may have gone since the plate was shown.
  // SetupTmntButton then hides the plate, as NeedShowTmnt finds no tournament either.
  auto* const tmnt = G::self->tmnt_hub->FindAllowed<TmntGvnt>();
  if (!tmnt) return SetupTmntButton();
  if (!G::self->tmnt_hub->HasMetrics(*tmnt)) return base_gvnt->ui_actions.TmntInfo();
  // The shop hands over its own closing as a callback here, instead of closing before the call as
  // it does for a purchase.
  base_gvnt->ui_actions.Tmnt(*tmnt, GvntWindows::ReturnToShop(*base_gvnt, false), [this] { CloseSelf(); });
}

}  // namespace game
