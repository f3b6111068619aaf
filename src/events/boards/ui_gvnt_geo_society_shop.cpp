/*
 * Lays out the exchange steps of an event's shop as a row of cards and shows which are done; it
 * takes no payment itself. SafeStart builds the cards, writes the texts and, a frame later,
 * scrolls the row. Once the window is fully open, SafeUpdate looks for a card whose decor the
 * player owns but has not seen exchanged, plays its closing motion and hands the reward to
 * ApplyReward, which marks it as seen and presents it. card_views joins these steps: its order is
 * that of the exchange sequence, and both the count and the scroll position are worked out from
 * it.
 */
#include "events/boards/ui_gvnt_geo_society_shop.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "events/boards/board_helpers.h"
#include "events/boards/exchange_card.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/motion/ui_routines.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/input_lock.h"
#include "world/festival/festival_zone_registry.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* CONTENT = "panel_anchor/panel_anim/content/scroll_view/viewport/content";
constexpr const char* MESSAGE = "panel_anchor/panel_anim/content/top_message/gifts_message_anim/plate_01/";

}  // namespace

void UIGvntGeoSocietyShop::SafeStart() {
  // The cast is to a reference, so an event of another family throws std::bad_cast here.
  gvnt_gr = &dynamic_cast<GvntWithQuestRewards&>(*base_gvnt);
  bonus_tooltip =
      std::make_unique<BonusTooltip>(*this, Part("gift_message_bonus_bank"), Part("gift_message_bonus_with_text"));
  // The cards come before the texts, because CountDone counts over card_views and would otherwise
  // write 0/0.
  InitCards();
  InitTexts();
  GvntBoard::SetPodiumTitle(*this);
  StartRoutine(ScrollAfterFirstTick());
}

void UIGvntGeoSocietyShop::InitTexts() {
  Part("panel_anchor/panel_anim/title/text").Write(gvnt_gr->GetTitle());
  Part(std::string(MESSAGE) + "text_01").Write(gvnt_gr->texts.shop_description());
  CountDone();
  Part("panel_anchor/panel_anim/close_btn").OnPress([this] { OnExit(); });
  Part("panel_anchor/panel_anim/info_btn").OnPress([this] { OnInfo(); });
  Part("panel_anchor/panel_anim/view_btn").OnPress([this] { OnFullPreview(); });
  GvntBoard::SetupTimer(Part("panel_anchor/panel_anim/time_counter/text"), *gvnt_gr,
                        [this] { Part(std::string(MESSAGE) + "text_01").Hide(); });
}

void UIGvntGeoSocietyShop::CountDone() {
  // A new exchange isn't counted until ApplyReward has set its seen mark, so the number rises
  // after the card's motion and not before it.
  const auto done = std::ranges::count_if(card_views, [this](const Card& card) { return IsCardExchanged(card); });
  Part(std::string(MESSAGE) + "text_counter")
      .Write(L::T("Собрано декора {0}/{1}", {std::int32_t(done), std::int32_t(card_views.size())}));
}

// The steps

void UIGvntGeoSocietyShop::InitCards() {
  for (const char* tpl : {"card", "card_with_gift", "card_with_final_gift"})
    Part(std::string(CONTENT) + "/" + tpl).Hide();
  const auto& steps = gvnt_gr->shop.exchange_sequence;
  // The last step is told by its address, so the loop must go by reference; a copy would never
  // match. With an empty sequence the body doesn't run and back() isn't called.
  for (const ConfGvntExchangeSpec& step : steps) InitCard(step, &step == &steps.back());
  scroll_rect = &Part("panel_anchor/panel_anim/content/scroll_view").As<ScrollView>();
}

