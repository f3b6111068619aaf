// UIBattlePassDecorSelection is the choice among the decors of the battle pass that the player has.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battlepass/decor/decor_placeholder_battle_pass.h"
#include "world/festival/owned_decor_selection.h"

namespace game {

// Holds the decors to choose from and the window that offers them. The list is shared between the
// caller and the window, while the choice itself is kept in BattlePassDecorState, by the
// placeholder's slot.
struct OwnedBattlePassDecor {
  std::vector<const ProtoBattlePassDecor*> decor;
};

class UIBattlePassDecorSelection final : public UIOwnedDecorSelection {
 public:
  UIBattlePassDecorSelection() : UIOwnedDecorSelection(false) {}
  static void Register();  // its windows
  static void Open(const std::shared_ptr<OwnedBattlePassDecor>& owned, DecorPlaceholderBattlePass& placeholder,
                   std::function<void()> on_done);

  // Not owned: the object belongs to the location and may be gone before the window closes, so
  // test it before use.
  Ref<DecorPlaceholderBattlePass> placeholder;
  std::shared_ptr<OwnedBattlePassDecor> owned_decor;

 private:
  DecorPlaceholderWithPreview* GetPlaceholder() const override { return placeholder.Get(); }
  std::vector<Piece> GetPieces() const override;
  std::uint32_t GetStored() const override;
  void Store(std::uint32_t id) override;
  std::string GetSlotName() const override;
};

}  // namespace game
