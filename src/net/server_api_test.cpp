#include "net/server_api.h"

#include <gtest/gtest.h>

#include "common/l.h"
#include "core/log.h"
#include "engine/device/files.h"
#include "net/clubs_api.h"
#include "net/feature_gateways.h"
#include "records/autogen_bundle.h"
#include "records/net/account_calls.h"
#include "records/net/club_calls.h"
#include "records/net/club_room_calls.h"
#include "records/net/gvnt_calls.h"
#include "records/net/save_calls.h"
#include "save/game_data.h"
#include "testing/save_files.h"
#include "testing/servers/scripted_gateway.h"

namespace game {
namespace {

using Reply = LoopbackServer::Reply;

constexpr const char* TICKET = "ticket-nobody-may-see";

struct Coins : IPersistent {
  void Load(DataGame& state) override { amount = state.items.empty() ? 0 : state.items[0].amount; }
  void Save(DataGame& state) override {
    for (std::uint32_t id : {1, 2, 3}) {
      if (id == 3 && amount > 100) continue;
      state.items.emplace_back().id = id;
    }
    state.items[0].amount = amount;
  }
  std::int32_t amount = 0;
};

// FakeGateway is what the main gateway keeps and answers. Each code's answer can be replaced.
struct FakeGateway {
  Reply Answer(const LoopbackServer::Request& request) {
    const std::lock_guard guard(lock);
    const std::int32_t code = CodeOf(request.body);
    seen += std::to_string(code) + " ";
    if (const auto found = instead.find(code); found != instead.end()) return found->second;
    switch (code) {
      case RPC_CREATE_PLAYER::CODE: {
        RPC_RSP_CREATE_PLAYER created;
        created.stamp = 100;
        created.player_id = 7;
        created.ext_id = "me";
        return {.body = ReplyBytes(code, created)};
      }
      case RPC_LOGIN::CODE: {
        RPC_RSP_LOGIN session;
        session.ticket = TICKET;
        return {.body = ReplyBytes(code, session), .delay = 0.01};
      }
      case RPC_SAVE_GAME::CODE: {
        MsgPackDataReader reader(request.body);
        reader.BeginContainer();
        reader.ReadI32(saved_code);
        saved = {};
        Meta::SyncSafe(MetaSyncContext::NewForRead(AutogenBundle::createById, reader, MetaSyncContextOpts::USE_MASK),
                       saved);
        return {.body = ReplyBytes(code, RPC_RSP_SAVE_GAME())};
      }
      default: return {.body = ErrorBytes(-1, "?")};
    }
  }
  std::mutex lock;
  std::string seen;
  std::map<std::int32_t, Reply> instead;
  std::int32_t saved_code = 0;
  RPC_REQ_SAVE_GAME saved;
};

struct ServerTest : testing::Test {
  explicit ServerTest(bool use_server = true) : use_server(use_server) {
    L::Init({.load = [](const std::string&) { return std::nullopt; }});
    data.RegisterPersistentStructure(coins);
    data.TryLoadOrCreateNew();
    api.OnDataConflict.Add(
        [this](const std::string& owner, bool may_keep) { conflicts += owner + (may_keep ? "! " : " "); });
  }
  std::unique_ptr<HttpClient> Client() {
    return std::make_unique<HttpClient>(frames.http, server.Url("/gateway"), "v", "1", Clock(),
                                        AutogenBundle::createById);
  }
  HttpClient::Clock Clock() {
    return [this] { return frames.scenes.clock.time; };
  }
  template <class T>
  T Wait(Task<T> task) {
    EXPECT_TRUE(frames.Until([&] { return task.IsDone(); }));
    return task.Take();
  }
  std::string Ticket(bool create = false) { return Wait(api.TryGetSessionTicket(create)); }
  std::string Seen() {
    const std::lock_guard guard(gateway.lock);
    return std::exchange(gateway.seen, "");
  }
  void Instead(std::int32_t code, Reply reply) {
    const std::lock_guard guard(gateway.lock);
    gateway.instead[code] = std::move(reply);
  }

