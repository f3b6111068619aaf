// The root answers here when servers fail, when they know this client or its save better, and when the save can't be
// written.
#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include "account/transfer/account_transfer_codes.h"
#include "account/transfer/ui_account_transfer_guide.h"
#include "app/failures/fatal_error_ui.h"
#include "app/root.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/device/main_thread_dispatcher.h"
#include "core/held_flag.h"
#include "core/log.h"
#include "engine/device/preferences.h"
#include "engine/device/program.h"
#include "records/net/account_calls.h"
#include "records/net/remote_error.h"
#include "records/net/save_calls.h"
#include "save/user_settings.h"
#include "services/tech_support.h"
#include "services/ui_app_update.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/ui.h"

namespace game {
namespace {

bool is_removal_in_doubt = false;  // while the servers are asked a second time whether they know the player

// NamesAnotherAccount tells whether a call asks for another game. Its refusal says nothing about the player's own.
bool NamesAnotherAccount(const IRpc& call) {
  return call.getCode() == RPC_GET_IDENTITY::CODE || call.getCode() == RPC_RESTORE_GAME::CODE;
}

void ForgetRemovedAccount() {
  Preferences::Get().Delete(Root::REMOVED_ACCOUNT);
  Preferences::Get().Flush();
}

}  // namespace

void Root::OnServerError(IRpc& call) {
  const RemoteError* const error = RemoteErrorOf(call);
  if (!error) return;
  switch (error->serr) {
    case EnumServerError::PLAYER_REMOVED:
    case EnumServerError::BAD_PLAYER:
      if (game_data->IsAttachedToServer() && !NamesAnotherAccount(call)) ShowPlayerRemovedWarning();
      return;
    case EnumServerError::MAINTENANCE: return ShowMaintenanceWarning(call);
    case EnumServerError::BANNED: return ShowPlayerBannedWarning();
    case EnumServerError::UPDATE_CLIENT:
      SetNeedUpdateHint();
      SaveStateLocal();
      return ShowNeedUpdateClient();
    case EnumServerError::BAD_AUTH: return server_api->ResetSession().Forget();
    default: return;
  }
}

// The demand is kept with the version that it was made to: a newer one is free of it.
void Root::SetNeedUpdateHint() {
  user_settings->Set(EnumUserSetting::UpdateClientHint, GetNeedUpdateHint() + 1);
  user_settings->Set(EnumUserSetting::UpdateClient, std::int32_t(Settings::VERSION_CODE()));
}

std::int32_t Root::GetNeedUpdateHint() const {
  return user_settings->Get(EnumUserSetting::UpdateClientHint, 0);
}

void Root::ResetNeedUpdateHint() {
  user_settings->Set(EnumUserSetting::UpdateClientHint, 0);
}

bool Root::NeedUpdateClient() const {
  return GetNeedUpdateHint() >= 1 &&
         user_settings->Get(EnumUserSetting::UpdateClient, 0) == std::int32_t(Settings::VERSION_CODE());
}

// A level or a loading is not interrupted: the next login asks again.
void Root::ShowNeedUpdateClient() {
  const bool is_loading = !UI::FindAll<UILoadingFanBase>(UI::Any).empty();
  if (update_client_window_shown || game_loop->current_mode() == GameMode::M3 || is_loading) return;
  update_client_window_shown = true;
  UIAppUpdate::Show();
  fatal_stop = true;
}

// A game that stands still for another reason, a ban or a failure, does not go on because the player comes back to it.
void Root::ResetShowNeedUpdateClient() {
  UI::CloseExisting(WindowClass::Of<UIAppUpdate>());
  if (std::exchange(update_client_window_shown, false)) fatal_stop = false;
}

Task<bool> Root::CheckNeedUpdateClient() {
  const std::int32_t hint = GetNeedUpdateHint();
  const auto result = co_await server_api->CheckClientVersion();
  if (result != ServerAPI::VersionCheckResult::Error && hint == GetNeedUpdateHint()) ResetNeedUpdateHint();
  if (NeedUpdateClient()) {
    UIAppUpdate::ShowIfNotExists();
    co_return true;
  }
  if (result == ServerAPI::VersionCheckResult::UpdateRecommended) co_await SuggestUpdateSoft();
  co_return false;
}

Task<void> Root::SuggestUpdateSoft() {
  if (AccountTransferCodes::ShouldShowOnUpdate())
    co_await UIAccountTransferGuide::ShowBlocking();
  else
    co_await UIAppUpdate::SuggestUpdateSoft();
}

// The warning shows once in a run, but always for calls that the player waits for.
void Root::ShowMaintenanceWarning(const IRpc& call) {
  if (Get().fatal_stop) return;  // its window would take the place of the one that goes on from there
  static constexpr std::array<std::string_view, 4> always_show_maintenance_for_rpcs{
      "RPC_CREATE_PLAYER", "RPC_RESTORE_GAME", "RPC_REGISTER_IAP", "RPC_CHECK_IAP"};
  const bool always =
      std::ranges::find(always_show_maintenance_for_rpcs, call.getName()) != always_show_maintenance_for_rpcs.end();
  if (std::exchange(server_under_maintenance_shown, true) && !always) return;
  UIMaintenance::Show(L::T("Технические работы"), L::T("Внимание! На сервере ведутся технические работы."),
                      L::T("Ой! Кажется что-то сломалось!"), nullptr, "", true);
}

void Root::ShowBlockingMessage(const std::string& message, const std::string& button, std::function<bool()> on_button,
                               bool show_button) {
  // Several calls may fail at once for the same reason.
  const auto says_it = [&](const UIMessage* shown) { return shown->message == message; };
  if (std::ranges::any_of(UI::FindAll<UIMessage>(UI::Any), says_it)) return;
  UIMessage& window =
      UIMessage::Show(L::T("Внимание"), message, button,
                      {.on_button = on_button, .show_close_button = false, .show_ok_button = show_button});
  StandStill(window, [=, this] { ShowBlockingMessage(message, button, on_button, show_button); });
}

// StandStill stops the game until the player has answered the window. Other windows may push it aside: then it comes
// again, or nothing would say why the game stands still.
void Root::StandStill(UIWindowBase& window, std::function<void()> show_again) {
  stop_notice = &window;
  window.AddCloseCb([this, closed = Ref(&window), show_again = std::move(show_again)] {
    if (stop_notice == closed) stop_notice = nullptr;
    main_thread_dispatcher->Enqueue([this, show_again] {
      if (fatal_stop && !stop_notice && !FatalErrorUI::shown) show_again();
    });
  });
  UI::EnableInput(true);
  fatal_stop = true;
}

void Root::ShowPlayerRemovedWarning() {
  if (is_removal_in_doubt) return;
  ShowBlockingMessage(
      L::T("Аккаунт не существует на сервере. Продолжить игру невозможно."), L::T("Начать заново"),
      [] {
        Get().fatal_stop = false;
        Get().BeginAnewIfRemoved().Forget();
        return true;
      },
      true);
}

// Servers that are being repaired may miss a player who is there. A game ends only when they say so twice, and its
// account is remembered: they may know it again later. Whoever loses several games in this way can get the first back.
Task<void> Root::BeginAnewIfRemoved() {
  const HeldFlag asking(is_removal_in_doubt);
  UILongLoadingIndicator::Show(true).Forget();
  const bool is_removed = co_await server_api->IsPlayerRemoved();
  UILongLoadingIndicator::Close();
  if (!is_removed) co_return;
  Preferences& preferences = Preferences::Get();
  if (!preferences.Has(REMOVED_ACCOUNT)) preferences.SetString(REMOVED_ACCOUNT, game_data->EXT_ID());
  ResetProgressAndRestart(false);
}

// OfferRemovedGame is for a player who had to begin anew. If the servers know the old game again, the player chooses,
// as between any two games. Those that miss it for a month have lost it for good. The remembered account is the
// player's own if the program died before it was forgotten.
Task<bool> Root::OfferRemovedGame() {
  constexpr std::uint32_t MONTH = 30 * 24 * 3600;
  const std::string account = Preferences::Get().GetString(REMOVED_ACCOUNT);
  if (account.empty() || game_loop->lost_games.contains(account)) co_return false;
  if (account == game_data->EXT_ID()) {
    ForgetRemovedAccount();
    co_return false;
  }
  const auto found = co_await server_api->TryGetIdentity(EnumClientIdentity::EXT_ID, account);
  const bool has_long_begun_anew = GetRegStamp() != 0 && GetRegStamp() + MONTH < GetTimeStamp();
  if (found.IsOk() && !found.IsValid() && has_long_begun_anew) ForgetRemovedAccount();
  if (!found.IsOk() || !found.IsValid()) co_return false;
  const auto forget_if_chosen = [](bool has_chosen) -> Task<void> {
    if (has_chosen) ForgetRemovedAccount();
    co_return;
  };
  game_loop->TryRestoreGame(EnumClientIdentity::EXT_ID, account, true, nullptr, forget_if_chosen).Forget();
  co_return true;
}

void Root::ShowPlayerBannedWarning() {
  ShowBlockingMessage(
      L::T("Аккаунт был заблокирован на сервере. Продолжить игру невозможно."), L::T("Закрыть игру"),
      [] {
        RequestQuit();
        return true;
      },
      !Platform::IsiOS());  // an application can't close itself there
}

void Root::ShowLocalSaveIssueWarning(const GameData::SaveResult& result) {
  const bool is_full = result.IsStorageFullError();
  UIMaintenance& window = UIMaintenance::Show(
      L::T("Ошибка сохранения"),
      is_full ? L::T("Внимание! Из-за отсутствия свободного места на устройстве сохранение не возможно. "
                     "Освободите место и попробуйте снова")
              : L::T("Внимание! Не удалось сохранить состояние игры."),
      is_full ? L::T("Нет места на устройстве") : L::T("Ой! Кажется что-то сломалось!"),
      [error = result.local_err] {
        ContactAboutSave(error);
        return false;
      },
      L::T("Написать в поддержку"), is_full);
  if (is_full) window.AddCloseCb([] { G::self->fatal_stop = false; });  // the next save tries again
  self_saving.OnWarning(window);
  StandStill(window, [this, result] { ShowLocalSaveIssueWarning(result); });
}

void Root::ShowSaveOutOfReachWarning() {
  ShowBlockingMessage(
      L::T("Сейчас не удаётся открыть сохранённую игру. С ней ничего не случилось. Попробуйте ещё раз."),
      L::T("Попробовать еще раз"),
      [] {
        Get().main_thread_dispatcher->Enqueue([] { Get().RestartGame(); });
        return true;
      },
      true);
}

void Root::ShowUnreadableSaveWarning() {
  ShowBlockingMessage(
      L::T("Сохранённую игру не удалось прочитать, поэтому начинается новая. Прежняя осталась здесь: {0}",
           {game_data->kept_aside.string()}),
      L::T("Продолжить"),
      [] {
        Get().fatal_stop = false;
        return true;
      },
      true);
}

void Root::ContactAboutSave(const PersistError& error) {
  const GameData::SaveDiagnostics diagnostics = Get().game_data->CollectSaveDiagnostics(error);
  if (!diagnostics.IsOk()) Log::ErrorRemote("[SAVE_ERR] " + diagnostics.ToString()).Forget();
  Get().tech_support->Contact(EnumTechSupportPlacement::SaveErrorDialog, {{"save_error_diag", diagnostics.ToString()}});
}

Task<ServerAPI::SaveConflictResult> Root::CheckSaveConflict() {
  auto result = co_await server_api->CheckSaveConflict();
  co_return game_loop->lost_games.contains(result.conflict_ext_id) ? ServerAPI::SaveConflictResult() : result;
}

Task<AddIdentityResult> Root::CheckIdentityConflict(EnumClientIdentity id_type, std::string id_val,
                                                    std::function<void()> on_continue) {
  auto result = co_await server_api->TryAddIdentity(id_type, id_val, true);
  if (game_loop->lost_games.contains(id_val)) result = {};
  if (result.IsConflict())
    game_loop->TryRestoreGame(id_type, id_val, true, on_continue, nullptr).Forget();
  else if (on_continue)
    on_continue();
  co_return result;
}

}  // namespace game
