/*
 * Prints numbers held in a Data and compares the text: whole doubles keep a ".0" that integers
 * lack.
 */
#include "engine/base/data.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Data, NumbersComeBackAsTheyWere) {
  // double(0.1f) is about 0.1000000015 and still prints as 0.1, while 1748865600.25, too fine for
  // a float, keeps its fraction.
  const std::pair<Data, const char*> cases[] = {{7, "7"},
                                                {7.0, "7.0"},
                                                {123'456'789, "123456789"},
                                                {4294967295.0, "4294967295.0"},
                                                {double(0.1f), "0.1"},
                                                {0.1, "0.1"},
                                                {1748865600.25, "1748865600.25"}};
  for (const auto& [number, text] : cases) EXPECT_EQ(number.Print(), text);
}

}  // namespace
}  // namespace engine
