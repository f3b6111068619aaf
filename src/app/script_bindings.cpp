#include "app/script_bindings.h"

#include "records/registry.h"
#include "script/native.h"
#include "script/natives/core_natives.h"
#include "script/record_classes.h"
#include "world/world_natives.h"

namespace game {

void VEXA_DLL_AutoBindings::Register(GlobalScope& symbols) {
  RegisterConfigurationClasses(symbols);
  for (const EnumTable* enumeration : allEnums())
    if (!symbols.GetMembers().Contains(HashedName(enumeration->name))) RegisterEnum(symbols, *enumeration);
}

void VEXA_AutoBindings::Register(GlobalScope& symbols) {
  VEXA_DLL_AutoBindings::Register(symbols);
  for (const NativeList* feature : {&DiagnosticNatives(), &ReflectionNatives(), &VectorNatives(), &WorldNatives()})
    feature->Register(symbols);
}

}  // namespace game
