#include "testing/visits/crawler.h"

#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>

#include "account/profile/player_profile.h"
#include "account/transfer/ui_account_transfer_guide.h"
#include "common/l.h"
#include "engine/base/random.h"
#include "engine/base/task.h"
#include "engine/canvas/button.h"
#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "match3/view/ui_m3.h"
#include "testing/visits/text_faults.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

constexpr int kMostWork = 900;       // seconds of the processor's time for one press: more is an endless loop
constexpr float kLongestWait = 120;  // of the player, for servers that don't answer
constexpr double kLate = 6;          // by then a player has closed what asked

// Whether a tap on its middle is for the control, and not for what lies above it.
bool IsInReach(const Selectable& control) {
  const Vec2 point = Harness::ScreenPoint(control.Owner()), size = Screen::Get().Size();
  if (point.x < 0 || point.y < 0 || point.x >= size.x || point.y >= size.y) return false;
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(point, hits);
  const SceneObject* taker = hits.empty() ? nullptr : hits.front().object.Get();
  while (taker && !taker->Get<PointerClickHandler>()) taker = taker->Parent();
  return taker == &control.Owner() && control.IsInteractable();
}

std::vector<Selectable*> ControlsInReach() {
  std::vector<Selectable*> controls;
  Scenes::Get().Collect(controls);
  std::erase_if(controls, [](const Selectable* control) { return !IsInReach(*control); });
  return controls;
}

std::string Situation(const PlayedGame& game) {
  std::string all = game.OpenWindows();
  for (const Selectable* control : ControlsInReach()) all += ' ' + control->Owner().Path();
  return all;
}

// The indicator stays below a video that it has waited for.
bool IsWaitOver() {
  return UI::input_enabled() && !UI::in_animation() &&
         (!UI::Exists<UILongLoadingIndicator>() || !ControlsInReach().empty());
}

// Scenes that a CutsceneStage plays and the guide to another installation lead nowhere, and who has chosen the servers'
// game waits until they give it.
bool IsTheEnd(const PlayedGame& game) {
  const bool waits_for_servers = game.game_mode() == GameMode::Restoring && UI::Exists<UIMessage>();
  return game.Find("projector") || UI::Exists<UIAccountTransferGuide>() || waits_for_servers;
}

Mishap MishapOf(Crawler::Servers servers) {
  switch (servers) {
    case Crawler::Servers::AnswerLate: return Mishap::Late(kLate);
    case Crawler::Servers::Refuse: return Mishap::Refused();
    case Crawler::Servers::BreakOff: return Mishap::LostRequest();
    case Crawler::Servers::StaySilent: return Mishap::Late(RunningGame::DAY);
    default: return {};
  }
}

// What one copy saves is nothing to the next.
class KeptFolder {
 public:
  explicit KeptFolder(const std::filesystem::path& folder) : folder_(folder) { Copy(folder_, copy_.path); }
  void Restore() const {
    std::filesystem::remove_all(folder_);
    Copy(copy_.path, folder_);
  }

 private:
  static void Copy(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
  }

  const std::filesystem::path folder_;
  const engine::ScratchFolder copy_;
};

}  // namespace

struct Crawler::Notes {
  std::atomic<int> presses, windows, faults;
  std::atomic<std::size_t> names[1 << 20];  // of what was seen, hashed; 0: free
};

Crawler::Crawler(Servers does, int most_presses_in_a_row)
    : servers_(does),
      most_presses_(most_presses_in_a_row),
      notes_(static_cast<Notes*>(
          mmap(nullptr, sizeof(Notes), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))) {
  if (notes_ == MAP_FAILED) throw Error("There is no memory to share");
}

Crawler::~Crawler() {
  munmap(notes_, sizeof(Notes));
}

int Crawler::presses() const {
  return notes_->presses;
}

int Crawler::windows() const {
  return notes_->windows;
}

int Crawler::faults() const {
  return notes_->faults;
}

void Crawler::Crawl(const std::vector<GameState>& states, int at_once) {
  int running = 0;
  for (const GameState& state : states) {
    if (running == at_once) --running, wait(nullptr);
    ++running;
    std::fflush(nullptr);
    if (fork() != 0) continue;
    InACopy(state.name, [&] { Visit(state); });
    _exit(0);
  }
  for (; running > 0; --running) wait(nullptr);
}

void Crawler::Visit(GameState state) {
  if (servers_ != Servers::Answer && !state.before_start) state.with_server = true;
  state.language = state.name.size() % 2 == 0 ? EnumLanguage::en : EnumLanguage::ru;
  PlayedGame game(state);
  game.ExpectError("[TECH_SUPPORT_UPDATE]");               // goes to support with whoever asks for it
  game.ExpectError("Suspicious payment - empty rewards");  // some have none
  game.ExpectError("doesn't look like an account transfer code");
  if (servers_ != Servers::Answer) game.ExpectError("Restore remote error");
  if (state.lead) state.lead(game);
  game.Step(2);
  std::string& name = G::self->player_profile->name;
  if (name.empty()) name = "42";  // clubs let nobody go without one
  game.gateway.otherwise = MishapOf(servers_);
  game.gateway.is_away = servers_ == Servers::AreAway;
  Check(game, state.name);
  PressAll(game, state.name, 0);
}

