// Object is anything in the scene that others may refer to; Ref<T> refers to one and knows whether it still
// lives.
#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

namespace engine {

class Object {
 public:
  // InstanceId is never reused and never 0; it is usable as a key for as long as the program runs.
  std::int32_t InstanceId() const { return instance_id_; }
  // IsGone is true once the object is destroyed, though its memory may stay until the frame ends.
  bool IsGone() const { return slot_ == 0; }

 protected:
  Object();
  Object(const Object&) : Object() {}
  Object& operator=(const Object&) { return *this; }
  virtual ~Object();

 private:
  friend class RefBase;
  friend class SceneObject;
  void MarkGone();

  std::int32_t instance_id_;
  std::uint32_t slot_;  // 0 once it is gone
};

class RefBase {
 public:
  // IsSet tells whether the reference was ever pointed at something, living or gone.
  bool IsSet() const { return generation_ != 0; }
  bool IsGone() const { return IsSet() && !Find(); }

 protected:
  RefBase() = default;
  explicit RefBase(const Object* object);
  Object* Find() const;
  [[noreturn]] static void FailGone();
  bool Same(const RefBase& other) const { return Find() == other.Find(); }

 private:
  std::uint32_t slot_ = 0;
  std::uint32_t generation_ = 0;
};

// Ref is a borrowed reference. Once its object is destroyed it is false, gives nullptr and equals nullptr.
template <class T>
class Ref : public RefBase {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : RefBase(object), object_(object) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : RefBase(other), object_(other.Get()) {}

  T* Get() const { return Find() ? object_ : nullptr; }
  // Asking something of an object that is gone throws; test first.
  T* operator->() const { return Find() ? object_ : (FailGone(), nullptr); }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Find() != nullptr; }
  bool operator==(const Ref& other) const { return Same(other); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return !Find(); }

 private:
  T* object_ = nullptr;
};

}  // namespace engine
