// ConfigBundle writes a bundle of the configuration, in the form that Configs reads.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/shared/shared.h"
#include "save/configs.h"

namespace game {

class ConfigBundle {
 public:
  // `Add` puts a record under its "@" name, which gives its ids unless it has one, and packs it where that makes it
  // smaller.
  void Add(std::string_view name, ConfBase& record);
  void AddPayload(std::uint32_t id, std::uint32_t strid, std::uint32_t class_id, ConfEntry::Format format,
                  std::string_view payload);

  std::string Write(std::uint32_t version) const;

 private:
  struct Entry {
    std::uint32_t format, id, strid, class_id, offset;
    std::int32_t size;
  };
  std::vector<Entry> entries;
  std::string payloads;
};

}  // namespace game
