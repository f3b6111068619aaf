/*
 * Checks the packer from end to end: small JSON sources go into a scratch folder, PackContent
 * turns them into bytes and a list of mistakes, and the tests read records back from those bytes
 * or compare the list. A text, translation or bundle has to be on disk before Of is called, since
 * Of packs the folder as it is at that moment. Tests of the rules of play take two steps on one
 * PackedContent: its mistakes must be empty after packing, then RefuseMistakes appends to them.
 * Their expected mistakes are looked up one by one, mostly by how they end, so further mistakes
 * don't fail them.
 */
#include "pack.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/content/content.h"
#include "engine/device/files.h"
#include "records/autogen_bundle.h"
#include "records/content/dependencies.h"
#include "records/match3/elements.h"
#include "records/match3/levels.h"
#include "records/match3/rules.h"
#include "records/meta_data.h"
#include "records/shared/localisation.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

// GoogleTest builds a new fixture for each test, so files that one test writes don't reach the
// next. Within a test they pile up, because nothing here removes them between two calls of Of.
class Pack : public testing::Test {
 protected:
  PackedContent Of(std::string_view entries) {
    // An ofstream makes no folders. Without this one the write below would fail silently, and the
    // entries would never reach the packer.
    std::filesystem::create_directories(folder / "configs");
    // The stream is a temporary that closes at the end of the statement, so the bytes are on disk
    // before PackContent reads them. Opening it also empties the file, which drops the entries of
    // an earlier call.
    std::ofstream(folder / "configs/chips.json") << entries;
    // A result that counts as false means that the file was written, here as in the tests below.
    // No one creates layouts/ui beforehand, so WriteFile has to make the folders on the way.
    EXPECT_FALSE(WriteFile(folder / "layouts/ui/coin_fly_vfx.json", "{}"));  // of items that name no other
    return PackContent(folder);
  }

  // Has to stand before folder: members are initialised in the order of their declaration, and
  // folder takes its value from scratch.path.
  const engine::ScratchFolder scratch;
  const std::filesystem::path folder = scratch.path;
};

// Loads the packed bundle into configs. It fills a reference and returns nothing because
// ASSERT_TRUE needs a void function. A failed ASSERT_TRUE leaves only this function, and the test
// goes on with configs that weren't loaded.
void Open(Configs& configs, const PackedContent& packed) {
  // Comes before the load so that a failure shows the mistakes themselves, which tell more than a
  // bundle that won't open.
  EXPECT_THAT(packed.mistakes, ElementsAre());
  // A missing bundle makes at() throw, which GoogleTest reports as a failure of the test.
  ASSERT_TRUE(configs.Load(std::make_unique<MemoryStream>(packed.files.at(ConfigsExtensions::BUNDLE_FILE))));
}

// The key brings its own id, 165835097, while the chest has none and gets Configs::ID of its name.
// The chest takes max_life 3 from the key through "like", but not the id, or the two would be one
// record. Its list names both, itself included, so a name may be used before its entry is
// complete. The // line shows that the sources may hold comments.
TEST_F(Pack, GivesEntriesTheirOwnIdsAndThoseTheyName) {
  Configs configs;
  Open(configs, Of(R"({
    // The game knows keys by this number.
    "@m3/chips/key": {"class": "M3ConfChip", "id": 165835097, "max_life": 3},
    "@m3/chips/chest": {"like": "@m3/chips/key", "generators_chip": ["@m3/chips/key", "@m3/chips/chest"],
                        "bomb_script": "m3/bombs:chest"}
  })"));
  const auto& chest = configs.Get<M3ConfChip>("@m3/chips/chest");
  EXPECT_EQ(chest.max_life, 3);
  EXPECT_THAT(chest.generators_chip, ElementsAre(165835097u, Configs::ID("@m3/chips/chest")));
  // Packing only has to turn "m3/bombs:chest" into some number other than 0. Whether the function
  // exists is a question for FindMissingFunctions, which needs the script modules.
  EXPECT_NE(chest.bomb_script.fn, 0u);
}

TEST_F(Pack, NamesTheLineOfEveryMistake) {
  EXPECT_THAT(Of(R"({
    "@a": {"class": "M3ConfChip", "max_lif": 3},
    "@b": {"class": "M3ConfChip", "max_life": "many"},
    "@c": {"class": "M3ConfChip", "generators_chip": ["@nobody"]},
    "@d": {"like": "@d"},
    "@e": {"class": "M3ConfChips"},
    "@f": {"class": "M3ConfBooster", "_name": "Молоток"},
    "@g": {"class": "ConfGlobalQuestTaskPool", "tasks": [{"_title": "Цель"}]},
    "@h": {"class": "M3ConfBooster", "__name": ["#", "Шаг", "Шаги"]}
  })")
                  .mistakes,
              ElementsAre("configs/chips.json:5: @d: is like itself",
                          "configs/chips.json:2: @a: M3ConfChip has no field max_lif",
                          HasSubstr("chips.json:3: @b: max_life: "),
                          "configs/chips.json:4: @c: generators_chip: no entry @nobody",
                          "configs/chips.json:6: @e: no class M3ConfChips", HasSubstr("no translation of \"Молоток\""),
                          HasSubstr("no translation of \"Цель\""), HasSubstr("no translation of \"Шаг\"")));
  EXPECT_THAT(Of("{\"@a\": {},\n\"@a\": {}").mistakes,
              ElementsAre(HasSubstr("@a: is there twice"), HasSubstr("line 2")));
}

// Only Russian and English are written here, so German and Japanese have to borrow the English
// forms. German has a singular and starts with "{0} move". Japanese has a single form that must
// serve 1 as well as 5, so it gets "{0} moves". Russian keeps its own three forms and starts with
// "{0} ход".
TEST_F(Pack, LendsLanguagesWithOneFormTheEnglishPlural) {
  ASSERT_FALSE(WriteFile(folder / "texts/level.json", R"({"{0} ход": {"ru": ["{0} ход", "{0} хода", "{0} ходов"],
                                                                      "en": ["{0} move", "{0} moves"]}})"));
  const PackedContent packed = Of("{}");
  // The first pair has to spell out its type: the list takes its element type from it, and the
  // bare braces after it are converted to that type.
  for (const auto& [language, first] : {std::pair("de", "{0} move"), {"ja", "{0} moves"}, {"ru", "{0} ход"}}) {
    Configs dictionary;
    // The result of Load isn't looked at, because a dictionary that failed to load has no @i18n
    // record and stops the test at ASSERT_TRUE(texts), before the pointer is used.
    dictionary.Load(
        std::make_unique<MemoryStream>(packed.files.at(std::string("ext_config/dict.") + language + ".bytes")));
    const auto* texts = dictionary.Find<ConfI18NDict>(std::string("@i18n/") + language);
    ASSERT_TRUE(texts);
    EXPECT_EQ(texts->msgs.at(0).plurals.at(0), first);
  }
}

