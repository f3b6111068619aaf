/*
 * Finds the changes a release could make to a record, and packs the content with chosen ones.
 * ChangeFinder walks a record by its field table and pairs each change's name with a function that
 * makes it. PackedWith loads fresh content, looks the names up, runs their functions and writes a
 * bundle. MayRelease loads that bundle again to look for mistakes, while Release puts it in the
 * player's folder and TakeBack deletes it. The functions point into the loaded content, so they
 * must run while it lives and before another change moves their target.
 */
#include "testing/visits/content_changes.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <ranges>
#include <set>

#include "assets/files/ext_files.h"
#include "engine/base/error.h"
#include "engine/device/files.h"
#include "records/shared/shared.h"
#include "save/config_bundle.h"
#include "save/content_rules/content_rules.h"

namespace game {
namespace {

// The packer refuses records that name a missing one, so whoever removes a record takes its name out of all others:
// lists lose the entries with it, and single references are empty.
class Removal {
 public:
  // Only the id is copied, so the removal doesn't depend on what later happens to the record.
  explicit Removal(const ConfBase& record) : id(record.id) {}

  // Goes down through records held in records, so a name is found at any depth. A list is handed
  // over whole, since its entries may have to go rather than become 0.
  void ForgetIn(RecordRef record) const {
    for (const Field& field : *record.table) {
      void* const value = field.in(record.at);
      if (field.list) {
        ForgetInList(field, value);
      } else if (Names(field, value)) {
        *static_cast<std::uint32_t*>(value) = 0;
      } else if (const auto held = HeldBy(field, value)) {
        ForgetIn(*held);
      }
    }
  }

 private:
  // Small numbers may be anything.
  bool Names(const Field& field, const void* value) const {
    // An id up to 65535 is never matched, because a plain count could have the same value; its
    // references stay as they are.
    return (field.kind == FieldKind::UINT32 || field.kind == FieldKind::ENUM) && id > 0xFFFF &&
           *static_cast<const std::uint32_t*>(value) == id;
  }

  // An embedded record lies at the value itself, while the other two kinds are reached through a
  // PolyRecord, which may be empty. Nothing held and a plain value both give nullopt.
  static std::optional<RecordRef> HeldBy(const Field& field, void* value) {
    if (field.kind == FieldKind::RECORD) return RecordRef{*field.record, value};
    const bool is_owned = field.kind == FieldKind::REF || field.kind == FieldKind::POLY;
    BaseMetaStruct* const record = is_owned ? static_cast<PolyRecord*>(value)->record() : nullptr;
    return record ? std::optional(RecordRef(*record)) : std::nullopt;
  }

  // Entries that have an id or a list of their own are about more, as the steps of a chapter, and stay.
  bool IsAbout(const Field& element, void* value) const {
    // An entry goes if it is the id itself, or a record without an id field that names it directly
    // and has no filled list. A pair of card and amount goes with its card; a step with a filled
    // list of rewards stays, and ForgetInList then clears the name inside it.
    if (Names(element, value)) return true;
    const auto held = HeldBy(element, value);
    if (!held || held->table->find("id")) return false;
    const auto names = [&](const Field& field) { return !field.list && Names(field, field.in(held->at)); };
    const auto has_more = [&](const Field& field) { return field.list && field.list->span(field.in(held->at)).count; };
    return std::ranges::any_of(*held->table, names) && std::ranges::none_of(*held->table, has_more);
  }

  void ForgetInList(const Field& field, void* list) const {
    const ListOps& ops = *field.list;
    // The copy without list operations describes a single entry, so the functions for single
    // values can take it.
    Field element = field;
    element.list = nullptr;
    const std::size_t count = ops.span(list).count;
    std::size_t kept = 0;
    for (std::size_t i = 0; i < count; ++i) {
      char* const first = const_cast<char*>(ops.span(list).first);
      char* const value = first + i * ops.stride;
      if (IsAbout(element, value)) continue;
      if (const auto held = HeldBy(element, value)) ForgetIn(*held);
      // Kept entries move forward over the gaps. From A, X, B with X removed, B is copied from
      // place 2 to place 1, and the list is then cut to two. The test avoids copying an entry onto
      // itself.
      if (kept < i) CopyField(element, first + kept * ops.stride, value);
      ++kept;
    }
    if (kept < count) ops.resize(list, kept);
  }

