/*
 * Builds and refreshes what the windows over the world share: the coin and life counters with
 * their marks, the columns of icons and the targets for flying rewards. A window calls Init first,
 * then sets up the counters; until then the marks are empty and the checks pass over them. Icons
 * are cloned from the container templates, which have to be set before the first one is added.
 * Marks and icons register with the same icon_reminders, which lets their shaking be ranked
 * together.
 */
#include "world/hud/hud_elements.h"

#include <algorithm>

#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "common/fence.h"
#include "common/g.h"
#include "common/l.h"
#include "common/survive_failure.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/scene/scene.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/lives/lives_counter_view.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "shop/ads/offerwall/rewarded_offerwall_provider.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/offers.h"
#include "shop/stock_counter.h"
#include "ui/ui_extensions.h"
#include "ui/windows/stands_apart.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr double LIVES_AD_POLL_SECONDS = 5;

// Unlimited lives count as full, since neither a gift nor an advert would add anything.
bool LivesAreFull() {
  return G::self->player_lives->IsMax() || G::self->player_lives->IsUnlimited();
}

}  // namespace

void UIHudElements::Init(LevelSequenceManager& levels, SpecialOffersManager* offers) {
  levels_manager = &levels;
  special_offers = offers;
}

void UIHudElements::ShowMark(Place mark, bool show) {
  if (!mark) return;
  Animator& animator = mark.As<Animator>();
  mark.Show(show);
  // Callers repeat this at every check, so an animation starts only when the state has to change.
  // A mark that shakes counts as shown; without that, the next check would cut the shake short
  // with "open".
  const bool is_shown = animator.IsIn("open") || animator.IsIn("opened") || animator.IsIn("shake");
  const bool is_hidden = animator.IsIn("close") || animator.IsIn("closed");
  if (show && !is_shown) animator.Play("open");
  if (!show && !is_hidden) animator.Play("close");
}

void UIHudElements::OnNextLevel(LevelSequence* sequence, BonusLevels* bonus_levels) {
  // Bonus levels go first. Without them sequence is dereferenced, so one of the two has to be
  // given.
  if (bonus_levels)
    G::self->idle_mode->PlayM3Bonus(*bonus_levels);
  else
    G::self->idle_mode->PlayM3(*sequence);
}

bool UIHudElements::IsTenthFrame() {
  return Scenes::Get().clock.frame % 10 == 0;
}

// Coins

void UIHudElements::InitMoneyCounter(Place counter) {
  money_counter = &UIExtensions::SetupMoneyCounter(counter, ShowBillingUI);
  action_mark = counter.Find("coin_icon/action_mark");
  bank_mark = counter.Find("coin_icon/bank_mark");
  SetupBankMarkReminder();
  UIExtensions::SetupBillingDebugPanelToggle(counter["plus"]);
}

void UIHudElements::SetupBankMarkReminder() {
  if (bank_mark) IconReminder::Setup(*bank_mark, IconReminder::Priority::BANK, icon_reminders);
}

void UIHudElements::CheckBankMarketingActions(bool force) {
  // A forced check does not touch the interval, so the next regular one comes when it would have
  // come anyway.
  if (!force && !sale_indicator_polling_stamp.Passed(Scenes::Get().clock.real_time)) return;
  const bool ready = IsBankMarketingActionsReady();
  ShowMark(bank_mark.Get(), ready);
  if (ready) return;
  // The mark for extra gold is considered only while the offerwall has nothing to announce.
  // Without an offers manager it is hidden.
  const SpecialOffer* const more_gold =
      special_offers ? special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::GoldXMultiply) : nullptr;
  ShowMark(action_mark.Get(), more_gold && more_gold->IsRunning());
}

bool UIHudElements::IsBankMarketingActionsReady() {
  const RewardedOfferwallProvider& offerwall = *G::self->offerwall_ads;
  return offerwall.IsReady(EnumAdPlacement::OfferwallBankScreenTapjoy) &&
         offerwall.HasPromo(EnumAdPlacement::OfferwallBankScreenTapjoy);
}

void UIHudElements::ShowBillingUI() {
  G::self->idle_mode->ShowBank();
}

// Lives

void UIHudElements::InitLivesCounter(Place counter) {
  lives_view = &AddComponentOnce<LivesCounterView>(counter);
  // The label and the reminders below read lives_view, so the view has to exist before they are
  // set up.
  lives_view->lives_mgr = G::self->player_lives.Get();
  for (const char* part : {"heart_icon", "heart_icon2", "plus"})
    counter[part].OnPress([this] { OnLivesIndicatorClick(); });
  SetupLivesCounterMaxLabel();
  SetupLivesIconReminder();
  UIExtensions::SetupDebugTmntToggle(counter["plus"]);
}

void UIHudElements::SetupLivesCounterMaxLabel() {
  lives_view->max_lives_text = L::T("Макс.");
}

void UIHudElements::SetupLivesIconReminder() {
  gift_mark = Place(lives_view->Owner()).Find("heart_icon/gift_mark");
  advert_mark = Place(lives_view->Owner())["heart_icon/advert_mark"];
  // The gift mark may be missing from a layout and is then passed over. The advert mark is
  // dereferenced, so every layout with this counter needs it.
  if (gift_mark) IconReminder::Setup(*gift_mark, IconReminder::Priority::LIVES, icon_reminders);
  IconReminder::Setup(*advert_mark, IconReminder::Priority::LIVES, icon_reminders);
}