  const bool use_server;
  Frames frames;
  TemporaryFolder folder;
  FakeGateway gateway;
  LoopbackServer server{[this](const auto& request) { return gateway.Answer(request); }};
  Coins coins;
  GameData data{folder.path / "game.dat", "1.2.3"};
  ServerAPI api{data, Client(), use_server};
  std::string conflicts;
};

struct OfflineTest : ServerTest {
  OfflineTest() : ServerTest(false) {}
};

TEST_F(ServerTest, CreatesThePlayerOnceAndLogsInForAll) {
  EXPECT_EQ(Ticket(), "");
  RPC_GET_PENDINGS call;
  EXPECT_FALSE(Wait(api.Call(call)));
  EXPECT_EQ(RemoteErrorOf(call)->ToString(), "(srv: BAD_AUTH;) No session ticket");
  EXPECT_EQ(Seen(), "");

  auto one = api.TryGetSessionTicket(true), two = api.TryGetSessionTicket(true);
  one.Cancel();  // who came second must not wait for ever
  EXPECT_EQ(Wait(std::move(two)), TICKET);
  EXPECT_EQ(Seen(), "2 3 ");
  EXPECT_EQ(data.EXT_ID(), "me");
  EXPECT_EQ(data.REG_STAMP(), 100u);

  auto reset = api.ResetSession();
  EXPECT_FALSE(api.HasActiveSession());
  EXPECT_EQ(Ticket(), TICKET);
  EXPECT_EQ(Seen(), "3 ");
}

TEST_F(ServerTest, ResettingWaitsForALoginUnderWay) {
  data.AttachToServer(7, "me", 1);
  auto login = api.TryGetSessionTicket(false);
  auto reset = api.ResetSession();
  EXPECT_FALSE(reset.IsDone());
  EXPECT_TRUE(frames.Until([&] { return login.IsDone() && reset.IsDone(); }));
  EXPECT_FALSE(api.HasActiveSession());
}

TEST_F(ServerTest, AFailedLoginIsTriedAgainWithTheNextCall) {
  data.AttachToServer(7, "me", 1);
  for (const Reply& bad : {Reply{.status = 502}, Reply{.body = ErrorBytes(-5, "maintenance")}, Reply{.body = "\xC1"},
                           Reply{.body = std::string(100, '\x93'), .cut_after = 50}}) {
    Instead(RPC_LOGIN::CODE, bad);
    EXPECT_EQ(Ticket(), "");
  }
  gateway.instead.clear();
  EXPECT_EQ(Ticket(), TICKET);
}

TEST_F(ServerTest, SavesWhatChangedAndNothingElse) {
  Ticket(true);
  coins.amount = 5;
  EXPECT_TRUE(Wait(data.SaveAsync(api)).IsOk());
  EXPECT_FALSE(gateway.saved.delta_save);
  EXPECT_EQ(gateway.saved.data.items.size(), 3u);
  Seen();

  EXPECT_TRUE(Wait(data.SaveAsync(api)).IsOk());
  EXPECT_EQ(Seen(), "") << "nothing has changed";

  coins.amount = 101;
  EXPECT_TRUE(Wait(data.SaveAsync(api)).IsOk());
  EXPECT_TRUE(gateway.saved.delta_save);
  ASSERT_EQ(gateway.saved.data.items.size(), 1u);
  EXPECT_EQ(gateway.saved.data.items[0].amount, 101);
  ASSERT_EQ(gateway.saved.removed_ids.size(), 1u);
  EXPECT_EQ(gateway.saved.removed_ids[0].ids, std::vector<std::uint64_t>{3});
}

TEST_F(ServerTest, NeverSendsOneGameInTheSessionOfAnother) {
  data.AttachToServer(7, "me", 1);
  auto saving = data.SaveAsync(api);  // it waits for the login
  data.AttachToServer(8, "you", 1);
  EXPECT_FALSE(Wait(std::move(saving)).IsOk());
  EXPECT_EQ(gateway.saved_code, 0);
  EXPECT_TRUE(Wait(data.SaveAsync(api)).IsOk());
  EXPECT_EQ(gateway.saved.data.ext_id, "you");
}

TEST_F(ServerTest, AGameBegunWithoutServersGetsAnAccountWhenThereAreSome) {
  data.AttachToServer(ServerAPI::FAKE_PLAYER_ID, ServerAPI::FAKE_EXT_ID, 0);
  EXPECT_EQ(Ticket(), "");
  EXPECT_EQ(Ticket(true), TICKET);
  EXPECT_EQ(data.EXT_ID(), "me");
}

TEST_F(ServerTest, TellsOfASaveThatBelongsToAnotherAccount) {
  Ticket(true);
  RPC_RSP_SAVE_GAME refused;
  refused.conflict_ext_id = "you";
  Instead(RPC_SAVE_GAME::CODE, {.body = ReplyBytes(RPC_SAVE_GAME::CODE, refused)});
  EXPECT_TRUE(Wait(data.SaveAsync(api)).IsOk());
  EXPECT_EQ(conflicts, "you! ");

  RPC_RSP_CHECK_SAVE_CONFLICT owner;
  owner.conflict_ext_id = "she";
  Instead(RPC_CHECK_SAVE_CONFLICT::CODE, {.body = ReplyBytes(RPC_CHECK_SAVE_CONFLICT::CODE, owner)});
  EXPECT_TRUE(Wait(api.CheckSaveConflict()).IsConflict());
  EXPECT_EQ(conflicts, "you! she! ");
}

TEST_F(ServerTest, AFailedCloudSaveIsSentAgainWithTheNextOne) {
  Ticket(true);
  Wait(data.SaveAsync(api));
  coins.amount = 6;
  Instead(RPC_SAVE_GAME::CODE, {.body = ErrorBytes(-5, "later")});
  EXPECT_EQ(Wait(data.SaveAsync(api)).remote_err.rpc_error->serr, EnumServerError::MAINTENANCE);
  gateway.instead.clear();
  EXPECT_TRUE(Wait(data.SaveAsync(api)).IsOk());
  EXPECT_EQ(gateway.saved.data.items.at(0).amount, 6);
}

TEST_F(ServerTest, FindsBindsAndRestoresIdentities) {
  Ticket(true);
  RPC_RSP_GET_IDENTITY found;
  found.player_id = 8;
  found.level = 1;
  Instead(RPC_GET_IDENTITY::CODE, {.body = ReplyBytes(RPC_GET_IDENTITY::CODE, found)});
  const auto identity = Wait(api.TryGetIdentity(EnumClientIdentity::DEVICE, "phone"));
  EXPECT_TRUE(identity.IsOk() && identity.IsValid() && identity.IsEmptyProfile());

  RPC_RSP_TRY_ADD_IDENTITY taken;
  taken.error = RpcErrorAddIdentity::EXISTS;
  taken.conflict_player_id = 8;
  Instead(RPC_TRY_ADD_IDENTITY::CODE, {.body = ReplyBytes(RPC_TRY_ADD_IDENTITY::CODE, taken)});
  const auto added = Wait(api.TryAddIdentity(EnumClientIdentity::DEVICE, "phone", false));
  EXPECT_TRUE(added.IsConflict());
  EXPECT_EQ(added.ToString(), ", EXISTS");
  Seen();
  EXPECT_TRUE(Wait(api.TryAddIdentity(EnumClientIdentity::FB, "", false)).IsOk());
  EXPECT_EQ(Seen(), "");
  EXPECT_NE(Log::History().find("Attempted to add empty identity FB"), std::string::npos);

  RPC_RSP_RESTORE_GAME stored;
  stored.restored.ext_id = "old me";
  Instead(RPC_RESTORE_GAME::CODE, {.body = ReplyBytes(RPC_RESTORE_GAME::CODE, stored)});
  const auto restored = Wait(api.TryRestorePlayer(false, EnumClientIdentity::DEVICE, "phone"));
  EXPECT_TRUE(restored.IsOk());
  EXPECT_EQ(restored.restored.ext_id, "old me");
}

TEST_F(ServerTest, AsksWhetherAnUpdateIsDue) {
  using Result = ServerAPI::VersionCheckResult;
  EXPECT_EQ(Wait(api.CheckClientVersion()), Result::Error);
  for (const bool due : {false, true}) {
    RPC_RSP_CHECK_CLIENT_VERSION answer;
    answer.recommended_client_update = due;
    Instead(RPC_CHECK_CLIENT_VERSION::CODE, {.body = ReplyBytes(RPC_CHECK_CLIENT_VERSION::CODE, answer)});
    EXPECT_EQ(Wait(api.CheckClientVersion()), due ? Result::UpdateRecommended : Result::OK);
  }
}

TEST_F(ServerTest, NoTicketReachesTheLog) {
  Ticket(true);
  Instead(RPC_SAVE_GAME::CODE, {.body = "\x92\x32\x01"});
  Wait(data.SaveAsync(api));
  EXPECT_EQ(Log::History().find(TICKET), std::string::npos);
  ASSERT_NE(Log::History().find("Creating player on the server"), std::string::npos);
}

TEST_F(ServerTest, FeatureGatewaysShareTheSession) {
  data.AttachToServer(7, "me", 1);
  Settings::TMNT_GATEWAY = server.Url("/tournaments");
  Settings::MESA_GATEWAY = server.Url("/mesa");
  FeatureAPI<Settings::TMNT_GATEWAY, 8> tournaments(api, Clock(), true);
  FeatureAPI<Settings::MESA_GATEWAY> mesa(api, Clock(), true);
  int errors = 0;
  tournaments.OnError().Add([&](IRpc&) { ++errors; });
  RPC_GVNT_SYNC first, second;  // any call with a ticket
  auto one = tournaments.Call(first), two = mesa.Call(second);
  EXPECT_FALSE(Wait(std::move(one)) || Wait(std::move(two)));
  EXPECT_EQ(first.req.ticket, TICKET);
  EXPECT_EQ(Seen(), "3 400 400 ");
  EXPECT_EQ(errors, 1);
}

TEST_F(ServerTest, AClubCallThatFailsTakesTheChannelAlong) {
  data.AttachToServer(7, "me", 1);
  server.OnMessage(
      [](const std::string&) { return std::vector{"\x93" + std::string(1, '\0') + ErrorBytes(-1, "?").substr(1)}; });
  Settings::CLUBS_GATEWAY = server.SocketUrl();
  ClubsAPI clubs(api, Clock(), true);
  std::string told;
  clubs.OnCallStart.Add([&](IRpc&) { told += "start "; });
  clubs.OnCallOver.Add([&](IRpc&) { told += "over "; });
  RPC_CLUB_GET_MAIL first, second;
  auto one = clubs.Call(first), two = clubs.Call(second);
  EXPECT_FALSE(Wait(std::move(one)) || Wait(std::move(two)));
  EXPECT_EQ(RemoteErrorOf(first)->serr, EnumServerError::GENERIC);
  EXPECT_EQ(RemoteErrorOf(second)->ToString(), "(rpc: NET_ERROR;) Disconnected");
  EXPECT_EQ(told, "start start over over ");
  EXPECT_FALSE(clubs.is_connected());
  EXPECT_EQ(first.req.ticket, TICKET);

  RPC_CLUB_LIST list;
  EXPECT_EQ(ClubsAPI::GetTimeoutFor(&list), 9);
  EXPECT_EQ(ClubsAPI::GetTimeoutFor(&first), 5);
}

TEST_F(ServerTest, AClubHearsOnlyWhatItKnows) {
  data.AttachToServer(7, "me", 1);
  const auto pushed = [](std::uint32_t class_id) {
    MsgPackDataWriter writer;
    writer.BeginContainer(3);
    writer.WriteU8(HttpClientWS::PACKET_STRUCT);
    writer.WriteU32(class_id);
    writer.BeginContainer(3);
    for (int field = 0; field < 3; ++field) writer.WriteU32(~0u);
    writer.EndContainer();
    writer.EndContainer();
    return std::string(writer.bytes());
  };
  server.OnMessage([&](const std::string&) {
    return std::vector{pushed(12345), pushed(ClubRoomMessageForceClubChange::STATIC_CLASS_ID),
                       "\x93" + std::string(1, '\0') + ErrorBytes(-1, "?").substr(1)};
  });
  Settings::CLUBS_GATEWAY = server.SocketUrl();
  ClubsAPI clubs(api, Clock(), true);
  std::string heard;
  clubs.OnPacket().Add([&](BaseMetaStruct& record) { heard += std::string(record.getTable().name) + " "; });
  RPC_CLUB_GET_MAIL call;
  Wait(clubs.Call(call));
  EXPECT_EQ(heard, "ClubRoomMessageForceClubChange ");
}

TEST_F(ServerTest, CallsFailWhenTheirFeatureGoes) {
  data.AttachToServer(7, "me", 1);
  auto clubs = std::make_unique<ClubsAPI>(api, Clock(), true);
  auto push = std::make_unique<PushAPI>(api, Clock(), true);
  RPC_CLUB_GET_MAIL waiting, connecting;
  RPC_REGISTER_PUSH_TOKEN token;
  auto one = clubs->Call(waiting);
  auto two = push->Call(token);
  clubs.reset();
  push.reset();
  EXPECT_FALSE(Wait(std::move(one)) || Wait(std::move(two)));
  EXPECT_EQ(RemoteErrorOf(waiting)->ToString(), "(rpc: NET_ERROR;) Disconnected");
  EXPECT_EQ(RemoteErrorOf(token)->ToString(), "(rpc: CLIENT_CANCELLED;) ");

  clubs = std::make_unique<ClubsAPI>(api, Clock(), true);
  auto three = clubs->Call(connecting);  // the session is there: the channel opens at once
  clubs.reset();
  EXPECT_FALSE(Wait(std::move(three)));
}

TEST_F(OfflineTest, TheGameNeedsNoServer) {
  EXPECT_EQ(Ticket(), "");
  EXPECT_EQ(Ticket(true), ServerAPI::FAKE_SERVER_TICKET);
  EXPECT_EQ(data.EXT_ID(), "unk:000");
  EXPECT_EQ(data.PLAYER_ID(), 1u);
  coins.amount = 5;
  EXPECT_TRUE(Wait(data.SaveAsync(api)).IsOk());
  EXPECT_TRUE(Wait(api.TryAddIdentity(EnumClientIdentity::DEVICE, "phone", true)).IsOk());
  EXPECT_FALSE(Wait(api.CheckSaveConflict()).IsConflict());
  EXPECT_EQ(Wait(api.TryGetIdentity(EnumClientIdentity::DEVICE, "phone")).ToString(), "(srv: GENERIC;) ");
  EXPECT_EQ(Wait(api.TryRestorePlayer(false, EnumClientIdentity::DEVICE, "phone")).ToString(),
            "(srv: GENERIC;) , NONE");
  PushAPI push(api, Clock(), false);
  RPC_GET_PENDINGS main_call;
  RPC_REGISTER_PUSH_TOKEN feature_call;
  EXPECT_FALSE(Wait(api.Call(main_call)) || Wait(push.Call(feature_call)));
  for (const IRpc* call : {static_cast<IRpc*>(&main_call), static_cast<IRpc*>(&feature_call)})
    EXPECT_EQ(RemoteErrorOf(*call)->ToString(), "(rpc: NET_ERROR;) Server is not used");
  EXPECT_EQ(Seen(), "");
}

}  // namespace
}  // namespace game
