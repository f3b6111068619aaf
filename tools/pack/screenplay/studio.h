// Studio is all that a screenplay may name: the records, the content's files, and the objects of the locations as their
// layouts place them. What is asked for and isn't there throws an Error that names it.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "../source.h"
#include "engine/base/error.h"
#include "engine/base/math.h"
#include "records/shared/shared.h"

namespace game {

struct ProtoLocation;

class Studio {
 public:
  struct Object {
    std::string path;
    Vec3 position;
    bool is_saved = false;  // it has a location object
  };
  using Records = std::map<std::string, const ConfBase*, std::less<>>;  // by name

  Studio(std::filesystem::path content, Records records) : content(std::move(content)), records(std::move(records)) {}

  template <class T>
  const T* Find(std::string_view name) const {
    const auto found = records.find(name);
    return found == records.end() ? nullptr : dynamic_cast<const T*>(found->second);
  }
  template <class T>
  const T& Get(std::string_view name) const {
    if (const T* record = Find<T>(name)) return *record;
    throw Error("no " + std::string(T::TABLE.name) + " " + std::string(name));
  }

  std::string Layout(std::string path) const;     // gives the path back
  void CheckLook(const std::string& path) const;  // of a layout or a picture
  std::optional<float> ClipSeconds(const std::string& path) const;

  // The one whose path ends in the last of the names and holds the others in their order; of several, the topmost.
  Object FindObject(const std::vector<const ProtoLocation*>& locations, std::string_view names);
  std::optional<Vec3> PositionInLayout(const std::string& layout, std::string_view names) const;

  static std::string SceneName(std::string_view record_name);  // of the root object: "@characters/cat", characters_cat

 private:
  std::vector<std::filesystem::path> Roots() const;  // the content, and each of its bundles
  std::optional<Json> Read(std::string_view kind, const std::string& path) const;
  std::optional<Json> ReadLayout(const std::string& path) const;
  Json Flattened(const Json& node, int depth) const;
  void Collect(const Json& node, const std::string& path, const Affine& parent, std::vector<Object>& objects) const;
  const std::vector<Object>& ObjectsOf(const ProtoLocation& location);

  const std::filesystem::path content;
  const Records records;
  std::map<const ProtoLocation*, std::vector<Object>> objects_;
};

}  // namespace game