  const std::uint32_t id;
};

struct Change {
  std::string name;
  std::function<void()> make;
};

class ChangeFinder {
 public:
  explicit ChangeFinder(Configs& content) : content(content) {}

  std::vector<Change> ChangesOf(ConfBase& record) {
    changes.clear();
    // This function uses the finder through this, so the finder must still exist when it is
    // called.
    Add(record.strid, "removed", [this, &record] { Remove(record); });
    WalkRecord(record.strid + " ", record);
    return std::move(changes);
  }

 private:
  void Remove(ConfBase& record) {
    // An empty strid is the mark of removal: PackedWith leaves such records out of the bundle. The
    // id stays, and Removal needs it to find the references.
    record.strid.clear();
    const Removal removal(record);
    for (std::int32_t i = 0; i < content.Count(); ++i) removal.ForgetIn(*content.At(i));
  }

  void Add(const std::string& place, const char* what, std::function<void()> make) {
    // The parts make names such as "@regatta stages emptied". They are the only key by which
    // PackedWith finds a change again, so the same content must give the same names.
    changes.push_back({place + " " + what, std::move(make)});
  }

  void WalkRecord(const std::string& path, RecordRef record) {
    if (record.table == &ConfVEXA::TABLE) return;  // the name of a function
    for (const Field& field : *record.table) {
      // These two fields are what other records and the names of changes go by, so they are left
      // alone.
      const bool is_name = field.name == "id" || field.name == "strid";
      if (is_name || field.localised) continue;
      const std::string place = path + std::string(field.name);
      field.list ? WalkList(place, field, field.in(record.at)) : WalkValue(place, field, field.in(record.at));
    }
  }

  void WalkList(const std::string& place, const Field& field, void* list) {
    const ListOps& ops = *field.list;
    const std::size_t count = ops.span(list).count;
    if (count == 0) return;
    Field element = field;
    element.list = nullptr;
    // The span is read anew on each call, because a resize may move the entries and leave an older
    // pointer dangling.
    const auto at = [&ops, list](std::size_t i) { return const_cast<char*>(ops.span(list).first) + i * ops.stride; };
    Add(place, "emptied", [=, &ops] { ops.resize(list, 0); });
    // At least 12 entries, and at least four more than before: 3 become 12, and 10 become 14. The
    // new ones repeat the old in turn, so places 3, 4 and 5 get copies of 0, 1 and 2.
    const std::size_t many = std::max(std::size_t{12}, count + 4);
    Add(place, "many more", [=, &ops] {
      ops.resize(list, many);
      for (std::size_t i = count; i < many; ++i) CopyField(element, at(i), at(i % count));
    });
    // With a single entry, cutting to one would change nothing and there would be no second to
    // swap with.
    if (count > 1) {
      Add(place, "one left", [=, &ops] { ops.resize(list, 1); });
      Add(place, "swapped", [=, &ops] {
        // A spare entry at the end serves as the temporary, as the type is not known here. A, B, C
        // becomes A, B, C, A, then B, B, C, A, then B, A, C, A, and loses its end.
        ops.resize(list, count + 1);
        CopyField(element, at(count), at(0));
        CopyField(element, at(0), at(1));
        CopyField(element, at(1), at(count));
        ops.resize(list, count);
      });
    }
    // The first, the middle and the last entry stand for all.
    for (const std::size_t i : std::set{std::size_t{0}, count / 2, count - 1})
      WalkValue(place + "[" + std::to_string(i) + "]", element, at(i));
  }

