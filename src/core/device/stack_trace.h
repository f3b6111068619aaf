// The calls that a thread is in, as text for error reports.
#pragma once

#include <pthread.h>

#include <string>

namespace game {

std::string StackTrace();  // of this thread
// Of another one, which is interrupted for it; empty when it does not answer.
std::string StackTraceOf(pthread_t thread);

}  // namespace game
