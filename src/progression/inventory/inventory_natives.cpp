/*
 * Answers script questions by reading the global player inventory and changes nothing in it. The
 * yes-or-no natives pass a test to HoldsAnyItem, while the amount is read directly.
 */
#include "progression/inventory/inventory_natives.h"

#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "records/registry.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {
namespace {

// The flag keeps the answer for the last visited item, so a match counts only if the walk ends at
// the first true. An empty inventory gives false.
bool HoldsAnyItem(const IInventory::InventoryItemCallback& fits) {
  bool found = false;
  G::self->player_inventory->ForeachItem(
      [&](std::uint32_t proto_id, std::int64_t amount) { return found = fits(proto_id, amount); });
  return found;
}

std::int64_t Script_InventoryGetAmount(std::uint32_t proto_id) {
  return G::self->player_inventory->GetTotalAmount(proto_id);
}

// InventoryHasItemOfType also counts an item that has run out.
bool Script_InventoryHasItemOfType(std::string type_name) {
  const RecordTable* type = FindRecord(type_name);
  // An unknown type name gives false before any item is visited.
  return type && HoldsAnyItem([type](std::uint32_t proto_id, std::int64_t) {
           const ConfBase* record = G::self->conf->Find<ConfBase>(proto_id);
           return record && record->getTable().DerivesFrom(*type);
         });
}

bool Script_InventoryHasDressForCharacter(EnumCharacter character) {
  return HoldsAnyItem([character](std::uint32_t proto_id, std::int64_t amount) {
    // A dress that has run out does not count, and its record is not looked up.
    const ProtoDress* dress = amount > 0 ? G::self->conf->Find<ProtoDress>(proto_id) : nullptr;
    return dress && !dress->exclude_in_tutorial && dress->character == character;
  });
}

}  // namespace

const NativeList& InventoryNatives() {
  static const NativeList natives{
      Fn("InventoryGetAmount", Script_InventoryGetAmount, {"proto_id"}),
      Fn("InventoryHasItemOfType", Script_InventoryHasItemOfType, {"type_name"}),
      Fn("InventoryHasDressForCharacter", Script_InventoryHasDressForCharacter, {"character"}),
  };
  return natives;
}

}  // namespace game
