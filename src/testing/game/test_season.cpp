#include "testing/game/test_season.h"

#include "battlepass/battle_pass_schedule.h"
#include "common/g.h"
#include "progression/inventory/limits.h"
#include "records/json.h"
#include "save/config_bundle.h"

namespace game {
namespace {

struct NoSchedule final : IBattlePassSchedule {
  engine::Task<BattlePassSyncStatus> Sync() override { co_return BattlePassSyncStatus(); }
  bool IsUnlocked() const override { return false; }
};

template <class Conf>
void AddRecord(ConfigBundle& bundle, const char* name, const std::string& fields) {
  Conf conf;
  if (std::string error; !fromJson(conf, fields, error)) throw Error(error);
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

BattlePass& RunSeason(const char* season) {
  BattlePassHub& hub = *G::self->battle_pass_hub;
  BattlePassInfo info;
  info.id = info.proto_id = Configs::ID(season);
  info.status = EnumBattlePassStatus::Active;
  hub.Update({info});
  BattlePass& pass = *hub.FindAvailable(info.id);
  hub.AddPersonal(pass);
  G::self->limits->IncIfNotMax({EnumLimit::battle_pass_welcomed, info.id}, G::GetTimeStamp());
  pass.GetProgress().SetSeenIntro(true);
  return pass;
}

}  // namespace game
