// The calls that a thread is in, as text for error reports.
#pragma once

#include <pthread.h>

#include <string>

namespace game {

std::string StackTrace();  // of this thread
// StackTraceOf interrupts another thread for its trace; the text is empty when that thread does not answer.
std::string StackTraceOf(pthread_t thread);

}  // namespace game
