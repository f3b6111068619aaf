// Dealing suits to the tiles of a level: when it begins, and when no move is left.
#include <algorithm>
#include <set>

#include "analytics/game_analytics.h"
#include "core/collections.h"
#include "core/log.h"
#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/mahjong_level_storage.h"
#include "records/events/mahjong_field.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

constexpr int SHUFFLE_TRIES = 6, REPARTITION_TRIES = 21;
constexpr std::int32_t USUAL_SUITS_AMOUNT = 4;

// Both ranges leave out their end, so tiles that merely touch do not meet: for 0, 2 and 2, 2 the
// test 2 < 2 fails.
bool Meet(std::int32_t start, std::int32_t size, std::int32_t other_start, std::int32_t other_size) {
  return start < other_start + other_size && other_start < start + size;
}

}  // namespace

void MahjongField::CreateTiles() {
  // Dropped by hand and not through SetSelected and SetHint: those would raise events on the old
  // tiles, and SetHint would also erase the saved hint that RestoreHint looks for.
  has_active_hint = is_level_complete = false;
  selected = nullptr;
  tiles.clear();
  tiles.reserve(conf.slots.size());
  for (const ConfMahjongSlot& slot : conf.slots) tiles.emplace_back(std::int32_t(tiles.size()), slot);
  // The surroundings are pointers into tiles, so they wait for the last tile; after that the list
  // may neither grow nor be reordered.
  FindSurroundings();
  if (!storage.current_level_has_suits || !RestoreSuits()) Deal();
  UpdateHints();
  RestoreHint();
}

// Tiles never move, so who can be in whose way is found out once.
void MahjongField::FindSurroundings() {
  surroundings.assign(tiles.size(), {});
  for (const MahjongTile& tile : tiles)
    for (const MahjongTile& other : tiles) {
      if (&tile == &other) continue;
      Surroundings& around = surroundings[std::size_t(tile.index)];
      const bool is_in_same_rows = Meet(tile.y(), tile.height(), other.y(), other.height());
      if (other.layer() == tile.layer() && is_in_same_rows) {
        // Only the column just outside the tile is tested. For a tile at x 4, a neighbour at x 2
        // with width 2 reaches column 3 and blocks the left; at x 1 it does not.
        if (Meet(tile.x() - 1, 1, other.x(), other.width())) around.left.push_back(&other);
        if (Meet(tile.x() + tile.width(), 1, other.x(), other.width())) around.right.push_back(&other);
      }
      if (!is_in_same_rows || !Meet(tile.x(), tile.width(), other.x(), other.width())) continue;
      around.same_place.push_back(&other);
      if (other.layer() >= tile.layer() && other.layer() < MAX_LAYER) around.above.push_back(&other);
    }
}

const ConfMahjongSuit* MahjongField::FindSuit(std::int32_t id) const {
  const auto& suits = SettingsOf<ConfMahjong>(configs, "@gvnt/mahjong").common_suits;
  const auto found = std::ranges::find(suits, id, &ConfMahjongSuit::id);
  return found == suits.end() ? nullptr : &*found;
}

// False when the game no longer has one of the suits: the level is dealt anew then.
bool MahjongField::RestoreSuits() {
  for (MahjongTile& tile : tiles) {
    const std::uint16_t id = storage.GetTileSuit(tile.index);
    const ConfMahjongSuit* const suit = id == 0 ? nullptr : FindSuit(id);
    if (id != 0 && !suit) {
      // The tiles before this one have suits already, and FindDealable passes over whatever is not
      // empty.
      for (MahjongTile& restored : tiles) restored.SetEmpty();
      return false;
    }
    if (suit)
      tile.UpdateSuit(*suit);
    else
      tile.SetCardMerged();
  }
  return true;
}

void MahjongField::Deal() {
  ShuffleForPairCards(CreateSuits(), FindSuit(BONUS_SUID_IT), FindSuit(BOX_SUID_IT), false);
  SaveTiles();
  storage.current_level_has_suits = true;
  is_first_start_level = true;
}

// A tile that got no suit is out of play, as it will be when the level is restored.
void MahjongField::SaveTiles() {
  for (MahjongTile& tile : tiles) {
    if (tile.IsEmpty()) tile.SetCardMerged();
    SaveTile(tile);
  }
}

template <class T>
void MahjongField::Mix(std::vector<T>& list) const {
  // The seed stays the same within one try. The mask keeps the number from becoming negative:
  // 0x80000005 turns into 5.
  game::Shuffle(list, std::int32_t(rseed() & 0x7FFFFFFF));
}

std::vector<std::int32_t> MahjongField::GetSuitsRate() const {
  // Several numbers are the pairs of each suit; a single one is how many suits share the pairs.
  // With 20 ordinary slots and 4 suits, 10 pairs become 3, 3, 2, 2.
  if (conf.suits_rate.size() > 1) return conf.suits_rate;
  const std::int32_t suits = conf.suits_rate.empty() ? USUAL_SUITS_AMOUNT : conf.suits_rate.front();
  const std::int32_t pairs = GetEmptySlotAmount() / 2;
  std::vector<std::int32_t> rate;
  for (std::int32_t i = 0; i < suits; ++i) rate.push_back(pairs / suits + (i < pairs % suits ? 1 : 0));
  return rate;
}

