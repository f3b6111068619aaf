// ABTestAudienceTagging tells the statistics which audience of the level sequences' tests the player belongs to.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "records/analytics/ab_tests_enums.h"

namespace game {

class ABTesting;
struct ConfABTestM3Sequence;

class IABTestAudienceTagSource {
 public:
  virtual ~IABTestAudienceTagSource() = default;
  virtual EnumM3SeqABTestAudienceTag ABAudienceGetTag() const = 0;
  virtual std::string ABAudienceGetTestId() const = 0;
};

// ABAudienceTagForSequenceTest gives the audience of the group that the player is known to be in.
class ABAudienceTagForSequenceTest final : public IABTestAudienceTagSource {
 public:
  ABAudienceTagForSequenceTest(const ABTesting& ab, const ConfABTestM3Sequence& conf) : ab(ab), conf(conf) {}

  EnumM3SeqABTestAudienceTag ABAudienceGetTag() const override;
  std::string ABAudienceGetTestId() const override;

 private:
  const ABTesting& ab;
  const ConfABTestM3Sequence& conf;
};

class ABTestAudienceTagging {
 public:
  // AddSource takes one source for each test; a second one is ignored.
  void AddSource(const IABTestAudienceTagSource& borrowed);
  void AddSource(std::unique_ptr<IABTestAudienceTagSource> owned);
  void Reset();

  bool HasSources() const { return !sources.empty(); }
  EnumM3SeqABTestAudienceTag GetAudienceTag() const;  // of the last source that has one

 private:
  std::vector<const IABTestAudienceTagSource*> sources;
  std::vector<std::unique_ptr<IABTestAudienceTagSource>> owned_sources;
};

}  // namespace game
