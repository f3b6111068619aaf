// UTF-8 texts: whether one is well formed, and its characters one by one.
#pragma once

#include <string>
#include <string_view>

#include "engine/engine_ns.h"

namespace game {

inline constexpr char32_t REPLACEMENT_CHARACTER = 0xFFFD;

bool isValidUtf8(std::string_view text);
std::string repairedUtf8(std::string_view text);  // with U+FFFD for what is not UTF-8

// Takes the first character off a text that is not empty; U+FFFD for bytes that are none.
char32_t nextUtf8(std::string_view& text);
void appendUtf8(std::string& text, char32_t character);

}  // namespace game