void UIGvntGeoSocietyShop::InitCard(const ConfGvntExchangeSpec& step, bool is_last) {
  Configs& configs = *gvnt_gr->hub.configs;
  // Each call adds one card at its end, so until then the size of card_views is the index of this
  // step. For the third card it is 2: the reward is that of step 2, the object is named card_03
  // and its number is 3.
  const SettledItems& reward = *gvnt_gr->progress().GetRewardAt(std::int32_t(card_views.size()));
  const RewardLook look = LookOfReward(reward, configs);
  // The last step takes the final look even if its reward has nothing more to it; for the others a
  // gift is shown only when there is something beside the main item.
  const char* tpl = is_last ? "card_with_final_gift" : look.more.empty() ? "card" : "card_with_gift";
  const Place card = CloneTpl(Part(std::string(CONTENT) + "/" + tpl));
  card->SetName(Format("card_{0:00}", {int(card_views.size()) + 1}));
  card.Show();

  const ItemAmount price = PriceOf(step, gvnt_gr->shop);
  card["plate/counter/icon"].Draw(UIRewardUtils::GetIcon(price, false), SpriteFit::PreserveHeight);
  card["plate/counter/txt_02"].Write(std::to_string(price.amount));
  card["plate/text_title"].Write(look.name);
  card["plate/icon"].Draw(look.icon, SpriteFit::FitInto);
  if (const Place gift = card.Find("plate/icon_gift")) InitGift(gift, look.more);

  const ItemAmount* const decor = GvntExtensions::CheckNodeReward(reward, configs, gvnt_gr->GetShopItemTypes());
  // A decor of 0 stands for a reward without any, and IsCardExchanged then goes by progress alone.
  card_views.push_back({card, std::int32_t(card_views.size()) + 1, decor ? decor->proto_id : 0});
  const bool is_exchanged = IsCardExchanged(card_views.back());
  // Set without a transition. A card whose exchange is not seen yet still stands open here, so
  // that PlayExchangeSeq has something to close.
  card["plate/counter"].As<Animator>().Play(is_exchanged ? "closed" : "opened");
  card["plate/done_mark"].As<Animator>().Play(is_exchanged ? "opened" : "closed");
}

void UIGvntGeoSocietyShop::InitGift(Place icon, const SettledItems& gift) {
  icon.Show(!gift.empty());
  // Called before the card is pushed, so the size is again the index of this step, counted from 0.
  GvntBoard::ShowGift(icon, gvnt_gr->shop, *gvnt_gr->hub.configs, std::int32_t(card_views.size()));
  // Icon and gift are captured by value, since the press comes long after both parameters are
  // gone.
  icon.OnPress([this, icon, gift] { bonus_tooltip->ShowAbove(icon, gift); });
}

bool UIGvntGeoSocietyShop::IsCardExchanged(const Card& card) const {
  const GvntProgress& progress = gvnt_gr->progress();
  if (progress.GetCurrentProgress() < card.number) return false;  // the decor may be an earlier event's
  // Owning the decor isn't enough: until its seen mark is set, the card counts as still to be
  // exchanged.
  return card.decor == 0 || (gvnt_gr->hub.inventory->Has(card.decor, 1) && progress.IsItemSeen(PlaceOfSeenMark(card)));
}

bool UIGvntGeoSocietyShop::IsCardExchangeNotSeen(const Card& card) const {
  const GvntProgress& progress = gvnt_gr->progress();
  // The same tests with the mark unset. A card without decor has no such mark, so no motion is
  // ever played for it.
  return card.decor != 0 && progress.GetCurrentProgress() >= card.number &&
         gvnt_gr->hub.inventory->Has(card.decor, 1) && !progress.IsItemSeen(PlaceOfSeenMark(card));
}

std::int32_t UIGvntGeoSocietyShop::PlaceOfSeenMark(const Card& card) const {
  return GvntExtensions::PlaceOfSeenMark(*gvnt_gr, *gvnt_gr->hub.configs, card.decor);
}

Task<void> UIGvntGeoSocietyShop::ScrollAfterFirstTick() {
  // The cards were cloned during this start; a frame lets the layout place them before
  // GetPreviousCardPos reads their bounds.
  co_await NextFrame{};
  scroll_rect->SetHorizontalPosition(scroll_to_saved_pos ? saved_scroll_pos : GetPreviousCardPos());
}

