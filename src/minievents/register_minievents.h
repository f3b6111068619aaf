// Makes the windows of mini-events known.
#pragma once

namespace game {

void RegisterMiniEvents();

void RegisterAdvent();
void RegisterFosterKid();
void RegisterHoroscope();
void RegisterJigsaw();
void RegisterNestling();
void RegisterSerial();

}  // namespace game
