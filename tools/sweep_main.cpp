// Plays on after each change that the maker's content may see.
//
//   house_sweep [VISIT...]          all visits, or those named; CHANGES says how many changes each gets at most
//   house_sweep VISIT 'CHANGE'...   these changes again, as the report names them
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string_view>
#include <thread>

#include "testing/visits/sweep.h"
#include "testing/visits/visits.h"

using namespace game;

int main(int argc, char** argv) {
  const auto number = [](const char* name, int otherwise) {
    const char* const given = std::getenv(name);
    return given ? std::atoi(given) : otherwise;
  };
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // several write at once
  const char* const seed = std::getenv("SEED");
  Sweep sweep(seed ? seed : "");
  if (argc > 2 && std::strchr(argv[2], ' ')) {
    sweep.Run(FindVisit(argv[1]), {argv + 2, argv + argc});
  } else {
    std::vector<GameState> visits;
    for (const std::string_view name : std::span(argv + 1, argv + argc)) visits.push_back(FindVisit(name));
    sweep.Run(visits.empty() ? AllVisits() : visits, std::size_t(number("CHANGES", INT_MAX)),
              number("JOBS", int(std::thread::hardware_concurrency())));
  }
  std::printf("%d changes, %d stops, %d losses\n", sweep.changes(), sweep.stops(), sweep.losses());
  return sweep.stops() > 0;
}
