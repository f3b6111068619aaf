/*
 * Sorts a failure by the type of its exception, and so decides whether its part is left out and
 * whether the maker is told.
 */
#include "common/fence.h"

#include "common/missing_asset.h"
#include "core/log.h"

namespace game {
namespace {

std::string ReasonOf(const std::exception_ptr& failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "unknown";
  }
}

// The type inside an exception_ptr shows when it is thrown again; derived types match too.
template <class Kind>
bool Is(const std::exception_ptr& failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const Kind&) {
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace

bool Fence::HasCostItself(const std::exception_ptr& failure) {
  return Is<CostItself>(failure);
}

void Fence::Catch(const std::exception_ptr& failure, const std::string& step) {
  if (Is<Cancelled>(failure) || HasCostItself(failure)) return;  // the game begins anew, or goes on
  // A missing asset is reported, but the part goes on.
  if (!Is<MissingAsset>(failure)) is_out = true;
  Report(name, step, failure);
}

void Fence::Report(const std::string& name, const std::string& step, const std::exception_ptr& failure) {
  // The set is shared by all fences and keyed by name, so a failure at another step stays silent.
  if (reported.insert(name).second)
    Log::ErrorRemote("Left out: " + name + " (" + step + "): " + ReasonOf(failure)).Forget();
}

}  // namespace game
