#include "app/self_saving.h"

#include <utility>

#include "app/failures/fatal_error_ui.h"
#include "app/root.h"
#include "common/game_loop.h"
#include "engine/device/preferences.h"
#include "engine/scene/scene.h"
#include "match3/session/game_session.h"
#include "ui/windows/ui_window_base.h"

namespace game {

// Time goes on under a message at which the game stands still, and so does this.
void SelfSaving::Tick() {
  GameData& data = *root.game_data;
  if (!last_check.Passed(Scenes::Get().clock.real_time) || writing.IsRunning() || FatalErrorUI::shown) return;
  if (!data.CanSave()) return;
  if (warning || data.HasNews()) {
    if (MaySave()) writing = root.StartRoutine(WriteFile());
    return;
  }
  if (!data.IsInFile()) return;
  next_warning = 0;
  // Once the file has everything, the preferences may call a gift taken that is in it. They don't wait for the servers.
  if (std::exchange(preferences_lack_news, false)) {
    root.SaveToDevice();
    Preferences::Get().FlushOnWorker();
  }
  // While two games wait for the player's choice, the servers refuse to save this one.
  if (data.save_in_progress() || root.game_loop->restore_in_progress) return;
  const bool has_servers = Settings::USE_SERVER && data.IsAttachedToServer() && !Platform::InternetIsTurnedOff();
  if (has_servers && servers_lack_news && !telling.IsRunning()) telling = root.StartRoutine(TellServers());
}

// Only a level keeps nothing but its result: what was used in it is there again after a kill. A save that somebody has
// asked for in its middle, and that has failed, is still made up for.
bool SelfSaving::MaySave() const {
  if (warning || root.game_loop->current_mode() != GameMode::M3) return true;
  const M3GameSession* const level = Root::GetActiveM3Session();
  return level && level->phase == M3GameSession::Phase::Finished;
}

// A disk that is full, or away for a moment, may soon take the save. If it doesn't, the player is told, and the next
// attempts leave time to read that.
Task<void> SelfSaving::WriteFile() {
  GameData::SaveResult result;
  for (int attempt = 1; attempt <= 3; ++attempt) {
    if (warning || attempt > 1) co_await Seconds{1.5f};
    if (!MaySave() || !root.game_data->CanSave()) co_return;
    result.local_err = co_await root.game_data->SaveOnDevice();
    if (result.IsOk()) co_return OnWritten();
  }
  Warn(result);
}

void SelfSaving::OnWritten() {
  preferences_lack_news = servers_lack_news = true;
  if (!warning) return;
  root.fatal_stop = false;
  warning->CloseSelf();
}

// Another message, at which the game stands still, would have to make way.
void SelfSaving::Warn(const GameData::SaveResult& result) {
  const bool has_heard = Scenes::Get().clock.real_time < next_warning;
  if (!has_heard && !root.fatal_stop) root.ShowLocalSaveIssueWarning(result);
}

void SelfSaving::OnWarning(UIWindowBase& window) {
  constexpr double TEN_MINUTES = 600;
  warning = &window;
  next_warning = Scenes::Get().clock.real_time + TEN_MINUTES;
}

// TellServers tells them soon, for the player may go on with another device, or have come from one. After a first
// failure it tries again within seconds, since a network that has just come up may fail once. After a second one the
// servers are in trouble, and hear of it once a minute.
Task<void> SelfSaving::TellServers() {
  const bool have_heard = co_await root.SaveStateAsync();
  pause = have_heard ? 3.0f : pause < 8 ? 8.0f : 60.0f;
  co_await Seconds{pause};
}

}  // namespace game
