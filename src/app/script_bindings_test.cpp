#include "app/script_bindings.h"

#include <gtest/gtest.h>

#include <sstream>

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

// A script that is checked can't use a class that a signature names and nobody registers.
TEST(ScriptBindings, NameOnlyTypesThatAreThere) {
  const auto symbols = SymbolTable::CreateBuiltins();
  VEXA_Bindings().Register(*symbols);
  const auto expect_there = [&](const Symbol& user, const TypeRefPtr& type) {
    if (!type || type->name.s.find('^') != std::string::npos) return;
    std::istringstream names(type->name.s);
    for (std::string name; std::getline(names, name, ',');) {
      while (name.ends_with("[]")) name.resize(name.size() - 2);
      EXPECT_TRUE(dynamic_cast<Type*>(symbols->resolve(name))) << user.name.s << " names " << type->name.s;
    }
  };
  const auto expect_signature = [&](const FuncSymbol& function) {
    expect_there(function, function.GetFuncType().ret_type);
    for (const FuncArgSymbol* argument : function.GetArgs()) expect_there(function, argument->type);
  };
  for (const auto& symbol : symbols->GetMembers()) {
    if (const auto* function = dynamic_cast<const FuncSymbol*>(symbol.get())) expect_signature(*function);
    const auto* owner = dynamic_cast<const ClassSymbol*>(symbol.get());
    if (!owner) continue;
    for (const auto& member : owner->GetMembers()) {
      if (const auto* method = dynamic_cast<const FuncSymbol*>(member.get()))
        expect_signature(*method);
      else
        expect_there(*member, member->type);
    }
  }
}

}  // namespace
}  // namespace game
