/*
 * Checks the way of a link from raw input to its effect. The first tests call the parsers and the
 * action helpers directly with tables of input and expected result. The later ones start a game,
 * feed links through the sources or straight into the builder, and look at the promo code history
 * or just for exceptions.
 */
#include <gmock/gmock.h>

#include <random>

#include "progression/mail/promo_code_manager.h"
#include "services/deeplinks/deeplink_actions.h"
#include "services/deeplinks/deeplink_parser.h"
#include "services/deeplinks/deeplink_retriever.h"
#include "testing/game/played_game.h"
#include "testing/game/test_links.h"

namespace game {
namespace {

using Cases = std::initializer_list<std::pair<std::string, std::string>>;

TEST(Deeplinks, AreTakenOutOfWhatTheirSourcesDeliver) {
  const Harness logged;
  // An empty second value means that the input must be refused. The refusals cover a missing slash
  // after the host, a digit in the scheme, no scheme, a slash that comes only on the next line, a
  // byte that is not UTF-8, and a text of more than 16,384 bytes.
  for (const auto& [text, link] : Cases{{"brellwick:\\/\\/promo\\/A", "brellwick://promo/A"},
                                        {"brellwick://promo", ""},
                                        {"br3llwick://promo/A", ""},
                                        {"://promo/A", ""},
                                        {"a://b\n/c", ""},
                                        {"a://b/\xFF", ""},
                                        {"a://b/" + std::string(20'000, 'c'), ""}})
    EXPECT_EQ(DeeplinkParserRegular().Parse(text), link) << text.substr(0, 40);

  // The rows follow the order of the search: "link" before "af_dp", then the parameter inside an
  // address, then the text as it stands, then the three Android fields put together. A field of
  // the wrong type counts as missing. The last two rows are an array in place of a record, and
  // brackets opened 5,000 deep, which must end in an empty answer and not in a crash.
  for (const auto& [json, link] : Cases{{R"({"link": "a://b/c", "af_dp": "d://e/f"})", "a://b/c"},
                                        {R"({"link": 5, "af_dp": "d:\\/\\/e\\/f"})", "d://e/f"},
                                        {R"({"link": "https://x.test?a=1&af_dp=d%3A%2F%2Fe%2Ff"})", "d://e/f"},
                                        {R"({"link": "https://x.test?a=1"})", "https://x.test?a=1"},
                                        {R"({"link": "no address"})", "no address"},
                                        {R"({"link": "https://x.test?af_dp=%FF"})", ""},
                                        {R"({"scheme": "a", "host": "b", "path": "/c"})", "a://b/c"},
                                        {R"({"scheme": "a", "host": 1, "path": "/c"})", ""},
                                        {R"(["link"])", ""},
                                        {std::string(5000, '['), ""}})
    EXPECT_EQ(DeeplinkParserAppsflyer().Parse(json), link) << json.substr(0, 60);
}

TEST(Deeplinks, HoldAPromoCodeBeforeTheirQuery) {
  for (const auto& [link, code] : Cases{{"brellwick://promo/CAT/?from=mail", "CAT"},
                                        {"brellwick://promo/CAT?from=mail", "CAT"},
                                        {"brellwick://promo/brellwick://promo/CAT", "CAT"},
                                        {"brellwick://promo/?CAT", ""},
                                        {"https://x.test/?to=brellwick://promo/CAT", ""}})
    EXPECT_EQ(DeeplinkActionPromocode::GetPromocodeFromDeeplink(link), code) << link;
}

TEST(Deeplinks, NameAnAnnouncementByItsIdAlone) {
  // ResolveConf looks the id up in the loaded configuration, so even this test of a static method
  // needs a game.
  RunningGame game;
  const std::string id = std::to_string(Configs::ID("@announcements/summer_fair"));
  const std::string path = "https://x.test/action/announcement/";
  // The third link holds the path twice, once partly in capitals, with a doubled slash before the
  // id. The last path has to win, and the extra slash has to go.
  for (const std::string& link : {path + id, path + id + "/", path + "1/ACTION/announcement//" + id})
    EXPECT_NE(DeeplinkActionAnnouncement::ResolveConf(link), nullptr) << link;
  // In turn: no id, a word, something after the id, a minus sign, a number above the 32-bit limit
  // of 4,294,967,295, the id of a configuration of another type, and a link without a scheme.
  for (const std::string& link : {path, path + "fair", path + id + "?a", path + "-" + id, path + "99999999999",
                                  path + std::to_string(Configs::ID("@haptics")), "x.test/action/announcement/" + id})
    EXPECT_EQ(DeeplinkActionAnnouncement::ResolveConf(link), nullptr) << link;
}

TEST(Deeplinks, ComeFromEverySource) {
  RunningGame game;
  // Both sources must be in place before the game gets to its title screen, because the
  // retriever's constructor asks for the launch link.
  game.Set(DeeplinkSources::getDeeplink, [] { return "brellwick://promo/LAUNCH"; });
  game.Set(DeeplinkSources::fetch_deferred_app_link, [](const auto& done) { done("{}", "brellwick://promo/SOCIAL"); });
  ASSERT_TRUE(game.ReachTitleScreen());
  game.root().deeplink_retriever->FetchFacebookDeeplink();
  game.root().Owner().Get<EngineDeeplinks>()->OnDeeplink("brellwick://promo/RUNNING");
  FollowLink("brellwick://promo/ADVERT");
  // This link holds the word "promo" and so builds a promo action, but it lacks the prefix. Its
  // code stays empty, and nothing may appear in the history.
  FollowLink("brellwick://open/?promo=NONE");

  // The second round looks again after a restart, when the launch source is still set: each code
  // must still be there exactly once.
  for (const bool restarts : {false, true}) {
    if (restarts) game.root().RestartGame();
    ASSERT_TRUE(game.ReachTitleScreen());
    const UAPromoCodeManager& manager = *game.root().promo_codes;
    std::vector<std::string> codes;
    for (std::size_t i = 0; i < manager.HistoryGetCount(); ++i) codes.push_back(manager.HistoryGetAt(i).code);
    // The matcher ignores order but allows no extra and no repeated code, which also proves that
    // "NONE" was not taken.
    EXPECT_THAT(codes, testing::UnorderedElementsAre("LAUNCH", "SOCIAL", "RUNNING", "ADVERT"));
  }
}

TEST(Deeplinks, SurviveWhateverIsMadeOfTheirPieces) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  // The zero byte is built by count, because a string made from the literal "\0" would end before
  // it and be empty. The real id lets some of the random links reach an existing announcement.
  const std::string id = std::to_string(Configs::ID("@announcements/summer_fair")), zero(1, '\0');
  const std::vector<std::string> pieces{"brellwick://promo/",
                                        "https://",
                                        "/action/announcement/",
                                        id,
                                        zero,
                                        "://",
                                        "/",
                                        "\\/",
                                        "?",
                                        "&",
                                        "af_dp=",
                                        "%",
                                        "%2F",
                                        "%F",
                                        "#",
                                        "\"",
                                        "\\u",
                                        "\n",
                                        "\xD0",
                                        "../",
                                        "{0}",
                                        "<b>",
                                        "promo"};
  // A fixed seed gives the same texts in every run, so a failure can be repeated.
  std::mt19937 random(7);
  for (int round = 0; round < 3000; ++round) {
    std::string text;
    // Between none and six pieces are joined, so the empty text is tried too.
    for (auto count = random() % 7; count > 0; --count) text += pieces[random() % pieces.size()];
    for (const std::string& link :
         {DeeplinkParserRegular().Parse(text), DeeplinkParserAppsflyer().Parse("{\"link\": \"" + text + "\"}")})
      ASSERT_NO_THROW(DeeplinkActionBuilder::Build(link)->Run()) << text;
  }
}

}  // namespace
}  // namespace game
