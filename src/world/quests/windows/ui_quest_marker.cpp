#include "world/quests/windows/ui_quest_marker.h"

#include <algorithm>
#include <optional>

#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "world/camera/idle_camera_control.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/quests/quest.h"
#include "world/quests/world_ui_marker.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/to_be_continued_stub.h"

namespace game {
namespace {

constexpr const char* MARKER_BUTTON = "quest_mark_anim/quest_mark_btn";
constexpr float PAUSE_AT_MARKER = 0.3f;
constexpr float MARK_HEIGHT = 0.6f;  // in the world

std::vector<Quest*> ActiveStoryQuests() {
  Story& story = *G::self->main_story;
  std::vector<Quest*> quests;
  for (std::int32_t i = 0; i < story.GetActiveQuestsCount(); ++i) quests.push_back(&story.GetActiveQuestAt(i));
  return quests;
}

SceneObject* FindMarkedObject(const std::string& path) {
  Location* location = G::self->location_context->current_location();
  if (!location || path.empty()) return nullptr;
  location->EnsureRequiredRooms(path);
  SceneObject* found = CutsceneUtils::FindGameObject(path);
  return found ? found : FindRecursive(location->Owner(), path);
}

std::optional<Vec3> MarkedPosition(const Quest& quest) {
  const ConfQuestTask& task = *quest.GetCurrentTask().conf;
  const SceneObject* object = UIQuestMarker::FindObjectToInteract(task, *quest.conf);
  if (!object) return {};
  return object->transform.Position() + Vec3{0, task.marker_y_offset, 0};
}

IdleCameraControl& MarkersCamera() {
  return *G::self->idle_mode->camera_control;
}

// The player may have left the house while the camera was on its way.
NodePtr WhileInTheHouse(std::function<void()> action) {
  return MakeNode<SysScript::DelegateExec>([action = std::move(action)] {
    if (G::self->idle_mode->entered) action();
  });
}

}  // namespace

// Lasts as long as the camera's flight.
class UIQuestMarker::DelegateFocusCameraOn final : public BehaviorTreeTerminalNode {
 public:
  DelegateFocusCameraOn(Vec3 position, float size) : in_pos(position), in_size(size) {}

  void init() override {
    total_time = 0;
    duration = MarkersCamera().FocusCameraOn(in_pos, in_size);
  }
  BHS execute() override {
    total_time += Scenes::Get().clock.delta;
    return duration >= total_time ? BHS::RUNNING : BHS::SUCCESS;
  }

