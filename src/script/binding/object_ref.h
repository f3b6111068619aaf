// ObjectRef is the host object inside a script value: a borrowed object of the game, an object of the scene that may
// go at any time, a part of another object, or a script's own copy of a record.
#pragma once

#include <bit>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/scene/object.h"

namespace game {

class BaseMetaStruct;

// A class hierarchy travels through scripts as its root, so that any class of it can be asked for. A root names itself
// with `using ScriptRoot = ThatClass;`. Classes without one travel as what they are.
template <class T>
struct HostRoot {
  using type = T;
};
template <class T>
requires requires {
  typename T::ScriptRoot;
}
struct HostRoot<T> {
  using type = typename T::ScriptRoot;
};
template <class T>
requires std::is_base_of_v<Object, T>
struct HostRoot<T> {
  using type = Object;
};
template <class T>
requires std::is_base_of_v<BaseMetaStruct, T>
struct HostRoot<T> {
  using type = BaseMetaStruct;
};

// "M3Chip" for game::M3Chip.
std::string ShortTypeName(const std::type_info& type);

class ObjectRef {
 public:
  ObjectRef() = default;
  // A plain pointer only borrows the object. An object of the scene may go meanwhile; any other must outlive the
  // scripts that see it.
  template <class T>
  explicit ObjectRef(T* object) {
    using Root = typename HostRoot<std::remove_const_t<T>>::type;
    if (!object) return;
    Root* root = const_cast<std::remove_const_t<T>*>(object);
    if constexpr (std::is_same_v<Root, Object>) {
      ptr_ = SceneHandle::Pack(root);
      how_ = &IN_SCENE<void>;
    } else {
      ptr_ = root;
      how_ = &BORROWED<Root>;
    }
  }
  // A shared pointer keeps the object alive.
  template <class T>
  explicit ObjectRef(std::shared_ptr<T> object) {
    using Root = typename HostRoot<T>::type;
    if (!object) return;
    ptr_ = Boxed<std::shared_ptr<Root>>::New(std::move(object));
    how_ = &SHARED<Root>;
  }
  // Found looks the object up at every use: find() gives a pointer to the root of the object's class, none once the
  // object is gone.
  template <class Find>
  static ObjectRef Found(Find find) {
    ObjectRef ref;
    ref.ptr_ = Boxed<Find>::New(std::move(find));
    ref.how_ = &FOUND<Find>;
    return ref;
  }
  // Box keeps a copy of the record, which no one will change.
  template <class R>
  static ObjectRef Box(R record) {
    ObjectRef ref;
    ref.ptr_ = Boxed<R>::New(std::move(record));
    ref.how_ = &BOXED<R>;
    return ref;
  }

  ObjectRef(const ObjectRef& other) : how_(other.how_), ptr_(other.ptr_) {
    if (how_ && how_->retain) how_->retain(ptr_);
  }
  ObjectRef(ObjectRef&& other) noexcept
      : how_(std::exchange(other.how_, nullptr)), ptr_(std::exchange(other.ptr_, nullptr)) {}
  ObjectRef& operator=(const ObjectRef& other) {
    if (how_ || other.how_) ObjectRef(other).Swap(*this);
    return *this;
  }
  ObjectRef& operator=(ObjectRef&& other) noexcept {
    ObjectRef(std::move(other)).Swap(*this);
    return *this;
  }
  ~ObjectRef() { Clear(); }

  void Clear() {
    if (!how_) return;
    const How* how = std::exchange(how_, nullptr);
    void* ptr = std::exchange(ptr_, nullptr);
    if (how->release) how->release(ptr);
  }

  // An ObjectRef is false for none and for an object of the scene that is gone.
  explicit operator bool() const { return Address() != nullptr; }
  bool operator==(const ObjectRef& other) const { return Address() == other.Address(); }

