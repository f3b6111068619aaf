/*
 * Answers what a screenplay or record may refer to, from layouts, pictures and clips in the
 * content folder and its bundles. Read finds a JSON file, ReadLayout adds the rows of variants
 * tables, and Flattened resolves a layout's references into one tree, which Collect turns into a
 * list of paths with positions. Searches by name run over such lists. ObjectsOf keeps the list of
 * a location once it is made, so layouts changed later don't show in it.
 */
#include "studio.h"

#include <algorithm>

#include "engine/base/data.h"
#include "engine/device/files.h"
#include "engine/motion/animation.h"
#include "records/world/locations.h"

namespace game {
namespace {

// Counts references to other layouts as well as nested children, so a layout that leads back to
// itself ends in an Error instead of endless recursion.
constexpr int DEEPEST_LAYOUT = 32;

// The names are views into path, which has to outlive them. An empty path gives one empty name, so
// back() can be called on the result.
std::vector<std::string_view> NamesInPath(std::string_view path) {
  std::vector<std::string_view> names;
  for (std::size_t from = 0; from <= path.size();) {
    const std::size_t to = std::min(path.find('/', from), path.size());
    const std::string_view name = path.substr(from, to - from);
    names.push_back(name.substr(0, name.find("(Clone)")));
    from = to + 1;
  }
  return names;
}

// For hall/lamp and the path inn/visual/hall/lamp, the loop passes inn and visual, matches hall
// and stops at lamp, which must equal the path's last name. Neither list may be empty.
bool PathMatches(const std::vector<std::string_view>& path, const std::vector<std::string_view>& names) {
  auto name = names.begin();
  for (auto step = path.begin(); step + 1 != path.end() && name + 1 != names.end(); ++step)
    if (*step == *name) ++name;
  return name + 1 == names.end() && *name == path.back();
}

std::vector<const Studio::Object*> TopmostMatches(const std::vector<Studio::Object>& objects, std::string_view names) {
  const auto wanted = NamesInPath(names);
  std::map<std::size_t, std::vector<const Studio::Object*>> by_depth;
  for (const Studio::Object& object : objects)
    if (const auto path = NamesInPath(object.path); PathMatches(path, wanted)) by_depth[path.size()].push_back(&object);
  return by_depth.empty() ? std::vector<const Studio::Object*>() : by_depth.begin()->second;
}

// As layouts write them: a list of two or three numbers, or one number that stands for a multiple of the unit.
Vec3 LayoutVector(const Json& node, const char* key, Vec3 usual, Vec3 unit) {
  // A rotation of 90 becomes 0,0,90 and a scale of 2 becomes 2,2,2, while a scale of [2, 3] keeps
  // the usual z of 1.
  if (!node.contains(key)) return usual;
  const Json& value = node[key];
  if (value.is_number()) return unit * value.get<float>();
  return {value.at(0).get<float>(), value.at(1).get<float>(), value.size() > 2 ? value[2].get<float>() : usual.z};
}

}  // namespace

// The content folder comes first, so its own file wins over one of the same path in a bundle.
std::vector<std::filesystem::path> Studio::Roots() const {
  std::vector<std::filesystem::path> roots{content};
  std::error_code no_bundles;
  for (const auto& bundle : std::filesystem::directory_iterator(content / "bundles", no_bundles))
    roots.push_back(bundle.path());
  return roots;
}

std::optional<Json> Studio::Read(std::string_view kind, const std::string& path) const {
  for (const auto& root : Roots())
    if (const auto text = engine::ReadFile(root / kind / (path + ".json")))
      return Json::parse(*text, nullptr, true, true);
  return std::nullopt;
}

// "a/b/c" may also be the row "c" of a/b/variants, or the row "b/c" of a/variants.
std::optional<Json> Studio::ReadLayout(const std::string& path) const {
  if (auto layout = Read("layouts", path)) return layout;
  // a/b/c is tried as row b/c of a/variants first, then as row c of a/b/variants.
  for (std::size_t slash = path.find('/'); slash != path.npos; slash = path.find('/', slash + 1)) {
    const auto table = Read("layouts", path.substr(0, slash) + "/variants");
    if (table && table->contains(path.substr(slash + 1))) return table->at(path.substr(slash + 1));
  }
  return std::nullopt;
}

std::string Studio::Layout(std::string path) const {
  if (!ReadLayout(path)) throw Error("no layout " + path);
  return path;
}

void Studio::CheckLook(const std::string& path) const {
  for (const auto& root : Roots())
    for (const char* const extension : {".svg", ".png", ".jpg"})
      if (std::filesystem::exists(root / "art" / (path + extension))) return;
  if (!ReadLayout(path)) throw Error("no layout or picture " + path);
}

std::optional<float> Studio::ClipSeconds(const std::string& path) const {
  const auto clip = Read("animations", path);
  return clip ? std::optional(AnimationClip::Read(Data::Parse(clip->dump()), path)->length) : std::nullopt;
}

// The node with what it takes from other layouts, and with "a/b" children nested.
Json Studio::Flattened(const Json& node, int depth) const {
  if (depth > DEEPEST_LAYOUT) throw Error("a layout takes after itself");
  Json flat = Json::object();
  // The other layout goes in first, so that the node's own keys replace its values: a lamp keeps
  // the location_object of inn/lamp and takes the position given beside the reference.
  if (node.contains("layout")) flat = Flattened(*ReadLayout(Layout(node["layout"])), depth + 1);
  for (const auto& [key, value] : node.items())
    if (key != "children" && key != "layout") flat[key] = value;
  if (!node.contains("children")) return flat;
  // door/knob becomes the child knob of a child door, which is made if need be. Merging keeps what
  // the other layout gave this child and the node doesn't mention; a null value inside the child
  // removes that key.
  for (const auto& [path, child] : node["children"].items()) {
    Json* place = &flat;
    for (const auto& name : std::filesystem::path(path)) place = &(*place)["children"][name.string()];
    if (child.is_object()) place->merge_patch(Flattened(child, depth + 1));
  }
  return flat;
}

void Studio::Collect(const Json& node, const std::string& path, const Affine& parent,
                     std::vector<Object>& objects) const {
  // A child's place is its parent's times its own: a lamp at 3,2 in a hall at 1,0 lies at 4,2.
  const Affine place = parent * Affine::Place(LayoutVector(node, "position", {}, Vec3::One()),
                                              Quat::FromEuler(LayoutVector(node, "rotation", {}, {0, 0, 1})),
                                              LayoutVector(node, "scale", Vec3::One(), Vec3::One()));
  objects.push_back({path, place.origin, node.contains("location_object")});
  if (!node.contains("children")) return;
  for (const auto& [name, child] : node["children"].items()) Collect(child, path + "/" + name, place, objects);
}

const std::vector<Studio::Object>& Studio::ObjectsOf(const ProtoLocation& location) {
  // The key is the record's address, so the locations must stay where they are while the Studio is
  // in use.
  if (const auto known = objects_.find(&location); known != objects_.end()) return known->second;
  const std::string root = SceneName(location.strid);
  std::vector<Object> objects{{root}};
  std::map<std::int32_t, std::string> parts;  // their paths by id
  for (const ProtoLocationPart& part : location.prefabs) {
    const std::string name =
        part.instance_name.empty() ? std::string(NamesInPath(part.prefab).back()) : part.instance_name;
    // A parent has to stand before its parts in the list, as an id not met yet puts the part under
    // the root.
    const std::string path = (parts.contains(part.parent_id) ? parts[part.parent_id] : root) + "/" + name;
    if (part.id > 0) parts[part.id] = path;
    Collect(Flattened({{"layout", part.prefab}}, 0), path, {}, objects);
  }
  return objects_[&location] = std::move(objects);
}

Studio::Object Studio::FindObject(const std::vector<const ProtoLocation*>& locations, std::string_view names) {
  for (const ProtoLocation* location : locations) {
    // Locations are searched in the order given, and the first with a match ends the search; only
    // matches inside one location count as ambiguous.
    const auto found = TopmostMatches(ObjectsOf(*location), names);
    if (found.size() > 1) throw Error(std::string(names) + " may be " + found[0]->path + " or " + found[1]->path);
    if (!found.empty()) return *found[0];
  }
  throw Error("no character, prop or object " + std::string(names));
}

std::optional<Vec3> Studio::PositionInLayout(const std::string& layout, std::string_view names) const {
  const auto root = ReadLayout(layout);
  if (!root || names.empty()) return std::nullopt;
  std::vector<Object> objects;
  Collect(Flattened(*root, 0), "", {}, objects);
  // Of equally deep matches the first is taken, without the Error that FindObject throws.
  const auto found = TopmostMatches(objects, names);
  return found.empty() ? std::nullopt : std::optional(found[0]->position);
}

std::string Studio::SceneName(std::string_view record_name) {
  std::string name(record_name);
  std::erase(name, '@');
  std::ranges::replace(name, '/', '_');
  return name;
}

}  // namespace game
