// BattlePassReplacementMonitor lets the player choose among the decors that the seasons have brought. A quick tap on a
// decor with a scene of its own offers to watch it.
#pragma once

#include <memory>
#include <vector>

#include "battlepass/decor/decor_placeholder_battle_pass.h"
#include "battlepass/decor/ui_battle_pass_decor_selection.h"
#include "ui/windows/ui_window_base.h"
#include "world/festival/owned_decor_monitor.h"

namespace game {

class IInventory;

class BattlePassReplacementMonitor final
    : public OwnedDecorMonitor<OwnedBattlePassDecor, DecorPlaceholderBattlePass, UIBattlePassDecorSelection> {
 public:
  BattlePassReplacementMonitor(Configs& configs, const IInventory& inventory, Action on_done);
  ~BattlePassReplacementMonitor() override;

  static void OnStaticTap(SceneObject& object);
  Shop GetShop(SceneObject& pending_object) override;
  void Enable(bool enable) override;

  inline static BattlePassReplacementMonitor* battle_pass_replacement_monitor = nullptr;  // that of the idle mode

 private:
  bool CheckExistingUI(const Shop& shop) override;
  void OnTap(SceneObject& object) override { OnStaticTap(object); }
  void RefillOwnedBattlePassDecor();

  const IInventory& inventory;
  std::vector<const ProtoBattlePassDecor*> all;
  const Shop owned_battle_pass_decor = std::make_shared<OwnedBattlePassDecor>();
};

// UIInteractiveIndicator is the mark over a decor that has a scene of its own.
class UIInteractiveIndicator final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIInteractiveIndicator";

  static void Open(SceneObject& target);

  void Start() override;
  bool OnAndroidBack() override { return false; }

  Ref<SceneObject> target;

 private:
  void Interact();
};

}  // namespace game
