/*
 * Fills a window with a row of reward cards and a bar along it, and pays out the next reward once
 * the progress has reached it. SafeStart builds the cards at once, but the bar waits a frame for
 * the layout, and new progress waits until the window is open. The bar first stands where the
 * player last saw it. Then it either fills in place or, if a reward is reached, the window claims
 * it, fills the bar as part of its closing animation and hands over to the reward's window. The
 * caller must set row before SafeStart, which reads it without a check.
 */
#include "events/shop/ui_gvnt_special_shop.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_hub.h"
#include "events/progress/gvnt_special_progress.h"
#include "events/shop/clip_step.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/reward_utils.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/numbered_places.h"

namespace game {
namespace {

// FitRow makes cards smaller that are too many for their place.
void FitRow(Place row, const std::vector<SceneObject*>& cards) {
  const auto* const group = row->Get<HorizontalGroup>();
  if (!group || cards.empty()) return;
  // Gaps lie only between cards, so there is one fewer of them. Three cards of 200 with a spacing
  // of 10 make 620; in a room of 496 the row is scaled by 0.8. A row that fits is left as it is.
  float length = group->spacing.x * float(cards.size() - 1);
  for (const SceneObject* card : cards) length += card->Get<RectTransform>()->Size().x;
  const float room = row.As<RectTransform>().Size().x;
  if (length > room) row->transform.SetLocalScale(Vec3::One() * (room / length));
}

}  // namespace

void UIGvntSpecialShop::SafeStart() {
  const std::uint32_t shop_id = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt).GetSpecialShopId();
  shop = &base_gvnt->hub.configs->Get<ConfGvntDecorShop>(shop_id);
  progress = &base_gvnt->hub.special_progress->GetProgress(*base_gvnt);
  root = Part("panel_anchor/panel_anim");
  root["title/text"].Write(base_gvnt->GetTitle());
  root["close_btn"].OnPress([this] { OnExit(); });
  root["info_btn"].OnPress([this] { base_gvnt->ui_actions.Info(); });

  content = root["content_end"];
  content.Show();
  for (const char* other : {"panel_anchor/panel_anim/content", "podium_anchor", "panel_anchor/panel_anim/view_btn"})
    if (const Place part = FindPart(other)) part.Hide();
  GvntWindows::TakeTheMiddle(*root);
  const Place message = content["top_message"];
  message["text_01"].Write(GetText());
  message.As<Animator>().SetTrigger("open");
  GvntWindows::ShowTimeLeft(root["time_counter/text"], *base_gvnt);
  FillCards();
  // A reset changes the claimed count under cards that are already built, so their marks and the
  // bar are drawn anew. Names, required amounts and tooltips stay as FillCards wrote them.
  on_reset = progress->OnReset.Subscribe([this] {
    for (std::int32_t i = 0; i < std::ssize(cards); ++i) UpdateCard(i);
    ShowSeenProgress();
  });
  StartRoutine(ShowWhenDrawn());
  StartRoutine(ShowNewWhenOpen());
}

// A row without a default text returns the event's text as it is, even when empty, and leaves the
// subtitle out. Otherwise an empty text falls back to the general one, and a subtitle, if there is
// one, goes on a line above.
std::string UIGvntSpecialShop::GetText() const {
  const ConfGvntTexts& texts = base_gvnt->texts;
  if (!row->has_default_text) return texts.special_shop_text();
  const std::string text =
      !texts.special_shop_text().empty()
          ? texts.special_shop_text()
          : L::T("Ура! У вас есть все декорации! Продолжайте собирать {0} и получайте подарки каждый день!",
                 {texts.resource_in_nominative_case()});
  const std::string sub_title = texts.special_shop_sub_title();
  return sub_title.empty() ? text : sub_title + "\n" + text;
}

