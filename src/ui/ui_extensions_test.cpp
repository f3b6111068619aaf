#include "ui/ui_extensions.h"

#include <gtest/gtest.h>

#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "testing/harness.h"
#include "testing/test_windows.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/widgets/ui_standalone_f_text.h"

namespace game {
namespace {

using namespace UIExtensions;

struct Fills : testing::Test {
  Image& Box(Vec2 size) {
    auto& image = SceneObject::Create("box").Add<Image>();
    image.Rectangle().SetSize(size);
    return image;
  }
  Harness game;
};

TEST_F(Fills, PicturesIntoBoxes) {
  const auto wide = Sprite::Make("wide", Picture(200, 100));
  for (const auto& [fit, size] :
       std::initializer_list<std::pair<SpriteFit, Vec2>>{{SpriteFit::PreserveWidth, {50, 25}},
                                                         {SpriteFit::PreserveHeight, {160, 80}},
                                                         {SpriteFit::FitInto, {50, 25}},
                                                         {SpriteFit::ByImage, {200, 100}},
                                                         {SpriteFit::None, {50, 80}}}) {
    Image& image = Box({50, 80});
    SetImage(image, *wide, fit);
    EXPECT_EQ(image.Rectangle().Size(), size) << int(fit);
    EXPECT_EQ(image.sprite, wide.get());
  }
  Image& image = Box({50, 80});
  SetImage(image, "");
  EXPECT_FALSE(image.sprite);
  SetQuestIcon(image, "ui/panel");
  EXPECT_EQ(std::max(image.Rectangle().Size().x, image.Rectangle().Size().y), 155);
}

TEST_F(Fills, OnePictureAfterTheOtherIntoTheSameBox) {
  const auto wide = Sprite::Make("wide", Picture(200, 100)), tall = Sprite::Make("tall", Picture(100, 200));
  Image& image = Box({80, 80});
  for (int i = 0; i < 3; ++i) {
    SetImage(image, *wide, SpriteFit::FitInto);
    EXPECT_EQ(image.Rectangle().Size(), Vec2(80, 40));
    SetImage(image, *tall, SpriteFit::FitInto);
    EXPECT_EQ(image.Rectangle().Size(), Vec2(40, 80));
  }
}

TEST_F(Fills, SmallLayoutsIntoPictures) {
  for (const auto& [fit, scale] :
       std::initializer_list<std::pair<SpriteFit, Vec3>>{{SpriteFit::None, {1, 1, 1}},
                                                         {SpriteFit::PreserveHeight, {2, 1, 1}},
                                                         {SpriteFit::PreserveWidth, {1, 0.5f, 1}},
                                                         {SpriteFit::ByImage, {2, 0.5f, 1}},
                                                         {SpriteFit::FitInto, {0.5f, 0.5f, 1}}}) {
    Image& image = Box({100, 100});
    SceneObject& icon = SceneObject::Create("icon");
    icon.Add<RectTransform>().SetSize({50, 200});
    SetPrefab(image, icon, fit);
    EXPECT_EQ(icon.transform.LocalScale(), scale) << int(fit);
    EXPECT_EQ(icon.Parent(), &image.Owner());
    EXPECT_FALSE(image.IsEnabled());
  }
}

TEST_F(Fills, NumbersIntoTexts) {
  auto& label = SceneObject::Create("label").Add<Label>();
  for (const auto& [before, after] : std::initializer_list<std::pair<const char*, const char*>>{
           {"", "7"}, {"x", "7"}, {"07", "07"}, {"7 ", "7"}, {"99999999999", "7"}}) {
    label.text = before;
    SetNumIfChanged(label, 7);
    EXPECT_EQ(label.text, after);
  }
  ItemAmount item;
  item.proto_id = 12;
  item.amount = 5;
  EXPECT_EQ(FmtAmount(item), "x5");
  EXPECT_EQ(FmtDiscount(30), "-30%");
  EXPECT_EQ(Trace(item), "12 x5");
  EXPECT_EQ(FmtCoins(12500), Format("{0:N0}", {12500}));
}

TEST_F(Fills, OneChildOfABox) {
  SceneObject& root = SceneObject::Create("box");
  for (const char* name : {"a", "b", "c"}) SceneObject::Create(name, &root);
  SelectBoxSprite(root, 1);
  EXPECT_TRUE(!root.Find("a")->IsActive() && root.Find("b")->IsActive() && !root.Find("c")->IsActive());
  SelectBoxSprite(root, 9);
  EXPECT_FALSE(root.Find("b")->IsActive());
}

TEST_F(Fills, PanelsWithTheirAnimation) {
  SceneObject& plain = SceneObject::Create("plain");
  SetActiveWithAnimation(plain, false);
  EXPECT_FALSE(plain.IsActive());
  SceneObject& panel = SceneObject::Create("panel");
  auto& animator = panel.Add<Animator>();
  animator.SetSource(Data::Parse(R"({"states": {"closed": {}, "open": {"length": 0.1, "then": "opened"}, "opened": {},
                                     "close": {"length": 0.1, "then": "closed"}}})"));
  panel.SetActive(false);
  SetActiveWithAnimation(panel, true);
  game.Step(0.05f);
  EXPECT_TRUE(animator.IsIn("open"));
  game.Step(0.2f);
  SetActiveWithAnimation(panel, true);  // not once more
  game.Step(0.05f);
  EXPECT_TRUE(animator.IsIn("opened"));
  SetActiveWithAnimation(panel, false);
  game.Step(0.05f);
  EXPECT_TRUE(animator.IsIn("close") && panel.IsActive());
}

TEST_F(Fills, NamesWithWhatMayStandInThem) {
  game.AddInterface();
  SceneObject& object = SceneObject::Create("field");
  auto& field = object.Add<InputField>();
  SetupForNames(field, {.limit = true, .focus = true});
  Input::Get().TypeText(" Ann  O''Neil$ Й5 and more");
  game.Step();
  game.Step();
  EXPECT_EQ(field.Text(), "Ann O'Neil");
}

class From final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "From";
  static inline UIMeta Meta{.prefab = "ui/test_from"};
};
class To final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "To";
  static inline UIMeta Meta{.prefab = "ui/test_to", .type = UIType::DIALOG};
};
class Below final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Below";
  static inline UIMeta Meta{.prefab = "ui/test_below", .type = UIType::DIALOG};
};

