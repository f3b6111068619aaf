/*
 * Plays small looping cutscenes on characters of the current location. Play, called directly or by
 * Refresh for what the last completed quest nodes unlocked, only records an entry; the next
 * allowed Tick builds its player and updates it. When play is paused or not allowed, the players
 * are closed but the entries stay, and left_off_at remembers by cutscene where to resume. Entries
 * leave the list through ForceStop, or when their character is destroyed.
 */
#include "world/idle/cutscenes/idle_cutscene_manager.h"

#include <algorithm>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "progression/record_names.h"
#include "records/world/characters.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "world/characters/character.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/locations/location.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

// SettingsOf leaves idle cutscenes to testers where the configuration says nothing.
const ConfIdleCutscenesSettings& SettingsOf(Configs& configs) {
  // Static, because the caller keeps a reference to it.
  static const ConfIdleCutscenesSettings usual = [] {
    ConfIdleCutscenesSettings for_testers;
    for_testers.enabled = for_testers.only_for_qa = true;
    return for_testers;
  }();
  const auto* const own = configs.Find<ConfIdleCutscenesSettings>("@idle_mode/settings");
  return own ? *own : usual;
}

}  // namespace

IdleCutsceneManager::IdleCutsceneManager(Configs& configs) : configs(configs), settings(SettingsOf(configs)) {
  configs.Foreach<ConfIdleCutscenesDataList>([this](const ConfIdleCutscenesDataList& sets) {
    for (const ConfCutscene2IdleCutscenes& set : sets.list)
      for (const std::uint32_t trigger : set.trigger_cutscenes)
        std::ranges::copy(set.idle_cutscenes, std::back_inserter(idle_cutscenes_data[trigger]));
  });
}

void IdleCutsceneManager::Play(Character& target, std::uint32_t idle_cutscene, bool use_relative_position) {
  const auto* const scene = configs.Find<CutsceneProtoScene>(idle_cutscene);
  // Does nothing for an unknown cutscene or for a character that is gone or passive. A character
  // that already has an entry keeps it, so whoever wants to replace a cutscene must call ForceStop
  // first.
  if (!scene || target.IsGone() || target.passive) return;
  // A character that Refresh has brought starts a frame later, and asks for its own.
  if (std::ranges::any_of(idle_cutscene_players, [&](const auto& idle) { return idle.character.Get() == &target; }))
    return;
  IdleCutscene idle;
  idle.character = &target;
  idle.cutscene_proto = scene;
  // The character's own point wins over the one in the cutscene.
  idle.point = target.idle_cutscene_point == CutscenePoint::NONE ? scene->preview_point : target.idle_cutscene_point;
  idle.use_relative_position = use_relative_position;
  idle_cutscene_players.push_back(std::move(idle));
}

void IdleCutsceneManager::Refresh() {
  if (!settings.enabled || (settings.only_for_qa && !StatsUtil::IsQAUser())) return;
  const WorldSceneContext& context = *G::self->location_context;
  if (!context.HasLocations()) return;
  for (const ConfCharacter2Cutscene& unlocked : CollectUnlocked()) {
    const auto* const proto = configs.Find<ProtoCharacter>(unlocked.character_id);
    if (!proto || std::uint32_t(unlocked.location) != context.current_location()->proto->id) continue;
    Character& character = context.world->LoadIdleCharacter(*proto);
    // Play would ignore a character that still has an entry. If several unlocked cutscenes name
    // the same character, the last one therefore wins.
    ForceStop(proto->id);
    Play(character, unlocked.cutscene_id, false);
  }
}

// Goes from each completed node through its transitions to their outro cutscenes, and gathers the
// idle cutscenes that these trigger. Duplicates are kept.
std::vector<ConfCharacter2Cutscene> IdleCutsceneManager::CollectUnlocked() const {
  std::vector<ConfCharacter2Cutscene> unlocked;
  for (const QuestPack::Node* node : G::self->quests()->GetLastCompletedNodes()) {
    for (const QuestPack::Transition* transition : node->consequences) {
      const auto found = idle_cutscenes_data.find(transition->conf->outro_cutscene_id);
      if (found != idle_cutscenes_data.end()) std::ranges::copy(found->second, std::back_inserter(unlocked));
    }
  }
  return unlocked;
}

std::vector<IdleCutsceneManager::IdleCutscene>::const_iterator IdleCutsceneManager::Find(
    std::uint32_t character_id) const {
  return std::ranges::find_if(idle_cutscene_players, [character_id](const IdleCutscene& idle) {
    // The character may have been destroyed since the last Tick, so it is checked before its proto
    // is read.
    return idle.character && idle.character->proto->id == character_id;
  });
}

std::uint32_t IdleCutsceneManager::GetCutsceneOf(std::uint32_t character_id) const {
  const auto found = Find(character_id);
  return found == idle_cutscene_players.end() ? 0 : found->cutscene_proto->id;
}

