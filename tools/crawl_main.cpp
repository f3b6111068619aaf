// Presses everything in the rig's named states, and in what follows from them.
#include <cstdio>
#include <string_view>
#include <thread>

#include "testing/visits/crawler.h"
#include "testing/visits/visits.h"

using namespace game;

int main(int argc, char** argv) {
  constexpr std::string_view SERVERS[] = {"answer", "answer-late", "refuse", "break-off", "stay-silent", "are-away"};
  auto servers = Crawler::Servers::Answer;
  std::vector<GameState> states;
  for (const std::string_view argument : std::span(argv + 1, argv + argc)) {
    const auto* found = std::ranges::find(SERVERS, argument);
    if (found != std::end(SERVERS))
      servers = Crawler::Servers(found - SERVERS);
    else
      states.push_back(FindVisit(argument));
  }
  const char* jobs = std::getenv("JOBS");
  Crawler crawler(servers);
  crawler.Crawl(states.empty() ? AllVisits() : states,
                jobs ? std::atoi(jobs) : int(std::thread::hardware_concurrency()));
  std::printf("%d presses, %d windows, %d faults\n", crawler.presses(), crawler.windows(), crawler.faults());
  return crawler.faults() > 0;
}
