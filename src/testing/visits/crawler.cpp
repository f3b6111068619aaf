/*
 * Walks through the game depth first: it taps each control in reach in a copy of the game, and
 * counts and prints what goes wrong. Crawl starts a copy for each state and Visit leads the game
 * there; then PressAll and Press call each other until the limit of presses is reached or no new
 * control is left. Counters and hashes of seen names lie in notes, which the copies share, so a
 * child's findings outlive it and no two copies follow the same lead. What changes in the game
 * itself stays in the copy that changed it.
 */
#include "testing/visits/crawler.h"

#include <cstdio>

#include "account/profile/player_profile.h"
#include "common/l.h"
#include "engine/canvas/button.h"
#include "testing/visits/reach.h"
#include "testing/visits/text_faults.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

constexpr float LONGEST_WAIT = 120;   // of the player, for servers that don't answer
constexpr float LONGEST_CLOSING = 3;  // of a window that leads to the next one
constexpr double LATE = 6;            // by then a player has closed what asked

// Joins the open windows with the paths of the controls in reach, so the same window with another
// set of buttons counts as a new situation.
std::string Situation(const PlayedGame& game) {
  std::string all = game.OpenWindows();
  for (const Selectable* control : ControlsInReach()) all += ' ' + control->Owner().Path();
  return all;
}

// Answer and AreAway both end in default, an empty Mishap; for AreAway, Visit sets the gateway's
// is_away instead. StaySilent is an answer that comes a day late, far beyond LONGEST_WAIT.
Mishap MishapOf(Crawler::Servers servers) {
  switch (servers) {
    case Crawler::Servers::AnswerLate: return Mishap::Late(LATE);
    case Crawler::Servers::Refuse: return Mishap::Refused();
    case Crawler::Servers::BreakOff: return Mishap::LostRequest();
    case Crawler::Servers::StaySilent: return Mishap::Late(RunningGame::DAY);
    default: return {};
  }
}

}  // namespace

Crawler::Crawler(Servers does, int most_presses_in_a_row) : servers(does), most_presses(most_presses_in_a_row) {}

int Crawler::presses() const {
  return notes->presses;
}

int Crawler::windows() const {
  return notes->windows;
}

int Crawler::faults() const {
  return notes->faults;
}

void Crawler::Crawl(const std::vector<GameState>& states, int at_once) {
  InCopies(states.size(), at_once, [&](std::size_t i) { InACopy(states[i].name, [&] { Visit(states[i]); }); });
}

void Crawler::Visit(GameState state) {
  // A state with before_start keeps its own choice; the derby's visits, for example, ask for a
  // server themselves.
  if (servers != Servers::Answer && !state.before_start) state.with_server = true;
  // The length of the name picks the language, so a state is played in the same one on each run:
  // "clubs" has 5 letters and gets ru, "derby_race" has 10 and gets en.
  state.language = state.name.size() % 2 == 0 ? EnumLanguage::en : EnumLanguage::ru;
  PlayedGame game(state);
  game.ExpectError("[TECH_SUPPORT_UPDATE]");               // goes to support with whoever asks for it
  game.ExpectError("Suspicious payment - empty rewards");  // some have none
  game.ExpectError("doesn't look like an account transfer code");
  if (servers != Servers::Answer) game.ExpectError("Restore remote error");
  if (state.lead) state.lead(game);
  game.Step(2);
  std::string& name = G::self->player_profile->name;
  if (name.empty()) name = "42";  // clubs let nobody go without one
  // Set only after the lead has run, so that the way to the state is played with servers that
  // answer.
  game.gateway.otherwise = MishapOf(servers);
  game.gateway.is_away = servers == Servers::AreAway;
  // Errors of the lead are told here under the state's name; otherwise the first press would be
  // blamed for them.
  Check(game, state.name);
  PressAll(game, state.name, 0);
}

// Later on only what no other way has led to.
void Crawler::PressAll(PlayedGame& game, const std::string& trail, int presses_so_far) {
  // Ends the recursion: with a limit of 1, Press comes back here with 1 and nothing more is
  // tapped.
  if (presses_so_far == most_presses) return;
  // A fork copies memory but not files, so what a press has saved to the folder is undone before
  // the next control gets its turn.
  const KeptFolder kept(game.folder);
  for (const Selectable* control : ControlsInReach()) {
    const std::string path = control->Owner().Path();
    // From the state itself each control is pressed, even if another state has led to it already.
    // IsNew stands first in the condition so that these names are recorded too.
    if (!IsNew(game.OpenWindows() + path) && presses_so_far > 0) continue;
    // Keeps the last two parts of the path: in "window/panel/close_btn" the slashes are at 12 and
    // 6, which leaves "panel/close_btn". With fewer than two slashes rfind gives npos, npos + 1 is
    // 0, and the whole path stays.
    const std::size_t parent = path.rfind('/', path.rfind('/') - 1);
    const std::string next = trail + " > " + path.substr(parent + 1);
    const Vec2 point = Harness::ScreenPoint(control->Owner());
    InACopy(next, [&] { Press(game, next, point, presses_so_far + 1); });
    kept.Restore();
  }
}

