/*
 * Gives the HUD icon its behaviour for each family of events: when it has a mark, what the top
 * counter shows, how large a gain it announces and what a press opens. Create() chooses the
 * controller by the event's type, and GvntButton then talks to it through the interface alone. The
 * controllers keep little state of their own and ask the event each time. Claiming a score also
 * clears it in the event or leaves that to the event's own claim, so it is meant to be called only
 * when the gain can be shown.
 */
#include "events/hud/gvnt_hud_icon_controllers.h"

#include <functional>

#include "common/feature_list.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/scene/scene.h"
#include "events/boards/board_helpers.h"
#include "events/families/gvnt_claiming_currency_for_victory.h"
#include "events/families/gvnt_growing_plants.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/mahjong/gvnt_mahjong.h"
#include "events/merge/gvnt_merge.h"
#include "events/merge/items_addition_stack.h"
#include "events/popups/win_streak_box.h"
#include "events/ui/gvnt_helper.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "progression/global_quests/global_quest_task.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "shop/stock_counter.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* SCORE = "help_reward_anim/";
constexpr int MERGE_MARK_INTERVAL = 30;  // frames

// The counter on the HUD's top panel with what the event is played for.
void ShowCounter(Place counter, std::uint32_t currency, bool has_own_icon, SpriteFit fit,
                 std::function<void()> on_click) {
  // Just one of the two pictures is drawn and left visible. The other is hidden explicitly,
  // because the same counter serves one event after another and may still show the previous one's.
  const Place frame = counter["image/placeholder"], icon = counter["image/seed_icon"];
  (has_own_icon ? icon : frame).Draw(UIRewardUtils::GetIcon(currency, true), fit);
  frame.Show(!has_own_icon);
  icon.Show(has_own_icon);
  UIExtensions::MakeStockCounter(counter["image/text_counter"], currency);
  counter.OnPress(std::move(on_click));
  counter.Show();
}

class GvntHudIconControllerMahjong final : public GvntHudIconController {
 public:
  GvntHudIconControllerMahjong(GvntMahjong& gvnt_mj, const Parts& parts)
      : GvntHudIconController(gvnt_mj, parts), gvnt_mj(gvnt_mj) {}

  bool NeedToShowMark() override { return IsIntroduced() && (CanTakePairs() || HasSomethingToClaim()); }
  std::uint32_t ClaimPendingDisplayedScore() override {
    // The amount is read before the reset below clears the popup. The last argument selects
    // icon_01, the one picture this family uses.
    const std::uint32_t amount = ClaimBoxes(gvnt_mj.RewardPopupGet(), gvnt_mj.GetAmountRewardPopup(), 1);
    gvnt_mj.RewardPopupReset();
    return amount;
  }

 private:
  bool CanTakePairs() const {
    // A single unit of the currency is enough for a mark, provided the event is still of use.
    return gvnt_mj.IsOfUse() && gvnt.hub.inventory->GetTotalAmount(gvnt_mj.GetCollectionCurrency()) >= 1;
  }

  GvntMahjong& gvnt_mj;
};

// GvntHudIconControllerMerge serves both families that win boxes for a merge field.
template <class Family>
class GvntHudIconControllerMerge : public GvntHudIconController {
 public:
  GvntHudIconControllerMerge(Family& gvnt_mg, const Parts& parts)
      : GvntHudIconController(gvnt_mg, parts), gvnt_mg(gvnt_mg) {}

  bool NeedToShowMark() override {
    // Waiting boxes count only while the event is of use; rewards to exchange or claim raise the
    // mark without that condition.
    const bool has_boxes = gvnt_mg.IsOfUse() && gvnt_mg.GetRewardQueue().Count() > 0;
    return IsIntroduced() && (has_boxes || gvnt_mg.CanExchangeCurrentReward() || HasSomethingToClaim());
  }
  std::uint32_t ClaimPendingDisplayedScore() override {
    const ItemAmount* const box = gvnt_mg.RewardPopupGet();
    // Sizes count from 0 and pictures from 1: size 0 shows icon_01, size 2 shows icon_03. Without
    // a box the 0 is never used, as ClaimBoxes() returns first.
    const int icon = box ? int(SizeOfBox(gvnt_mg, box->proto_id)) + 1 : 0;
    const std::uint32_t amount = ClaimBoxes(box, gvnt_mg.GetAmountRewardPopup(), icon);
    gvnt_mg.RewardPopupReset();
    return amount;
  }

 private:
  Family& gvnt_mg;
};

using GvntHudIconControllerMergeAttemptRewards = GvntHudIconControllerMerge<GvntMergeAttemptRewards>;

// Walking over the field's whole reward queue takes a while.
class GvntHudIconControllerMergeWinStreaks final : public GvntHudIconControllerMerge<GvntMerge> {
 public:
  using GvntHudIconControllerMerge::GvntHudIconControllerMerge;