MahjongField::Suits MahjongField::CreateSuits() const {
  Suits ordinary, suits;
  for (const ConfMahjongSuit& suit : SettingsOf<ConfMahjong>(configs, "@gvnt/mahjong").common_suits)
    if (!suit.is_bonus && !suit.is_box) ordinary.push_back(&suit);
  // Without this return, i % ordinary.size() below would divide by zero.
  if (ordinary.empty()) return suits;
  Mix(ordinary);
  const std::vector<std::int32_t> rate = GetSuitsRate();
  for (std::size_t i = 0; i < rate.size(); ++i)  // a suit that is missing has another one take its place
    suits.insert(suits.end(), std::size_t(rate[i]), ordinary.at(i % ordinary.size()));
  return suits;
}

// Asking IsFree about Empty tiles turns play round: those not dealt yet are in the way, and those
// with a suit count as gone. So tiles get their suits in an order in which they can be taken.
std::vector<MahjongTile*> MahjongField::FindDealable(const std::function<bool(const MahjongTile&)>& test) {
  std::vector<MahjongTile*> found;
  for (MahjongTile& tile : tiles)
    if (tile.IsEmpty() && test(tile) && IsFree(tile, MahjongState::Empty)) found.push_back(&tile);
  return found;
}

// Despite the name it looks below as well as above. Two tiles of one suit in the same place could
// never be a pair while the upper one covers the lower.
bool MahjongField::TilesAboveNotHaveSuit(const MahjongTile& tile, const ConfMahjongSuit& suit) const {
  return std::ranges::none_of(surroundings[std::size_t(tile.index)].same_place,
                              [&](const MahjongTile* other) { return other->conf_suit == &suit; });
}

bool MahjongField::DealBox(const ConfMahjongSuit* suit) {
  if (!suit) return false;
  auto boxes = FindDealable([](const MahjongTile& tile) { return tile.slot.box; });
  if (boxes.empty()) return false;
  Mix(boxes);
  boxes.front()->UpdateSuit(*suit);
  return true;
}

bool MahjongField::DealBonus(const ConfMahjongSuit* suit) {
  if (!suit) return false;
  auto bonuses = FindDealable([](const MahjongTile& tile) { return tile.slot.bonus; });
  if (bonuses.size() < 2) return false;
  Mix(bonuses);
  bonuses[0]->UpdateSuit(*suit);
  bonuses[1]->UpdateSuit(*suit);
  return true;
}

// DealPair always takes one of the two tiles from the highest layer that can be reached, so that no tower is left for
// the end.
bool MahjongField::DealPair(const ConfMahjongSuit& suit, bool repartition_mode) {
  auto candidates = FindDealable([&](const MahjongTile& tile) {
    // An ordinary deal keeps the bonus slots for DealBonus. In repartition_mode the bonuses are
    // among the suits, so any slot but a box's will do.
    return !tile.slot.box && (repartition_mode || !tile.slot.bonus) && TilesAboveNotHaveSuit(tile, suit);
  });
  if (candidates.size() < 2) return false;
  Mix(candidates);
  // All candidates are free at this moment, so neither tile has to wait for the other. Of equally
  // high ones max_element takes the first, which Mix has made a random one. The second is the
  // front of the list, or its neighbour when the front is taken.
  MahjongTile& first = **std::ranges::max_element(candidates, {}, &MahjongTile::layer);
  MahjongTile& second = *candidates[&first == candidates.front() ? 1 : 0];
  first.UpdateSuit(suit);
  second.UpdateSuit(suit);
  return true;
}

// Each pair is free once those dealt before it are gone: that is the way to solve the level.
void MahjongField::ShuffleForPairCards(Suits suits, const ConfMahjongSuit* bonus_suit, const ConfMahjongSuit* box_suit,
                                       bool repartition_mode) {
  Mix(suits);
  std::size_t dealt = 0;
  while (true) {
    if (DealBox(box_suit) || DealBonus(bonus_suit)) continue;  // the last ones lie below all pairs
    // A suit that finds no two places ends the loop without being counted, so DealLeftovers begins
    // with that very suit.
    if (dealt == suits.size() || !DealPair(*suits[dealt], repartition_mode)) break;
    ++dealt;
  }
  if (DealLeftovers(suits, dealt, bonus_suit, box_suit)) Log::Info("Bad level for shuffle " + conf.strid);
}

