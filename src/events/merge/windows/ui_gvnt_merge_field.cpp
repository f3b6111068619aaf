/*
 * Builds the window around a merge field and ties its pieces together. InitField takes the field,
 * the stack of waiting boxes and the timings from the event, then creates the exchange panel, the
 * field view, the remove button and the rewards panel in that order. After that, control comes
 * back through events: the field and its view report merges, additions and idleness, and the
 * window updates goals, buttons and hints. The subscriptions are kept in handlers, which OnClose
 * clears before it takes anything apart.
 */
#include "events/merge/windows/ui_gvnt_merge_field.h"

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_shop_walks.h"
#include "events/merge/items_addition_stack.h"
#include "events/merge/merge_field_bin.h"
#include "events/merge/merge_fields_manager.h"
#include "events/merge/windows/exchange_panel_view.h"
#include "events/merge/windows/merge_burning_card.h"
#include "events/merge/windows/merge_rewards_panel.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "records/events/merge_field.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr std::int32_t BOOSTER_BOX_VARIANTS_AMOUNT = 3;
constexpr const char* LEFT_PANEL = "left_panel_anchor/left_panel_anim";

}  // namespace

// Both are defined here, where the types behind the unique_ptr members are complete, as deleting
// them requires.
UIGvntMergeField::UIGvntMergeField() = default;
UIGvntMergeField::~UIGvntMergeField() = default;

void UIGvntMergeField::InitField() {
  // A cast to a reference throws when the event has no merge field, so this window may be opened
  // only for events that have one. The same goes for the stack of boxes below.
  const auto& activity = dynamic_cast<const IActivityWithMergeField&>(*base_gvnt);
  merge_field = &hub->merge_fields->GetField(activity);
  items_addition_stack = &dynamic_cast<const IActivityWithItemsAdditionStack&>(*base_gvnt).GetRewardQueue();
  // Stands in when the event names no mechanics, so merge_mechanics is never null afterwards. It
  // is static because the pointer to it outlives this function.
  static const ConfMergeMechanics at_once;
  merge_mechanics = configs->Find<ConfMergeMechanics>(hub->config().merge_mechanics);
  if (!merge_mechanics) merge_mechanics = &at_once;
  // Has to come before InitRemoveButton, which chooses between bin and scissors by whether this
  // exists.
  if (merge_field->conf.use_bin)
    bin = std::make_unique<MergeFieldBin>(merge_field->tag(), merge_field->conf.bin_spec, *hub->limits, hub->GetTime);

  const std::string center(CENTER);
  double_bubble = FindPart(center + "/card_anim/card_btn");
  InitSpecialOffers({.path = "center_panel_anchor/center_panel_anim/card_anim/card_btn",
                     .button = "",
                     .text = "image/text",
                     .timer = "image/text_counter"});
  flight_root = Part("flight_layout");
  open_btn = Part(center + "/green_btn_anchor/green_btn");
  open_btn.OnPress([this] { OpenCurrentMysteryBox(); });
  open_helper = AttentionHelper(*open_btn);
  box_icon_place_holder = Part(center + "/egg_icon/placeholoder");
  // The order matters: the questions of the field view are answered by the hints made with the
  // exchange panel, and the remove button subscribes to events of the field view.
  InitExchangePanel();
  InitFieldView();
  InitRemoveButton();
  // CompleteTutorialMode undoes this, once.
  if (tutorial_mode) merge_field_view->OnTutorialStarted();
  UpdateOpenButton();
  using Kind = MergeRewardsPanel::Kind;
  rewards_panel =
      std::make_unique<MergeRewardsPanel>(*this, *base_gvnt,
                                          row->has_location ? row->is_bonus ? Kind::BonusLocation : Kind::Location
                                          : row->is_bonus   ? Kind::Bonus
                                                            : Kind::Main);
  if (SceneObject* const dummies = rewards_panel->dummies_root()) InitDummiesPanel(*dummies);
}

