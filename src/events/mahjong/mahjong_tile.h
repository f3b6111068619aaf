// A tile of a mahjong level: where it lies and what is on it. Places count half tiles; y grows downwards.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

struct ConfMahjongSlot;
struct ConfMahjongSuit;

enum class MahjongState : std::int32_t {
  Empty = 0,  // waits for a suit
  Merged = 1,
  Active = 2,
};

class MahjongTile {
 public:
  MahjongTile(std::int32_t index, const ConfMahjongSlot& slot);

  std::int32_t x() const;
  std::int32_t y() const;
  std::int32_t layer() const;
  std::int32_t width() const;
  std::int32_t height() const { return width(); }
  bool Contains(std::int32_t x, std::int32_t y) const;

  bool IsEmpty() const { return state == MahjongState::Empty; }
  bool IsActive() const { return state == MahjongState::Active; }
  bool IsMerged() const { return state == MahjongState::Merged; }
  std::uint16_t GetSuitId() const;  // 0 for none
  std::string GetIndex() const;     // "x_y"

  void UpdateSuit(const ConfMahjongSuit& suit);
  void SetEmpty();
  void SetCardMerged();  // still knows whether it was a bonus or a box
  void SetFixed();       // back from among the merged, as the partner of a tile that has none

  Event<bool> OnSelect, OnHint;
  Event<> OnMistake;  // the next one was no partner for it

  const std::int32_t index;
  const ConfMahjongSlot& slot;
  bool is_box;
  bool is_bonus = false;
  bool mark_repair = false;  // until the view has shown it again
  MahjongState state = MahjongState::Empty;
  const ConfMahjongSuit* conf_suit = nullptr;  // only while it is active
};

}  // namespace game
