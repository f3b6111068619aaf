/*
 * Checks L and the fmt helpers from the start of the game to the finished text. Tests fill an
 * in-memory set of files with dictionaries, and Start hands L a loader that reads that set. L's
 * state is static and the preferences are shared, so the fixture clears the preferences before and
 * after a test, and a test calls Start before it asks for a text.
 */
#include "common/l.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>

#include "common/fmt.h"
#include "engine/base/log.h"
#include "records/shared/localisation.h"

namespace game {
namespace {

// The concrete type disappears into PolyRecord here, so one map can hold dictionaries of both
// layouts and even a record that is no dictionary.
template <class Record>
PolyRecord Owned(Record record) {
  return PolyRecord(new Record(std::move(record)));
}

ConfI18NDict Dictionary(std::vector<ConfI18NMsg> messages) {
  ConfI18NDict dictionary;
  dictionary.msgs = std::move(messages);
  return dictionary;
}

ConfI18NMsg Message(std::string msg, std::string translation, std::vector<std::string> plurals = {}) {
  ConfI18NMsg message;
  message.msg = std::move(msg);
  message.translation = std::move(translation);
  message.plurals = std::move(plurals);
  return message;
}

class Localisation : public testing::Test {
 protected:
  Localisation() {
    Preferences::Get().DeleteAll();
    // The default setup also supports ko, pt and es, but they get no file;
    // ABadDictionaryChangesNothing relies on that for ko.
    for (const char* code : {"en", "ru", "de", "fr", "ja"}) Put(code, Dictionary({}));
  }
  ~Localisation() override { Preferences::Get().DeleteAll(); }

  // A second Put for the same code replaces the file, which is how tests override the empty
  // dictionaries from the constructor.
  template <class Record>
  void Put(const std::string& code, Record dictionary) {
    files["ext_config/dict." + code + ".bytes"] = Owned(std::move(dictionary));
  }
  void Start(std::string device_language = "en") {
    L::Setup setup;
    setup.device_language = std::move(device_language);
    // The lookup happens at each load, so a file that is put or erased after Start counts from the
    // next load on. The lambda holds the fixture's this and must not be called once the fixture is
    // gone.
    setup.load = [this](const std::string& file) -> std::optional<PolyRecord> {
      const auto found = files.find(file);
      return found == files.end() ? std::nullopt : std::optional(found->second);
    };
    L::Init(std::move(setup));
  }

