// Interfaces through which features name the downloadable bundles that they need.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

struct ConfDLCHotfix;
struct ConfGlobalDLCDeps;

// BundleNames has each name once.
using BundleNames = std::vector<std::string>;
void AppendNames(BundleNames& names, const BundleNames& more);

// DLCActivity lists what runs beside the story, in the order in which its bundles are essential.
enum class DLCActivity : std::int32_t {
  Gvnt,
  Tmnt,
  RiverRumble,
  RainbowRush,
  Regatta,
  Mesa,
  BattlePass,
  Collection,
  WinStreak,
  FestivalSquare,
  Derby,
  SpecialOffer,
  Count
};

// BACKGROUND_ORDER is the order in which bundles come while nobody waits for them, also those that may be needed some
// day.
inline constexpr DLCActivity BACKGROUND_ORDER[] = {
    DLCActivity::Mesa, DLCActivity::WinStreak,   DLCActivity::Derby,       DLCActivity::Collection,
    DLCActivity::Tmnt, DLCActivity::RainbowRush, DLCActivity::RiverRumble, DLCActivity::Regatta,
    DLCActivity::Gvnt, DLCActivity::BattlePass};

// GlobalDLCDeps holds the bundles of every event, chapter, offer and the like, by the id of its record.
class GlobalDLCDeps : public std::map<std::uint32_t, BundleNames> {
 public:
  static ConfGlobalDLCDeps LoadConf();  // throws when the file can't be read

  explicit GlobalDLCDeps(const ConfGlobalDLCDeps& conf);
  void AddHotfixConfig(const ConfDLCHotfix& hotfix);  // to those that it has
  void Resolve(std::uint32_t entity_id, BundleNames& out_list) const;
};

// IDLCDependent is a competition of a kind that always needs the same bundles.
class IDLCDependent {
 public:
  virtual ~IDLCDependent() = default;
  virtual BundleNames GetDLCDeps() const = 0;
};

// ISideActivityDLCResolver appends to a list what the list does not hold yet.
class ISideActivityDLCResolver {
 public:
  virtual ~ISideActivityDLCResolver() = default;
  virtual void ResolveDependencies(BundleNames& out_list) const = 0;  // of what the player can meet now
  // ResolveDependenciesForIncoming names the bundles of what the player has not been welcomed to yet.
  virtual void ResolveDependenciesForIncoming(BundleNames& out_list) const { ResolveDependencies(out_list); }
  // GetAllDependencies names the bundles of what may come some day.
  virtual void GetAllDependencies(BundleNames& out_list) const { ResolveDependencies(out_list); }
};

class IStoryDLCDeps {
 public:
  virtual ~IStoryDLCDeps() = default;
  virtual std::int32_t GetEarliestChapterIndex(std::string_view bundle_name) const = 0;  // -1: no chapter needs it
  virtual void ResolveChapterDependencies(std::uint32_t chapter_id,
                                          BundleNames& out_list) const = 0;  // and those before it
  virtual void GetAllChaptersDependencies(BundleNames& out_list) const = 0;
  // ResolveEssentials goes up to the chapter where the player is, or for the start of the game to the one before while
  // this one has not begun.
  virtual void ResolveEssentials(bool at_game_start, BundleNames& out_list) const = 0;
};

}  // namespace game
