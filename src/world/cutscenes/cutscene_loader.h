// CutsceneLoader makes a ready player of a cutscene's record and a loaded world.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <vector>

#include "world/cutscenes/model/cutscene_object_timeline.h"

namespace game {

class Bubble;
class CharacterStateManager;
class Configs;
class CutsceneDecorManager;
class CutscenePlayer;
class WorldScene;

namespace CutsceneLoader {

using OnEnd = std::function<void()>;
using DialogAvatars = std::map<std::uint32_t, Ref<SceneObject>>;  // by character

struct Options {
  OnEnd on_end = {};
  bool save_target_states = false;  // keeps every target's state for ResetTimelineStates
  bool is_mini_cutscene = false;    // plays its objects' timelines alone
};

// The world shows the cutscene's first frame afterwards. The record must outlive the player.
std::shared_ptr<CutscenePlayer> CreatePlayer(WorldScene& world, const CutsceneProtoScene& proto, Options options = {});
std::shared_ptr<CutscenePlayer> CreatePlayer(WorldScene& world, OnEnd on_end, bool save_target_states);  // its own
std::shared_ptr<CutscenePlayer> Make(WorldScene& world, std::uint32_t id, OnEnd on_end, bool save_target_states);
void Unload(CutscenePlayer& player);  // disposes of its world

std::unique_ptr<WorldScene> CreateWorld(Configs& configs, CutsceneProtoScene& proto,
                                        CharacterStateManager& character_states, CutsceneDecorManager& cutscene_decor);
void PrepareConfig(CutsceneProtoScene& conf);  // orders the nodes of its timelines and its dialogs by time

CutsceneObjectTimeline LoadTimeline(const CutsceneProtoObjectTimeline& proto_timeline);
// A hidden copy of each character that the avatars name, with the clips of their emotions.
DialogAvatars LoadDialogAvatars(Configs& configs, std::span<const CutsceneProtoDialogCueAvatar> avatars);
std::vector<CutsceneProtoDialogCueAvatar> GetAvatars(std::span<const CutsceneProtoDialog> dialogs);
// Hidden, and the player's own until it closes: between levels several play at once, one for each character.
Bubble& GetBubble(const CutscenePlayer& player);
bool OthersSpeak(const CutscenePlayer& player);  // bubbles of other cutscenes are to be seen

}  // namespace CutsceneLoader
}  // namespace game
