/*
 * Runs the whole registration against a scope of built-ins and compares what arrives with known
 * totals and names. The first test registers everything twice, the second time to see the clash
 * reported. The other test loads a single group into an empty scope and looks closely at one
 * enumeration.
 */
#include "script/binding/auto_bindings.h"

#include <gtest/gtest.h>

#include "script/modules/builtin_symbols.h"

namespace game {
namespace {

TEST(AutoBindings, DefineEveryNameOnceInOrder) {
  const std::unique_ptr<GlobalScope> globs = SymbolTable::CreateBuiltins();
  // Members keep the order of definition, so this count is also the index of the first name that
  // Register adds.
  const int builtins = globs->GetMembers().Count();
  VEXA_DLL_AutoBindings::Register(*globs);

  const SymbolsDictionary& names = globs->GetMembers();
  int enums = 0, items = 0;
  for (const SymbolPtr& symbol : names) {
    const auto* en = dynamic_cast<const EnumSymbol*>(symbol.get());
    if (!en) continue;
    ++enums;
    items += en->GetMembers().Count();
  }
  EXPECT_EQ(enums, 259);
  EXPECT_EQ(items, 2833);
  EXPECT_EQ(names[builtins].name.s, "EnumServerError");
  EXPECT_EQ(names[names.Count() - 1].name.s, "EnumTmntPromotion");

  try {
    VEXA_DLL_AutoBindings::Register(*globs);
    FAIL() << "the names were taken";
  } catch (const UserError& error) {
    EXPECT_EQ(std::string(error.what()), names[builtins].Location() + ": already defined symbol 'EnumServerError'");
  }
}

TEST(AutoBindings, ItemsKeepTheirOrderAndValues) {
  GlobalScope globs;
  VEXA_AutoBindings_DLL::Register(6, globs);
  const auto* status = dynamic_cast<const EnumSymbol*>(globs.resolve("EnumClientPaymentStatus"));
  ASSERT_TRUE(status);
  EXPECT_EQ(status->ToString(), "enum " + status->name.ToString() + ":{PENDING,VERIFIED,COMPLETE}");
  const auto* complete = dynamic_cast<const EnumItemSymbol*>(status->resolve("COMPLETE"));
  ASSERT_TRUE(complete);
  // Items stand in the table's order, not by number: COMPLETE is listed last and yet is 0.
  EXPECT_EQ(complete->val, 0);
  EXPECT_EQ(complete->GetName().s, "EnumClientPaymentStatus");
}

}  // namespace
}  // namespace game
