/*
 * Packs a content folder into a map of files by path and collects mistakes on the way, so that one
 * run can report many. The texts go first, as the config entries ask for them. The config packer
 * then builds one bundle of records and cutscenes, and the cutscenes may bring further texts, so
 * the dictionaries are written after it. RefuseMistakes loads the finished bundle again and checks
 * its records. Install and Publish write the files to disk, with a manifest beside them that lists
 * path, checksum and size.
 */
#include "pack.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <set>

#include "bundles.h"
#include "common/l.h"
#include "core/coding/crc32.h"
#include "core/text/text.h"
#include "engine/base/error.h"
#include "engine/content/content.h"
#include "engine/device/files.h"
#include "level_drawing.h"
#include "record_spelling.h"
#include "records/autogen_bundle.h"
#include "records/content/bundles.h"
#include "records/content/ext_files.h"
#include "records/json.h"
#include "records/meta_data.h"
#include "records/registry.h"
#include "records/shared/localisation.h"
#include "records/shop/bank.h"
#include "records/shop/billing.h"
#include "records/world/locations.h"
#include "save/config_bundle.h"
#include "save/configs.h"
#include "save/content_rules/content_rules.h"
#include "save/content_rules/rules.h"
#include "screenplay/scene_writer.h"
#include "script/modules/builder.h"
#include "script/modules/hashed_name.h"
#include "source.h"

namespace game {
namespace {

constexpr const char* VERSION = "1.0";
constexpr const char* ON_DEMAND = "on_demand_files";
// Install puts its files into the first of these and writes a manifest for each.
constexpr const char* TRACKS[] = {"ext_files", "platform_ext_files_standalone", ON_DEMAND};
// Each of these gets a dictionary, and a text that has a translation into another language is a
// mistake.
constexpr const char* LANGUAGES[] = {"en", "ru", "de", "pt", "es", "fr", "ko", "ja"};

bool HasOneForm(std::string_view language) {  // whatever the count
  return language == "ko" || language == "ja";
}

// Russian texts are shown without "ё", as most of them are written.
std::string Spelled(const std::string& text, std::string_view language) {
  return language == "ru" ? ReplaceAll(ReplaceAll(text, "ё", "е"), "Ё", "Е") : text;
}

// A translation is a text, or the list of its plural forms. Languages without one show the English text.
class TextPacker {
 public:
  // The folder `translations` has one of its own for each further language.
  TextPacker(const std::filesystem::path& translations, PackedContent& packed) : packed_(packed) {
    for (const char* language : LANGUAGES) {
      // All dictionaries have to exist before the first text is added, since Add takes the known
      // languages from them.
      dictionaries[language].lang = language;
      // If a language translates a text twice the first one stays, as emplace changes nothing that
      // is there.
      for (SourceEntry& text : ReadSources(translations / language, packed.mistakes))
        further_[text.name].emplace(language, std::move(text));
    }
  }

  void Add(SourceEntry text) {
    translated.insert(text.name);
    // Two different names with the same key could not be told apart, so the second is a mistake.
    // The same name added again is none.
    const auto [known, is_new] = keys_.emplace(L::HashKey(text.name), text.name);
    if (!is_new && known->second != text.name)
      packed_.mistakes.push_back(text.place + ": has the key of \"" + known->second +
                                 "\": change a word in one of them");
    // Translations from the folders are put over those written beside the text, which is why Add
    // works on a copy.
    if (const auto further = further_.find(text.name); further != further_.end())
      for (const auto& [language, translation] : further->second) text.value[language] = translation.value;
    for (const auto& [language, translation] : text.value.items())
      if (!dictionaries.contains(language)) packed_.mistakes.push_back(text.place + ": no language " + language);
    if (!text.value.contains("en")) packed_.mistakes.push_back(text.place + ": has no English text");
    for (auto& [language, dictionary] : dictionaries) {
      ConfI18NMsg& message = dictionary.msgs.emplace_back();
      message.msg = text.name;
      const auto own = text.value.find(language);
      // The text's own translation comes first. Russian falls back to the name, which is the
      // Russian text itself; other languages fall back to English, and to the name where there is
      // no English either.
      const Json translation = own != text.value.end() ? *own
                               : language == "ru"      ? Json(text.name)
                                                       : text.value.value("en", Json(text.name));
      if (!translation.is_array()) {
        message.translation = Spelled(translation.get<std::string>(), language);
        continue;
      }
      for (const Json& form : translation) message.plurals.push_back(Spelled(form.get<std::string>(), language));
      // Borrowed English forms are turned round for a language with one form, so ["move", "moves"]
      // starts with "moves". Forms that the language has itself keep their order.
      const bool is_borrowed = own == text.value.end();
      if (is_borrowed && HasOneForm(language)) std::ranges::reverse(message.plurals);  // "5 moves", not "5 move"
    }
  }

