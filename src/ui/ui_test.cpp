#include "ui/ui.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/device/program.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/input/event_system.h"
#include "records/shared/shared.h"
#include "testing/test_windows.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/active_window.h"
#include "ui/windows/sells_for_money.h"
#include "ui/windows/ui_background_tint.h"
#include "ui/windows/ui_metadata_bundle.h"
#include "ui/windows/ui_queue.h"

namespace game {
namespace {

class Plain : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Plain";
  static inline UIMeta Meta{.prefab = "ui/test_plain"};
  void Start() override {
    ++starts;
    value_at_start = value;
  }
  void OnClose() override {
    UIWindowBase::OnClose();
    if (closings) ++*closings;
  }
  int value = 0, value_at_start = 0, starts = 0;
  int* closings = nullptr;
};
class Derived final : public Plain {
 public:
  static constexpr const char* NAME = "Derived";
  static inline UIMeta Meta{.prefab = "ui/test_derived", .unique = false};
};
class Dialog final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Dialog";
  static inline UIMeta Meta{.prefab = "ui/test_dialog", .has_background_tint_ = true, .type = UIType::DIALOG};
};
class OtherDialog final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "OtherDialog";
  static inline UIMeta Meta{.prefab = "ui/test_dialog", .has_background_tint_ = true, .type = UIType::DIALOG};
};
class Hud final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Hud";
  static inline UIMeta Meta{.prefab = "ui/test_hud", .is_top = true, .type = UIType::HUD};
  bool CanBeTop() const override { return false; }
};

class Through final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Through";
  static inline UIMeta Meta{.prefab = "ui/test_through"};
  bool OnAndroidBack() override {
    ++asked;
    UI::Close<Plain>({.immediately = true});
    return false;
  }
  int asked = 0;
};
class Sale final : public UIWindowBase, public SellsForMoney {
 public:
  static constexpr const char* NAME = "Sale";
  static inline UIMeta Meta{.prefab = "ui/test_plain"};
};
class Chooser final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Chooser";
  static inline UIMeta Meta{.prefab = "ui/test_chooser"};
  void Start() override { anims->manual = true; }
};

class Season final : public UIWindowBase {
 public:
  struct Row {
    int number;
  };
  void OnCreated() override { number_when_created = row->number; }
  const Row* row = nullptr;
  int number_when_created = 0;
};

// Listed enters windows in the table like the game's own, so that opening them logs nothing.
template <class... Windows>
struct Listed : testing::Environment {
  void SetUp() override { (UIMetadataBundle::Type2Meta().emplace(Windows::NAME, Windows::Meta), ...); }
};
const auto* const listed =
    testing::AddGlobalTestEnvironment(new Listed<Plain, Derived, Dialog, OtherDialog, Hud, Through, Chooser>);

int OrderOf(const UIWindowBase& window) {
  return AsComponent<Canvas>(window.Owner()).order;
}

TEST(Ui, RowsOfOneClassAreWindowsOfTheirOwn) {
  TestUi game;
  for (const auto& [name, number] : {std::pair{"Winter", 1}, {"Spring", 2}}) {
    UIMetadataBundle::Type2Meta().emplace(name, UIMeta{.prefab = "ui/test_season", .type = UIType::NONE});
    WindowClass::Register<Season>(name, {number});
  }
  const WindowClass &winter = WindowClass::Named("Winter"), &spring = WindowClass::Named("Spring");
  ConfUI record;
  record.ui_class = "Spring";
  UI::OpenSync(record);
  EXPECT_FALSE(UI::Find(winter));
  int opened = 0;
  UI::OpenAsync<Season>(winter, {.init = [&](Season& window) { opened = window.number_when_created; }}).Forget();
  EXPECT_TRUE(UI::Exists<Season>(UI::Loading));
  game.Step(0.5f);
  EXPECT_EQ(opened, 1);
  EXPECT_EQ(UI::FindAll<Season>().size(), 2u);  // each is unique by itself
  EXPECT_EQ(UI::Find(record), UI::Find(spring));

  UI::CloseAllExcept({&WindowClass::Of<Season>()});
  EXPECT_EQ(UI::windows_count(), 2);
  UI::CloseAllExcept({&winter});
  EXPECT_EQ(UI::Find<Season>()->row->number, 1);
  UI::OpenAsync(spring).Forget();
  UI::Close<Season>({.immediately = true});  // also the one that loads
  game.Step(0.5f);
  EXPECT_EQ(UI::windows_count(), 0);
  EXPECT_EQ(game.log.size(), 0u);
}

