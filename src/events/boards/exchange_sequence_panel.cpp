/*
 * Keeps the left side of a board in step with one reward track. Init finds the widgets, wires the
 * presses and starts the timers of a special track; Update then rewrites the view, the reward, the
 * progress and the animation from what the track says at that moment. The panel keeps no copy of
 * the next reward. Exchange buys it and returns the items, but the panel shows the following one
 * only when Update is called, which happens by itself only on a reset.
 */
#include "events/boards/exchange_sequence_panel.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "events/boards/board_helpers.h"
#include "events/boards/exchange_card.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "progression/record_names.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr std::int32_t BOOSTER_BOX_VARIANTS_AMOUNT = 3;
constexpr const char* PANEL = "left_panel_anim/reward_panel";

}  // namespace

ExchangeSequencePanel::ExchangeSequencePanel(Place root, RewardTrack& track, Callbacks callbacks)
    : resource_counter(root["left_panel_anim/reward_panel/counter_bottom/counter_plate/icon_anchor/icon"],
                       root["left_panel_anim/reward_panel/counter_bottom/counter_plate/text"],
                       std::uint32_t(track.gvnt.shop.currency)),
      root(root),
      track(track),
      callbacks(std::move(callbacks)) {
  Init();
  Update();
}

Place ExchangeSequencePanel::Part(const char* path) const {
  return root[std::string(PANEL) + "/" + path];
}

void ExchangeSequencePanel::Init() {
  reward_animator = &root[PANEL].As<Animator>();
  Part("green_btn_anim/green_btn/image/text").Write(L::T("Все декорации"));
  Part("green_btn_anim/green_btn").OnPress(callbacks.on_shop_click);
  Part("green_btn_anim/green_btn").Show(!track.special);

  progressbar = &LinearSmoothProgressBar::Setup(Part("progress/progressbar"));
  text_progress = &SmoothProgressText::Setup(Part("progress/text_progress"));
  exchange_progress = &SmoothProgressText::Setup(Part("counter/txt"));
  Part("progress/image")
      .Draw(UIRewardUtils::GetIcon(std::uint32_t(track.gvnt.shop.currency), true), SpriteFit::PreserveHeight);
  Part("progress").OnPress(callbacks.on_resource_click);
  const Place card = root["left_panel_anim/card"];
  // The next reward is looked up at the press, so the handler needs no renewal when the track
  // moves on. A reward without extra items makes the press do nothing.
  card.OnPress([this, icon = card["image"]] {
    const RewardLook look = LookOfReward(this->track.GetNextReward(), *this->track.gvnt.hub.configs);
    if (!look.more.empty()) this->callbacks.on_bonus_icon_click(*icon, look.more);
  });
  InitResetTimers();
  UpdateView();
}

void ExchangeSequencePanel::InitResetTimers() {
  if (!track.special) return;
  // The function keeps the address of the track and not of the panel, so the timers can still call
  // it when the panel is gone. The track has to outlive them.
  const auto seconds_left = [track = &track] {
    return track->GetSecondsBeforeReset();
  };  // also while the window closes
  UIHelper::AddTimerViewWithLeadingMinutes(Part("time_counter/text")).Init(seconds_left);
  TimerView& bottom = UIHelper::AddTimerViewWithLeadingMinutes(Part("time_counter_bottom/text"));
  bottom.fmt_pattern = L::T("Коробки обновятся\nчерез: {0}");
  bottom.Init(seconds_left);
  // The panel refreshes itself before it tells its owner, so OnReset finds the new reward already
  // on show. OnReset may be unset.
  on_reset = track.OnReset([this] {
    UpdateView();
    Update();
    if (OnReset) OnReset();
  });
}

void ExchangeSequencePanel::UpdateView() {
  // A special track that is completed has no next reward, whatever its price says; for the main
  // track the price alone decides.
  const bool has_next = IsRewardAvailable() && track.GetNextRewardPrice(), will_reset = track.WillReset();
  Part("text_quest").Write(L::T(will_reset ? "Получите ещё коробки через" : "Все награды собраны!"));
  // Of the two timers at most one shows: this one takes the place of a reward when none is left,
  // the other stands below a reward that can still be had. Without a coming reset both are hidden.
  Part("time_counter").Show(!has_next && will_reset);
  Part("time_counter_bottom").Show(has_next && will_reset);
  for (const char* part : {"text_quest", "counter_bottom"}) Part(part).Show(!has_next);
  for (const char* part : {"progress", "icon", "text_title"}) Part(part).Show(has_next);
  // The step that the player is working on counts from 1, so with 0 of 4 bought the numbers are 1
  // and 4.
  exchange_progress->SetProgress(float(track.GetCurrentProgress() + 1), float(track.GetMaxProgress()), false);
}

// The order matters. UpdateReward may hide the icon and title that UpdateView has just shown, and
// first_update may fall only after UpdateProgress has read it, since the first values go to the
// bar and the text with false and later ones with true.
void ExchangeSequencePanel::Update() {
  UpdateView();
  UpdateReward();
  UpdateProgress();
  PlayNewReward();
  first_update = false;
}

