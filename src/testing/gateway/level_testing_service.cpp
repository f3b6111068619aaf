#include "testing/gateway/level_testing_service.h"

#include "records/net/test_level_calls.h"
#include "testing/gateway/gateway.h"

namespace game {

LevelTestingService::LevelTestingService(Gateway& gateway) {
  gateway.On<RPC_TEST_LEVEL_USE>([this](RPC_TEST_LEVEL_USE& call) { ++uses[{call.req.test_id, call.req.lvl_id}]; });
  gateway.On<RPC_TEST_LEVELS_SYNC>([this, &gateway](RPC_TEST_LEVELS_SYNC& call) {
    call.rsp.stamp = gateway.now();
    for (const auto& [key, amount] : uses) {
      TestLevelInfo& info = call.rsp.levels.emplace_back();
      info.test_id = key.first;
      info.lvl_id = key.second;
      info.amount = amount;
    }
  });
}

}  // namespace game