  // A screenplay's text, which may have its translation beside it. That of content/texts comes first.
  void AddSpoken(const std::string& russian, const std::optional<std::string>& english) {
    // A line that occurs in several scenes may repeat its translation or leave it out, but not
    // change it.
    if (const auto spoken = spoken_.find(russian); spoken != spoken_.end() && english && *english != spoken->second)
      throw Error("another scene translates this as \"" + spoken->second + "\"");
    // This comes before the demand for a translation, so a text that content/texts or an earlier
    // scene has given needs none here.
    if (russian.empty() || Has(russian)) return;
    if (!english) throw Error("no translation of \"" + russian + "\"");
    spoken_[russian] = *english;
    Add({.name = russian, .value = {{"en", *english}}});
  }

  bool Has(const std::string& text) const { return translated.contains(text); }

  void Write() {
    // Whether a translation belongs to no text is known only now, after the cutscenes have added
    // theirs.
    for (const auto& [text, translations] : further_)
      if (!Has(text)) packed_.mistakes.push_back(translations.begin()->second.place + ": translates no text");
    for (auto& [language, dictionary] : dictionaries) {
      ConfigBundle bundle;
      bundle.Add("@i18n/" + dictionary.lang, dictionary);
      packed_.files["ext_config/dict." + dictionary.lang + ".bytes"] = bundle.Write(1);
    }
  }

 private:
  PackedContent& packed_;
  std::map<std::string, ConfI18NDict, std::less<>> dictionaries;
  std::map<std::string, std::map<std::string, SourceEntry>> further_;  // by text, then by language
  std::set<std::string> translated;
  std::map<std::uint32_t, std::string> keys_;  // texts by what the game finds them by
  // English translations that came with screenplays, kept to compare later scenes with.
  std::map<std::string, std::string> spoken_;
};

// Turns entries and screenplays into records in steps, each done for all entries before the next
// begins: inherited fields, ids, records and at last cutscenes. A record may name one that comes
// later in the list, so the ids must be complete before the first record is made.
class ConfigPacker {
 public:
  ConfigPacker(std::filesystem::path content, TextPacker& texts, PackedContent& packed)
      : content_(std::move(content)),
        entries(ReadSources(content_ / "configs", packed.mistakes)),
        screenplays(ReadScreenplays(content_ / "cutscenes", packed.mistakes)),
        texts_(texts),
        packed_(packed) {}

  void Pack() {
    // Even the class may come from the model, so an entry's fields have to be whole before Add
    // looks at them.
    for (SourceEntry& entry : entries) Try(entry, [&] { Inherit(entry, 0); });
    // Only names with "@" get an id. Their records go into the bundle, while the others become
    // files of their own.
    for (const SourceEntry& entry : entries)
      if (entry.name.starts_with('@')) Try(entry, [&] { ids[entry.name] = IdOf(entry); });
    // Screenplays get their ids here too, so that entries can name them. The made-up entry holds
    // no "id", so the number comes from the scene's name.
    for (const Screenplay& scene : screenplays) {
      const SourceEntry entry{scene.name, scene.place + ": " + scene.name, Json::object()};
      Try(entry, [&] { ids[entry.name] = IdOf(entry); });
    }
    for (SourceEntry& entry : entries) Try(entry, [&] { Add(entry); });
    AddCutscenes();
    // Written only now, because the cutscenes belong to the same bundle.
    packed_.files[ConfigsExtensions::BUNDLE_FILE] = bundle.Write(1);
  }

