/*
 * Runs the horoscope event and the windows that go with it. MesaHoroscope settles the level
 * sequence on start, lets it move on when the event finishes or completes, and answers which
 * rewards can still be won; MesaUIHoroscope turns those answers into windows and into the bubble
 * of a failed match. The collected rewards stay with the gameplay until ShowFinishConfirmation,
 * which settles them, shows them and adds them to the inventory. A pending Finished event is what
 * allows that payment.
 */
#include "minievents/horoscope/mesa_horoscope.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/collections.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/result/failed_bubble.h"
#include "minievents/horoscope/ui_mesa_horoscope.h"
#include "minievents/horoscope/ui_mesa_horoscope_side_windows.h"
#include "minievents/mesa_extensions.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/analytics/progress_events.h"
#include "records/events/kinds_enums.h"
#include "records/match3/failed_bubble.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "world/hud/hud_elements.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* BUBBLE_NAME = "failed_bubble_horoscope";
constexpr const char* OWN_BUBBLE = "ui/m3_failed_bubble/failed_bubble_horoscope";

}  // namespace

MesaHoroscope::MesaHoroscope(const ConfMesaHoroscope& conf, MesaHub& hub) : MesaBase(conf, hub), conf_horoscope(conf) {
  // m3_gameplay keeps the gameplay under its own type, so the horoscope can use the accumulation's
  // calls without a cast.
  m3_gameplay = MakeGameplay<MesaGameplayM3Accumulation, ConfMesaGameplayM3Accumulation>();
  ui = std::make_unique<MesaUIHoroscope>(*this);
}

void MesaHoroscope::Start(std::uint32_t entry_id) {
  // The sequence is settled before the base starts the event, so whatever runs during the start
  // already sees the levels of this round.
  m3_gameplay->UpdateLevelSequence();
  MesaBase::Start(entry_id);
}

void MesaHoroscope::Finish() {
  // The index moves before the base ends the event; Complete keeps the same order.
  m3_gameplay->IncLevelSequenceIndexIfNeed();
  MesaBase::Finish();
}

void MesaHoroscope::Complete() {
  m3_gameplay->IncLevelSequenceIndexIfNeed();
  MesaBase::Complete();
}

// EndingIsActual holds, however late, while something was collected: the player gets it with the ending.
bool MesaHoroscope::EndingIsActual() const {
  return gameplay->GetProgressCurrent() > 0 || MesaBase::EndingIsActual();
}

bool MesaHoroscope::IsFirstStart() const {
  return m3_gameplay->level_sequence().id == conf_horoscope.first_start_sequence;
}

SettledItems MesaHoroscope::GetPossibleFinalReward() const {
  if (!m3_gameplay->IsFinalRewardAvailable()) return {};
  // For a player who already has the avatar this may settle into another item. A result that isn't
  // empty therefore doesn't prove that there is an avatar to win; LeadsToAvatar answers that.
  return SeparateAvailableItems({m3_gameplay->GetFirstFinalReward()});
}

SettledItems MesaHoroscope::GetCurrentLevelPossibleRewards() const {
  SettledItems rewards = m3_gameplay->GetFirstLevelReward();
  AddRange(rewards, GetPossibleFinalReward());
  return rewards;
}

bool MesaHoroscope::LeadsToAvatar() const {
  return HoroscopeAvatar(*m3_gameplay).exists() && m3_gameplay->IsFinalRewardAvailable();
}

const WindowClass* MesaUIHoroscope::GetMainUIType() const {
  return &WindowClass::Of<UIMesaHoroscope>();
}

bool MesaUIHoroscope::ShowMainUI() {
  // Without the essentials no reminder is counted and no window opens; the caller learns it from
  // the false.
  if (!HasEssentials()) return false;
  CountReminder();
  has_shown_reminder_this_session = true;
  // init hands over the horoscope, which the window's Start needs. The lambda holds the address of
  // the horoscope itself, not of this UI object.
  UI::OpenAsync<UIMesaHoroscope>({.init = [shown = &horoscope](UIMesaHoroscope& window) {
    window.horoscope = shown;
    window.AddCloseCb(ReturnToIdleHud);
  }}).Forget();
  return true;
}

void MesaUIHoroscope::ReturnToIdleHud() {
  GameModeIdle& idle = *G::self->idle_mode;
  if (!idle.IsUIModeDefault()) idle.ReturnToHouse();
}

void MesaUIHoroscope::ShowIntroUI() {
  UI::OpenAsync<UIMesaHoroscopeIntro>({.init = [shown = &horoscope](auto& window) {
    window.horoscope = shown;
  }}).Forget();
}

void MesaUIHoroscope::ShowStartUI(Action done) {
  UI::OpenAsync<UIMesaHoroscopeStart>(
      {.init = [shown = &horoscope](auto& window) { window.horoscope = shown; }, .and_then = std::move(done)})
      .Forget();
}

void MesaUIHoroscope::ShowPlayReminder(Action done) {
  // done runs at once, without waiting for the window to close, and also when the player isn't at
  // home, so the caller can go on in either case.
  if (UIHudElements::HomeIsOpen()) ShowMainUI();
  done();
}

// ShowFinishConfirmation skips the ending for a player who hasn't played a level.
void MesaUIHoroscope::ShowFinishConfirmation(bool, Action done) {
  // Skipping the window still calls done, or the caller would not learn that the ending is over.
  if (horoscope.gameplay->GetProgressCurrent() == 0) return done();
  // One list serves both the window and the payment, so the player gets just what is shown.
  // GrantRewards runs as soon as the window has been asked for and doesn't wait for it to close.
  const SettledItems rewards = CollectRewards();
  const auto init = [shown = &horoscope, rewards](auto& window) {
    window.horoscope = shown;
    window.rewards = rewards;
  };
  UI::OpenAsync<UIMesaHoroscopeFinish>({.init = init, .and_then = std::move(done)}).Forget();
  GrantRewards(rewards);
}

