// Reading and writing UTF-8, one character at a time. What is no character reads as U+FFFD.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

char32_t NextCharacter(std::string_view text, std::size_t& at);
std::size_t PreviousCharacter(std::string_view text, std::size_t at);  // where the one before begins
void AppendCharacter(std::string& text, char32_t character);

}  // namespace engine
