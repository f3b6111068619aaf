/*
 * Checks an address before handing it to the system, and shows a message if the check or the
 * opening fails.
 */
#include "services/browser.h"

#include <algorithm>

#include "common/l.h"
#include "engine/device/program.h"
#include "ui/dialogs/ui_message.h"

namespace game {

std::function<bool(const std::string&)> Browser::system = OpenWebPage;

bool Browser::IsWebAddress(std::string_view url) {
  constexpr std::size_t LONGEST = 8192;
  if (!url.starts_with("https://") && !url.starts_with("http://")) return false;
  const std::string_view rest = url.substr(url.find("//") + 2);
  const bool has_host = !rest.empty() && rest.find_first_of("/?#") != 0;
  // Taken as unsigned char so that bytes from 0x80 up, as in UTF-8 text, can't turn negative and
  // count as c <= ' '.
  const auto is_foreign = [](unsigned char c) {
    return c <= ' ' || c == 0x7F || std::string_view("\"<>\\`").find(char(c)) != std::string_view::npos;
  };
  return has_host && url.size() <= LONGEST && std::ranges::none_of(url, is_foreign);
}

bool Browser::TryOpen(const std::string& url) {
  return IsWebAddress(url) && system(url);
}

void Browser::Open(const std::string& url) {
  if (TryOpen(url)) return;
  UIMessage::Show(L::T("Не получилось"), L::T("Эту страницу сейчас не открыть."), L::T("Понятно"));
}

}  // namespace game
