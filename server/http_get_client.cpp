/*
 * Keeps the open requests in a list and goes through it once a frame. Start sends a request and
 * notes its deadline; FrameStep takes out each one that is done or late, then either hands the
 * body to the callback or starts the request again with the same callback.
 */
#include "server/http_get_client.h"

#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/scene.h"

namespace {
constexpr int kTimeOut = 10;  // seconds
}  // namespace

HTTPGetClient& HTTPGetClient::HTTPGetObject() {
  constexpr const char* kName = "HTTPGetClient";
  engine::Object* holder = engine::Scene::Get().Find(kName);
  return (holder ? *holder : engine::Object::Make(kName)).GetOrAdd<HTTPGetClient>();
}

void HTTPGetClient::Start(engine::HttpRequest request, Answer callback) {
  request.timeout = kTimeOut;
  engine::HttpCall call = engine::Http::Get().Send(request);
  double ends = engine::Clock::Get().RealTime() + kTimeOut;
  asked_.push_back({std::move(request), std::move(callback), ends, std::move(call)});
}

void HTTPGetClient::FrameStep() {
  for (size_t i = 0; i < asked_.size();) {
    bool late = engine::Clock::Get().RealTime() >= asked_[i].ends;
    if (!late && !asked_[i].call.Done()) {
      ++i;
      continue;
    }
    // Taken out of the list before anything is called: Start appends to asked_, and so may the
    // callback, which would invalidate references into it.
    Asked one = std::move(asked_[i]);
    asked_.erase(asked_.begin() + long(i));
    if (late) {
      Start(std::move(one.request), std::move(one.callback));
      continue;
    }
    const std::string& text = one.call.Body();
    Debugger::LogFormat("length = {0} text = {1}", text.size(), text);
    one.callback(text);
  }
}
