/*
 * Finds the configuration of the story node that is current or that a quest belongs to, and throws
 * when there is no current one to return.
 */
#include "world/story/story_shared_context.h"

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "world/quests/quest_system.h"

namespace game {

const ConfQuestStoryNode& StorySharedContext::GetCurrentNodeConf() const {
  const QuestPack::Node* node = quests.GetActiveCurrentPackNode();
  if (!node) throw Error("The story has no current chapter");
  return *node->conf;
}

const ConfQuestStoryNode& StorySharedContext::GetStoryNodeForQuest(std::uint32_t quest_id) const {
  const QuestPack* pack = quests.GetPackByQuestId(quest_id);
  // A quest that is in no pack falls back to the current node.
  return pack ? *pack->GetNodeForQuest(quest_id)->conf : GetCurrentNodeConf();
}

}  // namespace game
