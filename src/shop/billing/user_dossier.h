// UserDossier is billing's view of the player: where they are, what they pay with, and what they have paid.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "common/settings.h"
#include "core/pref.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "shop/billing/user_rfm.h"

namespace game {

class GeoInfoRequestPKIT;
class IAPIWithCurrencyInfo;

class UserGeo {
 public:
  static constexpr const char* DEFAULT_COUNTRY = "??";

  virtual ~UserGeo() = default;
  virtual std::string GetUserCountry() const = 0;
};

// The country of the last lookup that succeeded, in whichever run; empty before the first.
class UserGeoPKITBased final : public UserGeo {
 public:
  // The request is kept by reference and must outlive this object.
  explicit UserGeoPKITBased(GeoInfoRequestPKIT& request);
  std::string GetUserCountry() const override { return pref_str.Get(); }

 private:
  void OnCountryRetrieved();

  const GeoInfoRequestPKIT& request;
  // Saved under this key, so renaming it would lose the country known from earlier runs.
  mutable PrefString pref_str{"UserGeoPKITBased_Country"};
  // Declared after pref_str and so destroyed before it: no completion can reach a preference that
  // is already gone.
  Subscription on_complete;
};

class UserCurrency {
 public:
  inline static const std::string& DEFAULT_CURRENCY = Settings::BILLING_DEFAULT_CURRENCY;

  virtual ~UserCurrency() = default;
  virtual std::string GetUserCurrency() const = 0;
  std::string ToString() const;
};

// UserCurrencyAPIBased returns the store's currency, or the last one that the store has named.
class UserCurrencyAPIBased final : public UserCurrency {
 public:
  // The API is not owned and must outlive this object.
  explicit UserCurrencyAPIBased(const IAPIWithCurrencyInfo& api) : api(api) {}
  std::string GetUserCurrency() const override;

 private:
  const IAPIWithCurrencyInfo& api;
  // Gives the default currency until the store has first named one. It is mutable because the
  // const getter also records what the store says.
  mutable PrefString last_known{"BILLING_USER_CURRENCY", DEFAULT_CURRENCY};
};

// Asks no store: it returns whatever was last put into the public field, at first the default.
class UserCurrencyDebug final : public UserCurrency {
 public:
  std::string GetUserCurrency() const override { return currency; }

  std::string currency = DEFAULT_CURRENCY;
};

class UserInventoryState {
 public:
  virtual ~UserInventoryState() = default;
  virtual std::uint32_t GetPaidCurrencyAmount() const = 0;
  virtual std::uint32_t GetBonusCurrencyAmount() const = 0;
};

// Holds no state of its own; each call reads the amounts from the running game.
class UserInventoryStateHooked final : public UserInventoryState {
 public:
  // Lets a caller tell an amount of 0 from one that cannot be read yet.
  static bool IsReady();
  std::uint32_t GetPaidCurrencyAmount() const override;
  std::uint32_t GetBonusCurrencyAmount() const override;
};

class UserInGameProgress {
 public:
  virtual ~UserInGameProgress() = default;
  virtual std::uint32_t GetPlayerLevel() const = 0;
};

// The level is the analytics metric M3LevelsComplete, so it changes with that metric and not with
// anything kept here.
class UserInGameProgressStatHooked final : public UserInGameProgress {
 public:
  std::uint32_t GetPlayerLevel() const override;
};

// Whoever creates the dossier fills in its public fields; it owns all of them except rfm.
class UserDossier {
 public:
  std::string ToString() const;

  std::unique_ptr<UserGeo> geo;
  std::unique_ptr<UserCurrency> currency;
  // Not owned: the object it points to must live as long as the dossier is used.
  const UserRFM* rfm = nullptr;
  std::unique_ptr<UserInventoryState> inventory;
  std::unique_ptr<UserInGameProgress> progress;

 private:
  std::string FmtRecentPaymentDate() const;
};

}  // namespace game
