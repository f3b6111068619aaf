/*
 * Runs the calendar window from opening to payout. The button, the background and the Android back
 * key all lead to Claim, which forbids saves, counts the due days into the monthly stock and
 * breaks the seals. Timed routines and callbacks then move the bar, show the box of a reached
 * milestone if there is one, open the envelopes and close the window. The due days stay unclaimed
 * in the calendar until FinishClaim pays them, and is_claiming lets that happen once per claim,
 * whether the last routine or OnClose gets there first.
 */
#include "progression/daily_rewards/windows/ui_daily_rewards.h"

#include <algorithm>
#include <utility>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "core/text/format.h"
#include "progression/daily_rewards/daily_rewards.h"
#include "progression/daily_rewards/windows/ui_monthly_reward.h"
#include "progression/inventory/inventory.h"
#include "records/progression/rewards.h"
#include "save/game_data.h"
#include "script/nodes/flow_nodes.h"
#include "services/notifications/notifications_utility.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr float OPENING_INPUT_BLOCK = 0.6f;
constexpr float UNPACKING_TIME = 1.4f;
constexpr float BAR_TIME = 0.5f;
constexpr float PAUSE_AFTER_CLAIM = 1.8f;
constexpr float PAUSE_AFTER_BOX = 0.8f;  // the window has come back, and its new mark is to be seen
constexpr float BOX_REACTION_TIME = 2;
constexpr float TOOLTIP_FADE_TIME = 0.5f;
// LateUpdate adds one more, so the tooltip lies six above the window.
constexpr int TOOLTIP_ORDER = 5;

constexpr const char* MILESTONE_LABEL = "earned_tags/progress_text_0{0}";
constexpr const char* MILESTONE_TAG = "earned_tags/progress_earned_tag_0{0}";
constexpr const char* MILESTONE_BOX = "rewards/reward_0{0}";

MonthlyRewards& Month() {
  return G::self->daily_rewards->Get<MonthlyRewards>();
}

// The list is the caller's own: erasing from it leaves the calendar as it is, and it still names
// the days after they have been claimed.
std::vector<DailyRewards::Day> DueDays() {
  std::vector<DailyRewards::Day> due = G::self->daily_rewards->Get<EnterRewards>().GetDays();
  std::erase_if(due, [](const DailyRewards::Day& day) { return day.state != EnumDailyRewardState::UNLOCKED; });
  return due;
}

// Measures days against the last milestone: 7 days with the last milestone at 28 give 0.25.
// Without milestones the share is 0, as there is no last one to read.
float ShareOfMonth(std::int64_t days) {
  const auto& milestones = Month().GetDays();
  return milestones.empty() ? 0 : static_cast<float>(days) / static_cast<float>(milestones.back().unlock_value);
}

}  // namespace

void UIDailyRewards::Show(std::function<void()> on_claim) {
  if (G::self->daily_rewards->HaveUnlockedRewards<EnterRewards>(G::GetTimeStamp()))
    UI::OpenAsync<UIDailyRewards>({.init = [=](UIDailyRewards& window) { window.on_claim = on_claim; }}).Forget();
  else if (on_claim)
    on_claim();
}

void UIDailyRewards::Start() {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = OPENING_INPUT_BLOCK;
  Part("pivot_anchor/pivot_anim/title/text").Write(L::T("Ежедневный бонус"));
  tooltip = Part("pivot_anchor/pivot_anim/toolltip");
  claim_btn = Part("pivot_anchor/pivot_anim/green_btn_anchor/green_btn_anim/green_btn");
  claim_btn["image/text"].Write(L::T("Забрать"));
  claim_btn.OnPress([this] { Claim(); });
  SetupRewardMails();
  SetupProgressBar();
}