 private:
  // Runs one step and turns an exception into a mistake at the entry's place. The name then counts
  // as broken and its later steps are skipped, while the other entries go on.
  void Try(const SourceEntry& entry, const std::function<void()>& step) {
    if (broken.contains(entry.name)) return;
    try {
      step();
    } catch (const std::exception& error) {
      packed_.mistakes.push_back(entry.place + ": " + error.what());
      broken.insert(entry.name);
    }
  }

  // "like" names an entry whose fields this one takes over where it has none of its own.
  void Inherit(SourceEntry& entry, int depth) {
    const auto like = entry.value.find("like");
    if (like == entry.value.end()) return;
    const auto model = std::ranges::find(entries, like->get<std::string>(), &SourceEntry::name);
    if (model == entries.end()) throw Error("like no entry " + like->dump());
    // A ring of likes would recurse without end. Entries that are done have lost their "like", so
    // they stop the search at once.
    if (depth > 10) throw Error("is like itself");
    Inherit(*model, depth + 1);
    Json value = model->value;
    // The id stays with the model; if both had it, IdOf would refuse the second.
    value.erase("id");
    entry.value.erase("like");
    // The entry's own fields replace the model's as a whole, and nested objects aren't merged. A
    // model {"a": 1, "b": 2} and an own {"b": 3} make {"a": 1, "b": 3}.
    value.update(entry.value);
    entry.value = value;
  }

  // Entries of the game's enumerations may have an id that is not that of their name.
  std::uint32_t IdOf(const SourceEntry& entry) {
    const auto id = entry.value.find("id");
    const std::uint32_t number = id == entry.value.end() ? Configs::ID(entry.name) : id->get<std::uint32_t>();
    // Remembers who has each number, so that no two entries share one. Two entries of the same
    // name without an "id" are caught here as well.
    const auto [other, is_new] = names.emplace(number, entry.name);
    if (!is_new) throw Error("has the id of " + other->second);
    return number;
  }

  void Add(SourceEntry& entry) {
    if (!entry.value.is_object() || !entry.value.contains("class")) throw Error("has no class");
    const std::string class_name = entry.value["class"].get<std::string>();
    const RecordTable* type = FindRecord(class_name);
    if (!type || !type->create) throw Error("no class " + class_name);
    // Drawings become plain fields here, before the value is resolved and read by the fields of
    // its class.
    if (class_name == "M3ConfLevel") DrawLevel(entry.value);
    // By now the ids hold the names of all entries that got one, so they can tell whether a level
    // has a variant for its return.
    if (class_name == "ProtoLevelSequence")
      GoRound(entry.value, [this](const std::string& level) { return ids.contains(level); });
    RecordSpelling spelling(ids);
    spelling.Resolve(*type, entry.value);
    // Only content/texts counts here. Texts that screenplays bring along are added after the
    // entries, so an entry can't rely on them.
    for (const std::string& text : spelling.texts)
      if (!texts_.Has(text)) throw Error("content/texts has no translation of \"" + text + "\"");
    entry.value.erase("class");
    PolyRecord record(type->create());
    std::string error;
    if (!FromJson(*record.record(), entry.value.dump(), error)) throw Error(error);
    if (!entry.name.starts_with('@')) {
      MetaData::Save(*record.record(), packed_.files[entry.name], MetaSyncContextOpts::NONE, false);
      return;
    }
    auto* config = dynamic_cast<ConfBase*>(record.record());
    if (!config) throw Error(class_name + " is no configuration record");
    config->id = ids.at(entry.name);
    bundle.Add(entry.name, *config);
    packed_.places[entry.name] = entry.place;
    // The bundles are packed as soon as the record with their rules has been read, and what
    // PackBundles throws becomes a mistake of that record.
    if (const auto* rules = dynamic_cast<const ConfAssetBundles*>(config)) PackBundles(*rules, content_, packed_);
    config->strid = entry.name;
    records[entry.name] = config;
    kept.push_back(std::move(record));
  }

