// Records as scripts see them. A script can make such a record, read and change its fields, and hand it to the game.
#pragma once

#include "records/record.h"
#include "script/modules/symbols.h"

namespace game {

// Defines a class with the record's own fields; a localised text is one field. The class of its base must be there.
//
// A record that is read from another one is that part of it; one that is written into another is copied.
void RegisterRecordClass(BaseScope& scope, const RecordTable& record);

}  // namespace game
