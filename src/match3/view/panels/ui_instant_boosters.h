// The panel of the boosters that the player uses during a level: up to three buttons. A pressed booster is aimed on the
// board next; a booster that has run out offers to buy more.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "match3/sim/rules/booster.h"
#include "match3/view/ui_m3.h"
#include "ui/motion/vfx.h"
#include "ui/place.h"

namespace game {

// The window "UIBuyingBoosters", as the panel opens it.
class IBoosterBuying {
 public:
  // on_close is called when the player is done with it, whether or not something was bought, and before on_buy.
  virtual void Init(const M3Booster& booster, M3Boosters& boosters, std::function<void(const SettledItems&)> on_buy,
                    std::function<void()> on_close) = 0;

 protected:
  ~IBoosterBuying() = default;
};

class UIM3::UIInstantBoosterItem {
 public:
  UIInstantBoosterItem(M3Sim& m3, UIM3& ui, Place slot);

  void Init(std::uint32_t booster_id);
  void Clean() { Init(0); }
  void Update();
  void OnClick();
  void OnBuy();
  void Activate(bool active);
  void ReminderShine();
  bool HasBurning() const;  // a tap uses that variant
  bool Shows(std::uint32_t booster_id) const { return id == booster_id || burning_id == booster_id; }

  Ref<SceneObject> gameObject;  // the slot
  Place root;                   // its button
  Ref<Label> tf;
  std::uint32_t id = 0;           // 0: an empty slot
  std::uint32_t burning_id = 0;   // of the booster's burning variant
  bool can_show_burning = false;  // the level's scripts allow it
  bool is_active = false;
  Ref<Animator> reminder_anim;
  Ref<VFX> burning_vfx;
  std::int64_t amount_before_activation = 0;
  bool activated_simple_booster = false;

 private:
  M3Booster GetBooster() const;
  bool IsLocked(const M3Booster& booster) const;
  bool IsInfinity(const M3Booster& booster) const;
  bool IsSimple(const M3Booster& booster) const;

  void DrawBackgound(const M3Booster& booster);
  void DrawIcon(const M3Booster& booster);
  void DrawBurningVfx();
  void SetupReminderVfx();
  VFX& AddVfx(const std::string& path);
  void CheckOutlay();
  void Buy(const M3Booster& booster);

  M3Sim& m3;
  UIM3& ui;
};

class UIM3::UIInstantBoosters {
 public:
  static constexpr int COUNT_START_BOOSTERS = 3;
  static constexpr int REMIND_AFTER_TURNS_LEFT = 5;

  UIInstantBoosters(M3Sim& m3, UIM3& ui, Place boosters_panel);
  ~UIInstantBoosters();

  void ShowBoosters(const std::vector<std::uint32_t>& boosters);
  void Clean();
  void Update();
  void Tick();  // once a frame: reminds of the boosters when few moves are left
  void Activate(bool active);
  void UpdateBoosterItem(std::uint32_t id, bool can_show_burning);

  UIInstantBoosterItem* FindBooster(std::uint32_t id) const;
  std::uint32_t PlaceOf(std::uint32_t id) const;  // from 1; a booster without a place has the first
  bool IsUnderPointer(std::uint32_t id) const;    // the button that shows it, burning or not
  bool WasShowedBurning(std::uint32_t id) const;
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t id) const;

  std::vector<std::unique_ptr<UIInstantBoosterItem>> items;
  std::int32_t reminder_turns_counter = 0;  // the board's turn at the last reminder
  bool reminder_is_shining = false;

 private:
  UIInstantBoosterItem* ItemFor(std::uint32_t id) const;  // that shows it, burning or not
  void ReminderShine();
  Task<void> ShineInTurn();

  M3Sim& m3;
  Ref<Component> routine_host;
  Routine shining;
};

}  // namespace game