void Crawler::Press(PlayedGame& game, const std::string& trail, Vec2 point, int presses_so_far) {
  ++notes->presses;
  // Counted before the tap, so that windows which were waiting already aren't held against this
  // press.
  const int waiting = UI::ActiveWindow::CountWaiting();
  game.Tap(point);
  // A second copy leaves while the answer is still on its way; this one stays and waits for it.
  if (servers == Servers::AnswerLate) InACopy(trail, [&] { GoHome(game, trail + " and leaves at once"); });
  game.Step(1.5f);
  Wait(game, trail);
  if (!game.StepUntil([=] { return UI::ActiveWindow::CountWaiting() <= waiting; }, LONGEST_CLOSING))
    Tell(trail, "a window waits unseen behind " + game.OpenWindows());
  Check(game, trail);
  // Kept in a variable because IsNew also records the name: asking again would give false.
  const bool is_new = IsNew(Situation(game));
  if (is_new) InACopy(trail, [&] { ReadTexts(game, trail); });
  PressAll(game, trail, presses_so_far);
  // Comes last because it leaves the place whose controls PressAll has to find.
  if (is_new) GoHome(game, trail + " and goes home");
}

void Crawler::GoHome(PlayedGame& game, const std::string& trail) {
  FindTheWayHome(game);
  if (IsTheEnd(game)) return;
  // Lets the answers arrive that were still under way when the player left, so that Check sees
  // what they do to a game that has moved on.
  if (servers == Servers::AnswerLate) game.Step(LATE);
  Wait(game, trail);
  if (!game.StepUntil([] { return !UI::Exists<UILongLoadingIndicator>(); }, LONGEST_WAIT))
    Tell(trail, "the player is told to wait for ever");
  Check(game, trail);
}

void Crawler::Wait(PlayedGame& game, const std::string& trail) {
  if (!game.StepUntil(IsWaitOver, LONGEST_WAIT)) Tell(trail, "input stays locked: " + game.OpenWindows());
}

// errors_seen is plain memory and goes along into a forked copy, so a child starts after the
// errors that its parent has told. Debts have no such mark and are told at each check that finds
// them.
void Crawler::Check(const PlayedGame& game, const std::string& trail) {
  const auto errors = game.UnexpectedErrors();
  for (; errors_seen < errors.size(); ++errors_seen) Tell(trail, errors[errors_seen]->text);
  if (const std::string debts = game.Debts(); !debts.empty()) Tell(trail, "debts: " + debts);
  for (const auto& window : UI::windows)
    if (IsNew(std::string(window->type.Name()))) ++notes->windows;
}

// ReadTexts waits until everything has flown to its place.
void Crawler::ReadTexts(PlayedGame& game, const std::string& trail) {
  game.Step(3);
  for (const std::string& fault : FindTextFaults(L::language()))
    if (IsNew(fault)) Tell(trail, fault);
}

// Ties the trail to whatever fault game::InACopy reports, such as a crash, so that the message
// names the presses that led there. Without game:: the name would mean this member.
void Crawler::InACopy(const std::string& trail, const std::function<void()>& act) {
  game::InACopy(act, [&](const std::string& fault) { Tell(trail, fault); });
}

void Crawler::Tell(const std::string& trail, const std::string& fault) {
  ++notes->faults;
  std::printf("%s: %s\n", trail.c_str(), fault.c_str());
}

// A set of hashes without locks, as copies may ask at the same time. Two names with an equal hash
// count as one.
bool Crawler::IsNew(const std::string& name) {
  // The lowest bit is set because 0 marks a free place; a hash of 6 is stored as 7.
  const std::size_t hash = std::hash<std::string>()(name) | 1;
  for (std::size_t place = hash;; ++place) {
    std::size_t there = 0;
    // Takes the place if it is free; if not, there receives the hash that holds it. With 7 at
    // place 7, a hash of (1 << 20) + 7 also starts at place 7, finds a stranger and goes on to 8.
    if (notes->names[place % std::size(notes->names)].compare_exchange_strong(there, hash)) return true;
    if (there == hash) return false;
  }
}

}  // namespace game
