/*
 * Makes up content releases by chance. Next varies the list of changes in `made`, which outlives
 * each call, until MayRelease accepts the result, and then releases it into the player's folder.
 * SomeChanges supplies new changes from the packed content, and Together merges them into one per
 * record.
 */
#include "testing/game/random_releases.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <string_view>

#include "save/configs.h"
#include "testing/visits/content_changes.h"

namespace game {
namespace {

// A family with a slash at its end covers only what lies under it; one without also covers longer
// names that begin alike.
constexpr std::string_view BESIDE_THE_STORY[] = {"@gvnt/",         "@season",        "@mesa/",     "@marketing/offer/",
                                                 "@daily_quests/", "@collection/",   "@winstreak", "@river_rumble/",
                                                 "@rainbow_rush",  "@royal_regatta", "@tmnt"};

bool IsBesideTheStory(const std::string& record) {
  return std::ranges::any_of(BESIDE_THE_STORY, [&](std::string_view family) { return record.starts_with(family); });
}

// One change of each record, the removals first: a change may not find its place any more in a record that has lost
// something with another one.
std::vector<std::string> Together(const std::vector<std::vector<std::string>>& made) {
  // Later changes overwrite earlier ones of the same record.
  std::map<std::string, std::string> by_record;
  for (const std::string& change : made | std::views::join) by_record[RecordOf(change)] = change;
  std::vector<std::string> all;
  for (const auto& [record, change] : by_record) all.push_back(change);
  std::ranges::stable_partition(all, [](const std::string& change) { return change.ends_with(" removed"); });
  return all;
}

}  // namespace

std::string RandomReleases::Next(const std::filesystem::path& players_folder) {
  std::vector<Changes> next;
  do {
    // Each try begins from the last accepted release, so a refused one leaves no trace.
    next = made;
    if (!next.empty() && OneIn(2)) next.erase(next.begin() + random.Range(0, int(next.size())));
    if (next.empty() || !OneIn(3)) next.push_back(SomeChanges());
  } while (!MayRelease(Together(next)));
  made = next;
  // Releases the whole list, not only what is new in it, as all changes are relative to the packed
  // content.
  Release(Together(made), players_folder);
  std::string text;
  for (const Changes& changes : made) {
    text += (text.empty() ? "" : ", ") + changes.front();
    if (changes.size() > 1) text += " with " + std::to_string(changes.size() - 1) + " more";
  }
  return text;
}

// SomeChanges changes one record, or removes all whose names begin alike: a whole event, or its tasks.
RandomReleases::Changes RandomReleases::SomeChanges() {
  Configs content;
  LoadPacked(content);
  std::vector<std::string> names;
  for (std::int32_t i = 0; i < content.Count(); ++i)
    if (const std::string& name = content.At(i)->strid; IsBesideTheStory(name)) names.push_back(name);
  // Stays one of the names or a beginning of one that ends before a slash, so the removals below
  // are never empty and Next can call front(). "@gvnt/a/b" may be cut to "@gvnt/a" but no further.
  std::string beginning = OneOf(names);
  if (OneIn(2)) return {OneOf(ChangesOf(content, content.Get<ConfBase>(beginning)))};
  while (std::ranges::count(beginning, '/') > 1 && !OneIn(3)) beginning.resize(beginning.rfind('/'));
  Changes removals;
  for (const std::string& name : names)
    if (name == beginning || name.starts_with(beginning + "/")) removals.push_back(name + " removed");
  return removals;
}

}  // namespace game
