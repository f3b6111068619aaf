// The start boosters that the player may take along into a level.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/animator.h"
#include "engine/button.h"
#include "engine/component.h"
#include "engine/engine_ns.h"
#include "engine/image.h"
#include "engine/task.h"
#include "match3/sim/booster.h"
#include "script/task_manager.h"

namespace game {

class InfinityStock;
class M3Boosters;
class M3GameSession;

// One booster: whether the player has it, and takes it along. Endless, lent and burning ones always come along and cost
// nothing.
class UIBoosterItem final : public Component {
 public:
  static constexpr std::uint32_t MIN_FLASHING_LEVEL = 15;

  void Init(const M3GameSession& game, M3Boosters& boosters, std::uint32_t id, const InfinityStock* infinity_stock);
  void UpdateView();
  void SetSelection(bool selected);
  void Show();
  void Clean();

  M3Booster GetBooster() const;
  bool IsLocked() const;
  bool IsInfinity() const;
  bool IsTemporary() const;
  bool IsBurning() const { return GetAmountBurning() > 0; }
  bool IsSimple() const { return !IsInfinity() && !IsTemporary() && !IsBurning(); }  // paid from the player's stock
  bool IsSelected() const { return is_selected || !IsSimple(); }
  bool CanSelect() const;
  bool CanBuy() const;

  std::uint32_t id = 0;
  std::uint32_t burning_id = 0;  // its free copy for this level, else the booster itself

 private:
  bool IsInfinityAtLevel() const;
  std::int64_t GetAmountBurning() const;
  void InitIcon();
  void ShowCounter(const M3Booster& booster, bool is_free);
  void OnInteractiveToggle(bool is_on);
  static Task<void> DoFlashAnim(Ref<Animator> animator);

  M3Boosters* boosters = nullptr;
  const InfinityStock* infinity_stock = nullptr;
  std::uint32_t level_id = 0;
  bool is_selected = false;
  Ref<Toggle> toggle;
  Ref<Animator> booster_slot_animator;
  Routine flashing;
};

class UIHorizontalBoosters {
 public:
  static constexpr int COUNT_START_BOOSTERS = 3;

  explicit UIHorizontalBoosters(SceneObject& panel);

  void ShowBoosters(const M3GameSession& game, M3Boosters& boosters, const InfinityStock* infinity_stock);
  void Tick() { script.Tick(); }
  void Update();
  std::vector<std::uint32_t> GetSelectedItems() const;        // as the level takes them
  std::vector<std::uint32_t> GetSelectedSimpleItems() const;  // those that cost the player something
  void Activate(const M3Booster& booster);
  void ActivateAll();
  void Clean();

 private:
  std::vector<Ref<UIBoosterItem>> items;
  ScriptTaskManager script;  // opens the slots one after the other
};

}  // namespace game
