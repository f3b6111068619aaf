// LettersManager is the player's mailbox. It stores nothing: it counts what waits in the features that write letters,
// and makes the one to show next. Letters for VIP players have a box of their own.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "progression/mail/letter.h"

namespace game {

class ClubInvites;
class Configs;
class News;
class Pendings;
class UAPromoCodeManager;
enum class EnumPendingPurpose : std::int32_t;
struct ConfPending;
struct DataPending;
struct DataPromoCode;

class LettersManager {
 public:
  LettersManager(News& news, Pendings& pendings, Configs& configs, ClubInvites& invites,
                 UAPromoCodeManager& promo_codes)
      : news(news), pendings(pendings), configs(configs), invites(invites), promo_codes(promo_codes) {}
  virtual ~LettersManager() = default;

  virtual std::uint32_t GetLettersCount() const;
  virtual std::shared_ptr<ILetter> FindFirstLetter();  // the newest of each feature's first; none in an empty box
  std::uint32_t GetLettersForVipCount() const;
  std::shared_ptr<ILetter> FindFirstLetterForVip();

 private:
  using Letters = std::vector<std::shared_ptr<ILetter>>;

  void AddNews(Letters& candidates);
  void AddPendings(Letters& candidates);
  void AddInvite(Letters& candidates);
  void AddPromoCode(Letters& candidates);
  std::vector<DataPromoCode> RedeemedCodes() const;                       // whose rewards wait
  std::vector<DataPending> FirstGroup(EnumPendingPurpose purpose) const;  // may be empty
  const ConfPending& TextsOf(const DataPending& pending) const;

  News& news;
  Pendings& pendings;
  Configs& configs;
  ClubInvites& invites;
  UAPromoCodeManager& promo_codes;
};

}  // namespace game
