// Pieces that are tied to their neighbours: bowknots on a ribbon and bobbins with the thread behind them.
#pragma once

#include "match3/sim/specifics/specific_adapter.h"

namespace game {

// [3] the linked directions.
class M3SpecificBowknot : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::BowknotRibbonLink; }
  bool IsForChip(std::uint32_t chip) const override;

  M3LinkDirection CellGetLinks(const M3ConfLevelSpecifics& s) const;
  bool CellIsConnected(const M3ConfLevelSpecifics& s, M3LinkDirection direction) const;
};

// [3], [4] where the next piece of the thread lies; [5] is 1 when this piece ends the thread.
class M3SpecificBobbin : public M3SpecificAdapter {
 public:
  M3LevelSpecificsType specifics_type() const override { return M3LevelSpecificsType::BobbinLink; }
  bool IsForChip(std::uint32_t chip) const override;

  M3Pos GetLastPos(const M3ConfLevelSpecifics& specifics) const;
  bool IsEnd(const M3ConfLevelSpecifics& specifics) const { return Get(specifics, 5) == 1; }
  bool IsEnd(const M3Field& field, const M3ConfLevelSpecifics& specifics) const;
  bool IsPreEnd(const M3Field& field, const M3ConfLevelSpecifics& specifics) const;

  M3Chip* GetStartChipFor(const M3Field& field, M3Chip* chip) const;  // the head of the thread it belongs to
  M3ChipList GetBodyChipsByStart(const M3Field& field, M3Chip* start_chip) const;  // from the head onwards

  M3Dir GetLastDir(const M3ConfLevelSpecifics& specifics) const;  // towards the next piece
  static M3Dir GetLastDir(M3Pos curr_pos, M3Pos last_pos);

  // Degrees by which a piece's picture is turned.
  static std::int32_t AngleLine(M3Dir dir);
  static std::int32_t AngleTurn(M3Dir dir, bool is_left);
  static std::int32_t GetLastPosAngle(std::uint32_t type, M3Dir dir);

 private:
  M3Chip* PieceAt(const M3Field& field, M3Pos pos) const;  // null where no bobbin piece lies
};

}  // namespace game