void UIHudElements::CheckNewClubGifts() {
  const bool full = LivesAreFull();
  const bool gifts = G::self->clubs_hub->gifts.HasUnclaimedLifes();
  ShowMark(gift_mark.Get(), gifts && !full);
  // At most one of the two marks shows, and a gift goes before an advert. With full lives both are
  // hidden. LivesAdIsReady stands last, so the adverts are polled only when the answer matters.
  ShowMark(advert_mark.Get(), !gifts && !full && LivesAdIsReady());
}

void UIHudElements::OnLivesIndicatorClick() {
  // The interval is dropped, so the next LivesAdIsReady begins a new one instead of waiting for
  // the rest of the old.
  LivesAdForcePoll();
  if (!TryOpenFreeLives()) G::self->idle_mode->ShowMoreLives();
}

bool UIHudElements::LivesAdIsReady() {
  if (!lives_ad_poll_interval) lives_ad_poll_interval.emplace(LIVES_AD_POLL_SECONDS);
  // The provider is asked once per interval; in between the last answer is repeated, so it may be
  // about five seconds old.
  if (lives_ad_poll_interval->Passed(Scenes::Get().clock.real_time))
    lives_ad_ready = G::self->rewarded_ads->IsReady(EnumAdPlacement::ClubsLivesInbox);
  return lives_ad_ready;
}

// Icons

void UIHudElements::Enlist(ActivityIconButton& icon, ActivityIcons& column, const IconRow& row) {
  icon.SetScoreAnimDelay(row.score_anim_delay);
  icon.SetIconAnimParams(row.asset, row.name, row.reminder);
  icon.SetIconReminders(icon_reminders, row.priority);
  // The icon joins the column last, when its delay, animation and reminders are set, because the
  // column may check it from then on.
  column.Add(icon);
}

SceneObject& UIHudElements::CreateLeftIcon(const std::string& asset, const std::string& name) {
  return CreateActivityIcon(asset, CreateContForActivityIcon(name, *cont_left_icon_tmp), name);
}

SceneObject& UIHudElements::CreateRightIcon(const std::string& asset, const std::string& name) {
  return CreateActivityIcon(asset, CreateContForActivityIcon(name, *cont_right_icon_tmp), name);
}

SceneObject& UIHudElements::CreateContForActivityIcon(const std::string& name, const SceneObject& container_template) {
  SceneObject& container = CloneTpl(container_template);
  // The suffix is a contract: TryIcon looks for the container by this name to hide it. An icon
  // "pass" has the container "pass_anchor" and the body "pass_anim".
  container.SetName(name + "_anchor");
  container.SetActive(false);
  container.Add<StandsApart>();
  return container;
}

Place UIHudElements::CreateActivityIcon(const std::string& asset, SceneObject& container, const std::string& name) {
  return UIExtensions::InstanceChild(container, asset, name + "_anim");
}

// The servers confirm the points that an icon has begun to show.
void UIHudElements::CheckActivities() {
  // Called every frame, but works only on frames 0, 10, 20 and so on.
  if (!IsTenthFrame()) return;
  bool has_new_score = false;
  // The |= calls Check on each column even after one has reported a new score; a || would leave
  // the later columns unchecked.
  for (ActivityIcons* column : {&left_icons, &right_icons, &bottom_icons}) has_new_score |= column->Check();
  if (has_new_score) SurviveFailure(G::self->tmnt_hub->Sync(false)).Forget();
}

// TryIcon is for an icon that the HUD itself puts together. A broken one costs this icon, until the next HUD.
void UIHudElements::TryIcon(const std::string& name, const std::function<void()>& work) {
  if (broken_icons.contains(name)) return;
  try {
    work();
  } catch (...) {
    Fence::Report("icon " + name, "the HUD", std::current_exception());
    // A remembered name is skipped from then on, so a failure is reported once and not at every
    // frame.
    broken_icons.insert(name);
    // The work may have failed before it made the container, so there may be nothing to hide.
    if (SceneObject* const container = FindRecursive(Owner(), name + "_anchor")) container->SetActive(false);
  }
}

void UIHudElements::RefreshPlayButtons() {
  if (play_button) play_button->RefreshPlayButtons();
}

bool UIHudElements::IsPlayingActivities() const {
  return left_icons.IsInAnimation() || bottom_icons.IsInAnimation() || right_icons.IsInAnimation();
}

std::int32_t UIHudElements::GetLeftIconsCount() const {
  return left_icons.CountVisible();
}

bool UIHudElements::HomeIsOpen() {
  return UI::Find(WindowClass::Named("UIIdleHud")) != nullptr;
}

// Targets of flying rewards

IRewardsFlightTarget* UIHudElements::GetFlightTargetForM3Boosters(std::uint32_t) {
  return play_button ? play_button->GetFlightTargetForM3Boosters() : nullptr;
}

IRewardsFlightTarget* UIHudElements::GetFlightTargetForCoins() {
  if (!money_counter) return nullptr;  // it has not started yet
  // The icon is not inside the counter but beside it, hence the step up to the parent.
  return &RewardsFlightTargetStockCounter::Setup(Place(*money_counter->Owner().Parent())["coin_icon"], *money_counter);
}

IRewardsFlightTarget* UIHudElements::GetFlightTargetForLives(std::uint32_t proto_id) {
  // The cast gives null both for an unknown id and for an item that is no timed booster; either
  // flies to the lives. Only a timed booster with the daily quest bonus in its strid flies to the
  // quest counter.
  const auto* const timed = dynamic_cast<const ProtoTimedBoosterItem*>(G::self->conf->Find<ConfBase>(proto_id));
  if (!timed || timed->strid.find("daily_quest_xp_bonus") == std::string::npos) return lives_view.Get();
  return &AddComponentOnce<RewardsFlightTargetSimple>(
      Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_panel_layout/daily_quests_counter/image/goal"));
}

}  // namespace game
