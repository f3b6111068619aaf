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
void CheckLevels(Configs& content, const Refuse& refuse);
void CheckSettings(Configs& content, const Refuse& refuse);
void CheckStory(Configs& content, const Refuse& refuse);

// What the rules have in common. A list is named as the record has it: "chest.milestones".

template <class Key>
std::string ToKeyName(Key key) {
  if constexpr (std::is_enum_v<Key>)
    return std::string(ToEnumName<Key>(std::int32_t(key)));
  else
    return std::to_string(key);
}

// RefuseTwice is for lists that the game searches: it would go by the first of two.
template <class Entry, class Key>
void RefuseTwice(const ConfBase& record, const std::string& list, const std::vector<Entry>& entries, Key Entry::*key,
                 const Refuse& refuse) {
  for (auto entry = entries.begin(); entry != entries.end(); ++entry)
    if (std::ranges::count(entry + 1, entries.end(), (*entry).*key, key) == 1)
      refuse(record, list + " has " + ToKeyName((*entry).*key) + " twice");
}

// RequireRising is for milestones and the like: each needs more than the one before it, and the first more than
// nothing.
template <class Entry, class Number>
void RequireRising(const ConfBase& record, const std::string& list, const std::vector<Entry>& entries,
                   Number Entry::*number, const Refuse& refuse) {
  Number last = 0;
  for (const Entry& entry : entries) {
    if (entry.*number <= last)
      refuse(record, list + " has " + std::to_string(entry.*number) + " after " + std::to_string(last));
    last = entry.*number;
  }
}

}  // namespace game
