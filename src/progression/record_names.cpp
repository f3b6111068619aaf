#include "progression/record_names.h"

#include <algorithm>

#include "analytics/stats_util.h"
#include "common/settings.h"
#include "core/text/text.h"
#include "records/content/bundles.h"
#include "records/progression/stories.h"
#include "records/shared/shared.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "ui/windows/window_class.h"

namespace game {

std::string_view BaseName(std::string_view path) {
  return path.substr(path.rfind('/') + 1);
}

std::string ShortAlias(const ConfBase* record) {
  return record && !record->strid.empty() ? std::string(BaseName(record->strid)) : "unknown";
}
std::string ShortAlias(std::uint32_t id) {
  return ShortAlias(StatsUtil::ConfFind(id));
}

std::string StatsAlias(const ConfBase* record) {
  return record && !record->strid.empty() ? record->strid.substr(1) : "";
}

std::string StatsAliasWithout(const ConfBase* record, std::string_view to_remove) {
  return ReplaceAll(StatsAlias(record), to_remove, "");
}

std::string GetSceneName(const ConfBase& record) {
  std::string name = record.strid;
  std::erase(name, '@');
  std::ranges::replace(name, '/', '_');
  return name;
}

std::uint32_t SafeId(const ConfBase* record) {
  return record ? record->id : 0;
}

bool IsValid(const ConfUI* window) {
  return window && WindowClass::Find(window->ui_class);  // newer content may name a window that is yet to come
}
bool IsOnDemand(const ConfAssetBundleRule& rule) {
  return rule.on_demand && Settings::USE_DLC;
}
bool IsLazy(const ProtoLocationPart& room) {
  return room.laziness != EnumLocationRoomLoadingLaziness::None;
}

void ForeachChapter(const ProtoStory& story, Configs& configs,
                    const std::function<void(const ProtoStoryChapter&, std::int32_t section)>& callback) {
  std::int32_t index = 0;
  for (const ProtoStorySection& section : story.sections) {
    for (const std::uint32_t id : section.chapters) callback(configs.Get<ProtoStoryChapter>(id), index);
    ++index;
  }
}

}  // namespace game