// These two words are a well-known pair with the same CRC-32. Other words would have different
// keys and the test would check nothing, so keep the pair if the texts change. The clash is
// reported once, not once for each of the two.
TEST_F(Pack, RefusesTextsThatTheGameCannotTellApart) {
  ASSERT_FALSE(WriteFile(folder / "texts/level.json", R"({"plumless": {"en": "a"}, "buckeroo": {"en": "b"}})"));
  EXPECT_THAT(Of("{}").mistakes, ElementsAre(HasSubstr("has the key of \"")));
}

// The sources may write ё or е, and the packed Russian has е throughout, capitals included: "Ёлка"
// becomes "Елка" and "{0} счёта" becomes "{0} счета". The first text has no Russian entry, so it
// stands for its own translation and is respelled all the same.
TEST_F(Pack, SpellsRussianInOneWay) {
  ASSERT_FALSE(WriteFile(folder / "texts/level.json", R"({"Ёлка": {"en": "A tree"}, "{0} счёт": {
      "ru": ["{0} счёт", "{0} счёта", "{0} счетов"], "en": ["{0} bill", "{0} bills"]}})"));
  Configs dictionary;
  // The packed content is a temporary, but it lives until the end of the whole statement, so its
  // bytes are still there while Load reads them.
  dictionary.Load(std::make_unique<MemoryStream>(Of("{}").files.at("ext_config/dict.ru.bytes")));
  std::set<std::string> shown;
  // Collects the single translation and the plural forms of every text without asking which of
  // them it uses. The unused part of an entry is where the empty string in the expected set comes
  // from.
  for (const ConfI18NMsg& text : dictionary.Get<ConfI18NDict>("@i18n/ru").msgs) {
    shown.insert(text.translation);
    shown.insert(text.plurals.begin(), text.plurals.end());
  }
  EXPECT_THAT(shown, UnorderedElementsAre("", "Елка", "{0} счет", "{0} счета", "{0} счетов"));
}

// A file under translations/de maps a source text straight to its German one, without the language
// keys of texts/. "Спать" is in no file of texts and is reported with its line, yet it doesn't
// spoil the rest: the dictionary is still packed and has "Spielen" for "Играть".
TEST_F(Pack, TakesFurtherLanguagesFromFilesOfTheirOwn) {
  ASSERT_FALSE(WriteFile(folder / "texts/level.json", R"({"Играть": {"en": "Play"}})"));
  ASSERT_FALSE(WriteFile(folder / "translations/de/level.json", R"({"Играть": "Spielen", "Спать": "Schlafen"})"));
  const PackedContent packed = Of("{}");
  EXPECT_THAT(packed.mistakes, ElementsAre(HasSubstr("level.json:1: Спать: translates no text")));
  Configs dictionary;
  dictionary.Load(std::make_unique<MemoryStream>(packed.files.at("ext_config/dict.de.bytes")));
  EXPECT_EQ(dictionary.Get<ConfI18NDict>("@i18n/de").msgs.at(0).translation, "Spielen");
}

// Follows one bundle, fair, through four runs: packed with the files, packed for the content
// server, with a file out of place, and without a rule. The runs share the folder, so their order
// counts.
TEST_F(Pack, MakesAssetBundlesAndListsWhatTheyHold) {
  // Being a lambda, it is left by a failed ASSERT_FALSE without ending the test, which then goes
  // on without that file.
  const auto write = [this](const std::string& name, std::string_view text) {
    ASSERT_FALSE(WriteFile(folder / "bundles/fair" / name, text));
  };
  write("layouts/fair/tent.json", "{}");
  // This file becomes no asset under its own name. Its key gives a further asset, so "stalls/red"
  // is listed as fair/stalls/red beside fair/tent from tent.json.
  write("layouts/fair/variants.json", R"({"stalls/red": {"layout": "fair/stall"}})");
  write("art/fair/tent.svg", "<svg/>");
  write("atlases/ui_fair.json", "[]");
  const char* rules =
      R"({"@global/asset_bundles": {"class": "ConfAssetBundles", "bundle_rules": [{"asset_bundle": "fair"}]}})";
  const PackedContent packed = Of(rules);
  EXPECT_THAT(packed.mistakes, ElementsAre());
  // Package::Read is given a path, so the packed bytes have to go back to disk first. They land
  // beside bundles/ and not in it, so the later runs don't take them for a source.
  ASSERT_FALSE(WriteFile(folder / "fair", packed.files.at("bundles/standalone/fair.engine3d")));
  EXPECT_EQ(Package::Read(folder / "fair")->Get("layouts/fair/tent.json"), "{}");
  ConfAssetsByBundleDistribution mapping;
  MemoryStream bytes(packed.files.at("bundles/standalone/sys_info/asset_bundle_mapping.bytes"));
  // The mapping is one bare record rather than a bundle of entries, so it is read with MetaData
  // and not through Configs.
  ASSERT_EQ(MetaData::Load(mapping, AutogenBundle::createById, bytes), MetaIoError::NONE);
  EXPECT_THAT(mapping.bundles.at(0).assets, ElementsAre("fair/stalls/red", "fair/tent"));
  // Atlases come from two places: the drawing art/fair/tent.svg gives fair/tent, and
  // atlases/ui_fair.json gives ui_fair.
  EXPECT_THAT(mapping.bundles.at(0).atlas_filenames, ElementsAre("fair/tent", "ui_fair"));
  // The same sources, now with on_demand in the rule. The bundle has to move from files to
  // on_demand, not appear in both.
  const PackedContent apart = Of(R"({"@global/asset_bundles": {
    "class": "ConfAssetBundles", "bundle_rules": [{"asset_bundle": "fair", "on_demand": true}]}})");
  EXPECT_TRUE(apart.on_demand.contains("bundles/standalone/fair.engine3d"));
  EXPECT_FALSE(apart.files.contains("bundles/standalone/fair.engine3d")) << "it would hide the content server's";
  // Written only now, because from here on a run with a rule for fair reports it: it lies directly
  // in the bundle and not in a folder such as layouts, art or atlases.
  write("loose.json", "{}");
  EXPECT_THAT(Of(rules).mistakes,
              ElementsAre(HasSubstr("content/bundles/fair/loose.json lies in no folder of a kind")));
  // loose.json is still there, but the missing rule is the only mistake expected. A bundle without
  // a rule is therefore not searched for files out of place.
  EXPECT_THAT(Of(R"({"@global/asset_bundles": {"class": "ConfAssetBundles"}})").mistakes,
              ElementsAre(HasSubstr("has no rule for content/bundles/fair")));
}

