/*
 * Checks which vibrations reach the phone on Android and iOS, what switching them off does, and
 * who is shown the tutorial. A test fills in conf, lets Hold start the game with a recording
 * phone, and then drives the static Haptics functions. Felt moves the game on and returns what the
 * phone was asked to play since the last call.
 */
#include "services/haptics.h"

#include <gmock/gmock.h>

#include "account/profile/player_profile.h"
#include "core/text/format.h"
#include "records/analytics/app_events.h"
#include "records/settings/haptics.h"
#include "save/configs.h"
#include "services/haptics_device.h"
#include "testing/game/played_game.h"
#include "testing/heard_events.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Requests become short texts that are easy to compare. Sharpness and the contents and amplitude
// of a pattern are left out, so no test here notices them.
struct FeltPhone final : HapticsDevice {
  bool IsSupported() const override { return true; }
  bool IsAndroid() const override { return is_android; }
  void PlayPreset(HapticPreset preset) override { felt.push_back(Format("preset {0}", {int(preset)})); }
  void PlayContinuous(float intensity, float, float seconds) override {
    felt.push_back(Format("{0:0} ms at {1:0}", {seconds * 1000, intensity * 100}));
  }
  void AndroidVibrate(const std::vector<std::int64_t>& pattern, std::int32_t) override {
    felt.push_back(Format("pattern of {0}", {pattern.size()}));
  }
  void AndroidVibrate(std::int64_t duration, std::int32_t amplitude) override {
    felt.push_back(Format("{0} ms at {1}", {duration, amplitude}));
  }

  bool is_android = false;
  std::vector<std::string> felt;
};

struct Vibrations : testing::Test {
  void Hold(bool is_android) {
    ASSERT_TRUE(game.ReachTitleScreen());
    phone->is_android = is_android;
    // The phone has to be in place, with its platform chosen, before Init. Managers start switched
    // off, hence the last call.
    game.Set(Haptics::device, phone);
    Haptics::Init();
    Haptics::ApplySettings(true);
  }
  std::vector<std::string> Felt(float seconds) {
    game.Step(seconds);
    return std::exchange(phone->felt, {});
  }

  const std::shared_ptr<FeltPhone> phone = std::make_shared<FeltPhone>();
  RunningGame game;
  ConfHaptics& conf = game.root().conf->Get<ConfHaptics>("@haptics");
};

TEST_F(Vibrations, OnAndroidAreHandedOverWholeAndOnlySoManyAtOnce) {
  conf.max_vibrations = 3;
  Hold(true);
  using enum EnumVibration;
  for (const EnumVibration vibration : {UIM3Win, M3RocketFinalDamage, Failure, Success}) Haptics::Vibrate(vibration);
  EXPECT_THAT(Felt(0.1f), ElementsAre("pattern of 4", "40 ms at 120", "preset 3"));
  // After 100 ms the 40 ms pulse is over and frees one of the three places. M3BeltMoving takes it,
  // so Success is refused again.
  for (const EnumVibration vibration : {M3BeltMoving, Success}) Haptics::Vibrate(vibration);
  EXPECT_THAT(Felt(0.1f), ElementsAre("preset 9")) << "only the shortest has ended";
}

TEST_F(Vibrations, OnIOSAreLedFromFrameToFrameUntilTheyAreSwitchedOff) {
  // Waits and pulses alternate: wait 0, play 40, wait 100, play 40. The 500 is a wait with no
  // pulse after it.
  conf.vibrations.front().pattern = {0, 40, 100, 40, 500};  // half a pair too many
  conf.vibrations.front().intensity = {0, 0.5f};
  Hold(false);
  Haptics::Vibrate(conf.vibrations.front().id);
  EXPECT_THAT(Felt(0.07f), ElementsAre("40 ms at 50"));
  // The second pulse starts at 40 + 100 = 140 ms, beyond the first step of 70 ms. It has no entry
  // in intensity and is felt at full strength.
  EXPECT_THAT(Felt(1), ElementsAre("40 ms at 100"));

  const HeardEvents heard;
  // No step comes between this call and the switching off, so the pattern is dropped before a
  // frame can play it.
  Haptics::Vibrate(conf.vibrations.front().id);
  Haptics::ChangedSettings(true);
  Haptics::ChangedSettings(false);
  Haptics::ApplySettings(false);
  Haptics::Vibrate(EnumVibration::Success);
  EXPECT_THAT(Felt(1), IsEmpty());
  EXPECT_THAT(heard.Of<EventCustomAction>(),
              ElementsAre(testing::Field(&EventCustomAction::action_path, "haptic/turn_off")));
}

TEST_F(Vibrations, AreExplainedOnceToThoseWhoCameBeforeThem) {
  conf.version = "2.0.0";
  conf.tutorial = Configs::ID("@tutorials/story/wardrobe");
  conf.tutorial_stock = std::uint32_t(EnumStock::M3_STAR);
  Hold(false);
  game.root().player_profile->client_reg_version = "2.0.0";
  EXPECT_FALSE(Haptics::CheckTutorial());
  game.root().player_profile->client_reg_version = "1.9.0";
  EXPECT_TRUE(Haptics::CheckTutorial());
  EXPECT_FALSE(Haptics::CheckTutorial());
}

}  // namespace
}  // namespace game
