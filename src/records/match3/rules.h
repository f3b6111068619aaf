#pragma once

#include "records/match3/elements.h"
