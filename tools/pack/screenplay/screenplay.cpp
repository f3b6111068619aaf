/*
 * Turns the lines of the screenplay files into scenes made of steps. ReadScreenplays hands each
 * line to AddLine, which splits it with StepWords::Read and then opens a scene, extends the last
 * step or begins a new one. Errors thrown on the way are caught per line, so one mistake costs no
 * more than its own line. Later the words are taken through a cursor that moves only when a word
 * fits.
 */
#include "screenplay.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "../source.h"
#include "engine/base/error.h"
#include "engine/device/files.h"

namespace game {
namespace {

// The carriage return is here because getline leaves it at the end of lines from Windows files.
constexpr std::string_view BLANKS = " \t\r";

// Takes a text off the front of the line, which begins behind its first quote.
std::string ReadQuoted(std::string_view& line) {
  std::string text;
  for (std::size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '"') {
      line.remove_prefix(i + 1);
      return text;
    }
    // A backslash makes the next character literal, except that \n becomes a line break, so \"
    // doesn't close the text.
    const bool is_escape = line[i] == '\\' && i + 1 < line.size();
    if (is_escape) ++i;
    text += is_escape && line[i] == 'n' ? '\n' : line[i];
  }
  throw Error("a text lacks its closing quote");
}

bool ContinuesStep(const StepWords& words) {
  return words.NextIsText() || words.Peek() == "title" || words.Peek() == "text" || words.Peek() == "signature";
}

void AddLine(std::string_view line, const std::string& place, std::vector<Screenplay>& scenes) {
  StepWords words;
  words.Read(line);
  if (words.IsEmpty()) return;
  if (words.Accept("scene")) {
    // Added before the name is checked: after "scene hall" the mistake is reported, yet the steps
    // below still go to this scene and not to the one before.
    scenes.push_back({words.Take("a name"), place});
    if (!scenes.back().name.starts_with('@')) throw Error("a scene's name begins with @");
    words.ExpectEnd();
  } else if (scenes.empty()) {
    throw Error("a step before the first scene");
  } else if (std::vector<ScreenplayStep>& steps = scenes.back().steps; ContinuesStep(words) && !steps.empty()) {
    // Reads the line a second time, now onto the step. The first reading has already thrown if a
    // quote is open, so the step never gets half a line.
    steps.back().words.Read(line);
  } else {
    steps.push_back({place, std::move(words)});
  }
}

}  // namespace

void StepWords::Read(std::string_view line) {
  while (true) {
    line.remove_prefix(std::min(line.find_first_not_of(BLANKS), line.size()));
    // A # starts a comment only where a word could begin: "a#b" stays one word, and a # within
    // quotes is text.
    if (line.empty() || line.front() == '#') return;
    if (line.front() == '"') {
      line.remove_prefix(1);
      words_.push_back({ReadQuoted(line), true});
    } else {
      words_.push_back({std::string(line.substr(0, line.find_first_of(BLANKS)))});
      line.remove_prefix(words_.back().word.size());
    }
  }
}

bool StepWords::Accept(std::string_view word) {
  // Peek is empty for a quoted text, so a text that reads "title" isn't mistaken for the keyword.
  if (Peek() != word) return false;
  ++next;
  return true;
}

void StepWords::Expect(std::string_view word) {
  if (!Accept(word)) Fail(word);
}

void StepWords::ExpectEnd() const {
  if (!IsEmpty()) Fail("the end of the line");
}

std::string StepWords::Take(std::string_view what) {
  if (Peek().empty()) Fail(what);
  return words_[next++].word;
}

std::string StepWords::TakeText() {
  if (!NextIsText()) Fail("a text in quotes");
  return words_[next++].word;
}

float StepWords::TakeNumber() {
  const auto number = ToNumber(Peek());
  if (!number) Fail("a number");
  ++next;
  return *number;
}

std::optional<float> StepWords::NumberAfter(std::string_view word) {
  // Without the word there is simply no number, but "for" with no number behind it throws.
  return Accept(word) ? std::optional(TakeNumber()) : std::nullopt;
}

std::optional<float> StepWords::ToNumber(std::string_view word) {
  // from_chars doesn't take a leading plus. The whole word has to be used up: "+90" gives 90,
  // "2.5s" gives nothing.
  if (word.starts_with('+')) word.remove_prefix(1);
  float number = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  return error == std::errc() && end == word.data() + word.size() ? std::optional(number) : std::nullopt;
}

void StepWords::Fail(std::string_view expected) const {
  throw Error("expected " + std::string(expected) + (IsEmpty() ? "" : ", not \"" + words_[next].word + '"'));
}

std::vector<Screenplay> ReadScreenplays(const std::filesystem::path& folder, std::vector<std::string>& mistakes) {
  std::vector<Screenplay> scenes;
  for (const auto& path : SourceFiles(folder, ".scene")) {
    const std::string file = path.lexically_relative(folder.parent_path()).generic_string();
    std::istringstream lines(engine::ReadFile(path).value_or(""));
    // Fresh for each file, so steps above a file's first scene are a mistake and don't join the
    // last scene of the previous file.
    std::vector<Screenplay> of_file;
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
      const std::string place = file + ":" + std::to_string(++number);
      try {
        AddLine(line, place, of_file);
      } catch (const Error& error) {
        mistakes.push_back(place + ": " + error.what());
      }
    }
    scenes.insert(scenes.end(), of_file.begin(), of_file.end());
  }
  return scenes;
}

}  // namespace game
