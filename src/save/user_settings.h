// UserSettings are the player's own switches: sounds, music, vibration, and what the servers said about updates. They
// are kept in the save and, key by key, among the device's preferences.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "records/save/player.h"
#include "records/save/state.h"
#include "save/game_data.h"

namespace game {

class UserSettings final : public IPersistent {
 public:
  std::int32_t Get(EnumUserSetting id, std::int32_t otherwise) const;
  void Set(EnumUserSetting id, std::int32_t value);
  bool IsEnabled(EnumUserSetting id, bool otherwise) const { return Get(id, otherwise) > 0; }
  void Enable(EnumUserSetting id, bool value) { Set(id, value); }
  static void UpdatePrefs(EnumUserSetting id, std::int32_t value);  // the device's alone; a row of the save comes first

  void Load(DataGame& state) override;
  void Save(DataGame& state) override { state.user_settings = settings; }

  std::function<void()> OnChange;

 private:
  static std::int32_t GetFromPrefs(EnumUserSetting id,
                                   std::int32_t otherwise);  // writes the default where there is none
  void DoSet(EnumUserSetting id, std::int32_t value);

  std::vector<DataUserSetting> settings;  // one for each id at most
};

}  // namespace game
