// UIGvntMergeField is the main window of a merge event: its field with the boxes that wait for it, the goals that pay
// for the next reward, and a bin or scissors for what nobody needs.
//
// What the window shows has happened already: closing it in the middle loses nothing. ui_gvnt_merge_field.cpp has its
// frame, merge_arrival.cpp what comes out of boxes, merge_exchange.cpp goals and rewards, merge_removal.cpp the rest.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "events/fields/attention_helper.h"
#include "events/fields/ui_gvnt_field_base.h"
#include "events/merge/merge_field.h"
#include "events/merge/windows/merge_field_bin_view.h"
#include "events/merge/windows/ui_merge_mechanics_utils.h"
#include "ui/place.h"

namespace game {

class ExchangePanelView;
class ItemsAdditionStack;
class MergeBurningCard;
class MergeFieldBin;
class MergeRewardsPanel;
struct ConfMergeMechanics;
struct ProtoMysteryBox;

class UIGvntMergeField final : public UIGvntFieldBase {
 public:
  struct Row {
    bool is_bonus = false;  // it belongs to the special shop, which opens when the main rewards are won
    bool has_location = false;
  };

  UIGvntMergeField();
  ~UIGvntMergeField() override;

  void EnableHelps(bool value) { merge_field_view->EnableHelps(value); }
  void CompleteTutorialMode();

  void OnClose() override;

  const Row* row = nullptr;

 private:
  using Cell = MergeField::Cell;
  using CellViews = MergeFieldView::CellViews;

  // The frame
  void InitField() override;
  void InitExchangePanel();
  void InitFieldView();
  void AfterFullOpen() override;
  void OnExit() override;
  void OnInfo() override;
  std::function<void()> Reopening() const override;
  void UpdateOpenButton();
  void ShowBoxPicture(const std::string& layout);
  bool CanHelpWithOpening();  // nothing else is to do
  bool CanHelpWithRemoval();
  void OnIdle(bool is_idle);
  void OnDummyMessage(bool is_shown) override;

  // Boxes
  struct FlightItemInfo {
    MergeCellView* cell;
    std::uint32_t flight_item, result_item;  // what flies, and what then lies there
    bool merges;
  };
  using Flights = std::vector<FlightItemInfo>;
  void OpenCurrentMysteryBox();
  MergeField::ItemIds OntoField(const Items& content) const;
  bool CurrentMysteryBoxRewardCanBeApplied();
  bool TryOpenMysteryBox();
  std::vector<MergeField::MergeInfo> AutoMergeCellsIfNecessary(const MergeField::Additions& additions);
  MergeField::Additions AddBonusItemsIfNecessary(const MergeField::ItemIds& items);
  void OnNotEnoughMysteryBoxes();
  void OnNotEnoughSlots();
  bool TryRunAutoMergeTutorial();
  Task<void> PlayAddition(const ProtoMysteryBox& box, MergeField::Additions additions,
                          std::vector<MergeField::MergeInfo> merges, MergeField::Additions bonus);
  Task<void> PlayArrivals(MergeField::Additions additions, bool is_bonus);
  Task<void> PlayGroup(Flights flights, Vec3 from, float duration);
  Task<void> PlayArrival(FlightItemInfo flight, Vec3 from, int number, float duration);
  Task<void> PlayAutoMerge(MergeField::MergeInfo merge, float delay);

  // Goals and rewards
  void OnItemsAdded(const std::vector<Cell*>& cells);
  void OnItemsMerged(Cell& cell);
  void TryApplyItemsToGoals();
  bool TryApplyItemToGoals(Cell& cell);
  Task<void> PlayFlyToGoal(MergeCellView& view, std::uint32_t item);
  void OnExchange();
  Task<void> PlayExchange(Items reward);
  Task<void> PlayNewReward(Items reward);
  Task<void> PlayRewardsPanel();
  void PresentNewDecor(const Items& reward);
  bool ShowsInLocation() const { return row->has_location && !row->is_bonus; }
  void ShowNextGoals();

  // Bin and scissors
  void InitRemoveButton();
  void SwitchRemoveMode();
  void LeaveRemoveMode();  // its prompt stands in the way of guides and rewards
  void OnBinClick();
  void CloseRemovePrompt();
  void OnCellItemRemoved(MergeCellView& view);
  Task<void> PlayRemoval(MergeCellView& view);
  void TakeIntoBin(Cell& cell, MergeFieldBinView::Source source);
  void OnBinFull(Cell& cell, MergeFieldBinView::Source source, const Items& reward);
  Task<void> PlayPutInBin(MergeCellView& view, std::string icon, MergeFieldBinView::Source source);
  Task<void> PlayBinComplete(MergeCellView& view, std::string icon, MergeFieldBinView::Source source, Items paid);
  Task<void> PlayTrashFlight(MergeCellView& view, std::string icon, MergeFieldBinView::Source source);
  Task<void> PlayBinTap(MergeFieldBinView::Source source);
  Task<void> PlayNewBoxFlight(ItemAmount box);
  bool TryRunRemoveTutorial();

  // Pictures that fly over the window. Each is destroyed at the end, however that comes.
  SceneObject& MakeFlyingCopy(SceneObject& tpl, const std::string& icon, Vec3 place);
  std::string IconOf(std::uint32_t item) const;

  MergeField* merge_field = nullptr;
  ItemsAdditionStack* items_addition_stack = nullptr;
  const ConfMergeMechanics* merge_mechanics = nullptr;
  std::unique_ptr<MergeFieldBin> bin;  // none: there are scissors
  ExchangePanelView* exchange_panel_view = nullptr;
  MergeFieldView* merge_field_view = nullptr;
  MergeFieldBinView* bin_view = nullptr;
  std::unique_ptr<const UIMergeMechanicsUtils> hints;
  std::unique_ptr<MergeRewardsPanel> rewards_panel;  // may be none
  std::unique_ptr<MergeBurningCard> burning_card;    // the same
  Place open_btn, remove_btn, box_icon_place_holder;
  SceneObject* flight_root = nullptr;
  Place double_bubble;         // may be none
  bool remove_mode = false;    // of whichever there is
  bool is_bin_paying = false;  // no box may be opened meanwhile
  AttentionHelper open_helper, remove_helper;
  std::vector<Subscription> handlers;
  Items new_location_decor;  // that the location hasn't shown yet
};

}  // namespace game
