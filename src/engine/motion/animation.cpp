/*
 * Reads animation clips from data, caches them by file, samples their tracks at a time, and writes
 * the sampled values into scene objects. A Pose holds one slot per target: Add gives its index,
 * Bind finds the object and notes its authored value, and Write and Mix then work by that index.
 * NaN runs through all of this as "leave this number as authored": keys may hold it, At passes it
 * on, and Write or Mix replaces it. Bind has to come before Write, which skips slots that have no
 * object.
 */
#include "engine/motion/animation.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/content/content.h"
#include "engine/scene/component_class.h"

namespace engine {
namespace {

// NaN is not equal even to itself, so this has to be tested with std::isnan, never with ==.
constexpr float AS_AUTHORED = std::numeric_limits<float>::quiet_NaN();

Quat ToQuat(const AnimationValue& v) {
  return {v[0], v[1], v[2], v[3]};
}
AnimationValue FromQuat(Quat q) {
  return {q.x, q.y, q.z, q.w};
}

// A single number fills all four places, so a scale of 2 is 2 on each axis; for a rotation it is
// the angle about z, so 90 becomes {0, 0, 90, 0}. A short list leaves the rest as authored.
AnimationValue ReadKeyValue(const Data& data, bool turns) {
  if (data.IsBool()) return {data.Bool() ? 1.0f : 0.0f, 0, 0, 0};
  if (data.IsNumber()) {
    const auto n = static_cast<float>(data.Number());
    return turns ? AnimationValue{0, 0, n, 0} : AnimationValue{n, n, n, n};
  }
  // Text that is no colour falls through to the list check below and throws there.
  if (Color color; data.IsText() && ReadValue(data, FieldScope{}, color)) return {color.r, color.g, color.b, color.a};
  AnimationValue value{AS_AUTHORED, AS_AUTHORED, AS_AUTHORED, AS_AUTHORED};
  if (!data.IsList() || data.Items().empty() || data.Items().size() > 4) throw Error("a key can't be " + data.Print());
  for (std::size_t i = 0; i < data.Items().size(); ++i) {
    if (!data.Items()[i].IsNumber()) throw Error("a key can't be " + data.Print());
    value[i] = static_cast<float>(data.Items()[i].Number());
  }
  // Angles go through FromEuler, where one NaN would spoil the whole quaternion, so omitted angles
  // become 0: [0, 90] reads as {0, 90, 0, 0}.
  if (turns)
    for (float& angle : value) angle = std::isnan(angle) ? 0 : angle;
  return value;
}

float ReadTime(const Data& data) {
  if (!data.IsNumber() || data.Number() < 0 || data.Number() > 100000) throw Error("a time can't be " + data.Print());
  return static_cast<float>(data.Number());
}

AnimationClip::Key ReadKey(const Data& data, bool turns) {
  const auto& items = data.Items();
  if (items.size() < 2 || items.size() > 3)
    throw Error("a key is [time, value] or [time, value, easing], not " + data.Print());
  AnimationClip::Key key{ReadTime(items[0]), ReadKeyValue(items[1], turns), Easing::Linear};
  if (items.size() == 3 && !ReadEasing(items[2].Text(), key.easing))
    throw Error("no easing is called " + items[2].Print());
  return key;
}

}  // namespace

AnimationValue AnimationClip::Track::At(float time) const {
  // Finds the first key strictly later than the time. With keys at 0, 1, 1 and 2, time 1 finds the
  // key at 2, so the second key at 1 is the one in force and the value jumps there.
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  AnimationValue value;
  if (next == keys.begin()) {
    value = keys.front().value;
  } else if (next == keys.end()) {
    value = keys.back().value;
  } else {
    const Key& last = *(next - 1);
    // The easing belongs to the key being approached. With keys at 1 and 3, time 1.5 gives Ease
    // 0.5 of 2 seconds; that span is above 0, because last.time <= time < next->time.
    const float share = Ease(next->easing, time - last.time, next->time - last.time);
    // A NaN in either key makes that number NaN for the whole way between them, so it stays as
    // authored.
    for (std::size_t i = 0; i < 4; ++i) value[i] = last.value[i] + (next->value[i] - last.value[i]) * share;
  }
  // Angles are interpolated before they become a quaternion, so keys of 0 and 360 make a full turn
  // instead of standing still.
  return turns ? FromQuat(Quat::FromEuler({value[0], value[1], value[2]})) : value;
}

std::shared_ptr<const AnimationClip> AnimationClip::Read(const Data& data, std::string name) {
  auto clip = std::make_shared<AnimationClip>();
  clip->name = std::move(name);
  clip->loops = data["loop"].Bool();
  const auto by_time = [](const auto& a, const auto& b) { return a.time < b.time; };
  for (const auto& [path, properties] : data["tracks"].Members()) {
    for (const auto& [property, keys] : properties.Members()) {
      Track track{{path == "." ? "" : path, property}, {}, property == "rotation"};
      // Only a list that begins with a list holds keys: [[0, 1], [2, 0]] is two keys, while [1, 0,
      // 0] is one constant value, stored as a single key at time 0.
      const bool has_keys = !keys.Items().empty() && keys.Items()[0].IsList();
      if (!has_keys)
        track.keys.push_back({0, ReadKeyValue(keys, track.turns), Easing::Linear});
      else
        for (const Data& key : keys.Items()) track.keys.push_back(ReadKey(key, track.turns));
      // The sort must be stable: keys at the same time keep their written order, which decides
      // what At jumps from and to.
      std::stable_sort(track.keys.begin(), track.keys.end(), by_time);
      clip->length = std::max(clip->length, track.keys.back().time);
      clip->tracks.push_back(std::move(track));
    }
  }
  for (const Data& event : data["events"].Items()) {
    if (event.Items().size() != 2 || !event.Items()[1].IsText())
      throw Error("an event is [time, name], not " + event.Print());
    clip->events.push_back({ReadTime(event.Items()[0]), event.Items()[1].Text()});
    clip->length = std::max(clip->length, clip->events.back().time);
  }
  std::stable_sort(clip->events.begin(), clip->events.end(), by_time);
  // A written length replaces the one gathered from keys and events, even if it is shorter.
  if (!data["length"].IsNone()) clip->length = ReadTime(data["length"]);
  return clip;
}

std::shared_ptr<const AnimationClip> AnimationClip::Load(std::string_view path) {
  static std::map<std::string, std::shared_ptr<const AnimationClip>, std::less<>> clips;
  const std::string file = FindContent("animations", path);
  // The cache also holds the null of an absent or broken file, so that file is not read again on
  // later calls.
  if (const auto known = clips.find(file); known != clips.end()) return known->second;
  std::shared_ptr<const AnimationClip> clip;
  if (HasContent(file)) {
    try {
      clip = Read(Data::Load(file), std::string(path));
    } catch (const Error& error) {
      ReportOnce(LogKind::Error, "Animation " + std::string(path) + " is broken: " + error.what(), file);
    }
  }
  return clips[file] = clip;
}

int Pose::Add(const AnimationTarget& target) {
  for (std::size_t i = 0; i < slots_.size(); ++i)
    if (slots_[i].target == target) return static_cast<int>(i);
  // A new slot is at the end, so indices given out before stay valid; clearing bound_ makes the
  // owner bind again, which looks only for slots without an object.
  slots_.push_back({});
  slots_.back().target = target;
  bound_ = false;
  return Count() - 1;
}

void Pose::Bind(SceneObject& owner, const std::string& name) {
  bound_ = true;
  for (Slot& slot : slots_) {
    if (slot.object) continue;  // it keeps what it was at first
    if (!Find(owner, slot)) {
      slot.kind = Kind::Missing;
      // Find sets the object before it looks for the property, so a failed search must clear it
      // again; otherwise the next Bind would take the slot for found and skip it.
      slot.object = nullptr;
      // A path ending in '?' marks a target that may be absent, so nothing is reported.
      if (slot.target.path.ends_with('?')) continue;
      ReportOnce(LogKind::Warning,
                 "Animation " + name + " leads \"" + slot.target.property + "\" of \"" + slot.target.path +
                     "\", which " + owner.Name() + " does not have",
                 name);
      continue;
    }
    slot.authored = slot.shown = Read(slot);
    // An offset counts from where the object stood at binding: that place moves to base and the
    // authored value becomes zero. With a base x of 100, a key of 5 puts the object at 105.
    if (slot.kind != Kind::Offset) continue;
    slot.base = slot.authored;
    slot.authored = slot.shown = {};
  }
}

void Pose::Rebind(const CloneMap& map) {
  for (Slot& slot : slots_) {
    slot.object = map(slot.object);
    slot.component = map(slot.component);
  }
}

// Tries "component.field" first, then the built-in names, and last the first component that has a
// field of that name. It writes to the slot on the way, even when it then fails.
bool Pose::Find(SceneObject& owner, Slot& slot) {
  const std::string& property = slot.target.property;
  std::string_view path = slot.target.path;
  if (path.ends_with('?')) path.remove_suffix(1);
  SceneObject* object = path.empty() ? &owner : owner.Find(path);
  if (!object) return false;
  slot.object = object;
  const std::size_t dot = property.find('.');
  if (dot != property.npos) return FindField(slot, property.substr(0, dot), property.substr(dot + 1));
  if (property == "alpha") return FindAlpha(slot);
  if (property == "rotation") return slot.kind = Kind::Rotation, true;
  if (property == "scale") return slot.kind = Kind::Scale, true;
  if (property == "active") return slot.kind = Kind::Active, true;
  if (property == "position" || property == "offset") {
    // Where a rectangle stands depends on its parent's size; its own position is what was authored.
    if (!FindField(slot, "rect", "position")) slot.kind = Kind::Position;
    // Only the kind changes here. If the rectangle's field was found, it stays in the slot, and
    // Read and Set go on using it.
    if (property == "offset") slot.kind = Kind::Offset;
    return true;
  }
  for (const auto& component : object->Components()) {
    const ComponentClass* known = component->IsGone() ? nullptr : ComponentClass::Of(*component);
    if (known && known->Field(property)) return FindField(slot, known->name, property);
  }
  return false;
}

// FindAlpha leads the alpha of all that the object shows if it is a group, and of its own picture or text otherwise.
bool Pose::FindAlpha(Slot& slot) {
  if (FindField(slot, "canvas_group", "alpha")) return true;
  for (const auto& component : slot.object->Components()) {
    const ComponentClass* known = component->IsGone() ? nullptr : ComponentClass::Of(*component);
    const ComponentField* color = known ? known->Field("color") : nullptr;
    // Set writes the alpha as the fourth number, so a colour field with fewer does not do.
    if (!color || color->numbers != 4) continue;
    slot.kind = Kind::Alpha;
    slot.component = component.get();
    slot.field = color;
    return true;
  }
  const ComponentClass* group = ComponentClass::Find("canvas_group");
  const ComponentClass* rect = ComponentClass::Find("rect");
  // Nothing here has an alpha of its own, so an object with a rectangle gets a canvas_group
  // attached, and the search below can find it.
  if (group && rect && rect->on(*slot.object)) slot.object->Attach(group->type->make(), *group->type);
  return FindField(slot, "canvas_group", "alpha");
}

// On failure the slot is left untouched, so callers can try one field after another or fall back
// to a kind of their own.
bool Pose::FindField(Slot& slot, std::string_view component, std::string_view field) {
  const ComponentClass* known = ComponentClass::Find(component);
  Component* found = known ? known->on(*slot.object) : nullptr;
  const ComponentField* of_found = found ? known->Field(field) : nullptr;
  if (!of_found || of_found->numbers == 0) return false;
  slot.kind = Kind::Field;
  slot.component = found;
  slot.field = of_found;
  return true;
}

AnimationValue Pose::Read(const Slot& slot) {
  AnimationValue value{};
  const Transform& transform = slot.object->transform;
  // The field goes before the kind, since Offset and Alpha slots may lead a field as well. An
  // alpha is handed out as the first number, though it is the fourth of its colour.
  if (slot.field) {
    slot.field->GetNumbers(*slot.component, value.data());
    return slot.kind == Kind::Alpha ? AnimationValue{value[3]} : value;
  }
  switch (slot.kind) {
    case Kind::Rotation: return FromQuat(transform.LocalRotation());
    case Kind::Active: return {slot.object->IsActiveSelf() ? 1.0f : 0.0f};
    case Kind::Scale: return {transform.LocalScale().x, transform.LocalScale().y, transform.LocalScale().z};
    default: return {transform.LocalPosition().x, transform.LocalPosition().y, transform.LocalPosition().z};
  }
}

void Pose::Write(int index, const AnimationValue& value) {
  Slot& slot = slots_[Index(index)];
  if (slot.kind == Kind::Missing || !slot.object) return;
  slot.shown = value;
  // Fills the gaps before storing, so that Shown gives whole values from which a later blend can
  // start.
  for (std::size_t i = 0; i < 4; ++i)
    if (std::isnan(slot.shown[i])) slot.shown[i] = slot.authored[i];
  Set(slot, slot.shown);
}

void Pose::Set(Slot& slot, const AnimationValue& value) {
  AnimationValue v = value;
  if (slot.kind == Kind::Offset)
    for (std::size_t i = 0; i < 4; ++i) v[i] += slot.base[i];
  if (slot.field) {
    // Without its component a field slot must stop here, or the value would end up in the object's
    // transform.
    if (!slot.component) return;
    if (slot.kind == Kind::Alpha) {
      // Reads the colour as it is now, so that only its alpha changes and red, green and blue stay
      // what other code made them.
      slot.field->GetNumbers(*slot.component, v.data());
      v[3] = value[0];
    }
    return slot.field->SetNumbers(*slot.component, v.data());
  }
  Transform& transform = slot.object->transform;
  switch (slot.kind) {
    case Kind::Rotation: return transform.SetLocalRotation(ToQuat(v));
    case Kind::Active: return slot.object->SetActive(v[0] >= 0.5f);
    case Kind::Scale: return transform.SetLocalScale({v[0], v[1], v[2]});
    default: return transform.SetLocalPosition({v[0], v[1], v[2]});
  }
}

// Gaps count as the authored number: from 10 to NaN, authored as 20, a share of 0.25 gives 12.5. A
// share of 1 or more returns the target itself, free of rounding.
AnimationValue Pose::Mix(int index, const AnimationValue& from, const AnimationValue& to, float share) const {
  const Slot& slot = slots_[Index(index)];
  if (slot.kind == Kind::Rotation) return FromQuat(Quat::Slerp(ToQuat(from), ToQuat(to), share));
  AnimationValue mixed;
  for (std::size_t i = 0; i < 4; ++i) {
    const float a = std::isnan(from[i]) ? slot.authored[i] : from[i];
    const float b = std::isnan(to[i]) ? slot.authored[i] : to[i];
    mixed[i] = share >= 1 ? b : a + (b - a) * share;
  }
  return mixed;
}

}  // namespace engine
