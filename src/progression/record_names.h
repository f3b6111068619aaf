// These functions give the names of records in logs, statistics and scenes, and answer small questions about them.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "records/save/world_enums.h"

namespace game {

class Configs;
struct ConfAssetBundleRule;
struct ConfBase;
struct ConfUI;
struct ProtoLocationPart;
struct ProtoStory;
struct ProtoStoryChapter;

std::string_view BaseName(std::string_view path);  // behind the last "/"

// ShortAlias turns "@m3/rules" into "rules", StatsAlias into "m3/rules", and GetSceneName into "m3_rules". Without a
// record ShortAlias gives "unknown", and StatsAlias "".
std::string ShortAlias(const ConfBase* record);
std::string ShortAlias(std::uint32_t id);  // in the statistics' own store
std::string StatsAlias(const ConfBase* record);
std::string StatsAliasWithout(const ConfBase* record, std::string_view to_remove);
std::string GetSceneName(const ConfBase& record);
std::uint32_t SafeId(const ConfBase* record);  // 0 for none

bool IsValid(const ConfUI* window);
bool IsOnDemand(const ConfAssetBundleRule& rule);
bool IsLazy(const ProtoLocationPart& room);
constexpr bool IsCutscenePlayback(EnumStoryEvent event) {
  return event == EnumStoryEvent::PlayCutsceneIntro || event == EnumStoryEvent::PlayCutsceneOutro;
}

// ForeachChapter goes in the order of play and passes the index of each chapter's section. It throws for a chapter
// without a record.
void ForeachChapter(const ProtoStory& story, Configs& configs,
                    const std::function<void(const ProtoStoryChapter&, std::int32_t section)>& callback);

}  // namespace game
