#include "save/game_data.h"

#include <unistd.h>

#include <algorithm>

#include "common/platform.h"
#include "common/settings.h"
#include "core/device/device_id.h"
#include "core/log.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "save/local_persistent.h"
#include "save/save_diff.h"
#include "save/secret_store.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr const char* SECRET_NAME = "KgxuVivr_Wbrdavy_Uyw_Viudjhz";
constexpr const char* LAST_EXT_ID = "last_save_ext_id";
constexpr const char* LAST_FILE = "last_save_file";
constexpr const char* LAST_DEVICE = "last_save_device_id";
constexpr const char* LAST_VERSION = "last_save_app_version";
constexpr const char* OLDEST_VERSION = "0";  // a game of this version gets the house that its solved tasks have left

// FirstLostTable gives the last table that has any rows, for nobody knows how many more it had. The game has items.
const Field* FirstLostTable(DataGame& damaged) {
  const Field* table = DataGame::TABLE.end() - 1;
  while (!table->list || table->list->span(table->in(&damaged)).count == 0) --table;
  return table;
}

}  // namespace

std::string GameData::SaveResult::ToString() const {
  return "local err: " + local_err.ToString() + ", remote err: " + remote_err.ToString();
}

GameData::GameData(Path data_file, std::string client_version)
    : DATA_FILE(std::move(data_file)), AES_SEKRET(AESSekretResolve()), client_version(std::move(client_version)) {}

GameData::~GameData() {
  saving.Cancel();
}

GameData::Path GameData::state_file_dir() {
  return GameFolders().data;
}
GameData::Path GameData::DEFAULT_DATA_FILE() {
  return state_file_dir() / Settings::DATA_FILE;
}

GameData::LoadOrCreateResult GameData::TryLoadOrCreateNew() {
  DataSave data;
  LoadOrCreateResult result{LoadOrCreateStatus::LOAD, LoadWithAnyKey(data)};
  const bool is_damaged = result.persist_error.IsOk() && result.persist_error.bytes == 0;
  first_lost_table = nullptr;
  if (result.persist_error.lacks_tables) {
    first_lost_table = FirstLostTable(data.local);
    data.local.player.client_version = OLDEST_VERSION;
  }
  blocking_error = {};
  if (!result.persist_error.IsOk()) {
    result.status = LoadOrCreateStatus::NEW;
    Log::Info("A new game begins: " + result.persist_error.ToString());
    data.local = CreateInitial();
    data.remote = data.local;
  }
  if (result.persist_error.MayPass())
    blocking_error = result.persist_error;
  else if (!result.persist_error.IsOk() || is_damaged)
    blocking_error = KeepAside();
  if (!blocking_error.IsOk()) Log::Error(blocking_error.ToString());
  Load(std::move(data.local), std::move(data.remote));
  return result;
}

// KeepAside makes a copy, so that there is a save at every moment. A game that has been kept before is not kept again:
// servers may replace the game over and over. Whoever plays on two devices in turn has another one replaced each time,
// and in the end the oldest makes place.
PersistError GameData::KeepAside() {
  constexpr int MOST = 100;
  kept_aside.clear();
  std::error_code error;
  if (!fs::exists(DATA_FILE, error) && !error) return {};
  const auto bytes = ReadFile(DATA_FILE);
  if (!bytes) return {PersistCode::IO_ERR, "The old save can't be read to be kept"};
  Path place;  // the first that is free, or else that of the oldest
  auto oldest = fs::file_time_type::max();
  for (int number = 1; number <= MOST; ++number) {
    const Path aside = DATA_FILE.string() + ".old" + (number > 1 ? "." + std::to_string(number) : "");
    if (!fs::exists(aside, error) && !error) {
      place = aside;
      break;
    }
    if (ReadFile(aside) == bytes) {
      kept_aside = aside;
      return {};
    }
    const auto time = fs::last_write_time(aside, error);
    if (error || time >= oldest) continue;
    place = aside;
    oldest = time;
  }
  error = WriteFile(place, *bytes);
  if (error)
    return {IsStorageFullException(error) ? PersistCode::IO_ERR_DISK_FULL : PersistCode::IO_ERR,
            "The old save can't be kept: " + error.message()};
  Log::Info("The old save is kept as " + place.string());
  kept_aside = place;
  return {};
}

