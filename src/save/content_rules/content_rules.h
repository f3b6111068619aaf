// FindMistakes tells what the game can't work with in the maker's content. The packer refuses such content, so no
// feature need ask for it. The limits of a single field stand in its schema ("at_least 1"); what concerns several
// fields or records is a rule of its feature, in this folder.
#pragma once

#include <string>
#include <vector>

namespace game {

class Configs;

struct ContentMistake {
  std::string record;  // "@limits"
  std::string what;    // "has no ads_box"
};
std::vector<ContentMistake> FindMistakes(Configs& content);

}  // namespace game
