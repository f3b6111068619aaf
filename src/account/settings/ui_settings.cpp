#include "account/settings/ui_settings.h"

#include <algorithm>
#include <utility>

#include "account/deletion/account_deleting_manager.h"
#include "account/deletion/ui_account_deleting.h"
#include "account/profile/avatar_slots.h"
#include "account/profile/player_profile.h"
#include "account/profile/ui_edit_player_profile.h"
#include "account/settings/ui_change_language.h"
#include "account/showcase/cross_promo_showcase_indicator.h"
#include "account/showcase/pkit_showcase_delegate.h"
#include "account/sign_in/sign_in.h"
#include "account/sign_in/ui_sign_in_pick_network.h"
#include "analytics/stats_util.h"
#include "common/events_system.h"
#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "core/text/text.h"
#include "engine/device/clipboard.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "save/user_settings.h"
#include "services/browser.h"
#include "services/haptics.h"
#include "services/publisher/ccpa.h"
#include "services/publisher/pkit_bridge.h"
#include "services/tech_support.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

const std::string PAGE = "pivot/settings/";
const std::string ACCOUNT = PAGE + "save_progress_container/";

bool IsRussianSpeaking() {
  const std::string country = InCapitals(StatsUtil::GetCountryCode());
  return country.empty() || country == "UNKNOWN" ? L::language() == EnumLanguage::ru : country == "RU";
}

}  // namespace

void UISettings::Open() {
  UI::OpenSync<UISettings>();
}

std::string UISettings::GetShortLanguageName() {
  return InCapitals(EventText(L::language()));
}

void UISettings::Start() {
  Part("pivot/close_btn").OnPress([this] { CloseSelf(); });
  SetupTabs();
  FillSocietyTab();
  SetupSaveProgress();
  SetupHelp();
  SetupSwitch("sound_btn", EnumUserSetting::EnableSounds);
  SetupSwitch("music_btn", EnumUserSetting::EnableMusic);
  SetupSwitch("vibro_btn", EnumUserSetting::EnableVibrations);
  SetupLanguage();
  SetupPlayerId();
  SetupProfile();
  SetupCrossPromo();
  SetupCCPA();
  SetupAccountDeleting();
  SetupPrivacy();
}

// Whether consent is needed may become known while the window is open.
void UISettings::Update() {
  constexpr std::int32_t FRAMES_BETWEEN_CHECKS = 15;
  if (Log::frame_count % FRAMES_BETWEEN_CHECKS == 0) RefreshPrivacy();
}

void UISettings::HandleLanguageChange() {
  FillSocietyTab();
  SetupPrivacy();
}

void UISettings::OnRelease() {
  if (pictures) pictures->Release();
  avatar_change.Leave();
}

bool UISettings::OnAndroidBack() {
  CloseSelf();
  return true;
}

// The layout says which page a tab shows.
void UISettings::SetupTabs() {
  for (const std::string look : {"/image_on/text", "/image_off/text"}) {
    Part("pivot/top_marks_tgl/top_mark_left" + look).Write(L::T("Настройки"));
    Part("pivot/top_marks_tgl/top_mark_right" + look).Write(L::T("Сообщество"));
  }
  for (const char* path : {"pivot/top_marks_tgl/top_mark_left", "pivot/top_marks_tgl/top_mark_right"}) {
    auto& tab = Part(path).As<Toggle>();
    const auto show = [&tab](bool is_on) { Place(tab.Owner())["image_on"].Show(is_on); };
    show(tab.IsOn());
    tab.on_changed.Add(show);
  }
}

void UISettings::FillSocietyTab() {
  for (const Ref<SceneObject>& row : std::exchange(soc_items, {})) row->Destroy();
  for (const ConfSocietyItem& item : SettingsOf<ConfSocietyItems>(*G::self->conf, "@society").items) {
    const bool is_russian = item.id == EnumSociety::SocietyVk || item.id == EnumSociety::SocietyOk;
    if (!item.link.empty() && (!is_russian || IsRussianSpeaking())) AddSocietyRow(item);
  }
  Part("pivot/top_marks_tgl/top_mark_right").Show(!soc_items.empty());
}

