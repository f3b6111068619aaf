// The game loop puts a game from the server in the place of the local one here.
#include <memory>
#include <optional>

#include "account/deletion/account_deleting_manager.h"
#include "account/sign_in/ui_attention_restore.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "core/log.h"
#include "engine/scene/scene.h"
#include "match3/flow/level_sequence_manager.h"
#include "net/server_api.h"
#include "progression/inventory/inventory.h"
#include "save/game_data.h"
#include "ui/dialogs/ui_message.h"
#include "ui/ui.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

// IsUnknown tells whether the servers have answered that they don't have the game. Maintenance says nothing about it.
bool IsUnknown(const ServerAPI::IdentityResult& other) {
  using enum EnumServerError;
  if (other.IsOk()) return !other.IsValid();
  const EnumServerError refusal = other.rpc_error->serr;
  return refusal == BAD_PLAYER || refusal == PLAYER_REMOVED || refusal == GENERIC;
}

// AskWhichGame answers whether the player keeps the local game. Where there is nothing to choose, nobody is asked. A
// level that was loading closes all windows: then the question comes again, for until it is answered nothing is saved.
Task<bool> AskWhichGame(bool allow_keep_my_data, ServerAPI::IdentityResult other) {
  if (other.is_forced) co_return false;
  if (allow_keep_my_data && other.IsEmptyProfile()) co_return true;
  const G& root = *G::self;
  const std::uint32_t last_stop = root.game_stop_time ? root.game_stop_time->value : 0;  // 0: this is the first run
  const auto choice = std::make_shared<std::optional<bool>>();
  const auto is_answered_or_gone = [choice] {
    return *choice || !(UI::Exists<UIAttentionRestore>() || Scenes::Get().HasQuit());
  };
  while (!*choice) {
    UIAttentionRestore::Show(
        {root.m3_levels->GetCurrentLevelNumber(), root.player_inventory->GetTotalAmount(EnumStock::MONEY),
         last_stop == 0 ? G::GetTimeStamp() : last_stop},
        {other.level, other.coins, other.last_online}, [choice] { *choice = false; },
        [choice, allow_keep_my_data] { *choice = allow_keep_my_data; });
    co_await Until{is_answered_or_gone};
  }
  co_return choice->value();
}

// AskToTryAgain answers whether the game does. It also does when another message takes this one's place, and when the
// player comes back from the store: the servers may want a newer program for the game of another device.
Task<bool> AskToTryAgain(bool may_be_declined, bool is_disk_full) {
  if (G::self->update_client_window_shown) {
    const auto is_back = [] { return !G::self->update_client_window_shown; };
    co_await Until{is_back};
    co_return true;
  }
  const auto is_answered = std::make_shared<bool>(false), is_declined = std::make_shared<bool>(false);
  std::string reason = L::T(
      "Вот неприятность! Произошла ошибка при восстановлении данных. Попробуйте еще раз или обратитесь "
      "в тех. поддержку игры в случае неудачи");
  if (is_disk_full)
    reason = L::T(
        "Внимание! Из-за отсутствия свободного места на устройстве сохранение не возможно. "
        "Освободите место и попробуйте снова");
  UIMessage::Show(L::T("Ошибка восстановления"), reason, L::T("Попробовать еще раз"),
                  {.on_close = [is_declined] { *is_declined = true; }, .show_close_button = may_be_declined})
      .AddCloseCb([is_answered] { *is_answered = true; });
  const auto answered = [is_answered] { return *is_answered; };
  co_await Until{answered};
  co_return !*is_declined;
}

// The restored game takes the place of the player's own, so it has to be the one that was named before, with what was
// promised of it. Its numbers may have changed since. So may its account: servers that tell devices apart give each one
// of its own.
bool Belongs(const DataGame& game, const ServerAPI::IdentityResult& owner) {
  const bool lacks_levels = owner.level > 1 && game.levels.empty();
  const bool lacks_coins = owner.coins > 0 && game.items.empty();
  return game.player.id == owner.player_id && !lacks_levels && !lacks_coins;
}

// ForgetWhatIsToCome is called before another game is written, for the program may die right after that. The deletion
// of the player's own game and a new beginning of its story are not for the other one.
void ForgetWhatIsToCome() {
  G::self->account_deleting->ForgetRequests();
  StoryRewindUtil::selected_rewind_option({});
}

}  // namespace

