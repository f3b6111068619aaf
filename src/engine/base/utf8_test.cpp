#include "engine/base/utf8.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Utf8, RepairsWhatIsNoText) {
  struct Case {
    std::string text, repaired;
  };
  const std::string mark = "\xEF\xBF\xBD";
  for (const Case& c :
       {Case{"", ""}, Case{"plain ascii text", "plain ascii text"},
        Case{"\xD0\xB4\xE2\x82\xAC\xF0\x9F\x8F\xA0", "\xD0\xB4\xE2\x82\xAC\xF0\x9F\x8F\xA0"},
        Case{"a\xFF"
             "b",
             "a" + mark + "b"},
        Case{"cut \xE2\x82", "cut " + mark}, Case{"\xC0\x80", mark + mark}, Case{"\xED\xA0\x80", mark + mark + mark},
        Case{"\xF4\x90\x80\x80", mark + mark + mark + mark}}) {
    EXPECT_EQ(RepairedUtf8(c.text), c.repaired);
    EXPECT_EQ(IsValidUtf8(c.text), c.text == c.repaired) << c.text;
  }
}

}  // namespace
}  // namespace engine