TEST(Ui, ClosingAllCancelsWhatWaitsToOpen) {
  TestUi game;
  game.Open<Dialog>();
  int late = 0;
  const auto count = [&](UIWindowBase&) { ++late; };
  UI::mono->StartRoutine(UI::OpenAsync<OtherDialog>({.init = count}));  // waits for the first dialog
  UI::OpenAsync<Plain>({.init = count, .pre_init = count}).Forget();    // loads
  UIQueue queue;
  queue.Add(WindowClass::Of<Plain>(), count);  // waits for its twin
  queue.Add([&] { ++late; });
  queue.Run();
  UI::CloseAllImmediately();
  game.Step(1);
  EXPECT_EQ(late, 0);
  EXPECT_EQ(UI::windows_count(), 0);
  EXPECT_FALSE(UI::RequiresUserInteraction());
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_EQ(game.log.size(), 0u);
}

TEST(Ui, TriggersThatTheOpenerSetsOutlastTheSetUp) {
  TestUi game;
  game.Open<Dialog>().CloseSelf();  // the next one waits unseen until it has gone
  Ref<Animator> early, late;
  const auto trigger = [](Plain& window, const char* name) {
    auto& animator = SceneObject::Create("mark", &window.Owner()).Add<Animator>();
    animator.SetSource(Data::Parse(R"({"states": {"idle": {}, "lit": {}}, "on": {"open": "lit", "glow": "lit"}})"));
    animator.SetTrigger(name);
    return &animator;
  };
  UI::OpenAsync<Plain>({.init = [&](Plain& window) { late = trigger(window, "open"); },
                        .pre_init = [&](Plain& window) { early = trigger(window, "glow"); }})
      .Forget();
  game.Step(1);
  EXPECT_TRUE(early->IsIn("lit"));
  EXPECT_TRUE(late->IsIn("lit"));
}

TEST(Ui, OpensAWindowFromItsLayoutAndClosesIt) {
  TestUi game;
  std::vector<std::string> closings;
  const auto prepare = [&](Plain& window) {
    window.value = 7;
    window.AddCloseCb([&] { closings.push_back("init"); });
    window.Part("close_btn").OnPress([&window] { window.CloseSelf(); });
  };
  UI::OpenAsync<Plain>({.init = prepare, .and_then = [&] { closings.push_back("and_then"); }}).Forget();
  EXPECT_FALSE(UI::Find<Plain>());
  EXPECT_TRUE(UI::Exists<Plain>());  // it loads
  EXPECT_FALSE(UI::input_enabled());
  ASSERT_TRUE(game.StepUntil([&] { return UI::Find<Plain>() != nullptr; }));
  game.Step(0.5f);
  EXPECT_TRUE(UI::input_enabled());
  const Ref<Plain> window = UI::Find<Plain>();
  EXPECT_EQ(window->starts, 1);  // though scaling has switched it off and on
  EXPECT_EQ(window->value_at_start, 7);

  game.Tap("close_btn");
  EXPECT_EQ(closings, (std::vector<std::string>{"init", "and_then"}));
  EXPECT_TRUE(UI::ExistsUI<Plain>(UI::Closing));
  ASSERT_TRUE(game.StepUntil([&] { return UI::windows_count() == 0; }));
  game.Step();
  EXPECT_TRUE(window.IsGone());
  EXPECT_EQ(game.log.size(), 0u);
}