  void WalkValue(const std::string& place, const Field& field, void* value) {
    switch (field.kind) {
      case FieldKind::STRING: {
        auto& text = *static_cast<std::string*>(value);
        if (!text.empty()) Add(place, "emptied", [&text] { text.clear(); });
        break;
      }
      case FieldKind::UINT32: {
        auto& id = *static_cast<std::uint32_t*>(value);
        // A number that finds a record is taken for a reference and can only be emptied. Others
        // below ten million are treated as amounts, and ten times as much still fits 32 bits;
        // larger unknown ones are left alone.
        if (content.Find<ConfBase>(id))
          Add(place, "emptied", [&id] { id = 0; });
        else if (id < 10'000'000)
          WalkNumber(place, id);
        break;
      }
      case FieldKind::UINT8: WalkNumber(place, *static_cast<std::uint8_t*>(value)); break;
      case FieldKind::UINT16: WalkNumber(place, *static_cast<std::uint16_t*>(value)); break;
      case FieldKind::INT32: WalkNumber(place, *static_cast<std::int32_t*>(value)); break;
      case FieldKind::INT64: WalkNumber(place, *static_cast<std::int64_t*>(value)); break;
      case FieldKind::UINT64: WalkNumber(place, *static_cast<std::uint64_t*>(value)); break;
      case FieldKind::RECORD: WalkRecord(place + ".", {*field.record, value}); break;
      case FieldKind::REF:
      case FieldKind::POLY: {
        auto& held = *static_cast<PolyRecord*>(value);
        if (!held) break;
        // Only a REF can be emptied; a POLY keeps its record, but the fields inside both are
        // walked.
        if (field.kind == FieldKind::REF) Add(place, "emptied", [&held] { held = {}; });
        WalkRecord(place + ".", *held.record());
        break;
      }
      default: break;
    }
  }

  template <class Number>
  void WalkNumber(const std::string& place, Number& number) {
    // Zero stays zero under both changes, so neither is offered.
    if (number == 0) return;
    Add(place, "zero", [&number] { number = 0; });
    Add(place, "tenfold", [&number] { number = Number(number * 10); });
  }

  Configs& content;
  std::vector<Change> changes;
};

std::filesystem::path ReleaseIn(const std::filesystem::path& players_folder) {
  return players_folder / ExtFiles::BuiltIn().id / ConfigsExtensions::BUNDLE_FILE;
}

std::string PackedWith(const std::vector<std::string>& names) {
  Configs content;
  LoadPacked(content);
  ChangeFinder finder(content);
  // Names are taken from last to first. ChangesOf lists an outer change before those inside it, so
  // in that order the inner one is made while its place still exists: an entry is changed first
  // and its list emptied afterwards.
  for (const std::string& name : names | std::views::reverse) {
    // The changes are found afresh for each name, since the one before may have resized lists and
    // left older functions pointing at moved entries.
    auto changes = finder.ChangesOf(content.Get<ConfBase>(RecordOf(name)));
    const auto found = std::ranges::find(changes, name, &Change::name);
    if (found == changes.end()) throw Error("The content has no place for this change: " + name);
    found->make();
  }
  ConfigBundle bundle;
  for (std::int32_t i = 0; i < content.Count(); ++i)
    if (ConfBase& record = *content.At(i); !record.strid.empty()) bundle.Add(record.strid, record);
  return bundle.Write(1);
}

}  // namespace

void LoadPacked(Configs& content) {
  content.Load(ExtFiles::BuiltIn().GetStream(ExtFiles::Mode::BASE, ConfigsExtensions::BUNDLE_FILE));
}

std::vector<std::string> ChangesOf(Configs& content, ConfBase& record) {
  std::vector<std::string> names;
  // Only the names are taken, as the finder is a temporary and the functions would outlive it.
  for (Change& change : ChangeFinder(content).ChangesOf(record)) names.push_back(std::move(change.name));
  return names;
}

std::string RecordOf(const std::string& change) {
  // Everything before the first space is the record's strid, so "@regatta stages emptied" gives
  // "@regatta". Without a space the whole text is returned.
  return change.substr(0, change.find(' '));
}

bool MayRelease(const std::vector<std::string>& changes) {
  Configs changed;
  // The check reads the packed bytes back, so it sees the same content that Release would write.
  changed.Load(std::make_unique<MemoryStream>(PackedWith(changes)));
  return FindMistakes(changed).empty();
}

void Release(const std::vector<std::string>& changes, const std::filesystem::path& players_folder) {
  const std::filesystem::path file = ReleaseIn(players_folder);
  std::filesystem::create_directories(file.parent_path());
  engine::WriteFile(file, PackedWith(changes));
}

void TakeBack(const std::filesystem::path& players_folder) {
  // Removing a file that isn't there is no error, so this may be called without a release.
  std::filesystem::remove(ReleaseIn(players_folder));
}

}  // namespace game
