/*
 * Implements the script functions for messages, errors, conversions, time and chance, and lists
 * them under their script names in DiagnosticNatives. A native reports trouble either by throwing
 * Error or by returning Fail, which scripts can tell apart. The time functions read the clock of
 * the current Scenes, so their values change as the scenes step.
 */
#include <charconv>
#include <cmath>

#include "core/coding/crc32.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "script/natives/core_natives.h"

namespace game {

namespace {

void Script_DebugBreak() {}  // nobody watches a game that runs outside of a development environment
void Script_Debug(const std::string&, const ObjectRef&) {}
// Only reports the message; the script goes on, unlike after Script_Throw. The second argument is
// ignored.
void Script_Error(const std::string& msg, const ObjectRef&) {
  Util::Error(msg);
}
void Script_Warn(const std::string&, const ObjectRef&) {}
void Script_Throw(const std::string& msg) {
  throw Error(msg);
}
OrFail<void> Script_Check(bool cond) {
  if (!cond) return Fail{};
  return {};
}
void Script_VarDump(const ScriptValue&) {}

float Script_Floor(float num) {
  return std::floor(num);
}

// Accepts blanks around the number and one leading plus, which from_chars would refuse. "+-5"
// keeps its plus, so that it is refused rather than read as -5.
int Script_Atoi(const std::string& str) {
  const char* const space = " \t\n\v\f\r";
  const std::size_t first = str.find_first_not_of(space);
  std::string_view digits = first == str.npos ? std::string_view() : std::string_view(str).substr(first);
  // For an empty view find_last_not_of gives npos, and npos + 1 wraps to 0, so the view stays
  // empty and from_chars reports an error.
  digits = digits.substr(0, digits.find_last_not_of(space) + 1);
  if (digits.starts_with('+') && !digits.starts_with("+-")) digits.remove_prefix(1);
  int number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  // The error code catches missing digits and overflow; the end pointer catches leftovers, such as
  // the ".2" of "4.2".
  if (error != std::errc() || end != digits.data() + digits.size()) throw Error("No whole number: \"" + str + "\"");
  return number;
}

std::int32_t Script_ToInt(const ScriptValue& v) {
  return v->obj().Unbox<std::int32_t>();
}

// An empty object gives an empty text instead of being unboxed.
std::string Script_ToString(const ScriptValue& v) {
  return v->obj() ? v->obj().Unbox<std::string>() : "";
}

std::uint32_t Script_CRC32(const std::string& str) {
  return Crc32::Compute({reinterpret_cast<const std::uint8_t*>(str.data()), str.size()});
}

// The delta is taken off before the wait, so the current tick counts. With 0.5 seconds and steps
// of 0.25, two ticks suspend and the third finishes; zero or less doesn't suspend at all.
Wait<> Script_Wait(float sec) {
  for (float total_time = sec; total_time > 0;) {
    total_time -= Scenes::Get().clock.delta;
    co_await NextTick{};
  }
}
float Script_Time() {
  return Scenes::Get().clock.time;
}
float Script_Dt() {
  return Scenes::Get().clock.delta;
}
float Script_Rand() {
  return Random::Shared().Value();
}
std::uint32_t NextId() {
  return Script_NextId::Gen();
}

}  // namespace

// C, R and R_ are declared with a signature only and have no C++ function in this list.
const NativeList& DiagnosticNatives() {
  static const NativeList natives{
      Fn("DebugBreak", Script_DebugBreak),
      Fn("Debug", Script_Debug, {"msg", "agent:Component"}, ObjectRef()),
      Fn("Error", Script_Error, {"msg", "agent:Component"}, ObjectRef()),
      Fn("Warn", Script_Warn, {"msg", "agent:Component"}, ObjectRef()),
      Fn("Throw", Script_Throw, {"msg"}),
      Fn("Check", Script_Check, {"cond"}),
      Fn("VarDump", Script_VarDump, {"val"}),
      Fn("Floor", Script_Floor, {"num"}),
      Fn("Atoi", Script_Atoi, {"str"}),
      Fn("ToInt", Script_ToInt, {"v"}),
      Fn("ToString", Script_ToString, {"v"}),
      Fn("CRC32", Script_CRC32, {"str"}),
      DeclareOnly("C", "int", {"strid:string"}),
      DeclareOnly("R", "string", {"str:string"}),
      DeclareOnly("R_", "string", {"str:string"}),
      Fn("Wait", Script_Wait, {"sec"}),
      Fn("Time", Script_Time),
      Fn("Dt", Script_Dt),
      Fn("Rand", Script_Rand),
      Fn("NextId", NextId),
  };
  return natives;
}

}  // namespace game
