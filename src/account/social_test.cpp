/*
 * Plays the social features in a running game, with a scripted SDK in place of the device's and a
 * test gateway in place of the servers. In the Social tests a test sets sdk.answer or prepares the
 * gateway, acts, and then reads the queries, the calls received or the game's state. The SDK
 * answers inside the call, while server and web answers need the game to be stepped. The
 * LoginReward and SocialMock tests start games of their own.
 */
#include <gtest/gtest.h>

#include "account/profile/player_profile.h"
#include "account/profile/ui_edit_player_profile.h"
#include "account/sign_in/ui_sign_in_pick_network.h"
#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network_mock.h"
#include "account/social/social_extensions.h"
#include "account/social/social_player_manager.h"
#include "account/social/social_sdk.h"
#include "account/social/socnet_ids_mapping.h"
#include "account/social/socnet_images_cache.h"
#include "account/social/ui_facebook_login_reward_presentation.h"
#include "assets/web/web_image_cache.h"
#include "engine/drawing/picture.h"
#include "records/net/account_calls.h"
#include "records/net/social_calls.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "shop/ui_money_reward.h"
#include "testing/game/played_game.h"
#include "testing/gateway/identity_service.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

// One `answer` serves logins, token refreshes and graph requests alike, so a test must change it
// between steps that need different replies.
class TestSocialSdk final : public SocialSdk {
 public:
  std::vector<std::string> AppIds() const override { return {}; }
  void SelectApp(std::size_t) override {}
  void Init(std::function<void()> done) override { done(); }
  void LogInWithReadPermissions(const std::vector<std::string>&, Done done) override {
    // A failed or cancelled login leaves the token as it was; it doesn't log out.
    if (answer.error.empty() && !answer.cancelled) token = AccessToken{.user_id = "me"};
    done(answer);
  }
  void LogOut() override { token.reset(); }
  bool IsLoggedIn() const override { return token.has_value(); }
  std::optional<AccessToken> CurrentAccessToken() const override { return token; }
  void RefreshCurrentAccessToken(Done done) override { done(answer); }
  std::string GraphAddress() const override { return Gateway::Url("/graph/"); }
  void GraphGet(const std::string& query, Done done) override {
    queries.push_back(query);
    done(answer);
  }

  Result answer;
  std::optional<AccessToken> token;
  std::vector<std::string> queries;
};

class Social : public testing::Test {
 protected:
  // The social network's library comes to the device once the title screen, which would offer it, has gone.
  Social() { game.Set(SocialSdk::device, &sdk); }

  // Flattens a fetch into one string, the status and then the ids in the order given, as in "ok a
  // b". The callback writes to a local, so it has to come before Fetch returns.
  std::string Fetch(std::vector<std::string> ids) {
    std::string got;
    SocialExtensions::FetchProfilesCached(*game.root().facebook(), ids, [&](RequestStatus status, const auto& persons) {
      got = status == RequestStatus::Success ? "ok" : "failed";
      for (const SocNetPerson& person : persons) got += " " + person.id;
    });
    return got;
  }

  // Declared before the game so that it outlives it: SocialSdk::device points here while the game
  // is torn down.
  TestSocialSdk sdk;
  PlayedGame game{GameState{.knows_everything = true, .with_server = true}};
};

TEST_F(Social, AsksOnlyForUnknownPersonsAndFallsBackOnThoseItHasSeen) {
  // The picture of "a" has the wrong type and "broken" is no record at all. The person must still
  // come through, and the empty id must add nothing.
  sdk.answer.dictionary = Data::Parse(R"({"a": {"id": "a", "picture": 5}, "broken": []})");
  EXPECT_EQ(Fetch({"a", ""}), "ok a");
  sdk.answer.dictionary = Data::Parse(R"({"b": {"id": "b"}})");
  EXPECT_EQ(Fetch({"b", "a", "c&x"}), "ok a b");
  // Both are known by now, so this fetch adds no query and the count below stays at two.
  EXPECT_EQ(Fetch({"b", "a"}), "ok b a");
  ASSERT_EQ(sdk.queries.size(), 2u);
  // "a" is missing because the first fetch brought it. The & within an id is escaped, or it would
  // begin a new parameter, and 144 is Socnet::PreferredAvatarResolution.
  EXPECT_EQ(sdk.queries[1], "?ids=b,c%26x&fields=id,name,first_name,picture.height(144)");

  SocialSdk::device = nullptr;
  game.Restart();
  SocialSdk::device = &sdk;
  sdk.answer = {.error = "down", .cancelled = true};
  // The status tells of the failure, yet "a" is still given because it was saved before the
  // restart. "z" was never seen and is left out.
  EXPECT_EQ(Fetch({"a", "z"}), "failed a");
}

