/*
 * Checks how a Label counts, wraps, sizes and draws its text, chiefly by comparing the rectangles
 * of its characters. The fixture builds one label in a window; a test sets its text and size and
 * reads the result right away, with a frame or a drawing in between where pictures are compared.
 * Characters are counted from 0 with the markup left out. y grows upwards, so a smaller y means a
 * lower line.
 */
#include "engine/canvas/label.h"

#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/device/program.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/fonts.h"
#include "testing/harness.h"

namespace engine {
namespace {

TEST(Fonts, EveryFaceComesWithThePackagesThatAreInstalled) {
  EXPECT_TRUE(Fonts::Get().HasAllFaces()) << "tools/packages.txt lacks a font's package";
}

class LabelTest : public testing::Test {
 protected:
  LabelTest() {
    game_.AddInterface();
    SceneObject& window = SceneObject::Create("window");
    window.Add<CanvasScaler>();
    window.Add<Canvas>();
    label_ = &SceneObject::Create("txt", &window).Add<Label>();
    label_->Rectangle().SetSize({400, 300});
  }

  // Stands before label_ because the constructor builds the scene on it. The label belongs to its
  // scene object, so the pointer holds only as long as that lives.
  Harness game_;
  Label* label_;
};

TEST_F(LabelTest, MarkupIsNotCountedAndWhatIsNoMarkupIsText) {
  const struct {
    const char* text;
    // A sprite and a line break count as one each: sprite, 5, break and é make 4. Letters are
    // counted, not bytes. A colour given as "red" is no markup, so its 11 signs and the x make 12.
    int characters;
  } cases[] = {
      {"<color=#a8090c>двойной</color> <b>x2</b>", 10},
      {"<sprite=0>5<br><size=120%>é</size>", 4},
      {"a < b, <3 and <unknown>", 23},
      {"<color=red>x", 12},
      {"안녕 こんにちは", 8},
      {"", 0},
  };
  for (const auto& test : cases) {
    label_->text = test.text;
    EXPECT_EQ(label_->CharacterCount(), test.characters) << test.text;
  }
}

TEST_F(LabelTest, WordsStayWholeWithTheirSigns) {
  label_->Rectangle().SetSize({240, 300});
  label_->text = "Collect seven cherries";
  EXPECT_EQ(label_->LineCount(), 2);
  EXPECT_GT(label_->CharacterRect(8).y, label_->CharacterRect(14).y);  // "seven" | "cherries"
  EXPECT_EQ(label_->CharacterRect(8).y, label_->CharacterRect(0).y);
  // A French sign has a blank of its own before it, and takes its word along to the next line.
  for (const char* text : {"Collect seven cherries\u202f!", "Collect seven cherries !", "Collect seven « cherry »"}) {
    label_->text = text;
    // One unit less than the text needs in a single line, so its end has to wrap. In these three
    // texts 12 is the last letter of "seven", 14 begins the second line and 23 is the last
    // character.
    label_->Rectangle().SetSize({label_->PreferredSize(0).x - 1, 300});
    EXPECT_GT(label_->CharacterRect(12).y, label_->CharacterRect(14).y) << text;
    EXPECT_EQ(label_->CharacterRect(14).y, label_->CharacterRect(23).y) << text;
  }
  // Six signs fit; the full stop takes the one before it along to the next line.
  label_->Rectangle().SetSize({200, 300});
  label_->text = "あいうえおか。きく";
  EXPECT_EQ(label_->CharacterRect(5).y, label_->CharacterRect(6).y);
  EXPECT_GT(label_->CharacterRect(4).y, label_->CharacterRect(6).y);
}

TEST_F(LabelTest, NoWordIsLeftAloneInTheLastLine) {
  label_->text = "one two three four five six";
  // Wide enough for a single line, as the difference of two x is a width only while both
  // characters share a line.
  label_->Rectangle().SetSize({2000, 300});
  const float width = label_->CharacterRect(24).x - label_->CharacterRect(0).x;  // "six" is too much
  label_->Rectangle().SetSize({width, 300});
  // Finds the index where the second line begins. The loop needs a second line to come to an end.
  const auto second_line = [&] {
    int first = 0;
    while (label_->CharacterRect(first).y == label_->CharacterRect(0).y) ++first;
    return first;
  };
  // Filling the first line would break at 24 and leave "six" alone; the balanced break comes
  // before "four", at 14.
  EXPECT_EQ(second_line(), 14) << "one two three | four five six";
  label_->text += "\nseven";
  EXPECT_EQ(second_line(), 14) << "each paragraph by itself";
  label_->align_x = AlignX::Left;
  EXPECT_EQ(second_line(), 14);
  label_->text = "one two three four five six 7";
  EXPECT_EQ(second_line(), 24) << "two words may stay below lines that aren't centred";
  label_->text = "one two three four five six";
  label_->rich = false;
  EXPECT_EQ(second_line(), 24) << "nothing jumps while a player types";
}

TEST_F(LabelTest, AWordOfOneLetterStaysWithTheNextOne) {
  label_->align_x = AlignX::Left;
  label_->text = "post with a cat inside";
  label_->Rectangle().SetSize({2000, 300});
  // Ends at the left side of the a in "cat", so "post with a" fits, and merely filling the line
  // would leave "a" at its end.
  const float width = label_->CharacterRect(13).x - label_->CharacterRect(0).x;  // "cat" is too much
  label_->Rectangle().SetSize({width, 300});
  EXPECT_EQ(label_->CharacterRect(9).y, label_->CharacterRect(0).y);
  EXPECT_EQ(label_->CharacterRect(10).y, label_->CharacterRect(12).y) << "post with | a cat inside";
}

TEST_F(LabelTest, JapaneseLinesEndWithAPhraseWhereTheyCan) {
  const struct {
    const char* text;
    // too_wide is the character that no longer fits, second_line the one that begins the next
    // line. In the first case 0 to 9 fit, yet the break goes back to 7, behind the phrase's を.
    int too_wide, second_line;  // characters
  } cases[] = {
      {"コレクションを完成させよう", 10, 7},
      {"これを持つお茶会です", 7, 3},
      {"Facebookでログイン", 11, 9},
      {"あと30日間です", 5, 2},
      {"ハンマーとグローブ", 7, 5},
      {"ロイヤルカード", 4, 4},  // no phrase ends here
      {"あとでお試しください", 9, 6},
      {"どこにもいなかった", 8, 5},
      {"クリア終了", 4, 3},
      {"おしまいだよ", 5, 3},  // no letter is left alone
  };
  for (const auto& test : cases) {
    label_->text = test.text;
    label_->Rectangle().SetSize({2000, 300});
    const float width = label_->CharacterRect(test.too_wide).Right() - label_->CharacterRect(0).x;
    label_->Rectangle().SetSize({width - 1, 300});
    EXPECT_EQ(label_->CharacterRect(0).y, label_->CharacterRect(test.second_line - 1).y) << test.text;
    EXPECT_GT(label_->CharacterRect(0).y, label_->CharacterRect(test.second_line).y) << test.text;
  }
}

TEST_F(LabelTest, AutoSizeShrinksUntilTheTextFitsAndNoFurtherThanItMay) {
  label_->Rectangle().SetSize({150, 40});
  label_->min_size = 10;
  label_->text = "Play";
  EXPECT_EQ(label_->FontSize(), 32);
  label_->text = "Continue playing";
  EXPECT_LT(label_->FontSize(), 32);
  // The preferred width is that at the full font size of 32, so it is scaled to the size in use.
  // 151 allows one unit above the rectangle's 150.
  EXPECT_LE(label_->PreferredSize(0).x * label_->FontSize() / 32, 151);
  label_->min_size = 30;
  // A hundred letters without a blank can't fit into 150 by 40 at size 30, so shrinking stops at
  // min_size and the text stays too large.
  label_->text = std::string(100, 'w');
  EXPECT_EQ(label_->FontSize(), 30);
}

TEST_F(LabelTest, LinksAreFoundWhereTheyAreWritten) {
  label_->text = "Read <link=terms>the terms</link> first";
  const auto at = [&](int character) { return label_->LinkAt(label_->CharacterRect(character).Center()); };
  EXPECT_EQ(at(0), "");
  // "the terms" takes up characters 5 to 13, so 6 lies within the link, and 0 and 16 lie on either
  // side of it.
  EXPECT_EQ(at(6), "terms");
  EXPECT_EQ(at(16), "");
  const Camera& camera = *game_.Get("interface/camera").Get<Camera>();
  const Vec2 middle = label_->CharacterRect(7).Center();
  // The same kind of point goes from the label's space to the world and on to the screen, which
  // LinkAt has to undo with the camera.
  EXPECT_EQ(label_->LinkAt(camera.WorldToScreen(label_->Placement().PointToWorld(middle)).XY(), camera), "terms");
}

// Every language of the game has letters of its own, not the sign for a missing one.
TEST_F(LabelTest, LettersOfAllLanguagesAreThere) {
  const auto picture_of = [&](const char* text) {
    label_->text = text;
    game_.Step();
    return DrawPicture().pixels;
  };
  // A code point for private use stands in for a letter that the fonts lack; its picture is what
  // the others must differ from.
  const auto missing = picture_of("\U0010fffd");
  for (const char* letter : {"ß", "é", "ñ", "ç", "İ", "ж", "ё", "한", "を", "庭", "…"})
    EXPECT_NE(picture_of(letter), missing) << letter;
  EXPECT_EQ(picture_of("1\u202f234\u200b\u2060"), picture_of("1 234"))
      << "a French number, and marks that only code reads";
  EXPECT_TRUE(game_.log.empty());
}

// Letters on show stay as they are while large ones come and go.
TEST_F(LabelTest, LettersThatNobodyShowsAnyMoreMakeRoom) {
  label_->text = "Play";
  const auto before = DrawPicture().pixels;
  Label& growing = *label_->Owner().Clone(label_->Owner().Parent()).Get<Label>();
  growing.Rectangle().SetAnchoredPosition({5000, 0});
  growing.text = "WM";
  // Sixty draws at sizes from 340 to 399 ask for ever new large letters, while "Play" is on show
  // and has to keep its own.
  for (growing.font_size = 340; growing.font_size < 400; ++growing.font_size) DrawPicture();
  EXPECT_LE(Fonts::Get().PageCount(), 10);
  // growing refers into the destroyed object and must not be used from here on.
  growing.Owner().Destroy();
  game_.Step();
  EXPECT_EQ(DrawPicture().pixels, before);
}

}  // namespace
}  // namespace engine