// The drawing has three rows of three places, and # leaves one out, which makes 8 cells. They are
// numbered row by row without a gap for the hole: 0 is r+, 1 the dot at the end of the first row,
// 2 is X3, 4 is g'2 and 5 is c~. A number behind a sign is a health, of the box in X3 and of the
// ice in g'2.
TEST_F(Pack, ReadsDrawnLevels) {
  Configs configs;
  Open(configs, Of(R"({"@m3/levels/1": {"class": "M3ConfLevel", "fields": [{
    "board": ["r+  #  .",
              "X3  b  g'2",
              "c~  y  ."],
    "belts": [[[0, 1], [1, 1], [1, 2], [0, 2]]],
    "pipes": [{"from": [0, 2], "to": [2, 1]}]
  }]}})"));
  const M3ConfLevelField& field = configs.Get<M3ConfLevel>("@m3/levels/1").fields.at(0);
  // Has to stop the test when it fails, since the lines below index cells without a check.
  ASSERT_EQ(field.cells.size(), 8u);
  EXPECT_EQ(field.width, 3);
  EXPECT_EQ(field.zones.at(0).height, 3);
  EXPECT_EQ(field.cells[0].spawner, 1u);
  EXPECT_EQ(field.cells[2].chip, M3Chips::box);
  EXPECT_EQ(field.cells[2].chip_health, 3u);
  EXPECT_EQ(field.cells[2].chip_belt_next.x, 1);
  EXPECT_EQ(field.cells[4].chip_layer0, M3ChipsLayered::ice);
  EXPECT_EQ(field.cells[4].chip_layer0_health, 2u);
  EXPECT_EQ(field.cells[5].chip_mat, M3Mats::carpet);
  // The belt is a ring. Cell 5 lies at 0, 2, the last place in the list, so its next one is the
  // first, 0, 1. The y of 1 also shows that the belt keeps positions on the field and not steps,
  // which would give -1 here.
  EXPECT_EQ(field.cells[5].chip_belt_next.y, 1);
  // One pipe becomes two portals, one for each end. The first is linked to the other end at 2, 1,
  // hence the x of 2.
  ASSERT_EQ(field.portals.size(), 2u);
  EXPECT_EQ(field.portals[0].link.at(0).pos.x, 2);
}

// The legend gives this level a sign of its own, and L2 takes a health like the built-in signs.
// The thread runs down from 0, 0 to 0, 1 and then right to 1, 1, so it lays a bobbin on cell 0, a
// turn on cell 2 and a line on cell 3. The lyre on cell 1 isn't on its way and stays.
TEST_F(Pack, ReadsLegendsAndThreads) {
  Configs configs;
  Open(configs, Of(R"({"@m3/levels/1": {"class": "M3ConfLevel", "legend": {"L": {"chip": "lyre"}}, "fields": [{
    "board": ["-  L2",
              "-  -"],
    "threads": [[[0, 0], [0, 1], [1, 1]]]
  }]}})"));
  const auto& cells = configs.Get<M3ConfLevel>("@m3/levels/1").fields.at(0).cells;
  ASSERT_EQ(cells.size(), 4u);
  EXPECT_EQ(cells[0].chip, M3Chips::bobbin);
  EXPECT_EQ(cells[1].chip, M3Chips::lyre);
  EXPECT_EQ(cells[1].chip_health, 2u);
  // Either turn will do: the test fixes that the corner is a turn, not to which side it is named.
  EXPECT_THAT(cells[2].chip, testing::AnyOf(M3Chips::bobbin_turn_l, M3Chips::bobbin_turn_r));
  EXPECT_EQ(cells[3].chip, M3Chips::bobbin_line);
}

// These entries are spelled correctly and still can't work. A chance of 0 counts as no entry, so
// @pool has no task to draw and @box no reward. Days have to rise strictly, so 5 after 5 is
// refused. Task 2 stands twice, once without a kind, which is why it also asks for a pool. @other
// names no sequence at all, and that counts as another one than @chain.
TEST_F(Pack, RefusesQuestsAlbumsAndGiftsThatCantWork) {
  PackedContent packed = Of(R"({
    "@coin": {"class": "ProtoItem"},
    "@tasks": {"class": "ConfGlobalQuest", "quest_sequence": "@chain", "tasks": [
      {"id": 1, "kind": "M3WinLevel"}, {"id": 2, "kind": "M3KillChip", "amount": 1, "args": ["@coin"]}, {"id": 2}
    ]},
    "@other": {"class": "ConfGlobalQuest", "tasks": [{"kind": "M3WinLevel", "amount": 1}]},
    "@chain": {"class": "ConfGlobalQuestSequence", "quests": ["@other"]},
    "@pool": {"class": "ConfGlobalQuestTaskPool", "tasks": [{"id": 1, "p": 0, "kind": "M3WinLevel", "amount": 1}]},
    "@albums": {"class": "ConfCollections", "all": ["@album", "@album"]},
    "@album": {"class": "ConfCollectionGroup", "collections": [{"cards": ["@card"]}]},
    "@card": {"class": "ConfCollectionItem"},
    "@box": {"class": "ProtoMysteryBox", "reward": {"one_of": [{"proto_id": "@coin", "p": 0}]}},
    "@days": {"class": "ConfDailyRewards", "monthly_rewards": {"milestones": [{"day": 5}, {"day": 5}]}},
    "@return": {"class": "ConfAbsenceRewards", "rewards": [{"id": "a", "reward": [{"proto_id": "@coin", "amount": 0}]}]}
  })");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  // EndsWith passes over the file and line in front, so these entries can be moved without
  // touching the list.
  for (const char* const mistake :
       {"@tasks: task 1 needs an amount", "@tasks: task 2 counts @coin, which is no chip",
        "@tasks: task 2 needs a pool to be drawn from", "@tasks: tasks has 2 twice",
        "@chain: has @other, which names another quest_sequence", "@pool: needs a task that can be drawn",
        "@albums: all has @album twice", "@card: needs the type gold or silver, since @album has it",
        "@card: needs decor or clothes_item, since @album has it", "@box: needs reward",
        "@days: monthly_rewards.milestones has 5 after 5", "@days: needs a day_stock for its milestones",
        "@return: gives 0 of an item in rewards[0].reward"})
    EXPECT_THAT(packed.mistakes, testing::Contains(testing::EndsWith(mistake)));
}

