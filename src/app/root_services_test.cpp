#include <gtest/gtest.h>

#include <thread>

#include "analytics/ab/environments.h"
#include "analytics/mobile_backend.h"
#include "analytics/remote_switch.h"
#include "testing/game/running_game.h"

namespace game {
namespace {

struct Backend final : IMobileBackend, IRemoteConfig {
  IRemoteConfig& RemoteConfig() override { return *this; }
  void Fetch(double, std::function<void(const FetchResult&)>) override {}
  void Activate(std::function<void()>) override {}
  bool Has(std::string_view) const override { return false; }
  std::int64_t GetInteger(std::string_view) const override { return 0; }
  std::string GetText(std::string_view) const override { return {}; }
  void CheckAndFixDependencies(std::function<void(const std::string&)> done) override { answer = std::move(done); }
  std::function<void(const std::string&)> answer;
};

TEST(MobileBackend, GivesItsSwitchesAndMessagesOnceItsServicesAreThere) {
  for (const std::string missing : {"", "the store's services"}) {
    MobileBackend::sdk = std::make_unique<Backend>();
    auto& backend = static_cast<Backend&>(*MobileBackend::sdk);
    RunningGame game;
    ASSERT_TRUE(game.ReachTitleScreen());
    std::thread([&] { backend.answer(missing); }).join();
    EXPECT_FALSE(backend.OnTokenReceived.HasListeners()) << "that was another thread";
    game.Step();
    const bool is_there = missing.empty();
    IRemoteSwitch* const remote = game.root().remote_switch.Get();
    EXPECT_EQ(dynamic_cast<CloudRemoteSwitchFirebase*>(remote) != nullptr, is_there);
    EXPECT_EQ(game.root().ab_testing_env->remote_switch, remote);
    EXPECT_TRUE(remote->OnSynced.HasListeners()) << "the levels follow it";
    EXPECT_EQ(backend.OnTokenReceived.HasListeners(), is_there);
    EXPECT_EQ(game.log.empty(), is_there);
  }
  MobileBackend::sdk = nullptr;
}

}  // namespace
}  // namespace game