// A newer configuration may know networks whose logo this version lacks.
void UISettings::AddSocietyRow(const ConfSocietyItem& item) {
  const Place row = CloneTpl(Part("pivot/society/society_list_scroll_view/viewport/bubbles/bubble_01"));
  if (const Place logo = row.Find("plate/society_logo_container/" + item.icon)) logo.Show();
  row["plate/text"].Write(item.text());
  row["plate/green_btn/image/text"].Write(item.button_text());
  row["plate/green_btn"].OnQuietPress([link = item.link] { Browser::Open(link); });
  row.Show();
  soc_items.emplace_back(row);
}

void UISettings::SetupSaveProgress() {
  const bool can_sign_in = UISignInPickNetwork::HasAny();
  for (const char* part : {"message_text", "btn_container"}) Part(ACCOUNT + part).Show(can_sign_in);
  if (!can_sign_in) return;
  Part(ACCOUNT + "message_text").Show(UISignInPickNetwork::InvitesToLink());
  Part(ACCOUNT + "message_text")
      .Write(G::self->apple_sign_in->IsAvailable()
                 ? L::T("Привяжите профиль к аккаунту Apple ID или Facebook, чтобы надежно "
                        "сохранить свой прогресс и играть на нескольких устройствах")
                 : L::T("Привяжите профиль к аккаунту Facebook, чтобы надежно сохранить свой "
                        "прогресс и играть на нескольких устройствах"));
  const std::string button = ACCOUNT + "btn_container/save_progress_apple_btn_anchor/green_btn";
  Part(button + "/image/text").Write(L::T("Сохранить прогресс"));
  Part(button).OnPress([self = Ref(this)] {
    UISignInPickNetwork::Show(nullptr, [self] {
      if (self) self->SetupSaveProgress();
    });
  });
}

void UISettings::SetupHelp() {
  const Place anchor = Part(PAGE + "get_help_btn_anchor");
  anchor.Show(G::self->tech_support->HasAddress());
  UIExtensions::SetupTechSupportIndicator(anchor);
  anchor["txt_gethelp"].Write(L::T("Помощь"));
  anchor["get_help_btn"].OnQuietPress(
      [] { G::self->tech_support->ShowHelpCenter(EnumTechSupportPlacement::SettingsScreen); });
}

// Here a toggle that is on means muted.
void UISettings::SetupSwitch(const std::string& button, EnumUserSetting setting) {
  auto& toggle = Part(PAGE + "settings_panel_anchor/" + button).As<Toggle>();
  const bool is_haptic = setting == EnumUserSetting::EnableVibrations;
  toggle.SetSilently(!G::self->user_settings->IsEnabled(setting, false));
  toggle.on_changed.Add([setting, is_haptic](bool is_muted) {
    if (is_haptic) Haptics::ChangedSettings(!is_muted);
    G::self->user_settings->Enable(setting, !is_muted);
  });
  if (is_haptic) toggle.Owner().SetActive(Haptics::HapticsSupported());
}

void UISettings::SetupLanguage() {
  const std::string button = PAGE + "language_btn_anchor/green_btn_height65px";
  Part(button + "/image/text").Write(L::T("Выбор языка"));
  Part(button).OnPress([this] {
    UI::OpenAsync<UIChangeLanguage>().Forget();
    CloseSelf();
  });
}

void UISettings::SetupPlayerId() {
  copy_btn = Part(PAGE + "txt_id_btn");
  copy_btn["id_text"].Write(L::T("Ваш ID: {0} ", {std::to_string(StatsUtil::GetInGamePlayerId())}));
  copy_btn["click_to_copy_text"].Write(L::T("(нажмите, чтобы скопировать)"));
  copy_btn.OnPress([this] { CopyId(); });
}

void UISettings::CopyId() {
  SetClipboardText(std::to_string(StatsUtil::GetInGamePlayerId()));
  UIExtensions::ShowInfoFText(*copy_btn, L::T("ID скопирован в буфер обмена!"));
}

void UISettings::SetupProfile() {
  const Place anchor = Part(PAGE + "edite_profile_btn_anchor ");
  anchor["txt_edite_profile"].Write(L::T("Ваш профиль"));
  anchor["edite_profile_btn"].OnQuietPress([this] { LeaveFor(WindowClass::Of<UIEditPlayerProfile>()); });
  avatar_preview = anchor["edite_profile_btn/image/mask/image"];
  pictures = &anchor->GetOrAdd<AvatarSlots>();
  RefreshAvatar();
  avatar_change = G::self->player_profile->OnAvatarChanged.Subscribe([this] { RefreshAvatar(); });
}

