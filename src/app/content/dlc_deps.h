// What each feature needs of the bundles that are downloaded on demand. Whenever it is asked, a resolver looks at its
// feature as it is then.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "assets/dlc_resolvers.h"

namespace game {

class BattlePass;
class BattlePassHub;
class CollectionsManager;
class Configs;
class DerbyHub;
class EquipmentManager;
class FestivalZoneRegistry;
class GvntHub;
class IInventory;
class MesaManager;
class PlayerProfile;
class RainbowRushHub;
class RegattaHub;
class RiverRumbleHub;
class SpecialOffersManager;
class Story;
class TmntHub;
class WinStreakHub;
enum class EnumGvntType : std::int32_t;
struct ConfGvntDecorShop;
struct ProtoDress;

// A bundle belongs to the first chapter that needs it.
class StoryDLCDeps final : public IStoryDLCDeps {
 public:
  StoryDLCDeps(const GlobalDLCDeps& deps, const Story& story);

  std::int32_t GetEarliestChapterIndex(std::string_view bundle_name) const override;
  void ResolveChapterDependencies(std::uint32_t chapter_id, BundleNames& out_list) const override;
  void GetAllChaptersDependencies(BundleNames& out_list) const override;
  void ResolveEssentials(bool at_game_start, BundleNames& out_list) const override;

 private:
  const Story& story;
  std::vector<BundleNames> deps_by_chapter_seq_index;
  std::map<std::uint32_t, std::int32_t> seq_index_by_chapter;
  std::map<std::string, std::int32_t, std::less<>> chapter_seq_index_by_deps;
};

// Also of past live events, while the player owns something of theirs.
class GvntDLCDeps final : public ISideActivityDLCResolver {
 public:
  GvntDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const GvntHub& hub, Configs& configs,
              const EquipmentManager& equipment, const IInventory& inventory);

  void ResolveDependencies(BundleNames& out_list) const override;
  bool OwnsItemFromShop(const ConfGvntDecorShop& shop) const;
  bool HasItemWithAsset(std::uint32_t proto_id) const;
  bool HasDressWithAsset(const ProtoDress& dress) const;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const GvntHub& hub;
  Configs& configs;
  const EquipmentManager& equipment;
  const IInventory& inventory;
  std::vector<std::pair<std::uint32_t, const ConfGvntDecorShop*>> all_shops;  // by the events' ids
  std::map<EnumGvntType, std::uint32_t> gvnt_type2proto_id;
};

class TmntDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit TmntDLCDeps(const TmntHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void ResolveDependenciesForIncoming(BundleNames& out_list) const override;

 private:
  const TmntHub& hub;
};

class RainbowRushDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit RainbowRushDLCDeps(const RainbowRushHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void ResolveDependenciesForIncoming(BundleNames& out_list) const override;

 private:
  const RainbowRushHub& hub;
};

class RegattaDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit RegattaDLCDeps(const RegattaHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void ResolveDependenciesForIncoming(BundleNames& out_list) const override;

 private:
  const RegattaHub& hub;
};

class RiverRumbleDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit RiverRumbleDLCDeps(const RiverRumbleHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;

 private:
  const RiverRumbleHub& hub;
};

class MesaDLCDeps final : public ISideActivityDLCResolver {
 public:
  MesaDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const MesaManager& mgr) : deps(std::move(deps)), mgr(mgr) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const MesaManager& mgr;
};

// Also of past seasons, while the player owns what they ended with.
class BattlePassDLCDeps final : public ISideActivityDLCResolver {
 public:
  BattlePassDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const BattlePassHub& hub, const PlayerProfile& player,
                    Configs& configs, const IInventory& inventory)
      : deps(std::move(deps)), hub(hub), player(player), configs(configs), inventory(inventory) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  bool BpIsTooOld(const BattlePass& pass) const;  // it ended before the player came

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const BattlePassHub& hub;
  const PlayerProfile& player;
  Configs& configs;
  const IInventory& inventory;
};

class WinStreakDLCDeps final : public ISideActivityDLCResolver {
 public:
  WinStreakDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const WinStreakHub& hub)
      : deps(std::move(deps)), hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const WinStreakHub& hub;
};

class FestivalSquareDLCDeps final : public ISideActivityDLCResolver {
 public:
  FestivalSquareDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const FestivalZoneRegistry& square)
      : deps(std::move(deps)), square(square) {}
  void ResolveDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const FestivalZoneRegistry& square;
};

class DerbyDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit DerbyDLCDeps(const DerbyHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  inline static const BundleNames fixed_deps{"ui_event_race", "ui_event_race_prefabs"};
  const DerbyHub& hub;
};

class SpecialOfferDeps final : public ISideActivityDLCResolver {
 public:
  SpecialOfferDeps(std::shared_ptr<const GlobalDLCDeps> global_registry, const SpecialOffersManager& mgr)
      : global_registry(std::move(global_registry)), mgr(mgr) {}
  void ResolveDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> global_registry;
  const SpecialOffersManager& mgr;
};

class CollectionDLCDeps final : public ISideActivityDLCResolver {
 public:
  CollectionDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const CollectionsManager& hub)
      : deps(std::move(deps)), hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  inline static const BundleNames collection_dlc_deps{"ui_event_collections", "event_collections_prefabs"};
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const CollectionsManager& hub;
};

}  // namespace game
