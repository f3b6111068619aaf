// The windows and levels that buttons, tutorials and the story ask for. Each takes the HUD away where it needs the
// screen, and sees to it that the HUD comes back.
#include <algorithm>

#include "common/g.h"
#include "core/log.h"
#include "events/event_windows.h"
#include "events/gvnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "minievents/mesa_manager.h"
#include "minievents/sequence/mesa_ui_m3_sequence.h"
#include "minievents/serial/mesa_serial.h"
#include "progression/inventory/inventory.h"
#include "progression/progression_windows.h"
#include "script/nodes/flow_nodes.h"
#include "shop/shop_windows.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/tasks/hud_tasks.h"
#include "world/markers.h"
#include "world/quests/quest.h"
#include "world/quests/windows/ui_quest_list.h"
#include "world/quests/windows/ui_quest_not_enough_stars.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/story/seamless_transition_preloading.h"

namespace game {
namespace {

constexpr float GVNT_MAIN_WINDOW_DELAY = 0.2f;

EnumQuestActionKind ActionKindOf(const QuestTask& task) {
  return task.conf->action.kind;
}

bool Lacks(const QuestTask& task, EnumStock stock) {
  return std::ranges::any_of(task.GetCost(), [stock](const ItemAmount& item) {
    return item.proto_id == std::uint32_t(stock) && !G::self->player_inventory->Has({item});
  });
}

void CloseQuestLists() {
  UI::Close<UIQuestList>({.state_mask = UI::Open});
}

bool IsStillAvailable(const GvntBase* gvnt) {
  return std::ranges::count(G::self->gvnt_hub->available, gvnt) > 0;
}

}  // namespace

// The task that the player is busy with

void GameModeIdle::OnQuestTaskUpdate(TaskStatus status, QuestTask& task, Quest* quest) {
  if (status == TaskStatus::Started) PrepareQuestTask(task);
  if (status == TaskStatus::NotStartedNoResources) {
    if (Lacks(task, EnumStock::MONEY) && !Lacks(task, EnumStock::M3_STAR))
      OpenBank(nullptr, nullptr);
    else
      ShowNotEnoughStars();
  }
  if (status == TaskStatus::Cancelled) CancelQuestTask(task);
  if (status == TaskStatus::Completed) ReplacementMonitorEnable(true);
  UpdateCharacters(status, task);
  scene_preloading().OnQuestTaskEvent(status, task, quest);
}

// A tutorial needs the HUD, to point at it.
void GameModeIdle::PrepareQuestTask(const QuestTask& task) {
  if (ActionKindOf(task) != EnumQuestActionKind::Tutorial) {
    ReplacementMonitorEnable(false);
    CloseHud();
  } else if (ui) {
    ui->QuestPopupClose();
  }
}

void GameModeIdle::CancelQuestTask(const QuestTask& task) {
  if (ActionKindOf(task) == EnumQuestActionKind::Tutorial) return;
  ReplacementMonitorEnable(true);
  OpenHud();
}

// UpdateCharacters hides the characters, who would stand in front of what is being chosen. After a choice the cutscene
// places them.
void GameModeIdle::UpdateCharacters(TaskStatus status, const QuestTask& task) {
  WorldScene* const world = world_env().world.get();
  if (!world || ActionKindOf(task) != EnumQuestActionKind::Decorate) return;
  if (status == TaskStatus::Started) world->CharactersShow(false);
  if (status == TaskStatus::Cancelled) world->CharactersShow(true);
}

void GameModeIdle::ShowNotEnoughStars() {
  const auto init = [](UIQuestNotEnoughStars& window) { window.sequence = G::self->m3_levels->GetMainSequence(); };
  UI::OpenAsync<UIQuestNotEnoughStars>({.init = init, .and_then = [this] { HideQuestPopup(); }}).Forget();
}

// Without a life for the level, the HUD has given way to the offer of more.
void GameModeIdle::HideQuestPopup() {
  if (ui && ui->IsEnabled() && !M3GameRuns()) ui->QuestPopupClose();
}

void GameModeIdle::ShowQuestList() {
  UIIdleHudBase::Hide();
  UI::OpenAsync<UIQuestList>().Forget();
}

void GameModeIdle::ShowQuestReward(QuestPack& pack) {
  ScheduleUIScript(MakeNode<ShowQuestProgress>(&pack));
}

// The offer of more lives. Afterwards whatever had the screen gets it back.

void GameModeIdle::ShowMoreLives() {
  if (IsUIModeGvnt() && ui_gvnt) {
    UI::Close(WindowClass::Named("UIGvntLocationHud"), {.state_mask = UI::Open});
    return ShowMoreLivesGvnt();
  }
  CloseHudForCurLocation();
  if (ui_mode == IdleUIMode::RiverRumble && ui_river_rumble) return ShowMoreLivesRiverRumble();
  if (TryShowMoreLivesMesa()) return;
  if (UI::Find(WindowClass::Named("UIRiverRumbleMainScreen")))
    ShowMoreLivesRiverRumble();
  else if (MesaSerial* serial =
               MesaUISerial::FindShown())  // a lesson has opened it, and the house is still the house's
    ShowMoreLivesSerial(*serial);
  else
    ShowMoreLivesRegular();
}

bool GameModeIdle::TryShowMoreLivesMesa() {
  if (ui_mode != IdleUIMode::Mesa) return false;
  if (!ui_mesa) return false;
  if (auto* with_lives = dynamic_cast<MesaUIM3Sequence*>(ui_mesa->ui.get()))
    with_lives->ShowAddLives();
  else if (auto* serial = dynamic_cast<MesaSerial*>(ui_mesa))
    ShowMoreLivesSerial(*serial);
  else
    return false;
  return true;
}

void GameModeIdle::ShowMoreLivesRegular() {
  UI::OpenAsync(WindowClass::Named("UIAddLives"),
                {.and_then = [this] { OpenHudForCurLocation(); }, .wait_other_ui = false})
      .Forget();
}

// The place's HUD is the way home, also when the event has gone meanwhile.
void GameModeIdle::ShowMoreLivesGvnt() {
  const auto give_back = [this, event = ui_gvnt] {
    if (entered) ShowGvntLocationHud(*event);
  };
  UI::OpenAsync(WindowClass::Named("UIAddLives"), {.and_then = give_back}).Forget();
}

void GameModeIdle::ShowMoreLivesSerial(MesaSerial& serial) {
  const auto give_back = [this, &serial] {
    if (!entered) return;
    if (UIWindowBase* main = UI::Find(*serial.ui->GetMainUIType()))
      main->anims->PlayOpenAnim();
    else
      serial.ui->ShowMainUI();
  };
  UI::OpenAsync(WindowClass::Named("UIAddLives"), {.and_then = give_back}).Forget();
}

void GameModeIdle::ShowMoreLivesRiverRumble() {
  const auto give_back = [this] {
    if (auto* screen = UI::Find(WindowClass::Named("UIRiverRumbleMainScreen")))
      screen->anims->PlayOpenAnim();
    else
      OpenHudForCurLocation();
  };
  UI::OpenAsync(WindowClass::Named("UIAddLives"), {.and_then = give_back, .wait_other_ui = false}).Forget();
}

// Other windows

void GameModeIdle::ShowBank(OnPurchase on_success, Action on_cancel, PriorityOffers priority_offers) {
  ShowBank(true, std::move(on_success), std::move(on_cancel), std::move(priority_offers));
}

void GameModeIdle::ShowBankWithoutRemindAboutActiveSpecialOffer(OnPurchase on_success, Action on_cancel,
                                                                PriorityOffers priority_offers) {
  ShowBank(false, std::move(on_success), std::move(on_cancel), std::move(priority_offers));
}

void GameModeIdle::ShowBank(bool remind_about_offer, OnPurchase on_success, Action on_cancel,
                            PriorityOffers priority_offers) {
  UIIdleHudBase::Hide();
  const BankVisit visit{.on_success = std::move(on_success),
                        .on_cancel = std::move(on_cancel),
                        .priority_offers = std::move(priority_offers),
                        .reminds_of_offer = remind_about_offer};
  OpenBank(visit, UIIdleHudBase::Show);
}

void GameModeIdle::ShowMail(std::shared_ptr<ILetter> letter, Action on_close, bool last_letter) {
  UIIdleHudBase::Hide();
  UIMarkersUtil::Hide();
  const Action show_hud = [this] { ShowHudAfterDelayWithQuestAndGvntMarkers(); };
  ShowLetter(std::move(letter), std::move(on_close), last_letter ? show_hud : Action());
}

void GameModeIdle::ShowUIOpenAdsChest(std::int64_t money, const std::optional<ItemAmount>& booster) {
  if (!booster) return ShowChestCoins(money);
  UIIdleHudBase::Hide();
  ShowFullChest(money, *booster, [this] { ShowHudAfterDelayWithQuestAndGvntMarkers(); });
}

void GameModeIdle::OpenUIGvnt(GvntBase& event) {
  const auto open_location = [gvnt = &event] {
    if (!IsStillAvailable(gvnt)) return;
    gvnt->ui_actions.Location(GvntLocationMode::Idle);
    gvnt->ui_actions.LocationHud(false);
  };
  const auto open_main = [gvnt = &event] {
    if (IsStillAvailable(gvnt) && !gvnt->progress().IsProgressCompleted()) gvnt->ui_actions.Main(false);
  };
  G::self->script_tasks->Add(Script::Seq(MakeNode<SysScript::DelegateExecOnce>(open_location),
                                         MakeNode<SysScript::WaitForSec>(GVNT_MAIN_WINDOW_DELAY),
                                         MakeNode<SysScript::DelegateExecOnce>(open_main)));
}

// Levels

void GameModeIdle::PlayM3(LevelSequence& sequence, Action on_cancel) {
  if (sequence.IsComplete())
    return UI::OpenAsync(WindowClass::Named("UILastLevel"), {.and_then = std::move(on_cancel), .wait_other_ui = false})
        .Forget();
  m3_mode->Commence(sequence, std::move(on_cancel));
  CloseQuestLists();
}

void GameModeIdle::PlayM3MainSequence() {
  PlayM3(*G::self->m3_levels->GetMainSequence());
}

void GameModeIdle::PlayM3Bonus(BonusLevels& levels, Action on_cancel) {
  m3_mode->Commence(levels, std::move(on_cancel));
  CloseQuestLists();
}

void GameModeIdle::ForcePlayM3(LevelSequence& sequence) {
  UI::Close<UIIdleHud>({.immediately = true, .state_mask = UI::Open});
  Log::Info("ForcePlayM3");
  if (m3_mode->Prepare(sequence)) m3_mode->M3LevelBegin();
  CloseQuestLists();
}

}  // namespace game
