// Starts the game in a scratch folder from one of the rig's named states, and leaves it to a person. With --album it
// draws many of them instead, one picture each.
#include <algorithm>
#include <cstdio>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/device/program.h"
#include "engine/device/screen.h"
#include "records/enum_names.h"
#include "shop/billing/stores/payment_api_debug.h"
#include "testing/game/played_game.h"
#include "testing/visits/text_faults.h"
#include "testing/visits/visits.h"

using namespace game;

namespace {

void ListVisits() {
  std::puts(
      "tools/visit NAME [--language de] [--size 1600x900] [--later DAYS] [--headless --seconds 1 --shot picture.png]");
  std::puts(
      "tools/visit @RECORD   opens any level, scene or task: @m3/levels/022, @cutscenes/hall/floor, "
      "@quest/01/intro/0090_clock");
  std::puts(
      "tools/visit --headless --album FOLDER [NAME...]   draws these, or all, and names the faults of their texts\n");
  for (const GameState& visit : AllVisits()) std::printf("  %-28s %s\n", visit.name.c_str(), visit.about.c_str());
}

void PrintErrors(const LogEvent& event) {
  if (event.kind >= LogKind::Error) std::fprintf(stderr, "error: %s\n", event.text.c_str());
}

// The days pass while the visit's window is open, so that what it offers may be over.
bool Visit(GameState state, const ProgramOptions& options, int days_later) {
  // The visit's own before_start is wrapped, so that the screen has its size before it runs. The
  // wrapper refers to locals, so it mustn't be called after Visit returns.
  const auto before_start = std::move(state.before_start);
  state.before_start = [&](PlayedGame& game) {
    Screen::Get().Resize(options.width, options.height);
    game.ExpectError("");  // they are printed
    if (before_start) before_start(game);
  };
  PlayedGame game(state);
  if (state.lead) state.lead(game);
  // With --later 3 the calendar moves by three days, after two seconds of play and before three
  // more.
  if (days_later != 0) {
    game.Step(2);
    game.MoveCalendar(days_later * game.DAY);
    game.Step(3);
  }
  if (!options.headless) {
    PaymentAPIDebug::asks_first = true;
    return PlayFrames(options);
  }
  // Without a window the game runs for the seconds asked, then comes the picture, then the faults
  // of the texts. Faults are printed but don't change the result.
  game.Step(float(options.seconds));
  if (!options.shot.empty()) game.SavePicture(options.shot);
  for (const std::string& fault : FindTextFaults(state.language)) std::printf("%s\n", fault.c_str());
  return true;
}

// Draws the visits named, or all, into files of their names.
bool DrawAlbum(const std::string& folder, const std::vector<std::string_view>& names, EnumLanguage language,
               const ProgramOptions& options, int days_later) {
  // The order is that of AllVisits, whatever the order of the names, and a name that it doesn't
  // have draws nothing.
  for (const GameState& visit : AllVisits()) {
    if (!names.empty() && std::ranges::find(names, visit.name) == names.end()) continue;
    GameState state = visit;
    state.language = language;
    ProgramOptions each = options;
    // Takes the place of a --shot from the command line, so that the pictures don't overwrite each
    // other.
    each.shot = folder + "/" + visit.name + ".png";
    std::printf("%s\n", visit.name.c_str());
    Visit(std::move(state), each, days_later);
    std::fflush(stdout);
  }
  return true;
}

// Tries the values from 0 up to ja, so ja has to stay the last language; one added behind it
// wouldn't be found.
std::optional<EnumLanguage> LanguageCalled(std::string_view name) {
  for (std::int32_t value = 0; value <= std::int32_t(EnumLanguage::ja); ++value)
    if (ToEnumName<EnumLanguage>(value) == name) return EnumLanguage(value);
  return {};
}

}  // namespace

int main(int argc, char** argv) {
  ProgramOptions options;
  options.title = Settings::CLIENT_APP_NAME;
  // Read has to take its own options out of argv, as the loop below counts an argument that it
  // doesn't know as a visit's name.
  if (!options.Read(argc, argv)) return 2;
  std::vector<std::string_view> names;
  std::string album;
  int days_later = 0;
  EnumLanguage language = EnumLanguage::en;
  for (int i = 1; i < argc; ++i) {
    // An option at the very end gets an empty value, which means 0 days or no album. The views are
    // whole arguments or a literal, so they end in the zero byte that atoi needs.
    const std::string_view argument = argv[i], value = i + 1 < argc ? argv[i + 1] : "";
    if (argument == "--album") {
      album = value;
      ++i;
    } else if (argument == "--later") {
      days_later = std::atoi(value.data());
      ++i;
    } else if (argument == "--language") {
      const auto named = LanguageCalled(value);
      if (!named) return std::fprintf(stderr, "The game doesn't speak \"%s\".\n", argv[i]), 2;
      language = *named;
      ++i;
    } else {
      names.push_back(argument);
    }
  }
  if (album.empty() && (names.empty() || names[0] == "--help")) return ListVisits(), 0;

  // Held until RunOnScreen returns, so that errors are printed during the whole run.
  const Subscription printing = ListenToLog(PrintErrors);
  return RunOnScreen(options, [&] {
    if (!album.empty()) return DrawAlbum(album, names, language, options, days_later);
    // Only the first name is played; further names matter to an album alone.
    GameState state = FindVisit(names[0]);
    state.language = language;
    return Visit(std::move(state), options, days_later);
  });
}