  // `Get` gives the object as a T; none when there is none. An object of another class is an error.
  template <class T>
  T* Get() const {
    T* found = TryGet<T>();
    if (!found && *this) FailCast(typeid(T));
    return found;
  }
  // TryGet gives none for an object of another class.
  template <class T>
  T* TryGet() const {
    using Root = typename HostRoot<T>::type;
    return how_ && how_->held == &CLASS<Root> ? Cast<T>(static_cast<Root*>(how_->address(ptr_))) : nullptr;
  }
  // Unbox gives the record inside; none and other kinds are errors.
  template <class R>
  const R& Unbox() const {
    if (!Holds<R>()) FailCast(typeid(R));
    return static_cast<Boxed<R>*>(ptr_)->record;
  }
  template <class R>
  bool Holds() const {
    return how_ == &BOXED<R>;
  }

  std::string TypeName() const;  // empty for none

 private:
  // The address of CLASS stands for a class.
  template <class T>
  static inline const char CLASS = 0;

  struct How {
    const void* held;         // CLASS of the root that address points to; of nothing for a record
    void* (*address)(void*);  // none once the object is gone
    const std::type_info& (*type)(const void* address);
    void (*retain)(void*);
    void (*release)(void*);
  };

  // SceneHandle is a reference into the scene in the room of a pointer.
  struct SceneHandle : RefBase {
    explicit SceneHandle(const Object* object) : RefBase(object) {}
    static void* Pack(const Object* object) { return std::bit_cast<void*>(SceneHandle(object)); }
    static void* Find(void* packed) { return std::bit_cast<SceneHandle>(packed).RefBase::Find(); }
  };

  template <class R>
  struct Boxed {
    R record;
    int refs = 1;
    Boxed* next = nullptr;
    static inline Boxed* pool = nullptr;

    static Boxed* New(R record) {
      if (!pool) return new Boxed{std::move(record)};
      Boxed* box = std::exchange(pool, pool->next);
      box->record = std::move(record);
      box->refs = 1;
      return box;
    }
    static void Retain(void* box) { ++static_cast<Boxed*>(box)->refs; }
    static void Release(void* at) {
      auto* box = static_cast<Boxed*>(at);
      if (--box->refs > 0) return;
      if constexpr (!std::is_trivially_destructible_v<R>) box->record = R{};
      box->next = std::exchange(pool, box);
    }
  };

  template <class T, class Root>
  static T* Cast(Root* root) {
    if constexpr (std::is_same_v<T, Root>)
      return root;
    else if constexpr (std::is_final_v<T>)
      return root && typeid(*root) == typeid(T) ? static_cast<T*>(root) : nullptr;
    else
      return dynamic_cast<T*>(root);
  }
  template <class T>
  static const std::type_info& TypeAt(const void* address) {
    return typeid(*static_cast<const T*>(address));
  }

  template <class Root>
  static inline const How BORROWED{&CLASS<Root>, [](void* ptr) { return ptr; }, TypeAt<Root>, nullptr, nullptr};
  template <class>
  static inline const How IN_SCENE{&CLASS<Object>, SceneHandle::Find, TypeAt<Object>, nullptr, nullptr};
  template <class Root>
  static void* SharedAddress(void* ptr) {
    return static_cast<Boxed<std::shared_ptr<Root>>*>(ptr)->record.get();
  }
  template <class Root>
  static inline const How SHARED{&CLASS<Root>, SharedAddress<Root>, TypeAt<Root>, Boxed<std::shared_ptr<Root>>::Retain,
                                 Boxed<std::shared_ptr<Root>>::Release};
  template <class Find, class Root = std::remove_pointer_t<std::invoke_result_t<Find&>>>
  static inline const How FOUND{&CLASS<Root>,
                                [](void* ptr) -> void* { return static_cast<Boxed<Find>*>(ptr)->record(); },
                                TypeAt<Root>, Boxed<Find>::Retain, Boxed<Find>::Release};
  template <class R>
  static inline const How BOXED{nullptr, [](void* ptr) { return ptr; },
                                [](const void*) -> const std::type_info& { return typeid(R); }, Boxed<R>::Retain,
                                Boxed<R>::Release};

  void* Address() const { return how_ ? how_->address(ptr_) : nullptr; }
  [[noreturn]] void FailCast(const std::type_info& wanted) const;
  void Swap(ObjectRef& other) noexcept {
    std::swap(how_, other.how_);
    std::swap(ptr_, other.ptr_);
  }

  const How* how_ = nullptr;
  void* ptr_ = nullptr;
};

}  // namespace game
