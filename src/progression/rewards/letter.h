// ILetter is one message in the player's mailbox, whatever feature it comes from.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "records/shared/shared.h"

namespace game {

class ILetter {
 public:
  virtual ~ILetter() = default;

  virtual std::string GetTitle() const = 0;
  virtual std::string GetText() const = 0;
  virtual std::string GetSignature() const = 0;
  virtual std::optional<std::string> GetLink() const = 0;
  virtual std::string GetStatsIdentifier() const = 0;
  virtual std::uint32_t GetCtime() const = 0;
  virtual std::vector<ItemAmount> GetRewards() const = 0;

  // False for a letter without a window of its own: the mail window shows it.
  virtual bool CustomShow(bool last_letter, std::function<void()> OnClose) = 0;
  virtual void OnRead() = 0;  // gives what it brings, and takes it out of the mailbox
};

}  // namespace game