// The limits are crossed by small numbers: @round has 1 level and @kid a milestone at 2, @steps
// has 1 step and @train a checkpoint at 2, @long has 10 levels where 9 fit. @stars plays @main,
// which @levels names as the story's sequence. @long names no lives_currency and neither does
// @main, so the two count as sharing one.
TEST_F(Pack, RefusesMiniEventsThatCantBeWon) {
  PackedContent packed = Of(R"({
    "@main": {"class": "ProtoLevelSequence", "levels": [{}]},
    "@levels": {"class": "ProtoM3LevelsSpec", "main_sequence": "@main"},
    "@round": {"class": "ProtoLevelSequence", "levels": [{}], "cycle_through_levels": true, "lives_currency": "MESA_FK_LIFE"},
    "@long": {"class": "ProtoLevelSequence", "levels": [{}, {}, {}, {}, {}, {}, {}, {}, {}, {}]},
    "@gift": {"class": "ProtoItem"},
    "@jigsaw": {"class": "ConfMesaJigsaw", "gameplay": {"class": "ConfMesaGameplayAdvent"}},
    "@kid": {
      "class": "ConfMesaFosterKid", "duration": 1, "gameplay": {"class": "ConfMesaGameplayM3Sequence", "level_sequence": "@round"},
      "avatars_by_progress": [{"progress": 1}, {"progress": 0}], "milestones": [{"progress": 2}, {"progress": 2}]
    },
    "@bird": {"class": "ConfMesaNestling", "gameplay": {"class": "ConfMesaGameplayM3Sequence", "level_sequence": "@long"}},
    "@stars": {
      "class": "ConfMesaHoroscope", "milestones": [{"progress": 1}],
      "gameplay": {"class": "ConfMesaGameplayM3Accumulation", "level_sequences": [{"id": "@main"}], "disposable_levels": [0]}
    },
    "@steps": {"class": "ConfMesaM3CheckpointsRewards", "rewards": [{}]},
    "@train": {
      "class": "ConfMesaSerial",
      "gameplay": {"class": "ConfMesaGameplayM3Checkpoints", "level_rewards": "@steps", "checkpoints": [2]}
    },
    "@calendar": {
      "class": "ConfMesaAdvent", "duration": 86400, "gameplay": {"class": "ConfMesaGameplayAdvent", "shop_items": [{}, {}]}
    },
    "@all": {"class": "ConfMesaList", "list": ["@kid", "@kid"]}
  })");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  for (const char* const mistake :
       {"@jigsaw: needs duration", "@jigsaw: needs milestones",
        "@jigsaw: needs ConfMesaGameplayM3WinStreak as gameplay", "@kid: milestones has 2 after 2",
        "@kid: has milestones beyond the end of @round", "@kid: avatars_by_progress has 0 after 1",
        "@round: has cycle_through_levels, and @kid is won at the end", "@long: has 10 levels, and there is room for 9",
        "@long: needs a lives_currency of its own, and has the story's",
        "@stars: needs levels of its own, and has the story's",
        "@stars: has level 0 in gameplay.disposable_levels, and the first is 1",
        "@stars: needs gameplay.level_rewards or gameplay.final_rewards", "@train: has 1 steps, and a checkpoint at 2",
        "@calendar: has a duration that ends before its last gift can be bought", "@calendar: needs ui",
        "@all: list has @kid twice"})
    EXPECT_THAT(packed.mistakes, testing::Contains(testing::EndsWith(mistake)));
}

