// A date without its year, the way a country writes it: "June 5", "5 июня".
#pragma once

#include <string>

#include "core/text/culture.h"
#include "core/time/date_time.h"

namespace game {

std::string MonthAndDay(DateTime date, const Culture& culture = Culture::Current());

}  // namespace game
