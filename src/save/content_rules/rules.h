// The rules by feature. Each goes through the records of its feature and refuses those that break one.
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "records/enum_names.h"
#include "save/configs.h"

namespace game {

using Refuse = std::function<void(const ConfBase& record, std::string what)>;

void CheckFieldLimits(Configs& content, const Refuse& refuse);  // those of the schemas
void CheckBoard(Configs& content, const Refuse& refuse);
void CheckClubs(Configs& content, const Refuse& refuse);
void CheckCompetitions(Configs& content, const Refuse& refuse);
void CheckEventFields(Configs& content, const Refuse& refuse);
void CheckLevelGoals(Configs& content, const Refuse& refuse);
void CheckLevels(Configs& content, const Refuse& refuse);
void CheckLiveEvents(Configs& content, const Refuse& refuse);
void CheckMiniEvents(Configs& content, const Refuse& refuse);
void CheckProgression(Configs& content, const Refuse& refuse);  // quests, albums and gifts
void CheckOffers(Configs& content, const Refuse& refuse);
void CheckSeasons(Configs& content, const Refuse& refuse);
void CheckSequences(Configs& content, const Refuse& refuse);
void CheckSettings(Configs& content, const Refuse& refuse);
void CheckShop(Configs& content, const Refuse& refuse);
void CheckStory(Configs& content, const Refuse& refuse);
void CheckTutorials(Configs& content, const Refuse& refuse);
void CheckWorld(Configs& content, const Refuse& refuse);

// What the rules have in common. A list is named as the record has it: "chest.milestones".

template <class Key>
std::string ToKeyName(const Key& key) {
  if constexpr (std::is_same_v<Key, std::string>)
    return key;
  else if constexpr (std::is_enum_v<Key>)
    return std::string(ToEnumName<Key>(std::int32_t(key)));
  else
    return std::to_string(key);
}

// NameIn gives the key for a list of ids: the names of their records.
inline auto NameIn(Configs& content) {
  return [&content](std::uint32_t id) {
    const auto* const record = content.Find<ConfBase>(id);
    return record ? record->strid : std::to_string(id);
  };
}

// RequireClass is for the ids of records. That there is such a record has been checked; it may be of another kind.
template <class Record>
void RequireClass(Configs& content, const ConfBase& record, const std::string& field, std::uint32_t id,
                  const Refuse& refuse) {
  if (id != 0 && !content.Find<Record>(id)) refuse(record, field + " names no " + std::string(Record::TABLE.name));
}

// RefuseTwice is for lists that the game searches: it would go by the first of two. The key is a field of the entries,
// or a function of them.
template <class Entry, class Key>
void RefuseTwice(const ConfBase& record, const std::string& list, const std::vector<Entry>& entries, Key key,
                 const Refuse& refuse) {
  for (auto entry = entries.begin(); entry != entries.end(); ++entry)
    if (const auto own = std::invoke(key, *entry); std::ranges::count(entry + 1, entries.end(), own, key) == 1)
      refuse(record, list + " has " + ToKeyName(own) + " twice");
}

// RequireRising is for milestones and the like: each needs more than the one before it, and the first more than
// nothing.
template <class Entry, class Key>
void RequireRising(const ConfBase& record, const std::string& list, const std::vector<Entry>& entries, Key key,
                   const Refuse& refuse) {
  std::int64_t last = 0;
  for (const Entry& entry : entries) {
    const std::int64_t number = std::invoke(key, entry);
    if (number <= last) refuse(record, list + " has " + std::to_string(number) + " after " + std::to_string(last));
    last = number;
  }
}

// RequireAll is for lists that need an entry of each kind: the game stops where it lacks one.
template <class Entry, class Kind>
void RequireAll(const ConfBase& record, const std::vector<Entry>& entries, Kind Entry::*kind, const Refuse& refuse) {
  for (const EnumItem& item : tableOf(Kind()))
    if (item.name != "none" && std::ranges::find(entries, Kind(item.value), kind) == entries.end())
      refuse(record, "has no " + std::string(item.name));
}

}  // namespace game