  std::map<std::string, PolyRecord> files;
};

TEST_F(Localisation, ChoosesTheLanguageOfTheFirstAndOfLaterStarts) {
  struct Case {
    int saved, count;
    const char* device;
    EnumLanguage chosen;
  };
  // A saved or count of -1 leaves that preference unset, as on a first start: the device decides,
  // and "it", which no language claims, ends at English. With 1 (Russian) saved, a count of 2
  // means that languages were added since, so a German device switches to German; with a count of
  // 8 nothing is new and Russian stays.
  const Case cases[] = {{-1, -1, "de", EnumLanguage::de}, {-1, -1, "it", EnumLanguage::en},
                        {1, 2, "de", EnumLanguage::de},   {1, 2, "ru", EnumLanguage::ru},
                        {1, 8, "de", EnumLanguage::ru},   {2, 8, "fr", EnumLanguage::fr}};
  for (const Case& c : cases) {
    Preferences::Get().DeleteAll();
    if (c.saved >= 0) Preferences::Get().SetInt("I18N_SELECTED_LANGUAGE", c.saved);
    if (c.count >= 0) Preferences::Get().SetInt("I18N_LANGUAGES_COUNT", c.count);
    Start(c.device);
    EXPECT_EQ(L::language(), c.chosen) << c.device << " after " << c.saved;
    EXPECT_EQ(Preferences::Get().GetInt("I18N_SELECTED_LANGUAGE"), int(c.chosen));
    // The default list of supported languages has eight codes; the start must store that number,
    // or the next one would take them for new again.
    EXPECT_EQ(Preferences::Get().GetInt("I18N_LANGUAGES_COUNT"), 8);
  }
}

TEST_F(Localisation, TranslatesByTheSourceTextAndHidesWhatIsForTranslators) {
  Put("en", Dictionary({Message("Дом", "House"), Message("Пусто", ""), Message("Ключ /note от двери", "Key")}));
  Start();
  // The key is the whole source text, note included, and an empty translation falls back to the
  // source. A tag is ^ and exactly 13 characters at the end, trailing spaces aside:
  // "aБ34567890123" has 13 characters but 14 bytes, so characters count. Twelve or fourteen leave
  // the text whole.
  const std::pair<const char*, const char*> cases[] = {
      {"Дом", "House"},
      {"Пусто", "Пусто"},
      {"Ключ /note от двери", "Key"},
      {"Сад /note за домом", "Сад"},
      {"Сад^aБ34567890123", "Сад"},
      {"Сад^1234567890123  ", "Сад"},
      {"Сад^123456789012", "Сад^123456789012"},
      {"Сад^1234567890123x", "Сад^1234567890123x"},
  };
  for (const auto& [source, shown] : cases) EXPECT_EQ(L::T(source), shown);
}

TEST_F(Localisation, CountsTakeTheFormOfTheirLanguage) {
  Put("ru", Dictionary({Message("{0} жизнь", "", {"{0} жизнь", "{0} жизни", "{0} жизней"}),
                        Message("звезда", "", {"звезда"})}));
  Start("ru");
  // Russian goes by the last digits: 21 takes the first form and 22 the second, but 11 and 112
  // take the third, since 11 to 14 are exceptions.
  const std::pair<int, const char*> cases[] = {{1, "1 жизнь"},     {2, "2 жизни"},   {5, "5 жизней"},
                                               {11, "11 жизней"},  {21, "21 жизнь"}, {22, "22 жизни"},
                                               {112, "112 жизней"}};
  // P puts an invisible U+200B before a form that came from the dictionary.
  for (const auto& [count, shown] : cases)
    EXPECT_EQ(L::P("{0} жизнь", "{0} жизни", count), "\u200B" + std::string(shown));
  // 5 needs the third form and the entry has one, so P returns the plural from its own arguments,
  // marked with U+2060 instead.
  EXPECT_EQ(L::P("звезда", "звёзды", 5), "\u2060звёзды") << "its dictionary has one form only";
  const std::vector<std::string> fixed{"#", "{0} жизнь", "{0} жизни", "3"};
  // The count is NaN, so the number comes from the list's last element: 3 takes the second form.
  EXPECT_EQ(L::MetaPluralize(fixed, std::nan("")), "\u200B3 жизни");
}

TEST_F(Localisation, ABadDictionaryChangesNothing) {
  Put("en", Dictionary({Message("Дом", "House")}));
  Start();
  const auto subscription = ListenToLog([](const LogEvent&) {});
  ConfI18NDictIndexed indexed;
  // One message without its key leaves the two lists of the indexed layout unequal.
  indexed.msgs.emplace_back();
  Put("fr", indexed);
  EXPECT_FALSE(L::TrySwitchLanguage(EnumLanguage::fr)) << "it needs the key list";
  Put("ja", Dictionary({Message("Дом", "家"), Message("Дом", "家")}));
  EXPECT_FALSE(L::TrySwitchLanguage(EnumLanguage::ja)) << "it says one thing twice";
  Put("de", ConfCustomTextMarkup());
  EXPECT_FALSE(L::TrySwitchLanguage(EnumLanguage::de));
  EXPECT_FALSE(L::TrySwitchLanguage(EnumLanguage::ko)) << "there is no such file";
  // After four refusals both the language and its texts must still be those of the first load.
  EXPECT_EQ(L::language(), EnumLanguage::en);
  EXPECT_EQ(L::T("Дом"), "House");
}

TEST_F(Localisation, ADictionaryThatComesLateIsThePlayersOwn) {
  files.erase("ext_config/dict.de.bytes");
  Start("de");
  Put("de", Dictionary({Message("Дом", "Haus")}));
  EXPECT_TRUE(L::ReloadDictionary());
  EXPECT_EQ(L::T("Дом"), "Haus");
}

#ifdef __SANITIZE_ADDRESS__
// This function belongs to the sanitizer's run-time library.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, std::size_t),
                                                         void (*freed)(const volatile void*));

// The hooks are plain function pointers and can't capture, so the counter has to live outside the
// test.
int allocations = 0;

TEST_F(Localisation, ATextCostsTheMemoryOfItsResultAlone) {
  Put("en", Dictionary({Message("Осталось ходов: {0}", "Moves that you have left: {0}")}));
  Start();
  // This call comes before the hooks, so whatever is set up on first use stays out of the count.
  L::T("Осталось ходов: {0}", {1});
  __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; },
                                            [](const volatile void*) {});
  // The hooks stay installed, so a cost is the difference between two readings. The texts are too
  // long for a string's inner buffer; a short result could cost 0 instead of 1.
  const auto counted = [](auto make) {
    const int before = allocations;
    const std::string text = make();
    return allocations - before;
  };
  EXPECT_EQ(counted([] { return L::T("Осталось ходов: {0}"); }), 1);
  EXPECT_EQ(counted([] { return L::T("Осталось ходов: {0}", {12}); }), 1);
  EXPECT_EQ(counted([] { return L::T("Этого текста никто не перевёл /note пока"); }), 1);
}
#endif

