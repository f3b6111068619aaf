// Data is what layouts and animations are written in: JSON values, their members in the order of the file.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Data {
 public:
  enum class Kind { None, Bool, Number, Text, List, Record };

  Data() = default;
  Data(bool value) : kind_(Kind::Bool), number_(value) {}
  Data(int value) : kind_(Kind::Number), number_(value), is_whole_(true) {}
  Data(double value) : kind_(Kind::Number), number_(value) {}
  Data(std::string text) : kind_(Kind::Text), text_(std::move(text)) {}
  Data(std::string_view text) : Data(std::string(text)) {}
  Data(const char* text) : Data(std::string(text)) {}
  static Data List(std::vector<Data> items = {});
  static Data Record(std::vector<std::pair<std::string, Data>> members = {});

  Kind GetKind() const { return kind_; }
  bool IsNone() const { return kind_ == Kind::None; }
  bool IsBool() const { return kind_ == Kind::Bool; }
  bool IsNumber() const { return kind_ == Kind::Number; }
  bool IsWhole() const { return is_whole_; }  // written without a point
  bool IsText() const { return kind_ == Kind::Text; }
  bool IsList() const { return kind_ == Kind::List; }
  bool IsRecord() const { return kind_ == Kind::Record; }

  bool Bool() const { return number_ != 0; }
  double Number() const { return number_; }
  const std::string& Text() const { return text_; }
  const std::vector<Data>& Items() const { return items_; }
  const std::vector<std::pair<std::string, Data>>& Members() const { return members_; }

  const Data& operator[](std::string_view name) const;  // a member; none if there is no such one
  Data& Put(std::string name, Data value);              // replaces a member of this name
  void Add(Data item) { items_.push_back(std::move(item)); }
  bool operator==(const Data&) const = default;

  // Parse throws Error with line and column if the text is no JSON; comments are allowed.
  static Data Parse(std::string_view json);
  static Data Load(const std::string& file);  // throws Error, too, if the file can't be read
  std::string Print() const;                  // short lists and records on one line

 private:
  friend class DataReader;
  Kind kind_ = Kind::None;
  double number_ = 0;
  bool is_whole_ = false;
  std::string text_;
  std::vector<Data> items_;
  std::vector<std::pair<std::string, Data>> members_;
};

}  // namespace engine
