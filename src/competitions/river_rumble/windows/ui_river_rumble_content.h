// UIRiverRumbleContent is the river: a lily for each stage of the contest, with the player and others who have come as
// far. After a level it replays who goes on to the next lily, and who falls into the water.
//
// In the layout the lilies are the children of "lilies", each with a "point" on which players stand and places in the
// "water" around it.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "competitions/river_rumble/windows/ui_river_rumble_player.h"
#include "ui/place.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {

class RiverRumble;

class UIRiverRumbleContent final : public Component {
 public:
  static constexpr const char* NAME = "river_rumble_content";
  static void Fields(auto& field) {
    field("avatar_prepare_move_time", &UIRiverRumbleContent::avatar_prepare_move_time);
    field("avatar_move_time", &UIRiverRumbleContent::avatar_move_time);
    field("avatar_landing_time", &UIRiverRumbleContent::avatar_landing_time);
  }

  // Stages count from 0. They differ when there is something to replay.
  void OnStart(const RiverRumble& rumble, std::uint32_t previous_stage, std::uint32_t new_stage);
  void PlayProgress(bool won, std::function<void()> on_complete);

  void Update() override;

  float avatar_prepare_move_time = 0.2f;
  float avatar_move_time = 0.35f;
  float avatar_landing_time = 0.19f;

 private:
  using Player = Ref<UIRiverRumblePlayer>;
  enum class Surface { Lily, Water };

  Player AddPlayer(const char* tpl, const RiverRumbleParticipant& participant, Vec3 place);
  void AddOthers(const std::vector<RiverRumbleParticipant>& participants, std::size_t count);
  SceneObject& LilyOf(std::size_t stage) const;
  std::size_t CountWinners(std::size_t stage) const;
  std::size_t CountLosers(std::size_t stage) const;
  Vec3 RandomPlace(Place lily, std::size_t index, std::size_t count) const;
  Vec3 OwnPlace(Place lily) const;
  Vec3 WaterPlace(Place lily, std::size_t index) const;
  void ShowProgress(std::size_t stage);
  void ShowPlayers(std::size_t stage);

  Task<void> Replay(bool won, std::function<void()> on_complete);
  void Jump(UIRiverRumblePlayer& player, Vec3 place, Surface kind);
  Task<void> JumpInTurn(std::size_t first, std::size_t end, float rest, std::function<void(std::size_t)> jump);

  void OnShowTooltip(SceneObject& target);
  Task<void> ReplaceTooltip(Ref<SceneObject> target);
  Task<void> ShowTooltip(Place target);

  const RiverRumble* rr = nullptr;
  std::vector<SceneObject*> lilies;  // one for each stage, as far as they go
  Place reward;                      // the gold
  Ref<UITooltip> tooltip;
  std::vector<Player> players;  // the others: first those who drop out at this stage, the last of them first
  Player my_player;
  std::vector<Player> all;  // as they are drawn
  int start_sibling_index = 0;
  std::size_t prev_progress = 0, new_progress = 0;
};

}  // namespace game
