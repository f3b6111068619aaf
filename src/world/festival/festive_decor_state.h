// FestiveDecorState is what the player has put into each slot for festive decor.
//
// A choice outlasts its piece, which an event that comes again takes back for a while. Another piece stands in for it.
#pragma once

#include <cstdint>
#include <vector>

#include "core/owned.h"
#include "engine/base/event.h"
#include "records/progression/items_enums.h"
#include "records/save/world.h"
#include "save/persistent.h"
#include "world/festival/slot_choices.h"

namespace game {

class Configs;
class Inventory;
struct ProtoFestiveDecor;

struct FestiveDecorState {
  class Storage final : public IPersistent {
   public:
    Storage(Configs& configs, const Inventory& inventory) : configs(configs), inventory(inventory) {}

    const ProtoFestiveDecor* Get(EnumFestiveDecorSlot slot) const;  // none for an empty slot
    void Set(EnumFestiveDecorSlot slot, std::uint32_t item_id) { choices.Set(slot, item_id); }
    void Fill(EnumFestiveDecorSlot slot, std::uint32_t item_id);  // the player's choice stays, if there is one

    // A slot is marked when the player has won another piece for it, until a lesson has shown how to change it.
    void SetTutorialMark(EnumFestiveDecorSlot slot, bool mark) { tutorial_marks.Set(slot, mark); }
    std::vector<EnumFestiveDecorSlot> GetSlotsMarkedForTutorial() const;

    void Load(DataGame& state) override;
    void Save(DataGame& state) override;

   private:
    const ProtoFestiveDecor* FindPresent(std::uint32_t item_id) const;

    Configs& configs;
    const Inventory& inventory;
    SlotChoices<EnumFestiveDecorSlot> choices, stand_ins;
    SlotChoices<EnumFestiveDecorSlot> tutorial_marks;
    std::vector<DataFestiveDecor>
        geo_society_decors;  // kept as they were loaded: festival zones have taken their place
  };

  static const ProtoFestiveDecor* GetSelectedDecor(EnumFestiveDecorSlot slot);
  static void SetSelectedDecor(EnumFestiveDecorSlot slot, std::uint32_t id, bool animated);
  static void FillEmptySlot(const ProtoFestiveDecor& decor);  // there is nothing in it to tap and choose by
  static const ProtoFestiveDecor* GetDefaultDecor(const std::vector<const ProtoFestiveDecor*>& list_decor);
  static void MarkForTutorial(EnumFestiveDecorSlot slot, bool is_new) { storage->SetTutorialMark(slot, is_new); }
  static std::vector<EnumFestiveDecorSlot> GetMarkedForTutorial();

  inline static Owned<Storage> storage;
  inline static Event<EnumFestiveDecorSlot, bool /*animated*/> OnSelectionChanged;
};

}  // namespace game
