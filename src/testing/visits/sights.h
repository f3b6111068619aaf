// Sights are what a play has shown, so that it can be compared with the same play under other content.
//
//   Sights sights;
//   sights.NoteWindows();
//   std::string loss = sights.LossAgainst(usual);  // "no UIRegatta"; empty: there is none
#pragma once

#include <filesystem>
#include <set>
#include <string>

namespace game {

struct Sights {
  static constexpr const char* STOPS = "stops: ";

  std::string stop;  // why the play has not come to its end
  std::set<std::string> windows, icons, faults;
  std::string told;  // to the maker, in the log

  void NoteWindows(const std::string& when = "");
  void NoteIcons();                                    // the house's
  std::string LossAgainst(const Sights& usual) const;  // the worst kind of them

  // Copies of the game hand them over in files.
  void Save(const std::filesystem::path& file) const;
  static Sights Load(const std::filesystem::path& file);
};

}  // namespace game