TEST_F(Social, ALoginGivesANameAndAPictureAndALogoutTakesThePicture) {
  PlayerProfile& profile = *game.root().player_profile;
  sdk.answer.dictionary = Data::Parse(R"({"me": {"id": "me", "first_name": "Maximiliane Sophie"}})");
  game.root().facebook()->Login(nullptr);
  // The first name is cut to ten letters, which takes the last "e" and all of "Sophie".
  EXPECT_EQ(profile.name, "Maximilian");
  EXPECT_EQ(profile.avatar, EnumPlayerAvatar::SocialFacebook);
  game.root().FacebookLogout();
  EXPECT_LT(profile.avatar, EnumPlayerAvatar::CharacterRuington);
}

TEST_F(Social, ASecondTapOnTheLoginDoesNotLogOut) {
  UISignInPickNetwork::Show(nullptr, nullptr);
  game.Await<UISignInPickNetwork>();
  // The late reply keeps the first login under way when the second tap comes.
  game.gateway.Next<RPC_TRY_ADD_IDENTITY>(Mishap::Late(2));
  for (int tap = 0; tap < 2; ++tap) {
    game.Tap("save_progress(Clone)/plate_anchor/plate_anim/blue_btn");
    game.Step(1);
  }
  EXPECT_TRUE(game.root().FacebookIsConnected());
}

TEST_F(Social, DownloadsAPictureOnceWhateverItsSignature) {
  int downloads = 0, pictures = 0;
  game.gateway.OnWeb("/face", [&](const HttpRequest&) {
    ++downloads;
    // The body is a real 4 by 4 picture in the cache's own byte form, so that it can be loaded as
    // an image.
    return HttpResponse{.status = 200, .body = CacheableWebImage(std::make_shared<Picture>(4, 4), "").GetBytes()};
  });
  // The first two addresses differ only in hash and ext and share the key ending in "/face?id=5",
  // so the second is served from the cache. The third isn't a web address and gives no picture:
  // one download, two pictures.
  for (const std::string& url :
       {Gateway::Url("/face?hash=1&id=5"), Gateway::Url("/face?id=5&ext=2"), std::string("file:///etc/passwd")}) {
    const auto fetch =
        game.root().socnet_images->RetrieveImageTexture(url, [&](WebTexture got) { pictures += bool(got); });
    // Each fetch must end before the next begins; otherwise the second would find nothing kept and
    // download again.
    ASSERT_TRUE(game.StepUntil([&] { return fetch.IsDone(); }));
  }
  EXPECT_EQ(downloads, 1);
  EXPECT_EQ(pictures, 2);
}

TEST_F(Social, MapsTheIdsOfAFrameInOneCall) {
  game.gateway.Get<IdentityService>().players[3].soc_id = "three";
  std::map<std::uint32_t, std::string> got;
  const auto ask = [&](std::uint32_t id) {
    game.root()
        .facebook_ids->Request(id, [&](std::uint32_t player, const std::string& social) { got[player] = social; })
        .Forget();
  };
  // Ids 1 to 50 fill the batch up to MAX_IN_BATCH. Number 51 finds it full and gets an empty id
  // within the call, before any frame has passed.
  for (std::uint32_t id = 1; id <= 51; ++id) ask(id);
  EXPECT_EQ(got.size(), 1u) << "the one too many is answered at once";
  ASSERT_TRUE(game.StepUntil([&] { return got.size() == 51; }));
  EXPECT_EQ(got[3], "three");
  EXPECT_EQ(game.gateway.Received<RPC_GET_SOC_IDS>().size(), 1u);
  // The id turned away was not looked up, so it isn't cached as having none and can be asked for
  // again.
  EXPECT_FALSE(game.root().facebook_ids->IsCached(51));

  game.ExpectError("RPC_GET_SOC_IDS");
  game.gateway.Next<RPC_GET_SOC_IDS>(Mishap::Refused());
  // A fresh id is needed, since the first 50 would be answered from the cache without a call. The
  // refused call must still lead to a callback, with an empty id.
  ask(60);
  EXPECT_TRUE(game.StepUntil([&] { return got.contains(60); }));
}

