// Requests over HTTP and HTTPS. They run beside the main thread; what they bring arrives with the posted work of a
// frame and stands still in between.
//
//   HttpCall call = Http::Get().Send({.method = "PUT", .url = address, .body = frame, .timeout = 20});
//   ... frames later: if (call.Done() && call.Status() == 200) Read(call.Body());
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/service.h"

namespace engine {

struct HttpExchange;
class HttpThread;

using HttpFields = std::vector<std::pair<std::string, std::string>>;

// Gets the server's certificate (DER; see certificate.h) and alone decides whether to go on: nothing else about it is
// checked then, neither its name nor who signed it. Runs beside the main thread.
using CertificateCheck = std::function<bool(const std::string& certificate)>;

struct HttpAnswer {
  int status = 0;
  HttpFields headers;
  std::string body;

  std::string Header(std::string_view name) const;  // upper or lower case; empty when it is not there
};

struct HttpRequest {
  std::string method = "GET";
  std::string url = {};
  HttpFields headers = {};  // in place of the usual ones, "host" included
  std::string body = {};
  int timeout = 10;             // whole seconds for all of it
  CertificateCheck check = {};  // none: the usual check of chain and name
  // Gets a whole answer before the call is done, beside the main thread: for what takes long to read.
  std::function<void(const HttpAnswer& answer)> reader = {};
  std::string authority = {};  // PEM: signs the certificates of the usual check, in place of the system's authorities

  static HttpRequest PostForm(std::string url, const HttpFields& fields);
};

// One request on its way, and then its answer. Letting go of it aborts it.
class HttpCall {
 public:
  HttpCall() = default;  // none: done, without an answer
  HttpCall(HttpCall&&) = default;
  HttpCall& operator=(HttpCall&& other);
  ~HttpCall() { Abort(); }

  bool Done() const;
  int Status() const;                // 0: no answer. The certificate was refused, time ran out, ...
  const std::string& Error() const;  // why there is none, for the log
  std::string Header(std::string_view name) const;
  const std::string& Body() const;  // up to 16 MiB; a larger answer is none
  void Abort();                     // done at once, without an answer

 private:
  friend class Http;
  std::shared_ptr<HttpExchange> exchange_;
};

class Http : public Service<Http> {
 public:
  Http();
  ~Http();  // nobody hears of what is still on its way

  HttpCall Send(HttpRequest request);  // up to 50 at a time to one host, the others wait

 private:
  std::shared_ptr<HttpThread> thread_;
};

}  // namespace engine
