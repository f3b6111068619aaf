// The book's page of characters: a portrait for each that the player knows a fact of, a locked plate for the others.
#pragma once

#include <cstdint>

#include "ui/place.h"
#include "world/story/book_page.h"

namespace game {

struct ProtoCharacter;

class UICharacterDiary final : public UIBookPage {
 public:
  static constexpr const char* NAME = "UICharacterDiary";

  void Start() override;
  bool OnAndroidBack() override;

 private:
  SceneObject& PlateAt(std::size_t index);
  bool SetCharacter(Place plate, std::uint32_t character_id);  // whether the player has met them
  void ShowFacts(const ProtoCharacter& character);
};

}  // namespace game
