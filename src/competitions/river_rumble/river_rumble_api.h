// RiverRumbleAPI asks who holds the river rumbles: the servers, or for presentations the device itself.
#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <set>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "net/feature_gateways.h"
#include "records/net/river_rumble_calls.h"

namespace game {

class RiverRumbleAPI : public Object {
 public:
  enum class CallStatus : std::int32_t { Busy = 0, Failed = 1, Succeeded = 2 };

  static std::unique_ptr<RiverRumbleAPI> Create(ServerAPI& server_api);
  ~RiverRumbleAPI() override = default;
  virtual bool HasActiveSession() const { return true; }

  // Call allows a single call of a kind at a time: a second one is answered with Busy at once. The call must live as
  // long as the task.
  template <class Rpc>
  Task<CallStatus> Call(Rpc& call) {
    if (IsBusy(Rpc::CODE)) co_return CallStatus::Busy;
    const UnderWay under_way(*this, Rpc::CODE);
    bool is_answered = false;
    try {
      is_answered = co_await OnCall(call).ToItsEnd();
    } catch (const Cancelled&) {
      throw;
    } catch (const std::exception& error) {
      LogException(error);
    }
    co_return is_answered ? CallStatus::Succeeded : CallStatus::Failed;
  }
  bool IsBusy(std::int32_t code) const { return calls.contains(code); }
  bool IsJoinBusy() const { return IsBusy(RPC_RIVER_RUMBLE_JOIN::CODE) || IsBusy(RPC_RIVER_RUMBLE_REJOIN::CODE); }

 protected:
  // OnCall returns whether the call has its response.
  virtual Task<bool> OnCall(RPC_RIVER_RUMBLE_SYNC& call) = 0;
  virtual Task<bool> OnCall(RPC_RIVER_RUMBLE_JOIN& call) = 0;
  virtual Task<bool> OnCall(RPC_RIVER_RUMBLE_REJOIN& call) = 0;

 private:
  // UnderWay marks a call that is running. It may outlive the API.
  class UnderWay {
   public:
    UnderWay(RiverRumbleAPI& its_api, std::int32_t its_code) : api(&its_api), code(its_code) {
      its_api.calls.insert(code);
    }
    ~UnderWay() {
      if (api) api->calls.erase(code);
    }

   private:
    Ref<RiverRumbleAPI> api;
    std::int32_t code;
  };
  static void LogException(const std::exception& error);

  std::set<std::int32_t> calls;
};

class RiverRumbleProdAPI final : public RiverRumbleAPI {
 public:
  RiverRumbleProdAPI(ServerAPI& server_api, HttpClient::Clock get_time, bool use_server)
      : api(server_api, std::move(get_time), use_server) {}
  bool HasActiveSession() const override;

 private:
  Task<bool> OnCall(RPC_RIVER_RUMBLE_SYNC& call) override { return api.Call(call); }
  Task<bool> OnCall(RPC_RIVER_RUMBLE_JOIN& call) override { return Join(api.Call(call), call.rsp.info); }
  Task<bool> OnCall(RPC_RIVER_RUMBLE_REJOIN& call) override { return Join(api.Call(call), call.rsp.info); }
  static Task<bool> Join(Task<bool> joining, const RiverRumbleJoinInfo& info);
  static Task<void> RequestFacebookPlayers(std::vector<RiverRumbleParticipant> participants);

  FeatureAPI<Settings::RIVER_RUMBLE_GATEWAY> api;
};

// Holds the contests that a RiverRumbleLocalDemoData under PREF_KEY lists, with opponents of its own invention.
class RiverRumbleDemoAPI final : public RiverRumbleAPI {
 public:
  static constexpr const char* PREF_KEY = "RiverRumbleLocalDemoData_LocalData";

 private:
  Task<bool> OnCall(RPC_RIVER_RUMBLE_SYNC& call) override;
  Task<bool> OnCall(RPC_RIVER_RUMBLE_JOIN& call) override;
  Task<bool> OnCall(RPC_RIVER_RUMBLE_REJOIN& call) override;
  static std::vector<RiverRumbleTimetableItem> ExtractFromPrefs();
  static bool Invent(std::uint32_t id, RiverRumbleJoinInfo& info);
  static std::vector<RiverRumbleStepInfo> CreateSteps();
};

}  // namespace game
