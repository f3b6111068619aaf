// BattlePassDecorState is what the player has chosen for each of the backyard's places for battle pass decor.
#pragma once

#include <cstdint>
#include <map>

#include "core/owned.h"
#include "engine/base/event.h"
#include "records/save/progress_enums.h"
#include "save/persistent.h"

namespace game {

class Configs;
struct ProtoBattlePassDecor;

struct BattlePassDecorState {
  using Slot = EnumBattlePassDecorSlot;

  class Storage final : public IPersistent {
   public:
    explicit Storage(Configs& configs) : configs(configs) {}

    std::uint32_t GetId(Slot slot) const;  // 0: nothing was chosen
    const ProtoBattlePassDecor* Get(Slot slot) const;
    void Set(Slot slot, std::uint32_t item_id) { map[slot] = item_id; }

    void Load(DataGame& state) override;
    void Save(DataGame& state) override;

   private:
    Configs& configs;
    std::map<Slot, std::uint32_t> map;
  };

  static const ProtoBattlePassDecor* GetSelectedDecor(Slot slot) { return storage ? storage->Get(slot) : nullptr; }
  static void SetSelectedDecor(Slot slot, std::uint32_t id, bool animated) {
    storage->Set(slot, id);
    OnSelectionChanged(slot, animated);
  }
  static void SetWithoutEvent(Slot slot, std::uint32_t id) { storage->Set(slot, id); }

  inline static Owned<Storage> storage;
  inline static Event<Slot, bool /*animated*/> OnSelectionChanged;
};

}  // namespace game