TEST(Ui, OpensAWindowThatTheTableLacksAndComplainsOnce) {
  TestUi game;
  UIMetadataBundle::Type2Meta().erase(Derived::NAME);
  UI::OpenSync<Derived>();
  UI::OpenSync<Derived>();
  EXPECT_EQ(UI::windows_count(), 2);
  ASSERT_EQ(game.log.size(), 1u);
  EXPECT_NE(game.log[0].text.find("UIMeta not found in UIMetadataBundle cache for Derived"), std::string::npos);
}

TEST(Ui, NarrowScreensShowTheWholeWidth) {
  TestUi game;
  const struct {
    int width, height;
    float size;
  } cases[] = {{1334, 750, 4.934f}, {2000, 750, 4.934f}, {1000, 750, 6.582f}};
  for (const auto& [width, height, size] : cases) {
    Screen::Get().Resize(width, height);
    game.Step(0.1f);
    EXPECT_NEAR(UI::camera->Size(), size, 0.001f) << width;
  }
  Screen::Get().Resize(1334, 750);
}

TEST(Ui, KnowsASynchronousWindowAtOnce) {
  TestUi game;
  auto& window = UI::OpenSync<Plain>();
  window.value = 3;
  EXPECT_EQ(UI::Find<Plain>(), &window);
  EXPECT_TRUE(UI::IsTop(window));
  game.Step();
  EXPECT_EQ(window.value_at_start, 3);
}

TEST(Ui, DrawsAWindowOnlyOnceItsStartHasFilledItIn) {
  TestUi game;
  const auto middle = [] { return engine::DrawPicture().At(667, 375); };
  const auto background = middle();
  auto& window = UI::OpenSync<Plain>();
  window.Owner().Add<Image>();
  auto& above = SceneObject::Create("above", &window.Owner()).Add<Canvas>();
  above.override_sorting = true;
  above.Owner().Add<Image>();
  EXPECT_EQ(middle(), background);
  game.Step();
  EXPECT_NE(middle(), background);
}

TEST(Ui, FindsWindowsByClass) {
  TestUi game;
  auto& plain = UI::OpenSync<Plain>();
  auto& derived = UI::OpenSync<Derived>();
  UI::OpenSync<Hud>();
  EXPECT_EQ(UI::FindAll<Plain>(), (std::vector<Plain*>{&plain, &derived}));
  EXPECT_TRUE(UI::IsTop<Plain>());  // an idle screen never is the top
  EXPECT_EQ(UI::FindActiveWindowByType(UIType::HUD, UI::Any)->wnd, UI::Find<Hud>());
  UI::CloseAllExcept({&WindowClass::Of<Derived>(), &WindowClass::Of<Hud>()});
  EXPECT_EQ(UI::FindAll<Plain>(), (std::vector<Plain*>{&derived}));
  UI::Close<Plain>({.immediately = true});
  EXPECT_FALSE(UI::Exists<Plain>());
}

TEST(Ui, PutsANewUniqueWindowInTheOldOnesPlace) {
  TestUi game;
  const Ref<Plain> first = &game.Open<Plain>();
  UI::OpenAsync<Plain>({.wait_other_ui = false}).Forget();
  UI::OpenAsync<Plain>({.wait_other_ui = false}).Forget();  // waits until the second has loaded, and then closes it
  EXPECT_EQ(UI::windows_count(), 2);
  game.Step(1);
  EXPECT_TRUE(first.IsGone());
  EXPECT_EQ(UI::FindAll<Plain>().size(), 1u);
  EXPECT_EQ(UI::windows_count(), 1);
}

