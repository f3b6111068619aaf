#include "events/gvnt_ui_actions.h"

#include <algorithm>

#include "common/l.h"
#include "events/families/decor_shop_event.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/gvnt_base.h"
#include "events/gvnt_extensions.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/new_reward_sequence.h"
#include "events/progress/gvnt_progress.h"
#include "events/windows/role_windows.h"
#include "progression/record_names.h"
#include "records/events/presentation.h"
#include "ui/dialogs/ui_message.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {
namespace {

// After the end levels bring nothing more, but a garden may still have flowers to give.
bool CanStillGrow(const GvntBase& gvnt) {
  const auto* const garden = dynamic_cast<const GvntGrowingPlantsBase*>(&gvnt);
  return garden && (garden->CanPlantSeed() || garden->HasPendingProduction());
}

}  // namespace

bool GvntUIActions::Has(const ConfUI& role) const {
  return IsValid(&role);
}

template <class Window>
bool GvntUIActions::Open(const ConfUI& role, std::function<void(Window&)> init, Action on_close) const {
  if (!Has(role)) {
    if (on_close) on_close();
    return false;
  }
  const auto give_event = [event = &gvnt](UIWindowBase& window) {
    dynamic_cast<UIGvntBase&>(window).base_gvnt = event;
  };
  const auto hand_over = [init = std::move(init)](UIWindowBase& window) {
    auto& expected = dynamic_cast<Window&>(window);
    if (init) init(expected);
  };
  UI::OpenAsync(role, {.init = hand_over, .pre_init = give_event, .and_then = std::move(on_close)}).Forget();
  return true;
}

// OpenOverHouse shows the HUD when there is no such window: a player who leaves one window for another must not stand
// in a house without buttons.
template <class Window>
void GvntUIActions::OpenOverHouse(const ConfUI& role, std::function<void(Window&)> init, Action on_close) const {
  if (!Has(role)) return UIIdleHudBase::Show();
  UIIdleHudBase::Hide();
  Open<Window>(role, std::move(init), std::move(on_close));
}

// The window itself goes on, when its reward has been collected.
template <class Window>
void GvntUIActions::OpenReward(const ConfUI& role, std::function<void(Window&)> init, const Action& go_on) const {
  if (!Open<Window>(role, std::move(init)) && go_on) go_on();
}

void GvntUIActions::Welcome() const {
  Open<UIGvntGrowingPlantsWelcome>(conf.welcome);
}

void GvntUIActions::Remind() const {
  Open<UIGvntBase>(conf.remind);
}

void GvntUIActions::Main(bool tutorial_mode) const {
  OpenOverHouse<UIGvntBase>(conf.main, [=](UIGvntBase& window) { window.tutorial_mode = tutorial_mode; });
}

void GvntUIActions::Shop(bool scroll_to_saved_pos, Action on_close, const Action& before_open) const {
  if (Has(conf.shop) && before_open) before_open();
  const auto init = [=](UIGvntShopBase& shop) { shop.scroll_to_saved_pos = scroll_to_saved_pos; };
  OpenOverHouse<UIGvntShopBase>(conf.shop, init, std::move(on_close));
}

void GvntUIActions::SpecialShop() const {
  if (!GvntExtensions::GoesOnWhenWon(gvnt)) return UIIdleHudBase::Show();
  OpenOverHouse<UIGvntBase>(conf.special_shop);
}

void GvntUIActions::MilestonesProgress(Action return_action) const {
  OpenReward<UIMilestonesProgress>(
      conf.milestones_progress, [=](UIMilestonesProgress& window) { window.return_action = return_action; },
      return_action);
}

void GvntUIActions::LocationMarker(SceneObject& target) const {
  Open<UIGvntAreaMarker>(conf.location_marker, [at = Ref(&target)](UIGvntAreaMarker& window) { window.target = at; });
}

void GvntUIActions::Info(Action custom_action) const {
  Open<UIGvntBase>(conf.info, [=](UIGvntBase& window) { window.custom_action = custom_action; });
}

void GvntUIActions::InfoBonus(Action custom_action) const {
  Open<UIGvntBase>(conf.info_bonus, [=](UIGvntBase& window) { window.custom_action = custom_action; });
}