void UIGvntSpecialShop::FillCards() {
  cards = FillPlaces(content["layout"], "card_0{0}", shop->milestones.size());
  FitRow(content["layout"], cards);
  for (std::int32_t i = 0; i < std::ssize(cards); ++i) FillCard(*cards[std::size_t(i)], i);
}

void UIGvntSpecialShop::FillCard(Place card, std::int32_t index) {
  const ConfGvntDecorMilestone& milestone = shop->milestones[std::size_t(index)];
  const ProtoBoosterBox* box = nullptr;
  std::int64_t boosters = 0;
  bool is_certain = true;
  const SettledItems& reward = *progress->GetRewardAt(index);
  for (const ItemAmount& item : reward)
    if (const auto* const one = base_gvnt->hub.configs->Find<ProtoBoosterBox>(item.proto_id)) {
      // The first box names the card, while the boosters of all its boxes are summed: two boxes of
      // at most 3 each count as 6. A reward without a box keeps is_certain true, so its bubble has
      // no title.
      if (!box) box = one;
      boosters += item.amount * RewardUtils::GetMaxPossibleRewardsAmount(one->reward);
      is_certain &= item.amount == 1 && RewardUtils::IsCertain(one->reward);
    }
  const Place plate = card["plate"];
  plate["text_title"].Write(box ? box->name() : L::T("Подарок"));
  plate["progress_currency_counter"].Write(std::to_string(milestone.progress_required));
  UpdateCard(index);
  if (reward.empty()) return;
  // A bubble that shows just what there is needs no number.
  const std::string title = is_certain ? "" : L::T("Содержит {0} случайных бустера: ", {boosters});
  milestone_tooltips.Add(Part("gift_message_bonus_with_text"), plate["icon_gift"], reward, title);
}

void UIGvntSpecialShop::UpdateCard(std::int32_t index) {
  const Place plate = Place(*cards.at(std::size_t(index)))["plate"];
  const bool is_earned = index < progress->rewards_claimed;
  plate["progress_earned_tag"].Show(is_earned);
  plate["progress_currency_counter"].Show(!is_earned);
  for (const std::string_view icon : {"progress_egg_icon", "progress_candlecane_icon"})  // a layout may have both
    if (const Place part = plate.Find(icon)) part.Show(!is_earned && icon == row->currency_icon);
}

// Describes the stretch of bar between the last claimed reward and the next. With 2 claimed it
// starts at the reward with index 1, with none at 0. The min keeps the index within the row if the
// count exceeds it.
RewardBar::Progress UIGvntSpecialShop::PlaceOfProgress() const {
  const std::int32_t claimed = progress->rewards_claimed;
  return {claimed, claimed > 0 ? progress->GetRewardProgress(std::min(claimed, progress->GetRewardsCount()) - 1) : 0,
          float(progress->GetNextRewardProgress())};
}

// The bar measures against the cards, which have their places only after a frame of layout. Its
// callback records what the player has seen, and refreshes the latest claimed card, or the first
// if none is claimed.
Task<void> UIGvntSpecialShop::ShowWhenDrawn() {
  co_await NextFrame();
  progress_bar.Setup(*content, cards, [this](std::int32_t seen) {
    progress->progress_last_seen = seen;
    UpdateCard(std::clamp(progress->rewards_claimed - 1, 0, std::int32_t(cards.size()) - 1));
  });
  ShowSeenProgress();
}

void UIGvntSpecialShop::ShowSeenProgress() {
  const std::int32_t seen = progress->progress_last_seen;
  // Once the whole row is completed and seen to its end, the number is the current progress, which
  // may lie beyond what was last seen; the bar's position still follows the seen value.
  const bool is_over = progress->IsProgressCompleted() && seen >= progress->GetMaxProgress();
  progress_bar.ShowNow(progress_bar.PositionOf(float(seen), PlaceOfProgress()),
                       is_over ? progress->GetCurrentProgress() : seen);
}