// A key that was kept may be damaged. The device's own, from which it was made, then still opens the save.
PersistError GameData::LoadWithAnyKey(DataSave& data) {
  if (AES_SEKRET.empty()) AES_SEKRET = AESSekretResolve();
  const PersistError error = Persister::LoadNewest(data, DATA_FILE, AES_SEKRET);
  const std::string made_anew = AESSekretFromDeviceID();
  if (error.IsOk() || made_anew == AES_SEKRET) return error;
  const PersistError opened = Persister::LoadNewest(data, DATA_FILE, made_anew);
  if (!opened.IsOk()) return error;
  AES_SEKRET = made_anew;
  AESSekretCacheStore(AES_SEKRET);
  return opened;
}

// The key may be made by chance, or have come from another device with the save. If the disk was full when the game
// began, or somebody has removed the folder since, the next start could not open what is written now. A key that could
// not be read is still the right one.
void GameData::KeepKey() {
  if (!AES_SEKRET.empty() && AESSekretCacheGet() != AES_SEKRET) SecretStore::Set(SECRET_NAME, AES_SEKRET);
}

PersistError GameData::Write(const DataSave& data) {
  KeepKey();
  return blocking_error.IsOk() ? Persister::SaveToFile(data, DATA_FILE, AES_SEKRET) : blocking_error;
}

Task<PersistError> GameData::WriteAsync() {
  KeepKey();
  const std::uint64_t included = changes;
  PersistError result = co_await Persister::SaveToFileAsync(last_save, DATA_FILE, AES_SEKRET);
  if (result.IsOk()) written = std::max(written, included);
  co_return result;
}

void GameData::Load(DataGame local, DataGame remote) {
  Migration(local, remote);
  if (!ValidateSave(local, remote)) remote.reset();
  last_save = {std::move(local), std::move(remote)};
  ++changes;  // the file may be damaged, or of another version
  for (std::size_t i = 0; i < persistent_structures.size(); ++i) persistent_structures[i]->Load(last_save.local);
}

void GameData::Migration(DataGame& local, DataGame& remote) {
  for (DataGame* state : {&local, &remote})
    if (std::int32_t(state->player.avatar) == -1) state->player.avatar = EnumPlayerAvatar::GvntBaroque23;
}

bool GameData::ValidateSave(const DataGame& local, const DataGame& remote) {
  return local.ext_id == remote.ext_id && local.player.id == remote.player.id;
}

void GameData::TakeOver(DataSave data) {
  last_save = std::move(data);
  written = ++changes;
}

void GameData::SetLocal(DataGame state) {
  if (state == last_save.local) return;
  last_save.local = std::move(state);
  ++changes;
}

// The player may have begun another game meanwhile, of which these servers know nothing.
void GameData::SetRemote(const std::string& account, DataGame state) {
  if (account != last_save.local.ext_id) return;
  last_save.remote = std::move(state);
  ++changes;
}

void GameData::FillState(DataGame& state) {
  state.reset();
  for (std::size_t i = 0; i < persistent_structures.size(); ++i) persistent_structures[i]->Save(state);
  const DataGame& known = last_save.local;
  state.ext_id = known.ext_id;
  state.player.id = known.player.id;
  state.player.reg_time = known.player.reg_time;
  state.player.client_version = client_version;
  state.player.platform = std::uint32_t(Platform::Get());
  state.player.utc_delta = Platform::GetUTCDelta();
}

GameData::PersistError GameData::SaveLocal() {
  if (!CanSave()) return {};
  DataSave data{{}, last_save.remote};
  FillState(data.local);
  PersistError result = Write(data);
  if (result.IsOk()) TakeOver(std::move(data));
  return result;
}

Task<GameData::SaveResult> GameData::SaveAsync(ICloudSave& server) {
  // The servers may be silent, and the game be killed before they give up.
  if (save_in_progress()) co_await SaveOnDevice();
  while (save_in_progress()) co_await NextFrame{};
  saving = DoSaveAsync(server);
  co_return co_await saving.ToItsEnd();
}

