#include "app/script_bindings.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(ScriptBindings, RegisterWithoutConflicts) {
  const auto symbols = SymbolTable::CreateBuiltins();
  VEXA_Bindings().Register(*symbols);
  const std::pair<const char*, const char*> signatures[] = {
      {"check", "void^(bool)"},         {"Check", "void^(bool)"},    {"Debug", "void^(string,Component)"},
      {"TypeOf", "Type^(string,bool)"}, {"New", "any^(Type,any[])"}, {"NewTR", "TR^(Vector3,Quaternion)"},
      {"Atoi", "int^(string)"},
  };
  for (const auto& [name, signature] : signatures) {
    const auto* function = dynamic_cast<FuncSymbol*>(symbols->resolve(name));
    ASSERT_TRUE(function) << name;
    EXPECT_EQ(function->GetFuncType().GetName().s, signature);
  }
  const auto& quaternion = dynamic_cast<ClassSymbol&>(*symbols->resolve("Quaternion"));
  EXPECT_EQ(quaternion.ResolveMember("angles")->type->Get(), dynamic_cast<Type*>(symbols->resolve("Vector3")))
      << "a type may be named before it is there";
  EXPECT_THROW(VEXA_Bindings().Register(*symbols), UserError);
}

}  // namespace
}  // namespace game