  // What a record shows or plays by its path must be there. The game would leave it out when it comes to that.
  void CheckPaths(Studio& studio) {
    // Gathered first, because a marker's path is looked up among the locations. If there are none,
    // markers go unchecked.
    std::vector<const ProtoLocation*> locations;
    for (const auto& [name, record] : records)
      if (const auto* location = dynamic_cast<const ProtoLocation*>(record)) locations.push_back(location);
    const auto check = [&](std::string_view field, const std::string& path) {
      // A field is chosen by the end of its name, so "chest_icon" is checked just as "icon" is.
      constexpr std::string_view KINDS[] = {"prefab", "icon", "icons", "preview_image", "vfx", "sound", "sounds"};
      if (path.find('/') == path.npos) return;  // the name of a part
      if (std::ranges::any_of(KINDS, [&](std::string_view kind) { return field.ends_with(kind); }))
        studio.CheckLook(path);
      else if (field == "marker_path" && !locations.empty())
        studio.FindObject(locations, path);
    };
    for (const auto& [name, record] : records)
      WalkValues(*record, [&](const Field& field, const void* value) {
        if (field.kind != FieldKind::STRING) return;
        // Caught for each value, so that one bad path doesn't end the walk through the others.
        try {
          check(field.name, *static_cast<const std::string*>(value));
        } catch (const Error& error) {
          packed_.mistakes.push_back(packed_.places[name] + ": " + std::string(field.name) + ": " + error.what());
        }
      });
  }

  void AddCutscenes() {
    // The studio works from the records of the entries, so this has to come after them. Spoken
    // texts go straight to the text packer, whose dictionaries are not written yet.
    Production production{Studio(content_, records), std::bind_front(&TextPacker::AddSpoken, &texts_)};
    CheckPaths(production.studio);
    for (const Screenplay& screenplay : screenplays) {
      // A scene that failed to get an id has none in the map, and at() below would throw.
      if (broken.contains(screenplay.name)) continue;
      CutsceneProtoScene scene = SceneWriter::Write(production, screenplay, packed_.mistakes);
      scene.id = ids.at(screenplay.name);
      packed_.places[screenplay.name] = screenplay.place + ": " + screenplay.name;
      bundle.Add(screenplay.name, scene);
    }
  }

  const std::filesystem::path content_;
  std::vector<SourceEntry> entries;
  std::vector<Screenplay> screenplays;
  TextPacker& texts_;
  PackedContent& packed_;
  std::set<std::string> broken;
  std::map<std::string, std::uint32_t> ids;
  std::map<std::uint32_t, std::string> names;
  ConfigBundle bundle;
  Studio::Records records;
  // Owns the records that the pointers in `records` lead to, and so must last as long as those are
  // used.
  std::deque<PolyRecord> kept;
};

// What the game reads as it is written.
void CopyFiles(const std::filesystem::path& folder, PackedContent& packed) {
  // The folder may be missing. A file in it takes the place of a packed one with the same path,
  // because this copy comes last.
  if (!std::filesystem::exists(folder)) return;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (!file.is_regular_file()) continue;
    if (const auto bytes = engine::ReadContent(file.path().string()))
      packed.files[file.path().lexically_relative(folder).generic_string()] = *bytes;
    else
      packed.mistakes.push_back(file.path().string() + ": can't be read");
  }
}

void WriteOrThrow(const std::filesystem::path& file, std::string_view bytes) {
  if (const std::error_code error = engine::WriteFile(file, bytes)) throw Error(file.string() + ": " + error.message());
}

void WriteManifest(const std::filesystem::path& track) {
  ConfExtFilesManifest manifest;
  manifest.version = VERSION;
  std::error_code none;
  // The folder itself is listed, not what was just written, so files already lying there are
  // included. For a missing folder the error code leaves the list empty.
  for (const auto& file : std::filesystem::recursive_directory_iterator(track, none)) {
    // A manifest from an earlier run must not become an item of the new one.
    if (!file.is_regular_file() || file.path().filename() == "manifest.json") continue;
    const std::string bytes = engine::ReadFile(file.path()).value_or("");
    ConfExtFilesManifestItem& item = manifest.items.emplace_back();
    item.path = file.path().lexically_relative(track).generic_string();
    item.crc = Crc32::Compute(bytes);
    item.size = std::uint32_t(bytes.size());
  }
  // Sorted by path, since the order of a directory's files isn't fixed and the manifest should not
  // change with it.
  std::ranges::sort(manifest.items, {}, &ConfExtFilesManifestItem::path);
  WriteOrThrow(track / "manifest.json", ToJson(manifest));
}

// The store is asked for these products only.
void RefuseUnlistedSkus(Configs& content, PackedContent& packed) {
  const auto file = packed.files.find("ext_config/all_sku_list.bytes");
  // Without such a list there is nothing to compare with, and no product is refused.
  if (file == packed.files.end()) return;
  ConfSKUList list;
  MetaData::Load(list, AutogenBundle::createById, file->second, MetaSyncContextOpts::NONE, false);
  content.Foreach<ConfBillingTable>([&](const ConfBillingTable& table) {
    for (const ConfBillingGroup& group : table.groups)
      for (const ConfBillingItem& pack : group.items)
        if (std::ranges::count(list.skus, pack.id) == 0)
          packed.mistakes.push_back(packed.places[table.strid] + ": sells " + pack.id + ", which " + file->first +
                                    " lacks");
  });
}

}  // namespace

