// SelfSaving saves the game without being asked. A phone may end it without a word, so whatever has changed is in the
// file half a second later. The preferences follow the file, and then the servers hear of it.
#pragma once

#include "core/time/time_utils.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "save/game_data.h"

namespace game {

class Root;
class UIWindowBase;

class SelfSaving {
 public:
  explicit SelfSaving(Root& root) : root(root) {}

  void Tick();
  void Warn(const GameData::SaveResult& result);  // that nothing can be saved, unless the player has heard it
  void OnWarning(UIWindowBase& window);           // it closes as soon as something can be saved

  // Whoever saves says here who lacks it. At the start the servers may lack what was done before.
  bool preferences_lack_news = false, servers_lack_news = true;
  double next_warning = 0;  // real time; until then whoever plays on with a full disk is left alone

 private:
  bool MaySave() const;
  Task<void> WriteFile();
  void OnWritten();
  Task<void> TellServers();

  Root& root;
  TimeIntervalFlag last_check{0.5};
  Routine writing, telling;  // each goes on until it may be done again
  float pause = 0;           // seconds until the servers are told again
  Ref<UIWindowBase> warning;
};

}  // namespace game
