#include "testing/game/tale.h"

#include <map>
#include <sstream>

#include "core/coding/stream.h"
#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "save/config_bundle.h"

namespace game {
namespace {

std::vector<std::string> PartsOf(const std::string& text, char separator) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, separator);)
    if (!part.empty()) parts.push_back(part);
  return parts;
}

ConfQuestTaskConsequence ReadConsequence(const std::string& text) {
  ConfQuestTaskConsequence consequence;
  const std::vector<std::string> sides = PartsOf(text, ':');
  if (sides.size() > 1) {
    const std::vector<std::string> condition = PartsOf(sides[0], '/');
    consequence.task_index = std::stoi(condition[0]);
    if (condition.size() > 1) consequence.player_choice_id = std::uint32_t(std::stoi(condition[1]));
  }
  for (const std::string& id : PartsOf(sides.back(), ','))
    consequence.leads_to_node_ids.push_back(std::uint32_t(std::stoi(id)));
  return consequence;
}

std::uint32_t AddQuest(const std::string& text, ConfigBundle& bundle) {
  const std::vector<std::string> parts = PartsOf(text, '*');
  ProtoQuest quest;
  quest.tasks.resize(parts.size() > 1 ? std::stoul(parts[1]) : 1);
  for (ConfQuestTask& task : quest.tasks) task.cost = {IInventory::MakeItem(std::uint32_t(EnumStock::M3_STAR), 1)};
  bundle.Add("@quest/" + parts[0], quest);
  return quest.id;
}

ConfQuestStoryNode ReadNode(const std::string& text, ConfigBundle& bundle) {
  static const std::map<std::string, EnumQuestStoryNodeRole> ROLES{{"entry", EnumQuestStoryNodeRole::EntryPoint},
                                                                   {"junction", EnumQuestStoryNodeRole::Junction},
                                                                   {"end", EnumQuestStoryNodeRole::Terminal}};
  const std::vector<std::string> parts = PartsOf(text, '>');
  const std::vector<std::string> words = PartsOf(parts[0], ' ');
  ConfQuestStoryNode node;
  node.id = std::uint32_t(std::stoi(words[0]));
  node.intro_cutscene_id = node.id * 100;
  for (std::size_t i = 1; i < words.size(); ++i) {
    if (ROLES.contains(words[i]))
      node.role = ROLES.at(words[i]);
    else if (words[i] == "cut")
      node.cutscene_only_flag = true;
    else
      node.quest_id = AddQuest(words[i], bundle);
  }
  for (std::uint32_t i = 1; i < parts.size(); ++i)
    node.consequences.emplace_back(ReadConsequence(parts[i])).outro_cutscene_id = node.intro_cutscene_id + i;
  return node;
}

std::string WriteTale(const std::vector<std::string>& chapters) {
  ConfigBundle bundle;
  ProtoStory story;
  for (const std::string& text : chapters) {
    ProtoStoryChapter chapter;
    for (const std::string& node : PartsOf(text, '|')) chapter.nodes.push_back(ReadNode(node, bundle));
    const std::size_t index = std::size_t(&text - chapters.data());
    bundle.Add("@story/" + std::to_string(index), chapter);
    if (index % 2 == 0) story.sections.emplace_back();  // two chapters to a section
    story.sections.back().chapters.push_back(chapter.id);
  }
  bundle.Add("@story/story", story);
  return bundle.Write(1);
}

}  // namespace

Tale::Tale(const std::vector<std::string>& chapters) {
  configs.Load(std::make_unique<MemoryStream>(WriteTale(chapters)));
  ConfQuestTaskActions actions;
  actions.actions.emplace_back();  // doing nothing completes a task
  QuestTask::InitActionMapping(actions);
  inventory.Add(EnumStock::M3_STAR, 100);

  story = std::make_unique<Story>(configs, configs.Get<ProtoStory>("@story/story"));
  story->Setup(std::make_unique<QuestSystem>(in_game_events, inventory, configs), nullptr, nullptr, nullptr);
  quests = story->quests.get();
  quests->SetDebugRemoteLogFunc([this](const std::string& text) { diagnostics += text + "\n"; });
  quests->notifications.OnEvent.Add([this](const auto& payload) {
    const QuestEvent& event = payload.e;
    events += PartsOf(PartsOf(event.ToString(), ',')[0], ' ')[2] + " " +
              (event.quest_id ? configs.StrID(event.quest_id).substr(7) : std::to_string(event.node_id)) + "; ";
  });
}

Tale::~Tale() {
  story->Dispose();
}

void Tale::Start(DataGame save) {
  story->Load(save);
  story->AutoStartChapter();
}

DataGame Tale::Saved() const {
  DataGame save;
  story->Save(save);
  return save;
}

bool Tale::Do(const std::string& name, std::uint32_t choice) {
  return Get(name).IsActive() && quests->CompleteCurrentTaskNow(Get(name), choice);
}

Quest& Tale::Get(const std::string& name) const {
  if (Quest* quest = quests->GetById(QuestId(name))) return *quest;
  throw Error("The player has no quest " + name);
}

std::string Tale::Active() const {
  std::string names;
  for (std::int32_t i = 0; i < quests->ActiveCount(); ++i)
    names += (i ? " " : "") + quests->GetActiveAt(i).conf->strid.substr(7);
  return names;
}

std::string Tale::TakeEvents() {
  return std::exchange(events, {});
}

}  // namespace game
