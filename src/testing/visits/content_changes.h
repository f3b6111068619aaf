// ChangesOf lists what the maker's next release may do to a record: each list, text, reference and record in it can be
// emptied, and lists become shorter, longer or take another order. It follows the field tables, so it knows no record
// by name.
//
//   for (const std::string& change : ChangesOf(configs.Get<ConfBase>("@regatta")))  // "@regatta stages one less"
//     Release({change}, game.folder);
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "save/configs.h"

namespace game {

void LoadPacked(Configs& content);  // for a visit may have changed what its game has

std::vector<std::string> ChangesOf(Configs& content, ConfBase& record);
bool MayRelease(const std::vector<std::string>& changes);  // the packer refuses the others

std::string RecordOf(const std::string& change);  // its name

// Gives the player the packed records with these changes, as a download does. The next start reads them.
void Release(const std::vector<std::string>& changes, const std::filesystem::path& players_folder);
void TakeBack(const std::filesystem::path& players_folder);  // and the next start has the packed records again

}  // namespace game
