// The adapters of all special pieces, one per mechanic, and what a level says about them.
#pragma once

#include <vector>

#include "match3/sim/specifics/specific_colors.h"
#include "match3/sim/specifics/specific_links.h"
#include "match3/sim/specifics/specific_states.h"

namespace game {

class M3Specifics {
 public:
  static const M3SpecificAdapter* GetSpecificsAdapter(M3LevelSpecificsType type);  // null when none
  static bool IsSpecificsForChip(M3LevelSpecificsType type, std::uint32_t chip);
  static bool IsSpecificsForCell(M3LevelSpecificsType type);

  static bool IsBoxWithRing(std::uint32_t chip) { return ring.IsForChip(chip); }
  static bool IsBowknot(std::uint32_t chip) { return bowknot.IsForChip(chip); }
  static bool IsBobbin(std::uint32_t chip) { return bobbin.IsForChip(chip); }
  static bool IsPaintTray(std::uint32_t chip) { return paint_tray.IsForChip(chip); }
  static bool IsCompass(std::uint32_t chip) { return compass.IsForChip(chip); }
  static bool IsUmbrella(std::uint32_t chip) { return umbrella.IsForChip(chip); }
  static bool IsIcebomb(std::uint32_t chip);
  static bool IsCookiesJar(std::uint32_t chip) { return cookies.IsForChip(chip); }
  static bool IsBirds(std::uint32_t chip) { return birds.IsForChip(chip); }
  static bool IsSpawnerChip(std::uint32_t chip) { return spawner.IsForChip(chip); }

  // The level's records of one type, in the level's order.
  static std::vector<const M3ConfLevelSpecifics*> GetListSpecifics(const M3ConfLevel& conf, M3LevelSpecificsType type,
                                                                   std::int32_t field_index);
  static std::vector<const M3ConfLevelSpecifics*> FindSpecifics(const M3ConfLevel& level_conf,
                                                                M3LevelSpecificsType type);
  static std::int32_t CellGetFieldIndex(const M3ConfLevelSpecifics& s) { return M3SpecificAdapter::Get(s, 0); }
  static M3ConfPos CellGetConfPos(const M3ConfLevelSpecifics& s) { return CellGetPos(s); }
  static M3Pos CellGetPos(const M3ConfLevelSpecifics& s) {
    return {M3SpecificAdapter::Get(s, 1), M3SpecificAdapter::Get(s, 2)};
  }

  static const M3SpecificBowknot bowknot;
  static const M3SpecificBobbin bobbin;
  static const M3SpecificPaintTray paint_tray;
  static const M3SpecificBirds birds;
  static const M3SpecificMarker marker;
  static const M3SpecificRing ring;
  static const M3SpecificCompass compass;
  static const M3SpecificUmbrella umbrella;
  static const M3SpecificCat cat;
  static const M3SpecificCookies cookies;
  static const M3SpecificSpawner spawner;
  static const M3SpecificCandyJar candy_jar;
};

}  // namespace game
