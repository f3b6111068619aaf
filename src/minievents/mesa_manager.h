// MesaManager owns the mini-events: it makes one for each record of the configuration, keeps their states in the save,
// and tells when one starts or ends.
#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <typeindex>
#include <vector>

#include "minievents/mesa_base.h"
#include "save/persistent.h"
#include "shop/billing/purchase_request.h"
#include "world/idle/activities/competitive_activity.h"

namespace game {

class MesaScheduler;

class MesaManager final : public IPersistent, public ICompetitiveActivity {
 public:
  MesaManager(Configs& configs, const ConfMesaList& spec, TmntHub& tmnt_hub, LevelSequenceManager& levels,
              IInventory& inventory, std::unique_ptr<MesaScheduler> scheduler,
              std::function<std::uint32_t()> get_time_stamp, ABTesting& ab_testing);
  ~MesaManager() override;
  void Dispose();

  MesaBase* FindById(std::uint32_t id) const;  // of its record; none for an unknown one
  // Make is also for a mini-event that an update has taken off the list, while the player is still at it. Null: there
  // is no record of it, or one that can't be played here.
  MesaBase* Make(std::uint32_t id);
  MesaBase* GetAt(int i) const { return all.at(std::size_t(i)).get(); }
  int Count() const { return int(all.size()); }
  int CountActive() const;
  std::uint32_t GetServerTimeStamp() const;

  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    for (const auto& mesa : all)
      if (auto* one = dynamic_cast<T*>(mesa.get())) found.push_back(one);
    return found;
  }
  // The last one of this kind that is active, or else the first of the kind.
  template <class T>
  T* Get(bool first_active = true) const {
    const std::vector<T*> found = GetAll<T>();
    if (found.empty()) ReportMissing(typeid(T));
    T* chosen = found.empty() ? nullptr : found.front();
    for (T* mesa : found)
      if (first_active && mesa->IsActive()) chosen = mesa;
    return chosen;
  }

  void Load(DataGame& data) override;
  void Save(DataGame& data) override;

  EnumActivityType GetActivityType() const override { return EnumActivityType::Mesa; }
  std::uint32_t GetActivityId() const override { return config.id; }
  std::uint64_t GetPriority() const override;

  Event<MesaBase&> OnMesaFinished;       // without having been completed
  Event<MesaBase&, bool> OnMesaStarted;  // whether it is a restart
  MesaUIEventQueue ui_events;
  const std::unique_ptr<MesaScheduler> scheduler;

 private:
  std::unique_ptr<MesaBase> CreateMesa(const ConfMesa& conf);
  void OnPurchase(const PurchaseRequest& request);
  void ReportMissing(const std::type_info& kind) const;

  const ConfMesaList& config;
  MesaHub hub;
  std::vector<std::unique_ptr<MesaBase>> all;
  std::vector<Subscription> handlers;
  mutable std::set<std::type_index> reported_missing;
};

struct SideActivity MakeSideActivity(MesaManager& manager);  // side_activity.cpp

}  // namespace game
