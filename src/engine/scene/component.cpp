/*
 * Moves a component through its life and hosts its routines. Refresh compares the component's
 * flags and its object's activity with what was last announced and runs the hooks that follow;
 * hooks go through Call, which turns an exception into a report.
 */
#include "engine/scene/component.h"

#include <cxxabi.h>

#include <cstdlib>
#include <typeinfo>

#include "engine/base/at_work.h"
#include "engine/base/log.h"
#include "engine/scene/scene_work.h"

namespace engine {

Component::Component() = default;
// Owner, type, routines and progress flags start afresh, so the copy gets its own OnCreated.
Component::Component(const Component& other) : Object(other), enabled_(other.enabled_) {}
Component::~Component() = default;

Transform& Component::Placement() const {
  return owner_->transform;
}

std::string Component::Where(const char* step) const {
  std::string name = type_ ? type_->name : "";
  if (name.empty()) {
    char* readable = abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr);
    if (readable) name = readable;
    // The demangled name comes from malloc and is the caller's to free; freeing null does nothing.
    std::free(readable);
  }
  return name + "." + step + " of " + (owner_ ? owner_->Path() : "no object");
}

void Component::Call(void (Component::*hook)(), const char* name) {
  const AtWork author(this);
  try {
    (this->*hook)();
  } catch (...) {
    ReportFailure(this, std::current_exception(), Where(name));
  }
}

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (owner_) Refresh();
}

// A hook may change the flags again; the nested call then did the rest.
void Component::Refresh() {
  // Doesn't ask for enabled_: a disabled component on an active object is created too. The flag is
  // set before the hook, so a nested call can't create twice.
  if (!created_ && !leaving_ && owner_->IsActive()) {
    created_ = true;
    Call(&Component::OnCreated, "OnCreated");
  }
  // Worked out only now, since OnCreated may have changed the flags.
  const bool running = enabled_ && !leaving_ && owner_->IsActive();
  if (running == running_) return;
  running_ = running;
  if (running) {
    Scenes::Get().work_->Enlist(*this);
    Call(&Component::OnEnabled, "OnEnabled");
  } else {
    Call(&Component::OnDisabled, "OnDisabled");
  }
}

Routine Component::StartRoutine(Task<void> steps) {
  Routine routine(steps.core_);
  if (!routine.core_) return routine;
  if (!owner_ || !owner_->IsActive()) {
    routine.Stop();
    Report(LogKind::Error, "A routine can't start on an inactive object", Where("StartRoutine"));
    return routine;
  }
  routine.core_->author_ = this;
  if (routine.IsRunning()) {
    routine.core_->hosted_ = true;
    // Finished routines are dropped here, so the list doesn't grow with each start.
    std::erase_if(routines_, [](const Routine& old) { return !old.IsRunning(); });
    routines_.push_back(routine);
  } else if (routine.core_->failure_) {
    ReportFailure(this, routine.core_->failure_, Where("StartRoutine"));
  }
  return routine;
}

void Component::StopRoutines() {
  for (auto& routine : std::exchange(routines_, {})) routine.Stop();
}

}  // namespace engine
