// Screenplays are cutscenes as people write them, one step a line: content/cutscenes/**/*.scene. docs/cutscenes.md has
// the steps. This file reads them into words; SceneWriter gives the words their meaning.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The words of one step, taken from the front. Whatever does not fit throws an Error that says what was expected.
class StepWords {
 public:
  void Read(std::string_view line);  // adds its words

  bool IsEmpty() const { return next == words_.size(); }
  bool NextIsText() const { return !IsEmpty() && words_[next].is_text; }
  std::string_view Peek() const { return IsEmpty() || NextIsText() ? std::string_view() : words_[next].word; }

  bool Accept(std::string_view word);  // takes it if it is next
  void Expect(std::string_view word);
  void ExpectEnd() const;
  std::string Take(std::string_view what);
  std::string TakeText();  // in quotes
  float TakeNumber();
  std::optional<float> NumberAfter(std::string_view word);  // "for 2.5"

  static std::optional<float> ToNumber(std::string_view word);

 private:
  struct Word {
    std::string word;
    bool is_text = false;
  };

  [[noreturn]] void Fail(std::string_view expected) const;

  std::vector<Word> words_;
  std::size_t next = 0;
};

struct ScreenplayStep {
  std::string place;  // "cutscenes/hall.scene:12"
  StepWords words;
};

struct Screenplay {
  std::string name;  // of its record
  std::string place;
  std::vector<ScreenplayStep> steps;
};

// The scenes of every file below the folder, in the order of the files' paths. A mistake is added to the list and the
// rest is read.
std::vector<Screenplay> ReadScreenplays(const std::filesystem::path& folder, std::vector<std::string>& mistakes);

}  // namespace game
