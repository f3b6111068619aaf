/*
 * Fills a preview's top panel and recolours the stressed words of its text.
 */
#include "world/cutscenes/preview_banner.h"

#include <string_view>
#include <utility>

#include "ui/place.h"

namespace game {

void PreviewBanner::Setup(UIWindowBase& window, std::string text) {
  window.Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_text").Write(std::move(text));
  window.Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").OnPress([&window] { window.CloseSelf(); });
}

std::string PreviewBanner::Recoloured(std::string text, const std::string& colour) {
  constexpr std::string_view ON_PAPER = "#a9070a";
  // The search goes on after the inserted colour, so even a colour equal to ON_PAPER can't be
  // found again and loop forever.
  for (auto at = text.find(ON_PAPER); at != text.npos; at = text.find(ON_PAPER, at + colour.size()))
    text.replace(at, ON_PAPER.size(), colour);
  return text;
}

}  // namespace game