// The card before the first that is still to come. Content that fits its view stays where it is.
float UIGvntGeoSocietyShop::GetPreviousCardPos() const {
  const auto next = std::ranges::find_if_not(card_views, [this](const Card& card) { return IsCardExchanged(card); });
  // With the first four cards exchanged, next is at index 4 and number is 3, the fourth card. If
  // the first card is still open, or none is, number is 0 and the row stays at its start.
  const auto number = next == card_views.end() ? 0 : std::max(next - card_views.begin() - 1, std::ptrdiff_t(0));
  const RectTransform& content = *scroll_rect->content;
  const float hidden = content.Size().x - scroll_rect->View().Size().x;
  if (number == 0 || hidden <= 0) return 0;
  const auto* row = content.Owner().Get<HorizontalGroup>();
  const Rect box = UIExtensions::TransformBoundsTo(card_views[std::size_t(number)].root->Get<RectTransform>(),
                                                   content.Owner().transform);
  // The scroll position is a share of the hidden width. With content of 2000 in a view of 800,
  // 1200 is hidden; a card 620 from the left edge with a spacing of 20 gives 600 / 1200 = 0.5. One
  // at 1500 would give 1480, which is cut to 1200 and so to 1.
  return std::min(box.x - content.LocalRect().x - (row ? row->spacing.x : 0), hidden) / hidden;
}

// Exchanges that the player has not seen yet

void UIGvntGeoSocietyShop::SafeUpdate() {
  if (full_opened || !GvntBoard::IsFullyOpen(*this)) return;
  // Set before the search, so the row is searched once and not on every frame.
  full_opened = true;
  const auto fresh = std::ranges::find_if(card_views, [this](const Card& card) { return IsCardExchangeNotSeen(card); });
  if (fresh != card_views.end()) StartRoutine(PlayExchangeSeq(*fresh));
}

Task<void> UIGvntGeoSocietyShop::PlayExchangeSeq(Card card) {
  {
    // The lock ends with this block, so input is free again before ApplyReward presents the
    // reward.
    const InputLock lock;
    co_await UIRoutines::WaitAnimation(&card.root["plate/counter"].As<Animator>(), "close");
    co_await UIRoutines::WaitAnimation(&card.root["plate/done_mark"].As<Animator>(), "open");
  }
  // Cards are numbered from 1 and steps from 0, so card 3 takes the reward of step 2.
  ApplyReward(*gvnt_gr->progress().GetRewardAt(card.number - 1));
}

void UIGvntGeoSocietyShop::ApplyReward(const SettledItems& reward) {
  Configs& configs = *gvnt_gr->hub.configs;
  const SeparatedGvntItems sorted = GvntExtensions::SeparateAllGvntItems(reward, configs);
  if (!sorted.geo_society_decor.empty()) {
    const std::uint32_t decor_id = sorted.geo_society_decor[0].proto_id;
    // The mark goes first, because CountDone below counts a decor card only once it is seen. The
    // decor's animation is not waited for.
    gvnt_gr->progress().SetItemSeen(GvntExtensions::PlaceOfSeenMark(*gvnt_gr, configs, decor_id), true);
    GeoSocietyUtil::AnimateAppliedGeoSocietyDecor(decor_id).Forget();
    CountDone();
  }
  GvntBoard::TryPresent(*this, *gvnt_gr, reward, GvntWindows::ReturnToShop(*gvnt_gr, false));
}

// Ways into the window and out of it

void UIGvntGeoSocietyShop::OnFullPreview() {
  // Read before the window closes; ScrollAfterFirstTick returns to it when scroll_to_saved_pos is
  // set.
  saved_scroll_pos = scroll_rect->HorizontalPosition();
  CloseSelf();
  G::self->idle_mode->IdleHudShowOrOpen();
}

void UIGvntGeoSocietyShop::OnInfo() {
  // The callback may run after this window is gone, so it holds a Ref and checks it before use.
  gvnt_gr->ui_actions.Info([shop = Ref(this)] {
    if (shop) GvntBoard::Play(*shop, *shop->gvnt_gr);
  });
}

void UIGvntGeoSocietyShop::OnExit() {
  CloseSelf();
  // An ending that needs confirming comes before everything else. Otherwise the player returns to
  // the main window while rewards remain, and to the idle HUD when the track is complete.
  if (gvnt_gr->NeedConfirmEnding() && GvntExtensions::IsFinishedOrTimedOut(*gvnt_gr))
    gvnt_gr->ui_actions.EndingNotice();
  else if (!gvnt_gr->progress().IsProgressCompleted())
    gvnt_gr->ui_actions.Main();
  else
    G::self->idle_mode->IdleHudShowOrOpen();
}

bool UIGvntGeoSocietyShop::OnAndroidBack() {
  OnExit();
  return true;
}

}  // namespace game
