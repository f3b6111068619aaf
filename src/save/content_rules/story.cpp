#include <algorithm>

#include "records/progression/stories.h"
#include "save/content_rules/rules.h"

namespace game {

void CheckStory(Configs& content, const Refuse& refuse) {
  content.Foreach<ProtoStoryChapter>([&](const ProtoStoryChapter& chapter) {
    if (std::ranges::count(chapter.nodes, EnumQuestStoryNodeRole::EntryPoint, &ConfQuestStoryNode::role) != 1)
      refuse(chapter, "needs one entry point");
  });
}

}  // namespace game
