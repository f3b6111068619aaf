/*
 * Routes the game's calls for vibration to one manager, chosen in Init to suit the device. Vibrate
 * looks for a configured pattern first and falls back to a built-in preset or pulse. The
 * configuration is copied at Init and shared by the functions here. Before Init there is no
 * manager, and the calls that need one return without effect.
 */
#include "services/haptics.h"

#include <algorithm>

#include "account/profile/player_profile.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "core/text/version_utils.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/app_events.h"
#include "records/settings/haptics.h"
#include "save/settings_of.h"
#include "services/haptics_managers.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

ConfHaptics haptics_conf;

EventCustomAction MakeHapticsEvent(const char* action_path) {
  auto event = GameAnalytics::MakeEvent<EventCustomAction>();
  event.action_path = action_path;
  return event;
}

void PlayBuiltIn(HapticsManager& manager, EnumVibration vibration) {
  const auto preset = [&](HapticPreset which) { manager.AddVibration(vibration, which); };
  // One strength serves as both intensity and sharpness, which the iOS manager reads; the Android
  // manager reads the amplitude instead. The duration is in milliseconds, so M3RocketDamage lasts
  // 20 ms at amplitude 40.
  const auto pulse = [&](std::uint32_t duration, std::int32_t amplitude, float strength) {
    manager.AddVibration(vibration, HapticPulse{duration, amplitude, strength, strength});
  };
  switch (vibration) {
    case EnumVibration::Failure: return preset(HapticPreset::Failure);
    case EnumVibration::Success: return preset(HapticPreset::Success);
    case EnumVibration::Selection: return preset(HapticPreset::Selection);
    case EnumVibration::MediumImpact: return preset(HapticPreset::MediumImpact);
    case EnumVibration::SoftImpact: return preset(HapticPreset::SoftImpact);
    case EnumVibration::RigidImpact: return preset(HapticPreset::RigidImpact);
    case EnumVibration::M3RocketDamage: return pulse(20, 40, 0.5f);
    case EnumVibration::M3RocketFinalDamage: return pulse(40, 120, 0.75f);
    case EnumVibration::M3RainbowActivateChip: return pulse(20, 255, 0.25f);
    case EnumVibration::M3ComboRocketBomb: return pulse(20, 40, 0.75f);
    // A vibration with neither a configured nor a built-in form still goes to the manager, as the
    // preset None.
    default: return preset(HapticPreset::None);
  }
}

}  // namespace

std::shared_ptr<HapticsDevice> Haptics::device = std::make_shared<HapticsDevice>();
std::unique_ptr<HapticsManager> Haptics::manager;

void Haptics::Init() {
  // Without a loaded game the default settings apply, so Init may run before there is one.
  haptics_conf = G::self && G::self->conf ? SettingsOf<ConfHaptics>(*G::self->conf, "@haptics") : ConfHaptics();
  // Whatever is not Android gets the iOS manager, a desktop included; its device simply does
  // nothing when asked to play.
  if (device->IsAndroid())
    manager = std::make_unique<HapticsManagerForAndroid>(device, haptics_conf.max_vibrations);
  else
    manager = std::make_unique<HapticsManagerForIOS>(device, haptics_conf.max_vibrations);
}

void Haptics::Tick() {
  if (manager) manager->Tick();
}

bool Haptics::HapticsSupported() {
  return device->IsSupported();
}

void Haptics::Vibrate(EnumVibration vibration) {
  if (!manager) return;
  if (const ConfVibration* pattern = TryFindConfVibration(vibration))
    manager->AddVibration(vibration, *pattern);
  else
    PlayBuiltIn(*manager, vibration);
}

// The pointer leads into haptics_conf and holds only until the next Init replaces the settings. If
// an id occurs twice, the first entry wins.
const ConfVibration* Haptics::TryFindConfVibration(EnumVibration vibration) {
  const auto found = std::ranges::find(haptics_conf.vibrations, vibration, &ConfVibration::id);
  return found == haptics_conf.vibrations.end() ? nullptr : &*found;
}

void Haptics::StopAll() {
  if (manager) manager->StopAll();
}

void Haptics::AttachToM3() {
  if (manager) manager->InitializeHaptics();
}

void Haptics::DetachFromM3() {
  if (manager) manager->ReleaseHaptics();
}

// The new choice is compared with what the manager has now, so this must come before
// ApplySettings. Afterwards the two would be equal and nothing would be reported.
void Haptics::ChangedSettings(bool enable) {
  if (manager && enable != manager->IsOn())
    GameAnalytics::Event(MakeHapticsEvent(enable ? "haptic/turn_on" : "haptic/turn_off"));
}

void Haptics::ApplySettings(bool enable) {
  if (manager) manager->ApplySettings(enable);
}

bool Haptics::CheckTutorial() {
  if (!manager || !HapticsSupported()) return false;
  const G& g = *G::self;
  // Only players who registered with an older version go on. If the settings say 1.5.0, a player
  // from 1.4.0 passes and one from 1.5.0 does not.
  if (VersionUtils::Compare(g.player_profile->client_reg_version, haptics_conf.version) >= 0) return false;
  // The stock item is the mark that the tutorial has been shown.
  if (g.player_inventory->Has(haptics_conf.tutorial_stock, 1)) return false;

  GameAnalytics::EventBegin(MakeHapticsEvent("haptic/tutorial"));
  // The mark is added inside the open event, so that the two belong together, and before the
  // tutorial starts, so that a later check does not start it again.
  g.player_inventory->Add(haptics_conf.tutorial_stock, 1);
  GameAnalytics::EventCommit();
  g.tutorial->RunTutorial(haptics_conf.tutorial);
  return true;
}

}  // namespace game
