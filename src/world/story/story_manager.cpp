#include "world/story/story_manager.h"

#include <algorithm>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "records/save/state.h"
#include "records/world/cutscenes.h"
#include "save/configs.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"

namespace game {

namespace {

// A scene that an update has removed is passed over.
bool CanPlay(const CutscenePlaybackSpec& spec, Configs& configs) {
  return configs.Find<CutsceneProtoScene>(spec.scene_id);
}

}  // namespace

template <class Point>
Point& StoryManager::PoolReuse() {
  for (PoolEntry& entry : pool) {
    auto* point = dynamic_cast<Point*>(entry.obj.get());
    if (!point || entry.used) continue;
    entry.used = true;
    return *point;
  }
  pool.push_back({std::make_unique<Point>(*shared_context), true});
  return static_cast<Point&>(*pool.back().obj);
}

void StoryManager::PoolRelease(const StoryPointBase& point) {
  for (PoolEntry& entry : pool)
    if (entry.obj.get() == &point) entry.used = false;
}

StoryManager::StoryManager(std::uint32_t story_id, std::unique_ptr<StorySharedContext> context)
    : shared_context(std::move(context)), story_id(story_id) {
  idle_point = &PoolReuse<StoryPointIdle>();
  quest_events = quests().notifications.OnEvent.Subscribe([this](const auto& payload) { OnQuestEvent(payload.e); });
}

void StoryManager::Dispose() {
  is_running = false;
  quest_events.Leave();
  CleanupCurrentPoint();
}

void StoryManager::Run() {
  is_running = true;
  CheckSchedule();
  if (!current_point) FallbackToIdle();
}

void StoryManager::Tick() {
  CheckSchedule();
  current_point->Update();
  NotifyProgress();
}

void StoryManager::NotifyProgress() {
  if (std::exchange(has_progress, false) && OnProgress) OnProgress();
}

void StoryManager::OnQuestEvent(const QuestEvent& event) {
  switch (event.kind) {
    case QuestEventKind::NodeReached: ScheduleQuestCutsceneUnique(EnumStoryEvent::PlayCutsceneIntro, event); break;
    case QuestEventKind::TaskComplete: ScheduleQuestCutsceneUnique(EnumStoryEvent::PlayCutsceneOutro, event); break;
    case QuestEventKind::PackComplete: ScheduleQuestCutsceneUnique(EnumStoryEvent::GrantChapterRewards, event); break;
    default: break;
  }
  CheckSchedule();
}

void StoryManager::ScheduleQuestCutsceneUnique(EnumStoryEvent kind, const QuestEvent& cause) {
  if (cause.pack_id == 0) {  // a quest that outlived its chapter has no node, and so nothing to show
    has_progress = true;
    return;
  }
  const StoryEvent event{kind, cause.pack_id, cause.node_id, cause.quest_task_index};
  if (!IsScheduled(event)) AddToSchedule(event, cause);
}

bool StoryManager::IsScheduled(const StoryEvent& event) const {
  return std::ranges::find(schedule, event) != schedule.end();
}

void StoryManager::AddToSchedule(const StoryEvent& event, const QuestEvent& cause) {
  constexpr std::size_t TOO_MANY = 6;
  schedule.push_back(event);
  has_progress = true;
  if (G::InGame() && schedule.size() >= TOO_MANY) ReportCrowdedSchedule(event, cause);
}

void StoryManager::ReportCrowdedSchedule(const StoryEvent& event, const QuestEvent& cause) const {
  const std::string message = Format("[StoryEvents] Added story event {0} to schedule: ", {EventText(event.kind)}) +
                              "chapter '" + shared_context->configs.StrID(event.chapter_id) + "', " +
                              Format("node {0}, task {1}. ", {event.node_id, event.consequence_task_index}) +
                              Format("In response to '{0}'. ", {cause.ToString()}) +
                              Format("Events currently scheduled: {0}", {schedule.size()}) + ", which seems too much!";
  if (StatsUtil::IsQAUser())
    Log::ErrorRemoteWithStack(message);
  else
    Log::Error(message);
}

// A level's lesson may do a task, too. The consequences wait until the player is back in the house.
void StoryManager::CheckSchedule() {
  if (!is_running || is_cleaning_up || schedule.empty() || PointIsInProgress()) return;
  if (shared_context->meta_game->m3_mode->is_in_level) return;
  CleanupCurrentPoint();
  SetupNextPoint();
  has_progress = true;
}

void StoryManager::SetupNextPoint() {
  AdvanceToNextPoint();
  if (current_point)
    current_point->Run([this] { OnCurrentStoryPointComplete(); });
  else
    FallbackToIdle();
}

void StoryManager::AdvanceToNextPoint() {
  while (!schedule.empty()) {
    current_point = GetPointForEvent(schedule.front());
    if (current_point) return;
    schedule.pop_front();
  }
}

StoryPointBase* StoryManager::GetPointForEvent(const StoryEvent& event) {
  if (event.kind == EnumStoryEvent::GrantChapterRewards) {
    auto& point = PoolReuse<StoryPointGrantChapterReward>();
    point.chapter_proto_id = event.chapter_id;
    return &point;
  }
  CutscenePlaybackSpec spec = GetCutsceneSpec(event);
  if (!CanPlay(spec, shared_context->configs)) return nullptr;
  auto& point = PoolReuse<StoryPointPlayCutscene>();
  point.spec = std::move(spec);
  return &point;
}

void StoryManager::FallbackToIdle() {
  current_point = idle_point;
  idle_point->Run(nullptr);
}

void StoryManager::OnCurrentStoryPointComplete() {
  CleanupCurrentPoint();
  schedule.pop_front();
  has_progress = true;
  if (is_running) SetupNextPoint();
}

void StoryManager::CleanupCurrentPoint() {
  if (!current_point) return;
  is_cleaning_up = true;
  current_point->Cleanup();
  is_cleaning_up = false;
  PoolRelease(*std::exchange(current_point, nullptr));
}

std::uint32_t StoryManager::ResolveCurrentScene(bool& is_idle_mode) const {
  const std::uint32_t cutscene_id = FindImminentCutsceneId();
  is_idle_mode = cutscene_id == 0;
  return is_idle_mode ? shared_context->meta_game->env_cutscene_id : cutscene_id;
}

std::uint32_t StoryManager::FindImminentCutsceneId() const {
  for (const StoryEvent& event : schedule)
    if (const CutscenePlaybackSpec spec = GetCutsceneSpec(event); CanPlay(spec, shared_context->configs))
      return spec.scene_id;
  return 0;
}

bool StoryManager::IsDue(std::uint32_t cutscene_id) const {
  return std::ranges::any_of(schedule,
                             [&](const StoryEvent& event) { return GetCutsceneSpec(event).scene_id == cutscene_id; });
}

const ConfQuestStoryNode& StoryManager::GetStoryNodeForEvent(const StoryEvent& event) const {
  return *quests().GetPackById(event.chapter_id)->GetNode(event.node_id).conf;
}

CutscenePlaybackSpec StoryManager::GetCutsceneSpec(const StoryEvent& event) const {
  const ConfQuestStoryNode& node = GetStoryNodeForEvent(event);
  CutscenePlaybackSpec spec;
  if (event.kind == EnumStoryEvent::PlayCutsceneIntro)
    spec = GetIntroSpec(node);
  else if (event.kind == EnumStoryEvent::PlayCutsceneOutro)
    spec = GetOutroSpec(node, event);
  spec.transition = ValidateTransitionForPreloadState(spec);
  return spec;
}

CutscenePlaybackSpec StoryManager::GetIntroSpec(const ConfQuestStoryNode& node) {
  CutscenePlaybackSpec spec{.scene_id = node.intro_cutscene_id, .transition = node.intro_transition_mode};
  if (node.quest_id != 0) spec.mentioned_quest_ids.push_back(node.quest_id);
  return spec;
}

CutscenePlaybackSpec StoryManager::GetOutroSpec(const ConfQuestStoryNode& node, const StoryEvent& event) const {
  CutscenePlaybackSpec spec{.transition = node.outro_transition_mode};
  const ConfQuestTaskConsequence* consequence = GetOutroConsequence(node, event);
  if (!consequence) return spec;

  spec.scene_id = consequence->outro_cutscene_id;
  const QuestPack& pack = *quests().GetPackById(event.chapter_id);
  for (const std::uint32_t node_id : consequence->leads_to_node_ids) {
    const QuestPack::Node* next = pack.FindNode(node_id);
    if (next && next->quest_id() != 0 && next->conf->role == EnumQuestStoryNodeRole::Regular)
      spec.mentioned_quest_ids.push_back(next->quest_id());
  }
  const Quest* quest = quests().GetById(node.quest_id);
  const bool goes_on = quest && event.consequence_task_index < quest->GetTasksCount() - 1;
  if (spec.mentioned_quest_ids.empty() && goes_on) spec.mentioned_quest_ids.push_back(node.quest_id);
  return spec;
}

const ConfQuestTaskConsequence* StoryManager::GetOutroConsequence(const ConfQuestStoryNode& node,
                                                                  const StoryEvent& event) const {
  const std::int32_t task_index = event.consequence_task_index;
  const Quest* quest = quests().GetById(node.quest_id);
  const std::int32_t tasks_count = GetTasksCount(quest, node.quest_id);
  if (task_index < 0 || task_index >= tasks_count) return nullptr;

  const std::uint32_t choice = quest ? quest->GetTaskAt(task_index).GetPlayerChoice() : 0;
  for (const ConfQuestTaskConsequence& consequence : node.consequences) {
    const bool fits_choice = consequence.player_choice_id == 0 || consequence.player_choice_id == choice;
    if (consequence.task_index == task_index && fits_choice) return &consequence;
  }
  return nullptr;
}

std::int32_t StoryManager::GetTasksCount(const Quest* quest, std::uint32_t quest_id) const {
  if (quest) return quest->GetTasksCount();
  if (const auto* proto = shared_context->configs.Find<ProtoQuest>(quest_id)) {
    Log::ErrorRemote(Format("Suspicious quest id '{0}' - no such quest found in player's state", {quest_id})).Forget();
    return std::int32_t(proto->tasks.size());
  }
  Log::ErrorRemote(Format("Invalid quest id '{0}' - no such quest found in configs", {quest_id})).Forget();
  return -1;
}

// The splash screen belongs to the game's start; later nobody would take it away.
EnumSceneTransitionMode StoryManager::ValidateTransitionForPreloadState(const CutscenePlaybackSpec& spec) const {
  if (spec.transition == EnumSceneTransitionMode::SplashScreen) return EnumSceneTransitionMode::Blackout;
  if (spec.transition != EnumSceneTransitionMode::Seamless) return spec.transition;
  const SeamlessTransitionPreloading& preloading = shared_context->preloading;
  const bool is_loaded = preloading.is_complete() && preloading.currently_loading_scene == spec.scene_id;
  return is_loaded ? EnumSceneTransitionMode::Seamless : EnumSceneTransitionMode::Blackout;
}

// A chapter that an update has shortened may have ended as its quests were loaded. Its chest comes after the rest.
void StoryManager::Load(const DataGame& save) {
  const std::deque<StoryEvent> raised = std::exchange(schedule, {});
  for (const DataStoryEvent& row : save.story_events) {
    StoryEvent event{row.kind, row.chapter_id, row.node_id, row.task_index};
    // A chapter's chest stands at its end, whatever number that has now.
    if (const QuestPack* pack = quests().GetPackById(row.chapter_id);
        pack && pack->terminal_node && row.kind == EnumStoryEvent::GrantChapterRewards)
      event.node_id = pack->terminal_node->id();
    if (row.story_proto_id != story_id || IsObsolete(event) || IsScheduled(event)) continue;
    schedule.push_back(event);
  }
  for (const StoryEvent& event : raised)
    if (event.kind == EnumStoryEvent::GrantChapterRewards && !IsScheduled(event)) schedule.push_back(event);
}

bool StoryManager::IsObsolete(const StoryEvent& event) const {
  const QuestPack* pack = quests().GetPackById(event.chapter_id);
  if (pack && pack->FindNode(event.node_id)) return false;
  const char* reason = pack ? "the chapter has no such node" : "the player has no such chapter";
  Log::ErrorRemote(Format("StoryEvent obsolete: {0} {1}, {2}", {event.chapter_id, event.node_id, reason})).Forget();
  return true;
}

// No event is in the schedule twice.
void StoryManager::Save(DataGame& save) const {
  for (const StoryEvent& event : schedule) {
    DataStoryEvent& row = save.story_events.emplace_back();
    row.story_proto_id = story_id;
    row.id = std::uint32_t(save.story_events.size());
    row.kind = event.kind;
    row.chapter_id = event.chapter_id;
    row.node_id = event.node_id;
    row.task_index = event.consequence_task_index;
  }
}

}  // namespace game
