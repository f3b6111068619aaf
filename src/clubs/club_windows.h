// The windows by which players get to their clubs.
#pragma once

#include "clubs/open_clubs.h"
#include "clubs/windows/ui_club_gifts.h"
#include "clubs/windows/ui_clubs_announcement.h"
#include "clubs/windows/ui_clubs_force.h"
#include "clubs/windows/ui_clubs_hub.h"
