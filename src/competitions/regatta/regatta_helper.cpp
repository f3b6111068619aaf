/*
 * Holds the rules by which the regatta may interrupt the player, and drawing helpers that several
 * regatta views share. CheckFullscreenDialog tries the candidates in order and stops at the first
 * that takes the screen: the download lock, the intro tutorial, the race, then the offer to join.
 * The NeedShow functions decide from the regatta's state alone, while the TryRemind functions pass
 * their verdict on to ReminderGate. ShowStagePicture and FillBar work on numbered children of a
 * layout, so the layouts' names must match the patterns given.
 */
#include "competitions/regatta/regatta_helper.h"

#include <algorithm>
#include <functional>

#include "common/g.h"
#include "common/object_tree.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "core/collections.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "match3/mode/game_mode_m3.h"
#include "progression/inventory/available_items.h"
#include "progression/rewards/conditional_rewards.h"
#include "tutorials/tutorial.h"
#include "ui/loading/ui_spinner.h"
#include "ui/ui.h"
#include "ui/widgets/numbered_places.h"
#include "world/idle/activities/script_game_activity.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

class RegattaDLCLock final : public SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override {
    return dlcs.CheckIncomingEssentials(DLCDependencies::Activity::Regatta);
  }
};

bool HasPlayedLevel() {
  return G::self->idle_mode->m3_mode->last_game != nullptr;
}

}  // namespace

bool UIRegattaHelper::CheckFullscreenDialog() {
  // The lock is static, so one object serves all calls and can keep its state between them.
  static RegattaDLCLock dlc_lock;
  if (hold_check_fullscreen_dialog || !FullscreenDialogMayCome()) return false;
  RegattaHub& hub = *G::self->regatta_hub;
  return dlc_lock.CheckLocked() || CheckIntroTutorial(hub) || TryRemindMainUI(hub) || TryRemindJoinRound(hub);
}

// An intro_tutorial id of 0 means that none is set. A tutorial that is not complete but does not
// start returns false, which lets the reminders have their turn.
bool UIRegattaHelper::CheckIntroTutorial(RegattaHub& hub) {
  const Regatta* const regatta = hub.FindAllowed();
  const std::uint32_t id = hub.props.intro_tutorial();
  if (!regatta || !regatta->IsActive() || id == 0) return false;
  Tutorial& tutorial = *G::self->tutorial;
  return tutorial.GetTutorialState(id) != EnumTutorialState::Complete && tutorial.RunTutorial(id);
}

// Both reminders use the same limit and regatta id, but only this one sets heeds_pause to false.
bool UIRegattaHelper::TryRemindMainUI(RegattaHub& hub) {
  Regatta* const regatta = hub.FindAllowed();
  if (!regatta || !NeedShowMainUI(*regatta)) return false;
  return ReminderGate::TryRemind({.reminded = {EnumLimit::reminder_session, regatta->Info().id},
                                  .attention = EnumUIAttentionGroup::REGATTA_MAIN,
                                  .heeds_pause = false},
                                 [&] { UIRegattaBase::OpenFromIdleMode(*regatta); });
}

bool UIRegattaHelper::TryRemindJoinRound(RegattaHub& hub) {
  Regatta* const regatta = hub.FindAllowed();
  if (!regatta || !NeedShowJoinRoundUI(*regatta)) return false;
  return ReminderGate::TryRemind({.reminded = {EnumLimit::reminder_session, regatta->Info().id},
                                  .attention = EnumUIAttentionGroup::REGATTA_START_ROUND},
                                 [&] { UIRegattaStartRound::Open(*regatta, true); });
}

// A round that is over also shows itself when the next regatta waits for its end.
bool UIRegattaHelper::NeedShowMainUI(const Regatta& regatta) {
  if (!regatta.IsJoinedRound()) return false;
  const auto& regattas = regatta.Hub().available;
  if (!regatta.IsActive() && std::ranges::any_of(regattas, std::mem_fn(&Regatta::IsActive))) return true;
  if (SomeoneTookFirstPlace(regatta) && (HasPlayedLevel() || regatta.IsFinishedOrTimeout())) return true;
  return HasPlayedLevel() && ParticipantsScoreChanged(regatta);
}

bool UIRegattaHelper::NeedShowJoinRoundUI(const Regatta& regatta) {
  return regatta.IsActive() && !regatta.IsJoinedRound() && regatta.CanJoinRound();
}

bool UIRegattaHelper::SomeoneTookFirstPlace(const Regatta& regatta) {
  return FindRatingWinner(regatta.rating, regatta.GetCurrentStage().required_score) != nullptr;
}

// One participant whose score differs from the last seen one is enough; an empty rating counts as
// unchanged.
bool UIRegattaHelper::ParticipantsScoreChanged(const Regatta& regatta) {
  return std::ranges::any_of(regatta.rating, [&](const RegattaRatingItem& item) {
    return item.score != regatta.GetParticipantLastSeenScore(item.player_id);
  });
}

Task<RegattaJoinRoundStatus> UIRegattaHelper::JoinRound(Regatta& regatta) {
  UISpinnerBase::Push();
  // The answer is kept in a local so that the spinner is gone before the caller goes on.
  RegattaJoinRoundStatus joined = co_await regatta.JoinRound().ToItsEnd();
  UISpinnerBase::Pop();
  co_return joined;
}

// The conditional rewards come first in the list, then the stage's own.
SettledItems UIRegattaHelper::TryAddConditionalRewards(const std::vector<ItemAmount>& reward, std::uint32_t stage) {
  SettledItems all = G::self->conditional_rewards->TryGetRegattaReward(stage).value_or(SettledItems());
  AddRange(all, SeparateAvailableItems(reward));
  return all;
}

// The loop does not stop at a missing number, because gaps are allowed, and it also hides pictures
// above the stage. With pictures 1, 3 and 5, stage 4 shows 3. If no number is low enough, all stay
// hidden and the result is null.
SceneObject* UIRegattaHelper::ShowStagePicture(Place parent, std::string_view name, std::uint32_t stage) {
  constexpr std::uint32_t MOST = 99;
  Place shown;
  for (std::uint32_t number = 1; number <= MOST; ++number) {
    const Place picture = parent.Find(Format(name, {number}));
    if (!picture) continue;
    picture.Hide();
    if (number <= stage) shown = picture;
  }
  if (shown) shown.Show();
  return shown;
}

std::vector<SceneObject*> UIRegattaHelper::FillBar(Place bar, Place parent, std::string_view name, std::size_t count,
                                                   std::size_t parts) {
  const std::vector<SceneObject*> places = FillPlaces(parent, name, count, true);
  // Positions count from the bar's middle. A bar 500 long with 5 parts has parts of 100, so the
  // first place stands at 100 - 250 = -150 and the fifth at 250, the right end.
  const float length = bar.As<RectTransform>().Size().x, part = length / float(parts);
  for (std::size_t i = 0; i < places.size(); ++i) {
    auto& place = AsComponent<RectTransform>(*places[i]);
    place.SetAnchoredPosition({part * float(i + 1) - length / 2, place.AnchoredPosition().y});
    // Places wider than a part shrink to fit: a width of 125 in a part of 100 gives 0.8. Narrower
    // ones are not enlarged.
    const float scale = std::min(1.0f, part / place.Size().x);
    places[i]->transform.SetLocalScale({scale, scale, 1});
  }
  return places;
}

}  // namespace game
