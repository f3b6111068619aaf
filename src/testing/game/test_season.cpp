#include "testing/game/test_season.h"

#include "battlepass/battle_pass_schedule.h"
#include "common/g.h"
#include "progression/inventory/limits.h"
#include "records/json.h"
#include "records/save/state.h"
#include "save/config_bundle.h"
#include "save/settings_of.h"
#include "testing/game/still_there.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

struct NoSchedule final : IBattlePassSchedule {
  Task<BattlePassSyncStatus> Sync() override { co_return BattlePassSyncStatus(); }
  bool IsUnlocked() const override { return false; }
};

template <class Conf>
void AddRecord(ConfigBundle& bundle, const char* name, const std::string& fields) {
  Conf conf;
  if (std::string error; !FromJson(conf, fields, error)) throw Error(error);
  bundle.Add(name, conf);
}

Configs& Fill(Configs& configs, const std::string& season) {
  ProtoBattlePassPartRewards rewards;
  rewards.vip_proto_id = TestSeason::TICKET;
  rewards.regular.resize(10);
  rewards.vip.resize(10);
  for (auto* row : {&rewards.regular, &rewards.vip}) {
    for (ProtoBattlePassRewardForMedals& reward : *row) {
      reward.item = {IInventory::MakeItem(5, 1)};
      reward.price = IInventory::MakeItem(6, 10);
    }
  }
  ConfigBundle bundle;
  bundle.Add("@rewards", rewards);
  AddRecord<ProtoBattlePass>(bundle, "@season/test", season);
  configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
  configs.Get<ProtoBattlePass>("@season/test").parts.push_back(rewards.id);
  return configs;
}

std::vector<BattlePassInfo> KnownSeasons(const BattlePassHub& hub) {
  std::vector<BattlePassInfo> list;
  for (const auto& known : hub.GetAllAvailable()) list.push_back(known->Info);
  return list;
}

}  // namespace

TestSeason::TestSeason(const std::string& season)
    : progress(Fill(configs, season), inventory), hub(conf, progress, G::GetTimeStamp, std::make_unique<NoSchedule>()) {
  BattlePassInfo info;
  info.id = 1;
  info.proto_id = ID();
  info.status = EnumBattlePassStatus::Active;
  hub.Update({info});
  player().SetSeenIntro(true);
}

void TestSeason::End(std::uint32_t stamp) {
  pass().Info.status = EnumBattlePassStatus::Finished;
  pass().Info.frtime = stamp;
}

void TestSeason::Unlock(int rewards) {
  player().rewards.UpdateRewardsStates(10 * rewards, 0);
}

void FinishOwnSeasons(std::uint32_t until) {
  BattlePassHub& hub = *G::self->battle_pass_hub;
  DataGame state;
  for (const std::uint32_t id : SettingsOf<ConfSeasons>(*G::self->conf, "@seasons").individual) {
    if (id == until) break;
    DataBattlePass& own = state.battle_pass.emplace_back();
    own.id = own.proto_id = id;
    own.status = EnumBattlePassStatus::Finished;
  }
  hub.Load(state);
  hub.Update(KnownSeasons(hub));
  for (const auto& known : hub.GetAllAvailable())
    known->GetProgress().SetSeenOutro(known->Info.status == EnumBattlePassStatus::Finished);
}

bool HasBegunSeasons() {
  DataGame state;
  G::self->battle_pass_hub->Save(state);
  return !state.battle_pass.empty();
}

BattlePass& RunSeason(const char* season) {
  BattlePassHub& hub = *G::self->battle_pass_hub;
  const std::uint32_t id = Configs::ID(season);
  FinishOwnSeasons(id);
  std::vector<BattlePassInfo> list = KnownSeasons(hub);
  std::erase_if(list, [id](const BattlePassInfo& info) { return info.id == id; });
  BattlePassInfo& info = list.emplace_back();
  info.id = info.proto_id = id;
  info.status = EnumBattlePassStatus::Active;
  hub.Update(std::move(list));
  BattlePass& pass = StillThere(hub.FindAvailable(id));
  hub.AddPersonal(pass);
  G::self->limits->IncIfNotMax({EnumLimit::battle_pass_welcomed, id}, G::GetTimeStamp());
  pass.GetProgress().SetSeenIntro(true);
  if (const std::uint32_t lesson = pass.GetProto()->tutorial_id)
    G::self->tutorial->SetTutorialState(lesson, EnumTutorialState::Complete);
  return pass;
}

}  // namespace game
