#include <gtest/gtest.h>

#include <algorithm>

#include "assets/asset_loading.h"
#include "assets/files/ext_files.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_manager.h"
#include "minievents/minievents_test.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"
#include "records/events/kinds_enums.h"
#include "records/match3/sequences.h"
#include "records/minievents/mini_events.h"
#include "save/configs.h"
#include "script/modules/builder.h"
#include "testing/game/played_game.h"

namespace game {
namespace {

using enum EnumMesaType;

// WithoutContent acts as if its content were missing: whoever asks for its window is offered the download instead.
struct WithoutContent final : MesaUIBase {
  using MesaUIBase::MesaUIBase;
  bool ShowMainUI() override {
    ++asked;
    return false;
  }
  void ShowMilestoneUI(std::int32_t, std::optional<Vec3>, Action) override {}
  void ShowFinishConfirmation(bool, Action done) override { done(); }
  const WindowClass* GetMainUIType() const override { return &WindowClass::Named("UIMesaJigsawPillow"); }

  int asked = 0;
};

TEST(MissingContent, LeavesThePlayerInTheHouse) {
  PlayedGame game(TurnOf(EnumMesaType::FosterKid));
  game.ComeHome();
  MesaBase& kid = MesaOf(game, EnumMesaType::FosterKid);
  kid.ui->ShowMainUI();
  WatchAll(game, kid);
  game.Press("play_btn", 20);
  game.EnterLevel();
  kid.ui = std::make_unique<WithoutContent>(kid);
  game.WinOpenLevel();
  EXPECT_TRUE(game.StepUntil([&] { return game.IsAtHome(); }, 20)) << game.OpenWindows();
}

TEST(MissingContent, IsAskedForOnce) {
  PlayedGame game(TurnOf(EnumMesaType::Jigsaw));
  game.ComeHome();
  auto& jigsaw = dynamic_cast<MesaJigsaw&>(MesaOf(game, EnumMesaType::Jigsaw));
  auto ui = std::make_unique<WithoutContent>(jigsaw);
  const WithoutContent& asks = *ui;
  jigsaw.ui = std::move(ui);
  for (int i = 0; i < 3; ++i) jigsaw.m3_gameplay->TrackVictory();
  game.MoveCalendar(jigsaw.GetTimeLeft() + 60);
  game.Step(5);
  EXPECT_EQ(asks.asked, 1);
}

// AnUpdate comes while the player has won and not looked yet.
struct AnUpdate {
  const char* name;
  EnumMesaType type;
  int wins;
  void (*change)(Configs& configs);
  EnumStock gift;  // what the player gets in the end, and how much
  std::int64_t amount;