void UISettings::RefreshAvatar() {
  const EnumPlayerAvatar id = G::self->player_profile->avatar;
  const std::vector<AvatarChoice> avatars = AvatarSlots::FindAvatars();
  const auto owned = std::ranges::find(avatars, id, &AvatarChoice::id);
  pictures->Release();
  pictures->Draw(*avatar_preview, owned == avatars.end() ? AvatarChoice{id} : *owned);
}

void UISettings::SetupCrossPromo() {
  const Place anchor = Part(PAGE + "pinefield_btn_anchor");
  anchor.Show(G::self->pkit_showcase->IsAvailable());
  anchor["txt_pinefield"].Write(L::T("Больше игр от Pinefield"));
  anchor["pinefield_btn"].OnQuietPress([] { G::self->pkit_showcase->Show(nullptr); });
  AddComponentOnce<CrossPromoShowcaseIndicator>(anchor["club_icon_mark"]);
}

void UISettings::SetupCCPA() {
  const Place container = Part(ACCOUNT + "bottom_btn_container_new/btn_container/switch_container");
  container.Show(G::self->ccpa->UserIsEligible());
  container["text"].Write(
      L::T("Запретить отправку анонимной статистики /note CCPA Do not sell my personal information"));
  auto& toggle = container["switch_tgl"].As<Toggle>();
  toggle.SetSilently(!G::self->ccpa->DataSharingIsBlocked());
  toggle.on_changed.Add([](bool is_shared) { G::self->ccpa->DataSharingBlock(!is_shared); });
}

void UISettings::SetupAccountDeleting() {
  const AccountDeletingManager& deleting = *G::self->account_deleting;
  const Place container = Part(ACCOUNT + "btn_delete_container");
  container.Show(deleting.HasActive() ? deleting.HasActiveNoExpired() : deleting.IsUnlocked());

  const Place start = container["delete_profile_btn_anchor"];
  start.Show(!deleting.HasActive());
  start["red_btn/image/text"].Write(L::T("Удалить профиль"));
  start["red_btn"].OnQuietPress([this] { LeaveFor(WindowClass::Of<UIAccountDeleting>()); });

  const Place cancel = container["cancel_btn_anchor"];
  cancel.Show(deleting.HasActiveNoExpired());
  cancel["text"].Write(
      L::T("Профиль будет удален через {0} дней./note {0} - count of days", {deleting.GetRemainingDays()}));
  cancel["orange_btn/image/text"].Write(L::T("Отменить /note the deletion of one's profile"));
  cancel_account_deleting_btn = cancel["orange_btn"];
  cancel_account_deleting_btn.OnPress([this] { CancelAccountDeleting(this).Forget(); });
}

Task<void> UISettings::CancelAccountDeleting(Ref<UISettings> self) {
  const Ref button(&self->cancel_account_deleting_btn.As<Button>());
  button->interactable = false;
  co_await CancelDeletingVisibly();
  if (!self) co_return;
  button->interactable = true;
  self->SetupAccountDeleting();
}

void UISettings::SetupPrivacy() {
  tcf_btn_anchor = Part(ACCOUNT + "bottom_btn_container_new/btn_container/privacy_btn_container");
  tcf_btn_anchor["privacy_btn/image/text"].Write(L::T("Конфиденциальность"));
  tcf_btn_anchor["privacy_btn"].OnQuietPress([] { G::self->pkit->ShowTCFPreferences(); });
  RefreshPrivacy();
}

void UISettings::RefreshPrivacy() {
  const bool is_required = G::self->pkit->IsConsentRequiredTCF();
  tcf_btn_anchor.Show(is_required);
  Part(ACCOUNT + "bottom_btn_container_new").Show(is_required || G::self->ccpa->UserIsEligible());
  ShowAccountColumn();
}

void UISettings::ShowAccountColumn() {
  const Place column = Part(PAGE + "save_progress_container");
  bool has_any = false;
  for (int i = 0; i < column->ChildCount(); ++i) has_any |= column->Child(i).IsActiveSelf();
  column.Show(has_any);
}

void UISettings::LeaveFor(const WindowClass& window) {
  UI::OpenAsync(window, {.and_then = ReopenSelf}).Forget();
  CloseSelf();
}

void UISettings::ReopenSelf() {
  if (G::self->idle_mode && G::self->idle_mode->entered) UI::OpenAsync<UISettings>().Forget();
}

}  // namespace game