bool MahjongField::DealLeftovers(const Suits& suits, std::size_t dealt, const ConfMahjongSuit* bonus_suit,
                                 const ConfMahjongSuit* box_suit) {
  bool were_any = false;
  std::vector<MahjongTile*> empty;
  for (MahjongTile& tile : tiles) {
    if (!tile.IsEmpty()) continue;
    const ConfMahjongSuit* const own = tile.slot.box ? box_suit : tile.slot.bonus ? bonus_suit : nullptr;
    were_any = were_any || own || !suits.empty();
    if (own)
      tile.UpdateSuit(*own);
    else
      empty.push_back(&tile);
  }
  // Nobody asks here whether the tiles are free. With 5 empty tiles and 2 suits left, 4 tiles get
  // a suit and the fifth stays empty, until SaveTiles marks it as merged.
  for (std::size_t i = 0; i + 1 < empty.size() && dealt < suits.size(); i += 2, ++dealt)
    for (MahjongTile* tile : {empty[i], empty[i + 1]}) tile->UpdateSuit(*suits[dealt]);
  return were_any;
}

bool MahjongField::CheckForShuffle() {
  if (!NoMovies()) return false;
  // The listener may hold this until its animation ends; the weak pointer does not keep the field
  // alive for that long.
  const auto update = [field = weak_from_this()] {
    if (const auto alive = field.lock()) alive->Update();
  };
  if (TryShuffle()) {
    OnShuffle(update);
    return true;
  }
  if (TryShuffleReparation()) {
    OnShuffleRepartition(update);
    return true;
  }
  return false;
}

bool MahjongField::TryShuffle() {
  for (int tries = 0; NoMovies() && tries < SHUFFLE_TRIES; ++tries) {
    Shuffle();
    // NoMovies reads available_hints, so without this the loop would judge the old places.
    UpdateHints();
  }
  return !NoMovies();
}

bool MahjongField::TryShuffleReparation() {
  for (int tries = 0; NoMovies() && tries < REPARTITION_TRIES; ++tries) {
    ShuffleRepartition();
    UpdateHints();
  }
  if (NoMovies()) Log::Error("Can't Shuffle and Reparation Mahjong level " + std::to_string(conf.id));
  return !NoMovies();
}

void MahjongField::StartNextTry() {
  SetHint(nullptr);
  SetSelected(nullptr);
  ++storage.current_level_rseed;
}

void MahjongField::Shuffle() {
  StartNextTry();
  ShuffleForPairCards(ResetActiveTiles(false), nullptr, nullptr, false);
  SaveTiles();
}

// Takes the suits off the tiles in play and answers one for each pair. A tile without a partner gets one back.
MahjongField::Suits MahjongField::ResetActiveTiles(bool with_bonuses) {
  Suits pairs, without_partner;
  for (MahjongTile& tile : tiles) {
    if (!tile.IsActive() || tile.is_box || (tile.is_bonus && !with_bonuses)) continue;
    // The list holds suits seen an odd number of times so far: of three equal tiles the second
    // completes a pair and the third waits again.
    if (std::erase(without_partner, tile.conf_suit) > 0)
      pairs.push_back(tile.conf_suit);
    else
      without_partner.push_back(tile.conf_suit);
    tile.SetEmpty();
  }
  for (const ConfMahjongSuit* suit : without_partner) {
    GameAnalytics::DiagnosticMessage("gvnt/mahjong/ResetActiveTiles");
    pairs.push_back(suit);
    const auto merged = std::ranges::find_if(tiles, [](auto& tile) { return tile.IsMerged() && !tile.slot.box; });
    if (merged != tiles.end()) merged->SetFixed();
  }
  return pairs;
}

// ShuffleRepartition moves the tiles that are left down to the lowest layers. Boxes stay where they are.
void MahjongField::ShuffleRepartition() {
  StartNextTry();
  const Suits pairs = ResetActiveTiles(true);
  std::int32_t places = 0;
  for (MahjongTile& tile : tiles) {
    if (tile.is_box) continue;
    // Merged places are emptied too, so that low ones already cleared can be used again.
    tile.SetEmpty();
    ++places;
  }
  // Two places are kept for each pair: with 10 places and 3 pairs, the amount is 4.
  SetMergedStatusForUpperLayers(places - 2 * std::int32_t(pairs.size()));
  ShuffleForPairCards(pairs, nullptr, nullptr, true);
  SaveTiles();
}

void MahjongField::SetMergedStatusForUpperLayers(std::int32_t amount) {
  std::set<std::int32_t, std::greater<>> layers;
  for (const MahjongTile& tile : tiles)
    if (tile.layer() > 0) layers.insert(tile.layer());
  for (const std::int32_t layer : layers) {
    std::vector<MahjongTile*> in_layer;
    for (MahjongTile& tile : tiles)
      if (tile.layer() == layer && !tile.slot.box) in_layer.push_back(&tile);
    // Mix matters in the layer that is taken only in part. For an amount of 4 and layers of 3
    // tiles, the top one goes whole and the next loses one tile at random.
    Mix(in_layer);
    for (MahjongTile* tile : in_layer)
      if (amount-- > 0) tile->SetCardMerged();
  }
}

}  // namespace game