// Later on only what no other way has led to.
void Crawler::PressAll(PlayedGame& game, const std::string& trail, int presses_so_far) {
  if (presses_so_far == most_presses_) return;
  const KeptFolder kept(game.folder);
  for (const Selectable* control : ControlsInReach()) {
    const std::string path = control->Owner().Path();
    if (!IsNew(game.OpenWindows() + path) && presses_so_far > 0) continue;
    const std::size_t parent = path.rfind('/', path.rfind('/') - 1);
    const std::string next = trail + " > " + path.substr(parent + 1);
    const Vec2 point = Harness::ScreenPoint(control->Owner());
    InACopy(next, [&] { Press(game, next, point, presses_so_far + 1); });
    kept.Restore();
  }
}

void Crawler::Press(PlayedGame& game, const std::string& trail, Vec2 point, int presses_so_far) {
  ++notes_->presses;
  game.Tap(point);
  if (servers_ == Servers::AnswerLate) InACopy(trail, [&] { GoHome(game, trail + " and leaves at once"); });
  game.Step(1.5f);
  Wait(game, trail);
  Check(game, trail);
  const bool is_new = IsNew(Situation(game));
  if (is_new) InACopy(trail, [&] { ReadTexts(game, trail); });
  PressAll(game, trail, presses_so_far);
  if (is_new) GoHome(game, trail + " and goes home");
}

// Some windows want an answer before they let the player go.
void Crawler::GoHome(PlayedGame& game, const std::string& trail) {
  constexpr int kMostAnswers = 40;
  constexpr int kPatience = 15;  // seconds until the next answer
  Random random(0);
  for (int answers = 0;; ++answers) {
    if (IsTheEnd(game)) return;
    if (UIM3::active && UIM3::active->game_phase && UI::input_enabled() && !UI::HaveOpenWindowOrDialog()) {
      UIM3::active->EndGame(false, true);
      game.Step(3);
    }
    const auto is_stuck = [until = RunningGame::now() + kPatience] { return RunningGame::now() >= until; };
    if (game.ComeHomeUnless(is_stuck)) break;
    game.Require(answers < kMostAnswers, "There is no way home");
    const auto controls = ControlsInReach();
    if (controls.empty()) continue;
    const std::size_t any = std::size_t(random.Range(0, int(controls.size())));
    game.Tap(Harness::ScreenPoint(controls[any]->Owner()));
  }
  if (servers_ == Servers::AnswerLate) game.Step(kLate);
  Wait(game, trail);
  if (!game.StepUntil([] { return !UI::Exists<UILongLoadingIndicator>(); }, kLongestWait))
    Tell(trail, "the player is told to wait for ever");
  Check(game, trail);
}

void Crawler::Wait(PlayedGame& game, const std::string& trail) {
  if (!game.StepUntil(IsWaitOver, kLongestWait)) Tell(trail, "input stays locked: " + game.OpenWindows());
}

void Crawler::Check(const PlayedGame& game, const std::string& trail) {
  const auto errors = game.UnexpectedErrors();
  for (; errors_seen_ < errors.size(); ++errors_seen_) Tell(trail, errors[errors_seen_]->text);
  if (const std::string debts = game.Debts(); !debts.empty()) Tell(trail, "debts: " + debts);
  for (const auto& window : UI::windows)
    if (IsNew(std::string(window->type.Name()))) ++notes_->windows;
}

// Once everything has flown to its place.
void Crawler::ReadTexts(PlayedGame& game, const std::string& trail) {
  game.Step(3);
  for (const std::string& fault : FindTextFaults(L::language()))
    if (IsNew(fault)) Tell(trail, fault);
}

void Crawler::InACopy(const std::string& trail, const std::function<void()>& act) {
  std::fflush(nullptr);
  FinishWorkers();
  const pid_t copy = fork();
  if (copy == 0) {
    const rlimit work{kMostWork, kMostWork};
    setrlimit(RLIMIT_CPU, &work);
    try {
      act();
    } catch (const std::exception& error) {
      Tell(trail, error.what());
    }
    std::fflush(nullptr);
    _exit(0);
  }
  int status = 0;
  waitpid(copy, &status, 0);
  if (status != 0) Tell(trail, Format("the game dies, with status {0}", {status}));
}

void Crawler::Tell(const std::string& trail, const std::string& fault) {
  ++notes_->faults;
  std::printf("%s: %s\n", trail.c_str(), fault.c_str());
}

bool Crawler::IsNew(const std::string& name) {
  const std::size_t hash = std::hash<std::string>()(name) | 1;
  for (std::size_t place = hash;; ++place) {
    std::size_t there = 0;
    if (notes_->names[place % std::size(notes_->names)].compare_exchange_strong(there, hash)) return true;
    if (there == hash) return false;
  }
}

}  // namespace game