// CollectRewards settles their conditions, which may change as soon as the first is given.
SettledItems MesaUIHoroscope::CollectRewards() const {
  SettledItems rewards = horoscope.m3_gameplay->GetSummaryCollectedRewards();
  // The final reward joins the level gifts only once it is won, not while it is merely still
  // possible.
  if (horoscope.m3_gameplay->IsWonFinalReward())
    AddRange(rewards,
             Inventory::OpenBoosterBoxIfExists({horoscope.m3_gameplay->GetFirstFinalReward()}, horoscope.hub.configs));
  return Collapse(rewards);
}

// Together with the events that have announced them: a game that is killed now has given them once.
void MesaUIHoroscope::GrantRewards(const SettledItems& rewards) const {
  // The pending Finished event stands for rewards not yet given. RemoveAllRelated takes it away at
  // the end, so a second confirmation returns here and adds nothing.
  if (!horoscope.hub.ui_events.Has<MesaUIEventFinished>(horoscope)) return;
  auto event = GameAnalytics::MakeEventMesa<EventMesaMilestone>(horoscope);
  event.milestone_nubmer = horoscope.gameplay->GetProgressCurrent();
  // The items are added between begin and commit, so that the change of the inventory belongs to
  // this analytics event.
  GameAnalytics::EventBegin(event);
  horoscope.hub.inventory.Add(rewards);
  GameAnalytics::EventCommit();
  horoscope.hub.ui_events.RemoveAllRelated(horoscope);
}

// TellOfLevel leaves an event, so that the horoscope's window comes once the player is back in the house.
void MesaUIHoroscope::TellOfLevel() const {
  horoscope.hub.ui_events.Add<MesaUIEventCompletedM3Level>(horoscope);
}

std::string MesaUIHoroscope::FailedBubbleText() const {
  // Three cases: the avatar can still be won; no final reward is left, so only this level's gift
  // is at stake; or there is a final reward other than an avatar.
  if (horoscope.LeadsToAvatar())
    return L::T("Ой! Если сдадитесь сейчас, не сможете получить награду за этот уровень и аватар в конце.");
  return horoscope.GetPossibleFinalReward().empty()
             ? L::T("Ой! Если сдадитесь сейчас, не сможете получить награду за этот уровень.")
             : L::T("Если сдашься сейчас, потеряешь особые награды.");
}

// Only the first item of each list is drawn. The checks for an empty list guard front(), which
// must not be called on one.
void MesaUIHoroscope::DrawRewards(Place place) const {
  const SettledItems reward = horoscope.m3_gameplay->GetFirstLevelReward();
  const Place first = place["icon_01"], second = place["icon_02"];
  first.Show(!reward.empty());
  if (!reward.empty()) {
    first["counter"].Hide();
    first["icon_spot/card/boosters_count"].Write(UIRewardUtils::GetRewardName(reward.front(), false));
    first["icon_spot/card/icon"].Draw(UIRewardUtils::GetIcon(reward.front(), true), SpriteFit::PreserveHeight);
  }
  const SettledItems final_reward = horoscope.GetPossibleFinalReward();
  second.Show(!final_reward.empty());
  if (final_reward.empty()) return;
  const bool is_avatar = horoscope.LeadsToAvatar();
  // The avatar is put into icon_spot and icon_spot_black, so the plain icon and counter give way
  // to it; they are shown again for an ordinary item.
  for (const char* part : {"icon", "counter"}) second[part].Show(!is_avatar);
  if (is_avatar) {
    const HoroscopeAvatar avatar(*horoscope.m3_gameplay);
    avatar.Show(second["icon_spot"], true);
    avatar.Show(second["icon_spot_black"], false);
  } else {  // the player has it from an earlier horoscope, and wins something else
    second["icon"].Draw(UIRewardUtils::GetIcon(final_reward.front(), true), SpriteFit::PreserveHeight);
    second["counter"].Write(UIRewardUtils::GetRewardName(final_reward.front(), false));
  }
}

SceneObject* MesaUIHoroscope::TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                  const OnPullablePrefabUsed&) {
  const std::string layout = MesaExtensions::FindPrefabFailedBubble(conf, EnumMesaType(horoscope.id));
  // Both conditions are tested before anything in root changes, so a null result leaves its
  // give-up text as it was.
  if (!horoscope.m3_gameplay->IsLevelDisposable() || layout.empty()) return nullptr;
  SetGiveUpText(root, FailedBubbleText());
  const Place bubble = UIM3FailedBubble::CreateBubble(root, layout, BUBBLE_NAME);
  DrawRewards(bubble["fb_two_container/reward"]);
  return bubble;
}

// Builds the bubble from a fixed layout, with no entry needed in the bubble config. The warning is
// written in the bubble itself here, while TryShowFailedBubble hands it to SetGiveUpText.
SceneObject* MesaUIHoroscope::MakeOwnFailedBubble(SceneObject& root) {
  if (!horoscope.m3_gameplay->IsLevelDisposable()) return nullptr;
  const Place bubble = UIM3FailedBubble::CreateBubble(root, OWN_BUBBLE, BUBBLE_NAME);
  const Place text = bubble["bubble/text"];
  text.Show();
  text.Write(FailedBubbleText());
  DrawRewards(bubble["bubble/reward"]);
  return bubble;
}

}  // namespace game