// @money has an explicit id because the name MONEY in collection_currency has to lead to this
// record; without it the mistake couldn't name @money. @garden starts with 2 pots, may have 4 and
// has a price only for the third, so pot 4 lacks one. Some mistakes need two events side by side:
// @garden has the gvnt_type of @markers, and @other_garden its currency.
TEST_F(Pack, RefusesLiveEventsThatCantBeWon) {
  PackedContent packed = Of(R"({
    "@coin": {"class": "ProtoItem"}, "@money": {"class": "ProtoItem", "id": 140136229},
    "@all": {"class": "ConfGvnt", "individual": ["@markers"], "demo_gvnts": [{"gvnt_id": 1}, {"gvnt_id": 1}]},
    "@markers": {"class": "ConfGvntCollectingCurrency", "gvnt_type": "Halloween", "rewards": "@cards", "collection_currency": "MONEY"},
    "@cards": {
      "class": "ConfGvntDecorShop", "gvnt_progress_class_name": "GvntProgressDecorShop",
      "shop_cards": [{"decor_id": "@coin"}, {"decor_id": "@coin"}], "milestones": [{"progress_required": 0}]
    },
    "@garden": {
      "class": "ConfGvntGrowingPlants", "gvnt_type": "Halloween", "rewards": "@empty", "is_individual": true, "start_planted_pots": 2,
      "max_pots": 4, "pot_money_costs": [{"n": 3}],
      "pot_stages": [{"status": "Empty", "next": "Planted"}, {"status": "Planted", "next": "Flower"}, {"status": "Flower", "next": "Flower"}]
    },
    "@empty": {"class": "ConfGvntDecorShop", "gvnt_progress_class_name": "GvntProgressCurrency"},
    "@other_garden": {"class": "ConfGvntGrowingPlants", "gvnt_type": "FlowerFest", "rewards": "@empty", "plant_resource": "MONEY"},
    "@board": {
      "class": "ConfGvntGeoSociety", "gvnt_type": "Pirate21", "rewards": "@steps", "special_rewards": "@unknown", "ui_actions": "@windows",
      "quest_task_slots": [{"index": 1, "quest_id": "@quest", "task_id": 2}, {"index": 1}]
    },
    "@quest": {"class": "ConfGlobalQuest", "tasks": [{"id": 1}]},
    "@steps": {"class": "ConfGvntDecorShop", "gvnt_progress_class_name": "GvntProgressExchange", "exchange_sequence": [{}]},
    "@unknown": {"class": "ConfGvntDecorShop", "gvnt_progress_class_name": "GvntProgressExchange"},
    "@windows": {"class": "ConfGvntUIActions", "special_shop": {"ui_class": "UIGvntQuestTasksSpecialShop"}},
    "@ladder": {"class": "ConfGvntM3ExtraReward", "rewards": [{}, {"min_win_streaks": 2}]},
    "@place": {"class": "ConfGvntWithLocation"}
  })");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  for (const char* const mistake :
       {"@all: demo_gvnts has 1 twice",
        "@all: has no duration for demo event 1",
        "@markers: needs is_individual, since @all lists it",
        "@markers: needs a ProtoGvntCurrency as its currency, in place of @money",
        "@other_garden: has the currency of @markers",
        "@cards: has another currency than @markers gives",
        "@cards: shop_cards has @coin twice",
        "@cards: needs milestones[0].progress_required",
        "@garden: has the gvnt_type of @markers, and would never come",
        "@garden: needs duration",
        "@garden: has no price for pot 4",
        "@garden: has no Bud",
        "@garden: has pot_stages that don't lead from Empty to Flower and on",
        "@empty: needs milestones",
        "@board: quest_task_slots has 1 twice",
        "@board: has no task 2 for slot 1",
        "@steps: needs currency",
        "@steps: needs a price in the currency of @board for exchange_sequence[0]",
        "@unknown: has no progress for @board in gvnt_progress_class_name",
        "@unknown: needs GvntSpecialProgressExchange as gvnt_progress_class_name for UIGvntQuestTasksSpecialShop",
        "@ladder: never gives rewards[1]",
        "@place: needs a location_root among its ui_paths"})
    EXPECT_THAT(packed.mistakes, testing::Contains(testing::EndsWith(mistake)));
}

// Cells count from 0, so 4 is already outside of a field of 4. Two leaves give @tree, which
// allowed_items lacks, and no rule results in @fish, so @goals asks for something that can't be
// had. In @pile the slots at x 1 and 2 differ and still clash at 2, 0: a tile takes up more than
// one step of x. @goals serves both the merge field and the mahjong game and collects mistakes
// from both.
TEST_F(Pack, RefusesFieldsOfEventsThatCantBePlayed) {
  PackedContent packed = Of(R"({
    "@leaf": {"class": "ProtoMergeItem"}, "@tree": {"class": "ProtoMergeItem"}, "@fish": {"class": "ProtoMergeItem", "group": 1},
    "@box": {"class": "ProtoMysteryBox", "reward": {"all": [{"proto_id": "@leaf"}]}}, "@other_box": {"class": "ProtoMysteryBox"},
    "@field": {
      "class": "ConfMergeField", "tag": "GvntEaster21", "cells_amount": 4, "use_bin": true, "allowed_mystery_boxes": ["@box"], "allowed_items": ["@leaf"],
      "default_items": [{"cell_index": 4}, {"cell_index": 4}],
      "merge_rules": [
        {"item1": "@leaf", "item2": "@leaf", "result_item": "@tree"}, {"item1": "@tree", "item2": "@tree", "result_item": "@leaf"},
        {"item1": "@leaf", "item2": "@fish", "result_item": "@tree"}
      ]
    },
    "@merge": {"class": "ConfGvntMergeField", "rewards": "@goals", "merge_field": "@field", "m3_rewards": "@levels"},
    "@next_merge": {"class": "ConfGvntMergeField", "merge_field": "@field"},
    "@goals": {"class": "ConfGvntDecorShop", "exchange_sequence": [{"price": [{"proto_id": "@fish"}]}, {}]},
    "@levels": {"class": "ConfGvntM3ExtraReward", "rewards": [{"reward": [{"proto_id": "@other_box"}]}]},
    "@suits": {"class": "ConfMahjong", "common_suits": [{"id": 1}, {"id": 1}]}, "@bonus_suits": {"class": "ConfMahjong"},
    "@pile": {
      "class": "ConfMahjongField", "suits_rate": [0], "tile_bonuses": [3],
      "slots": [{"x": 1}, {"x": 2, "bonus": true}, {"x": 4, "box": true}]
    },
    "@pairs": {"class": "ConfMahjongField", "slots": [{"bonus": true}, {"x": 2, "bonus": true}], "suits_rate": [1, -1]},
    "@main": {"class": "ConfMahjongFieldSequence", "tag": "MahjongBoatClub22", "levels": [{"id": "@pile"}]},
    "@again": {"class": "ConfMahjongFieldSequence", "tag": "MahjongBoatClub22"},
    "@mahjong": {"class": "ConfGvntMahjongGame", "rewards": "@goals", "main_levels": "@main", "bonus_levels": "@again"}
  })");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  for (const char* const mistake : {"@field: default_items has 4 twice",
                                    "@field: has a default item on cell 4 of 4",
                                    "@field: needs bin_spec for its bin",
                                    "@field: merges @leaf with @fish, which is of another group",
                                    "@field: gives @tree, which isn't among its allowed_items",
                                    "@next_merge: has the tag GvntEaster21 of @merge",
                                    "@goals: wants @fish, which never comes onto @field",
                                    "@goals: has an exchange without a price",
                                    "@levels: gives @other_box, which @field never opens",
                                    "@suits: common_suits has 1 twice",
                                    "@suits: needs a prefab for suit 1",
                                    "@bonus_suits: needs an ordinary suit",
                                    "@pile: needs two ordinary tiles in slots",
                                    "@pile: has a bonus tile without a partner",
                                    "@pile: has a box without tile_boxes",
                                    "@pile: needs suits_rate above 0",
                                    "@pile: has two tiles at 2, 0 of layer 0",
                                    "@pairs: has a number below 0 in suits_rate",
                                    "@pairs: has a pair of bonus tiles without tile_bonuses",
                                    "@main: has no tile_rewards[3] for @pile",
                                    "@again: has the tag of @main",
                                    "@goals: needs currency",
                                    "@mahjong: has fewer levels with a reward than @goals has rewards"})
    EXPECT_THAT(packed.mistakes, testing::Contains(testing::EndsWith(mistake)));
}