void IdleCutsceneManager::ForceStop(std::uint32_t character_id) {
  // Find is const and gives a const_iterator; the distance turns it into one through which the
  // entry can be changed.
  const auto found = idle_cutscene_players.begin() + (Find(character_id) - idle_cutscene_players.cbegin());
  if (found == idle_cutscene_players.end()) return;
  ClosePlayer(*found);
  idle_cutscene_players.erase(found);
}

void IdleCutsceneManager::Tick(bool is_allowed) {
  // Must come first, since the loop below uses each character unchecked.
  DropDestroyed();
  if (pause || !is_allowed) {
    // Repeating this at every paused tick is harmless, as ClosePlayer returns at once where there
    // is no player.
    for (IdleCutscene& idle : idle_cutscene_players) ClosePlayer(idle);
    return;
  }
  const std::shared_ptr<WorldScene>& world = G::self->location_context->world;
  for (IdleCutscene& idle : idle_cutscene_players) {
    if (!idle.character->Owner().IsActiveSelf()) continue;
    // Also rebuilds after a change of world; a world that has been destroyed locks to null and so
    // differs too.
    if (!idle.player || idle.world.lock() != world) BuildPlayer(idle, world);
    idle.player->Update(Scenes::Get().clock.delta);
  }
}

void IdleCutsceneManager::DropDestroyed() {
  // Closed before erasing, so that the player is shut down properly and its time is saved.
  for (IdleCutscene& idle : idle_cutscene_players)
    if (!idle.character) ClosePlayer(idle);
  std::erase_if(idle_cutscene_players, [](const IdleCutscene& idle) { return !idle.character; });
}

// The cutscene is written for the character's name in the scene, and is played on this very object alone.
void IdleCutsceneManager::BuildPlayer(IdleCutscene& idle, const std::shared_ptr<WorldScene>& world) {
  ClosePlayer(idle);
  const SceneObject& target = idle.character->Owner();
  // The cutscene itself may move the character. If it still stands where the last player left it,
  // the old origin holds; otherwise something else has moved it and the origin follows. Begun at 0
  // and left at 3, it keeps origin 0 when found at 3, but takes 5 when found at 5.
  if (idle.left_at != target.transform.Position()) idle.origin = target.transform.Position();
  const std::string name = GetSceneName(*idle.character->proto), path = GetFullPath(target);
  const auto is_of_another = [&name](const CutsceneProtoObjectTimeline& timeline) {
    return timeline.target.substr(0, timeline.target.find('/')) != name;
  };

  idle.bound_proto =
      std::make_unique<CutsceneProtoScene>(CutsceneProtoSceneExtension::TimelineClone(*idle.cutscene_proto));
  // Must precede the replacement below, which relies on every remaining target beginning with the
  // name. For the name Ann, Ann/Hand stays and Anna/Hand goes; with the path World/Ann2 the first
  // becomes World/Ann2/Hand.
  std::erase_if(idle.bound_proto->timelines, is_of_another);
  for (CutsceneProtoObjectTimeline& timeline : idle.bound_proto->timelines)
    timeline.target.replace(0, name.size(), path);

  idle.world = world;
  idle.player = CutsceneLoader::CreatePlayer(*world, *idle.bound_proto, {.is_mini_cutscene = true});
  idle.player->lets_finish = true;
  Place(idle);
  // Rewinding at the end makes the cutscene loop. The handler captures the player and not idle,
  // because entries move when the vector grows or shrinks.
  idle.player->SetEndHandler([player = idle.player.get()] { player->Rewind(0); });
  const auto [begins_at, is_first] = left_off_at.try_emplace(idle.cutscene_proto->id, 0);
  // A cutscene played for the first time with a relative position starts at a random moment, so
  // that characters do not move in step: 0.25 of 8 seconds starts it at 2. Later builds resume
  // from the saved time.
  if (is_first && idle.use_relative_position) begins_at->second = Random::Shared().Value() * idle.player->full_time;
  if (begins_at->second > 0) idle.player->Rewind(begins_at->second);
}

// A point comes first, then the proto's forced transform, which leaves the cutscene's positions as
// they are, and only then the offset from the origin.
void IdleCutsceneManager::Place(IdleCutscene& idle) {
  CutscenePlayer& player = *idle.player;
  if (idle.point != CutscenePoint::NONE) return player.SetPoint(idle.point);
  if (idle.character->proto->idle_cutscene_force_transform) return;
  const auto& timelines = player.scene.timelines;
  if (idle.use_relative_position && !timelines.empty() && !timelines.front().transform.empty())
    player.SetTransformOffset(idle.origin - timelines.front().transform.front().GetInitialPosition());
  player.Tick(false);
}

void IdleCutsceneManager::ClosePlayer(IdleCutscene& idle) {
  if (!idle.player) return;
  // Read before the player is reset. The key is the cutscene, so characters that share one also
  // share the time.
  left_off_at[idle.cutscene_proto->id] = idle.player->current_time;
  idle.player->HideDialogForce();
  idle.player->Close(false);
  idle.player.reset();
  if (!idle.character) return;
  idle.character->FreeHands();
  // Taken after the player has closed, for BuildPlayer to compare with.
  idle.left_at = idle.character->Owner().transform.Position();
}

}  // namespace game