// SetupRewardMails shows the seven days of which one is due. The last envelope has room for three items.
void UIDailyRewards::SetupRewardMails() {
  // This runs at the start and again at the claim. A mail's day is const, so the envelopes are
  // built anew rather than refreshed.
  reward_mails.clear();
  const Place envelopes = Part("pivot_anchor/pivot_anim/envelops_anchor/envelops_anim");
  const std::vector<DailyRewards::Day>& days = G::self->daily_rewards->Get<EnterRewards>().GetDays();
  const auto claimed = std::ranges::count(days, EnumDailyRewardState::CLAIMED, &DailyRewards::Day::state);
  // Integer division finds the start of the current seven: 9 claimed days give 9 / 7 * 7 = 7, so
  // the envelopes hold indices 7 to 13. This counts on days being claimed in order from the first.
  const std::size_t first = std::size_t(claimed) / DAYS_COUNT * DAYS_COUNT;
  for (std::size_t i = 0; i < DAYS_COUNT; ++i) {
    const Place envelope = envelopes[Format("env_0{0}", {i + 1})];
    // A calendar that ends within these seven leaves the remaining envelopes hidden.
    envelope.Show(first + i < days.size());
    if (first + i >= days.size()) continue;
    RewardMail& mail = reward_mails.emplace_back(envelope, days[first + i]);
    if (i + 1 < DAYS_COUNT) {
      mail.AddReward("image_02/placeholder_100x100", "image_02/text");
    } else {
      for (const int slot : {1, 2, 3})
        mail.AddReward(Format("image_02/placeholder_98x98_0{0}", {slot}), Format("image_02/text_0{0}", {slot}));
    }
    mail.Setup(EnsureComponent<Canvas>());
  }
}

void UIDailyRewards::Claim() {
  // The hidden button doubles as the lock against a second claim, since taps on the background and
  // the back key come here too. While the tooltip is up they do nothing.
  if (!claim_btn || !claim_btn->IsActiveSelf() || tooltip->IsActiveSelf()) return;
  claim_btn.Hide();
  G::self->SaveStateLocal();  // what came before must not wait for the player's taps
  // The lock has to hold until FinishClaim. In between, a day is counted in the stock but still
  // due in the calendar, and a save of that state would let it be counted twice.
  G::self->game_data->ForbidSaves();
  saves_lock = Subscription([] { G::self->game_data->AllowSaves(); });
  is_claiming = true;
  Month().CheckIn(0);
  anims->can_block_other_uis = true;
  Open();
  StartRoutine(WaitAndMonthlyReward());
}

bool UIDailyRewards::OnAndroidBack() {
  Claim();
  return true;
}

void UIDailyRewards::Open() {
  SetupRewardMails();  // the player may have left the window open until the next day
  for (const DailyRewards::Day& day : DueDays()) CountDay(day);
  for (RewardMail& mail : reward_mails)
    if (mail.IsDue()) mail.BreakSeal();
  Sound::PlayOnceAt("sound/ui/daily_reward_unpack_sfx");
}

// Each day adds one to the stock of the month. The addition has to stay between EventBegin and
// EventCommit to fall within the event of its day.
void UIDailyRewards::CountDay(const DailyRewards::Day& day) {
  auto event = GameAnalytics::MakeEvent<EventMonthlyDay>();
  event.day_id = std::uint32_t(day.index);
  GameAnalytics::EventBegin(event);
  G::self->player_inventory->Add(Month().conf.monthly_rewards.day_stock, 1);
  GameAnalytics::EventCommit();
}

Task<void> UIDailyRewards::WaitAndMonthlyReward() {
  co_await Seconds{UNPACKING_TIME};
  MonthlyReward();
}

// The mails still hold the days as they were due, which tells which envelopes to open. Note that
// on_claim runs before the calendar has paid and while saves are forbidden, as WaitAndClose
// reaches FinishClaim only after its pause.
void UIDailyRewards::AfterClaim(float pause) {
  std::vector<SceneObject*> slots;
  SettledItems items;
  for (RewardMail& mail : reward_mails)
    if (mail.IsDue()) mail.Mark(slots, items);
  if (on_claim) on_claim();
  StartRoutine(WaitAndClose(pause, std::move(slots), std::move(items)));
}

Task<void> UIDailyRewards::WaitAndClose(float pause, std::vector<SceneObject*> slots, SettledItems items) {
  // One frame passes before the first question, so that an animation asked for just now has the
  // chance to begin.
  do co_await NextFrame{};
  while (anims->IsPlayingBlockingAnim());
  co_await Seconds{pause};
  anims->can_block_other_uis = false;
  // The flight is built while the window stands, since the slots point at its icons, and is handed
  // to the global script tasks because the window's own routine ends here.
  G::self->script_tasks->Add(UIRewardUtils::BuildRewardsFlightScript(slots, items, {}));
  FinishClaim();
  if (Platform::IsiOS()) NotificationsUtility::RequestIOSNotificationsConsent().Forget();
  CloseSelf();
}

void UIDailyRewards::OnClose() {
  // A window closed in the middle of a claim pays here; after a full claim there is nothing left
  // to do.
  FinishClaim();
  UIWindowBase::OnClose();
}

