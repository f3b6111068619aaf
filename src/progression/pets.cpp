/*
 * Keeps the pets' names in a saved list and puts them into texts. ChangeName adds a row if the pet
 * is not open yet, and otherwise renames it in place. ApplyPetNames is static and reaches the list
 * through G, so outside of a game it falls back to default names.
 */
#include "progression/pets.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "core/text/text.h"
#include "engine/canvas/label.h"
#include "records/progression/rewards.h"
#include "records/save/state.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

// The translators' markup frames every text, and would keep a name from being found inside of another.
std::string WithoutDebugMarks(std::string name) {
  // Repeats until a pass removes nothing, since the marks may be nested. A name framed by U+2060
  // outside and U+200B inside loses the outer pair in the first pass and the inner one in the
  // second.
  for (std::size_t size = 0; std::exchange(size, name.size()) != name.size();) {
    for (const std::string_view mark : {"\u200B", "\u2060"}) {
      if (name.starts_with(mark)) name.erase(0, mark.size());
      if (name.ends_with(mark)) name.erase(name.size() - mark.size());
    }
  }
  return name;
}

}  // namespace

bool Pets::IsOpen(std::uint32_t proto_id) const {
  return std::ranges::any_of(
      list, [&](const DataPet& pet) { return pet.id == proto_id && pet.status == EnumPetStatus::Open; });
}

std::string Pets::GetName(std::uint32_t proto_id) const {
  const auto pet = std::ranges::find(list, proto_id, &DataPet::id);
  return pet == list.end() ? "" : pet->name;
}

void Pets::AddPet(std::uint32_t proto_id, std::string name) {
  DataPet& pet = list.emplace_back();
  pet.id = proto_id;
  pet.name = std::move(name);
  pet.status = EnumPetStatus::Open;
}

void Pets::ChangeName(std::uint32_t proto_id, const std::string& name) {
  if (!IsOpen(proto_id)) return AddPet(proto_id, name);
  for (DataPet& pet : list)
    if (pet.id == proto_id) pet.name = name;
}

// A pet may bear the name that the texts have for another. So all of them are found before the first is put in.
std::string Pets::ApplyPetNames(Configs* configs, std::string text) {
  if (!configs) return text;
  // The closing mark keeps number 1 from matching inside number 10.
  const auto place_of = [](std::size_t pet) { return "\x01" + std::to_string(pet) + "\x01"; };
  std::vector<std::string> names;
  for (const std::uint32_t proto_id : SettingsOf<ConfPets>(*configs, "@pets").pets) {
    const auto* const character = configs->Find<ProtoCharacter>(proto_id);
    if (!character) continue;
    const std::string given = G::InGame() ? G::self->pets->GetName(proto_id) : "";
    const std::string in_texts = L::DEBUG() ? WithoutDebugMarks(character->dialog_name()) : character->dialog_name();
    // The number is the index that the name gets in the push below. A pet without a character is
    // skipped before this and uses up no number.
    text = ReplaceAll(text, in_texts, place_of(names.size()));
    // Only the player's own name goes through Label::Literal; a default name is put in as it
    // stands.
    names.push_back(given.empty() ? character->default_name() : Label::Literal(given));
  }
  for (std::size_t pet = 0; pet < names.size(); ++pet) text = ReplaceAll(text, place_of(pet), names[pet]);
  return text;
}

void Pets::Load(DataGame& state) {
  list = state.pets;
}

void Pets::Save(DataGame& state) {
  state.pets = list;
}

}  // namespace game
