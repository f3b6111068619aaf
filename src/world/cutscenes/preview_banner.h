// PreviewBanner is the panel that says above a cutscene what it advertises, with a button that ends the scene.
#pragma once

#include <string>

#include "ui/windows/ui_window_base.h"

namespace game::PreviewBanner {

void Setup(UIWindowBase& window, std::string text);
// Recoloured gives the text's stressed words another colour: their red suits paper, and is too dark for a banner.
std::string Recoloured(std::string text, const std::string& colour);

}  // namespace game::PreviewBanner