void GvntUIActions::NotEnoughResources(std::int32_t mode, Action on_exit) const {
  if (GvntExtensions::IsFinishedOrTimedOut(gvnt) &&
      !(mode == UIGvntGrowingPlantsNotEnough::Plants && CanStillGrow(gvnt))) {
    UIMessage& message = UIMessage::Show(gvnt.GetTitle(), L::T("Событие завершилось"), L::T("Понятно"));
    if (on_exit) message.AddCloseCb(std::move(on_exit));
    return;
  }
  const auto init = [=](UIGvntNotEnoughResources& window) {
    window.mode = mode;
    window.on_exit = on_exit;
  };
  OpenReward<UIGvntNotEnoughResources>(conf.not_enough_resources, init, on_exit);
}

void GvntUIActions::Checkpoints(Action on_close) const {
  Open<UIGvntCheckpoints>(conf.checkpoints, {}, std::move(on_close));
}

void GvntUIActions::WinStreaksInfo(std::uint32_t current_progress, std::uint32_t max_progress,
                                   const ItemAmount& current_reward, const ItemAmount& max_reward) const {
  Open<UIGvntWinStreaksInfo>(conf.win_streaks_info, [=](UIGvntWinStreaksInfo& window) {
    window.current_progress = current_progress;
    window.max_progress = max_progress;
    window.current_reward = current_reward;
    window.max_reward = max_reward;
  });
}

void GvntUIActions::MergeFieldGuideChips(std::uint32_t item_proto_id) const {
  Open<UIGvntMergeFieldGuideChips>(conf.merge_field_guide_chips,
                                   [=](UIGvntMergeFieldGuideChips& window) { window.chip_id = item_proto_id; });
}

void GvntUIActions::RemoveMergeFieldItem(MergeFieldBin* bin, Action cancel_action) const {
  Open<UIRemoveMergeFieldItem>(conf.merge_field_remove_item, [=](UIRemoveMergeFieldItem& window) {
    window.bin = bin;
    window.cancel_action = cancel_action;
  });
}

void GvntUIActions::Tmnt(TmntGvnt& tmnt, Action on_close, const Action& before_open) const {
  if (Has(conf.tmnt) && before_open) before_open();
  Open<UIGvntTmnt>(
      conf.tmnt, [tmnt = &tmnt](UIGvntTmnt& window) { window.tmnt = tmnt; }, std::move(on_close));
}

void GvntUIActions::TmntInfo() const {
  Open<UIGvntBase>(conf.tmnt_info);
}

void GvntUIActions::FullDecorPreview(std::vector<const ProtoFestiveDecor*> decor_protos,
                                     const ProtoFestiveDecor* focus_decor_proto, Action on_close,
                                     bool continue_mode) const {
  const auto init = [=](UIFestiveDecorFullPreview& window) {
    window.decor_protos = decor_protos;
    window.focus_decor_proto = focus_decor_proto;
    window.continue_mode = continue_mode;
  };
  Open<UIFestiveDecorFullPreview>(conf.full_decor_preview, init, std::move(on_close));
}

void GvntUIActions::DressPreview(std::vector<const ProtoDress*> dresses, Action on_close) const {
  const auto init = [=](UIDressPreview& window) { window.dresses = dresses; };
  Open<UIDressPreview>(conf.dress_preview, init, std::move(on_close));
}

void GvntUIActions::FinalDecorPreview(Action on_close) const {
  Open<UIGvntBase>(conf.final_decor_preview, {}, std::move(on_close));
}

// The present of a milestone shows what was in a box that has no window of its own.
void GvntUIActions::BoosterBoxReward(const ProtoBoosterBox& box_proto, Action on_close) const {
  if (!Has(conf.booster_box_reward))
    return MilestoneReward({.reward_index = std::max(0, gvnt.progress().rewards_claimed - 1),
                            .other = GvntDecorShop::OpenBox(gvnt, box_proto),
                            .on_close = std::move(on_close)});
  const auto init = [=, box = &box_proto](UIGvntBoosterBoxReward& window) {
    window.box_proto = box;
    window.on_collect = on_close;
  };
  OpenReward<UIGvntBoosterBoxReward>(conf.booster_box_reward, init, on_close);
}

