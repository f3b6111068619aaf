// The rules by feature. Each goes through the records of its feature and refuses those that break one. What it says
// stands behind the record's name, and tells the maker what the record has or needs: "needs duration".
#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "records/enum_names.h"
#include "save/configs.h"

namespace game {

using Refuse = std::function<void(const ConfBase& record, std::string what)>;

void CheckFieldLimits(Configs& content, const Refuse& refuse);  // those of the schemas
void CheckBoard(Configs& content, const Refuse& refuse);
void CheckCompetitions(Configs& content, const Refuse& refuse);
void CheckEventFields(Configs& content, const Refuse& refuse);
void CheckLevelGoals(Configs& content, const Refuse& refuse);
void CheckLevels(Configs& content, const Refuse& refuse);
void CheckLiveEvents(Configs& content, const Refuse& refuse);
void CheckMiniEvents(Configs& content, const Refuse& refuse);
void CheckProgression(Configs& content, const Refuse& refuse);  // quests, albums and gifts
void CheckOffers(Configs& content, const Refuse& refuse);
void CheckSeasons(Configs& content, const Refuse& refuse);
void CheckSettings(Configs& content, const Refuse& refuse);
void CheckShop(Configs& content, const Refuse& refuse);
void CheckStory(Configs& content, const Refuse& refuse);
void CheckUse(Configs& content, const Refuse& refuse);  // what no player would meet
void CheckWorld(Configs& content, const Refuse& refuse);

// What the rules have in common. They name a list as the record has it: "chest.milestones".

template <class Enum>
std::string ToKeyName(Enum value) {
  return std::string(ToEnumName<Enum>(std::int32_t(value)));
}

// NameIn gives names for ids: those of their records.
inline auto NameIn(Configs& content) {
  return [&content](std::uint32_t id) {
    const auto* const record = content.Find<ConfBase>(id);
    return record ? record->strid : std::to_string(id);
  };
}

// IsDead is true for a piece of the board that comes without a life: nothing could remove it. Pieces whose records give
// them none are meant to stay.
template <class Record>
bool IsDead(Configs& content, std::uint32_t kind, std::int64_t lives) {
  const Record* const record = lives < 1 ? content.Find<Record>(kind) : nullptr;
  return record && record->max_life > 0;
}

// RefuseTwice is for what "distinct" in a schema can't say, since the key isn't a single field of the entries.
template <class Entry, class Key>
void RefuseTwice(const ConfBase& record, const std::string& list, const std::vector<Entry>& entries, Key key,
                 const Refuse& refuse) {
  for (auto entry = entries.begin(); entry != entries.end(); ++entry)
    if (const std::string name = key(*entry); std::ranges::count(entry + 1, entries.end(), name, key) == 1)
      refuse(record, list + " has " + name + " twice");
}

// RequireAll is for lists that need an entry of each kind: the game stops where it lacks one.
template <class Entry, class Kind>
void RequireAll(const ConfBase& record, const std::vector<Entry>& entries, Kind Entry::*kind, const Refuse& refuse) {
  for (const EnumItem& item : TableOf(Kind()))
    if (item.name != "none" && std::ranges::find(entries, Kind(item.value), kind) == entries.end())
      refuse(record, "has no " + std::string(item.name));
}

// EachValue calls back with the value of a field, or with each entry of a list.
template <class See>
void EachValue(const Field& field, const void* value, See see) {
  if (!field.list) return void(see(value));
  const auto [first, count] = field.list->span(value);
  for (std::size_t i = 0; i < count; ++i) see(static_cast<const void*>(first + i * field.list->stride));
}

// HeldBy gives the record that a value is or points to. Numbers, texts and empty references hold none.
std::optional<RecordView> HeldBy(const Field& field, const void* value);

// WalkValues calls back with every value of a record, and of the records that it holds.
template <class See>
void WalkValues(RecordView record, const See& see) {
  for (const Field& field : *record.table)
    EachValue(field, field.in(record.at), [&](const void* value) {
      see(field, value);
      if (const auto held = HeldBy(field, value)) WalkValues(*held, see);
    });
}

}  // namespace game