// @track is shared by three seasons, so its own mistakes stand under its name and those of a
// season under the season's. With 2 regular rewards it needs 2 or 3 vip ones and has 1. A price
// with amount 0 counts as none. @spring hands out @star while its rewards cost @medal, so nobody
// could pay for them.
TEST_F(Pack, RefusesSeasonsThatPayWithoutEndOrNever) {
  PackedContent packed = Of(R"({
    "@medal": {"class": "ProtoItem"}, "@star": {"class": "ProtoItem"},
    "@track": {
      "class": "ProtoBattlePassPartRewards",
      "regular": [{}, {"price": {"proto_id": "@medal", "amount": 0}, "reopen": true}], "vip": [{}]
    },
    "@levels": {"class": "ProtoBattlePassPartMedalsForLevels", "currency": "@star"},
    "@spring": {"class": "ProtoBattlePass", "parts": ["@track", "@levels"]},
    "@summer": {"class": "ProtoBattlePass", "parts": ["@track"], "is_individual": true, "min_duration": 0},
    "@autumn": {"class": "ProtoBattlePass", "parts": ["@track", "@track"]},
    "@seasons": {
      "class": "ConfSeasons", "individual": ["@spring", "@summer", "@summer"],
      "demo_battle_pass": [{"battle_pass_id": 1}, {"battle_pass_id": 1}]
    }
  })");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  for (const char* const mistake :
       {"@track: has 1 vip rewards, and needs 2 or 3", "@track: needs regular[1].price",
        "@track: has a reward that reopens, and is no chest behind the others",
        "@spring: gives other medals than its rewards cost", "@spring: needs is_individual, since @seasons lists it",
        "@summer: needs duration", "@summer: needs a part that gives medals",
        "@autumn: has more than one ProtoBattlePassPartRewards among its parts",
        "@seasons: individual has @summer twice", "@seasons: demo_battle_pass has 1 twice"})
    EXPECT_THAT(packed.mistakes, testing::Contains(testing::EndsWith(mistake)));
}

// Mistakes arise between records as much as within them. "free" is sold twice with amounts 1 and
// 2, where the 1 is the default. "heap" gives @coins and still needs coins, because the name alone
// doesn't make a record the game's coin. @treasury has 2 steps and a counter that ends at 1.
// @gifts has one step with two limits: one lacks its max, and the other isn't in @limits.
TEST_F(Pack, RefusesSalesThatPayForNothingOrNeverEnd) {
  PackedContent packed = Of(R"({
    "@coins": {"class": "ProtoItem"},
    "@table": {"class": "ConfBillingTable", "groups": [
      {"id": "BankPacks", "items": [
        {"id": "free", "reward": [{"proto_id": "@coins"}]}, {"id": "empty", "usd_price": 2, "usual_usd_price": 1}
      ]},
      {"id": "BankPacks", "items": [{"id": "free", "usd_price": 1, "reward": [{"proto_id": "@coins", "amount": 2}]}]},
      {"id": "BankCoinsOffers", "items": [{"id": "heap", "usd_price": 1, "reward": [{"proto_id": "@coins"}]}]},
      {"id": "SpecialOfferBlackFriday21", "items": [{"id": "step", "reward": [{"proto_id": "@coins"}]}]}
    ]},
    "ext_config/all_sku_list.bytes": {"class": "ConfSKUList", "skus": ["free", "empty"]},
    "@mapping": {"class": "ConfBillingMapping", "mapping": [{"currency_code": "USD"}, {"currency_code": "USD"}]},
    "@bank": {"class": "ConfUIBankWidgets", "offers_to_payer": [{"type": "Sofa", "offer": "@box"}]},
    "@dresses": {"class": "ConfShopClothing", "items": [{"item": {"proto_id": "@coins"}}]},

    "@limits": {"class": "ConfLimits", "items": [
      {"id": "special_offer_treasury_reward_counter", "max": 1, "ttl": 60}, {"id": "spec_offer_3_steps_good1"}
    ]},
    "@box": {"class": "ConfSpecialOfferGoldenBox", "pack_ref": {"explicit_sku": "box"}, "unlock": 2, "points_max": 1},
    "@ladder": {
      "class": "ConfSpecialOfferBlackFriday21", "panel_icon": "ladder", "pack_refs": [{"group_id": "SpecialOfferBlackFriday21"}]
    },
    "@treasury": {
      "class": "ConfSpecialOfferTreasury", "rewards": [{}, {"free": [{"proto_id": "@coins"}]}],
      "reward_counter_limits": "special_offer_treasury_reward_counter"
    },
    "@gifts": {
      "class": "ConfSpecialOfferForYouGiftsForPay", "packs_ref": [{"group_id": "BankPacks", "index": 7}],
      "limits": ["spec_offer_3_steps_good1", "none"]
    },
    "@parcel": {"class": "ProtoBoosterBox"},
    "@steps": {"class": "ConfSpecialOfferForYouThreeSteps", "good1": {"item": {"proto_id": "@parcel"}}},
    "@melting": {"class": "ConfSpecialOfferForYouDecreasingBonus", "grade2refs": [{}]},
    "@surprise": {"class": "ConfSpecialOffersSurpriseBox", "offer": "@ladder"},
    "@plan": {
      "class": "ConfSpecialOffersPlan", "enabled_offers": ["@box", "@box", "@treasury"], "surprise_boxes": ["@surprise"]
    },
    "@personal": {"class": "ConfSpecialOfferPlanForYou", "offers": [
      {"rfm": "Whale", "offers": [{"offer": "@gifts", "offer_pay": "@gifts", "offer_ignore": "@melting"}]}
    ]}
  })");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  for (const char* const mistake :
       {"@table: groups has BankPacks twice",
        "@table: has free twice, with different goods",
        "@table: needs a price of free",
        "@table: needs goods in empty",
        "@table: needs coins in heap",
        "@table: has usual_usd_price below usd_price for empty",
        "@table: sells step, which ext_config/all_sku_list.bytes lacks",
        "@mapping: mapping has USD twice",
        "@bank: needs a widget of the type Sofa",
        "@dresses: sells @coins, which is no dress",
        "@box: sells box, which no billing table has",
        "@ladder: needs a window for its panel_icon",
        "@box: needs points_stock",
        "@box: has unlock above points_max",
        "@box: needs duration",
        "@treasury: has 2 steps, and special_offer_treasury_reward_counter counts to 1",
        "@treasury: runs longer than its counter special_offer_treasury_reward_counter",
        "@treasury: needs steps that are either free or sold",
        "@gifts: sells BankPacks 7, which no billing table has",
        "@gifts: has 1 steps and 2 limits",
        "@gifts: needs a limit that is reached with 1, and lasts as long, in place of spec_offer_3_steps_good1",
        "@gifts: needs a limit that is reached with 1, and lasts as long, in place of none",
        "@steps: sells a box that nobody opens",
        "@steps: is named by no record, so that no player will meet it",
        "@surprise: needs its offer among enabled_offers of @plan",
        "@plan: enabled_offers has @box twice",
        "@personal: has no step for @melting, which follows @gifts",
        "@gifts: needs duration"})
    EXPECT_THAT(packed.mistakes, testing::Contains(testing::EndsWith(mistake)));
  // "step" has no usd_price either, just like "free", but it belongs to the group of the @ladder
  // offer, where a step without a price is allowed. A rule that asked for prices everywhere would
  // be caught here.
  EXPECT_THAT(packed.mistakes, testing::Not(testing::Contains(HasSubstr("price of step"))));
}

