// UIOwnedDecorSelection offers the decor that the player has won for a place, and shows in that place what is tapped.
// Its rows have room for one piece, two, three, or any number.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "events/decor/decor_stage.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class DecorPlaceholderWithPreview;

class UIOwnedDecorSelection : public UIWindowBase {
 public:
  struct Row {
    std::size_t max_slots;  // 0: any number, in a list that scrolls
  };
  struct Piece {
    std::uint32_t id;
    std::string icon, prefab;
  };

  static const char* WindowFor(std::size_t pieces, const char* const (&names)[4]);  // the last holds any number
  void Refresh();  // turns to the place that it has been given anew
  bool HasRoomFor(std::size_t count) const { return row->max_slots == 0 || count <= row->max_slots; }
  void GiveWay();  // to one with more room: who waits for it to close hears nothing

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 protected:
  explicit UIOwnedDecorSelection(bool follows_taps) : follows_taps(follows_taps) {}

  virtual DecorPlaceholderWithPreview* GetPlaceholder() const = 0;  // none once it is gone
  virtual std::vector<Piece> GetPieces() const = 0;                 // in their order on the plates
  virtual std::uint32_t GetStored() const = 0;                      // 0: none
  virtual std::string GetSlotName() const = 0;                      // for reports
  virtual void Store(std::uint32_t id) = 0;

 private:
  void CreateSlots();
  std::int32_t FindStored() const;  // -1: the player doesn't own it
  void ReportMissing() const;
  void Select(std::int32_t index, bool force);
  void Fill();
  void ScrollToSelectedSlot();

  const bool follows_taps;  // to other places, while it is open
  bool choice_confirmed = false;
  std::int32_t selected_item_index = -1;
  std::vector<Piece> pieces;
  std::vector<SceneObject*> slots;
  DecorStage stage;
};

}  // namespace game
