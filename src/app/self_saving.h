// SelfSaving saves the game without being asked. A phone may end it without a word, so whatever has changed is in the
// file half a second later. The preferences follow the file, and then the servers hear of it.
#pragma once

#include "core/time/time_utils.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace game {

class Root;
class UIWindowBase;

class SelfSaving {
 public:
  explicit SelfSaving(Root& root) : root(root) {}

  void Tick();
  void OnWarning(UIWindowBase& window);  // that nothing can be saved; it closes as soon as something can

  // Whoever saves says here who lacks it. At the start the servers may lack what was done before.
  bool preferences_lack_news = false, servers_lack_news = true;

 private:
  bool MaySave() const;
  Task<void> WriteFile();
  void OnWritten();
  Task<void> TellServers();

  Root& root;
  TimeIntervalFlag last_check{0.5};
  Routine writing, telling;  // each goes on until it may be done again
  Ref<UIWindowBase> warning;
  bool is_player_warned = false;  // once, until a save succeeds
};

}  // namespace game
