// Bundles may name files that hold an entry's bytes. A bundle comes from outside, so what it names lies below the
// folder of the packed content, and is a plain file of a sensible size.
#pragma once

#include <string>

namespace game {

std::string ReadReferencedFile(const std::string& path);  // throws Error for any other

}  // namespace game
