// GameData keeps the player's state. Features that have state register here; saving asks each for its part, writes the
// file and sends the servers what has changed, loading hands the state to each.
#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "records/save/state.h"
#include "save/cloud_save.h"
#include "save/persistent.h"
#include "save/persister.h"

namespace game {

class ILocalPersistentBase;

class GameData : public IServerInstallation {
 public:
  using Path = std::filesystem::path;
  using PersistCode = game::PersistCode;
  using PersistError = game::PersistError;
  using Persister = game::Persister;

  struct SaveResult {
    PersistError local_err;
    SaveRemoteResult remote_err;

    bool IsOk() const { return local_err.IsOk() && remote_err.IsOk(); }
    bool IsStorageFullError() const { return local_err.code == PersistCode::IO_ERR_DISK_FULL; }
    std::string ToString() const;
  };
  enum class LoadOrCreateStatus : std::int32_t { NEW = 1, LOAD = 2 };
  struct LoadOrCreateResult {
    LoadOrCreateStatus status;
    PersistError persist_error;
  };
  struct SaveDiagnostics {
    std::string last_save_file, last_save_device_id, last_save_app_version;  // of the last successful save
    std::string save_dir, save_file;
    bool is_dir_writable = false;
    PersistError persist_error;

    bool IsOk() const;
    std::string ToString() const;
  };

  explicit GameData(std::string client_version) : GameData(DEFAULT_DATA_FILE(), std::move(client_version)) {}
  GameData(Path data_file, std::string client_version);
  ~GameData() override;  // ends a save that is under way; what its worker writes is written

  static Path state_file_dir();
  static Path DEFAULT_DATA_FILE();

  LoadOrCreateResult TryLoadOrCreateNew();
  void Load(DataGame local, DataGame remote);
  static void Migration(DataGame& local, DataGame& remote);
  static bool ValidateSave(const DataGame& local, const DataGame& remote);  // both belong to the same account
  static DataGame CreateInitial() { return {}; }
  void FillState(DataGame& state);

  PersistError SaveLocal();  // at once: the store, for example, forgets a purchase in the next line
  // SaveOnDevice writes the file while the game goes on. The servers hear of it with the next SaveAsync.
  Task<PersistError> SaveOnDevice();
  bool HasNews();  // whether anything but the time played has changed since the last save
  // SaveAsync writes the file, then tells the servers, then adds to the file what they acknowledged. Saves wait for one
  // another at the servers, but not to reach the file.
  Task<SaveResult> SaveAsync(ICloudSave& server);
  Task<PersistError> Restore(bool keep_my_data, DataGame restored);  // the game must restart then
  bool LacksTables() const { return first_lost_table != nullptr; }   // the save was damaged when it was loaded
  Task<PersistError> FillGaps(DataGame copy);  // takes only the lost tables; the game must restart then
  void ResetProgress(bool preserve_identity);

  bool CanSave() const { return forbid_saves == 0 && !persistent_structures.empty(); }
  void ForbidSaves() { ++forbid_saves; }
  void AllowSaves() { forbid_saves -= forbid_saves > 0; }
  void ResetForbidSaves() { forbid_saves = 0; }
  bool save_in_progress() const { return !saving.IsDone(); }
  bool IsInFile() const { return written == changes; }  // the last save, whatever the servers have heard of it

  // Loading and saving walk the structures in the order of their registration.
  void RegisterPersistentStructure(IPersistent& structure) { persistent_structures.push_back(&structure); }
  void RegisterPersistentStructures(std::span<IPersistent* const> structures);
  void UnregisterPersistentStructures() { persistent_structures.clear(); }
  void RegisterLocalPersistentStructure(ILocalPersistentBase& structure) {
    local_persistent_structures.push_back(&structure);
  }
  void UnregisterLocalPersistentStructures() { local_persistent_structures.clear(); }
  void ResetLocalPersistentStructures();

  std::string EXT_ID() const override { return last_save.local.ext_id; }
  std::string CLIENT_VERSION() const override { return client_version; }
  bool IsAttachedToServer() const override { return !last_save.local.ext_id.empty(); }
  void AttachToServer(std::uint32_t player_id, std::string ext_id, std::uint32_t reg_time) override;
  bool IsRemoteStateSynced() const { return !last_save.remote.ext_id.empty(); }
  std::uint32_t PLAYER_ID() const { return last_save.local.player.id; }
  std::uint32_t REG_STAMP() const { return last_save.local.player.reg_time; }
  const std::string& COUNTRY_CODE() const { return last_save.local.player.country_code; }
  static std::string GetDeviceIdForIdentity();

  // RememberSuccessfulSave keeps facts of the last successful save in the preference store.
  void RememberSuccessfulSave() const;
  static std::string GetLastSuccessfulSaveExtId();
  static void ResetLastSuccessfulSave();
  SaveDiagnostics CollectSaveDiagnostics(PersistError error) const;
  static bool IsDirectoryWritable(const Path& directory);

  const Path DATA_FILE;
  // `blocking_error` is set while a save lies in the way that can't be opened now, or could be neither read nor kept
  // aside. Nothing is written over it.
  PersistError blocking_error;
  Path kept_aside;  // where the game lies that was last replaced or could not be read

 private:
  // AESSekretResolve gives the text that the save's key is made from. It is kept with the user's secrets and can be
  // made again on this device. It is empty while it can't be read.
  static std::string AESSekretResolve();
  static std::string AESSekretCacheGet();
  static std::string AESSekretFromDeviceID();
  static void AESSekretCacheStore(const std::string& secret);
  void KeepKey();

  // KeepAside is called before another game takes the place of the one in the file, whatever the reason.
  PersistError KeepAside();
  PersistError LoadWithAnyKey(DataSave& data);
  PersistError Write(const DataSave& data);
  Task<PersistError> WriteAsync();  // last_save
  Task<SaveResult> DoSaveAsync(ICloudSave& server);
  void TakeOver(DataSave data);  // that is in the file
  void SetLocal(DataGame state);
  void SetRemote(const std::string& account, DataGame state);

  std::string AES_SEKRET;
  const std::string client_version;
  std::int32_t forbid_saves = 0;
  const Field* first_lost_table = nullptr;
  // local: as last loaded or saved; remote: as last acknowledged, empty while nobody knows what the servers have
  DataSave last_save;
  std::uint64_t changes = 0, written = 0;  // of last_save; how many there were, and how many of them the file has
  Task<SaveResult> saving;
  std::vector<IPersistent*> persistent_structures;
  std::vector<ILocalPersistentBase*> local_persistent_structures;
};

}  // namespace game
