/*
 * Runs the game between levels: it shows the room and the HUD, starts levels through GameModeM3
 * and follows that mode's events to put both away and bring them back. Init has to come first,
 * because Enter, the two ways to play, Load and Save all use m3_mode unchecked. Events are heard
 * from Enter until Leave. The room, once made, is kept and only switched on and off.
 */
#include "world/game_mode_idle.h"

#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "engine/content/layout.h"
#include "engine/scene/scene_object.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_last_level.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/match3/rules.h"
#include "records/progression/stories.h"
#include "records/progression/story_extras.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "services/tech_support.h"
#include "ui/loading/loading_tasks.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/ui_idle_hud.h"

namespace game {

void GameModeIdle::Init() {
  G& g = *G::self;
  m3_mode = &Owner().GetOrAdd<GameModeM3>();
  GameModeM3::Environment env;
  env.rules = &g.conf->Get<M3ConfRules>("@m3/rules");
  env.inventory = g.player_inventory.Get();
  env.loader = g.loader.Get();
  env.player_lives = g.player_lives.Get();
  env.limits = g.limits.Get();
  env.time_getter = G::GetTimeStamp;
  // The environment keeps a pointer to this member, so the textures manager has to live as long as
  // m3_mode uses it.
  env.loc_assets = &loc_assets_;
  // Looked up at each call, unlike the pointers above, which are taken once here.
  env.remote_switch = [] { return G::self->remote_switch.Get(); };
  m3_mode->Init(std::move(env));
}

void GameModeIdle::InitAfterGameLoad() {}

void GameModeIdle::Enter() {
  // A second Enter without Leave would open the HUD again and replace the subscription.
  if (entered) return;
  entered = true;
  if (!room_) room_ = &MakeLayout("world/room", UI::windows_container.Get());
  m3_events_ = m3_mode->events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) { OnM3ModeUpdate(event); });
  OpenHud();
}

void GameModeIdle::Leave() {
  entered = false;
  // The callback holds a bare this; dropping the subscription ends its calls.
  m3_events_ = {};
}

void GameModeIdle::Reset() {
  quests = nullptr;
  // Reset may come before Init, when there is no mode yet.
  if (m3_mode) m3_mode->Reset();
}

void GameModeIdle::OpenHud() {
  // This runs even if the HUD is already there, so each return home starts the count of levels in
  // a row anew.
  if (LevelSequence* main = G::self->m3_levels->FindMainSequence()) main->conductor.ResetAmountLevelsInRow();
  // Loading counts as well as Open: while the first HUD is still loading, a second call would
  // otherwise order another one.
  if (!UI::Exists<UIIdleHud>(UI::Loading | UI::Open)) UI::OpenAsync<UIIdleHud>().Forget();
}

void GameModeIdle::CloseHud() {
  UI::Close<UIIdleHud>();
}

void GameModeIdle::PlayM3(LevelSequence& sequence, std::function<void()> on_cancel) {
  // A finished sequence has no level to start, so the player gets the last level window instead;
  // on_cancel goes to whichever of the two opens.
  if (sequence.IsComplete())
    UILastLevel::Open(std::move(on_cancel));
  else
    m3_mode->Commence(sequence, std::move(on_cancel));
}

void GameModeIdle::PlayM3Bonus(BonusLevels& levels, std::function<void()> on_cancel) {
  m3_mode->Commence(levels, std::move(on_cancel));
}

// The counter beside the text says when the next one comes.
void GameModeIdle::ShowMoreLives() {  // stub: the window that sells lives
  if (auto* hud = UI::Find<UIIdleHud>())
    UIExtensions::ShowInfoFText(hud->GetChild("ui_safe_area/life_counter"), L::T("Жизни закончились"), false, 2000);
}

// The order through a level is: the intro hides the HUD, loading hides the room, and the finished
// loading switches the loop to M3. On the way back the room returns once the field is destroyed,
// and the HUD only with OutroDone. A cancelled intro goes straight back to the HUD.
void GameModeIdle::OnM3ModeUpdate(const GameModeM3::EventData& event) {
  using Event = GameModeM3::Event;
  G& g = *G::self;
  switch (event.e) {
    case Event::IntroShown: return CloseHud();
    case Event::IntroCancelled: return OpenHud();
    case Event::IntroConfirmed:
      CloseHud();
      ReplacementMonitorEnable(false);
      return StatsUtil::SetScreen(EnumScreenFunnel::M3LoadingEnterLevel);
    case Event::LoadingStarted: return room_->SetActive(false);
    case Event::LoadingComplete:
      if (g.game_loop) g.game_loop->TrySwitchTo(GameMode::M3);
      return;
    case Event::OutroFieldDestroyed:
      // The room is switched on before the loop changes mode, so that the world is there when the
      // story mode begins.
      room_->SetActive(true);
      if (g.game_loop) g.game_loop->SwitchTo(GameMode::StoryManaged);
      return;
    case Event::OutroDone: return OnM3OutroDone(event.arg == GameModeM3::ARG_OUTRO_NO_LIVES);
    case Event::NotEnoughLives: return ShowMoreLives();
    // Both ends of a session save the state, because Save writes the mode's leftover sessions into
    // it and Load hands them back for processing.
    case Event::SessionStart:
    case Event::SessionEnd: return g.SaveStateAsync().Forget();
    default: return;
  }
}

void GameModeIdle::OnM3OutroDone(bool out_of_lives) {
  if (ITechSupport* support = G::self->tech_support.Get()) support->CheckUnreadResponses();
  ReplacementMonitorAttachToLocation();
  if (out_of_lives) RemindOfLives();
  OpenHud();
}

// stub: the place in the world.
void GameModeIdle::Load(DataGame& state) {
  LevelSequenceManager& levels = *G::self->m3_levels;
  m3_mode->ProcessLeftoverSessions(levels, state.m3_session, G::self->mesa_manager.Get());
}

void GameModeIdle::Save(DataGame& state) {
  m3_mode->SaveLeftoverSessions(state.m3_session);
}

}  // namespace game