void GvntUIActions::MilestoneReward(const GvntMilestone& milestone) const {
  OpenMilestone(conf.milestone_reward, milestone);
}

void GvntUIActions::BonusReward(std::int32_t box_look, Items items, Action on_close) const {
  const auto init = [=](UIFestiveMilestoneRewardBase& window) {
    window.other = items;
    window.box_look = box_look;
    window.return_to_shop = on_close;
  };
  OpenReward<UIFestiveMilestoneRewardBase>(conf.milestone_reward, init, on_close);
}

void GvntUIActions::SpecialMilestoneReward(const GvntMilestone& milestone) const {
  OpenMilestone(conf.special_milestone_reward, milestone);
}

void GvntUIActions::OpenMilestone(const ConfUI& role, const GvntMilestone& milestone) const {
  const auto init = [milestone](UIFestiveMilestoneRewardBase& window) {
    window.decor = milestone.decor;
    window.other = milestone.other;
    window.reward_index = milestone.reward_index;
    window.return_to_shop = milestone.on_close;
    window.preview_decor = milestone.preview_decor;
  };
  OpenReward<UIFestiveMilestoneRewardBase>(role, init, milestone.on_close);
}

void GvntUIActions::FinalDecorReward(Action on_close) const {
  Open<UIGvntFinalDecorReward>(conf.final_reward, {}, std::move(on_close));
}

void GvntUIActions::FinalConvertedReward(Items rewards, Items converted) const {
  Open<UIGvntFinalConvertedReward>(conf.final_converted_reward, [=](UIGvntFinalConvertedReward& window) {
    window.rewards = rewards;
    window.converted = converted;
  });
}

void GvntUIActions::GrowingPlantsGrownCongrats(EnumGvntFlower flower, const ConfGvntShopCard& card,
                                               std::uint32_t total_flowers, bool is_new, Action on_close) const {
  const auto init = [=](UIGvntGrowingPlantsGrownCongrats& window) {
    window.flower = flower;
    window.card = card;
    window.total_flowers = total_flowers;
    window.is_new = is_new;
  };
  Open<UIGvntGrowingPlantsGrownCongrats>(conf.growing_plants_grown_congrats, init, std::move(on_close));
}

void GvntUIActions::GrowingPlantsNewPot(std::uint32_t cost, Action on_ok) const {
  Open<UIGvntGrowingPlantsNewPot>(conf.growing_plants_new_pot, [=](UIGvntGrowingPlantsNewPot& window) {
    window.cost = cost;
    window.on_ok = on_ok;
  });
}

void GvntUIActions::NewRewardSeq(const Items& reward, NewRewardOptions options) const {
  if (options.via_shop && Has(conf.shop)) return Shop();
  NewRewardSequence::Run(gvnt, reward, std::move(options.on_close));
}

// The place's HUD alone leads home from it.
void GvntUIActions::Location(GvntLocationMode mode) const {
  if (!Has(conf.location_hud)) return;
  Open<UIGvntLocation>(conf.location, [=](UIGvntLocation& window) { window.mode = mode; });
}

void GvntUIActions::LocationPreview(Action on_close) const {
  Open<UIGvntLocationPreview>(conf.location_preview, {}, std::move(on_close));
}

void GvntUIActions::LocationHud(bool with_anim) const {
  if (Has(conf.location_hud)) UIGvntLocationHud::Open(conf.location_hud, gvnt, with_anim);
}

void GvntUIActions::LocationCongratulations(Action on_close) const {
  Open<UIGvntLocationCongratulations>(conf.location_congratulations, {}, std::move(on_close));
}

void GvntUIActions::LocationSimpleReward(Items rewards, Action on_close) const {
  const auto init = [=](UIGvntLocationReward& window) { window.rewards = rewards; };
  Open<UIGvntLocationReward>(conf.location_simple_reward, init, std::move(on_close));
}

void GvntUIActions::Ending() const {
  Open<UIGvntBase>(conf.ending);
}

void GvntUIActions::EndingNotice() const {
  if (!Open<UIGvntBase>(conf.ending_notice)) UIIdleHudBase::Show();
}

void GvntUIActions::Lose() const {
  Open<UIGvntLoseConfirmation>(conf.lose);
}

}  // namespace game
