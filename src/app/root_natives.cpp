#include "app/root_natives.h"

#include <tuple>

#include "account/transfer/account_transfer_codes.h"
#include "analytics/stats_util.h"
#include "app/title/ui_splash_screen.h"
#include "common/g.h"
#include "common/platform.h"
#include "engine/device/clipboard.h"
#include "save/configs.h"
#include "services/haptics.h"

namespace game {
namespace {

ConfBase* Script_GetConf(std::string conf_str) {
  return &G::self->conf->Get<ConfBase>(conf_str);
}

ConfBase* Script_GetConfById(std::uint32_t conf_id) {
  return &G::self->conf->Get<ConfBase>(conf_id);
}

void Script_StateSaveLocal() {
  G::self->SaveStateLocal();
}

void Script_StateSaveAsync() {
  G::self->SaveStateAsync().Forget();
}

bool Script_IsEditor() {
  return false;
}

bool Script_AccountTransferIsLikelyCode(std::string text) {
  return AccountTransferCodes::IsLikelyTransferCode(text);
}

std::tuple<bool, float> UISplashScreen_GetDownloadProgress(UISplashScreen& splash) {
  const std::optional<float> progress = splash.GetDownloadProgress();
  return {progress.has_value(), progress.value_or(0)};
}

}  // namespace

const NativeList& RootNatives() {
  static const NativeList natives{
      Fn("GetConf", Script_GetConf, {"conf_str"}),
      Fn("GetConfById", Script_GetConfById, {"conf_id"}),
      Fn("StateSaveLocal", Script_StateSaveLocal),
      Fn("StateSaveAsync", Script_StateSaveAsync),
      Fn("GetTimeStamp", G::GetTimeStamp),
      Fn("GetCurrencyCode", StatsUtil::GetCurrencyCode),
      Fn("GetPlatform", Platform::Get),
      Fn("IsEditor", Script_IsEditor),
      Fn("ClipboardSet", SetClipboardText, {"text"}),
      Fn("ClipboardGet", ClipboardText),
      Fn("AccountTransferIsLikelyCode", Script_AccountTransferIsLikelyCode, {"text"}),
      Fn("Vibration", Haptics::Vibrate, {"type"}),
      Cls<UISplashScreen>("UISplashScreen", "UIWindow")
          .Creatable()
          .Method("GetDownloadProgress", UISplashScreen_GetDownloadProgress),
  };
  return natives;
}

}  // namespace game