TEST(Ui, LetsDialogsWaitForEachOtherAndOpensTheNewestFirst) {
  TestUi game;
  game.Open<Dialog>();
  UI::OpenAsync<OtherDialog>({.init = [](OtherDialog& window) { window.Owner().SetName("earlier"); }}).Forget();
  UI::OpenAsync<OtherDialog>({.init = [](OtherDialog& window) { window.Owner().SetName("later"); }}).Forget();
  game.Step(1);
  EXPECT_FALSE(UI::Exists<OtherDialog>());
  UI::Close<Dialog>();
  game.Step(1);
  EXPECT_TRUE(game.IsShown("ui_root(Clone)/windows/later"));
  EXPECT_FALSE(game.IsShown("ui_root(Clone)/windows/earlier"));
  UI::Close<OtherDialog>();
  game.Step(1);
  EXPECT_TRUE(game.IsShown("ui_root(Clone)/windows/earlier"));

  // While something else than an animation locks input, nobody waits.
  UI::EnableInput(false);
  UI::OpenAsync<Dialog>().Forget();
  EXPECT_TRUE(UI::Exists<Dialog>());
  game.Step(1);
  UI::EnableInput(true);
}

TEST(Ui, GivesBackWhatArrivesForAClosedWindow) {
  TestUi game;
  int early = 0, late = 0;
  UI::OpenAsync<Plain>({.init = [&](Plain&) { ++late; }, .pre_init = [&](Plain&) { ++early; }}).Forget();
  UI::Close<Plain>();
  EXPECT_EQ(UI::windows_count(), 0);
  EXPECT_FALSE(UI::input_enabled());  // until the load has ended
  game.Step(0.2f);
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_EQ(early, 1);
  EXPECT_EQ(late, 0);
  EXPECT_EQ(Assets::CountFreeInPool("ui/test_plain"), 1);

  auto& window = game.Open<Plain>();  // the same object, with one window on it
  std::vector<Plain*> on_it;
  window.Owner().CollectInChildren(on_it);
  EXPECT_EQ(on_it.size(), 1u);

  UI::OpenAsync<Dialog>(
      {.init = [&](Dialog&) { ++late; }, .pre_init = [](Dialog& dialog) { dialog.CloseSelfImmediately(); }})
      .Forget();
  game.Step(0.2f);
  EXPECT_FALSE(UI::Exists<Dialog>());
  EXPECT_EQ(late, 0);
  EXPECT_EQ(game.log.size(), 0u);
}

TEST(Ui, GoesOnAfterAWindowThatItsInitializerCloses) {
  TestUi game;
  for (const bool immediately : {false, true}) {
    int went_on = 0;
    const auto init = [immediately](Plain& window) { UI::Close(window, immediately); };
    UI::OpenAsync<Plain>({.init = init, .and_then = [&] { ++went_on; }}).Forget();
    game.Step(1);
    EXPECT_FALSE(UI::Exists<Plain>());
    EXPECT_EQ(went_on, 1) << immediately;
  }
}

TEST(Ui, TellsNoWindowOfItsEndThatWasNotSetUpYet) {
  TestUi game;
  struct Extra : IUIExtraAssetDeps {
    void AddAssetsToPreload(const WindowClass&, std::vector<Assets::PreloadRequest>& assets) override {
      assets.push_back({"ui/test_dialog"});
    }
  } extra;
  UI::RegisterAssetDeps(extra);
  int closings = 0, closed = 0;
  const auto before = [&](Plain& window) {
    window.closings = &closings;
    window.AddCloseCb([&] { ++closed; });
  };
  UI::OpenAsync<Plain>({.init = [](Plain&) {}, .pre_init = before}).Forget();
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<Plain>(UI::Loading) != nullptr; }));
  UI::CloseAllImmediately();
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(closings, 0);
  game.Step(0.2f);
  UI::extra_asset_deps.clear();
}

