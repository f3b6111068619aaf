#include "minievents/mesa_manager.h"

#include <algorithm>

#include "common/fence.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/foster_kid/mesa_foster_kid.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_scheduler.h"
#include "minievents/nestling/mesa_nestling.h"
#include "minievents/serial/mesa_serial.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "shop/billing/billing_game_callbacks.h"

namespace game {
namespace {

template <class Conf, class Mesa>
std::unique_ptr<MesaBase> MakeIf(const ConfMesa& conf, MesaHub& hub) {
  const auto* const own = dynamic_cast<const Conf*>(&conf);
  return own ? std::make_unique<Mesa>(*own, hub) : nullptr;
}

}  // namespace

MesaManager::MesaManager(Configs& configs, const ConfMesaList& spec, TmntHub& tmnt_hub, LevelSequenceManager& levels,
                         IInventory& inventory, std::unique_ptr<MesaScheduler> mesa_scheduler,
                         std::function<std::uint32_t()> get_time_stamp, ABTesting& ab_testing)
    : scheduler(std::move(mesa_scheduler)),
      config(spec),
      hub{.config = spec,
          .configs = configs,
          .levels = levels,
          .inventory = inventory,
          .ui_events = ui_events,
          .tmnt_hub = tmnt_hub,
          .ab_testing = ab_testing,
          .GetLocalTimeStamp = std::move(get_time_stamp),
          .GetServerTimeStamp = [this] { return GetServerTimeStamp(); }} {
  handlers.push_back(
      scheduler->OnStart.Subscribe([this](MesaBase& mesa, bool is_restart) { OnMesaStarted(mesa, is_restart); }));
  for (const std::uint32_t id : spec.list) Make(id);
  for (const std::uint32_t id : spec.fakes)
    if (const auto* const fake = configs.Find<ConfFakeMesa>(id)) scheduler->AddFake(*fake);
  handlers.push_back(
      BillingGameCallbacks::OnPurchase.Subscribe([this](const PurchaseRequest& request) { OnPurchase(request); }));
}

MesaBase* MesaManager::Make(std::uint32_t id) {
  const auto* const conf = hub.configs.Find<ConfMesa>(id);
  std::unique_ptr<MesaBase> mesa = conf ? CreateMesa(*conf) : nullptr;
  if (!mesa) return nullptr;
  scheduler->Register(*mesa);
  handlers.push_back(mesa->OnFinished.Subscribe([this](MesaBase& finished) { OnMesaFinished(finished); }));
  return all.emplace_back(std::move(mesa)).get();
}

// CreateMesa returns null for a class that isn't known here, and for a mini-event that lacks something it can't do
// without: the others can be played.
std::unique_ptr<MesaBase> MesaManager::CreateMesa(const ConfMesa& conf) try {
  static constexpr std::unique_ptr<MesaBase> (*kinds[])(const ConfMesa&, MesaHub&) = {
      MakeIf<ConfMesaFosterKid, MesaFosterKid>, MakeIf<ConfMesaJigsaw, MesaJigsaw>,
      MakeIf<ConfMesaNestling, MesaNestling>,   MakeIf<ConfMesaHoroscope, MesaHoroscope>,
      MakeIf<ConfMesaSerial, MesaSerial>,       MakeIf<ConfMesaAdvent, MesaAdvent>,
  };
  for (const auto make : kinds)
    if (std::unique_ptr<MesaBase> mesa = make(conf, hub)) return mesa;
  return nullptr;
} catch (...) {
  Fence::Report("mini-event " + conf.strid, "creation", std::current_exception());
  return nullptr;
}

MesaManager::~MesaManager() = default;

void MesaManager::Dispose() {
  handlers.clear();
  for (const auto& mesa : all) mesa->gameplay->Dispose();
}

MesaBase* MesaManager::FindById(std::uint32_t id) const {
  const auto found = std::ranges::find(all, id, [](const auto& mesa) { return mesa->id; });
  return found == all.end() ? nullptr : found->get();
}

int MesaManager::CountActive() const {
  return int(std::ranges::count_if(all, [](const auto& mesa) { return mesa->IsActive(); }));
}

std::uint32_t MesaManager::GetServerTimeStamp() const {
  return scheduler->clock.Now(hub.GetLocalTimeStamp());
}

// ReportMissing tells of each kind once: every level asks for some, and a game may do without them.
void MesaManager::ReportMissing(const std::type_info& kind) const {
  if (reported_missing.insert(kind).second) Log::Error(Format("MESA with type {0} not found", {BareName(kind)}));
}

void MesaManager::OnPurchase(const PurchaseRequest& request) {
  if (request.result != EnumBillingPaymentResult::OK) return;
  for (const auto& mesa : all)
    if (mesa->IsActive()) ++mesa->payments_amount;
}

void MesaManager::Save(DataGame& data) {
  data.mesa_state.clear();
  for (const auto& mesa : all) data.mesa_state.push_back(mesa->Save());
  ui_events.Save(data);
}

void MesaManager::Load(DataGame& data) {
  ui_events.Load(data);
  for (const auto& mesa : all) {
    const auto row = std::ranges::find(data.mesa_state, mesa->id, &DataMesaState::proto_id);
    mesa->Load(row == data.mesa_state.end() ? DataMesaState() : *row);
  }
}

// Ahead of all that still has time, as soon as one of them has none.
std::uint64_t MesaManager::GetPriority() const {
  const bool is_over = std::ranges::any_of(all, [](const auto& mesa) { return mesa->GetTimeLeft() == 0; });
  return std::uint64_t{is_over} << 32;
}

}  // namespace game