// PlayNewReward reveals a reward that the player has not seen before. The main track remembers its rewards by their
// places.
void ExchangeSequencePanel::PlayNewReward() {
  const std::int32_t index = track.main ? GetCurrentRewardIndex() : -1;
  // Without main progress the index stays -1, so the rewards of such a track open plainly each
  // time.
  if (index < 0 || track.main->IsItemSeen(index)) return reward_animator->SetTrigger("open");
  reward_animator->SetTrigger("close");
  reward_animator->SetTrigger("reward_new");
  // It is marked as seen as soon as the triggers are set, so the next Update with the same reward
  // takes the plain way above.
  track.main->SetItemSeen(index, true);
}

std::int32_t ExchangeSequencePanel::GetCurrentRewardIndex() const {
  const SettledItems reward = track.GetNextReward();
  Configs& configs = *track.gvnt.hub.configs;
  // The types are tried in the track's order, and the first that the reward contains gives the
  // item whose place is sought. A reward with none of them gives -1 and is then neither revealed
  // as new nor marked.
  for (const RecordTable* type : track.item_types)
    if (const ItemAmount* item = GvntExtensions::CheckNodeReward(reward, configs, {type}))
      return GvntExtensions::IndexOfItem(track.shop, configs, item->proto_id, track.item_types);
  return -1;
}

void ExchangeSequencePanel::UpdateReward() {
  UpdateAdditionalReward();
  const SettledItems reward = track.GetNextReward();
  if (!reward.empty()) return SetReward(reward);
  Part("icon").Hide();
  Part("text_title").Hide();
}

void ExchangeSequencePanel::SetReward(const SettledItems& reward) {
  Configs& configs = *track.gvnt.hub.configs;
  const RewardLook look = LookOfReward(reward, configs);
  Part("text_title").Write(look.name);
  const ItemAmount* const box = GvntExtensions::CheckNodeReward(reward, configs, {&ProtoBoosterBox::TABLE});
  // A reward of decor and a box takes its icon from the decor, so the box pictures stay hidden
  // although a box is in it.
  const bool is_box = box && look.icon.empty();  // a box has no picture but these
  if (const Place picture = Part("icon").Find("image")) {
    picture.Show(!is_box);
    if (!is_box) picture.Draw(look.icon, SpriteFit::FitInto);
  }
  const Place boxes = Part("icon").Find("box_icons");
  // Both the picture and the box pictures are optional in the layout, so each is looked for before
  // use.
  if (!boxes) return;
  boxes.Show(is_box);
  if (is_box)
    UIExtensions::SelectBoxSprite(boxes, GvntExtensions::GetBoosterBoxIndex(track.gvnt, track.gvnt.hub, box->proto_id,
                                                                            BOOSTER_BOX_VARIANTS_AMOUNT));
}

// The card beside it, for what comes with a piece of decor.
void ExchangeSequencePanel::UpdateAdditionalReward() {
  Configs& configs = *track.gvnt.hub.configs;
  const SettledItems reward = track.GetNextReward();
  const bool has_other = !LookOfReward(reward, configs).more.empty();
  const Place card = root["left_panel_anim/card"];
  card.Show(has_other);
  if (!has_other) return;
  // ShowGift wants a step counted from 0, and the number of claimed rewards is just that: after 2
  // claimed, the next step is 2.
  GvntBoard::ShowGift(card["image/lockbox_reward"], track.shop, configs, track.GetRewardsClaimed());
}

void ExchangeSequencePanel::UpdateProgress() {
  const auto* price = track.GetNextRewardPrice();
  // Null stands for no next step and an empty price for a free one. Both leave the bar as it was,
  // since there is no amount to divide by.
  if (!price || price->empty()) return;
  const auto held = float(track.gvnt.hub.inventory->GetTotalAmount(std::uint32_t(track.gvnt.shop.currency)));
  const auto cost = float(price->front().amount);
  // Holding 15 at a cost of 10 gives 1.5, which is cut to a full bar, while the text still gets 15
  // and 10.
  progressbar->SetProgress(std::min(held / cost, 1.0f), !first_update);
  text_progress->SetProgress(held, cost, !first_update);
}

std::optional<SettledItems> ExchangeSequencePanel::Exchange() {
  // The index has to be taken before the exchange, because GetCurrentRewardIndex looks at the next
  // reward, and after a purchase that is another one.
  const std::int32_t index = track.main ? GetCurrentRewardIndex() : -1;
  auto reward = track.Exchange(ShortAlias(&track.gvnt.shop));
  // A failed exchange returns here, before a mark, a sound or an animation.
  if (!reward) return reward;
  if (index >= 0) track.main->SetItemSeen(index, false);  // the shop shows it as new
  Sound::PlayOnceAt("sound/bombs/rainbow_boom");
  reward_animator->SetTrigger("reward_done");
  return reward;
}

SceneObject& ExchangeSequencePanel::GetFlightTarget() const {
  // UpdateView shows either the bottom counter or the progress row. When the counter's icon isn't
  // active, the currency goes to the picture of the progress row.
  return resource_counter.icon->IsActive() ? Place(*resource_counter.icon) : Part("progress/image");
}

}  // namespace game