TEST(Ui, CleansUpAfterAnOpeningThatFails) {
  TestUi game;
  auto opening = UI::OpenAsync<Plain>({.pre_init = [](Plain&) { throw Error("broken"); }});
  game.Step(0.2f);
  EXPECT_TRUE(opening.IsDone());
  EXPECT_THROW(opening.Take(), Error);
  EXPECT_EQ(UI::windows_count(), 0);
  EXPECT_TRUE(UI::input_enabled());

  struct Broken : IUIExtraAssetDeps {
    void AddAssetsToPreload(const WindowClass&, std::vector<Assets::PreloadRequest>&) override {
      throw Error("broken");
    }
  } broken;
  UI::RegisterAssetDeps(broken);
  EXPECT_THROW(UI::OpenSync<Plain>(), Error);
  UI::extra_asset_deps.clear();
  EXPECT_EQ(UI::windows_count(), 0);
}

TEST(Ui, ClosesAWindowWhoseCallbackFails) {
  TestUi game;
  game.Open<Plain>().AddCloseCb([] { throw Error("broken"); });
  UI::Close<Plain>();
  game.Step(0.5f);
  EXPECT_EQ(UI::windows_count(), 0);
  ASSERT_EQ(game.log.size(), 1u);
  EXPECT_EQ(game.log[0].kind, LogKind::Exception);
  game.Open<Dialog>();  // nothing is held back
}

TEST(Ui, RefusesANameThatNoWindowHas) {
  TestUi game;
  ConfUI conf;
  conf.ui_class = "UINothing";
  EXPECT_THROW(UI::OpenSync(conf), Error);
  EXPECT_EQ(UI::Find(conf), nullptr);
  bool goes_on = false;
  UI::OpenAsync(conf, {.and_then = [&] { goes_on = true; }, .wait_other_ui = false}).Forget();
  EXPECT_TRUE(goes_on) << "who waits for its end";
  EXPECT_EQ(UI::windows_count(), 0);
}

TEST(Ui, DrawsEachWindowAboveThoseBeforeIt) {
  TestUi game;
  EXPECT_EQ(UI::GetNewSortingOrder(), 1000);
  auto& first = UI::OpenSync<Plain>();
  EXPECT_EQ(OrderOf(first), 1000);  // its own layout's 0, and 1000
  // The order that a window's layout has counts, too.
  UI::OpenAsync<Derived>(
      {.pre_init = [](Derived& window) { AsComponent<Canvas>(window.Owner()).order = 5000; }, .wait_other_ui = false})
      .Forget();
  game.Step(0.5f);
  EXPECT_EQ(OrderOf(*UI::Find<Derived>()), 6000);
  UI::Close<Derived>({.immediately = true});
  first.CloseSelf();
  EXPECT_EQ(UI::GetNewSortingOrder(), 0);  // only one that closes is left
}

TEST(Ui, LocksInputAsOftenAsItIsAsked) {
  TestUi game;
  auto& window = game.Open<Plain>();
  int taps = 0;
  window.Part("ok_btn").OnPress([&] { ++taps; });
  UI::EnableInput(false);
  UI::EnableInput(false);
  UI::EnableInput(true);
  game.Tap("ok_btn");
  EXPECT_EQ(taps, 0);
  UI::InAnimation(false);  // nobody holds one: this takes nothing from others
  EXPECT_FALSE(UI::input_enabled());
  UI::EnableInput(true);
  UI::EnableInput(true);
  EXPECT_EQ(UI::input_disabled_stack(), 0);
  game.Tap("ok_btn");
  EXPECT_EQ(taps, 1);

  UI::EnableInput(false);
  UI::EnableInput(false);
  UI::ForceUnlockAllInput();
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_EQ(game.log.size(), 1u);

  EXPECT_FALSE(UI::override_decor_input_enabled());
  UI::decor_input_enabled(true);
  EXPECT_TRUE(UI::override_decor_input_enabled() && UI::decor_input_enabled());
  UI::decor_input_enabled(false);
}

