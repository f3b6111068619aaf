/*
 * Joins two panels: the quest panel plays the cards, and the exchange panel receives the currency
 * they earn and turns it into rewards. The quest panel reaches the board through BeforeCards,
 * PlayRewardFlightAnim and AfterCards, which may run a tutorial, fly the icon and make one
 * exchange. A reward then leads to the shop, to a presentation with a way back to this board, or
 * just to a refresh of the exchange panel.
 */
#include "events/boards/ui_gvnt_quest_tasks_v2.h"

#include "common/l.h"
#include "events/boards/board_helpers.h"
#include "events/boards/flying_icon.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/windows/gvnt_windows.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr float SLOW_REWARD_FLIGHT_TIME = 0.5f, EXCHANGE_PAUSE = 0.5f;
constexpr const char* CARDS = "panel_anchor/panel_anim/content_tasks";

}  // namespace

void UIGvntQuestTasksV2::SafeStart() {
  gvnt_qr = &dynamic_cast<GvntWithQuestRewards&>(*base_gvnt);
  track = std::make_unique<RewardTrack>(*gvnt_qr, row->is_bonus_mode);
  InitTexts();
  bonus_tooltip =
      std::make_unique<BonusTooltip>(*this, Part("gift_message_bonus_bank"), Part("gift_message_bonus_with_text"));
  // The track is made earlier because this panel takes a reference to it, and the quest panel is
  // made later because its callbacks use this one.
  exchange_panel = std::make_unique<ExchangeSequencePanel>(
      Part("left_panel_anchor"), *track,
      ExchangeSequencePanel::Callbacks{
          [this] { OnInfo(); }, [this] { GoToShop(); },
          [this](const SceneObject& icon, const auto& reward) { bonus_tooltip->ShowAbove(icon, reward); }});
  quest_task_panel = std::make_unique<QuestTaskPanel>(Part(CARDS), *gvnt_qr, *this, *this);
  // When the exchange panel resets, the quest panel repeats its check after the cards, so a
  // further reward need not wait for another card.
  exchange_panel->OnReset = [this] { quest_task_panel->CheckAfterCards(); };
  GvntBoard::FillPodium(*this, *gvnt_qr);
  GvntExtensions::PostponeReminder(*gvnt_qr);
}

void UIGvntQuestTasksV2::InitTexts() {
  Part("panel_anchor/panel_anim/title/text").Write(gvnt_qr->GetTitle());
  Part("panel_anchor/panel_anim/content_tasks/bottom_message/text_01")
      .Write(L::T("Получайте {0} за выполнение заданий", {gvnt_qr->texts.resource_in_nominative_case()}));
  Part("panel_anchor/panel_anim/content_tasks/bottom_message").Show(GvntExtensions::HasMoreToWin(*gvnt_qr));
  Part("ui_safe_area/top_panel_anchor/close_btn").OnPress([this] { OnExit(); });
  Part("ui_safe_area/top_panel_anchor/help_btn").OnPress([this] { OnInfo(); });
  GvntBoard::SetupTimer(Part("panel_anchor/panel_anim/time_counter/text"), *gvnt_qr, [this] { OnTimeRunOut(); });
}

void UIGvntQuestTasksV2::OnTimeRunOut() {
  Part("panel_anchor/panel_anim/content_tasks/bottom_message").Hide();
}

void UIGvntQuestTasksV2::SafeUpdate() {
  if (!quest_task_panel) return;  // it closes
  // The first frame does nothing, the second scrolls, and from the third on the board asks whether
  // the window is fully open. On the frame when it is, UpdateTaskProgress runs once and Update
  // follows in the same call.
  if (++frames == 2) quest_task_panel->ScrollToFirstAvailableSlot();
  if (!full_opened && frames > 2 && GvntBoard::IsFullyOpen(*this)) {
    full_opened = true;
    quest_task_panel->UpdateTaskProgress();
  }
  if (full_opened) quest_task_panel->Update();
}

