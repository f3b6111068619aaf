#include "save/user_settings.h"

#include <algorithm>
#include <string>

#include "engine/device/preferences.h"

namespace game {
namespace {

std::string PrefKey(EnumUserSetting id) {
  const EnumItem* item = TableOf(id).find(std::int32_t(id));
  return item ? "UserSetting_" + std::string(item->name) : std::string();
}

auto FindIn(auto& settings, EnumUserSetting id) {
  return std::ranges::find(settings, std::uint32_t(id), &DataUserSetting::id);
}

}  // namespace

std::int32_t UserSettings::Get(EnumUserSetting id, std::int32_t otherwise) const {
  const auto found = FindIn(settings, id);
  return found != settings.end() ? found->value : GetFromPrefs(id, otherwise);
}

std::int32_t UserSettings::GetFromPrefs(EnumUserSetting id, std::int32_t otherwise) {
  Preferences& preferences = Preferences::Get();
  const std::string key = PrefKey(id);
  if (!preferences.Has(key)) preferences.SetInt(key, otherwise);
  return preferences.GetInt(key, otherwise);
}

void UserSettings::Set(EnumUserSetting id, std::int32_t value) {
  DoSet(id, value);
  if (OnChange) OnChange();
}

void UserSettings::UpdatePrefs(EnumUserSetting id, std::int32_t value) {
  Preferences::Get().SetInt(PrefKey(id), value);
}

void UserSettings::DoSet(EnumUserSetting id, std::int32_t value) {
  UpdatePrefs(id, value);
  if (const auto found = FindIn(settings, id); found != settings.end()) {
    found->value = value;
    return;
  }
  DataUserSetting& added = settings.emplace_back();
  added.id = std::uint32_t(id);
  added.value = value;
}

void UserSettings::Load(DataGame& state) {
  settings.clear();
  for (const DataUserSetting& saved : state.user_settings) {
    DoSet(EnumUserSetting(saved.id), saved.value);
    FindIn(settings, EnumUserSetting(saved.id))->player_id = saved.player_id;
  }
  if (OnChange) OnChange();
}

}  // namespace game
