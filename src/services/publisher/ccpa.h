// Players to whom the Californian privacy law applies may forbid that their data is shared. The publisher's services
// keep the choice; the manager passes it on to every partner that collects data.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/pref.h"

namespace game {

class ICCPAManager {
 public:
  virtual ~ICCPAManager() = default;
  virtual bool UserIsEligible() = 0;
  virtual bool DataSharingIsBlocked() = 0;
  virtual void DataSharingBlock(bool block) = 0;
  virtual void Init() = 0;  // tells the partners of the stored choice
};

class ICCPAPartner {
 public:
  virtual ~ICCPAPartner() = default;
  virtual void DataSharingBlock(bool block) = 0;
};

class CCPAManager : public ICCPAManager {
 public:
  using Partners = std::vector<std::unique_ptr<ICCPAPartner>>;

  explicit CCPAManager(Partners partners) : partners(std::move(partners)) {}

  void DataSharingBlock(bool block) override { PartnersSetSharingBlocked(block); }
  void Init() override { PartnersSetSharingBlocked(DataSharingIsBlocked()); }

 private:
  void PartnersSetSharingBlocked(bool block);

  const Partners partners;
};

class CCPAManagerPKIT final : public CCPAManager {
 public:
  using CCPAManager::CCPAManager;

  bool UserIsEligible() override;
  bool DataSharingIsBlocked() override;
};

enum class CCPAOverride : std::int32_t { DoNotOverride = 0, ForceTrue = 1, ForceFalse = 2 };

// CCPAManagerEditable lets a preference decide to whom the law applies, for testers.
class CCPAManagerEditable final : public ICCPAManager {
 public:
  explicit CCPAManagerEditable(std::unique_ptr<ICCPAManager> impl) : impl(std::move(impl)) {}

  bool UserIsEligible() override;
  bool DataSharingIsBlocked() override { return impl->DataSharingIsBlocked(); }
  void DataSharingBlock(bool block) override { impl->DataSharingBlock(block); }
  void Init() override;

 private:
  PrefInt force_user_cali{"CCPAManagerEditor_UserIsCA"};
  const std::unique_ptr<ICCPAManager> impl;
};

struct CCPAUtils {
  static std::unique_ptr<ICCPAManager> Create();
};

}  // namespace game