// What a save under way has yet to write is no news.
bool GameData::HasNews() {
  if (written < changes && !save_in_progress()) return true;  // the last write has failed
  DataGame state;
  FillState(state);
  state.lifetime_stats = last_save.local.lifetime_stats;
  return state != last_save.local;
}

// The disk may have room by now for the save that lies in the way.
Task<GameData::PersistError> GameData::SaveOnDevice() {
  if (!blocking_error.IsOk() && !blocking_error.MayPass()) blocking_error = KeepAside();
  if (!CanSave() || !blocking_error.IsOk()) co_return blocking_error;
  DataGame state;
  FillState(state);
  SetLocal(std::move(state));
  if (written == changes) co_return PersistError{};
  co_return co_await WriteAsync();
}

Task<GameData::SaveResult> GameData::DoSaveAsync(ICloudSave& server) {
  SaveResult result;
  if (!CanSave()) co_return result;
  result.local_err = blocking_error;
  if (!result.IsOk()) co_return result;
  DataGame sent;
  FillState(sent);
  SetLocal(sent);  // a copy: comparing sorts the rows, and some features mean something by their order
  const std::string account = sent.ext_id;

  // From here until the servers answer nobody knows what they have: the game may be killed, or their reply get lost.
  // A save that still relied on their last copy would leave out what has been changed back since.
  DataGame acknowledged = last_save.remote;
  if (IsRemoteStateSynced() && GetDiff(sent, acknowledged)) SetRemote(account, {});
  if (written < changes) {
    result.local_err = co_await WriteAsync();
    if (!result.local_err.IsOk()) {
      SetRemote(account, std::move(acknowledged));
      co_return result;
    }
  }

  result.remote_err = co_await server.SaveRemote(sent, acknowledged, !acknowledged.ext_id.empty());
  if (!result.remote_err.IsUncertain()) SetRemote(account, result.remote_err.IsOk() ? sent : acknowledged);
  if (result.remote_err.IsOk()) result.local_err = co_await WriteAsync();
  co_return result;
}

// A game that can't be written is not taken over: whoever then goes on with the one before would save that one in its
// place. Every game that the servers keep names its account; an answer without one holds none.
Task<GameData::PersistError> GameData::Restore(bool keep_my_data, DataGame restored) {
  while (save_in_progress()) co_await NextFrame{};
  if (!keep_my_data) {
    if (restored.ext_id.empty()) co_return PersistError{PersistCode::DATA_ERR, "The servers sent no game"};
    if (PersistError error = KeepAside(); !error.IsOk()) co_return error;
  }
  DataSave next;
  next.local = keep_my_data ? last_save.local : restored;
  if (!keep_my_data) next.remote = std::move(restored);  // else the next save sends everything
  PersistError error = Write(next);
  if (!error.IsOk()) co_return error;
  TakeOver(std::move(next));
  if (!keep_my_data) ResetLocalPersistentStructures();
  co_return error;
}

// What is left of the damaged game is newer than the copy.
Task<GameData::PersistError> GameData::FillGaps(DataGame copy) {
  DataGame& damaged = last_save.local;
  for (const Field* table = first_lost_table; table != DataGame::TABLE.end(); ++table)
    CopyField(*table, table->in(&damaged), table->in(&copy));
  return Restore(true, {});
}

void GameData::ResetProgress(bool preserve_identity) {
  const DataGame before = std::move(last_save.local);
  last_save = {CreateInitial(), {}};
  DataGame& fresh = last_save.local;
  if (preserve_identity) {
    fresh.ext_id = before.ext_id;
    fresh.player.id = before.player.id;
    fresh.player.reg_time = before.player.reg_time;
  } else {
    ResetLastSuccessfulSave();
  }
  ++changes;
  const PersistError kept = KeepAside();
  if (!kept.IsOk()) Log::Error(kept.ToString());
  if (kept.IsOk() && Write(last_save).IsOk()) written = changes;
  ResetLocalPersistentStructures();
  UnregisterPersistentStructures();
  UnregisterLocalPersistentStructures();
}

