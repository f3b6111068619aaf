#include <algorithm>

#include "common/side_activities.h"
#include "match3/mode/result/result_ui_hook.h"
#include "match3/session/game_session.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_idle_ui_helper.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_scheduler.h"
#include "minievents/serial/mesa_serial.h"
#include "net/content/dlc_resolvers.h"
#include "records/events/kinds_enums.h"
#include "records/progression/conditional_rewards_enums.h"
#include "records/settings/notifications_enums.h"
#include "save/saved_rows.h"
#include "services/notifications/notifications_utility.h"
#include "services/notifications/progress_schedulers.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

class MesaDLCDeps final : public ISideActivityDLCResolver {
 public:
  MesaDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const MesaManager& mgr) : deps(std::move(deps)), mgr(mgr) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const MesaManager& mgr;
};

void MesaDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (int i = 0; i < mgr.Count(); ++i)
    if (const MesaBase& mesa = *mgr.GetAt(i); mesa.state != EnumMesaState::Inactive) deps->Resolve(mesa.id, out_list);
}

void MesaDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  for (int i = 0; i < mgr.Count(); ++i) deps->Resolve(mgr.GetAt(i)->id, out_list);
}

void CheckMesas(const SideActivityFrame& frame) {
  if (frame.is_online) frame.SyncEvery(20);
}

bool IsMade(std::uint32_t id, bool is_wanted) {
  MesaManager& manager = *G::self->mesa_manager;
  return manager.FindById(id) || (is_wanted && manager.Make(id));
}

// Rows of a mini-event that could not be made wait in the save. One that is no longer on the list is made for what the
// player has begun, or has still to see.
constexpr auto HAS_NEWS = [](const DataMesaUIEvent& row) { return IsMade(row.mesa_id, true); };
constexpr auto GOES_ON = [](const DataMesaState& row) {
  return IsMade(row.proto_id, row.state == EnumMesaState::Active);
};

LevelFollowers FollowersOf(const MesaManager& manager) {
  LevelFollowers followers;
  for (int i = 0; i < manager.Count(); ++i) {
    const MesaBase& mesa = *manager.GetAt(i);
    auto* const gameplay = dynamic_cast<IMesaGameplayM3Attachable*>(mesa.gameplay.get());
    if (mesa.IsActive() && gameplay) followers.push_back(gameplay);
  }
  return followers;
}

bool CanStartMesa(const MesaManager& manager) {
  return !G::self->competitive_activities_starting_limiter->IsLimited(manager);
}

bool CanRestartMesa(const MesaManager& manager) {
  return CanStartMesa(manager) && !G::self->competitive_activities_starting_limiter->Considered(manager);
}

bool CheckShowMesaFullscreenDialog(MesaManager& manager) {
  const GameModeIdle& idle = *G::self->idle_mode;
  const bool is_free = idle.NewSpecialOffersAreAllowed() && GameModeIdle::IdleHUDExists();
  const bool can_start = is_free && CanStartMesa(manager);
  const bool can_restart = is_free && CanRestartMesa(manager);
  for (int i = 0; i < manager.Count(); ++i) manager.GetAt(i)->Tick();
  manager.scheduler->Tick(can_start, can_restart);
  if (idle.MesaUITicksAllowed()) idle.mesa_ui_helper->Tick();
  return idle.mesa_ui_helper->busy;
}

template <class Kind>
bool IsOfKind(const MesaBase& mesa) {
  return dynamic_cast<const Kind*>(&mesa) != nullptr;
}

template <EnumMesaType ID>
bool IsMesa(const MesaBase& mesa) {
  return mesa.id == std::uint32_t(ID);
}

// Each mini-event has one reason for the first two thirds of its time and another for the last.
std::unique_ptr<NotificationScheduler> Notification(EnumLocalNotification reason, std::uint32_t delay,
                                                    const MesaManager& manager) {
  using enum EnumLocalNotification;
  constexpr float TWO_THIRDS = 0.66f;
  struct Row {
    EnumLocalNotification early, late;
    bool (*is_match)(const MesaBase&);
  };
  static constexpr Row ROWS[] = {
      {MesaJigsawRegular, MesaJigsawLastChance, IsOfKind<MesaJigsaw>},
      {MesaSerialPassedLessThenTwoThird, MesaSerialPassedMoreThenTwoThird, IsOfKind<MesaSerial>},
      {MesaFosterKidPassedLessThenTwoThird, MesaFosterKidPassedMoreThenTwoThird, IsMesa<EnumMesaType::FosterKid>},
      {MesaNestlingPassedLessThenTwoThird, MesaNestlingPassedMoreThenTwoThird, IsMesa<EnumMesaType::Nestling21>},
  };
  const auto row = std::ranges::find_if(ROWS, [&](const Row& r) { return r.early == reason || r.late == reason; });
  if (row == std::end(ROWS)) return nullptr;
  const bool is_early = row->early == reason;
  return std::make_unique<NotificationSchedulerMesaTimePassed>(NotificationsUtility::LocalTime, manager, delay,
                                                               row->is_match, is_early ? 0 : TWO_THIRDS,
                                                               is_early ? TWO_THIRDS : 1);
}

IM3ResultUIHook* AfterLevelOf(const M3GameSession& session) {
  const MesaBase* const mesa = session.FindRelatedMesa();
  return mesa ? dynamic_cast<IM3ResultUIHook*>(mesa->ui.get()) : nullptr;
}

}  // namespace

SideActivity MakeSideActivity(MesaManager& manager) {
  return {.name = "mini-events",
          // The events come first: those that are still to be seen decide whether a mini-event is made.
          .saved = {{&manager,
                     {NumberedRows<&DataGame::mesa_ui_events, HAS_NEWS>(), Rows<&DataGame::mesa_state, GOES_ON>()}}},
          .on_device = manager.scheduler.get(),
          .sync = [&manager] { return manager.scheduler->Sync(); },
          .check = CheckMesas,
          .followers = [&manager](const M3GameSession&) { return FollowersOf(manager); },
          .follows_interrupted_levels = true,
          .on_victory =
              [](UIQueue& queue, M3GameSession& session) {
                if (auto* const hook = AfterLevelOf(session)) hook->EnqueueUIM3Victory(queue, session);
              },
          .on_loss =
              [](UIQueue& queue, M3GameSession& session) {
                if (auto* const hook = AfterLevelOf(session)) hook->EnqueueUIM3Loss(queue, session);
              },
          .turn_after_level = 5,
          .bundles_of = DLCActivity::Mesa,
          .bundles = [&manager](const auto& deps) { return std::make_shared<MesaDLCDeps>(deps, manager); },
          .type = EnumActivityType::Mesa,
          .check_competitive_dialog = [&manager](auto&) { return CheckShowMesaFullscreenDialog(manager); },
          .notification = [&manager](auto reason, auto delay) { return Notification(reason, delay, manager); }};
}

}  // namespace game
