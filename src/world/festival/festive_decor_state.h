// FestiveDecorState is what the player has put into each slot for festive decor.
//
// An event that comes again takes its pieces back for as long as it lasts. So a slot remembers all that has stood in
// it: the last piece that the player still has is the one that stands there.
#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "core/owned.h"
#include "engine/base/event.h"
#include "records/progression/items_enums.h"
#include "records/save/world.h"
#include "save/persistent.h"

namespace game {

class Configs;
class Inventory;
struct ProtoFestiveDecor;

struct FestiveDecorState {
  class Storage final : public IPersistent {
   public:
    Storage(Configs& configs, const Inventory& inventory) : configs(configs), inventory(inventory) {}

    const ProtoFestiveDecor* Get(EnumFestiveDecorSlot slot) const;  // none for an empty slot
    void Set(EnumFestiveDecorSlot slot, std::uint32_t item_id);
    void SetBeneath(EnumFestiveDecorSlot slot, std::uint32_t item_id);  // until what stood there is back

    // A slot is marked when the player has won another piece for it, until a lesson has shown how to change it.
    void SetTutorialMark(EnumFestiveDecorSlot slot, bool mark);
    const std::set<EnumFestiveDecorSlot>& GetSlotsMarkedForTutorial() const { return marked_for_tutorial; }

    void Load(DataGame& state) override;
    void Save(DataGame& state) override;

   private:
    struct Placed {
      bool operator==(const Placed&) const = default;

      EnumFestiveDecorSlot slot;
      std::uint32_t item_id;
    };

    Configs& configs;
    const Inventory& inventory;
    std::vector<Placed> placed;  // the latest comes last
    std::set<EnumFestiveDecorSlot> marked_for_tutorial;
    std::vector<DataFestiveDecor>
        geo_society_decors;  // kept as they were loaded: festival zones have taken their place
  };

  static const ProtoFestiveDecor* GetSelectedDecor(EnumFestiveDecorSlot slot);
  static void SetSelectedDecor(EnumFestiveDecorSlot slot, std::uint32_t id, bool animated);
  static void FillEmptySlot(const ProtoFestiveDecor& decor);  // there is nothing in it to tap and choose by
  static const ProtoFestiveDecor* GetDefaultDecor(const std::vector<const ProtoFestiveDecor*>& list_decor);
  static void MarkForTutorial(EnumFestiveDecorSlot slot, bool is_new) { storage->SetTutorialMark(slot, is_new); }
  static std::set<EnumFestiveDecorSlot> GetMarkedForTutorial();

  inline static Owned<Storage> storage;
  inline static Event<EnumFestiveDecorSlot, bool /*animated*/> OnSelectionChanged;
};

}  // namespace game
