// The windows of the letters that clubs send.
#pragma once

#include "clubs/windows/ui_club_invitation.h"
#include "clubs/windows/ui_club_transfer_club_ownership.h"
