#include "match3/sim/specifics/specifics.h"

namespace game {

const M3SpecificBowknot M3Specifics::bowknot;
const M3SpecificBobbin M3Specifics::bobbin;
const M3SpecificPaintTray M3Specifics::paint_tray;
const M3SpecificBirds M3Specifics::birds;
const M3SpecificMarker M3Specifics::marker;
const M3SpecificRing M3Specifics::ring;
const M3SpecificCompass M3Specifics::compass;
const M3SpecificUmbrella M3Specifics::umbrella;
const M3SpecificCat M3Specifics::cat;
const M3SpecificCookies M3Specifics::cookies;
const M3SpecificSpawner M3Specifics::spawner;
const M3SpecificCandyJar M3Specifics::candy_jar;

// The markers' adapter is missing here: it is used by name alone.
const M3SpecificAdapter* M3Specifics::GetSpecificsAdapter(M3LevelSpecificsType type) {
  for (const M3SpecificAdapter* adapter : std::initializer_list<const M3SpecificAdapter*>{
           &spawner, &paint_tray, &ring, &bowknot, &compass, &cat, &cookies, &birds, &bobbin, &umbrella, &candy_jar})
    if (adapter->CheckType(type)) return adapter;
  return nullptr;
}

bool M3Specifics::IsSpecificsForChip(M3LevelSpecificsType type, std::uint32_t chip) {
  const M3SpecificAdapter* adapter = GetSpecificsAdapter(type);
  return !adapter || adapter->IsForChip(chip);
}

bool M3Specifics::IsSpecificsForCell(M3LevelSpecificsType type) {
  const M3SpecificAdapter* adapter = GetSpecificsAdapter(type);
  return adapter && adapter->IsForCell();
}

bool M3Specifics::IsIcebomb(std::uint32_t chip) {
  switch (static_cast<M3Chips>(chip)) {
    case M3Chips::icebomb1_blue:
    case M3Chips::icebomb1_cyan:
    case M3Chips::icebomb1_green:
    case M3Chips::icebomb1_pink:
    case M3Chips::icebomb1_red:
    case M3Chips::icebomb1_yellow:
    case M3Chips::icebomb2_blue:
    case M3Chips::icebomb2_cyan:
    case M3Chips::icebomb2_green:
    case M3Chips::icebomb2_pink:
    case M3Chips::icebomb2_red:
    case M3Chips::icebomb2_yellow: return true;
    default: return false;
  }
}

std::vector<const M3ConfLevelSpecifics*> M3Specifics::GetListSpecifics(const M3ConfLevel& conf,
                                                                       M3LevelSpecificsType type,
                                                                       std::int32_t field_index) {
  std::vector<const M3ConfLevelSpecifics*> found = FindSpecifics(conf, type);
  std::erase_if(found, [&](const M3ConfLevelSpecifics* s) { return CellGetFieldIndex(*s) != field_index; });
  return found;
}

std::vector<const M3ConfLevelSpecifics*> M3Specifics::FindSpecifics(const M3ConfLevel& level_conf,
                                                                    M3LevelSpecificsType type) {
  std::vector<const M3ConfLevelSpecifics*> found;
  for (const M3ConfLevelSpecifics& s : level_conf.specifics)
    if (s.type == type) found.push_back(&s);
  return found;
}

}  // namespace game
