// Plain requests for a text, from any server. Whoever is silent for ten seconds is asked again, for as long as it
// takes; an error is an answer too.
#pragma once

#include <vector>

#include "engine/callback.h"
#include "engine/http.h"
#include "engine/object.h"

class HTTPGetClient : public engine::Component {
 public:
  using Answer = engine::Callback<void(const std::string& text)>;

  static HTTPGetClient& HTTPGetObject();  // serves everybody
  static void SendGet(const std::string& uri, Answer callback) { HTTPGetObject().StartSendGet(uri, callback); }
  static void SendPost(const std::string& uri, const engine::HttpFields& form, Answer callback) {
    HTTPGetObject().StartSendPost(uri, form, callback);
  }
  void StartSendGet(const std::string& uri, Answer callback) { Start({.url = uri}, std::move(callback)); }
  void StartSendPost(const std::string& uri, const engine::HttpFields& form, Answer callback) {
    Start(engine::HttpRequest::PostForm(uri, form), std::move(callback));
  }

  void FrameStep() override;

 private:
  struct Asked {
    engine::HttpRequest request;
    Answer callback;
    double ends;  // real time
    engine::HttpCall call;
  };
  void Start(engine::HttpRequest request, Answer callback);
  std::vector<Asked> asked_;
};