// "AAC" goes from A to C and leaves out B. "fare" is one letter away from the bundle "fair", and
// no rule has it, so it couldn't be loaded.
TEST_F(Pack, RefusesSettingsThatContradictThemselves) {
  PackedContent packed = Of(R"({
    "@bundles": {"class": "ConfAssetBundles", "bundle_rules": [{"asset_bundle": "fair"}, {"asset_bundle": "fair"}]},
    "@test": {"class": "ConfABTest", "grouping_pattern": "AAC"},
    "@reminders": {"class": "ConfNotifications"},
    "@hotfix": {"class": "ConfDLCHotfix", "require_for_everyone": ["fair", "fare"]},
    "@haptics": {"class": "ConfHaptics", "version": "2.0"}
  })");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  for (const char* const mistake :
       {"@bundles: bundle_rules has fair twice", "@test: has a grouping_pattern that leaves out letters",
        "@reminders: needs allowed_hours", "@haptics: needs tutorial_stock",
        "@hotfix: needs the bundle fare, for which there is no rule"})
    EXPECT_THAT(packed.mistakes, testing::Contains(testing::EndsWith(mistake)));
}

TEST_F(Pack, RefusesWhatTheGameCantWorkWith) {
  PackedContent packed = Of(R"({
    "@m3/chips/red": {"class": "M3ConfChip"},
    "@m3/levels/1": {"class": "M3ConfLevel", "fields": [{
      "board": ["r  -  .  r"], "pipes": [{"from": [0, 0], "to": [1, 0]}]
    }]},
    "@a": {"class": "ConfGlobalFeatureList", "features": [{"feature": "TCF"}, {"feature": "TCF"}]},
    "@b": {"class": "ProtoStoryChapter"},
    "@c": {"class": "ProtoStory", "sections": [{}]},
    "@d": {"class": "ConfRainbowRush", "participation_reward": [{"amount": -1}]},
    "@e": {"class": "ConfStoryPicker", "default_story": "@b"},
    "@f": {"class": "M3ConfChip", "spawn_chip_specs": [{"block": "red"}]}})");
  EXPECT_THAT(packed.mistakes, ElementsAre());
  RefuseMistakes(packed);
  using testing::Contains;
  for (const char* const mistake :
       {"configs/chips.json:3: @m3/levels/1: has no record for its piece exit",
        "configs/chips.json:6: @a: features has TCF twice", "configs/chips.json:7: @b: needs one entry point",
        "configs/chips.json:8: @c: needs m3_spec", "configs/chips.json:9: @d: needs participation_reward[0].proto_id",
        "configs/chips.json:10: @e: names @b in default_story, which is no ProtoStory",
        "configs/chips.json:11: @f: has a piece without a life in spawn_chip_specs, which can't be removed",
        "@limits: is missing, and the game can't live without it"})
    EXPECT_THAT(packed.mistakes, Contains(mistake));
  // The red chip has its record, and @c has a section, so neither may be reported. The first check
  // is for the letters "red" anywhere, so a new mistake that holds them within another word would
  // fail it too.
  EXPECT_THAT(packed.mistakes,
              testing::Not(Contains(testing::AnyOf(HasSubstr("red"), testing::EndsWith("needs sections")))));
}

// The only module, m3/bombs, has the only function, rocket. @a names both correctly and isn't
// listed, @b misspells the function and @c the module. Open passes beforehand, which shows that
// packing lets all three through.
TEST_F(Pack, NamesScriptFunctionsThatAreNotThere) {
  Configs configs;
  Open(configs, Of(R"({
    "@a": {"class": "M3ConfChip", "bomb_script": "m3/bombs:rocket"},
    "@b": {"class": "M3ConfChip", "bomb_script": "m3/bombs:roket"},
    "@c": {"class": "M3ConfChip", "bomb_script": "m3/bomb:rocket"}
  })"));
  // Only the names matter to the search, so the function gets empty braces for the rest.
  vexa::Module bombs("m3/bombs");
  bombs.Function("rocket", {}, {});
  EXPECT_THAT(FindMissingFunctions(configs, {bombs}), ElementsAre(HasSubstr("@b: bomb_script"), HasSubstr("@c: ")));
}

