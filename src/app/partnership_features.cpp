#include "common/partnership_features.h"

#include <algorithm>
#include <charconv>

#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/platform.h"
#include "common/settings.h"
#include "records/events/base.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {

bool PartnershipFeatures::IsNewGameButtonAvailable() {
  return StatsUtil::IsQAUser() || IsHospitalBuild();
}

bool PartnershipFeatures::IsHospitalBuild() {
  return Platform::IsAndroid() && Platform::Get() == EnumPlatform::GPLAY && Platform::IsAndroidBuiltForUpload();
}

bool PartnershipFeatures::IsGvntDemoMode() {
  if (Settings::GAME_GVNT_DEMO_MODE || gvnt_force_demo) return true;
  if (!StatsUtil::IsQAUser() || !G::self || !G::self->remote_switch) return false;
  const auto is_switched_on = [](const ConfGvntDemo& demo) {
    const std::string value = G::self->remote_switch->GetString(demo.qa_remote_switch_key);
    std::int32_t number = 0;
    std::from_chars(value.data(), value.data() + value.size(), number);
    return number > 0;
  };
  return std::ranges::any_of(SettingsOf<ConfGvnt>(*G::self->conf, "@gvnt").demo_gvnts, is_switched_on);
}

}  // namespace game
