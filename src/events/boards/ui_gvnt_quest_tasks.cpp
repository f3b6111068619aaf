/*
 * Runs a quest board whose pages are built when first shown: a change of page hides the old root,
 * shows the new one, creates its panel if there is none yet and refreshes it. The quest panel
 * calls the board before and after its cards move, and a reward track hands over what was bought
 * through ApplyReward. When the event's time ends the timer only raises a flag, and SafeUpdate
 * keeps trying to leave the quests until nothing is playing.
 */
#include "events/boards/ui_gvnt_quest_tasks.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/button.h"
#include "events/boards/board_helpers.h"
#include "events/boards/flying_icon.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/windows/gvnt_windows.h"
#include "progression/record_names.h"
#include "tutorials/contextual_tutorials.h"
#include "tutorials/tutorial.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"
#include "world/festival/festival_zone_registry.h"

namespace game {
namespace {

constexpr float REWARD_FLIGHT_TIME = 0.25f;
constexpr const char* FLIGHT_LAYER = "panel_anchor/top_panel_anchor";

}  // namespace

void UIGvntQuestTasks::SafeStart() {
  gvnt_qr = &dynamic_cast<GvntWithQuestRewards&>(*base_gvnt);
  bonus_tooltip = std::make_unique<BonusTooltip>(*this, nullptr, Part("gift_message_bonus_with_text"));
  resource_counter = std::make_unique<ResourceCounter>(Part("panel_anchor/top_panel_anchor/top_panel_anim/counter"),
                                                       std::uint32_t(gvnt_qr->shop.currency));
  // All roots start hidden because ShowPage hides only the page it leaves; one left visible here
  // would stay beside the first page.
  for (const PageKind kind : {PageKind::Rewards, PageKind::Quests, PageKind::BonusRewards}) PageRoot(kind).Hide();
  InitMarks();
  InitTexts();
  const bool has_news = gvnt_qr->HasNotSeenQuestTaskProgress() || gvnt_qr->HasNotSeenReactivatedQuest();
  // A bonus board opens on the quests when they have something new to show, and otherwise on its
  // own page.
  const PageKind own = row->initial_page == PageKind::BonusRewards && has_news ? PageKind::Quests : row->initial_page;
  // The exchange clears the static flag, so one use of WayBack affects one opening of the board.
  PageKind first = std::exchange(need_show_last_page, false) ? last_page_kind : own;
  // An event that is not active has no Quests tab. With initial_page Quests and track Rewards,
  // marks_map then holds Rewards alone and the board falls back to it; SetPage would ignore Quests
  // and leave no page open.
  if (!marks_map.contains(first)) first = row->track;
  SetPage(first);
  GvntExtensions::PostponeReminder(*gvnt_qr);
}

void UIGvntQuestTasks::InitTexts() {
  Part("panel_anchor/panel_anim/title/text").Write(gvnt_qr->GetTitle());
  Part("panel_anchor/panel_anim/close_btn").OnPress([this] { OnExit(); });
  Part("panel_anchor/panel_anim/info_btn").OnPress([this] { OnInfo(); });
  Part("panel_anchor/top_panel_anchor/top_panel_anim/counter").OnPress([this] { GvntBoard::TellHowToEarn(*gvnt_qr); });
  // Cards or a purchase may be playing when the time ends, so the page is not changed from the
  // timer itself.
  GvntBoard::SetupTimer(Part("panel_anchor/panel_anim/time_counter/text"), *gvnt_qr, [this] { is_time_over = true; });
  GvntBoard::FillPodium(*this, *gvnt_qr);
}

// Tabs

void UIGvntQuestTasks::InitMarks() {
  InitMark(row->track, "top_mark_left", L::T("Награды"));
  if (GvntExtensions::IsActive(*gvnt_qr)) {
    InitMark(PageKind::Quests, "top_mark_right", L::T("Задания"));
  } else {
    Part("panel_anchor/panel_anim/top_marks_tgl/top_mark_right").Hide();
    // Without a Quests tab the board cannot show these tasks on cards, so they are claimed here.
    gvnt_qr->ClaimNotSeenTasks();
  }
  UpdateMark(true);
}

void UIGvntQuestTasks::InitMark(PageKind kind, const char* tab, std::string caption) {
  const Place mark = Part(std::string("panel_anchor/panel_anim/top_marks_tgl/") + tab);
  mark["image_off/text"].Write(caption);
  mark["image_on/text"].Write(caption);
  auto& toggle = mark.As<Toggle>();
  // Done before the handler is added, so setting up the tabs opens no page.
  toggle.SetSilently(false);
  toggle.on_changed.Add([this, kind](bool is_on) {
    if (is_on) SetPageByClick(kind);
  });
  marks_map[kind] = &toggle;
}

// Shows on the left tab whether the track has a reward that can be exchanged now. The first call
// sends "opened" or "closed" in any case; later calls send "open" or "close" only if the answer
// differs from mark_is_on, so repeated calls do not restart the animation.
void UIGvntQuestTasks::UpdateMark(bool immediately) {
  const bool can_exchange = row->track == PageKind::Rewards ? gvnt_qr->CanExchangeCurrentReward()
                                                            : gvnt_qr->CanExchangeCurrentSpecialReward();
  auto& animator = Place(marks_map.at(row->track)->Owner())["icon_mark"].As<Animator>();
  if (immediately)
    animator.SetTrigger(can_exchange ? "opened" : "closed");
  else if (can_exchange != mark_is_on)
    animator.SetTrigger(can_exchange ? "open" : "close");
  mark_is_on = can_exchange;
}

// Pages

void UIGvntQuestTasks::SetPage(PageKind kind) {
  if (current_page == kind || !marks_map.contains(kind)) return;
  marks_map.at(kind)->Set(true);
  ShowPage(kind);
  last_page_kind = kind;
}

void UIGvntQuestTasks::SetPageByClick(PageKind kind) {
  if (current_page == kind) return;
  // Silent, so that bringing the tabs into line does not call this handler again.
  for (const auto& [tab, toggle] : marks_map) toggle->SetSilently(tab == kind);
  ShowPage(kind);
}

// Unlike SetPage, this also opens a page without a tab, such as the bonus page on a board whose
// track is Rewards. ShowPage goes first, so a tab handler that runs on Set finds current_page
// already equal to kind and does nothing.
void UIGvntQuestTasks::ForceRewardsPage(PageKind kind) {
  ShowPage(kind);
  if (marks_map.contains(kind)) marks_map.at(kind)->Set(true);
}

Place UIGvntQuestTasks::PageRoot(PageKind kind) {
  switch (kind) {
    case PageKind::Rewards: return Part("panel_anchor/panel_anim/content_rewards");
    case PageKind::Quests: return Part("panel_anchor/panel_anim/content_tasks");
    case PageKind::BonusRewards: break;
  }
  return Part("panel_anchor/panel_anim/content_end");
}

void UIGvntQuestTasks::ShowPage(PageKind kind) {
  if (current_page == kind) return;
  if (current_page) PageRoot(*current_page).Hide();
  current_page = kind;
  PageRoot(kind).Show();
  // Has to come before the refresh below, which uses the panel without a null check.
  CreatePage(kind);
  if (kind == PageKind::Quests) {
    quests->UpdateSlots();
    quests->UpdateTaskProgress();
  } else {
    Track(kind)->UpdateCards();
  }
}

// Builds a panel once for each kind and keeps it until OnClose, so returning to a tab costs only a
// refresh.
void UIGvntQuestTasks::CreatePage(PageKind kind) {
  if (kind == PageKind::Quests) {
    if (quests) return;
    PageRoot(kind)["bottom_message/text_01"].Write(
        ExchangeTrackPage::Describe(*gvnt_qr, row->track == PageKind::BonusRewards));
    quests = std::make_unique<QuestTaskPanel>(PageRoot(kind), *gvnt_qr, *this, *this);
  } else if (!Track(kind)) {
    const ExchangeTrackPage::Callbacks callbacks{[this] { OnNotEnoughResources(); },
                                                 [this](const auto& rewards) { ApplyReward(rewards); }};
    tracks[kind] =
        std::make_unique<ExchangeTrackPage>(PageRoot(kind), *gvnt_qr, kind == PageKind::BonusRewards, *resource_counter,
                                            Part(FLIGHT_LAYER), *bonus_tooltip, *this, callbacks);
  }
}

void UIGvntQuestTasks::SafeUpdate() {
  if (!full_opened) full_opened = GvntBoard::IsFullyOpen(*this);
  // The cards advance only while their page is on screen, the window is fully open and
  // tutorial_mode is off.
  if (full_opened && !tutorial_mode && quests && current_page == PageKind::Quests) quests->Update();
  if (is_time_over) LeaveQuestsForGood();
}

// Calls from the cards

void UIGvntQuestTasks::BeforeQuestTaskSlotsUpdate() {
  // Taken before the cards pay, so that AfterQuestTaskSlotsUpdate can tell a reward that has just
  // come within reach from one that was there already.
  could_exchange = gvnt_qr->CanExchangeCurrentReward();
}

Task<void> UIGvntQuestTasks::PlayRewardFlightAnim(SlotView& slot) {
  resource_counter->Hold(true);
  co_await FlyIcon(slot.reward_icon, resource_counter->icon, Part(FLIGHT_LAYER), REWARD_FLIGHT_TIME);
  resource_counter->Hold(false);
}

void UIGvntQuestTasks::AfterQuestTaskSlotsUpdate() {
  UpdateMark(false);
  // Turns to the rewards only when the answer went from no to yes. A board whose track is
  // BonusRewards has no Rewards tab, and SetPage then does nothing.
  if (gvnt_qr->CanExchangeCurrentReward() && !could_exchange) ShowRewards();
  CheckRewardTutorial();
}

bool UIGvntQuestTasks::CheckRewardTutorial() const {
  const std::uint32_t id = G::self->contextual_tutorial->GetGVNTTutorialToRun(gvnt_qr->hub);
  return id != 0 && gvnt_qr->hub.tutorial->RunTutorial(id);
}

// Rewards that were bought

void UIGvntQuestTasks::ApplyReward(const SettledItems& rewards) {
  const SeparatedGvntItems sorted = GvntExtensions::SeparateAllGvntItems(rewards, *gvnt_qr->hub.configs);
  if (!sorted.geo_society_decor.empty()) ApplyGeoSocietyDecor(sorted.geo_society_decor[0].proto_id);
  // With boxes among the rewards the way back restores the remembered page; without them it leads
  // to the shop. If TryPresent returns false, the board only refreshes its mark.
  const auto back = sorted.boxes.empty() ? GvntWindows::ReturnToShop(*gvnt_qr, false) : WayBack();
  if (!GvntBoard::TryPresent(*this, *gvnt_qr, rewards, back)) UpdateMark(false);
}

void UIGvntQuestTasks::ApplyGeoSocietyDecor(std::uint32_t decor_id) {
  gvnt_qr->progress().SetItemSeen(GvntExtensions::PlaceOfSeenMark(*gvnt_qr, *gvnt_qr->hub.configs, decor_id), true);
  GeoSocietyUtil::AnimateAppliedGeoSocietyDecor(decor_id).Forget();
}

std::function<void()> UIGvntQuestTasks::WayBack() const {
  // Captures the event and the page instead of the board, because the window may be closed by the
  // time this runs.
  return [event = gvnt_qr, page = row->initial_page] {
    need_show_last_page = true;
    TryOpen(*event, page);
  };
}

void UIGvntQuestTasks::OnNotEnoughResources() {
  CloseSelf();
  gvnt_qr->ui_actions.NotEnoughResources(0, WayBack());
}

// Ways into the window and out of it

void UIGvntQuestTasks::TryOpen(GvntWithQuestRewards& event, PageKind initial_page) {
  if (!GvntBoard::CanOpen(event)) return;
  switch (initial_page) {
    case PageKind::Rewards: return event.ui_actions.Shop();
    case PageKind::Quests: return event.ui_actions.Main();
    case PageKind::BonusRewards: return event.ui_actions.SpecialShop();
  }
}

void UIGvntQuestTasks::Play() {
  GvntBoard::Play(*this, *gvnt_qr);
}

void UIGvntQuestTasks::OnInfo() {
  if (row->initial_page == PageKind::BonusRewards) return gvnt_qr->ui_actions.InfoBonus();
  // The board can be gone when the info window calls back, so it is held by a Ref and checked.
  gvnt_qr->ui_actions.Info([board = Ref(this)] {
    if (board) board->Play();
  });
}

// LeaveQuestsForGood waits until the cards have played and paid everything.
void UIGvntQuestTasks::LeaveQuestsForGood() {
  const bool sells = std::ranges::any_of(tracks, [](const auto& track) { return track.second->IsBusy(); });
  // Returning here leaves is_time_over set, so SafeUpdate tries again on the next frame.
  if (!full_opened || sells || (quests && quests->IsBusy())) return;
  is_time_over = false;
  // The bonus page needs both completed progress and a special shop, whose id is 0 when there is
  // none; otherwise the rewards are shown.
  const bool has_bonus = gvnt_qr->progress().IsProgressCompleted() && gvnt_qr->GetSpecialShopId() != 0;
  ForceRewardsPage(has_bonus ? PageKind::BonusRewards : PageKind::Rewards);
  if (const Place label = PageRoot(*current_page).Find("bottom_message/text_01")) label.Write("");
  if (marks_map.contains(PageKind::Quests)) marks_map.at(PageKind::Quests)->SetEnabled(false);
}

void UIGvntQuestTasks::OnExit() {
  CloseSelf();
  GvntBoard::LeaveTo(*gvnt_qr);
}

bool UIGvntQuestTasks::OnAndroidBack() {
  OnExit();
  return true;
}

void UIGvntQuestTasks::OnClose() {
  // The pages go before the rest of the window because they were given references to the board,
  // and the tracks also to the counter and the tooltip.
  quests.reset();
  tracks.clear();
  UIGvntShopBase::OnClose();
}

}  // namespace game
