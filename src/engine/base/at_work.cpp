#include "engine/base/at_work.h"

#include "engine/base/log.h"

namespace engine {
namespace {

FailureJudge failure_judge;

}  // namespace

void SetFailureJudge(FailureJudge judge) {
  failure_judge = std::move(judge);
}

// IsDealtWith asks the judge also when nobody is at work: the failure itself may say that it was dealt with.
bool IsDealtWith(Object* who, const std::exception_ptr& failure, const std::string& where) {
  return failure_judge && failure_judge(who, failure, where);
}

void ReportFailure(Object* who, const std::exception_ptr& failure, std::string where) {
  if (!IsDealtWith(who, failure, where)) ReportException(failure, std::move(where));
}

}  // namespace engine
