#include "world/wardrobe/wardrobe_characters.h"

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "save/known_records.h"

namespace game {
namespace {

constexpr auto MAIN_CHARACTER = std::uint32_t(EnumCharacter::Rire);

}  // namespace

const std::string& WardrobeCharacters::Animations::RandomAction() const {
  return action.empty() ? idle : action[std::size_t(Random::Shared().Range(0, std::int32_t(action.size())))];
}

WardrobeCharacters::WardrobeCharacters(Configs& configs) {
  configs.Foreach<ProtoCharacter>([&](const ProtoCharacter& character) {
    if (!character.wardrobe.empty()) Add(character, configs);
  });
}

void WardrobeCharacters::Add(const ProtoCharacter& character, Configs& configs) {
  // Without the default dress, the first of the others takes its place.
  std::vector<std::uint32_t> dresses = character.dress;
  dresses.insert(dresses.begin(), character.default_dress);
  const auto known = KnownRecords<ProtoDress>(configs, dresses);
  if (known.empty()) return;

  const ConfWardrobeCharacter& conf = character.wardrobe.front();
  Info& info = character2info[character.id];
  info.character_id = character.id;
  info.conf = &conf;
  info.default_dress = known.front();
  info.animations = {conf.showcase_anim_idle, conf.showcase_anim_action, conf.showcase_anim_action};
  info.animations.all.push_back(conf.showcase_anim_idle);
  for (const std::uint32_t dress : character.dress) dress2info.emplace(dress, &info);
  info.default_story_wardrobe = configs.Find<ConfShopClothing>(conf.default_wardrobe_options);
  if (!info.default_story_wardrobe) info.default_story_wardrobe = &MakeShopForSingleDress(info.default_dress->id);
}

const WardrobeCharacters::Info& WardrobeCharacters::GetInfo(std::uint32_t character_id) const {
  const auto found = character2info.find(HasWardrobe(character_id) ? character_id : MAIN_CHARACTER);
  if (found == character2info.end()) throw Error("Character " + std::to_string(character_id) + " has no wardrobe");
  return found->second;
}

const WardrobeCharacters::Info& WardrobeCharacters::GetInfoForDress(std::uint32_t dress_id) const {
  const auto found = dress2info.find(dress_id);
  return found == dress2info.end() ? GetInfo(MAIN_CHARACTER) : *found->second;
}

const ConfShopClothing& WardrobeCharacters::MakeShopForSingleDress(std::uint32_t dress_id) {
  const std::uint32_t character_id = GetInfoForDress(dress_id).character_id;
  ConfShopClothing& shop = single_dress_shops[dress_id];
  shop.id = dress_id;
  shop.items = {MakeDressOffer(character_id, dress_id)};
  return shop;
}

const ConfShopClothing* WardrobeCharacters::TryMakeShopForSingleDress(std::uint32_t dress_id) {
  const bool has_wearer = dress2info.contains(dress_id) || HasWardrobe(MAIN_CHARACTER);
  return has_wearer ? &MakeShopForSingleDress(dress_id) : nullptr;
}

ConfShopItemClothing MakeDressOffer(std::uint32_t character_id, std::uint32_t dress_id) {
  ConfShopItemClothing offer;
  offer.character_id = character_id;
  offer.item.proto_id = dress_id;
  offer.item.amount = 1;
  return offer;
}

}  // namespace game
