// Lies are what servers say that are broken, outdated or made up: the tests' gateway says them by chance in place of
// its honest answers. They are never a server's own word on the player, such as a ban or a removed account.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/base/random.h"
#include "records/record.h"

namespace game {

class Lies {
 public:
  explicit Lies(int seed) : random(seed) {}

  void MakeUp(BaseMetaStruct& answer);                          // sound in its form, and senseless
  std::string Distort(std::uint32_t topic, std::string bytes);  // cut off, damaged, endless, or what was said before

  int one_in = 4;  // answers

 private:
  bool OneIn(int times) { return random.Range(0, times) == 0; }
  void MakeUp(RecordRef record);
  void MakeUpValue(const Field& field, void* at);
  void MakeUpList(const Field& field, void* list);
  std::int64_t SomeNumber();

  Random random;
  std::map<std::uint32_t, std::string> said_before;
};

}  // namespace game