void UIDailyRewards::FinishClaim() {
  // The flag falls before anything is paid, so a second call returns here.
  if (!std::exchange(is_claiming, false)) return;
  PayCountedDays();
  saves_lock = {};
}

// Does the bookkeeping of a claim without the window. The days are counted before PayCountedDays,
// so that a milestone they reach is paid along with them. It needs no lock on saves, as it never
// waits between the two.
void UIDailyRewards::ClaimUnseen() {
  const std::vector<DailyRewards::Day> due = DueDays();
  if (due.empty()) return;
  Month().CheckIn(0);
  for (const DailyRewards::Day& day : due) CountDay(day);
  PayCountedDays();
}

void UIDailyRewards::PayCountedDays() {
  const bool month_is_over = Month().GetLockedCount() == 0;  // the next begins when the window next opens
  if (!month_is_over) Month().CheckIn(0);
  // UpdateProgressBar may have claimed the milestones already. This takes them for a window closed
  // before that, and for ClaimUnseen.
  Month().ClaimAll(G::GetTimeStamp());
  G::self->daily_rewards->ClaimAll<EnterRewards>(G::GetTimeStamp());
}

// Parts are numbered from 1, so index 0 with MILESTONE_TAG gives
// "earned_tags/progress_earned_tag_01".
Place UIDailyRewards::MilestonePart(const char* path, const Milestone& milestone) {
  return Part("pivot_anchor/pivot_anim/progressbar_anchor")[Format(path, {milestone.index + 1})];
}

void UIDailyRewards::SetupProgressBar() {
  Month().CheckIn(0);
  SetupMilestones();
  const Place bar = Part("pivot_anchor/pivot_anim/progressbar_anchor/progressbar_anim/progressbar");
  progress_bar = &LinearSmoothProgressBar::Setup(bar, {}, [this] { UpdateProgressBar(); });
  // Set without a tween: the callback above carries a claim on, and none has begun yet.
  progress_bar->SetProgress(ShareOfMonth(Month().GetDaysCount()), false);
}

void UIDailyRewards::SetupMilestones() {
  const Place bar = Part("pivot_anchor/pivot_anim/progressbar_anchor");
  for (const std::string_view part : {MILESTONE_LABEL, MILESTONE_TAG, MILESTONE_BOX}) {
    // The path splits into parent and name pattern: "rewards/reward_0{0}" becomes "rewards" and
    // "reward_0{0}".
    const std::size_t slash = part.find('/');
    FillPlaces(bar[part.substr(0, slash)], part.substr(slash + 1), Month().GetDays().size(), true);
  }
  // Read before the loop, which may move this very tag.
  const float end_x = UIExtensions::GetX(bar["earned_tags/progress_earned_tag_04"]);
  for (const Milestone& milestone : Month().GetDays()) {
    for (const char* part : {MILESTONE_LABEL, MILESTONE_TAG, MILESTONE_BOX})
      UpdateXPosition(MilestonePart(part, milestone), milestone, end_x);
    MilestonePart(MILESTONE_LABEL, milestone)["text_progress"].Write(std::to_string(milestone.unlock_value));
    const Place box = MilestonePart(MILESTONE_BOX, milestone);
    // The handler keeps a copy of the milestone, so it does not depend on the list it came from.
    box["placeholder"].OnPress([this, milestone] { ShowTooltip(milestone); });
    // A box stands only for a locked milestone that holds something; a claimed one shows its
    // opened tag instead.
    box.Show(milestone.state == EnumDailyRewardState::LOCKED && !milestone.items.empty());
    if (milestone.state == EnumDailyRewardState::CLAIMED)
      MilestonePart(MILESTONE_TAG, milestone).As<Animator>().Play("opened");
  }
}

void UIDailyRewards::UpdateXPosition(SceneObject& part, const Milestone& milestone, float end_x) {
  const float start_x = UIExtensions::GetX(Part("pivot_anchor/pivot_anim/progressbar_anchor/seal_anim"));
  // With the seal at 100 and the end at 500, a milestone at half the month lands at 100 + 400 *
  // 0.5 = 300.
  UIExtensions::SetX(part, start_x + (end_x - start_x) * ShareOfMonth(milestone.unlock_value));
}

