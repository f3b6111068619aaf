// Starts the game in a scratch folder from one of the rig's named states, and leaves it to a person.
#include <cstdio>
#include <string_view>

#include "engine/device/program.h"
#include "engine/device/screen.h"
#include "testing/game/played_game.h"
#include "testing/visits/text_faults.h"
#include "testing/visits/visits.h"

using namespace game;

namespace {

void ListVisits() {
  std::puts("tools/visit NAME [--russian] [--size 1600x900] [--headless --seconds 1 --shot picture.png]\n");
  for (const GameState& visit : AllVisits()) std::printf("  %-28s %s\n", visit.name.c_str(), visit.about.c_str());
}

void PrintErrors(const LogEvent& event) {
  if (event.kind >= LogKind::Error) std::fprintf(stderr, "error: %s\n", event.text.c_str());
}

bool Visit(GameState state, const ProgramOptions& options) {
  const auto before_start = std::move(state.before_start);
  state.before_start = [&](PlayedGame& game) {
    Screen::Get().Resize(options.width, options.height);
    game.ExpectError("");  // they are printed
    if (before_start) before_start(game);
  };
  PlayedGame game(state);
  if (state.lead) state.lead(game);
  if (!options.headless) return PlayFrames(options);
  game.Step(float(options.seconds));
  if (!options.shot.empty()) game.SavePicture(options.shot);
  for (const std::string& fault : FindTextFaults(state.language)) std::printf("%s\n", fault.c_str());
  return true;
}

}  // namespace

int main(int argc, char** argv) {
  ProgramOptions options;
  options.title = Settings::CLIENT_APP_NAME;
  if (!options.Read(argc, argv)) return 2;
  std::string_view name;
  EnumLanguage language = EnumLanguage::en;
  for (const std::string_view argument : std::span(argv + 1, argv + argc)) {
    if (argument == "--russian")
      language = EnumLanguage::ru;
    else
      name = argument;
  }
  if (name.empty() || name == "--help") return ListVisits(), 0;

  const Subscription printing = ListenToLog(PrintErrors);
  return RunOnScreen(options, [&] {
    GameState state = FindVisit(name);
    state.language = language;
    return Visit(std::move(state), options);
  });
}