TEST_F(Pack, RefusesLevelsThatCantBePlayedOrWon) {
  // Pairs of a change to a level and a part of the mistake that it must cause, or nullptr where
  // the level has to pass. A change is spliced into an open record, and the loop adds the two last
  // braces. It can therefore close the level itself and begin another record, as the cases with
  // @m3/rules and @m3/chips/bookcase do, if it leaves that one open. The basic board "r+ X" has
  // two cells, 0:0 and 1:0, so x 2 and a barrier of width 3 lie outside, and it holds one box, so
  // a goal of 2 can't be met.
  const std::pair<const char*, const char*> cases[] = {
      {R"("comment": "as it should be")", nullptr},
      {R"("fields": [{"goals": [{"id": "@m3/chips/web", "amount": 1}], "board": ["r+ X"]}]},
          "@m3/rules": {"class": "M3ConfRules", "start_game_script": "m3/fields:begin")",
       nullptr},  // the script may bring them
      {R"("turns_limit": 0)", "needs turns_limit"},
      {R"("turns_limit": -1)", "needs turns_limit"},
      {R"("spawn_chances": [{"spawner_id": 2, "obj": {"chip": "@m3/chips/red"}}])",
       "has a generator without chips at 0:0"},
      {R"("spawn_chances": [], "fields": [{"board": ["X  ."]}])", "fields[0] has cells to fill, and no chips for them"},
      {R"("spawn_chances": [{"obj": {"chip": "@m3/chips/red", "layer0": "@m3/chips/box"}, "chance": 1}])",
       "drops @m3/chips/red, which can't fall"},
      {R"("specifics": [{"type": "SetDirCompass", "sparams": [0, 1, 1]}])", "needs more numbers in SetDirCompass"},
      {R"("specifics": [{"type": "SetSettingsBirds", "sparams": [0, 1, 1, 2, 2, 2, 2, 2]}])",
       "has more numbers in SetSettingsBirds than places"},
      {R"("fields": [{"goals": [{"id": "@m3/chips/box", "amount": 1}], "board": ["r+ Xw0"]}])", "without a life"},
      {R"("legend": {"B": {"chip": "bookcase"}},
           "fields": [{"goals": [{"id": "@m3/chips/box", "amount": 1}], "board": ["r+ X B'  -"]}]},
          "@m3/chips/bookcase": {"class": "M3ConfChip", "width": 2)",
       "a piece of several cells in a layer, which holds one at 2:0"},
      {R"("fields": [{"goals": [{"id": "@m3/chips/box", "amount": 1}], "board": ["r+ X"],
           "portals": [{"type": "entrance", "link": [{"pos": {"x": 1}}]}]}])",
       "a portal that leads nowhere at 0:0"},
      {R"("fields": [{"goals": [{"id": "@m3/chips/box", "amount": 1}], "board": ["r+ X"],
           "portals": [{"type": "entrance", "pos": {"x": 2}}]}])",
       "a portal outside of it at 2:0"},
      {R"("fields": [{"goals": [{"id": "@m3/chips/box", "amount": 1}], "board": ["r+ X"],
           "walls": [{"type": "generic", "pos": {"x": 2}, "side": "RIGHT"}]}])",
       "a wall outside of it at 2:0"},
      {R"("fields": [{"board": ["r+ X"]}])", "fields[0].zones[0] has no goals"},
      {R"("fields": [{"goals": [{"id": "@m3/chips/box", "amount": 2}], "board": ["r+ X"]}])",
       "fields[0] asks for 2 of @m3/chips/box, and 1 can come"},
      {R"("fields": [{"goals": [{"id": 2}, {"type": "REMOVE_TAG", "id": 1, "amount": 1}], "board": ["r+ X"]}])",
       "fields[0] asks for 1 of 1, and 0 can come"},
      {R"("fields": [{"goals": [{"id": "@m3/chips/red", "amount": 9}, {"id": "@m3/chips/red", "amount": 1}],
           "board": ["r+ X"]}])",
       "fields[0] has a goal twice"},
      {R"("fields": [{"goals": [{"id": "@m3/chips/box", "amount": 1}], "board": ["r+ X"],
           "barriers": [{"type": "barrier", "width": 3, "height": 1, "goal_id": "@m3/chips/red"}]}])",
       "a barrier that reaches out of it at 0:0"},
  };
  for (const auto& [change, mistake] : cases) {
    // Level 1 is complete and level 2 is "like" it, so a change has to name only the fields that
    // differ, and these replace the ones taken over. The sequence names both levels. Without a
    // change of its own, level 2 would be the same playable level.
    PackedContent packed = Of(std::string(R"({
      "@m3/chips/red": {"class": "M3ConfChip"},
      "@m3/chips/box": {"class": "M3ConfChip", "is_still": true},
      "@m3/chips/web": {"class": "M3ConfCover"},
      "@m3/portals/entrance": {"class": "M3ConfPortal"},
      "@m3/barrier": {"class": "M3ConfBarrier"},
      "@m3/levels/1": {"class": "M3ConfLevel", "turns_limit": 9, "spawn_chances": [{"obj": {"chip": "@m3/chips/red"}}],
                       "fields": [{"goals": [{"id": "@m3/chips/box", "amount": 1}], "board": ["r+ X"]}]},
      "@m3/sequence": {"class": "ProtoLevelSequence", "levels": [{"level": "@m3/levels/1"}, {"level": "@m3/levels/2"}]},
      "@m3/levels/2": {"like": "@m3/levels/1", )") +
                              change + "}}");
    // Keeps apart a change that is badly written from one that can't be played: a slip in the JSON
    // above ends the whole test here, and the remaining cases don't run.
    ASSERT_THAT(packed.mistakes, ElementsAre());
    RefuseMistakes(packed);
    // This small content lacks much of what a game needs, and RefuseMistakes says so. Only
    // mistakes that mention a level are kept, or the cases with nullptr could never come out
    // empty.
    std::erase_if(packed.mistakes,
                  [](const std::string& text) { return text.find("@m3/levels/") == std::string::npos; });
    // The change is printed with a failure, since the loop gives no other hint at which case it
    // was.
    if (mistake)
      EXPECT_THAT(packed.mistakes, testing::Contains(HasSubstr(mistake))) << change;
    else
      EXPECT_THAT(packed.mistakes, ElementsAre());
  }
}

}  // namespace
}  // namespace game
