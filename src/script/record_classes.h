// Records as scripts see them. A script can make such a record, read and change its fields, and hand it to the game.
#pragma once

#include "records/record.h"
#include "script/symbols.h"

namespace game {

// Defines a class with the record's own fields; a localised text is one field. The base's class, if scripts shall know
// it, comes first.
void RegisterRecordClass(BaseScope& scope, const RecordTable& record);

}  // namespace game
