// The windows of tournaments, for those who open them.
#pragma once

#include "competitions/tournaments/clubs/ui_tmnt_bakery_marathon.h"
#include "competitions/tournaments/clubs/ui_tmnt_chest.h"
#include "competitions/tournaments/clubs/ui_tmnt_clubs.h"
#include "competitions/tournaments/clubs/ui_tmnt_cups.h"
#include "competitions/tournaments/windows/ui_tmnt_bugz.h"
#include "competitions/tournaments/windows/ui_tmnt_champs.h"
#include "competitions/tournaments/windows/ui_tmnt_incoming_announcement.h"
#include "competitions/tournaments/windows/ui_tmnt_individual.h"
#include "competitions/tournaments/windows/ui_tmnt_individual_windows.h"
#include "competitions/tournaments/windows/ui_tmnt_new_league_congrats.h"
#include "competitions/tournaments/windows/ui_tmnt_rainbow_rush.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "competitions/tournaments/windows/ui_tmnt_welcomes.h"
