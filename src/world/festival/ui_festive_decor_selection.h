// UIFestiveDecorSelection is the choice among the festive decor that the player has for a slot.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/owned_decor_selection.h"

namespace game {

struct ProtoFestiveDecor;

// The pieces for one slot that the player has.
struct OwnedFestiveDecor {
  EnumFestiveDecorSlot slot;
  std::vector<const ProtoFestiveDecor*> decor;
};

class UIFestiveDecorSelection final : public UIOwnedDecorSelection {
 public:
  UIFestiveDecorSelection() : UIOwnedDecorSelection(true) {}
  static void Open(const std::shared_ptr<OwnedFestiveDecor>& owned, DecorPlaceholderFestive& placeholder,
                   std::function<void()> on_done);

  Ref<DecorPlaceholderFestive> placeholder;
  std::shared_ptr<OwnedFestiveDecor> owned_decor;

 private:
  void SortByNovelty() const;
  DecorPlaceholderWithPreview* GetPlaceholder() const override { return placeholder.Get(); }
  std::vector<Piece> GetPieces() const override;
  std::uint32_t GetStored() const override;
  void Store(std::uint32_t id) override;
  std::string GetSlotName() const override;
};

}  // namespace game
