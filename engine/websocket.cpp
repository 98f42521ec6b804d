#include "engine/websocket.h"

#include <curl/curl.h>
#include <libwebsockets.h>

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>

#include "engine/threads.h"

namespace engine {
namespace {

constexpr size_t kLargestMessage = 16 << 20;
constexpr auto kGoodbye = std::chrono::seconds(3);             // until a closed connection's thread is looked for
constexpr auto kLastGoodbye = std::chrono::milliseconds(300);  // how long it may hold up the end of the app

struct Address {
  std::string host, path;
  int port = 443;
};

std::optional<Address> ReadAddress(const std::string& text) {
  std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  if (!text.starts_with("wss://") || curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_NON_SUPPORT_SCHEME)) {
    return std::nullopt;
  }
  auto part = [&](CURLUPart which) {
    char* found = nullptr;
    curl_url_get(url.get(), which, &found, 0);
    std::string copy = found ? found : "";
    curl_free(found);
    return copy;
  };
  Address address{part(CURLUPART_HOST), part(CURLUPART_PATH)};
  if (std::string query = part(CURLUPART_QUERY); !query.empty()) address.path += "?" + query;
  if (std::string port = part(CURLUPART_PORT); !port.empty()) address.port = std::stoi(port);
  return address;
}

}  // namespace

// One connection, shared by the main thread and the thread that serves it. The library is used by the latter alone.
class WebSocketLink : public std::enable_shared_from_this<WebSocketLink> {
 public:
  WebSocketLink(WebSocket* owner, const std::string& address, std::string authority)
      : owner_(owner), address_(ReadAddress(address)), authority_(std::move(authority)), queue_(&MainQueue::Get()) {}

  // --- main thread ---
  bool IsOpen() const { return open_; }
  void Send(std::string text) {
    std::lock_guard lock(mutex_);
    outgoing_.push_back(std::move(text));
    if (context_) lws_cancel_service(context_);
  }
  void Close() {
    owner_ = nullptr;
    std::lock_guard lock(mutex_);
    queue_ = nullptr;
    if (context_) lws_cancel_service(context_);
  }

  // --- the other thread ---
  void Run();

 private:
  // Has one of the owner's callbacks called. It may close or end the owner.
  template <class... Args>
  void Tell(bool open, Callback<void(Args...)> WebSocket::*callback, std::decay_t<Args>... args) {
    std::lock_guard lock(mutex_);
    if (!queue_) return;
    queue_->Post([self = shared_from_this(), open, callback, args...] {
      if (!self->owner_) return;
      self->open_ = open;
      auto call = self->owner_->*callback;
      call(args...);
    });
  }
  void Fail(WebSocketError error) {
    ended_ = true;
    Tell(false, &WebSocket::onError, std::move(error));
  }
  bool Closing() {
    std::lock_guard lock(mutex_);
    return !queue_;
  }

  void Connect(lws_context* context);
  int Handle(lws* wsi, lws_callback_reasons reason, const char* bytes, size_t count);
  int Receive(lws* wsi, const char* bytes, size_t count);
  int Write(lws* wsi);

  // Of the main thread.
  WebSocket* owner_;
  bool open_ = false;

  // Of the other.
  const std::optional<Address> address_;
  const std::string authority_;
  std::string incoming_, goodbye_;
  lws* connection_ = nullptr;  // once it is open
  bool ended_ = false;

  std::mutex mutex_;  // for what follows
  MainQueue* queue_;  // none: the owner has closed
  lws_context* context_ = nullptr;
  std::deque<std::string> outgoing_;
};

void WebSocketLink::Run() {
  if (!address_) return Fail({.text = "not a wss address"});
  static const bool quiet = (lws_set_log_level(0, nullptr), true);
  (void)quiet;
  static const lws_protocols protocols[] = {
      {"messages",
       [](lws* wsi, lws_callback_reasons reason, void*, void* bytes, size_t count) {
         void* self = lws_context_user(lws_get_context(wsi));
         return static_cast<WebSocketLink*>(self)->Handle(wsi, reason, static_cast<const char*>(bytes), count);
       },
       0, 0, 0, nullptr, 0},
      {}};
  lws_context_creation_info info{};
  info.port = CONTEXT_PORT_NO_LISTEN;
  info.protocols = protocols;
  info.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;
  info.user = this;
  info.gid = gid_t(-1);
  info.uid = uid_t(-1);
  if (!authority_.empty()) {
    info.options |= LWS_SERVER_OPTION_DISABLE_OS_CA_CERTS;
    info.client_ssl_ca_mem = authority_.data();
    info.client_ssl_ca_mem_len = unsigned(authority_.size());
  }
  lws_context* context = lws_create_context(&info);
  if (!context) return Fail({.text = "no connection can be made"});
  {
    std::lock_guard lock(mutex_);
    context_ = context;
  }
  Connect(context);
  while (!ended_ && (connection_ || !Closing())) {
    if (lws_service(context, 0) < 0) break;
  }
  ended_ = true;
  {
    std::lock_guard lock(mutex_);
    context_ = nullptr;
  }
  lws_context_destroy(context);
}