void GameData::RegisterPersistentStructures(std::span<IPersistent* const> structures) {
  persistent_structures.insert(persistent_structures.end(), structures.begin(), structures.end());
}

void GameData::ResetLocalPersistentStructures() {
  for (ILocalPersistentBase* structure : local_persistent_structures) structure->Reset();
  Preferences::Get().Flush();  // a kill must not bring them back
}

void GameData::AttachToServer(std::uint32_t player_id, std::string ext_id, std::uint32_t reg_time) {
  last_save.local.ext_id = std::move(ext_id);
  last_save.local.player.id = player_id;
  last_save.local.player.reg_time = reg_time;
  last_save.remote.reset();
  ++changes;
}

std::string GameData::GetDeviceIdForIdentity() {
  return DeviceId();
}

void GameData::RememberSuccessfulSave() const {
  auto& preferences = Preferences::Get();
  // A new game may stand in for one whose save was lost. Its account is still wanted, to get that one back.
  if (IsAttachedToServer()) preferences.SetString(LAST_EXT_ID, last_save.local.ext_id);
  preferences.SetString(LAST_FILE, DATA_FILE.string());
  preferences.SetString(LAST_DEVICE, DeviceId());
  preferences.SetString(LAST_VERSION, Settings::VERSION());
}

std::string GameData::GetLastSuccessfulSaveExtId() {
  return Preferences::Get().GetString(LAST_EXT_ID);
}

void GameData::ResetLastSuccessfulSave() {
  for (const char* key : {LAST_EXT_ID, LAST_FILE, LAST_DEVICE, LAST_VERSION}) Preferences::Get().Delete(key);
}

GameData::SaveDiagnostics GameData::CollectSaveDiagnostics(PersistError error) const {
  const auto& preferences = Preferences::Get();
  const Path folder = DATA_FILE.parent_path();
  return {preferences.GetString(LAST_FILE),
          preferences.GetString(LAST_DEVICE),
          preferences.GetString(LAST_VERSION),
          folder.string(),
          DATA_FILE.string(),
          IsDirectoryWritable(folder),
          std::move(error)};
}

bool GameData::IsDirectoryWritable(const Path& directory) {
  std::string name = (directory / "writable-XXXXXX").string();
  const int file = mkstemp(name.data());
  if (file < 0) return false;
  const bool is_written = write(file, "", 1) == 1;
  unlink(name.c_str());
  return close(file) == 0 && is_written;
}

bool GameData::SaveDiagnostics::IsOk() const {
  return is_dir_writable && (last_save_file.empty() || persist_error.IsOk());
}

std::string GameData::SaveDiagnostics::ToString() const {
  const auto name = [](bool value) { return value ? "True" : "False"; };
  std::error_code ignored;
  std::string text = "last version: " + last_save_app_version + ", ";
  text += "file: " + save_file + ", ";
  text += std::string("exists: ") + name(fs::exists(save_file, ignored)) + ", ";
  text += std::string("dir writable: ") + name(is_dir_writable) + ", ";
  text += "last file: " + last_save_file + ", ";
  text += "persist.error: " + persist_error.ToString() + ", ";
  text += "device ids: " + last_save_device_id + " vs " + DeviceId() + ", ";
  return text;
}

std::string GameData::AESSekretResolve() {
  if (SecretStore::IsOutOfReach(SECRET_NAME)) return "";
  const std::string kept = AESSekretCacheGet();
  const std::string secret = kept.empty() ? AESSekretFromDeviceID() : kept;
  if (secret != kept) AESSekretCacheStore(secret);
  return secret;
}

std::string GameData::AESSekretCacheGet() {
  return SecretStore::Get(SECRET_NAME);
}

// The identifier's second half backwards, then its first half. Saves can't be read with another rule.
std::string GameData::AESSekretFromDeviceID() {
  const std::string& id = DeviceId();
  const auto middle = std::ptrdiff_t(id.size() / 2);
  return std::string(id.rbegin(), id.rend() - middle) + id.substr(0, std::size_t(middle));
}

void GameData::AESSekretCacheStore(const std::string& secret) {
  if (!SecretStore::Set(SECRET_NAME, secret)) Log::Error("The save's key could not be stored; it will be made again");
}

}  // namespace game
