// A story without a world around it, for tests: chapters written as lines, quests, a purse of stars.
//
//   Tale tale({"1 entry>2,3 | 2 a>4 | 3 b*2>1:4 | 4 junction c>9 | 9 end"});
//
// A node is its id, its role if it has one (entry, junction, end; "cut" only plays cutscenes), the name of its quest
// with the number of its tasks, and its consequences: ">2,3" leads to nodes 2 and 3 after task 0, ">1:4" to node 4
// after task 1, ">0/7:4" only after the choice 7. Every task costs a star. A node's intro is the cutscene 100 × its id,
// the outro of its n-th consequence that + n.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/in_game_events.h"
#include "progression/inventory/inventory.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"

namespace game {

class Tale {
 public:
  explicit Tale(const std::vector<std::string>& chapters);
  ~Tale();

  static std::uint32_t QuestId(const std::string& name) { return Configs::ID("@quest/" + name); }
  static std::uint32_t ChapterId(int index) { return Configs::ID("@story/" + std::to_string(index)); }

  void Start(DataGame save = {});  // as the game does after loading
  DataGame Saved() const;
  bool Do(const std::string& name, std::uint32_t choice = 0);  // the quest's current task
  Quest& Get(const std::string& name) const;
  std::string Active() const;  // "a b"
  std::string TakeEvents();    // "TaskComplete a; NodeReached 4; "

  Configs configs;
  InGameEvents in_game_events;
  Inventory inventory;
  std::unique_ptr<Story> story;
  QuestSystem* quests = nullptr;
  std::string diagnostics;

 private:
  std::string events;
};

}  // namespace game
