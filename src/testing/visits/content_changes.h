// ChangesOf lists what the maker's next release may do to a record: each list, text, reference and record in it can be
// emptied, and lists become shorter, longer or take another order. It follows the field tables, so it knows no record
// by name.
//
//   for (const std::string& change : ChangesOf(configs.Get<ConfBase>("@regatta")))  // "@regatta stages one less"
//     Release(change, game.folder);
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "save/configs.h"

namespace game {

// ChangesOf never removes the whole record, for nobody removes one that the game can't live without.
std::vector<std::string> ChangesOf(Configs& content, ConfBase& record);

// Gives the player the packed records with this change, as a download does. The next start reads them.
void Release(const std::string& change, const std::filesystem::path& players_folder);

}  // namespace game