  // Looks at the queue only on frames divisible by the interval and repeats the last answer in
  // between: a call on frame 60 looks again, calls on frames 61 to 89 don't.
  bool NeedToShowMark() override {
    if (Scenes::Get().clock.frame % MERGE_MARK_INTERVAL == 0)
      last_check_need_to_show_mark = GvntHudIconControllerMerge::NeedToShowMark();
    return last_check_need_to_show_mark;
  }

 private:
  bool last_check_need_to_show_mark = false;
};

class GvntHudIconControllerQuestRewards final : public GvntHudIconController {
 public:
  GvntHudIconControllerQuestRewards(GvntWithQuestRewards& gvnt_qr, const Parts& parts)
      : GvntHudIconController(gvnt_qr, parts), gvnt_qr(gvnt_qr) {}

  // The HUD's top panel may have no counter, and then there is nothing to switch. This family uses
  // the framed picture, and a press explains how to earn instead of opening the event.
  void OnActivate(bool is_active) override {
    if (!parts.top_counter) return;
    if (!is_active) return parts.top_counter->SetActive(false);
    const auto on_click = [&event = gvnt, &limit = parts.click_rate_limit] {
      if (limit.Passed(Scenes::Get().clock.real_time)) GvntBoard::TellHowToEarn(event);
    };
    ShowCounter(*parts.top_counter, gvnt_qr.GetCollectionCurrency(), false, SpriteFit::FitInto, on_click);
  }

  bool NeedToShowMark() override {
    if (!IsIntroduced()) return false;
    const bool is_complete = gvnt.progress().IsProgressCompleted();
    // Progress the player hasn't seen is enough for a mark. Otherwise the reward that counts
    // depends on the track: the special one once it is completed, the current one before.
    return gvnt_qr.HasNotSeenQuestTaskProgress() ||
           (is_complete ? gvnt_qr.CanExchangeCurrentSpecialReward() : gvnt_qr.CanExchangeCurrentReward());
  }

  std::uint32_t ClaimPendingDisplayedScore() override {
    const GlobalQuestTask* const task = gvnt_qr.NewProgressPopupGet();
    if (!task) return 0;
    // The picture comes from the task itself, so it is drawn into icon_01 instead of being chosen
    // by number. Without an anchor the gain is still claimed.
    if (parts.score_anim_anchor_obj)
      parts.score_anim_anchor_obj[std::string(SCORE) + "icon_01"].Draw(GlobalQuestExtensions::GetTaskTargetIcon(*task),
                                                                       SpriteFit::PreserveHeight);
    gvnt_qr.NewProgressPopupReset();
    return task->GetCumulativeProgress() - task->GetLastSeenProgress();
  }

 private:
  GvntWithQuestRewards& gvnt_qr;
};

class GvntHudIconControllerCollectCurrency : public GvntHudIconController {
 public:
  // The cast to a reference throws if the event doesn't collect a currency. Create() checks this
  // for the plain controller; events with growing plants must have the interface as well.
  GvntHudIconControllerCollectCurrency(GvntBase& gvnt, const Parts& parts)
      : GvntHudIconController(gvnt, parts), gvnt_cc(dynamic_cast<IGvntCollectingCurrency&>(gvnt)) {}

  void OnActivate(bool is_active) override {
    if (!parts.top_counter) return;
    // Zero stands both for a hidden icon and for an event with no currency at the moment; either
    // way the counter goes. The value is remembered for Refresh().
    const std::uint32_t currency = counted_currency = is_active ? gvnt_cc.GetCollectionCurrency() : 0;
    if (currency == 0) return parts.top_counter->SetActive(false);
    ShowCounter(*parts.top_counter, currency, true, SpriteFit::PreserveHeight,
                [&event = gvnt, &limit = parts.click_rate_limit] {
                  if (limit.Passed(Scenes::Get().clock.real_time)) Open(event);
                });
  }

  // The last reward of a track may lead to another currency.
  void Refresh() override {
    // If the counter was made for currency 5 and the event now collects 8, it is set up anew for
    // 8. A counter that was switched off is left off.
    if (counted_currency != 0 && counted_currency != gvnt_cc.GetCollectionCurrency()) OnActivate(true);
  }

  // Events that win a currency for a shop also have a mark while there is something to spend.
  bool NeedToShowMark() override { return HasSomethingToClaim() || gvnt.HasResourcesToSpend(); }
  std::uint32_t ClaimPendingDisplayedScore() override { return std::uint32_t(gvnt_cc.ClaimPendingDisplayedScore()); }

 private:
  // The same event as gvnt, seen through its currency interface.
  IGvntCollectingCurrency& gvnt_cc;
  std::uint32_t counted_currency = 0;  // by the HUD's top panel
};

class GvntHudIconControllerGrowPlants final : public GvntHudIconControllerCollectCurrency {
 public:
  GvntHudIconControllerGrowPlants(GvntGrowingPlantsBase& gvnt_gp, const Parts& parts)
      : GvntHudIconControllerCollectCurrency(gvnt_gp, parts), gvnt_gp(gvnt_gp) {}