TEST(Ui, SellsNothingToWhoTapsBeforeTheWindowIsSeen) {
  TestUi game;
  for (const bool stays : {true, false}) {
    game.Open<Sale>();
    EXPECT_FALSE(UI::input_enabled());
    if (!stays) UI::Close<Sale>({.immediately = true});
    game.Step(stays ? SellsForMoney::FIRST_MOMENT : 0.1f);
    EXPECT_TRUE(UI::input_enabled());
    UI::Close<Sale>({.immediately = true});
  }
}

TEST(Ui, OffersTheBackKeyFromTheTopDown) {
  TestUi game;
  EXPECT_FALSE(UI::HandleAndroidBackButton());
  game.Open<Through>();
  UI::OpenSync<Plain>();
  auto& top = UI::OpenSync<Through>();         // takes the place of the other
  EXPECT_TRUE(UI::HandleAndroidBackButton());  // swallowed by what moves
  EXPECT_EQ(top.asked, 0);
  game.Step(0.5f);
  EXPECT_FALSE(UI::HandleAndroidBackButton());  // the top has closed the one below, which is not asked any more
  EXPECT_EQ(top.asked, 1);

  int overridden = 0;
  UI::AndroidBackButtonOverrideSet([&] { ++overridden; });
  EXPECT_TRUE(UI::HandleAndroidBackButton());
  UI::AndroidBackButtonOverrideClear();
  EXPECT_EQ(overridden, 1);
  EXPECT_EQ(top.asked, 1);
}

// The tint

float ShownTint() {
  const Ref<SceneObject> tint = UI::background_tint_go;
  return tint->IsActive() ? std::max(UI::background_tint->image->color.a, 0.0f) : 0;
}

// What the tint and its copy below it cover together.
float Dimness() {
  const float below = UI::background_tint->crossfade->IsActive() ? UI::background_tint->crossfade_image->color.a : 0;
  return 1 - (1 - ShownTint()) * (1 - std::max(below, 0.0f));
}

TEST(Ui, DimsWhatLiesBehindTheTopmostWindowThatAsksForIt) {
  TestUi game;
  game.Open<Plain>();
  EXPECT_EQ(ShownTint(), 0);
  auto& dialog = game.Open<Dialog>();
  EXPECT_NEAR(ShownTint(), 0.9f, 0.01f);
  EXPECT_EQ(UI::background_tint->canvas->order, OrderOf(dialog) - 500);
  EXPECT_TRUE(UI::RequiresUserInteraction());

  // The tint moves up without letting the screen light up, and comes back.
  auto& above = UI::OpenSync<OtherDialog>();
  for (float lowest = 1; !UI::input_enabled() || lowest == 1; game.Step()) {
    lowest = std::min(lowest, Dimness());
    EXPECT_NEAR(lowest, 0.9f, 0.01f);
  }
  EXPECT_EQ(UI::background_tint->canvas->order, OrderOf(above) - 500);
  above.CloseSelf();
  game.Step(1);
  EXPECT_EQ(UI::background_tint->canvas->order, OrderOf(dialog) - 500);
  EXPECT_NEAR(ShownTint(), 0.9f, 0.01f);

  game.Tap({20, 20});  // on the tint: the window above it closes
  game.Step(1);
  EXPECT_FALSE(UI::Exists<Dialog>());
  EXPECT_EQ(ShownTint(), 0);
  EXPECT_FALSE(UI::RequiresUserInteraction());
}

