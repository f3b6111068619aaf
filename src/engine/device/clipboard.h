// The clipboard has the text that the player copied, here or in another program. Without a window it is the program's
// own.
#pragma once

#include <string>

namespace engine {

std::string ClipboardText();
void SetClipboardText(const std::string& text);

}  // namespace engine
