// Parsers take a link out of what a source delivers. Anybody can write a link, so they throw at nothing.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace engine {
class Data;
}

namespace game {

class DeeplinkParser {
 public:
  static constexpr std::size_t LONGEST_INPUT = 16 * 1024;  // what is longer, or no UTF-8, holds no link

  virtual ~DeeplinkParser() = default;
  virtual std::string Parse(std::string_view text) const = 0;  // empty: there is none

  static bool IsValid(std::string_view link);              // letters, "://", and one more slash in that line
  static std::string StripSlashes(std::string_view text);  // as JSON escapes them
};

// DeeplinkParserRegular reads a plain link.
class DeeplinkParserRegular final : public DeeplinkParser {
 public:
  std::string Parse(std::string_view link) const override;
};

// DeeplinkParserAppsflyer finds the link in the attribution service's JSON data.
class DeeplinkParserAppsflyer final : public DeeplinkParser {
 public:
  std::string Parse(std::string_view json) const override;

 private:
  static std::string ParseIOS(const Data& data);
  static std::string ParseAndroid(const Data& data);
};

}  // namespace game