// Ways into the window and out of it

void UIGvntQuestTasksV2::Play() {
  GvntBoard::Play(*this, *gvnt_qr);
}

void UIGvntQuestTasksV2::GoToShop() {
  CloseSelf();
  gvnt_qr->ui_actions.Shop();
}

void UIGvntQuestTasksV2::OnInfo() {
  const auto play = [board = Ref(this)] {
    if (board) board->Play();
  };
  if (row->is_bonus_mode)
    gvnt_qr->ui_actions.InfoBonus(play);
  else
    gvnt_qr->ui_actions.Info(play);
}

void UIGvntQuestTasksV2::OnExit() {
  CloseSelf();
  GvntBoard::LeaveTo(*gvnt_qr);
}

bool UIGvntQuestTasksV2::OnAndroidBack() {
  OnExit();
  return true;
}

void UIGvntQuestTasksV2::OnClose() {
  // The quest panel goes first, since its callbacks use the exchange panel. Its null pointer also
  // makes SafeUpdate stop at once.
  quest_task_panel.reset();
  exchange_panel.reset();
  UIGvntBase::OnClose();
}

// Rewards that the cards earn

Task<void> UIGvntQuestTasksV2::BeforeCards() {
  // The tutorial is started only on a bonus board, and only if no other one is running and this
  // one is neither complete nor active; in any other case the cards go on without delay.
  if (!row->is_bonus_mode || gvnt_qr->hub.tutorial->IsBusy() ||
      GvntExtensions::IsSpecialShopTutorialComplete(*gvnt_qr) || GvntExtensions::IsSpecialShopTutorialActive(*gvnt_qr))
    co_return;
  GvntExtensions::RunSpecialShopTutorial(*gvnt_qr, nullptr);
  const auto is_over = [&tutorial = *gvnt_qr->hub.tutorial] { return !tutorial.IsBusy(); };
  // Keeps the cards waiting until the tutorial is no longer busy.
  co_await Until(is_over);
}

Task<void> UIGvntQuestTasksV2::PlayRewardFlightAnim(SlotView& slot) {
  exchange_panel->resource_counter.Hold(true);
  co_await FlyIcon(slot.reward_icon, &exchange_panel->GetFlightTarget(), Part("ui_safe_area"), SLOW_REWARD_FLIGHT_TIME);
  // The panel takes in the new amount after the icon has landed and before its counter is
  // released.
  exchange_panel->Update();
  exchange_panel->resource_counter.Hold(false);
  if (exchange_panel->IsRewardAvailable()) co_await Seconds{EXCHANGE_PAUSE};
}

Task<void> UIGvntQuestTasksV2::AfterCards() {
  if (!exchange_panel->IsRewardAvailable() || !exchange_panel->CanExchange()) co_return;
  // An optional, so that the lock can be dropped before the coroutine ends: input is shut during
  // the exchange and the half second after it, and open again before ApplyReward brings up another
  // window.
  std::optional<InputLock> lock(std::in_place);
  const auto reward = exchange_panel->Exchange();
  co_await Seconds{EXCHANGE_PAUSE};
  lock.reset();
  if (reward) ApplyReward(*reward);
}

void UIGvntQuestTasksV2::ApplyReward(const SettledItems& reward) {
  const SeparatedGvntItems sorted = GvntExtensions::SeparateAllGvntItems(reward, *gvnt_qr->hub.configs);
  // Decor is not presented here: the board closes and the shop opens, whatever else the reward
  // holds.
  if (!sorted.geo_society_decor.empty()) return GoToShop();
  const auto back =
      row->is_bonus_mode ? GvntWindows::ReturnToSpecialShop(*gvnt_qr) : GvntWindows::ReturnToMain(*gvnt_qr);
  if (!GvntBoard::TryPresent(*this, *gvnt_qr, reward, back)) exchange_panel->Update();
}

}  // namespace game
