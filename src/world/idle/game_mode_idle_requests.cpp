// The windows and levels that buttons, tutorials and the story ask for. Each takes the HUD away where it needs the
// screen, and sees to it that the HUD comes back.
#include <algorithm>

#include "common/g.h"
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"
#include "core/log.h"
#include "events/gvnt_hub.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_last_level.h"
#include "minievents/mesa_manager.h"
#include "minievents/sequence/mesa_ui_m3_sequence.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "progression/lives/ui_add_lives.h"
#include "script/nodes/flow_nodes.h"
#include "shop/ads/windows/ui_chest_reward.h"
#include "shop/bank/ui_bank.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "world/hud/mail/ui_mail.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/tasks/hud_tasks.h"
#include "world/quests/quest.h"
#include "world/quests/windows/ui_quest_list.h"
#include "world/quests/windows/ui_quest_not_enough_stars.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"
#include "world/story/seamless_transition_preloading.h"
#include "world/ui_markers_util.h"

namespace game {
namespace {

constexpr float kGvntMainWindowDelay = 0.2f;

EnumQuestActionKind ActionKindOf(const QuestTask& task) {
  return task.conf->action.kind;
}

void CloseQuestLists() {
  UI::Close<UIQuestList>(false, UI::Open);
}

bool IsStillAvailable(const GvntBase* gvnt) {
  return std::ranges::count(G::self->gvnt_hub->available, gvnt) > 0;
}

}  // namespace

// The task that the player is busy with

void GameModeIdle::OnQuestTaskUpdate(TaskStatus status, QuestTask& task, Quest* quest) {
  if (status == TaskStatus::Started) PrepareQuestTask(task);
  if (status == TaskStatus::NotStartedNoResources) ShowNotEnoughStars();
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
  UI::OpenAsync<UIQuestNotEnoughStars>([this](UIQuestNotEnoughStars& window) {
    window.sequence = G::self->m3_levels->GetMainSequence();
    window.AddCloseCb([this] { HideQuestPopup(); });
  }).Forget();
}

void GameModeIdle::HideQuestPopup() {
  if (ui && !M3GameRuns()) ui->QuestPopupClose();
}

void GameModeIdle::ShowQuestList() {
  UIIdleHudBase::Hide();
  UI::OpenAsync<UIQuestList>().Forget();
}

void GameModeIdle::ShowQuestReward(QuestPack& pack) {
  ScheduleUIScript(MakeNode<ShowQuestProgress>(&pack));
}

// More lives. Afterwards whoever had the screen gets it back.

void GameModeIdle::ShowMoreLives() {
  if (IsUIModeGvnt() && ui_gvnt) {
    UI::Close<UIGvntLocationHud>(false, UI::Open);
    return ShowMoreLivesGvnt();
  }
  CloseHudForCurLocation();
  if (ui_mode == IdleUIMode::RiverRumble && ui_river_rumble) return ShowMoreLivesRiverRumble();
  if (TryShowMoreLivesMesa()) return;
  if (UI::Find<UIRiverRumbleMainScreen>())
    ShowMoreLivesRiverRumble();
  else if (const auto* map = UI::Find<UIMesaSerial>())  // a lesson has opened it, and the house is still the house's
    ShowMoreLivesSerial(*map->serial);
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
  UI::OpenAsync<UIAddLives>([this] { OpenHudForCurLocation(); }, {}).Forget();
}

// The place's HUD is the way home, also when the event has gone meanwhile.
void GameModeIdle::ShowMoreLivesGvnt() {
  const auto give_back = [this, event = ui_gvnt] {
    if (entered) UIGvntLocationHud::Show(*event, false);
  };
  UI::OpenAsync<UIAddLives>(give_back, {}).Forget();
}

void GameModeIdle::ShowMoreLivesSerial(MesaSerial& serial) {
  const auto give_back = [this, &serial] {
    if (!entered) return;
    if (UIWindowBase* main = UI::Find(*serial.ui->GetMainUIType()))
      main->anims->PlayOpenAnim();
    else
      serial.ui->ShowMainUI();
  };
  UI::OpenAsync<UIAddLives>(give_back, {}).Forget();
}

void GameModeIdle::ShowMoreLivesRiverRumble() {
  UI::OpenSync<UIAddLives>().AddCloseCb([this] {
    if (auto* screen = UI::Find<UIRiverRumbleMainScreen>())
      screen->anims->PlayOpenAnim();
    else
      OpenHudForCurLocation();
  });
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
  const auto init = UI::Untyped<UIBaseBank>([=](UIBaseBank& bank) {
    bank.AddCloseCb(UIIdleHudBase::Show);
    bank.OnPurchaseFlowSuccess = on_success;
    bank.OnPurchaseFlowCancel = on_cancel;
    bank.priority_offers = priority_offers;
    if (remind_about_offer) bank.RemindAboutActiveSpecialOffer();
  });
  UI::OpenAsync(UIBank::ResolveType(), init, {}, {}, {}, false).Forget();
}

void GameModeIdle::ShowMail(std::shared_ptr<ILetter> letter, Action on_close, bool last_letter) {
  UIIdleHudBase::Hide();
  UIMarkersUtil::Hide();
  UI::OpenAsync<UIMail>([this, letter, on_close, last_letter](UIMail& window) {
    window.letter = letter;
    window.on_close = on_close;
    if (last_letter) window.AddCloseCb([this] { ShowHudAfterDelayWithQuestAndGvntMarkers(); });
  }).Forget();
}

void GameModeIdle::ShowUIOpenAdsChest(std::int64_t money, const std::optional<ItemAmount>& booster) {
  if (!booster) {
    UI::OpenSync<UIChestReward>().amount_money = money;
    return;
  }
  UIIdleHudBase::Hide();
  UIOpenChest& chest = UI::OpenSync<UIOpenChest>();
  chest.Init(money, *booster);
  chest.AddCloseCb([this] { ShowHudAfterDelayWithQuestAndGvntMarkers(); });
}

void GameModeIdle::OpenUIGvnt(GvntBase& event) {
  const auto open_location = [gvnt = &event] {
    if (!IsStillAvailable(gvnt)) return;
    gvnt->ui_actions.Location(GvntLocationMode::Idle);
    gvnt->ui_actions.LocationHud(false);
  };
  const auto open_main = [gvnt = &event] {
    if (IsStillAvailable(gvnt)) gvnt->ui_actions.Main(false);
  };
  G::self->script_tasks->Add(Script::Seq(MakeNode<SysScript::DelegateExecOnce>(open_location),
                                         MakeNode<SysScript::WaitForSec>(kGvntMainWindowDelay),
                                         MakeNode<SysScript::DelegateExecOnce>(open_main)));
}

// Levels

void GameModeIdle::PlayM3(LevelSequence& sequence, Action on_cancel) {
  if (sequence.IsComplete()) return UILastLevel::Open(std::move(on_cancel));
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
  UI::Close<UIIdleHud>(true, UI::Open);
  Log::Info("ForcePlayM3");
  if (m3_mode->Prepare(sequence)) m3_mode->M3LevelBegin();
  CloseQuestLists();
}

}  // namespace game