void UIGvntMergeField::InitExchangePanel() {
  const Place panel = Part(LEFT_PANEL);
  // Bonus fields and fields with a location have no burning card, so the pointer stays null for
  // them.
  if (!row->is_bonus && !row->has_location) burning_card = std::make_unique<MergeBurningCard>(*this, panel, *base_gvnt);
  exchange_panel_view = &ExchangePanelView::Create(
      panel, {*configs, *shop, *progress, mansion->GetShopItemTypes()},
      {.can_paid_price = [this](const std::vector<ItemAmount>& price) { return merge_field->HasItems(price); },
       .get_items_amount = [this](std::uint32_t item) { return merge_field->GetItemsAmount(item); },
       .exchange = [this] { OnExchange(); },
       .goal_info =
           [this](std::uint32_t item) {
             // The guide should not open over a field that still waits for an item to remove.
             LeaveRemoveMode();
             if (configs->Find<ProtoMergeItem>(item)) base_gvnt->ui_actions.MergeFieldGuideChips(item);
           },
       .get_box_index =
           [this](std::uint32_t box) {
             return GvntExtensions::GetBoosterBoxIndex(*base_gvnt, *hub, box, BOOSTER_BOX_VARIANTS_AMOUNT);
           },
       .conditional_reward =
           [this](SceneObject& card, std::uint32_t reward) {
             return UIGvntHelper::SetupConditionalReward(*hub->conditional_rewards, base_gvnt->info.type, card, reward);
           }});
  // Made last, because it keeps to the exchange panel created just above.
  hints = std::make_unique<UIMergeMechanicsUtils>(*configs, *merge_field, *exchange_panel_view);
}

void UIGvntMergeField::InitFieldView() {
  merge_field_view = &MergeFieldView::Create(
      Part(std::string(CENTER) + "/tile_field_grid_layout"), Part("drag_layout"), *merge_field,
      GvntExtensions::GetMergeFieldVFXSpec(*base_gvnt),
      {.is_aim = [this](std::uint32_t item, std::int32_t cell) { return hints->ItemIsAim(item, cell); },
       .find_first_pre_aim_cells_pair = [this](MergeFieldView& view) { return hints->FindFirstPreAimCellsPair(view); },
       .find_the_most_useful_cells_pair =
           [this](MergeFieldView& view) { return hints->FindTheMostUsefulCellsPair(view); }});
  handlers.push_back(merge_field_view->OnItemsMerged.Subscribe([this] { exchange_panel_view->UpdateGoals(); }));
  handlers.push_back(merge_field_view->OnEnterIdle.Subscribe([this] { OnIdle(true); }));
  handlers.push_back(merge_field_view->OnLeaveIdle.Subscribe([this] { OnIdle(false); }));
  // These two come from the field itself and not from its view, so they also report changes that
  // no tap or drag caused.
  handlers.push_back(merge_field->OnAdded.Subscribe([this](const auto& cells) { OnItemsAdded(cells); }));
  handlers.push_back(merge_field->OnMerged.Subscribe([this](Cell&, Cell& cell) { OnItemsMerged(cell); }));
  for (Cell& cell : merge_field->GetCells())  // the first items were there before the window
    if (!cell.IsLocked()) OnItemsAdded({&cell});
}

// A bonus field introduces itself once.
void UIGvntMergeField::AfterFullOpen() {
  if (!rewards_panel) return;  // closed meanwhile, maybe during the lesson
  if (row->is_bonus && !G::self->tutorial->IsBusy() && !GvntExtensions::IsSpecialShopTutorialActive(*base_gvnt) &&
      !GvntExtensions::IsSpecialShopTutorialComplete(*base_gvnt)) {
    // The lesson calls this function again when it ends. By then it counts as complete, the test
    // above fails, and the normal start goes on.
    const auto go_on = [window = Ref(this)] {
      if (window) window->AfterFullOpen();
    };
    GvntExtensions::RunSpecialShopTutorial(*base_gvnt, go_on);
    return UIGvntHelper::AnalyticsLogAction(*base_gvnt, "bonus_shop_start");
  }
  merge_field_view->AfterStart();
  rewards_panel->UpdateProgress();  // the player may be back before the last reward was shown
  if (dummies_panel) dummies_panel->AfterFullOpen();
  TryApplyItemsToGoals();
}

void UIGvntMergeField::OnClose() {
  // Goes first, so that nothing reported during the closing reaches a window that is partly taken
  // apart.
  handlers.clear();
  if (remove_mode) CloseRemovePrompt();  // nobody else would
  // The view is missing if the window closes before InitField has run.
  if (merge_field_view) merge_field_view->Dispose();
  rewards_panel.reset();
  // The exchange empties the list as it hands it over, so the decor is presented once.
  if (!new_location_decor.empty() && G::InGame()) PresentNewDecor(std::exchange(new_location_decor, {}));
  UIGvntFieldBase::OnClose();
}