struct GameLoop::Restore {
  EnumClientIdentity id_type;
  std::string id_val;
  bool allow_keep_my_data;
  bool forbids_saves = false;
  bool is_done = false;
  bool will_restart = false;
};

Task<void> GameLoop::TryRestoreGame(EnumClientIdentity id_type, std::string id_val, bool allow_keep_my_data,
                                    std::function<void()> on_continue_without_restart,
                                    GameRestorePreparations preparations) {
  if (restore_in_progress) co_return;
  restore_in_progress = true;
  Restore restore{id_type, std::move(id_val), allow_keep_my_data};
  std::exception_ptr failure;  // it waits: whatever happens, the restore comes to its end
  try {
    co_await RunRestore(restore);
  } catch (...) {
    failure = std::current_exception();
  }
  try {
    if (preparations) co_await preparations(restore.is_done);
  } catch (...) {
    if (!failure) failure = std::current_exception();
  }
  restore_in_progress = false;
  G& root = *G::self;
  if (restore.will_restart) {
    root.RestartGame();
  } else {
    if (restore.forbids_saves) root.game_data->AllowSaves();
    if (on_continue_without_restart) on_continue_without_restart();
  }
  if (failure) std::rethrow_exception(failure);
}

Task<void> GameLoop::RunRestore(Restore& restore) {
  G& root = *G::self;
  const auto may_ask = [this] { return current_mode() != GameMode::M3 && !G::self->application_pause; };
  ServerAPI::IdentityResult other;
  for (;;) {
    other = co_await root.server_api->TryGetIdentity(restore.id_type, restore.id_val);
    if (IsUnknown(other)) lost_games.insert(restore.id_val);
    if (!other.IsOk() || !other.IsValid()) co_return;
    if (may_ask()) break;
    // What is won in a level would be lost with a kill under the question. Until the player can answer, the other game
    // may go on for days.
    const bool is_in_level = current_mode() == GameMode::M3;
    co_await Until{may_ask};
    if (is_in_level && current_mode() != GameMode::StoryManaged) co_return;  // the game begins anew, and asks by itself
  }
  if (root.game_data->CanSave()) root.SaveStateLocal();  // the game that the player may keep is the one they see
  root.game_data->ForbidSaves();
  restore.forbids_saves = true;
  SwitchTo(GameMode::Restoring);
  UI::EnableInput(true);

  const bool keep_my_data = co_await AskWhichGame(restore.allow_keep_my_data, other);
  co_await Seconds{0.3f};
  // The servers have another game now. If their answer gets lost, the next save must still send everything, or they
  // would mix the two.
  if (keep_my_data) co_await root.game_data->Restore(true, {});
  while (!restore.will_restart) {
    const auto result = co_await root.server_api->TryRestorePlayer(keep_my_data, restore.id_type, restore.id_val);
    const bool is_lost = result.IsOk() && !keep_my_data && !Belongs(result.restored, other);
    bool is_disk_full = false;
    if (is_lost) {
      Log::Error("Restore remote error: another game than the one that was asked for");
    } else if (result.IsOk()) {
      if (keep_my_data) {  // a level may have been won under the question
        root.game_data->AllowSaves();
        if (root.game_data->CanSave()) root.SaveStateLocal();
        root.game_data->ForbidSaves();
      }
      if (!keep_my_data) ForgetWhatIsToCome();
      const PersistError error = co_await root.game_data->Restore(keep_my_data, result.restored);
      if (error.IsOk()) {
        root.server_api->ResetSession().Forget();
        restore.is_done = restore.will_restart = true;
        break;
      }
      is_disk_full = error.code == PersistCode::IO_ERR_DISK_FULL;
      Log::Error("Restored save error: " + error.ToString());
    } else {
      Log::Error("Restore remote error: " + result.ToString());
    }
    // The player's own game goes on if the servers don't have the other one, or no longer know of it.
    bool tries_again = co_await AskToTryAgain(is_lost, is_disk_full);
    if (tries_again) {
      const auto still = co_await root.server_api->TryGetIdentity(restore.id_type, restore.id_val);
      tries_again = !still.IsOk() || still.IsValid();
    }
    if (tries_again) continue;
    lost_games.insert(restore.id_val);
    restore.will_restart = true;
  }
}

}  // namespace game
