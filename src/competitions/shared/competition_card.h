// CompetitionCard is a card in the left column of a level's start window: how a competition stands, or the way into it.
// Each competition sets its own up; what they have in common is here.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/player_avatars_enums.h"
#include "ui/place.h"

namespace game {

class LevelStartWindow;

class CompetitionCard {
 public:
  CompetitionCard(LevelStartWindow& window, std::string_view name);  // below "card_left"

  struct Rank {
    bool is_player = false;
    std::uint32_t place = 0;  // 0: nobody has it yet
    std::string score;
    EnumPlayerAvatar avatar{};
    EnumPlayerAvatarFrame frame{};
  };

  Place Part(std::string_view path) const;  // of its face
  void Show(bool show) const;
  // ShowTimer lets the card say at the end that time is up, or else hides the card.
  void ShowTimer(std::function<std::uint32_t()> seconds_left, std::string end_text = {}) const;
  // A card that can be entered has a button beside its face.
  void ShowStartButton(bool show) const;
  void ShowPlaces(const std::vector<Rank>& places) const;  // the first, and the player or whoever follows
  void OnClick(std::function<void()> action) const;
  void OnClickOnline(std::function<void()> action) const;  // says so if there is no connection

 private:
  Place root;
};

}  // namespace game