  bool NeedToShowMark() override {
    // Takes the place of the inherited rule and doesn't call it, so resources to spend or a
    // pending reward give no mark by themselves here. The time of the last check of the pots
    // limits which flowers count as new.
    return gvnt_gp.CanPlantSeed() || gvnt_gp.HasNewDecor() ||
           gvnt_gp.NewPotsExistsWithStatus(EnumGvntPotStatus::Flower, gvnt.progress().GetLastPotsCheckTime());
  }

 private:
  GvntGrowingPlantsBase& gvnt_gp;
};

}  // namespace

std::unique_ptr<IGvntHudIconController> GvntHudIconController::Create(GvntBase& gvnt, const Parts& parts) {
  // The first match wins, so the order matters. The currency interface comes last because it is
  // the broadest: tested earlier, it would give an event with growing plants the plain controller.
  // An event that matches nothing gets none, and GvntButton then shows its icon without a mark or
  // a response to a press.
  if (auto* const mahjong = dynamic_cast<GvntMahjong*>(&gvnt))
    return std::make_unique<GvntHudIconControllerMahjong>(*mahjong, parts);
  if (auto* const merge = dynamic_cast<GvntMerge*>(&gvnt))
    return std::make_unique<GvntHudIconControllerMergeWinStreaks>(*merge, parts);
  if (auto* const attempts = dynamic_cast<GvntMergeAttemptRewards*>(&gvnt))
    return std::make_unique<GvntHudIconControllerMergeAttemptRewards>(*attempts, parts);
  if (auto* const quests = dynamic_cast<GvntWithQuestRewards*>(&gvnt))
    return std::make_unique<GvntHudIconControllerQuestRewards>(*quests, parts);
  if (auto* const garden = dynamic_cast<GvntGrowingPlantsBase*>(&gvnt))
    return std::make_unique<GvntHudIconControllerGrowPlants>(*garden, parts);
  if (dynamic_cast<IGvntCollectingCurrency*>(&gvnt))
    return std::make_unique<GvntHudIconControllerCollectCurrency>(gvnt, parts);
  return nullptr;
}

// An event with a place of its own leads there first. Its main window alone would close over a house without buttons.
static void OpenMain(GvntBase& gvnt) {
  auto* const place = dynamic_cast<IGvntWithLocation*>(&gvnt);
  if (!place) return gvnt.ui_actions.Main();
  G::self->idle_mode->OpenUIGvnt(gvnt);
  place->SetUIGvntMode();
}

// The special shop goes before everything else. A running event opens its main screen, and so does
// a finished one while UI_ATTENTION is off. With it on, a finished event leads to its offer of
// more time if that is running, and otherwise only asks for the outro through the flag.
void GvntHudIconController::Open(GvntBase& gvnt) {
  if (GvntExtensions::IsSpecialShopMode(gvnt)) return gvnt.ui_actions.SpecialShop();
  if (!GvntExtensions::IsFinishedOrTimedOut(gvnt) || !G::self->feature_list->IsEnable(EnumFeature::UI_ATTENTION))
    return OpenMain(gvnt);
  const auto* const prolongable = dynamic_cast<const IGvntWithSpecialOffer*>(&gvnt);
  SpecialOffer* const offer = prolongable ? prolongable->GetProlongSpecialOffer() : nullptr;
  if (offer && offer->IsRunning())
    offer->OnHUDIconClick(true);
  else
    UIGvntHelper::force_outro = true;
}

// Stricter than the button's own condition, which also accepts a tutorial in progress: during the
// tutorial the icon is there, but controllers that ask here keep the mark off.
bool GvntHudIconController::IsIntroduced() const {
  return gvnt.progress().HasSeenIntro() && GvntExtensions::IsTutorialComplete(gvnt);
}

bool GvntHudIconController::HasSomethingToClaim() const {
  const auto* const house = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  // Events that don't decorate the house have nothing to claim in this sense, so the answer for
  // them is false.
  return house && (house->HasNewDecor() || house->HasPendingReward() || house->HasPendingSpecialReward());
}

void GvntHudIconController::ShowScoreIcon(int index) const {
  if (!parts.score_anim_anchor_obj) return;
  // Switches all three pictures, so that the one from the previous score goes off: index 2 leaves
  // icon_02 on and turns icon_01 and icon_03 off. A picture that the icon lacks is skipped.
  for (int i = 1; i <= 3; ++i)
    if (SceneObject* icon = parts.score_anim_anchor_obj->Find(SCORE + Format("icon_{0:00}", {i})))
      icon->SetActive(i == index);
}

std::uint32_t GvntHudIconController::ClaimBoxes(const ItemAmount* box, std::uint32_t amount, int icon) const {
  // The box decides whether there is anything to tell; without it the amount is ignored. The 0
  // makes GvntButton start no animation.
  if (!box) return 0;
  ShowScoreIcon(icon);
  return amount;
}

}  // namespace game
