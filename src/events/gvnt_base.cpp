#include "events/gvnt_base.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/in_game_events.h"
#include "core/collections.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_extensions.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_instructions.h"
#include "events/progress/gvnt_special_progress.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "progression/inventory/limits.h"
#include "progression/record_names.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/live_event_events.h"
#include "save/record_or_empty.h"
#include "script/runtime/conditions.h"

namespace game {
namespace {

// An individual event has its times by this device's clock, and so has the time that was added to another.
bool EndsByThisClock(const GvntBase& gvnt) {
  return gvnt.IsIndividual() || gvnt.progress().HasMoreTime();
}

}  // namespace

GvntBase::GvntBase(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& base_config)
    : hub(hub),
      info(info),
      base_config(base_config),
      ui_avatar_presets(RecordOrEmpty<ConfGvntUIAvatarPresets>(*hub.configs, base_config.ui_avatar_presets)),
      ui_paths(GvntHub::FindOrEmpty<ConfGvntUIPaths>(*hub.configs, base_config.ui_paths)),
      texts(GvntHub::FindOrEmpty<ConfGvntTexts>(*hub.configs, base_config.texts)),
      ui_actions_conf(GvntHub::FindOrEmpty<ConfGvntUIActions>(*hub.configs, base_config.ui_actions)),
      ui_actions(*this, ui_actions_conf) {
  if (!hub.events) return;
  on_in_game_event = hub.events->OnEvent.Subscribe([this](const InGameEvents::Payload& payload) {
    if (payload.e == EnumInGameEvent::TutorialStarted) CheckTutorialStarted(payload.arg);
  });
}

// Lifecycle

void GvntBase::SyncWithRemote(const GvntInfo& its_info) {
  OnRemoteSync(its_info);
  info = its_info;
}

void GvntBase::OnRemoteRemoved() {
  on_in_game_event.Leave();
  DoRemoteRemove();
}

void GvntBase::Start() {
  progress().RegisterStart(hub.GetTime());
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntStarted>(*this));
  GvntInstructions::ProcessStart(*this);
  OnStart();
  GameAnalytics::EventCommit();
}

void GvntBase::Finish() {
  progress().RegisterFinish(hub.GetTime());
  info.status = EnumGvntStatus::Finished;  // levels count for it no more, also before the servers answer
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntFinished>(*this));
  GvntInstructions::ProcessFinish(*this);
  OnFinish();
  GameAnalytics::EventCommit();
}

// A lesson may belong to several events. A lesson that was taught before keeps what it has given, and so does an
// earlier event of the kind.
void GvntBase::CheckTutorialStarted(std::uint32_t tutorial_proto_id) {
  const auto* const teaching = dynamic_cast<const IGvntWithTutorial*>(this);
  if (teaching && teaching->GetTutorialId() == tutorial_proto_id && GvntExtensions::IsActive(*this) &&
      !GvntExtensions::IsTutorialComplete(*this))
    IntroTutorialStart();
}

void GvntBase::IntroTutorialStart() {
  GameAnalytics::EventBegin(GameAnalytics::MakeEventGvnt<EventGvntIntroTutorialStarted>(*this));
  GvntInstructions::ProcessIntroTutorialStart(*this);
  OnIntroTutorialStarted();
  GameAnalytics::EventCommit();
}

std::uint32_t GvntBase::SecondsLeft() const {
  const std::uint32_t now = hub.GetTime();
  if (!EndsByThisClock(*this)) return hub.SecondsLeft(info, now);
  return info.status == EnumGvntStatus::Active && info.ftime > now ? info.ftime - now : 0;
}

bool GvntBase::CanBeStarted() const {
  return CheckVEXACondition(base_config.start_condition);
}

GvntProgress& GvntBase::progress() const {
  return hub.progress->GetProgress(*this);
}

// End of the event

bool GvntBase::NeedConfirmLose() const {
  return ui_actions.Has(ui_actions_conf.lose);
}

bool GvntBase::NeedConfirmEnding() const {
  return !NeedConfirmLose() && ui_actions.Has(ui_actions_conf.ending);
}

bool GvntBase::EndingIsActual() const {
  const std::uint32_t end = info.frtime != 0 ? info.frtime : info.ftime;
  const std::uint32_t now = EndsByThisClock(*this) ? hub.GetTime() : hub.GetServerTime();
  const auto since = std::max(0, std::int32_t(now - end));
  return std::uint32_t(since) < hub.config().ending_duration;
}

// TryGetFinalRewards gives the rewards that the player has reached and not come home to see, with what a campaign adds
// to the steps of a track. In a shop a campaign adds to the pieces that the player buys, so nothing is left of it. Who
// never met the event has only what an earlier one of the kind gave.
bool GvntBase::TryGetFinalRewards(SettledItems& rewards, SettledItems& converted) {
  rewards = hub.special_progress->GetProgress(*this).ClaimReachedRewards();
  while (progress().HasSeenIntro() && progress().ReachesNextReward()) TakeNextReward(rewards);
  converted.clear();
  return !rewards.empty();
}

void GvntBase::TakeNextReward(SettledItems& rewards) {
  AddRange(rewards, GvntDecorShop::WithBoxesOpened(*hub.configs, *progress().ClaimNextReward()));
  if (progress().conf->IsShop()) return;
  const auto added = hub.conditional_rewards->TryGetGvntReward(info.type, std::uint32_t(progress().rewards_claimed));
  if (added) AddRange(rewards, *added);
}

bool GvntBase::ShouldRemind() const {
  if (HasResourcesToSpend() && !hub.limits->IsMax(EnumLimit::gvnt_shop_reminder_pause)) return true;
  return !hub.limits->IsMax(EnumLimit::gvnt_shop_reminder_long_pause);
}

std::uint64_t GvntBase::GetPriority() const {
  return CompetitiveActivitiesUtils::CalcPriority(SecondsLeft(), info.ftime);
}

// Levels

void GvntBase::AttachToM3Meta(GameModeM3& mode) {
  m3_meta = &mode;
  on_m3_meta_event =
      mode.events.OnEvent.Subscribe([this](const GameModeM3::EventData& payload) { OnM3MetaGameEvent(payload); });
}

void GvntBase::DetachFromM3Meta(GameModeM3&) {
  on_m3_meta_event.Leave();
  m3_meta = nullptr;
}

bool GvntBase::IsApplicableLevelSequence() const {
  const M3GameSession* const session = m3_meta ? m3_meta->current_game : nullptr;
  return IsApplicableLevelSequence(session ? session->GetLevelSequence() : nullptr);
}

bool GvntBase::IsApplicableLevelSequence(const LevelSequence* sequence) {
  return !sequence || sequence->CanBeUsedInGvnt();
}

// Only levels that were begun in time hear of the event. One that outlasts it counts all the same: the player may buy
// more time.
bool GvntBase::CountsLevels() const {
  return info.status == EnumGvntStatus::Active && GvntExtensions::IsReadyForM3(*this);
}

void GvntBase::OnM3MetaGameEvent(const GameModeM3::EventData& payload) {
  if (!CountsLevels() || !IsApplicableLevelSequence()) return;
  using enum GameModeM3::Event;
  if (payload.e == IntroConfirmed) return OnIntroConfirmed();
  if (payload.e == SessionStart) return OnLevelStart();
  if (payload.e != SessionEnd) return;
  if (payload.arg == GameModeM3::ARG_SESSION_WON) OnLevelFinished();
  if (payload.arg == GameModeM3::ARG_SESSION_LOST) OnLevelLoss();
}

}  // namespace game