TEST_F(Social, TellsHowOtherPlayersAreShownOrThatNobodyKnows) {
  // Player 3 exists without a name and 99 doesn't exist. The expected list therefore has an empty
  // name for 3 and no entry for 99: an answer may be shorter than the request.
  game.gateway.Get<IdentityService>().players = {{3, {}}, {4, {}}};
  game.gateway.Get<IdentityService>().players[4].name = "Marta";
  std::vector<std::string> names;
  // The coroutine reaches `names` through the closure, so `ask` has to live until it ends. "done"
  // marks the end even when no player came, which gives StepUntil something to wait for.
  const auto ask = [&names](auto request) -> Task<void> {
    for (const SocialPlayer& player : co_await request.ToItsEnd()) names.push_back(player.name);
    names.push_back("done");
  };
  ask(SocialPlayerManager::GetSocialPlayers({4, 3, 99})).Forget();
  ASSERT_TRUE(game.StepUntil([&] { return !names.empty(); }));
  EXPECT_EQ(names, (std::vector<std::string>{"Marta", "", "done"}));

  names.clear();
  game.ExpectError("RPC_GET_SOCIAL_PLAYERS");
  game.gateway.Next<RPC_GET_SOCIAL_PLAYERS>(Mishap::Refused());
  ask(SocialPlayerManager::GetSocialPlayers({4})).Forget();
  ASSERT_TRUE(game.StepUntil([&] { return !names.empty(); }));
  EXPECT_EQ(names, std::vector<std::string>{"done"});
}

TEST(LoginReward, IsCountedUpOnTheTitleScreen) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  game.Step(2);
  auto& gifts = game.root().conf->Get<ConfFacebookLoginReward>("@rewards/facebook_login_reward").first_login_reward;
  // Adds a gift that isn't coins behind those configured. The presentation moves coins to the end,
  // so the order of showing differs from the order in this list.
  gifts.emplace_back().proto_id = game.root().conf->ValidID("@m3/boosters/hammer");
  game.root().facebook_login_reward->TryClaimReward();
  // One tap for each gift. Before every tap the coin window must still be absent, since only the
  // tap on the last gift may open it.
  for (const auto& gift : gifts) {
    game.Step(1);
    EXPECT_FALSE(UI::Find<UIMoneyReward>()) << gift.proto_id;
    game.Tap("bank_reward(Clone)/pivot_anchor/pivot_anim/green_btn_anchor/green_btn");
  }
  EXPECT_TRUE(game.StepUntil([] { return UI::Find<UIMoneyReward>() != nullptr; }));
  EXPECT_TRUE(game.IsShown("coins_counter/plate"));
  EXPECT_FALSE(game.IsShown("coins_counter/plate/plus")) << "the bank would lie below the title screen";
  EXPECT_TRUE(game.StepUntil([] { return !UI::Exists<UIFacebookLoginRewardPresentation>(); }));
}

// The reward window opens without waiting for others, so it has to appear while the profile window
// is still open.
TEST(LoginReward, IsShownOverTheWindowThatLedToIt) {
  PlayedGame game({.level = 6, .knows_everything = true});
  game.ComeHome();
  UI::OpenSync<UIEditPlayerProfile>();
  game.root().facebook_login_reward->TryClaimReward();
  game.Await<UIFacebookLoginRewardPresentation>();
}

TEST(LoginReward, IsPaidOnlyWhereItsMarkCanBeKept) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  G& root = game.root();
  const auto& conf = root.conf->Get<ConfFacebookLoginReward>("@rewards/facebook_login_reward");
  // A Limits made on the spot, apart from the game's own. The reward built on it has to count as
  // claimed and advertised from the start, and the callback fails the test if the claim below pays
  // anything.
  Limits forgetful;
  const auto reward = FacebookLoginReward::Create(conf, *root.m3_levels, forgetful, *root.player_inventory,
                                                  G::GetTimeStamp, [](const auto&) { ADD_FAILURE(); });
  EXPECT_TRUE(reward->IsClaimed());
  EXPECT_TRUE(reward->AdvertUIWasShown());
  reward->TryClaimReward();
}

TEST(SocialMock, PaysForTheFirstLoginAloneAndMakesUpFriends) {
  PlayedGame game("login_reward");
  // Read before the visit, so the check for 1000 more covers the visit, the kill and a further
  // claim together: a second payment would show in the sum.
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  FindVisit("login_reward").lead(game);
  game.Kill();
  game.root().facebook_login_reward->TryClaimReward();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins + 1000);
  EXPECT_TRUE(game.root().facebook()->GetId().starts_with("FAKE_FACEBOOK_ID_"));
  FindVisit("settings").lead(game);
  EXPECT_FALSE(game.IsShown("save_progress_container/message_text")) << "the profile is linked already";

  std::vector<SocNetPerson> friends, again;
  const auto request = SocialExtensions::RequestMyFriendsAsync(*game.root().facebook(), friends);
  ASSERT_TRUE(game.StepUntil([&] { return request.IsDone(); }));
  ASSERT_EQ(friends.size(), 3u);
  // Fake friends are numbered from 0 by their place, so the third one ends in 2.
  EXPECT_EQ(friends[2].id, "FB_FAKE_FRIEND_2");
  // The second request is done without a step of the game and gives the same friends as the first.
  EXPECT_TRUE(SocialExtensions::RequestMyFriendsAsync(*game.root().facebook(), again).IsDone());
  EXPECT_EQ(again, friends);
}

}  // namespace

}  // namespace game