TEST(Ui, KeepsTheTintBelowTheTopmostWindowHoweverFastTheyChange) {
  TestUi game;
  const auto tint_is_below = [](const UIWindowBase& window) {
    EXPECT_NEAR(ShownTint(), 0.9f, 0.01f);
    return UI::background_tint->canvas->order == OrderOf(window) - 500;
  };
  UI::OpenSync<Dialog>();
  game.Step(0.05f);  // the tint still appears below the first
  auto& second = UI::OpenSync<OtherDialog>();
  UI::GetClassMeta(WindowClass::Of<Plain>()).has_background_tint(true);
  auto& third = UI::OpenSync<Plain>();
  game.Step(1);
  EXPECT_TRUE(tint_is_below(third));
  third.CloseSelf();
  game.Step(1);
  EXPECT_TRUE(tint_is_below(second));
  UI::GetClassMeta(WindowClass::Of<Plain>()).has_background_tint(false);

  // A window that still loads is not in its place yet.
  struct Extra : IUIExtraAssetDeps {
    void AddAssetsToPreload(const WindowClass&, std::vector<Assets::PreloadRequest>& assets) override {
      assets.push_back({"ui/test_dialog_extra"});
    }
  } extra;
  UI::RegisterAssetDeps(extra);
  UI::OpenAsync<Dialog>({.wait_other_ui = false}).Forget();
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<Dialog>(UI::Loading) != nullptr; }));
  second.CloseSelfImmediately();
  game.Step(1);
  EXPECT_TRUE(tint_is_below(*UI::Find<Dialog>()));
  UI::extra_asset_deps.clear();
}

TEST(Ui, StaysDimWhileTheNextWindowIsOnItsWay) {
  TestUi game;
  game.Open<Dialog>().CloseSelf();
  float lowest = 1;
  for (int frame = 0; frame < 60; ++frame, game.Step()) {
    if (frame == 6) UI::OpenAsync<OtherDialog>().Forget();
    lowest = std::min(lowest, Dimness());
  }
  EXPECT_NEAR(lowest, 0.9f, 0.01f);
}

TEST(Ui, HidesTheTintOfAWindowThatWasDestroyed) {
  TestUi game;
  game.Open<Dialog>().Owner().Destroy();
  game.Step(4 * Harness::FRAME);
  EXPECT_GT(ShownTint(), 0);
  game.Step(0.5f);
  EXPECT_EQ(ShownTint(), 0);
}

TEST(Ui, ReturnsTheTintWhenAWindowHasNoClosingAnimation) {
  TestUi game;
  auto& dialog = game.Open<Dialog>();
  UI::OpenAsync<OtherDialog>({.pre_init = [](OtherDialog& window) { Animate(window, R"({"states": {"opened": {}}})"); },
                              .wait_other_ui = false})
      .Forget();
  game.Step(0.5f);
  UI::Close<OtherDialog>();
  game.Step(0.5f);
  EXPECT_FALSE(UI::Exists<OtherDialog>());
  EXPECT_EQ(UI::background_tint->canvas->order, OrderOf(dialog) - 500);
  EXPECT_NEAR(ShownTint(), 0.9f, 0.01f);
}

TEST(Ui, CrossfadesLikeOneLayer) {
  for (const auto& [above, below] :
       std::initializer_list<std::pair<float, float>>{{0, 0.9f}, {0.5f, 0.8f}, {0.9f, 0}, {0.95f, -1}, {0.995f, 0}})
    EXPECT_NEAR(UIBackgroundTint::CrossfadeAlpha(above), below, 1e-4f) << above;
}

// Appearance of windows

constexpr const char* LONG_CLOSE = R"({"start": "opened", "states": {
  "open": {"length": 0.2, "then": "opened"}, "opened": {},
  "close": {"length": 1, "events": [[0.5, "closed"]], "then": "gone"}, "gone": {}}})";

TEST(Ui, HoldsOthersBackUntilTheClosingWindowLetsThem) {
  TestUi game;
  UI::OpenAsync<Plain>({.pre_init = [](Plain& window) { Animate(window, LONG_CLOSE); }}).Forget();
  game.Step(0.5f);
  UI::Close<Plain>();
  auto& next = UI::OpenSync<Dialog>();
  EXPECT_FALSE(next.Owner().IsActive());  // it has its turn after the closing one
  game.Step(0.4f);
  EXPECT_FALSE(UI::Find<Dialog>());
  game.Step(0.2f);
  EXPECT_TRUE(UI::Find<Dialog>());  // at the event, while the animation goes on
  EXPECT_TRUE(UI::ExistsUI<Plain>(UI::Closing));
  game.Step(0.6f);
  EXPECT_FALSE(UI::Exists<Plain>());
}

