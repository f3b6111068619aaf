// house_pack <content folder> <folder for the packed files>: bundles that come on demand are not for the program, and
// lie beside that folder, in one that has ".published" behind its name.
#include <cstdio>
#include <exception>

#include "pack.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    std::fprintf(stderr, "usage: %s <content folder> <folder for the packed files>\n", argv[0]);
    return 2;
  }
  try {
    game::PackedContent packed = game::PackContent(argv[1]);
    if (packed.mistakes.empty()) game::RefuseMistakes(packed);
    for (const std::string& mistake : packed.mistakes) std::fprintf(stderr, "%s/%s\n", argv[1], mistake.c_str());
    if (!packed.mistakes.empty()) return 1;
    game::Install(packed.files, argv[2]);
    game::Publish(packed.on_demand, std::string(argv[2]) + ".published");
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
