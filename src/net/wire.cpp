#include "net/wire.h"

namespace game {

bool EncodeCall(MsgPackDataWriter& writer, IRpc& call, MetaSyncContextOpts opts) {
  writer.reset();
  MetaIoError error = writer.BeginContainer(2);
  if (error == MetaIoError::NONE) error = writer.WriteI32(call.getCode());
  if (error == MetaIoError::NONE) error = Meta::SyncSafe(MetaSyncContext::NewForWrite(writer, opts), call.getRequest());
  if (error == MetaIoError::NONE) error = writer.EndContainer();
  if (error != MetaIoError::NONE) Fail(call, error, " failed to encode:" + NameOf(error));
  return error == MetaIoError::NONE;
}

std::string ReadMessage(MsgPackDataReader& reader) {
  std::string message;
  Safely([&] { return reader.ReadString(message); });
  return message;
}

void ReadResponse(MsgPackDataReader& reader, IRpc& call, MetaFactory struct_factory) {
  const MetaIoError error = Meta::SyncSafe(MetaSyncContext::NewForRead(struct_factory, reader), call.getResponse());
  if (error == MetaIoError::NONE)
    call.setError(nullptr);
  else
    Fail(call, MetaIoError::FAIL_READ, " failed to parse body:" + NameOf(error));
}

}  // namespace game