TEST(WindowFlow, ComesBackOrEndsWithTheOther) {
  TestUi game;
  game.Open<Below>();  // what answers a tap doesn't wait for it
  auto& from = game.Open<From>();
  YieldTempTo<To>(from);
  game.Step(1);
  EXPECT_TRUE(from.anims->helper->animator->IsIn("closed"));
  UI::Close<To>();
  game.Step(1);
  EXPECT_TRUE(from.anims->helper->animator->IsIn("opened"));
  FlowInto<To>(from);
  game.Step(1);
  EXPECT_TRUE(UI::Exists<From>() && UI::Exists<To>());
  UI::Close<To>();
  game.Step(1);
  EXPECT_EQ(UI::windows_count(), 1);
}

TEST(InfoText, StandsAtItsElementForAMoment) {
  TestUi game;
  auto& window = game.Open<To>();
  AsComponent<Canvas>(window.Owner()).sorting_layer = "Settings";
  const Place element = window.Part("locked_btn");
  ShowInfoFText(element, "Not yet", true, 800, 320);
  game.Step(0.5f);
  const auto* text = UI::Find<UIStandaloneFText>();
  ASSERT_TRUE(text);
  EXPECT_FALSE(UI::input_enabled());
  EXPECT_EQ(AsComponent<Canvas>(text->Owner()).sorting_layer, SortingLayer("Settings"));
  EXPECT_EQ(game.Text("wrapper/dialog_anim/text"), "Not yet");
  game.Step(0.6f);
  EXPECT_TRUE(UI::input_enabled());
  EXPECT_FALSE(UI::Exists<UIStandaloneFText>());
  ShowInfoFText(element, "Tap on", false, 800, 320);
  game.Step(0.1f);
  EXPECT_TRUE(UI::input_enabled());
  ShowInfoFText(SceneObject::Create("elsewhere"), "Nowhere");
  EXPECT_EQ(UI::windows_count(), 2);
}

}  // namespace
}  // namespace game
