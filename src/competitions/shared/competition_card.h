// CompetitionCard is a card in the left column of a level's start window: how a competition stands, or the way into it.
// Each competition sets its own up; what they have in common is here.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class UIM3LevelDescription;

class CompetitionCard {
 public:
  CompetitionCard(UIM3LevelDescription& window, std::string_view name);  // below "card_left"

  SceneObject& Part(std::string_view path) const;  // of its face
  void Show(bool show) const;
  // At the end the card says so, or else it goes.
  void ShowTimer(std::function<std::uint32_t()> seconds_left, std::string end_text = {}) const;
  // A card that can be entered has a button beside its face.
  void ShowStartButton(bool show) const;
  void OnClick(std::function<void()> action) const;
  void OnClickOnline(std::function<void()> action) const;  // says so if there is no connection

 private:
  SceneObject& root;
};

}  // namespace game
