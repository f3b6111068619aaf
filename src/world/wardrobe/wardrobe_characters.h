// WardrobeCharacters knows who has a wardrobe, and what the configuration says of it.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "records/shop/shop.h"
#include "records/world/characters.h"

namespace game {

class Configs;

class WardrobeCharacters {
 public:
  struct Animations {
    const std::string& RandomAction() const;  // the idle one when there are no actions

    std::string idle;
    std::vector<std::string> action;
    std::vector<std::string> all;  // the actions, then the idle one
  };
  struct Info {
    std::uint32_t character_id = 0;
    const ConfWardrobeCharacter* conf = nullptr;
    Animations animations;
    const ProtoDress* default_dress = nullptr;
    const ConfShopClothing* default_story_wardrobe = nullptr;
  };

  explicit WardrobeCharacters(Configs& configs);
  WardrobeCharacters(const WardrobeCharacters&) = delete;

  bool HasWardrobe(std::uint32_t character_id) const { return character2info.contains(character_id); }
  // The main character's wardrobe stands in for a missing one. These functions throw if hers is missing, too.
  const Info& GetInfo(std::uint32_t character_id) const;
  const Info& GetInfoForDress(std::uint32_t dress_id) const;

  // A shop for a dress that no other offers. It has the dress's id, and lives as long as this.
  const ConfShopClothing& MakeShopForSingleDress(std::uint32_t dress_id);
  const ConfShopClothing* TryMakeShopForSingleDress(std::uint32_t dress_id);

 private:
  void Add(const ProtoCharacter& character, Configs& configs);

  std::map<std::uint32_t, Info> character2info;
  std::map<std::uint32_t, const Info*> dress2info;
  std::map<std::uint32_t, ConfShopClothing> single_dress_shops;
};

// An offer of one such dress for nothing.
ConfShopItemClothing MakeDressOffer(std::uint32_t character_id, std::uint32_t dress_id);

}  // namespace game