Task<void> UIGvntSpecialShop::ShowNewWhenOpen() {
  co_await GvntWindows::UntilOpen(*this);
  // The tutorial is tried first, whatever the row says. If it starts and the row waits for it, its
  // completion shows the progress; in the other cases that happens here.
  if (!TryRunSpecialShopTutorial() || !row->waits_for_tutorial) SetupNewProgressAnimation();
}

bool UIGvntSpecialShop::TryRunSpecialShopTutorial() {
  Tutorial& tutorial = *base_gvnt->hub.tutorial;
  const std::uint32_t id = dynamic_cast<const IGvntWithTutorial&>(*base_gvnt).GetSpecialShopTutorialId();
  if (id == 0 || tutorial.IsBusy()) return false;
  // The tutorial can outlast the window, so its callback holds a Ref and does nothing once the
  // window is gone.
  const auto go_on = [window = Ref<UIGvntSpecialShop>(this)] {
    if (window) window->SetupNewProgressAnimation();
  };
  if (!tutorial.RunTutorial(id, {.on_complete = go_on})) return false;
  UIGvntHelper::AnalyticsLogAction(*base_gvnt, "bonus_shop_start");
  return true;
}

void UIGvntSpecialShop::SetupNewProgressAnimation() {
  // A row that doesn't wait for its tutorial gets here twice, now and when the tutorial completes.
  // The flag lets only the first call through, so one opening claims one reward at most.
  if (std::exchange(new_progress_is_set, true)) return;
  if (!progress->HasNewProgress()) return;
  const std::int32_t next = progress->GetNextRewardProgress(), current = progress->GetCurrentProgress();
  const std::int32_t index = progress->rewards_claimed;
  const bool is_reached = progress->ReachesNextReward();
  const std::int32_t shown = is_reached ? next : current;
  // The position is worked out before the claim, because PlaceOfProgress depends on
  // rewards_claimed. For a reached reward the bar stops at its mark, even if the progress goes
  // further.
  const float position = progress_bar.PositionOf(float(shown), PlaceOfProgress());
  if (!is_reached) return progress_bar.Fill(position, shown);

  const auto fill = [this, position, shown] { progress_bar.Fill(position, shown); };
  const auto bounce = [mark = Ref(Place(*cards.at(std::size_t(index)))["plate/progress_earned_tag"])] {
    if (mark) UIRewardUtils::Bounce(*mark, 1.2f);
  };
  // This must be set before ClaimNextReward, which closes the window: the fill and the bounce of
  // the earned tag are played as the first steps of closing.
  anims->AnimationClose =
      UIAnimHelper::Playback::Seq({StepOf(fill, 1), StepOf(bounce, 0.25f), UIAppearAnimations::StateClose});
  ClaimNextReward(index);
}

void UIGvntSpecialShop::ClaimNextReward(std::int32_t index) {
  const SettledItems items = GvntDecorShop::WithBoxesOpened(*base_gvnt->hub.configs, progress->ClaimNextReward());
  auto event = GameAnalytics::MakeEventGvnt<EventGvntSpecialMilestoneReward>(*base_gvnt);
  event.milestone_order = std::uint32_t(progress->rewards_claimed);
  GameAnalytics::EventBegin(event);
  // The items are in the inventory before the reward's window opens, so leaving that window early
  // loses nothing. The same opened contents are both added and shown, so the two can't differ.
  base_gvnt->hub.inventory->Add(items);
  GameAnalytics::EventCommit();
  CloseSelf();
  base_gvnt->ui_actions.SpecialMilestoneReward(
      {.reward_index = index, .other = items, .on_close = GvntWindows::ReturnToSpecialShop(*base_gvnt)});
}

void UIGvntSpecialShop::OnExit() {
  CloseSelf();
  GvntWindows::GoHome(*base_gvnt);
}

bool UIGvntSpecialShop::OnAndroidBack() {
  OnExit();
  return true;
}

}  // namespace game
