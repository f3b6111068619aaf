#include "world/hud/ui_idle_hud.h"

#include <algorithm>

#include "account/showcase/cross_promo_showcase_indicator.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/hud/battle_pass_button.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/derby/derby_button.h"
#include "competitions/regatta/regatta_button.h"
#include "competitions/river_rumble/river_rumble_button.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/tournaments/hud/tmnt_button.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene.h"
#include "events/gvnt_hub.h"
#include "events/hud/gvnt_button.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/daily_quests/daily_quest_progress.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/lives/lives_counter_view.h"
#include "script/nodes/animation_event_listener.h"
#include "shop/ads/icon_ads_chest.h"
#include "shop/offers/update/update_offer_button.h"
#include "shop/stock_counter.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_hint_core_loop.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/home_at_rest.h"
#include "world/hud/mail/icon_mail.h"
#include "world/hud/parts/double_level_reward_popup.h"
#include "world/hud/parts/icon_facebook.h"
#include "world/hud/parts/quest_objective_popup.h"
#include "world/hud/parts/quests_button.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"
#include "world/quests/windows/ui_quest_marker.h"

namespace game {
namespace {

constexpr int DAILY_QUEST_BAR_ORDER = 490;  // above the window's own

// OpenAnewWhenSeen puts a new HUD in the place of this one when the windows above have gone: most texts are set as it
// opens.
Task<void> OpenAnewWhenSeen(Ref<UIIdleHud> hud) {
  const auto is_seen = [] { return !UI::HaveOpenWindowOrDialog() && !UIIdleHudBase::IsHidden(); };
  co_await Until{is_seen};
  hud->CloseSelfImmediately();
  G::self->idle_mode->OpenIdleHud();
}

}  // namespace

UIIdleHud::UIIdleHud() = default;
UIIdleHud::~UIIdleHud() = default;

void UIIdleHud::OnCreated() {
  animation_events = AddComponentOnce<AnimationEventListner>(Owner()).on_event.Subscribe(
      [this](const std::string& name) { OnAnimationEvent(name); });
  AddComponentOnce<HomeAtRest>(Owner());
}

void UIIdleHud::Start() {
  LetGoOfLocked();
  InitLeftPanel();
  InitRightPanel();
  InitDailyQuestProgressBar();
  InitPlayButton();
  InitCounters();
  InitClubIcon();
  InitQuestPopup();
  quest_events = G::self->quests()->notifications.OnEvent.Subscribe([this](const auto&) { OnQuestEvent(); });
  AddComponentOnce<QuestsButton>(Part("ui_safe_area/book_btn_anchor/book_btn_anim"));
  InitBottomPanel();
  InitSettingsCorner();
  InitDoubleLevelRewardPopup();
  levels_manager->GetMainSequence()->conductor.ResetAmountLevelsInRow();
  StartRoutine(WaitFullOpen());
}

Place UIIdleHud::TopPanel() {
  return Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_panel_layout");
}

Place UIIdleHud::BottomPanel() {
  return Part("ui_safe_area/book_btn_anchor/book_btn_anim/bottom_panel");
}

// LetGoOfLocked is for players who have just done the last task that held an event or season back. Until the next sync,
// its icon would still send them to their tasks.
void UIIdleHud::LetGoOfLocked() {
  TryIcon("battle_pass", [] { G::self->battle_pass_hub->RecheckStoryLocks(); });
  TryIcon("gvnt", [] { G::self->gvnt_hub->RecheckStoryLocks(); });
}

// Icons that rank the same stand in the order of these lines.
void UIIdleHud::InitLeftPanel() {
  cont_left_icon_tmp = Part("ui_safe_area/left_panel_anchor/left_panel_anim/icon_anchor_01");
  cont_left_icon_tmp->SetActive(false);
  TopPanel()["seed_counter"].Hide();

  TryIcon("update_offer", [this] {
    AddLeftIcon<UpdateOfferButton>({.name = "update_offer", .priority = IconReminder::Priority::UPDATE_OFFER})
        .Init(*G::self->update_offer_hub, EnumIconPlace::LEFT);
  });
  AddLeftIcon<BattlePassButton>({.name = "battle_pass", .priority = IconReminder::Priority::BATTLE_PASS});
  TryIcon("gvnt", [this] {
    AddLeftIcon<GvntButton>({"gvnt"}).Init(*G::self->gvnt_hub, TopPanel()["seed_counter"]);
    AddLeftIcon<ProlongedGvntButton>({"prolonged_gvnt"}).Init(*G::self->gvnt_hub, {});
  });
  TryIcon("tmnt", [this] { TmntButton::AddIcons(*this); });
  TryIcon("high_society", [this] { TmntButton::AddHighSocietyIcon(*this); });
  AddLeftIcon<DerbyButton>(
      {.name = "derby", .asset = "ui/idle_screen_icons/event/race", .reminder = "derby_anim/race_btn/image"});
  AddLeftIcon<RegattaButton>({RegattaButton::NAME, RegattaButton::ASSET, RegattaButton::REMINDER});
}

void UIIdleHud::InitDailyQuestProgressBar() {
  for (const std::string screen : {"ui_safe_area/daily_quests_kit", "ui_safe_area/daily_quests_lockbox_screen"}) {
    Part(screen + "/continue_btn_anchor/continue_btn/image/text").Write(L::T("Нажмите для продолжения"));
    Part(screen + "/ui_safe_area/title_txt").Write(L::T("Поздравляем!"));
  }
  const Place counter = TopPanel().Find("daily_quests_counter");
  if (!counter) return;
  daily_quest_progress = &AddComponentOnce<UIDailyQuestProgress>(counter);
  daily_quest_progress->data = std::make_unique<QuestProgressDataQuestAnimation>(*G::self->daily_quests);
  daily_quest_progress->Init();
  counter["image"].As<Canvas>().order = AsComponent<Canvas>(Owner()).order + DAILY_QUEST_BAR_ORDER;
}

UIDailyQuestProgress* UIIdleHud::GetDailyQuestProgress() const {
  return daily_quest_progress.Get();
}

void UIIdleHud::InitPlayButton() {
  const Place root = Part("ui_safe_area/play_btn_anchor/play_btn_anim");
  play_button = std::make_unique<BtnPlayNextLevel>(root, *levels_manager, OnNextLevel, true);
}

void UIIdleHud::InitCounters() {
  InitLivesCounter(TopPanel()["life_counter/time_counter"]);
  InitMoneyCounter(TopPanel()["coins_counter/plate"]);
  const Place stars = TopPanel()["star_counter"];
  stars_counter = &UIExtensions::MakeStockCounter(stars["image/text_counter"], std::uint32_t(EnumStock::M3_STAR));
  stars.OnPress([] { UI::OpenAsync<UIHintCoreLoop>().Forget(); });
}

void UIIdleHud::InitBottomPanel() {
  if (const Place chest = BottomPanel().Find("chest_ads")) {
    ads_chest_button =
        std::make_unique<IconAdsChest>(chest, *G::self->idle_mode->ads_video_chest_reward, *G::self->ab_testing);
    ads_chest_button->Setup();
  }
  if (const Place river = BottomPanel().Find("river_rumble"))
    TryIcon("river_rumble", [this, river] {
      AddIcon<RiverRumbleMainScreenButton>(bottom_icons, river, {"river_rumble"})
          .Init(*G::self->river_rumble_hub->icon_controller);
    });
}

void UIIdleHud::InitSettingsCorner() {
  const Place corner = Part("ui_safe_area/top_panel_anchor/top_panel_anim/tuning_btn_anchor");
  UIExtensions::SetupTechSupportIndicator(corner);
  corner["tuning_btn"].OnPress(ShowUISettings);
  const Place mark = corner["club_icon_mark"];
  if (levels_manager->GetCurrentLevelNumber() < CROSS_PROMO_INDICATOR_UNLOCK_LEVEL)
    mark.Hide();
  else
    AddComponentOnce<CrossPromoShowcaseIndicator>(mark);
}

void UIIdleHud::ShowUISettings() {
  UI::OpenSync(WindowClass::Named("UISettings"));
}

void UIIdleHud::OnAnimationEvent(const std::string& name) {
  if (name == "full_open") OnFullOpen();
  if (name == "can_accept_rewards") can_accept_rewards = true;
}

void UIIdleHud::OnQuestEvent() {
  UIQuestMarker::Refresh();
}

Task<void> UIIdleHud::WaitFullOpen() {
  do co_await NextFrame{};
  while (anims->helper->IsBusy());
  if (const auto action = std::exchange(after_full_open, nullptr)) action();
  is_fully_open = true;
  co_await ShakeParty();
}

// ShakeParty shakes one mark at a time. Marks that come during a round wait for the next.
Task<void> UIIdleHud::ShakeParty() {
  const Clock& clock = Scenes::Get().clock;
  co_await Seconds{WAIT_BEFORE_START_SHAKE_PARTY_SEC};
  for (;; co_await NextFrame{}) {
    std::erase_if(icon_reminders, [](const Ref<IconReminder>& reminder) { return !reminder; });
    std::ranges::stable_sort(icon_reminders, {}, [](const Ref<IconReminder>& reminder) { return reminder->priority; });
    const float began = clock.time;
    const IconReminders round = icon_reminders;
    for (const Ref<IconReminder>& reminder : round)
      if (reminder && reminder->Owner().IsActive() && reminder->Shake()) co_await Seconds{wait_after_shake};
    if (clock.time - began < WAIT_BEFORE_START_SHAKE_PARTY_SEC) co_await Seconds{WAIT_BEFORE_START_SHAKE_PARTY_SEC};
  }
}

void UIIdleHud::Update() {
  play_button->UpdatePlayTestButton();
  mail_button->CheckNew();
  mail_button_for_vip->CheckNew();
  CheckActivities();
  CheckNewClubGifts();
  CheckClubNotification();
  CheckClubsAvailability();
  CheckMyLastClub();
  CheckBankMarketingActions(false);
  fb_button->ShowIfNecessary();
  if (ads_chest_button) ads_chest_button->Refresh();
  RecalcRightIconsAmountIfNecessary();
}

void UIIdleHud::OnClose() {
  quest_events.Leave();
  if (double_level_reward_popup) double_level_reward_popup->Hide();  // it may close before it has started
  UIWindowBase::OnClose();
}

void UIIdleHud::HandleLanguageChange() {
  if (!lives_view) return;
  SetupLivesCounterMaxLabel();
  if (auto* timer = GetFirstComponent<TimerView>(lives_view->Owner())) timer->ForceRefresh();
  money_counter->ForceRefresh();
  double_level_reward_popup->HandleLanguageChange();
  left_icons.HandleLanguageChange();
  right_icons.HandleLanguageChange();
  StartRoutine(OpenAnewWhenSeen(this));
}

bool UIIdleHud::OnAndroidBack() {
  if (!quest_popup_root || !quest_popup_root->IsActiveSelf()) return false;
  QuestPopupClose();
  return true;
}

IRewardsFlightTarget* UIIdleHud::GetFlightTargetForStar() {
  if (!stars_counter) return nullptr;
  const Place icon = Place(*stars_counter->Owner().Parent())["star_icon"];
  return &RewardsFlightTargetStockCounter::Setup(icon, *stars_counter);
}

bool UIIdleHud::IsReadyForRewardTargetFlight() {
  return can_accept_rewards || !anims->helper->IsBusy();
}

}  // namespace game
