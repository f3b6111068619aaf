/*
 * Texts are looked up by the hash of their source text in the dictionary of the current language,
 * and the source itself serves where no translation exists. Init fills the pool of known
 * languages, picks the offered ones from the setup and then loads a dictionary; the offered list
 * must exist before any language is chosen. A switch takes effect only once its dictionary has
 * been read, so a failed one leaves language, culture and saved choice alone. Singular texts and
 * plural forms lie in two tables that are replaced together.
 */
#include "common/l.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "common/settings.h"
#include "core/coding/crc32.h"
#include "core/log.h"
#include "core/text/characters.h"
#include "core/text/text.h"
#include "engine/base/error.h"
#include "engine/base/numbers.h"
#include "engine/base/utf8.h"
#include "records/enum_names.h"
#include "records/meta.h"
#include "records/shared/localisation.h"

namespace game {
namespace {

constexpr std::string_view FOUND_MARK = "\u200B";    // zero-width space
constexpr std::string_view MISSING_MARK = "\u2060";  // word joiner
constexpr const char* SELECTED_LANGUAGE = "I18N_SELECTED_LANGUAGE";
constexpr const char* LANGUAGES_COUNT = "I18N_LANGUAGES_COUNT";
constexpr const char* DEBUG_TOGGLE_KEY = "L_I18N_DEBUG_TOGGLE";
constexpr const char* KEYS_FILE = "ext_config/keys.ru.bytes";

std::string_view NameOf(EnumLanguage language) {
  return ToEnumName<EnumLanguage>(std::int32_t(language));
}

std::string DictionaryName(EnumLanguage language) {
  return "ext_config/dict." + std::string(NameOf(language)) + ".bytes";
}

// A unique tag is 13 letters or digits behind the last "^", then nothing but spaces: "text^0a1B2c3D4e5F6". It makes
// equal texts unique.
void CutUniqueTag(std::string& text) {
  // The last caret counts, so carets within the text itself do no harm.
  const auto caret = text.rfind('^');
  if (caret == text.npos) return;
  std::string_view tag = std::string_view(text).substr(caret + 1);
  for (int i = 0; i < 13; ++i) {
    // Each round takes one character off the front of the tag; a shorter tag or another kind of
    // character leaves the text whole.
    if (tag.empty() || !IsLetterOrDigit(NextCharacter(tag))) return;
  }
  // A 14th letter also means that this is no tag. With nothing left behind the 13, the search
  // finds nothing and the text is cut at the caret.
  if (tag.find_first_not_of(' ') == tag.npos) text.resize(caret);
}

}  // namespace

PrefToggle L::DEBUG_TOGGLE(DEBUG_TOGGLE_KEY);

void L::Init(Setup from) {
  setup = std::move(from);
  // Until a dictionary has been loaded there is no current language, and ReloadDictionary relies
  // on that to choose one afresh.
  language_spec = nullptr;
  DEBUG_TOGGLE = PrefToggle(DEBUG_TOGGLE_KEY, Settings::GAME_I18N_DEBUG);
  enabled = true;
  InitMetagen();
  AddPostprocessor(std::make_unique<NotesCleanupPostprocessor>());
  Specify(EnumLanguage::en, "English", "en-US", {"en"}, Plur::EnglishAlike);
  Specify(EnumLanguage::ru, "Русский", "ru-RU", {"ru"}, Plur::Russian);
  Specify(EnumLanguage::de, "Deutsch", "de-DE", {"de"}, Plur::EnglishAlike);
  Specify(EnumLanguage::fr, "Français", "fr-FR", {"fr"}, Plur::FrenchAlike);
  Specify(EnumLanguage::pt, "Português", "pt-BR", {"pt"}, Plur::FrenchAlike);
  Specify(EnumLanguage::es, "Español", "es-MX", {"es"}, Plur::EnglishAlike);
  Specify(EnumLanguage::ko, "한국어", "ko-KR", {"ko"}, Plur::None);
  Specify(EnumLanguage::ja, "日本語", "ja-JP", {"ja"}, Plur::None);

  // The list points into the pool, so every language must be specified before this. Its order
  // matters: the first entry is the fallback for unknown languages, and new languages belong at
  // the end, since TrySwitchToNewlyAddedLanguage compares positions with the saved count.
  game_langs.clear();
  // "en,ru" gives "en", then "ru", where no comma is left and the loop ends. Blanks are not
  // trimmed. The body runs at least once, so the list has an entry or Init throws.
  for (std::string_view rest = setup.supported_languages;;) {
    const auto comma = rest.find(',');
    const std::string_view name = rest.substr(0, comma);
    const auto known = lang_pool.find(ParseEnum<EnumLanguage>(name));
    if (known == lang_pool.end()) throw Error("no such language: " + std::string(name));
    game_langs.push_back(&known->second);
    if (comma == rest.npos) break;
    rest = rest.substr(comma + 1);
  }
  TryLoadLanguage();
}

void L::InitMetagen() {
  Meta::L_T = [](const std::string& text) { return T(text); };
  Meta::L_FromList = [](const std::vector<std::string>& list) { return FromList(list); };
  Meta::L_Pluralize = [](const std::vector<std::string>& list, double count) { return MetaPluralize(list, count); };
  Meta::L_IsPlural = [](const std::vector<std::string>& list, const std::string& mark) {
    return MetaIsPlural(list, mark);
  };
}

void L::AddPostprocessor(std::unique_ptr<TextPostprocessor> postprocessor) {
  postprocessors.push_back(std::move(postprocessor));
}

void L::Specify(EnumLanguage id, std::string own_name, std::string_view culture_code,
                std::vector<std::string> system_languages, GameLanguage::PluralFormGetter plural) {
  std::erase_if(own_name, [](char c) { return c == '"' || c == '\''; });
  lang_pool[id] = {id, &Culture::Of(culture_code), std::move(system_languages), std::move(own_name), plural};
}

std::uint32_t L::HashKey(std::string_view source) {
  return Crc32::Compute(source);
}

std::string L::T(std::string_view source) {
  std::string translation;
  Translate(source, translation);
  return translation;
}

std::string L::T(std::string_view source, std::initializer_list<FormatArg> args) {
  // Arguments are evaluated before the call, so a nested T among them is done with this buffer
  // before it is filled.
  static std::string text;  // keeps its room, so that only the result costs memory
  Translate(source, text);
  return Format(text, args);
}

void L::Translate(std::string_view source, std::string& translation) {
  translation.assign(source);
  // While disabled, the source comes back untouched, with its note and tag.
  if (!enabled) return;
  // The tag is part of the key, which lets two equal texts have different translations.
  const auto entry = dict.find(HashKey(source));
  // An empty translation counts as missing, so the player sees the source instead of nothing.
  const bool found = entry != dict.end() && !entry->second.empty();
  if (found)
    translation.assign(entry->second);
  else
    CutUniqueTag(translation);
  PostprocessTranslation(translation);
  if (IN_GAME && DEBUG()) translation.insert(0, found ? FOUND_MARK : MISSING_MARK);
  // The second cut is for tags that a note was hiding. In "Play^0a1B2c3D4e5F6 /note button" the
  // tag isn't at the end at first; once the note is gone it is, and "Play" remains. It also cuts a
  // tag within a found translation.
  CutUniqueTag(translation);
}

std::string L::P(std::string_view singular, std::string_view plural, std::int64_t count) {
  // The source texts follow the English rule whatever the language, while the dictionary's form is
  // chosen by the language's own rule.
  const std::string_view fallback = count == 1 ? singular : plural;
  if (!enabled) return std::string(fallback);
  // Only the singular is hashed, so the dictionary must be keyed by it.
  const auto entry = plurals_dict.find(HashKey(singular));
  const auto form = std::size_t(PluralFormIndex(count));
  // A dictionary may hold fewer forms than the language asks for, or an empty one; the source text
  // then steps in.
  const bool found = entry != plurals_dict.end() && form < entry->second.size() && !entry->second[form].empty();
  std::string translation(found ? std::string_view(entry->second[form]) : fallback);
  PostprocessTranslation(translation);
  translation.insert(0, found ? FOUND_MARK : MISSING_MARK);
  return Format(translation, {count});
}

void L::PostprocessTranslation(std::string& translation) {
  // They run in the order they were added, each on the result of the one before. Init adds the
  // notes cleanup first.
  for (const auto& postprocessor : postprocessors) postprocessor->Process(translation);
}

std::string L::FromList(std::span<const std::string> list) {
  if (list.empty()) return {};
  // The first entry is the pattern and the others are its arguments, at most seven.
  if (list.size() > 8) throw Error(std::to_string(list.size()));
  if (list.size() == 1) return T(list[0]);
  // The arguments go in as they are; only the pattern is translated.
  const std::vector<FormatArg> args(list.begin() + 1, list.end());
  return Format(T(list[0]), args);
}

bool L::MetaIsPlural(std::span<const std::string> list, std::string_view plural_mark) {
  // The entries are the mark, the singular, the plural and, in a list of four, the count.
  return (list.size() == 3 || list.size() == 4) && list[0] == plural_mark;
}

std::string L::MetaPluralize(std::span<const std::string> list, double count) {
  if (list.size() == 4) {
    // A count in the list wins over the one passed in, and an unreadable one becomes 0.
    count = ParseNumber(list[3]).value_or(0);
  } else if (std::isnan(count)) {
    // Without a number the singular is used.
    count = 1;
  }
  // The sign is dropped, so -3 is counted as 3.
  return P(list[1], list[2], ToUint(std::fabs(count)));
}

bool L::TrySwitchLanguage(EnumLanguage language) {
  // The dictionary comes first: if it can't be loaded, nothing else has changed yet.
  if (!TryLoadDict(DictionaryName(language))) return false;
  language_spec = &FindLanguage(language);
  Culture::SetCurrent(*language_spec->culture_info);
  SaveLanguage();
  return true;
}

bool L::TrySwitchToSystemLanguage() {
  return TrySwitchLanguage(GetSystemLanguage());
}

bool L::TrySwitchToNewlyAddedLanguage() {
  // Languages from the saved count on are new to this player: with 2 saved and 4 offered, places 2
  // and 3 are tried. The lower bound keeps a negative saved number from becoming an index.
  for (std::int32_t i = std::max(0, GetSavedLanguagesCount()); i < GetLangsCount(); ++i) {
    const GameLanguage& added = *game_langs[std::size_t(i)];
    if (std::ranges::find(added.system_language, setup.device_language) == added.system_language.end()) continue;
    Log::Info("Auto-switch to newly added language: " + std::string(NameOf(added.id)));
    // The first match decides, even if its dictionary fails to load; the caller then tries the
    // saved language. Success saves the new count, so a player who switches back isn't moved
    // again.
    return TrySwitchLanguage(added.id);
  }
  return false;
}

void L::TryLoadLanguage() {
  const auto saved = EnumLanguage(GetSavedSelectedLanguageRaw());
  // With no saved choice, or one that is no longer offered, the system's language is taken.
  if (saved >= EnumLanguage::en && LanguageIsSupported(saved)) {
    if (!TrySwitchToNewlyAddedLanguage()) TrySwitchLanguage(saved);
  } else {
    TrySwitchToSystemLanguage();
  }
}

bool L::ReloadDictionary() {
  // Loading the same language again keeps the present tables if the file can't be read.
  if (language_spec) return TrySwitchLanguage(language_spec->id);
  TryLoadLanguage();  // the start found no dictionary that it could read; the player's may have come by now
  return language_spec != nullptr;
}

void L::SaveLanguage() {
  auto& preferences = Preferences::Get();
  preferences.SetInt(SELECTED_LANGUAGE, std::int32_t(language()));
  preferences.SetInt(LANGUAGES_COUNT, GetLangsCount());
}

EnumLanguage L::GetSystemLanguage() {
  // A default in the setup overrules the device's language.
  if (setup.default_language != EnumLanguage::undefined) return setup.default_language;
  for (const GameLanguage* offered : game_langs)
    if (std::ranges::find(offered->system_language, setup.device_language) != offered->system_language.end())
      return offered->id;
  return game_langs.front()->id;
}

bool L::LanguageIsSupported(EnumLanguage language) {
  return std::ranges::any_of(game_langs, [&](const GameLanguage* offered) { return offered->id == language; });
}

std::int32_t L::IndexOfLanguage(EnumLanguage language) {
  const auto found = std::ranges::find(game_langs, language, &GameLanguage::id);
  // A language that isn't offered gets place 0, so FindLanguage always has something to return.
  return found == game_langs.end() ? 0 : std::int32_t(found - game_langs.begin());
}

const L::GameLanguage& L::FindLanguage(EnumLanguage language) {
  return *game_langs[std::size_t(IndexOfLanguage(language))];
}

std::string L::GetLanguageName(EnumLanguage language) {
  return FindLanguage(language).name();
}

EnumLanguage L::GetLangAt(std::int32_t position) {
  return position < 0 || position >= GetLangsCount() ? EnumLanguage::en : game_langs[std::size_t(position)]->id;
}

std::int32_t L::GetSavedSelectedLanguageRaw() {
  return Preferences::Get().GetInt(SELECTED_LANGUAGE, -1);
}
std::int32_t L::GetSavedLanguagesCount() {
  // Where no count was saved, the first two languages are taken as already known.
  return Preferences::Get().GetInt(LANGUAGES_COUNT, 2);
}

std::int32_t L::PluralFormIndex(std::int64_t count) {
  // Before any language is loaded the English rule applies, which suits the source texts.
  return language_spec ? language_spec->get_plural_form(count) : Plur::EnglishAlike(count);
}

bool L::TryLoadDict(const std::string& file) {
  std::optional<PolyRecord> first;
  try {
    first = setup.load(file);
  } catch (const std::exception& error) {
    Log::Error(file + " is damaged: " + error.what());
  }
  // No record means that there was nothing to load or that loading threw; only the second is
  // logged here.
  if (!first) return false;
  if (!*first) {
    Log::Error(file + " is not a dictionary - contains no meta structs");
    return false;
  }
  // Both tables are emptied before loading, as the old language has the same keys and AddEntry
  // would take them for duplicates. The old content is kept aside, because a load can fail
  // halfway.
  auto kept = std::pair(std::exchange(dict, {}), std::exchange(plurals_dict, {}));
  bool is_loaded = false;
  try {
    is_loaded = LoadDict(file, *first);
  } catch (const std::exception& error) {
    // A game that can't start with a dictionary could never fetch a better one.
    Log::Error(error.what());
  }
  // Both tables go back together, so half-read entries never mix with the old ones.
  if (!is_loaded) std::tie(dict, plurals_dict) = std::move(kept);
  return is_loaded;
}

bool L::LoadDict(const std::string& file, const PolyRecord& first) {
  // The record's type decides: a plain dictionary carries its source texts, an indexed one takes
  // them from the separate key list.
  if (const auto* plain = dynamic_cast<const ConfI18NDict*>(first.record()))
    LoadDictPlain(*plain);
  else if (const auto* indexed = dynamic_cast<const ConfI18NDictIndexed*>(first.record()))
    LoadDictIndexed(*indexed);
  else {
    Log::Error(
        Format("{0} is not a dictionary - {1} dict type is not supported", {file, first.record()->getTable().name}));
    return false;
  }
  return true;
}

void L::AddEntry(std::uint32_t key, const std::string& translation, const std::vector<std::string>& plurals) {
  // A message with plural forms goes only into the plural table, and its single translation is
  // ignored. An existing entry is not overwritten: a repeated source, or two sources with the same
  // hash, ends in the error below.
  const bool added =
      plurals.empty() ? dict.emplace(key, translation).second : plurals_dict.emplace(key, plurals).second;
  if (!added) throw Error("An item with the same key has already been added. Key: " + std::to_string(key));
}

void L::LoadDictPlain(const ConfI18NDict& file) {
  for (const auto& message : file.msgs) AddEntry(HashKey(message.msg), message.translation, message.plurals);
}

void L::LoadDictIndexed(const ConfI18NDictIndexed& file) {
  // This must outlive `keys`, which points into its record.
  const auto first = setup.load(KEYS_FILE);
  const auto* keys = first ? dynamic_cast<const ConfI18NDictIndexed*>(first->record()) : nullptr;
  if (!keys) {
    if (first && !*first)
      Log::Error(std::string(KEYS_FILE) + " is not an indexed keys dictionary - contains no meta structs");
    else if (first)
      Log::Error(Format("{0} is not an indexed keys dictionary - {1} is not {2}",
                        {KEYS_FILE, first->record()->getTable().name, "ConfI18NDictIndexed"}));
    // TryLoadDict catches this and puts the former tables back.
    throw Error("Failed to load keys mapping for indexed i18n dict");
  }
  // Entries are matched by position, so a longer dictionary would read past the keys. A shorter
  // one is fine: its last keys just stay untranslated.
  if (file.msgs.size() > keys->msgs.size()) throw Error("An indexed dictionary has more entries than its key list");
  for (std::size_t i = 0; i < file.msgs.size(); ++i) {
    // In the key list the translation field holds the source text.
    const std::string& source = keys->msgs[i].translation;
    const std::uint32_t key = HashKey(source);
    try {
      AddEntry(key, file.msgs[i].translation, file.msgs[i].plurals);
    } catch (const Error& what) {
      std::string existing;
      if (const auto single = dict.find(key); single != dict.end())
        existing = single->second;
      else if (const auto forms = plurals_dict.find(key); forms != plurals_dict.end()) {
        existing = "PLURAL: ";
        // The address tells the first form from the rest, giving "PLURAL: day, days" without a
        // leading comma.
        for (const auto& form : forms->second) existing += (&form == &forms->second.front() ? "" : ", ") + form;
      }
      throw Error(Format("Failed to add string '{0}' (hash {1}, existing translation: '{2}') to dictionary: {3}",
                         {source, key, existing, what.what()}));
    }
  }
}

void NotesCleanupPostprocessor::Process(std::string& msg) const {
  // The form with a blank in front is tried first, so that the blank goes too: "Play /note button"
  // becomes "Play". The second form catches a note at the very start, which leaves an empty text.
  auto note = msg.find(" /note ");
  if (note == msg.npos) note = msg.find("/note ");
  if (note != msg.npos) msg.resize(note);
}

CustomTextMarkupPostprocessor::CustomTextMarkupPostprocessor(const ConfCustomTextMarkup& markup) {
  // A tag that comes again replaces the earlier markup but keeps its place in the order.
  const auto set = [&](const std::string& what, const std::string& by) {
    const auto known = std::ranges::find(replacements, what, &std::pair<std::string, std::string>::first);
    if (known == replacements.end())
      replacements.emplace_back(what, by);
    else
      known->second = by;
  };
  for (const auto& tag : markup.tags) {
    // The closing tag is derived: "<b>" gives "</b>".
    const std::string closing = ReplaceAll(tag.tag, "<", "</");
    set(tag.tag, tag.rich_text_markup_open);
    set(closing, tag.rich_text_markup_close);
  }
}

void CustomTextMarkupPostprocessor::Process(std::string& msg) const {
  // Each replacement runs over the whole text, including what earlier ones put in, so their order
  // can matter.
  for (const auto& [what, by] : replacements) msg = ReplaceAll(msg, what, by);
}

namespace Plur {

std::int32_t EnglishAlike(std::int64_t n) {
  return n == 1 ? 0 : 1;
}
std::int32_t FrenchAlike(std::int64_t n) {
  // Zero takes the singular here, unlike in English.
  return n > 1 ? 1 : 0;
}
std::int32_t None(std::int64_t) {
  return 0;
}
std::int32_t Russian(std::int64_t n) {
  // The last digit picks the form, except for numbers ending in 11 to 14: 21 gives 0, 3 and 22
  // give 1, while 5, 11 and 112 give 2.
  const std::int64_t r10 = n % 10, r100 = n % 100;
  if (r10 == 1 && r100 != 11) return 0;
  return r10 >= 2 && r10 <= 4 && (r100 < 10 || r100 > 19) ? 1 : 2;
}

}  // namespace Plur

}  // namespace game
