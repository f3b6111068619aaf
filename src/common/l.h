// L translates the game's texts. They are written in the source language, Russian, and looked up by the CRC-32 of their
// UTF-8 bytes. A text may end in a translator's note or a unique tag, which no player sees.
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/pref.h"
#include "core/text/culture.h"
#include "core/text/format.h"
#include "records/progression/rewards.h"
#include "records/record.h"

namespace game {

struct ConfI18NDict;
struct ConfI18NDictIndexed;
struct ConfCustomTextMarkup;

// LanguageSetup is how the outside reaches L: the dictionary files, and what the build and the device say.
struct LanguageSetup {
  std::function<std::optional<PolyRecord>(const std::string& file)>
      load;  // its first record; nothing when there is no such file
  std::string supported_languages = "en,ru,de,pt,es,fr,ko,ja";
  EnumLanguage default_language = EnumLanguage::undefined;
  std::string device_language = "en";  // ISO code
};

class L {
 public:
  using Setup = LanguageSetup;

  struct GameLanguage {
    using PluralFormGetter = std::int32_t (*)(std::int64_t count);

    EnumLanguage id;
    const Culture* culture_info;
    std::vector<std::string> system_language;  // the device's languages that map to this one, as ISO codes
    std::string raw_name;
    PluralFormGetter get_plural_form;

    std::string name() const { return T(raw_name); }
  };

  class TextPostprocessor {
   public:
    virtual ~TextPostprocessor() = default;
    virtual void Process(std::string& msg) const = 0;
  };

  static void Init(Setup setup);
  static void InitMetagen();
  static void AddPostprocessor(std::unique_ptr<TextPostprocessor> postprocessor);
  static void Specify(EnumLanguage id, std::string own_name, std::string_view culture_code,
                      std::vector<std::string> system_languages, GameLanguage::PluralFormGetter plural);

  static std::string T(std::string_view source);
  static std::string T(std::string_view source, std::initializer_list<FormatArg> args);
  static std::string P(std::string_view singular, std::string_view plural, std::int64_t count);
  static std::string FromList(std::span<const std::string> list);
  static bool MetaIsPlural(std::span<const std::string> list, std::string_view plural_mark);
  static std::string MetaPluralize(std::span<const std::string> list, double count);

  static bool TrySwitchLanguage(EnumLanguage language);
  static bool TrySwitchToSystemLanguage();
  static bool TrySwitchToNewlyAddedLanguage();
  static void TryLoadLanguage();
  static bool ReloadDictionary();
  static void SaveLanguage();
  static EnumLanguage GetSystemLanguage();
  static bool LanguageIsSupported(EnumLanguage language);
  static std::int32_t IndexOfLanguage(EnumLanguage language);
  static const GameLanguage& FindLanguage(EnumLanguage language);
  static std::string GetLanguageName(EnumLanguage language);
  static std::int32_t GetLangsCount() { return static_cast<std::int32_t>(game_langs.size()); }
  static EnumLanguage GetLangAt(std::int32_t position);
  static std::int32_t GetSavedSelectedLanguageRaw();
  static std::int32_t GetSavedLanguagesCount();
  static std::int32_t PluralFormIndex(std::int64_t count);

  static EnumLanguage language() { return language_spec ? language_spec->id : EnumLanguage::en; }
  static bool DEBUG() { return DEBUG_TOGGLE.IsSet(); }
  static std::uint32_t HashKey(std::string_view source);
  static void PostprocessTranslation(std::string& translation);

  static PrefToggle DEBUG_TOGGLE;
  inline static bool IN_GAME = false;

 private:
  static void Translate(std::string_view source, std::string& translation);
  // TryLoadDict answers false, with a line in the log, for a file that is missing or no good; the texts stay as they
  // were.
  static bool TryLoadDict(const std::string& file);
  static bool LoadDict(const std::string& file, const PolyRecord& first);
  static void LoadDictPlain(const ConfI18NDict& file);
  static void LoadDictIndexed(const ConfI18NDictIndexed& file);
  static void AddEntry(std::uint32_t key, const std::string& translation, const std::vector<std::string>& plurals);

  inline static const GameLanguage* language_spec = nullptr;
  inline static std::unordered_map<std::uint32_t, std::string> dict;
  inline static std::unordered_map<std::uint32_t, std::vector<std::string>> plurals_dict;
  inline static std::vector<std::unique_ptr<TextPostprocessor>> postprocessors;
  inline static bool enabled = false;
  inline static std::map<EnumLanguage, GameLanguage> lang_pool;
  inline static std::vector<const GameLanguage*> game_langs;
  inline static Setup setup;
};

// NotesCleanupPostprocessor cuts a translator's note: everything from "/note " on.
class NotesCleanupPostprocessor : public L::TextPostprocessor {
 public:
  void Process(std::string& msg) const override;
};

// CustomTextMarkupPostprocessor replaces the game's short tags by the rich text that they stand for.
class CustomTextMarkupPostprocessor : public L::TextPostprocessor {
 public:
  explicit CustomTextMarkupPostprocessor(const ConfCustomTextMarkup& markup);
  void Process(std::string& msg) const override;

 private:
  std::vector<std::pair<std::string, std::string>> replacements;
};

namespace Plur {  // which form a count takes
std::int32_t EnglishAlike(std::int64_t n);
std::int32_t FrenchAlike(std::int64_t n);
std::int32_t None(std::int64_t n);
std::int32_t Russian(std::int64_t n);
}  // namespace Plur

}  // namespace game
