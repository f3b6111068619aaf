// UISettings has the player's switches, the ways to their profile, language, account and help, and on a second tab the
// game's pages in social networks. What this device or build has no service for is hidden.
#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/save/player_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AvatarSlots;
struct ConfSocietyItem;

class UISettings final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UISettings";

  static void Open();                         // at once
  static std::string GetShortLanguageName();  // "EN"

  void Start() override;
  void Update() override;
  void HandleLanguageChange() override;
  void OnRelease() override;
  bool OnAndroidBack() override;

 private:
  void SetupTabs();
  void FillSocietyTab();
  void AddSocietyRow(const ConfSocietyItem& item);
  void SetupSaveProgress();
  void SetupHelp();
  void SetupSwitch(const std::string& button, EnumUserSetting setting);
  void SetupLanguage();
  void SetupPlayerId();
  void CopyId();
  void SetupProfile();
  void RefreshAvatar();
  void SetupCrossPromo();
  void SetupCCPA();
  void SetupAccountDeleting();
  static Task<void> CancelAccountDeleting(Ref<UISettings> self);
  void SetupPrivacy();
  void RefreshPrivacy();
  void ShowAccountColumn();
  void LeaveFor(const WindowClass& window);  // and come back after it
  static void ReopenSelf();

  std::vector<Ref<SceneObject>> soc_items;
  Place copy_btn, avatar_preview, cancel_account_deleting_btn, tcf_btn_anchor;
  Ref<AvatarSlots> pictures;
  Subscription avatar_change;
};

}  // namespace game
