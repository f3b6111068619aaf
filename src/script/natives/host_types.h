// Host types that scripts can reach by name alone, with their members, and lists and dictionaries. Only what is
// registered here is known; a lookup of anything else gives nil.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "script/binding/object_ref.h"

namespace game {

struct HostField {
  std::string name;
  std::function<ObjectRef(const ObjectRef& obj)> get;
  std::function<void(const ObjectRef& obj, const ObjectRef& val)> set;  // none: can't be written
};
struct HostProperty : HostField {};

struct HostMethod {
  std::string name;
  std::function<ObjectRef(const ObjectRef& obj, const std::vector<ObjectRef>& args)> invoke;
};

struct HostType {
  std::string full_name;
  std::string name;
  std::vector<HostField> fields = {};
  std::vector<HostProperty> properties = {};
  std::vector<HostMethod> methods = {};                                           // of the same name in a fixed order
  std::function<ObjectRef(const std::vector<ObjectRef>& args)> create = nullptr;  // none: has no constructor
};

class HostTypes {
 public:
  static void Add(HostType type);
  static HostType* Find(std::string_view full_name);
  // `Of` gives the type of an object. A type that nobody registered has a name and no members.
  static HostType& Of(const ObjectRef& object);

 private:
  static inline auto& types = *new std::vector<std::unique_ptr<HostType>>;
};

// IList is a list or dictionary of the host, as scripts walk it.
class IList {
 public:
  using ScriptRoot = IList;
  virtual ~IList() = default;
  virtual int Count() const = 0;
  virtual int IndexOf(const ObjectRef& v) const = 0;  // -1 if absent
  virtual ObjectRef At(int i) const = 0;
  virtual void Add(const ObjectRef& v) = 0;
};
class IDictionary {
 public:
  using ScriptRoot = IDictionary;
  virtual ~IDictionary() = default;
  virtual int Count() const = 0;
  virtual bool Contains(const ObjectRef& v) const = 0;
  virtual ObjectRef At(const ObjectRef& k) const = 0;
  virtual void Add(const ObjectRef& k, const ObjectRef& v) = 0;
};

}  // namespace game