PackedContent PackContent(const std::filesystem::path& content) {
  PackedContent packed;
  TextPacker texts(content / "translations", packed);
  for (const SourceEntry& text : ReadSources(content / "texts", packed.mistakes)) texts.Add(text);
  ConfigPacker(content, texts, packed).Pack();
  texts.Write();
  CopyFiles(content / "files", packed);
  return packed;
}

void RefuseMistakes(PackedContent& packed) {
  Configs content;
  // Reads the packed bundle back from memory, so what gets checked is what was written. The
  // program calls this only if packing made no mistakes, when no entry has been left out as
  // broken.
  content.Load(std::make_unique<MemoryStream>(packed.files[ConfigsExtensions::BUNDLE_FILE]));
  for (const auto& [record, what] : FindMistakes(content)) {
    // Mistakes are shown at the place in the sources where known, otherwise under the record's
    // name.
    const auto place = packed.places.find(record);
    packed.mistakes.push_back((place == packed.places.end() ? record : place->second) + ": " + what);
  }
  RefuseUnlistedSkus(content, packed);
}

std::vector<std::string> FindMissingFunctions(Configs& content, const std::vector<vexa::Module>& scripts) {
  // The module's id and the hash of the function's name, the same two numbers by which a ConfVEXA
  // refers to a function.
  std::set<std::pair<std::uint32_t, std::uint32_t>> known;
  for (const vexa::Module& module : scripts)
    for (const vexa::Module::Func& function : module.functions)
      known.emplace(module.Id(), HashedName::Hash(function.name));
  std::vector<std::string> mistakes;
  content.Foreach<ConfBase>([&](const ConfBase& record) {
    WalkValues(record, [&](const Field& field, const void* value) {
      // This test makes the cast below right: the value is a ConfVEXA only where the field's
      // record table is that one.
      if (field.record != &ConfVEXA::TABLE) return;
      const auto& script = *static_cast<const ConfVEXA*>(value);
      // An fn of 0 counts as no function named, and so as no mistake.
      if (script.fn != 0 && !known.contains({script.mod_id, script.fn}))
        mistakes.push_back(record.strid + ": " + std::string(field.name) + " names a function that no script has");
    });
  });
  return mistakes;
}

void Install(const std::map<std::string, std::string>& files, const std::filesystem::path& folder) {
  for (const auto& [path, bytes] : files) WriteOrThrow(folder / TRACKS[0] / path, bytes);
  // The manifests come after the files because they are made by reading the folders. The tracks
  // that Install puts nothing into get one too.
  for (const char* track : TRACKS) WriteManifest(folder / track);
}

void Publish(const std::map<std::string, std::string>& files, const std::filesystem::path& folder) {
  // With nothing on demand, neither files nor a manifest are written.
  if (files.empty()) return;
  for (const auto& [path, bytes] : files) WriteOrThrow(folder / ON_DEMAND / path, bytes);
  WriteManifest(folder / ON_DEMAND);
}

}  // namespace game
