// These functions do what every transport does with the bytes of a call.
#pragma once

#include <string>

#include "records/meta.h"
#include "records/msgpack.h"
#include "records/net/remote_error.h"
#include "records/rpc.h"

namespace game {

// EncodeCall writes [code, request]. It answers false when that can't be written; the call's error says why.
bool EncodeCall(MsgPackDataWriter& writer, IRpc& call, MetaSyncContextOpts opts);

// ReadResponse reads into the call's response; the call's error tells how it went.
void ReadResponse(MsgPackDataReader& reader, IRpc& call, MetaFactory struct_factory);
std::string ReadMessage(MsgPackDataReader& reader);  // empty when there is none

// Safely is for reads outside of records: bytes that are no MessagePack at all are an error like any other.
template <class Read>
MetaIoError Safely(Read read) {
  try {
    return read();
  } catch (const MsgPackFormatError&) {
    return MetaIoError::GENERIC;
  }
}

// Fail begins the error's description with the call's name.
template <class Code>
void Fail(IRpc& call, Code code, const std::string& what) {
  call.setError(std::make_unique<RemoteError>(code, std::string(call.getName()) + what));
}

}  // namespace game
