// The start boosters that the player may take along into a level.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"
#include "match3/mode/start/ui_super_rainbow_item.h"
#include "match3/sim/rules/booster.h"
#include "progression/inventory/item_lists.h"
#include "script/runtime/task_manager.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"

namespace game {

class InfinityStock;
class M3IConfRepo;
class M3Boosters;
class M3GameSession;

// UIBoosterItem is one booster: it shows whether the player has it, and takes it along. Endless, lent and burning
// boosters always come along and cost nothing.
class UIBoosterItem final : public Component {
 public:
  static constexpr std::uint32_t MIN_FLASHING_LEVEL = 15;
  static constexpr int SORTING_ORDER_BOOSTER_VFX = 10;  // above the window

  void Init(const M3GameSession& game, M3Boosters& boosters, std::uint32_t id, const InfinityStock* infinity_stock);
  void UpdateView();
  void SetSelection(bool selected);
  void Show();
  void Clean();
  void OnBuy(const SettledItems& purchases);
  void AddTemporary();
  void InterruptUpdating() { interrupted = true; }
  void ResumeUpdating() { interrupted = false; }
  Image& GetImage() const { return *image; }

  M3Booster GetBooster() const;
  std::uint32_t burning_id() const;  // its free copy for this level, else the booster itself
  bool IsLocked() const;
  bool IsInfinity() const;
  bool IsTemporary() const;
  bool PlayerHasBooster() const { return GetBooster().amount > 0; }
  bool IsBurning() const { return GetAmountBurning() > 0; }
  bool IsSimple() const { return !IsInfinity() && !IsTemporary() && !IsBurning(); }  // paid from the player's stock
  bool IsSelected() const { return is_selected || !IsSimple(); }
  bool CanSelect() const;
  bool CanBuy() const;

  std::uint32_t id = 0;

 private:
  bool IsInfinityAtLevel() const;
  bool IsTimed() const { return IsInfinity() && !IsInfinityAtLevel(); }
  std::int64_t GetAmountBurning() const;
  void InitIcon();
  void SetupBoosterVFXSorting();
  void ShowCounter(const M3Booster& booster, bool is_free);
  void ShowTimer(bool is_timed);
  void DrawBurningVfx(bool burns);
  VFX& AddVfx(const std::string& path);
  void OnInteractiveToggle(bool is_on);
  static Task<void> AnimatePurchases(SettledItems purchases);
  static Task<void> DoFlashAnim(Ref<Animator> animator);

  M3Boosters* boosters = nullptr;
  const InfinityStock* infinity_stock = nullptr;
  std::uint32_t level_id = 0;
  bool is_selected = false;
  bool interrupted = false;  // while something flies to it
  Ref<Toggle> toggle;        // none before there is a booster
  Ref<Image> image;
  Ref<TimerView> infinity_timer;
  Ref<VFX> burning_vfx;
  Ref<Animator> booster_slot_animator;
  Routine flashing;
};

class UIHorizontalBoosters {
 public:
  static constexpr int COUNT_START_BOOSTERS = 3;

  UIHorizontalBoosters(Place panel, const M3IConfRepo& configs, bool is_bonus_level);

  void ShowBoosters(const M3GameSession& game, M3Boosters& boosters, const InfinityStock* infinity_stock);
  void Tick() { script.Tick(); }
  void Update();
  std::shared_ptr<std::vector<std::uint32_t>> GetSelectedItems();  // as the level takes them; always the same list
  std::vector<std::uint32_t> GetSelectedSimpleItems() const;       // those that cost the player something
  UIBoosterItem* Find(std::uint32_t id) const;
  // AddTemporary lets a booster that was won beside the panel fly into its slot.
  void AddTemporary(std::uint32_t id, SceneObject* target);
  void Activate(const M3Booster& booster);
  void ActivateAll();
  void Clean();

 private:
  static Task<void> FlyTemporary(Ref<UIBoosterItem> item, Ref<SceneObject> copy);

  Ref<SceneObject> boosters_panel;
  std::vector<Ref<UIBoosterItem>> items;
  std::shared_ptr<std::vector<std::uint32_t>> tmp_list = std::make_shared<std::vector<std::uint32_t>>();
  Ref<UISuperRainbowItem> super_rainbow_slot;  // where the panel has one
  ScriptTaskManager script;                    // opens the slots one after the other
};

}  // namespace game
