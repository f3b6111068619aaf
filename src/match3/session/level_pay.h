// ILevelPay is a follower of a level (IM3MetaAttachment) that pays for a victory in a currency of its own. The board
// shows what it would be.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace game {

class LevelSequence;
class M3GameSession;

class ILevelPay {
 public:
  // FirstTryBonus is what the player hears at the start of a level whose first attempt counts for more than the next.
  struct FirstTryBonus {
    std::string text;
    float multiplier;
    std::string icon;
  };

  virtual ~ILevelPay() = default;
  virtual std::uint32_t GetCurrencyAmount(const LevelSequence* levels) const = 0;  // for the level that is played; or 0
  virtual const std::string& GetCurrencyIcon() const = 0;
  virtual bool IsCurrencyDoubled() const = 0;  // by an offer that runs
  virtual std::optional<FirstTryBonus> GetFirstTryBonus(const M3GameSession& session) const = 0;
};

}  // namespace game
