// Failures of a call to a server: the server said so, its bytes made no sense, or it could not be reached.
#pragma once

#include <string>

#include "records/data_io.h"
#include "records/net/states.h"
#include "records/rpc.h"

namespace game {

class RemoteError : public IRpcError {
 public:
  RemoteError(EnumServerError serr, std::string descr) : serr(serr), descr(std::move(descr)) {}
  RemoteError(EnumRpcError rerr, std::string descr) : rerr(rerr), descr(std::move(descr)) {}
  RemoteError(MetaIoError merr, std::string descr) : merr(merr), descr(std::move(descr)) {}

  bool isOk() const override {
    return serr == EnumServerError::NONE && merr == MetaIoError::NONE && rerr == EnumRpcError::NONE;
  }
  std::string ToString() const;

  EnumServerError serr = EnumServerError::NONE;
  MetaIoError merr = MetaIoError::NONE;
  EnumRpcError rerr = EnumRpcError::NONE;
  std::string descr;
};

// RemoteErrorOf gives the error of a call, or null while it has none; calls carry no other kind.
const RemoteError* RemoteErrorOf(const IRpc& call);

// NameOf gives a code's name, or its number when it has none.
std::string NameOf(EnumServerError code);
std::string NameOf(EnumRpcError code);
std::string NameOf(MetaIoError code);

}  // namespace game
