#pragma once

namespace game {

void RegisterCollections();  // their windows

}  // namespace game
