// IdleCutsceneManager gives the characters something to do while the story waits: each plays a little cutscene of its
// own, over and over. Its record says which, unless the story has unlocked another.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/object.h"
#include "records/world/cutscenes.h"
#include "records/world/idle_cutscenes.h"

namespace game {

class Character;
class Configs;
class CutscenePlayer;
class WorldScene;

class IdleCutsceneManager {
 public:
  explicit IdleCutsceneManager(Configs& configs);

  // Play starts the cutscene at the next tick that is allowed. With a relative position it begins where the character
  // stands.
  void Play(Character& target, std::uint32_t idle_cutscene, bool use_relative_position);
  void Refresh();  // those that the story has unlocked for this location
  void ForceStop(std::uint32_t character_id);
  void SetPause(bool value) { pause = value; }
  void Tick(bool is_allowed);  // a pause, or a tick that is not allowed, breaks them off: they go on from there later

  std::uint32_t GetCutsceneOf(std::uint32_t character_id) const;  // 0: none

 private:
  struct IdleCutscene {
    Ref<Character> character;
    const CutsceneProtoScene* cutscene_proto = nullptr;
    CutscenePoint point = CutscenePoint::NONE;
    bool use_relative_position = false;
    Vec3 origin;                  // of a relative position
    std::optional<Vec3> left_at;  // who is found elsewhere was moved by the story, and has a new origin
    std::unique_ptr<CutsceneProtoScene> bound_proto;  // for this very character; the player reads it
    std::shared_ptr<CutscenePlayer> player;
    std::weak_ptr<WorldScene> world;  // that the player was made for
  };

  std::vector<ConfCharacter2Cutscene> CollectUnlocked() const;
  std::vector<IdleCutscene>::const_iterator Find(std::uint32_t character_id) const;
  void DropDestroyed();
  void BuildPlayer(IdleCutscene& idle, const std::shared_ptr<WorldScene>& world);
  void ClosePlayer(IdleCutscene& idle);
  static void Place(IdleCutscene& idle);

  Configs& configs;
  const ConfIdleCutscenesSettings& settings;
  std::unordered_map<std::uint32_t, std::vector<ConfCharacter2Cutscene>> idle_cutscenes_data;  // by story cutscene
  std::vector<IdleCutscene> idle_cutscene_players;
  // Seconds into each cutscene at which it was broken off. The player returns to the house every minute, and would
  // otherwise hear nothing but the first line of each. For the same reason, one in which nobody walks begins anywhere.
  std::unordered_map<std::uint32_t, double> left_off_at;
  bool pause = false;
};

}  // namespace game
