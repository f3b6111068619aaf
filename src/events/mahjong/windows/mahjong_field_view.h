// MahjongFieldView shows one mahjong level after the other. It passes taps on to the level, and shows what the level
// then tells: pairs that meet, boxes that open, tiles that find other places.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "events/fields/sequences.h"
#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/windows/mahjong_tile_view.h"
#include "ui/place.h"

namespace game {

class GvntBase;

class MahjongFieldView final : public Component {
 public:
  using Continuation = MahjongField::Continuation;
  static constexpr float IDLE_AWAITING_TIME = 12, LONGER_IDLE_AWAITING_TIME = 20;

  // The pivot has the banners that show over the field.
  static MahjongFieldView& Create(SceneObject& root, SceneObject& pivot, const GvntBase& gvnt);
  void SetLevel(std::shared_ptr<MahjongField> field);
  void AfterStart();  // its tiles fall, or are there
  Task<void> Congratulate();
  // Dispose ends all animations. Rewards that a removed pair or box still owes are paid at once.
  void Dispose();
  void GiveBackTiles();  // once nobody sees them any more
  void OnDestroyed() override { Dispose(), GiveBackTiles(); }
  void Update() override;

  void UpdateField();  // the level looks how it stands
  void LockInput(bool value);
  void EnableHelps(bool value);
  void OnTutorialStarted() { LeaveIdle({}); }
  void OnUseHint() { LeaveIdle({.increase_time = true}); }
  const std::shared_ptr<MahjongField>& GetField() const { return mahjong_field; }
  MahjongTile* GetMahjongTileByView(const SceneObject& object) const;  // none for anything else

  Event<> OnEnterIdle, OnLeaveIdle;
  Event<> OnPaid;  // nothing is owed for tiles any more

 private:
  void FillTable();
  void CreateTiles();
  SceneObject& LayerOf(const MahjongTile& tile) const;
  void Listen();
  void UpdateTiles();
  MahjongTileView& FindTileView(const MahjongTile& tile) const;
  SceneObject& EffectsLayer() const { return Place(Owner())["levels/effects"]; }

  void OnMerged(MahjongTile& tile_1, MahjongTile& tile_2);
  void OnReward(std::vector<MahjongTile*> tiles, const Continuation& on_complete);
  void OnShuffle(const Continuation& on_complete, bool with_repartition);
  Task<void> ShowLevel();
  Task<void> PlayPair(MahjongTileView& one, MahjongTileView& other);
  Task<void> PlayReward(std::vector<MahjongTile*> tiles);
  Task<void> PlayMerge(MahjongTileView& one, MahjongTileView& other);
  Task<void> PlayBox(MahjongTileView& box);
  Task<void> PlayShuffle(Continuation on_complete, bool with_repartition);
  Task<void> FlyToPartner(MahjongTileView& chip, Vec3 middle, float side);
  Task<void> WaitForBanner();  // until no pair flies, either
  void MoveAll(const std::function<Vec3(const MahjongTileView&)>& destination);
  void PayAll();
  void LogField(const std::string& action) const;
  struct AfterIdle {
    bool start_awaiting = false;  // the next idle time begins
    bool increase_time = false;
  };
  void LeaveIdle(AfterIdle then);

  std::shared_ptr<MahjongField> mahjong_field;
  const GvntBase* base_gvnt = nullptr;
  Place pivot;
  Ref<Animator> banner;
  std::vector<std::unique_ptr<MahjongTileView>> tile_views;
  std::vector<Subscription> handlers;
  std::vector<Continuation> owed;  // rewards whose tiles are still seen to go
  std::unique_ptr<Sequences> sequences;
  int merge_lock_stack = 0;  // pairs and boxes on their way
  bool is_locked = false;
  bool helps_is_available = true;
  float idle_time = IDLE_AWAITING_TIME, idle_left = 0;  // seconds; 0: nobody waits
};

}  // namespace game
