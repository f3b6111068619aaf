/*
 * Gathers the windows, icons and text faults of a play, and tells what it lost against a usual
 * one. The sets drop repeats and keep their order, so equal plays compare and save alike. A saved
 * line begins with one character for its kind, which Load sorts by.
 */
#include "testing/visits/sights.h"

#include <algorithm>
#include <fstream>

#include "common/l.h"
#include "engine/canvas/button.h"
#include "testing/visits/reach.h"
#include "testing/visits/text_faults.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

// What the first has and the second lacks.
std::string Missing(const std::set<std::string>& all, const std::set<std::string>& some) {
  std::string missing;
  for (const std::string& one : all)
    if (!some.contains(one)) missing += (missing.empty() ? "" : ", ") + one;
  return missing;
}

}  // namespace

void Sights::NoteWindows(const std::string& when) {
  for (const auto& window : UI::windows) windows.insert(std::string(window->type.Name()) + when);
  for (const std::string& fault : FindTextFaults(L::language())) faults.insert(fault);
}

// Markers stand in the world, and go as it moves.
void Sights::NoteIcons() {
  for (const Selectable* control : ControlsInReach()) {
    const std::string path = control->Owner().Path();
    // Keeps the last two names of a path: "hud/left/shop/btn" becomes "shop/btn". A path with
    // fewer slashes stays whole, as npos plus one is zero.
    const std::size_t parent = path.rfind('/', path.rfind('/') - 1);
    if (path.find("mark") == std::string::npos) icons.insert(path.substr(parent + 1));
  }
}

std::string Sights::LossAgainst(const Sights& usual) const {
  const std::string why = told.empty() ? "" : " (" + told + ")";
  // The first kind of loss found is the only one told.
  if (!stop.empty()) return STOPS + stop + why;
  if (const std::string gone = Missing(usual.windows, windows); !gone.empty()) return "no " + gone + why;
  if (const std::string gone = Missing(usual.icons, icons); !gone.empty()) return "no icon " + gone + why;
  // Compared the other way round: a fault counts when the usual play lacks it.
  return Missing(faults, usual.faults);
}

void Sights::Save(const std::filesystem::path& file) const {
  std::ofstream lines(file);
  const auto write = [&](char kind, std::string one) {
    // An entry must stay on one line, or Load would take its rest for another entry.
    std::ranges::replace(one, '\n', ' ');
    lines << kind << one << '\n';
  };
  write('!', stop);
  write('t', told);
  for (const std::string& one : windows) write('w', one);
  for (const std::string& one : icons) write('i', one);
  for (const std::string& one : faults) write('f', one);
}

Sights Sights::Load(const std::filesystem::path& file) {
  Sights sights;
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) {
    // Save puts a kind on every line, so none is empty; substr would throw on an empty one.
    const std::string one = line.substr(1);
    switch (line[0]) {
      case '!': sights.stop = one; break;
      case 'w': sights.windows.insert(one); break;
      case 't': sights.told = one; break;
      case 'i': sights.icons.insert(one); break;
      case 'f': sights.faults.insert(one); break;
    }
  }
  return sights;
}

}  // namespace game
