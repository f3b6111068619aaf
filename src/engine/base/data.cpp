/*
 * Reads JSON text into a tree of Data and prints such a tree as text again. Parse hands a
 * DataReader to the parser, which calls it for each value, key, opening and end. Finished values
 * go through Put into the innermost open list or record, and the outermost one becomes the result.
 * Print works the other way: PrintAt renders the children first and then decides whether they
 * share one line.
 */
#include "engine/base/data.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/base/error.h"
#include "engine/content/content.h"

namespace engine {

// A hundred lists or records within each other pass and the next one throws. For parsed trees this
// also bounds the recursion of PrintAt.
constexpr int DEEPEST = 100;

// DataReader builds the tree from the parser's events. The open values lie on a stack, so that none moves while it
// grows.
class DataReader {
 public:
  Data result;

  bool null() { return Put({}); }
  bool boolean(bool value) { return Put(value); }
  // The parser sends negative whole numbers here and the others to number_unsigned. Both become
  // doubles, so those beyond 2^53 may be rounded.
  bool number_integer(std::int64_t value) { return Whole(static_cast<double>(value)); }
  bool number_unsigned(std::uint64_t value) { return Whole(static_cast<double>(value)); }
  bool number_float(double value, const std::string&) { return Put(value); }
  bool string(std::string& value) { return Put(std::move(value)); }
  bool binary(nlohmann::json::binary_t&) { return false; }
  bool start_object(std::size_t) { return Open(Data::Record()); }
  bool start_array(std::size_t) { return Open(Data::List()); }
  bool key(std::string& name) {
    // The name waits in the slot of the innermost record until its value is finished, which may be
    // many events later.
    names_.back() = std::move(name);
    return true;
  }
  bool end_object() { return Close(); }
  bool end_array() { return Close(); }
  // Throwing, rather than returning false, keeps Parse from handing out a tree that is half built.
  bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& error) {
    const std::string text = error.what();
    const std::size_t bracket = text.find("] ");  // behind the library's own error number
    throw Error(bracket == text.npos ? text : text.substr(bracket + 2));
  }

 private:
  bool Whole(double value) {
    Data data(value);
    data.is_whole_ = true;
    return Put(std::move(data));
  }
  bool Open(Data data) {
    if (open_.size() >= DEEPEST) throw Error("nested too deep");
    open_.push_back(std::move(data));
    // Lists get a slot too, though they have no names, so that names_ and open_ stay equally long.
    names_.emplace_back();
    return true;
  }
  bool Close() {
    // The value must leave the stack before Put runs, for Put adds to whatever is then on top: the
    // parent.
    Data data = std::move(open_.back());
    open_.pop_back();
    names_.pop_back();
    return Put(std::move(data));
  }
  // A name that occurs twice in the text is kept twice, and operator[] then finds the first.
  bool Put(Data data) {
    if (open_.empty())
      result = std::move(data);
    else if (open_.back().IsList())
      open_.back().items_.push_back(std::move(data));
    else
      open_.back().members_.emplace_back(std::move(names_.back()), std::move(data));
    return true;
  }

  std::vector<Data> open_;
  std::vector<std::string> names_;
};

namespace {

constexpr std::size_t LINE_LENGTH = 110;

std::string Quoted(const std::string& text) {
  // Bytes that are not UTF-8 are replaced; by default dump would throw on them.
  return nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

// PrintNumber writes every number exactly, and one that has been a float as short as a float.
std::string PrintNumber(const Data& data) {
  constexpr double LARGEST = 9007199254740992;  // up to here a double holds every whole number
  char text[40];
  const double value = data.Number();
  const auto single = static_cast<float>(value);
  // The limit also keeps the cast to std::int64_t below within its range.
  const bool whole = value == std::floor(value) && std::abs(value) < LARGEST;
  // A float 0.1 held as the double 0.10000000149011612 equals its float again and is printed as
  // 0.1.
  char* end = whole             ? std::to_chars(text, text + sizeof text, static_cast<std::int64_t>(value)).ptr
              : single == value ? std::to_chars(text, text + sizeof text, single).ptr
                                : std::to_chars(text, text + sizeof text, value).ptr;
  // A 3 read from "3.0" is printed as "3.0" and one read from "3" as "3", so IsWhole survives
  // printing and reading below the limit.
  return std::string(text, end) + (whole && !data.IsWhole() ? ".0" : "");
}

// `indent` is where the closing bracket goes if the value breaks; `used` is the room already taken
// before it.
std::string PrintAt(const Data& data, std::size_t indent, std::size_t used) {
  switch (data.GetKind()) {
    case Data::Kind::None: return "null";
    case Data::Kind::Bool: return data.Bool() ? "true" : "false";
    case Data::Kind::Number: return PrintNumber(data);
    case Data::Kind::Text: return Quoted(data.Text());
    default: break;
  }
  std::vector<std::string> parts;
  const std::size_t inner = indent + 2;
  std::size_t length = used;
  bool is_long = false;
  const auto add = [&](std::string part) {
    // The 2 stands for the comma and space between parts.
    length += part.size() + 2;
    // Text is quoted with its newlines escaped, so a newline here means that a child has broken,
    // and its parent must break too.
    is_long |= part.find('\n') != part.npos;
    parts.push_back(std::move(part));
  };
  for (const Data& item : data.Items()) add(PrintAt(item, inner, inner));
  for (const auto& [name, member] : data.Members()) {
    const std::string label = Quoted(name) + ": ";
    // The member begins behind its label, so the label's size counts as used: "pos": with its
    // space takes 7.
    add(label + PrintAt(member, inner, inner + label.size()));
  }
  const char* ends = data.IsList() ? "[]" : "{}";
  std::string text(1, ends[0]);
  const bool breaks = is_long || length + indent > LINE_LENGTH;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (i > 0) text += breaks ? "," : ", ";
    if (breaks) text += "\n" + std::string(inner, ' ');
    text += parts[i];
  }
  if (breaks) text += "\n" + std::string(indent, ' ');
  return text + ends[1];
}

}  // namespace

Data Data::List(std::vector<Data> items) {
  Data data;
  data.kind_ = Kind::List;
  data.items_ = std::move(items);
  return data;
}

Data Data::Record(std::vector<std::pair<std::string, Data>> members) {
  Data data;
  data.kind_ = Kind::Record;
  data.members_ = std::move(members);
  return data;
}

const Data& Data::operator[](std::string_view name) const {
  // The shared empty value outlives the call and has no members itself, so lookups can be chained
  // through names that don't exist.
  static const Data none;
  for (const auto& [key, member] : members_)
    if (key == name) return member;
  return none;
}

// The reference points into members_, and adding another name later may move what it refers to.
Data& Data::Put(std::string name, Data value) {
  for (auto& [key, member] : members_)
    if (key == name) return member = std::move(value);
  return members_.emplace_back(std::move(name), std::move(value)).second;
}

Data Data::Parse(std::string_view json) {
  DataReader reader;
  // The last two arguments refuse text behind the value and skip comments. The answer can be
  // ignored because parse_error throws.
  nlohmann::json::sax_parse(json.begin(), json.end(), &reader, nlohmann::json::input_format_t::json, true, true);
  return std::move(reader.result);
}

std::string Data::Print() const {
  return PrintAt(*this, 0, 0);
}

Data Data::Load(const std::string& path) {
  const auto text = ReadContent(path);
  if (!text) throw Error("file " + path + " can't be read");
  return Parse(*text);
}

}  // namespace engine
