/*
 * Keeps one set of window classes for the whole program; a class is found through itself or a
 * listed base.
 */
#include "ui/windows/needs_opener.h"

#include <algorithm>
#include <set>

namespace game {
namespace {

std::set<const WindowClass*> listed;

}  // namespace

void NeedsOpener::Add(const WindowClass& type) {
  listed.insert(&type);
}

bool NeedsOpener::Has(const WindowClass& type) {
  return std::ranges::any_of(listed, [&](const WindowClass* one) { return one->IsAssignableFrom(type); });
}

}  // namespace game
