// ILetter is one message in the player's mailbox, whatever feature it comes from.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "common/settled_items.h"

namespace game {

class ILetter {
 public:
  virtual ~ILetter() = default;

  virtual std::string GetTitle() const { return {}; }
  virtual std::string GetText() const { return {}; }
  virtual std::string GetSignature() const { return {}; }
  virtual std::optional<std::string> GetLink() const { return {}; }
  virtual std::string GetStatsIdentifier() const { return {}; }
  virtual std::uint32_t GetCtime() const = 0;
  virtual SettledItems GetRewards() const { return {}; }

  // False for a letter without a window of its own: the mail window shows it.
  virtual bool CustomShow(bool /*last_letter*/, std::function<void()> /*OnClose*/) { return false; }
  virtual void OnRead() = 0;  // gives what it brings, and takes it out of the mailbox
};

}  // namespace game
