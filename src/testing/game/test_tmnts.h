// A tournament that runs as a test says, for features that only look at it.
#pragma once

#include "competitions/tournaments/tmnt_hub.h"

namespace game {

// EmptyTmntHub has no schedule, nor anything else.
struct EmptyTmntHub : TmntHub {
  EmptyTmntHub() : TmntHub({.GetTime = [] { return 0u; }}, nullptr, nullptr) {}
};

struct TestTmnt {
  static TmntInfo MakeInfo(EnumTmntType type, EnumTmntStatus status = EnumTmntStatus::Active) {
    TmntInfo info;
    info.id = 1;
    info.type = type;
    info.status = status;
    info.ftime = 4'000'000'000;  // long after any test
    return info;
  }
};

}  // namespace game
