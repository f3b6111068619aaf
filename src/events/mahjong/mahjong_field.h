// MahjongField is one level of mahjong. Free tiles of one suit go in pairs, each for a turn; boxes are free. The deal
// makes sure that a level can be solved, and when no move is left the tiles get other places.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "events/mahjong/mahjong_tile.h"
#include "records/events/mahjong_field_enums.h"

namespace game {

class Configs;
class IMahjongFieldTurnsLogic;
class IMahjongLevelStorage;
struct ConfMahjongField;

// A possible move: two tiles, or the same box twice.
struct MahjongHint {
  bool Contains(const MahjongTile* tile) const { return tile == tile_1 || tile == tile_2; }
  bool Contains(const MahjongTile* tile_a, const MahjongTile* tile_b) const {
    return Contains(tile_a) && Contains(tile_b);
  }
  MahjongTile *tile_1, *tile_2;
};

// IHintable is the level as the button that sells hints knows it.
class IHintable {
 public:
  virtual ~IHintable() = default;
  virtual void ActivateNewHint() = 0;
  virtual bool CanActivateHint() const = 0;

  Event<> OnUpdate;  // its moves may have changed
};

class MahjongField final : public IHintable, public std::enable_shared_from_this<MahjongField> {
 public:
  using Continuation = std::function<void()>;  // whoever shows the change calls it when that has been seen
  using Suits = std::vector<const ConfMahjongSuit*>;

  static constexpr std::int32_t BONUS_SUID_IT = 1001, BOX_SUID_IT = 1002;
  static constexpr std::int32_t MAX_LAYER = 10;  // what lies as high or higher covers nothing

  MahjongField(Configs& configs, const ConfMahjongField& conf, IMahjongLevelStorage& storage, std::string level_title,
               bool has_level_reward);
  void CreateTiles();  // as they were saved, or dealt anew

  std::vector<MahjongTile>& GetTiles() { return tiles; }
  std::int32_t GetFieldMinX() const;
  std::int32_t GetFieldMaxY() const;
  std::int32_t GetEmptySlotAmount() const;  // neither for bonuses nor for boxes
  EnumMahjongFieldTag tag() const;
  std::uint32_t rseed() const;

  // IsFree tells whether nothing in that state lies on the tile, or beside it on both sides.
  bool IsFree(const MahjongTile& tile, MahjongState state) const;
  bool IsPair(const MahjongTile& tile_1, const MahjongTile& tile_2) const;

  void OnSelect(MahjongTile& tile);  // a free tile was touched
  void SetSelected(MahjongTile* tile);
  const MahjongTile* GetSelected() const { return selected; }

  void UpdateHints();
  void SetHint(const MahjongHint* hint);
  void UpdateHint();   // lights it up again
  void RestoreHint();  // that was lit when the game was left
  bool IsActiveHintFor(const MahjongTile* tile_1, const MahjongTile* tile_2) const;
  void ActivateNewHint() override;
  bool CanActivateHint() const override { return !has_active_hint && !NoMovies(); }
  bool NoMovies() const { return available_hints.empty(); }  // no moves

  // Call it when a change has been shown: it ends the level, or finds a way on where there is none.
  void Update();
  std::int32_t GetBonusesMergedAmount() const;
  std::int32_t GetBoxesAmount() const;                        // those that were opened
  bool IsCleared() const;                                     // no tile is left
  bool IsLevelComplete() const { return is_level_complete; }  // and that has been shown
  void ResetTiles();  // the save forgets them, and nobody plays this level any more

  void SetTurnsLogic(IMahjongFieldTurnsLogic* logic) { turns_logic = logic; }
  void SetTutorialMode(bool is_on) { tutorial_mode = is_on; }

  Event<MahjongTile&, MahjongTile&> OnMerged;
  Event<MahjongTile&, const Continuation&> OnBox;
  Event<MahjongTile&, MahjongTile&, const Continuation&> OnBonus;
  Event<> OnNotEnoughTurns;
  Event<bool> OnLevelComplete;                         // whether the level has a reward
  Event<std::int32_t> OnBonusReceived, OnBoxReceived;  // the place of the reward among those of the sequence
  Event<const Continuation&> OnShuffle, OnShuffleRepartition;

  const ConfMahjongField& conf;
  const std::string level_title;
  const bool has_level_reward;
  bool is_bonus_level = false;
  bool is_first_start_level = false;  // just dealt, and not seen yet
  std::vector<MahjongHint> available_hints;

 private:
  // The tiles that can be in a tile's way.
  struct Surroundings {
    std::vector<const MahjongTile*> left, right, above;
    std::vector<const MahjongTile*> same_place;  // above or below
  };
  void FindSurroundings();

  const ConfMahjongSuit* FindSuit(std::int32_t id) const;
  bool RestoreSuits();
  void Deal();
  Suits CreateSuits() const;  // one for each pair
  std::vector<std::int32_t> GetSuitsRate() const;
  template <class T>
  void Mix(std::vector<T>& list) const;  // by the level's seed
  std::vector<MahjongTile*> FindDealable(const std::function<bool(const MahjongTile&)>& test);
  bool TilesAboveNotHaveSuit(const MahjongTile& tile, const ConfMahjongSuit& suit) const;
  bool DealBox(const ConfMahjongSuit* suit);
  bool DealBonus(const ConfMahjongSuit* suit);
  bool DealPair(const ConfMahjongSuit& suit, bool repartition_mode);
  void ShuffleForPairCards(Suits suits, const ConfMahjongSuit* bonus_suit, const ConfMahjongSuit* box_suit,
                           bool repartition_mode);
  bool DealLeftovers(const Suits& suits, std::size_t dealt, const ConfMahjongSuit* bonus_suit,
                     const ConfMahjongSuit* box_suit);

  bool CheckForShuffle();
  bool TryShuffle();
  bool TryShuffleReparation();
  void Shuffle();
  void ShuffleRepartition();
  void StartNextTry();
  Suits ResetActiveTiles(bool with_bonuses);
  void SetMergedStatusForUpperLayers(std::int32_t amount);

  bool CheckForLevelComplete();
  bool CanMakeTurn();
  void Merge(MahjongTile& tile_1, MahjongTile& tile_2);
  void GainBox(MahjongTile& tile);
  void ApplyBonus(std::int32_t merged_amount);
  void ApplyBox(std::int32_t amount);
  void Pay(const Event<std::int32_t>& event, const std::vector<std::int32_t>& rewards, std::int32_t position,
           const char* complaint);
  void SaveTile(const MahjongTile& tile);
  void SaveTiles();

  Configs& configs;
  IMahjongLevelStorage& storage;
  std::vector<MahjongTile> tiles;
  std::vector<Surroundings> surroundings;  // by tile
  MahjongHint active_hint{};
  bool has_active_hint = false;
  MahjongTile* selected = nullptr;
  bool is_level_complete = false;
  bool is_dropped = false;
  bool tutorial_mode = false;
  IMahjongFieldTurnsLogic* turns_logic = nullptr;
};

}  // namespace game
