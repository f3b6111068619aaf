/*
 * Joins the fixed slot of a tile with its changing suit and state; the setters change state, suit
 * and flags together so that they agree.
 */
#include "events/mahjong/mahjong_tile.h"

#include "records/events/mahjong_field.h"

namespace game {

MahjongTile::MahjongTile(std::int32_t index, const ConfMahjongSlot& slot)
    : index(index), slot(slot), is_box(slot.box) {}

std::int32_t MahjongTile::x() const {
  return slot.x;
}

std::int32_t MahjongTile::y() const {
  return slot.y;
}

std::int32_t MahjongTile::layer() const {
  return slot.layer;
}

// Goes by the slot and not by is_box, so the size stays the same whatever suit the tile gets.
std::int32_t MahjongTile::width() const {
  return slot.box ? 4 : 2;
}

// The far edges are outside: an ordinary tile at x 4 covers 4 and 5, but not 6.
bool MahjongTile::Contains(std::int32_t x, std::int32_t y) const {
  return x >= slot.x && x < slot.x + width() && y >= slot.y && y < slot.y + height();
}

std::uint16_t MahjongTile::GetSuitId() const {
  return conf_suit ? std::uint16_t(conf_suit->id) : 0;
}

std::string MahjongTile::GetIndex() const {
  return std::to_string(slot.x) + "_" + std::to_string(slot.y);
}

void MahjongTile::UpdateSuit(const ConfMahjongSuit& suit) {
  // Keeps the address, so the suit record must outlive its use here.
  conf_suit = &suit;
  is_bonus = suit.is_bonus;
  is_box = suit.is_box;
  state = MahjongState::Active;
}

void MahjongTile::SetEmpty() {
  conf_suit = nullptr;
  is_bonus = is_box = false;
  state = MahjongState::Empty;
}

void MahjongTile::SetCardMerged() {
  conf_suit = nullptr;
  state = MahjongState::Merged;
}

void MahjongTile::SetFixed() {
  SetEmpty();
  mark_repair = true;
}

}  // namespace game
