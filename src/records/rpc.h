// A call to a server: the request, the record that receives the answer, and how the call failed.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "records/record.h"

namespace game {

class IRpcError {
 public:
  virtual ~IRpcError() = default;
  virtual bool isOk() const = 0;
};

// IRpc serves for one call. The schema compiler makes a class of each call that the schemas describe.
class IRpc {
 public:
  virtual ~IRpc() = default;
  virtual std::string_view getName() const = 0;
  virtual std::int32_t getCode() const = 0;
  virtual BaseMetaStruct& getRequest() = 0;
  virtual BaseMetaStruct& getResponse() = 0;

  const IRpcError* getError() const { return error.get(); }  // null while none is set
  void setError(std::unique_ptr<IRpcError> value) { error = std::move(value); }
  bool isFailed() const { return error && !error->isOk(); }

  // SetTicket puts the session ticket into the request; it answers false when the request carries none.
  bool SetTicket(std::string_view ticket);

  std::unique_ptr<IRpcError> error;
};

template <class Request, class Response>
struct Rpc : IRpc {
  BaseMetaStruct& getRequest() override { return req; }
  BaseMetaStruct& getResponse() override { return rsp; }

  Request req;
  Response rsp;
};

}  // namespace game
