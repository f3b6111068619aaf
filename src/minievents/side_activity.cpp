#include "common/side_activities.h"
#include "minievents/mesa_manager.h"
#include "net/content/dlc_resolvers.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"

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

// kIsMade tells whether the row's mini-event could be made from its record. Other rows wait in the save.
template <auto Field>
constexpr auto kIsMade = [](const auto& row) { return G::self->mesa_manager->FindById(row.*Field) != nullptr; };

LevelFollowers FollowersOf(const MesaManager& manager) {
  LevelFollowers followers;
  for (int i = 0; i < manager.Count(); ++i) {
    const MesaBase& mesa = *manager.GetAt(i);
    auto* const gameplay = dynamic_cast<IMesaGameplayM3Attachable*>(mesa.gameplay.get());
    if (mesa.IsActive() && gameplay) followers.push_back(gameplay);
  }
  return followers;
}

}  // namespace

SideActivity MakeSideActivity(MesaManager& manager) {
  return {.name = "mini-events",
          .saved = {{&manager,
                     {Rows<&DataGame::mesa_state, kIsMade<&DataMesaState::proto_id>>(),
                      Rows<&DataGame::mesa_ui_events, kIsMade<&DataMesaUIEvent::mesa_id>>()}}},
          .on_device = &manager,
          .sync = [&manager] { return manager.Sync(); },
          .check = CheckMesas,
          .followers = [&manager](const M3GameSession&) { return FollowersOf(manager); },
          .follows_interrupted_levels = true,
          .bundles_of = DLCActivity::Mesa,
          .bundles = [&manager](const auto& deps) { return std::make_shared<MesaDLCDeps>(deps, manager); },
          .type = EnumActivityType::Mesa};
}

}  // namespace game