  friend void PrintTo(const AnUpdate& update, std::ostream* out) { *out << update.name; }
};

std::vector<ConfMesaMilestoneReward>& GiftsOf(Configs& configs, EnumMesaType type) {
  return configs.Get<ConfMesa>(std::uint32_t(type)).milestones;
}

void Shorten(Configs& configs, const char* sequence, std::size_t levels) {
  configs.Get<ProtoLevelSequence>(sequence).levels.resize(levels);
}

struct UnderAnUpdate : testing::TestWithParam<AnUpdate> {};
TEST_P(UnderAnUpdate, TheWayGoesOnAndGivesWhatWasWon) {
  const AnUpdate& update = GetParam();
  PlayedGame game(TurnOf(update.type));
  game.ComeHome();
  game.ExpectError("another record names it");
  const std::int64_t had = game.Has(update.gift);
  Win(MesaOf(game, update.type), update.wins);
  game.update = update.change;
  game.Restart();
  game.ComeHome();
  MesaBase& mesa = MesaOf(game, update.type);
  mesa.ui->ShowMainUI();
  game.Step(3);
  EXPECT_TRUE(UI::FindActiveWindow(*mesa.ui->GetMainUIType(), UI::Open)) << game.OpenWindows();
  if (mesa.IsActive()) WatchAll(game, mesa);
  game.ComeHome();
  EXPECT_EQ(game.Has(update.gift), had + update.amount);
}

INSTANTIATE_TEST_SUITE_P(
    All, UnderAnUpdate,
    testing::Values(
        AnUpdate{"AGiftIsGone", Jigsaw, 10, [](Configs& configs) { GiftsOf(configs, Jigsaw).resize(2); },
                 EnumStock::M3_BOOSTER_DOUBLE_ROCKET, 2},
        AnUpdate{"TheLastGiftIsNearer", Jigsaw, 9,
                 [](Configs& configs) { GiftsOf(configs, Jigsaw).back().progress = 8; }, EnumStock::M3_BOOSTER_RAINBOW,
                 2},
        AnUpdate{"ThereIsOneGiftMore", Jigsaw, 10,
                 [](Configs& configs) {
                   GiftsOf(configs, Jigsaw).push_back(GiftsOf(configs, Jigsaw).back());
                   GiftsOf(configs, Jigsaw).back().progress = 12;
                 },
                 EnumStock::M3_BOOSTER_RAINBOW, 2},
        AnUpdate{"TheThemeIsUnknown", PersianRug22, 12,
                 [](Configs& configs) { configs.Get<ConfMesaJigsaw>(std::uint32_t(PersianRug22)).theme = {}; },
                 EnumStock::M3_BOOSTER_HBBOMB, 2},
        AnUpdate{"TheRugHasMorePartsAndGiftsThanPlaces", PersianRug22, 12,
                 [](Configs& configs) {
                   std::vector<ConfMesaMilestoneReward>& gifts = GiftsOf(configs, PersianRug22);
                   gifts.insert(gifts.end(), 2, gifts.back());
                   gifts.back().progress = 24;
                 },
                 EnumStock::M3_BOOSTER_HBBOMB, 2},
        AnUpdate{"TheKidHasFewerLevelsThanGifts", FosterKid, 5,
                 [](Configs& configs) { Shorten(configs, "@m3/sequences/foster_kid", 4); },
                 EnumStock::M3_BOOSTER_RAINBOW, 2},
        AnUpdate{"TheKidHasFewerGifts", FosterKid, 4, [](Configs& configs) { GiftsOf(configs, FosterKid).resize(1); },
                 EnumStock::M3_BOOSTER_HAMMER, 1},
        AnUpdate{"TheKidsGiftIsABox", FosterKid, 3,
                 [](Configs& configs) {
                   GiftsOf(configs, FosterKid)[0].reward = {
                       IInventory::MakeItem(configs.ValidID("@season/box/small"), 1)};
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 1},
        AnUpdate{"TheKidsGiftsAreBeyondBothEnds", FosterKid, 2,
                 [](Configs& configs) {
                   GiftsOf(configs, FosterKid).front().progress = 0;
                   GiftsOf(configs, FosterKid).back().progress = 30;
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 1},
        AnUpdate{"TheBirdHasAGiftMore", Nestling21, 6,
                 [](Configs& configs) { GiftsOf(configs, Nestling21).push_back(GiftsOf(configs, Nestling21).back()); },
                 EnumStock::M3_BOOSTER_HBBOMB, 2},
        AnUpdate{"TheHoroscopeHasFewerStars", Horoscope01Aries22, 6,
                 [](Configs& configs) { Shorten(configs, "@m3/sequences/horoscope", 5); }, EnumStock::M3_BOOSTER_HAMMER,
                 1},
        AnUpdate{
            "MoreStarsCanBeTriedOnce", Horoscope01Aries22, 2,
            [](Configs& configs) {
              GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).disposable_levels = {3, 6, 9, 12};
            },
            EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{"AStarGivesNothing", Horoscope01Aries22, 2,
                 [](Configs& configs) {
                   GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).level_rewards.resize(2);
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{
            "TheStarsDependOnOtherMiniEvents", Horoscope01Aries22, 2,
            [](Configs& configs) {
              GameplayOf<ConfMesaGameplayM3Accumulation>(configs, Horoscope01Aries22).level_sequences[0].condition =
                  vexa::Reference("minievents", "no_calendar_hangs");
            },
            EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{"TheCalendarsTextsAreGone", Advent01Christmas23, 0,
                 [](Configs& configs) { configs.Get<ConfMesa>(std::uint32_t(Advent01Christmas23)).texts = 1; },
                 EnumStock::M3_BOOSTER_HAMMER, 0},
        AnUpdate{"TheTrainEndsWhereItsFirstStationWas", Serial01TrainTravel23_A, 7,
                 [](Configs& configs) {
                   configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards.resize(4);
                 },
                 EnumStock::MONEY, 80},
        AnUpdate{"TheTrainsSouvenirIsABox", Serial01TrainTravel23_A, 12,
                 [](Configs& configs) {
                   configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards[0].reward = {
                       IInventory::MakeItem(configs.ValidID("@season/box/small"), 1)};
                 },
                 EnumStock::M3_BOOSTER_HAMMER, 2},
        AnUpdate{"TheTrainHasMoreStepsThanPlaces", Serial01TrainTravel23_A, 12,
                 [](Configs& configs) {
                   auto& steps = configs.Get<ConfMesaM3CheckpointsRewards>("@mesa/serial/train_rewards").rewards;
                   for (std::int32_t id = 13; id < 19; ++id) steps.emplace_back().id = id;
                 },
                 EnumStock::M3_BOOSTER_RAINBOW, 1}),
    [](const auto& info) { return std::string(info.param.name); });

TEST(MiniEvents, OneThatIsTakenOffTheListIsPlayedToItsEnd) {
  PlayedGame game(TurnOf(Jigsaw));
  game.ComeHome();
  const std::int64_t rainbows = game.Has(EnumStock::M3_BOOSTER_RAINBOW);
  Win(MesaOf(game, Jigsaw), 4);
  game.update = [](Configs& configs) {
    std::erase(configs.Get<ConfMesaList>("@mesa/all").list, std::uint32_t(Jigsaw));
  };
  game.Restart();
  game.ComeHome();
  ASSERT_TRUE(MesaOf(game, Jigsaw).IsActive());
  Win(MesaOf(game, Jigsaw), 6);
  game.Restart();
  for (int i = 0; i < 2; ++i) {
    game.ComeHome();
    game.Restart(game.DAY);
  }
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_RAINBOW), rainbows + 2);
  EXPECT_FALSE(game.root().mesa_manager->FindById(std::uint32_t(Jigsaw)));
}

// A mini-event that lacks something it can't do without is missing until the next update.
TEST(MiniEvents, OneThatLacksSomethingWaitsForIt) {
  const auto loses = [](const char* record) {
    return [record](Configs& configs) {
      static std::vector<Poly<ConfBase>> borrowed;  // the root has read some already
      for (std::int32_t i = 0; i < configs.Count(); ++i)
        if (auto& entry = const_cast<ConfEntry&>(configs.Item(i)); entry.id == configs.ValidID(record)) {
          entry.class_id = 0;
          if (entry.conf) borrowed.push_back(std::move(entry.conf));
          return;
        }
    };
  };
  PlayedGame game(TurnOf(Serial01TrainTravel23_A));
  game.ComeHome();
  Win(MesaOf(game, Serial01TrainTravel23_A), 2);
  const int all = game.root().mesa_manager->Count();
  game.ExpectError("Left out: mini-event");
  game.ExpectError("another record names it");
  game.ExpectError("MESA with type");  // who asks for its kind is told
  for (const char* record :
       {"@mesa/serial/train_rewards", "@mesa/advent/ui", "@mesa/advent/dummy", "@item/dress/rire/winter"}) {
    game.update = loses(record);
    game.Restart();
    game.ComeHome();
    EXPECT_EQ(game.root().mesa_manager->Count(), all - 1) << record;
  }
  game.update = nullptr;
  game.Restart();
  EXPECT_EQ(MesaOf(game, Serial01TrainTravel23_A).gameplay->GetProgressCurrent(), 2);
}

// A mini-event's windows may fail, and it must not cost more than the sight of them.
struct AWindow {
  const char* name;
  EnumMesaType type;
  int wins;
  EnumStock gift;
  std::int64_t amount;

  friend void PrintTo(const AWindow& window, std::ostream* out) { *out << window.name; }
};

struct WithoutItsWindow : testing::TestWithParam<AWindow> {};

TEST_P(WithoutItsWindow, GiftsAreGivenAndTheHouseGoesOn) {
  const AWindow& window = GetParam();
  PlayedGame game(TurnOf(window.type));
  game.ComeHome();
  game.Set(UI::GetClassMeta(WindowClass::Named(window.name)).prefab, "ui/club_invitation");
  game.ExpectError("Left out: ");
  const std::int64_t had = game.Has(window.gift);
  Win(MesaOf(game, window.type), window.wins);
  game.Restart();
  game.ComeHome();
  EXPECT_EQ(game.Has(window.gift), had + window.amount);
}

INSTANTIATE_TEST_SUITE_P(All, WithoutItsWindow,
                         testing::Values(AWindow{"UIMesaJigsawPillow", Jigsaw, 10, EnumStock::M3_BOOSTER_RAINBOW, 2},
                                         AWindow{"UIMesaFosterKid", FosterKid, 7, EnumStock::M3_BOOSTER_RAINBOW, 2},
                                         AWindow{"UIMesaNestlingMilestone", Nestling21, 9,
                                                 EnumStock::M3_BOOSTER_RAINBOW, 2},
                                         AWindow{"UIMesaSerialApplyCumulativeRewards", Serial01TrainTravel23_A, 12,
                                                 EnumStock::M3_BOOSTER_RAINBOW, 1}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST(MiniEvents, OneWithoutLevelsGivesWay) {
  GameState state = TurnOf(FosterKid);
  state.before_start = [](PlayedGame& game) {
    game.update = [](Configs& configs) { Shorten(configs, "@m3/sequences/foster_kid", 0); };
  };
  PlayedGame game(state);
  game.ComeHome();
  EXPECT_EQ(MesaOf(game, FosterKid).state, EnumMesaState::Inactive);
}

// Who has nothing to do hasn't won yet.
TEST(MiniEvents, AWayWithoutStepsIsNeverWon) {
  const std::pair<EnumMesaType, void (*)(Configs&)> changes[] = {
      {Jigsaw,
       [](Configs& configs) {
         for (ConfMesaMilestoneReward& gift : GiftsOf(configs, Jigsaw)) gift.progress = 0;
       }},
      {FosterKid,
       [](Configs& configs) {  // for players who are further
         Shorten(configs, "@m3/sequences/nestling", 0);
         ConfMesaLevelSequence& further =
             GameplayOf<ConfMesaGameplayM3Sequence>(configs, FosterKid).level_sequence_by_min_level.emplace_back();
         further.min_level = 5;
         further.level_sequence = configs.ValidID("@m3/sequences/nestling");
       }},
      {Advent01Christmas23,
       [](Configs& configs) { GameplayOf<ConfMesaGameplayAdvent>(configs, Advent01Christmas23).shop_items.clear(); }}};
  for (const auto& [type, change] : changes) {
    GameState state = TurnOf(type);
    state.before_start = [change = change](PlayedGame& game) { game.update = change; };
    PlayedGame game(state);
    game.ComeHome();
    EXPECT_NE(MesaOf(game, type).state, EnumMesaState::FinishedComplete) << std::uint32_t(type);
  }
}

TEST(MissingContent, HoldsUpOnlyItsOwnMiniEvent) {
  ConfAssetBundles bundles;
  ConfAssetBundleRule& rule = bundles.bundle_rules.emplace_back();
  rule.asset_bundle = "stars";
  rule.on_demand = true;
  PlayedGame game(TurnOf(Horoscope01Aries22));
  DLCDependencies& content = *game.root().dlc_dependencies;
  content.Configure(bundles, game.root().server_api->client(), true);
  DLCDependencies::Context context;
  context.global_registry = std::make_shared<GlobalDLCDeps>(ConfGlobalDLCDeps());
  context.global_registry->emplace(std::uint32_t(Horoscope01Aries22), BundleNames{"stars"});
  content.ProvideContext(std::move(context));
  ConfExtFilesManifestItem file;
  file.path = AssetLoading::BundleFullName("stars", "");
  file.size = 1;
  const_cast<ConfExtFilesManifest&>(*ExtFiles::OnDemand().GetFreshestManifest()).items.push_back(file);
  game.Step(3);
  EXPECT_EQ(game.root().mesa_manager->CountActive(), 0) << "it is on its way";
  content.OnSyncEvent(DLCDependencies::SyncEvent::Error, 0, "");
  EXPECT_TRUE(game.StepUntil([&] { return game.root().mesa_manager->CountActive() == 1; }, 20));
  content.Reset();
}

}  // namespace
}  // namespace game
