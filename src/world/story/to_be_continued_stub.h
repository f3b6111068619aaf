// The stand-in for a chapter once the last one is done: the book and the world show a full bar, and one quest that is
// never completed.
#pragma once

#include "world/quests/quest.h"
#include "world/quests/quest_pack.h"

namespace game {

class ToBeContinuedStub {
 public:
  explicit ToBeContinuedStub(Configs& configs);

  QuestPack& AsQuestPack() { return pack; }
  Quest& AsQuest() { return quest; }

 private:
  class FakeProgress;

  QuestPack pack;
  Quest quest;
};

}  // namespace game
