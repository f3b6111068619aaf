// Tests of clients share a gateway on this machine that speaks the wire form, and frames that pass until a test holds.
#pragma once

#include <chrono>
#include <functional>
#include <string>
#include <thread>

#include "engine/online/http.h"
#include "engine/scene/scene.h"
#include "records/meta.h"
#include "records/msgpack.h"
#include "testing/servers/loopback_server.h"

namespace game {

// [code, record] in the plain form.
template <class Record>
std::string ReplyBytes(std::int32_t code, Record record) {
  MsgPackDataWriter writer;
  writer.BeginContainer(2);
  writer.WriteI32(code);
  Meta::SyncSafe(MetaSyncContext::NewForWrite(writer), record);
  writer.EndContainer();
  return std::string(writer.bytes());
}

inline std::string ErrorBytes(std::int32_t code, const std::string& message) {
  MsgPackDataWriter writer;
  writer.BeginContainer(2);
  writer.WriteI32(code);
  writer.WriteString(message);
  writer.EndContainer();
  return std::string(writer.bytes());
}

inline std::int32_t CodeOf(const std::string& request) {
  MsgPackDataReader reader(request);
  std::int32_t code = 0;
  reader.BeginContainer();
  reader.ReadI32(code);
  return code;
}

// Frames of the test's own clock; sockets need real time, so it waits a moment in each, for ten seconds at most.
struct Frames {
  Scenes scenes;
  Http http;
  float seconds_per_frame = 0.001f;

  void Step() {
    http.Pump();
    scenes.Step(seconds_per_frame);
  }
  bool Until(const std::function<bool()>& test) {
    for (int i = 0; i < 10'000; ++i) {
      if (test()) return true;
      Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
  }
};

}  // namespace game
