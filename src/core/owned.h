// Owned<T> owns one object, like std::unique_ptr, but its holder need not know the class: only who makes the object
// does.
#pragma once

#include <cstddef>
#include <memory>
#include <utility>

namespace game {

template <class T>
class Owned {
 public:
  Owned() = default;
  Owned(std::nullptr_t) {}
  template <class U>
  Owned(std::unique_ptr<U> object)
      : object_(object.release()), destroy([](T* gone) { delete static_cast<U*>(gone); }) {}
  Owned(Owned&& other) noexcept : object_(std::exchange(other.object_, nullptr)), destroy(other.destroy) {}
  Owned& operator=(Owned&& other) noexcept {
    if (this != &other) {
      Reset();
      object_ = std::exchange(other.object_, nullptr);
      destroy = other.destroy;
    }
    return *this;
  }
  ~Owned() { Reset(); }

  void Reset() {
    if (T* gone = std::exchange(object_, nullptr)) destroy(gone);
  }
  T* Get() const { return object_; }
  T* operator->() const { return object_; }
  T& operator*() const { return *object_; }
  explicit operator bool() const { return object_ != nullptr; }

 private:
  T* object_ = nullptr;
  void (*destroy)(T*) = nullptr;
};

}  // namespace game
