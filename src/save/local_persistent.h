// ILocalPersistentBase is what a feature keeps on this device only: one record, as text in the preference store under a
// key of its own.
#pragma once

#include <string>

#include "engine/device/preferences.h"
#include "records/autogen_bundle.h"
#include "records/meta_data.h"

namespace game {

class ILocalPersistentBase {
 public:
  virtual ~ILocalPersistentBase() = default;
  virtual std::string GetLocalKey() const = 0;
  virtual void SaveToLocal() = 0;
  virtual void LoadFromLocal() = 0;
  virtual void Reset() { Preferences::Get().Delete(GetLocalKey()); }
};

template <class T>
class ILocalPersistent : public ILocalPersistentBase {
 public:
  virtual T GetDataToSave() = 0;
  virtual T GetDataToLoad() { return {}; }
  virtual void OnLoad(T& data) = 0;

  // SaveToLocal leaves the stored text as it was if the record can't be written.
  void SaveToLocal() override {
    const T data = GetDataToSave();
    std::string text;
    if (MetaData::SaveText(data, text) == MetaIoError::NONE) Preferences::Get().SetString(GetLocalKey(), text);
  }
  // LoadFromLocal changes nothing if the stored text can't be read.
  void LoadFromLocal() override {
    const std::string text = Preferences::Get().GetString(GetLocalKey());
    if (text.empty()) return;
    T data = GetDataToLoad();
    if (MetaData::LoadText(data, AutogenBundle::createById, text) == MetaIoError::NONE) OnLoad(data);
  }
};

}  // namespace game