TEST(Ui, CountsNoMoreTimeOnAWindowThatCloses) {
  TestUi game;
  std::uint32_t seconds = 0;
  const auto count = [&](Plain& window) {
    Animate(window, LONG_CLOSE);
    auto& timer = window.Owner().Add<TimerView>();
    timer.format = TimerView::Format::Raw;
    timer.end_time_text = "over";
    timer.Init([&] { return seconds; });
  };
  UI::OpenAsync<Plain>({.pre_init = count}).Forget();
  game.Step(0.5f);
  UI::Close<Plain>();
  seconds = 3000;  // the next round
  game.Step(0.2f);
  EXPECT_EQ(AsComponent<Label>(UI::Find<Plain>(UI::Closing)->Owner()).text, "over");
}

TEST(Ui, ClosesAtOnceWhatWaitsUnseenForItsTurn) {
  TestUi game;
  UI::OpenAsync<Plain>({.pre_init = [](Plain& window) { Animate(window, LONG_CLOSE); }}).Forget();
  game.Step(0.5f);
  UI::Close<Plain>();
  UI::OpenAsync<Dialog>({.pre_init = [](Dialog& window) { Animate(window, LONG_CLOSE); }}).Forget();
  game.Step(0.2f);
  ASSERT_TRUE(UI::ExistsUI<Dialog>(UI::Loading));
  UI::Close<Dialog>();
  EXPECT_FALSE(UI::Exists<Dialog>());
  game.Step(1);
  EXPECT_TRUE(UI::windows.empty());
}

// A change of scene closes all windows, also those that are closing.
TEST(Ui, TellsAWindowOnceThatItCloses) {
  TestUi game;
  int closings = 0;
  const auto count = [&](Plain& window) { window.closings = &closings; };
  UI::OpenAsync<Plain>({.init = count, .pre_init = [](Plain& window) { Animate(window, LONG_CLOSE); }}).Forget();
  game.Step(0.5f);
  UI::Close<Plain>();
  game.Step(0.2f);
  UI::CloseAllExcept({});
  EXPECT_TRUE(UI::windows.empty());
  EXPECT_EQ(closings, 1);
}

// Who waits for a part of the window may play something on it then.
TEST(Ui, ClosesAWindowToItsEndWhateverPlaysOnIt) {
  TestUi game;
  UI::OpenAsync<Plain>({.pre_init = [](Plain& window) { Animate(window, LONG_CLOSE); }}).Forget();
  game.Step(0.5f);
  UI::Close<Plain>();
  game.Step(0.2f);
  UI::Find<Plain>(UI::Closing)->anims->PlayOpenAnim();
  EXPECT_TRUE(UI::ExistsUI<Plain>(UI::Closing));
  game.Step(1);
  EXPECT_TRUE(UI::windows.empty());
}

// A scene of the story does so.
TEST(Ui, LetsWhatFollowsAWindowCloseAllAtOnce) {
  TestUi game;
  UI::OpenAsync<Plain>(
      {.init = [](Plain& window) { Animate(window, LONG_CLOSE); }, .and_then = [] { UI::CloseAllImmediately(); }})
      .Forget();
  game.Step(0.5f);
  UI::Find<Plain>()->CloseSelf();
  EXPECT_TRUE(UI::windows.empty());
  game.Open<Plain>();
}

TEST(Ui, LetsAWindowChooseItsAnimationBeforeItPlays) {
  TestUi game;
  auto& window = UI::OpenSync<Chooser>();
  game.Step(0.1f);
  const Animator& animator = *window.anims->helper->animator;
  EXPECT_FALSE(animator.IsIn("open"));
  window.anims->PlayOpenAnim();
  game.Step(0.05f);
  EXPECT_TRUE(animator.IsIn("open"));
}

}  // namespace
}  // namespace game
