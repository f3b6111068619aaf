// Reading and writing UTF-8, one character at a time. What is no character reads as U+FFFD.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

inline constexpr char32_t REPLACEMENT_CHARACTER = 0xFFFD;

char32_t NextCharacter(std::string_view text, std::size_t& at);
char32_t NextCharacter(std::string_view& text);                        // takes it off a text that is not empty
std::size_t PreviousCharacter(std::string_view text, std::size_t at);  // where the one before begins
void AppendCharacter(std::string& text, char32_t character);

bool IsValidUtf8(std::string_view text);
std::string RepairedUtf8(std::string_view text);  // with U+FFFD for what is not UTF-8

std::u32string ToUtf32(std::string_view text);
std::string ToUtf8(std::u32string_view text);

}  // namespace engine
