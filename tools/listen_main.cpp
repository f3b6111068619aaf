// Plays the game from its start and measures what a player hears, place by place. `house_listen sound.raw` also keeps
// the recording, which `aplay -f cd` plays.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <string>
#include <vector>

#include "engine/device/speakers.h"
#include "testing/game/played_game.h"
#include "testing/visits/visits.h"
#include "ui/sound/sound.h"

using namespace game;

namespace {

// The limits, in decibels below full scale and in seconds. All music is rendered to -20 dB; effects may be 12 dB
// louder.
constexpr double HIGHEST_PEAK = -0.5, LOUDEST = -20 + 12, LONGEST_SILENCE = 0.3;
constexpr double SILENT = -55;

double Decibels(double share) {
  return 20 * std::log10(std::max(share, 1e-6));
}

class Recording {
 public:
  explicit Recording(const char* file) {
    if (file) file_.open(file, std::ios::binary);
  }

  // From here on what is heard belongs to another place.
  void Begin(const std::string& place) {
    Report();
    place_ = place;
    twentieths_.clear();
    peak_ = longest_silence_ = 0;
  }

  void Take(float seconds) {
    const std::vector<std::int16_t> samples = engine::Speakers::Record(seconds);
    file_.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size() * sizeof samples[0]));
    for (const std::int16_t sample : samples) {
      const double share = sample / 32768.0;
      peak_ = std::max(peak_, std::abs(share));
      energy_ += share * share;
      if (++count_ == engine::AUDIO_RATE / 10) EndTwentieth();
    }
    track_ = Sound::current_background_music();
    if (const auto* music = Sound::GetActiveSound(track_)) track_length_ = music->aus->Clip()->Length();
  }

  int faults() const { return faults_; }

 private:
  void EndTwentieth() {  // of a second
    const double level = Decibels(std::sqrt(std::exchange(energy_, 0) / std::exchange(count_, 0)));
    twentieths_.push_back(level);
    silence_ = level < SILENT ? silence_ + 0.05 : 0;  // it goes on from one place into the next
    longest_silence_ = std::max(longest_silence_, silence_);
  }

  void Report() {
    if (twentieths_.empty()) return;
    const double loudest = *std::ranges::max_element(twentieths_);
    const auto middle = twentieths_.begin() + std::ptrdiff_t(twentieths_.size() / 2);
    const double length = double(twentieths_.size()) / 20;
    std::ranges::nth_element(twentieths_, middle);
    const bool is_fine = Decibels(peak_) < HIGHEST_PEAK && loudest <= LOUDEST && longest_silence_ <= LONGEST_SILENCE;
    std::printf("%-22s %4.0f s  mostly %5.1f dB  loudest %5.1f  peak %5.1f  silent for %4.2f s  %s (%.0f s)%s\n",
                place_.c_str(), length, *middle, loudest, Decibels(peak_), longest_silence_, track_.c_str(),
                track_length_, is_fine ? "" : "  <- too much");
    faults_ += !is_fine;
  }

  std::ofstream file_;
  std::string place_ = "the start", track_;
  float track_length_ = 0;
  std::vector<double> twentieths_;
  double energy_ = 0, peak_ = 0, silence_ = 0, longest_silence_ = 0;
  int count_ = 0, faults_ = 0;
};

GameState Heard(GameState state, Recording& recording) {
  state.before_start = [&recording, before = state.before_start](PlayedGame& game) {
    if (before) before(game);
    game.ExpectError("");
    game.scenes.draw = [&] { recording.Take(game.scenes.clock.unscaled_delta); };
  };
  return state;
}

void PlayLevels(Recording& recording) {
  PlayedGame game(Heard({.level = 12, .knows_everything = true}, recording));
  recording.Begin("the house");
  game.ComeHome();
  game.Step(200);  // the theme begins again
  for (const char* level : {"a level", "the next level", "a third level"}) {
    recording.Begin(level);
    game.OpenLevel();
    game.PlayToTheEnd();
    game.Step(15);  // the celebration, or the offer of more moves
    recording.Begin("home again");
    game.ComeHome();
    game.Step(10);
  }
  recording.Begin("a lost level");
  game.LoseLevel();
  recording.Begin("home after the loss");
  game.ComeHome();
  game.Step(10);
}

void VisitEvent(const char* name, Recording& recording) {
  const GameState event = Heard(FindVisit(name), recording);
  recording.Begin(std::string("the title before ") + name);
  PlayedGame game(event);
  recording.Begin(name);
  event.lead(game);
  game.Step(20);
}

}  // namespace

int main(int argc, char** argv) {
  Recording recording(argc > 1 ? argv[1] : nullptr);
  engine::Speakers::StartRecording();
  PlayLevels(recording);
  VisitEvent("regatta", recording);
  recording.Begin("");
  return recording.faults() > 0;
}
