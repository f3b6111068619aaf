// UIFestiveDecorSelection offers the festive decor that the player has won for a slot, and shows it in its place. Its
// rows have room for one piece, two, three, or any number.
#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "events/decor/decor_stage.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

struct ProtoFestiveDecor;

// The pieces for one slot that the player has.
struct OwnedFestiveDecor {
  EnumFestiveDecorSlot slot;
  std::vector<const ProtoFestiveDecor*> decor;
};

class UIFestiveDecorSelection final : public UIGvntCompetitiveWithMarkers {
 public:
  struct Row {
    std::size_t max_slots;  // 0: any number, in a list that scrolls
  };

  static void Open(const std::shared_ptr<OwnedFestiveDecor>& owned, DecorPlaceholderFestive& placeholder,
                   std::function<void()> on_done);
  void Refresh();  // turns to what it has been given anew

  void DoStart() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  const Row* row = nullptr;
  Ref<DecorPlaceholderFestive> placeholder;
  std::shared_ptr<OwnedFestiveDecor> owned_decor;

 private:
  void SortByNovelty();
  void CreateSlots();
  std::int32_t ResolveSelection() const;
  void Select(std::int32_t index, bool force);
  void Fill();
  void ScrollToSelectedSlot();
  const ProtoFestiveDecor* Selected() const;  // none for no piece
  std::int32_t IndexOf(const ProtoFestiveDecor* decor) const;

  bool choice_confirmed = false;
  std::int32_t selected_item_index = -1;
  std::vector<SceneObject*> slots;
  DecorStage stage;
};

}  // namespace game
