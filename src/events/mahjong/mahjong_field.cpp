/*
 * Runs the play on one level: it decides which tiles can be taken, turns touches into merged pairs
 * and opened boxes, lights hints and pays rewards. OnSelect changes and saves the tiles at once
 * and then raises an event; its listener shows the change, runs the continuation if it got one,
 * and calls Update. Update ends the level, or has the tiles shuffled when available_hints is
 * empty, so UpdateHints has to follow every change of the tiles. CreateTiles comes before any
 * play, and SetTurnsLogic before the first pair is tried, as turns_logic starts out null.
 */
#include "events/mahjong/mahjong_field.h"

#include <algorithm>
#include <tuple>

#include "core/log.h"
#include "core/text/format.h"
#include "engine/device/preferences.h"
#include "events/mahjong/mahjong_level_storage.h"
#include "events/mahjong/mahjong_turns.h"
#include "records/events/mahjong_field.h"

namespace game {
namespace {

constexpr const char* LIT_HINT = "mahjong_lit_hint";  // among the preferences: the id of its level

// Boxes first, then bonuses, then the suits by their numbers; each from the top.
auto HintOrder(const MahjongHint& hint) {
  // Tuples compare from the left, so a bonus (1, 0, ...) precedes suit 1 (2, 1, ...), wherever
  // they lie. ActivateNewHint lights the first.
  const MahjongTile &one = *hint.tile_1, &other = *hint.tile_2;
  const int kind = one.is_box ? 0 : one.is_bonus ? 1 : 2;
  return std::tuple(kind, kind == 2 ? one.GetSuitId() : 0, one.y(), one.x(), other.y(), other.x());
}

}  // namespace

MahjongField::MahjongField(Configs& configs, const ConfMahjongField& conf, IMahjongLevelStorage& storage,
                           std::string level_title, bool has_level_reward)
    : conf(conf),
      level_title(std::move(level_title)),
      has_level_reward(has_level_reward),
      configs(configs),
      storage(storage) {}

EnumMahjongFieldTag MahjongField::tag() const {
  return storage.tag();
}

std::uint32_t MahjongField::rseed() const {
  return storage.current_level_rseed;
}

std::int32_t MahjongField::GetFieldMinX() const {
  return conf.slots.empty() ? 0 : std::ranges::min(conf.slots, {}, &ConfMahjongSlot::x).x;
}

std::int32_t MahjongField::GetFieldMaxY() const {
  return conf.slots.empty() ? 0 : std::ranges::max(conf.slots, {}, &ConfMahjongSlot::y).y;
}

std::int32_t MahjongField::GetEmptySlotAmount() const {
  return std::int32_t(std::ranges::count_if(conf.slots, [](auto& slot) { return !slot.bonus && !slot.box; }));
}

// One side must be open along its whole height: of two half neighbours on the left, either one
// blocks it. In a row of three the middle tile is free as soon as one end leaves the given state.
bool MahjongField::IsFree(const MahjongTile& tile, MahjongState state) const {
  const auto is_open = [state](const std::vector<const MahjongTile*>& others) {
    return std::ranges::none_of(others, [state](const MahjongTile* other) { return other->state == state; });
  };
  const Surroundings& around = surroundings[std::size_t(tile.index)];
  return (is_open(around.left) || is_open(around.right)) && is_open(around.above);
}

bool MahjongField::IsPair(const MahjongTile& tile_1, const MahjongTile& tile_2) const {
  return &tile_1 != &tile_2 && tile_1.GetSuitId() == tile_2.GetSuitId() && IsFree(tile_1, MahjongState::Active) &&
         IsFree(tile_2, MahjongState::Active);
}

void MahjongField::OnSelect(MahjongTile& tile) {
  if (is_dropped || !tile.IsActive()) return;
  if (tile.is_box) {
    if (IsActiveHintFor(&tile, nullptr)) SetHint(nullptr);
    SetSelected(nullptr);
    tile.OnSelect(true);
    GainBox(tile);
  } else if (selected == &tile) {
    if (!tutorial_mode) SetSelected(nullptr);
  } else if (selected && IsPair(*selected, tile)) {
    // Asked before anything changes, so a refusal costs the player only the selection.
    if (!CanMakeTurn()) return SetSelected(nullptr);
    if (IsActiveHintFor(selected, &tile)) SetHint(nullptr);
    // Cleared before Merge, whose listeners may call Update and shuffle the tiles. The first tile
    // hears no OnSelect(false).
    MahjongTile& first = *std::exchange(selected, nullptr);
    tile.OnSelect(true);
    Merge(first, tile);
  } else {
    MahjongTile* const former = selected;
    SetSelected(&tile);
    if (former) former->OnMistake();
  }
}

// A selected tile shows that it is selected, not that it is hinted at.
void MahjongField::SetSelected(MahjongTile* tile) {
  if (selected) {
    // The tile is still part of the hint, so its light comes back when the selection leaves it.
    if (IsActiveHintFor(selected, nullptr)) selected->OnHint(true);
    selected->OnSelect(false);
  }
  selected = tile;
  if (!tile) return;
  if (IsActiveHintFor(tile, nullptr)) tile->OnHint(false);
  tile->OnSelect(true);
}

void MahjongField::UpdateHints() {
  available_hints.clear();
  std::vector<MahjongTile*> free;
  for (MahjongTile& tile : tiles)
    if (tile.IsActive() && IsFree(tile, MahjongState::Active)) free.push_back(&tile);
  // Each two are taken once, with a before b: three free tiles of one suit give three hints.
  for (std::size_t a = 0; a < free.size(); ++a) {
    if (free[a]->is_box) available_hints.push_back({free[a], free[a]});
    for (std::size_t b = a + 1; b < free.size(); ++b)
      if (!free[a]->is_box && free[a]->conf_suit == free[b]->conf_suit) available_hints.push_back({free[a], free[b]});
  }
  std::ranges::sort(available_hints, {}, HintOrder);
}

void MahjongField::SetHint(const MahjongHint* hint) {
  if (std::exchange(has_active_hint, hint != nullptr))
    for (MahjongTile* tile : {active_hint.tile_1, active_hint.tile_2}) tile->OnHint(false);
  // Copied, because the hint may be an element of available_hints, which the next UpdateHints
  // clears.
  active_hint = hint ? *hint : MahjongHint{};
  UpdateHint();
  // One key serves all levels, so a hint lit in another level replaces this one; 0 stands for
  // none.
  Preferences::Get().SetInt(LIT_HINT, hint ? std::int32_t(conf.id) : 0);
}

// The player has paid for the hint, and may leave the game before its pair is taken.
void MahjongField::RestoreHint() {
  // Only the level's id was kept, so the first of the present moves is lit.
  if (Preferences::Get().GetInt(LIT_HINT) == std::int32_t(conf.id)) ActivateNewHint();
}

void MahjongField::UpdateHint() {
  if (has_active_hint)
    for (MahjongTile* tile : {active_hint.tile_1, active_hint.tile_2}) tile->OnHint(true);
}

bool MahjongField::IsActiveHintFor(const MahjongTile* tile_1, const MahjongTile* tile_2) const {
  return has_active_hint && ((tile_1 && active_hint.Contains(tile_1)) || (tile_2 && active_hint.Contains(tile_2)));
}

void MahjongField::ActivateNewHint() {
  SetHint(nullptr);
  SetSelected(nullptr);
  if (CanActivateHint()) SetHint(&available_hints.front());
}

bool MahjongField::CanMakeTurn() {
  if (turns_logic->CanMakeTurn()) return true;
  OnNotEnoughTurns();
  return false;
}

// Merge counts at once how many pairs went before this one: what a bonus pays depends on that.
void MahjongField::Merge(MahjongTile& tile_1, MahjongTile& tile_2) {
  const bool is_bonus = tile_1.is_bonus && tile_2.is_bonus;
  for (MahjongTile* tile : {&tile_1, &tile_2}) {
    tile->SetCardMerged();
    SaveTile(*tile);
  }
  turns_logic->MakeTurn();
  UpdateHints();
  if (!is_bonus) return OnMerged(tile_1, tile_2);
  OnBonus(tile_1, tile_2, [this, merged = GetBonusesMergedAmount()] { ApplyBonus(merged); });
}

void MahjongField::GainBox(MahjongTile& tile) {
  // No turn is asked for or spent. The box is merged first so that GetBoxesAmount counts it: the
  // first one gives 1, and ApplyBox pays position 0.
  tile.SetCardMerged();
  SaveTile(tile);
  UpdateHints();
  OnBox(tile, [this, amount = GetBoxesAmount()] { ApplyBox(amount); });
}

// GetBonusesMergedAmount counts by the tiles that are left: a merged tile forgets what it was when the level is
// restored or its tiles change places.
std::int32_t MahjongField::GetBonusesMergedAmount() const {
  return std::int32_t(std::ranges::count(conf.slots, true, &ConfMahjongSlot::bonus) -
                      std::ranges::count_if(tiles, [](auto& tile) { return tile.IsActive() && tile.is_bonus; }));
}

std::int32_t MahjongField::GetBoxesAmount() const {
  return std::int32_t(std::ranges::count_if(tiles, [](auto& tile) { return tile.IsMerged() && tile.is_box; }));
}

void MahjongField::ApplyBonus(std::int32_t merged_amount) {
  // Bonuses go in twos: with 6 bonus slots and 4 bonuses still in play 2 are merged, which gives
  // position 0; the last pair gives 2.
  Pay(OnBonusReceived, conf.tile_bonuses, merged_amount / 2 - 1,
      "{0} bonus usage error: Index {1} was out of range, tile_bonuses = {2} ");
}

void MahjongField::ApplyBox(std::int32_t amount) {
  Pay(OnBoxReceived, conf.tile_boxes, amount - 1,
      "{0} bonus usage error: Index {1} was out of range, tile_boxes = {2} ");
}

void MahjongField::Pay(const Event<std::int32_t>& event, const std::vector<std::int32_t>& rewards,
                       std::int32_t position, const char* complaint) {
  if (position >= 0 && std::size_t(position) < rewards.size()) return event(rewards[std::size_t(position)]);
  Log::ErrorRemote(Format(complaint, {conf.id, position, std::int32_t(rewards.size())})).Forget();
}

void MahjongField::Update() {
  if (is_level_complete || is_dropped) return;
  const auto alive = weak_from_this().lock();  // its sequence goes on to the next level at once
  if (CheckForLevelComplete()) return;
  UpdateHints();
  // After a shuffle OnUpdate is not raised here: the continuation given to the listener calls
  // Update again once the new places have been shown.
  if (!CheckForShuffle()) OnUpdate();
}

bool MahjongField::IsCleared() const {
  return std::ranges::all_of(tiles, &MahjongTile::IsMerged);
}

bool MahjongField::CheckForLevelComplete() {
  // Set before the event, so that an Update called by a listener returns at once.
  is_level_complete = IsCleared();
  if (is_level_complete) OnLevelComplete(has_level_reward);
  return is_level_complete;
}

void MahjongField::SaveTile(const MahjongTile& tile) {
  storage.SetTileSuit(tile.index, tile.GetSuitId());
}

void MahjongField::ResetTiles() {
  storage.ResetTiles();
  // From here on OnSelect and Update do nothing, so a late animation cannot write to the save
  // again.
  is_dropped = true;
}

}  // namespace game
