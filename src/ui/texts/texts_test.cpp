/*
 * Tests the text components against a running interface: the validator, typing that ends with the
 * back key, links, and floating texts with their pool. Each test builds a small layout, acts as
 * the player would and steps the game on.
 */
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/input/input.h"
#include "testing/test_windows.h"
#include "ui/texts/f_text.h"
#include "ui/texts/text_field_validate_i18n.h"
#include "ui/texts/ui_url_click_listener.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

TEST(TextValidator, FindsWordsThatWereNeverTranslated) {
  TestUi game;
  game.Build(R"({"label": {"text": ""}})");
  const auto& validator = game.Get("label").Add<TextFieldValidateI18N>();
  // The last two texts begin with invisible marks, and these alone make the word Play valid.
  const std::pair<const char*, bool> cases[] = {{"", true},           {"x12", true},       {"$4.99", true},
                                                {"RUB 99", true},     {"Play", false},     {"Играть", false},
                                                {"\u200BPlay", true}, {"\u2060Play", true}};
  for (const auto& [text, is_valid] : cases) {
    Place(game.Get("label")).Write(text);
    EXPECT_EQ(validator.IsValid(), is_valid) << text;
  }
}

TEST(InputField, KeepsWhatWasTypedWhenTheBackKeyEndsTheEditing) {
  TestUi game;
  game.Build(R"({"name": {"layout": "kit/input"}})");
  auto& field = AsComponent<InputField>(game.Get("name"));
  field.SetText("Bo");
  UIExtensions::SetupInputField(field);
  // The second round types nothing, so it checks that the field still holds Bob after an editing
  // without changes.
  for (const char* typed : {"b", ""}) {
    game.Tap("name");
    Input::Get().TypeText(typed);
    game.Step();
    // The interface reports the key as handled because a field is being edited; PressBack then
    // ends the editing.
    EXPECT_TRUE(UI::HandleAndroidBackButton());
    game.PressBack();
    EXPECT_FALSE(field.IsEditing());
    EXPECT_EQ(field.Text(), "Bob");
  }
}

TEST(Links, OpenWhenTheyAreTapped) {
  TestUi game;
  game.Build(R"({"terms": {"text": "read the <link=https://example.org>long terms</link> with care"}})");
  std::vector<std::string> opened;
  UIUrlClickListener::Setup(AsComponent<Label>(game.Get("terms"))).open_link = [&](auto& link) {
    opened.push_back(link);
  };
  game.Tap(Vec2{30, 30});
  game.Tap("terms");
  // Two taps went before, but the link may have opened only once.
  EXPECT_EQ(opened, std::vector<std::string>{"https://example.org"});
}

TEST(FloatingText, ShowsItsStyleAloneAndGoesBackToThePool) {
  TestUi game;
  // At scale 2 the hit ends after 0.15 + 0.55 / 2 = 0.425 s, within the first step of 0.5 s. The
  // critical one ends after 1.0 s, within the second step, at 1.05 s.
  const Ref<FText> hit = &FText::Create("12", {}, EnumFTextStyle::HIT, 2);
  const Ref<FText> critical = &FText::Create("99", {}, EnumFTextStyle::CRITICAL_HIT);
  EXPECT_FALSE(Place(hit->Owner())["txt_critical_hit"]->IsActive());
  game.Step(0.5f);
  EXPECT_FALSE(hit->Owner().IsActive());
  EXPECT_EQ(game.Text("txt_critical_hit"), "99");
  // The same address shows that the released entity was lent out again.
  EXPECT_EQ(&FText::Create("1", {}, EnumFTextStyle::HIT), hit.Get());
  game.Step(0.55f);
  EXPECT_FALSE(critical->Owner().IsActive());
  EXPECT_THROW(FText::Create("0", {}, EnumFTextStyle::NONE), Error);
}

}  // namespace
}  // namespace game
