#include "app/script_bindings.h"

#include "records/registry.h"
#include "script/native.h"
#include "script/natives/core_natives.h"
#include "world/world_natives.h"

namespace game {

namespace {

// The easing curves, by the numbers that scripts and configuration use.
constexpr EnumItem kEasings[] = {
    {"Linear", 0},           {"ExpoEaseIn", 2},        {"ExpoEaseOut", 3},        {"QuadraticEaseIn", 4},
    {"QuadraticEaseOut", 5}, {"QuadraticEaseInOut", 6}, {"ElasticEaseInOut", 7},   {"CircEaseIn", 8},
    {"BackEaseIn", 9},       {"BackEaseOut", 10},      {"QuarticEaseOut", 11},    {"QuarticEaseIn", 12},
    {"SinusoidalEaseIn", 13}, {"SinusoidalEaseOut", 14}, {"CubicEaseIn", 15},     {"CubicEaseOut", 16},
};
constexpr EnumTable kTweenFuncType{"TweenFuncType", false, std::size(kEasings), kEasings};

}  // namespace

void VEXA_DLL_AutoBindings::Register(GlobalScope& symbols) {
  for (const EnumTable* enumeration : allEnums()) RegisterEnum(symbols, *enumeration);
  RegisterEnum(symbols, kTweenFuncType);
}

void VEXA_AutoBindings::Register(GlobalScope& symbols) {
  VEXA_DLL_AutoBindings::Register(symbols);
  for (const NativeList* feature : {&DiagnosticNatives(), &ReflectionNatives(), &VectorNatives(), &WorldNatives()})
    feature->Register(symbols);
}

}  // namespace game