void WebSocketLink::Connect(lws_context* context) {
  lws_client_connect_info info{};
  info.context = context;
  info.address = info.host = info.origin = address_->host.c_str();
  info.port = address_->port;
  info.path = address_->path.c_str();
  info.ssl_connection = LCCSCF_USE_SSL;
  info.local_protocol_name = "messages";
  if (!lws_client_connect_via_info(&info) && !ended_) Fail({.text = "no connection can be made"});
}

int WebSocketLink::Handle(lws* wsi, lws_callback_reasons reason, const char* bytes, size_t count) {
  switch (reason) {
    case LWS_CALLBACK_CLIENT_ESTABLISHED:
      connection_ = wsi;
      Tell(true, &WebSocket::onOpen);
      lws_callback_on_writable(wsi);
      break;
    case LWS_CALLBACK_CLIENT_RECEIVE:
      return Receive(wsi, bytes, count);
    case LWS_CALLBACK_CLIENT_WRITEABLE:
      return Write(wsi);
    case LWS_CALLBACK_EVENT_WAIT_CANCELLED:  // there is something to send, or the owner has closed
      if (connection_) lws_callback_on_writable(connection_);
      break;
    case LWS_CALLBACK_WS_PEER_INITIATED_CLOSE:
      if (count > 2) goodbye_.assign(bytes + 2, count - 2);  // behind the two bytes of a code
      break;
    case LWS_CALLBACK_CLIENT_CLOSED:
      connection_ = nullptr;
      ended_ = true;
      Tell(false, &WebSocket::onClosed, goodbye_);
      break;
    case LWS_CALLBACK_CLIENT_CONNECTION_ERROR: {
      WebSocketError error{.text = bytes ? std::string(bytes, count) : "no connection"};
      error.status = int(lws_http_client_http_response(wsi));
      char line[200];  // "403 Forbidden"
      int length = lws_hdr_copy(wsi, line, sizeof(line), WSI_TOKEN_HTTP);
      if (length > 4) error.reason.assign(line + 4, size_t(length - 4));
      Fail(std::move(error));
      break;
    }
    default:
      break;
  }
  return 0;
}

int WebSocketLink::Receive(lws* wsi, const char* bytes, size_t count) {
  if (incoming_.size() + count > kLargestMessage) {
    goodbye_ = "a message is too large";
    lws_close_reason(wsi, LWS_CLOSE_STATUS_MESSAGE_TOO_LARGE, nullptr, 0);
    return -1;
  }
  incoming_.append(bytes, count);
  if (lws_is_final_fragment(wsi) && !lws_remaining_packet_payload(wsi)) {
    Tell(true, lws_frame_is_binary(wsi) ? &WebSocket::onBinary : &WebSocket::onText, std::exchange(incoming_, {}));
  }
  return 0;
}

int WebSocketLink::Write(lws* wsi) {
  std::string frame(LWS_PRE, '\0');  // room for the library's header
  {
    std::lock_guard lock(mutex_);
    if (outgoing_.empty()) {
      if (queue_) return 0;
      lws_close_reason(wsi, LWS_CLOSE_STATUS_NORMAL, nullptr, 0);
      return -1;
    }
    frame += outgoing_.front();
    outgoing_.pop_front();
  }
  auto* text = reinterpret_cast<unsigned char*>(frame.data()) + LWS_PRE;
  if (lws_write(wsi, text, frame.size() - LWS_PRE, LWS_WRITE_TEXT) < 0) return -1;
  lws_callback_on_writable(wsi);
  return 0;
}

// --- The socket ---

void WebSocket::Connect(const std::string& address, const std::string& authority) {
  Close();
  link_ = std::make_shared<WebSocketLink>(this, address, authority);
  worker_ = std::make_shared<Worker>("websocket", std::chrono::hours(1), [link = link_, done = false]() mutable {
    if (!std::exchange(done, true)) link->Run();
    return false;
  });
}

bool WebSocket::IsOpen() const { return link_ && link_->IsOpen(); }

void WebSocket::Send(std::string text) {
  if (IsOpen()) link_->Send(std::move(text));
}

void WebSocket::Close() {
  if (!link_) return;
  link_->Close();
  link_.reset();
  // The goodbye takes its time, and so may a name server: nobody waits for the thread before it has ended, and at the
  // end of the app not for long.
  std::shared_ptr<Worker> last(worker_.get(), [worker = worker_](Worker*) { worker->Join(kLastGoodbye); });
  worker_.reset();
  MainQueue::Get().After(kGoodbye, [last] {});
}

}  // namespace engine
