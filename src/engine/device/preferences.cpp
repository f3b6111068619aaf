/*
 * Keeps values in a map and saves them whole as JSON. changes_ counts up as the map changes, and
 * written_ has the count of the state last opened or saved, so a write can tell that it is out of
 * date. writing_ guards the file and not the map: getters and setters belong to one thread, and a
 * worker gets a copy.
 */
#include "engine/device/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/base/task.h"
#include "engine/device/files.h"

namespace engine {

Preferences& Preferences::Get() {
  static Preferences preferences;
  return preferences;
}

void Preferences::Open(std::filesystem::path file) {
  const std::lock_guard turn(writing_);
  file_ = std::move(file);
  values_.clear();
  // A worker's write for the former file may still be waiting. Its count is now too low, so it
  // can't land in the new file.
  written_ = ++changes_;
  const auto bytes = ReadFile(file_, std::size_t{64} << 20);
  // Without a path Flush gives false, so what couldn't be read isn't written over.
  if (!bytes && IsOutOfReach(file_)) file_.clear();
  if (!bytes) return;
  const auto json = nlohmann::json::parse(*bytes, nullptr, false);
  if (!json.is_object()) {
    std::error_code ignored;  // there is nothing better to do with it
    std::filesystem::rename(file_, file_.string() + ".damaged", ignored);
    return;
  }
  for (const auto& [key, value] : json.items()) {
    // Whole numbers are asked for first, since is_number holds for them too. Other kinds, such as
    // lists, are left out.
    if (value.is_number_integer())
      values_[key] = value.get<std::int32_t>();
    else if (value.is_number())
      values_[key] = value.get<float>();
    else if (value.is_string())
      values_[key] = value.get<std::string>();
  }
}

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t otherwise) const {
  const auto found = values_.find(key);
  const auto* value = found == values_.end() ? nullptr : std::get_if<std::int32_t>(&found->second);
  return value ? *value : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const {
  const auto found = values_.find(key);
  const auto* value = found == values_.end() ? nullptr : std::get_if<float>(&found->second);
  return value ? *value : otherwise;
}

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) const {
  const auto found = values_.find(key);
  const auto* value = found == values_.end() ? nullptr : std::get_if<std::string>(&found->second);
  return value ? *value : std::string(otherwise);
}

void Preferences::Set(std::string_view key, Value value) {
  auto& stored = values_.try_emplace(std::string(key)).first->second;
  if (stored == value) return;
  stored = std::move(value);
  ++changes_;
}

void Preferences::Delete(std::string_view key) {
  if (const auto found = values_.find(key); found != values_.end()) {
    values_.erase(found);
    ++changes_;
  }
}

void Preferences::DeleteAll() {
  if (!values_.empty()) ++changes_;
  values_.clear();
}

bool Preferences::Flush() {
  return Write(values_, changes_);
}

void Preferences::FlushOnWorker() {
  // The job keeps a pointer to this object, which must live until the job has run.
  if (written_ != changes_) RunOnWorker([this, values = values_, changes = changes_] { Write(values, changes); });
}

// Write leaves the file alone when it has newer values already: a worker may come late.
bool Preferences::Write(const Values& values, std::uint64_t its_changes) {
  const std::lock_guard turn(writing_);
  // Coming late counts as success: newer values are already in place.
  if (its_changes <= written_) return true;
  if (file_.empty()) return false;
  nlohmann::json json = nlohmann::json::object();
  for (const auto& [key, value] : values) std::visit([&](const auto& plain) { json[key] = plain; }, value);
  // A text that is no UTF-8 must not keep the others from the disk.
  const auto text = json.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
  // After a failure written_ stays behind, so the next Flush tries again.
  if (WriteFile(file_, text)) return false;
  written_ = its_changes;
  return true;
}

}  // namespace engine