void UIGvntMergeField::CompleteTutorialMode() {
  // The flag is cleared as it is read, so a second call does nothing.
  if (std::exchange(tutorial_mode, false)) merge_field_view->OnTutorialComplete();
}

void UIGvntMergeField::OnExit() {
  // An ending that the player must still confirm takes the ordinary exit, even for an event that
  // shows in a location. Otherwise such an event leads back to its location.
  const bool is_over = GvntExtensions::IsFinishedOrTimedOut(*base_gvnt) && base_gvnt->NeedConfirmEnding();
  if (!ShowsInLocation() || is_over) return UIGvntFieldBase::OnExit();
  OpenNext([this] { base_gvnt->ui_actions.LocationHud(false); });
}

// The open button

void UIGvntMergeField::UpdateOpenButton() {
  const std::int32_t count = items_addition_stack->Count();
  Part(std::string(CENTER) + "/egg_icon/text_counter").Write(Format("x{0}", {count}));
  open_btn["image/text"].Write(count > 0 ? L::T("Открыть") : L::T("Искать"));
  // Peek is asked only when a box is waiting. An empty stack shows the event's picture for having
  // none.
  ShowBoxPicture(count > 0 ? UIRewardUtils::GetIcon(*items_addition_stack->Peek(), true)
                           : base_gvnt->ui_paths.main_no_mystery_boxes_prefab);
}

void UIGvntMergeField::ShowBoxPicture(const std::string& layout) {
  // The old picture is released first, since both carry the name by which it is found here.
  if (const Place shown = box_icon_place_holder.Find("box")) Assets::Release(shown);
  UIExtensions::InstanceChild(*box_icon_place_holder, layout, "box");
}

// Hints at buttons

bool UIGvntMergeField::CanHelpWithOpening() {
  // The button is worth a hint when the field and the panel offer nothing better to do. With no
  // box it leads to a search, which makes sense only while the event runs; with a box, its reward
  // must be of use now.
  return !exchange_panel_view->CanExchange() && !merge_field_view->AnyHelpsCanBeActivated() &&
         !exchange_panel_view->IsSequenceComplete() &&
         (items_addition_stack->Count() == 0 ? !GvntExtensions::IsFinishedOrTimedOut(*base_gvnt)
                                             : CurrentMysteryBoxRewardCanBeApplied());
}

bool UIGvntMergeField::CanHelpWithRemoval() {
  // The counterpart of CanHelpWithOpening: a box is waiting but cannot be applied. The two are
  // never true together, as one needs the box to be applicable and the other needs the opposite.
  return !exchange_panel_view->CanExchange() && !merge_field_view->AnyHelpsCanBeActivated() &&
         items_addition_stack->Count() > 0 && !CurrentMysteryBoxRewardCanBeApplied();
}

void UIGvntMergeField::OnIdle(bool is_idle) {
  if (is_idle) {
    if (CanHelpWithOpening()) open_helper.Help();
    return;
  }
  open_helper.Reset();
  // The hint at removal outlasts the idle time for as long as removal is still the way on, while
  // the one at opening goes at once.
  if (remove_helper.IsActive() && !CanHelpWithRemoval()) remove_helper.Reset();
}

void UIGvntMergeField::OnDummyMessage(bool is_shown) {
  // The cells count how often they are switched off, so each message shown must be followed by one
  // call that hides it, or they stay off.
  merge_field_view->EnableCells(!is_shown);
  if (bin_view) {
    bin_view->EnableClick(!is_shown);
    bin_view->EnableDrop(!is_shown);
  }
  merge_field_view->EnableHelps(!is_shown);
}

// Flying pictures

SceneObject& UIGvntMergeField::MakeFlyingCopy(SceneObject& tpl, const std::string& icon, Vec3 place) {
  const Place copy = CloneTpl(tpl);
  copy->SetParent(flight_root, Keep::World);
  copy.Show();
  copy.Draw(icon, SpriteFit::PreserveHeight);
  // Set after the change of parent, so the copy starts at the given place wherever the template
  // stood.
  copy->transform.SetPosition(place);
  return copy;
}

// The item must exist in the configs, so callers ask while the cell still holds it.
std::string UIGvntMergeField::IconOf(std::uint32_t item) const {
  return configs->Get<ProtoMergeItem>(item).icon;
}

}  // namespace game
