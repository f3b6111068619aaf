// DecorState is what the player has chosen for each decor placeholder: the number of one of its options.
#pragma once

#include <cstdint>
#include <map>
#include <string_view>

#include "core/owned.h"
#include "engine/base/event.h"
#include "save/persistent.h"

namespace game {

struct DecorState {
  static constexpr std::int32_t NO_CHOICE = -1;

  class Storage final : public IPersistent {
   public:
    std::int32_t Get(std::uint32_t id) const;
    void Set(std::uint32_t id, std::int32_t item_id);
    void TryOn(std::uint32_t id, std::int32_t item_id) { previews[id] = item_id; }

    void Load(DataGame& state) override;
    void Save(DataGame& state) override;

   private:
    std::map<std::uint32_t, std::int32_t> map;
    std::map<std::uint32_t, std::int32_t> previews;  // shown in place of the choices, and never saved
  };

  static std::uint32_t Strid2Id(std::string_view strid);
  static std::int32_t GetSelectedItemId(std::uint32_t id);
  static void SetSelectedItemId(std::uint32_t id, std::int32_t item_id, bool animated);
  static void SetSelectedItemId(std::string_view strid, std::int32_t item_id);
  // Shows as a choice does, until the next one is made. A save keeps the choice before it: this one isn't paid for.
  static void PreviewItemId(std::uint32_t id, std::int32_t item_id);

  inline static Owned<Storage> storage;
  inline static Event<std::uint32_t /*id*/, std::int32_t /*option*/, bool /*animated*/> OnSelectionChanged;
};

}  // namespace game