void UIDailyRewards::MonthlyReward() {
  progress_bar->SetProgress(ShareOfMonth(Month().GetDaysCount()), true, BAR_TIME);
  if (!progress_bar->is_tweening()) UpdateProgressBar();  // a bar that needn't move does not tell that it has stopped
}

// One claim takes every milestone that is reached, and the first of them gets the window. One that holds nothing for
// this player passes unseen.
void UIDailyRewards::UpdateProgressBar() {
  Month().CheckIn(0);
  // The list is taken before ClaimAll, since afterwards these milestones would no longer be
  // UNLOCKED and the filter would drop them.
  std::vector<Milestone> reached = Month().GetDays();
  std::erase_if(reached, [](const Milestone& milestone) {
    return milestone.state != EnumDailyRewardState::UNLOCKED || milestone.items.empty();
  });
  Month().ClaimAll(G::GetTimeStamp());
  // Without a box to show, the envelopes open right away. Otherwise HideMonthlyReward gets to
  // AfterClaim once the box is done.
  if (reached.empty()) return AfterClaim(PAUSE_AFTER_CLAIM);

  for (const Milestone& milestone : reached) {
    MilestonePart(MILESTONE_TAG, milestone).As<Animator>().SetTrigger("open");
    MilestonePart(MILESTONE_BOX, milestone).Show(milestone.index == reached.front().index);
  }
  StartRoutine(ShowReward(reached.front()));
}

// The milestone is taken by value, because the caller's list is gone by the time the routine
// wakes.
Task<void> UIDailyRewards::ShowReward(Milestone milestone) {
  MilestonePart(MILESTONE_BOX, milestone).As<Animator>().Play("box_reaction");
  co_await Seconds{BOX_REACTION_TIME};
  const Place box = MilestonePart(MILESTONE_BOX, milestone);
  // The box is a window of its own and may outlast this one, so both callbacks check their Ref
  // before they touch it.
  const auto start = [self = Ref(this), box] {
    if (!self) return;
    box.Hide();
    self->StartMonthlyReward();
  };
  const auto end = [self = Ref(this)] {
    if (self) self->HideMonthlyReward();
  };
  UIMonthlyReward::ShowReward(milestone.items, start, end, box->transform.Position(), milestone.index);
}

void UIDailyRewards::StartMonthlyReward() {
  anims->HideUI();
}

void UIDailyRewards::HideMonthlyReward() {
  // The seals were broken before the window was hidden, so its return must not show them whole.
  for (RewardMail& mail : reward_mails)
    if (mail.IsDue()) mail.ShowWithoutSeal();
  const RunnableNode go_on(MakeNode<SysScript::DelegateExecOnce>([this] { AfterClaim(PAUSE_AFTER_BOX); }));
  // AfterClaim follows the opening animation in one sequence, so the envelopes open only when the
  // window is back. The sequence has to be in place before ScheduleOpenAnim.
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateOpen, go_on});
  anims->ScheduleOpenAnim();
}

void UIDailyRewards::ShowTooltip(const Milestone& milestone) {
  if (is_claiming) return;
  // A fade still under way would hide the tooltip that is about to be shown again.
  hiding_tooltip.Stop();
  UIWidgetRewardHintPopup::FillSlots(tooltip["gifts_message_anim/plate_01"], milestone.items);
  CanvasSortingOrder::Setup(*tooltip, EnsureComponent<Canvas>(), TOOLTIP_ORDER);
  Vec3 position = tooltip->transform.Position();
  // Only x follows the box; height and depth stay as they are.
  position.x = MilestonePart(MILESTONE_BOX, milestone)->transform.Position().x;
  tooltip->transform.SetPosition(position);
  tooltip.Show();
  tooltip.As<Animator>().SetTrigger("open");
  // The hidden collider is also the sign for HideTooltip that the tooltip is open.
  claim_btn["collider"].Hide();
  tooltip["gifts_message_anim/background_tap"].OnPress([this] { HideTooltip(); });
}

void UIDailyRewards::HideTooltip() {
  if (claim_btn["collider"]->IsActiveSelf()) return;  // it is going already
  claim_btn["collider"].Show();
  tooltip.As<Animator>().SetTrigger("close");
  hiding_tooltip = StartRoutine(HideDelayed());
}

Task<void> UIDailyRewards::HideDelayed() {
  // The tooltip stays active during the fade, so Claim is still ignored for this half second.
  co_await Seconds{TOOLTIP_FADE_TIME};
  tooltip.Hide();
}

}  // namespace game
