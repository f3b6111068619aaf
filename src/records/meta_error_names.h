// Names of the codec's errors in logs.
#pragma once

#include "records/data_io.h"

namespace game {

constexpr const char* KnownNameOf(MetaIoError code) {  // none for a code from elsewhere
  switch (code) {
    case MetaIoError::NONE: return "NONE";
    case MetaIoError::NO_SPACE_LEFT_IN_ARRAY: return "NO_SPACE_LEFT_IN_ARRAY";
    case MetaIoError::HAS_LEFT_SPACE: return "HAS_LEFT_SPACE";
    case MetaIoError::ARRAY_STACK_IS_EMPTY: return "ARRAY_STACK_IS_EMPTY";
    case MetaIoError::FAIL_READ: return "FAIL_READ";
    case MetaIoError::TYPE_DONT_MATCH: return "TYPE_DONT_MATCH";
    case MetaIoError::DATA_MISSING: return "DATA_MISSING";
    case MetaIoError::GENERIC: return "GENERIC";
  }
  return nullptr;
}

}  // namespace game