 private:
  float duration = 0, total_time = 0;
  Vec3 in_pos;
  float in_size;
};

SceneObject* UIQuestMarker::FindObjectToInteract(const ConfQuestTask& task, const ProtoQuest& quest) {
  if (!G::InGame()) return nullptr;
  const WorldScene& world = *G::self->location_context->world;
  const auto serves = [&](const SceneObject* object) {
    return object && (object->IsActive() || task.marker_path.empty());
  };
  if (task.marker_character_id != 0)
    if (SceneObject* head = world.CharacterFindHead(task.marker_character_id); serves(head)) return head;
  if (task.marker_cutscene_decor_id != 0)
    if (SceneObject* point = world.CutsceneDecorFindMarker(task.marker_cutscene_decor_id); serves(point)) return point;
  const std::string path = WorldUIMarker::PathToInstance(task.marker_path);
  if (SceneObject* object = FindMarkedObject(path)) return object;

  const ConfQuestTask& last_task = G::self->main_story->to_be_continued().AsQuest().conf->tasks.at(0);
  SceneObject* fallback = FindMarkedObject(WorldUIMarker::PathToInstance(last_task.marker_path));
  if (fallback) {
    Log::ErrorRemote("Quest object not found on path '" + path + "' in '" + quest.strid + "' " +
                     Format("(char id {0}) (decor id {1})", {task.marker_character_id, task.marker_cutscene_decor_id}))
        .Forget();
  }
  return fallback;
}

UIQuestMarker* UIQuestMarker::FindFor(const Quest& quest) {
  for (UIQuestMarker* marker : all)
    if (marker->quest->conf->id == quest.conf->id && marker->task_idx == quest.GetCurrentTaskIdx()) return marker;
  return nullptr;
}

void UIQuestMarker::Create(Quest& quest) {
  UI::OpenSync<UIQuestMarker>().Init(quest);
}

void UIQuestMarker::Init(Quest& its_quest) {
  quest = &its_quest;
  task_idx = quest->GetCurrentTaskIdx();
  const ConfQuestTask& task = *quest->GetCurrentTask().conf;
  WorldUIMarker::PutOver(FindObjectToInteract(task, *quest->conf), task.marker_y_offset, *this);
  Part(MARKER_BUTTON).OnPress([this] { ShowQuestObjective(); });
  all.push_back(this);
}

void UIQuestMarker::Remove() {
  std::erase(all, this);
  CloseSelf();
}

void UIQuestMarker::OnRelease() {
  std::erase(all, this);
}

Animator& UIQuestMarker::ButtonAnimator() {
  return Part(MARKER_BUTTON).As<Animator>();
}

void UIQuestMarker::ShowQuestObjective() const {
  if (auto* hud = UI::Find<UIIdleHud>()) hud->QuestPopupShow(*quest);
}

void UIQuestMarker::SetVisible(bool visible) {
  auto& canvas = EnsureComponent<Canvas>();
  const bool appears = visible && !canvas.IsEnabled();
  canvas.SetEnabled(visible);
  if (appears) anims->PlayOpenAnim();
}

void UIQuestMarker::SetAllVisible(bool visible) {
  for (UIQuestMarker* marker : all) marker->SetVisible(visible);
}

void UIQuestMarker::RemoveAll() {
  while (!all.empty()) all.back()->Remove();
}

// CloseAllNotActive also closes the marker of a quest that is over, or it could be paid for again.
void UIQuestMarker::CloseAllNotActive() {
  const std::vector<Quest*> quests = ActiveStoryQuests();
  const auto is_needed = [&](const UIQuestMarker& marker) {
    const auto active = std::ranges::find(quests, marker.quest);
    return active != quests.end() && (*active)->GetCurrentTaskIdx() == marker.task_idx &&
           !(*active)->GetCurrentTask().IsComplete();
  };
  for (UIQuestMarker* marker : std::vector(all))
    if (!is_needed(*marker)) marker->Remove();
}

void UIQuestMarker::Refresh() {
  CloseAllNotActive();
  for (Quest* quest : ActiveStoryQuests())
    if (!quest->GetCurrentTask().IsComplete() && !FindFor(*quest)) Create(*quest);
}

void UIQuestMarker::ShowAll(std::function<void()> on_done) {
  if (std::exchange(need_camera_flight, false)) {
    const std::vector<std::uint32_t> quest_ids = std::exchange(focus_quest_ids, {});
    return G::self->script_tasks->Add(RunnableNode(ScriptShowAllQuestMarkers(std::move(on_done), quest_ids)));
  }
  Refresh();
  SetAllVisible(true);
  if (on_done) on_done();
}

// ScriptShowAllQuestMarkers shows all markers in one look, if the camera can manage that; otherwise one after the
// other.
NodePtr UIQuestMarker::ScriptShowAllQuestMarkers(std::function<void()> on_done,
                                                 const std::vector<std::uint32_t>& quest_ids) {
  CloseAllNotActive();
  SetAllVisible(false);
  std::vector<Vec3> positions;  // of each mark's tip and top, or the HUD would cover it
  for (const Quest* quest : ActiveStoryQuests())
    if (const auto position = quest->GetCurrentTask().IsComplete() ? std::nullopt : MarkedPosition(*quest))
      positions.insert(positions.end(), {*position, *position + Vec3{0, MARK_HEIGHT, 0}});

  auto script = Script::Seq(MakeNode<SysScript::DelegateGuard>(nullptr, std::move(on_done)));
  IdleCameraControl& camera = MarkersCamera();
  if (!camera.IsInViewport(positions)) {
    Vec3 middle;
    float size = 0;
    if (!camera.TryFindFocusOnManyOjects(positions, camera.FocusMaxSize, middle, size)) {
      script->addChild(ScriptVisitEach(quest_ids));
      return script;
    }
    script->addChild(
        MakeNode<DelegateFocusCameraOn>(middle, std::clamp(size, camera.FocusTargetSize, camera.FocusMaxSize)));
  }
  script->addChild(WhileInTheHouse([] {
    Refresh();
    SetAllVisible(true);
  }));
  script->addChild(MakeNode<SysScript::WaitForSec>(PAUSE_AT_MARKER));
  return script;
}

NodePtr UIQuestMarker::ScriptVisitEach(const std::vector<std::uint32_t>& quest_ids) {
  auto script = Script::Seq();
  const std::vector<Quest*> quests = ActiveStoryQuests();
  for (Quest* quest : quests) {
    if (quest->GetCurrentTask().IsComplete()) continue;
    const bool is_target =
        quest_ids.empty() ? quest == quests.back() : std::ranges::find(quest_ids, quest->conf->id) != quest_ids.end();
    if (const auto position = is_target ? MarkedPosition(*quest) : std::nullopt)
      script->addChild(MakeNode<DelegateFocusCameraOn>(*position, MarkersCamera().FocusTargetSize));
    script->addChild(WhileInTheHouse([quest] {
      if (UIQuestMarker* marker = FindFor(*quest))
        marker->SetVisible(true);
      else
        Create(*quest);
    }));
    if (is_target) script->addChild(MakeNode<SysScript::WaitForSec>(PAUSE_AT_MARKER));
  }
  return script;
}

}  // namespace game
