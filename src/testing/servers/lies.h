// Lies are what servers say that are broken, outdated or made up: the tests' gateway says them by chance in place of
// its honest answers. They are never a server's own word on the player, such as a ban or a removed account.
//
// Each kind of question has a liar of its own: some are asked from other threads, now earlier and now later, and the
// others' lies must not depend on that.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/random.h"
#include "records/record.h"

namespace game {

class Lies {
 public:
  explicit Lies(int seed) : random(seed) {}

  void MakeUp(BaseMetaStruct& answer);            // sound in its form, and senseless
  std::string Distort(std::string bytes);         // cut off, damaged, endless, or what was said before
  bool IsBehind() { return OneIn(25 * one_in); }  // and misses what others know

  int one_in = 4;  // answers

 private:
  bool OneIn(int times) { return random.Range(0, times) == 0; }
  void MakeUp(RecordRef record);
  void MakeUpValue(const Field& field, void* at);
  void MakeUpList(const Field& field, void* list);
  std::int64_t SomeNumber();

  Random random;
  std::string said_before;
};

}  // namespace game