TEST_F(Localisation, WritesDurations) {
  Start();
  EXPECT_EQ(fmt::formatter.Format("interval", 3600), "1ч 0м");
  // 90061 seconds are 1 day, 1 hour, 1 minute and 1 second; only the two largest units are shown.
  EXPECT_EQ(fmt::formatter.Format("interval", "90061"), "1д 1ч");
  EXPECT_EQ(fmt::formatter.Format("interval", "2.25"), "2.3 сек");
  EXPECT_EQ(fmt::formatter.Format("interval", "soon"), "soon сек");
  EXPECT_EQ(fmt::formatter.Format("00", 7), "07");
  EXPECT_EQ(fmt::FmtInterval(0u), "0с");
  EXPECT_EQ(fmt::FmtInterval(0.f, true), "0м 0с");
  EXPECT_EQ(fmt::FmtInterval(90'061u), "1д 1ч");
  EXPECT_EQ(fmt::FmtInterval(3600u), "1ч 0м");
  EXPECT_EQ(fmt::FmtInterval(59.5f), "59.5с");
  EXPECT_EQ(fmt::FmtTimer(59), "00:59");
  EXPECT_EQ(fmt::FmtTimer(360'000), "100:00:00");
  EXPECT_EQ(fmt::FmtIntervalHuman(0, {.short_time = true}), "только что");
  EXPECT_EQ(fmt::FmtIntervalHuman(86'460, {.with_days = false, .short_time = true}), "24ч 1м");
  const DateTime now(2026, 3, 31, 12);
  EXPECT_EQ(fmt::FmtLastOnline(now, 0), "-");
  // 60 seconds short of 30 days still reads as 30 days, so the days aren't rounded down; the full
  // 30 days turn into a month.
  EXPECT_EQ(fmt::FmtLastOnline(now, std::uint32_t(ToStamp(now)) - 30 * 86'400 + 60), "30 д. назад");
  EXPECT_EQ(fmt::FmtLastOnline(now, std::uint32_t(ToStamp(now)) - 30 * 86'400), "1 мес. назад");
}

TEST_F(Localisation, MultipliesPricesAsTheStoreWritesThem) {
  Start();
  // Twice 4.99 is 9.98, yet the store's style wants 9.99, while 2 598,00 keeps its round ending. A
  // comma is a decimal mark in "4,99" and a thousands mark in "1,200"; the Arabic marks differ
  // likewise. Text without a number comes back as it was.
  const std::tuple<const char*, float, const char*> cases[] = {
      {"$4.99", 2, "$9.99"},      {"4,99 €", 2, "9,99 €"},       {"1 299,00 ₽", 2, "2 598,00 ₽"},
      {"¥1,200", 1.5f, "¥1,800"}, {"٤٫٩٩٠ د.ك", 2, "٩٫٩٩ د.ك"},  {"N/A", 2, "N/A"},
      {"free", 2, "free"},        {"٤٬٩٩٠ د.ع", 2, "٩٬٩٨٠ د.ع"},
  };
  for (const auto& [price, factor, shown] : cases) EXPECT_EQ(fmt::TryFmtMultipliedPrice(price, factor), shown);
}

}  // namespace
}  // namespace game
