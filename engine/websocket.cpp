/*
 * Carries WebSocket connections on one background thread with one libwebsockets context, while
 * their owners stay on the main thread. Calls such as Send() become tasks that RunTasks() works
 * off between rounds of lws_service(); what happens on a connection goes back as work posted to
 * the main queue. A WebSocketLink is shared by both sides: owner and open belong to the main
 * thread, the connection and its buffers to the other, and heard is atomic because both use it. At
 * the end telling stops first, then goodbyes go out, then whatever is left is cut off.
 */
#include "engine/websocket.h"

#include <curl/curl.h>
#include <libwebsockets.h>

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <optional>

#include "engine/threads.h"

namespace engine {
namespace {

constexpr size_t kLargestMessage = 16 << 20;
// How long the end of the app waits for goodbyes; and then for a thread that looks up a name, or is slow.
constexpr std::chrono::milliseconds kLastGoodbye{300}, kHangsUp{5000};
constexpr uint16_t kPing = 1, kHangUp = 8;  // seconds without a sign of life
// Connect() hands out the address of this, so it has to outlive the connections. Only the times
// for ping and hang-up are set; there is no table of retries.
constexpr lws_retry_bo_t kPatience{nullptr, 0, 0, kPing, kHangUp, 0};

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

// What all connections share. The library allows one context at a time, used by one thread.
class WebSocketThread {
 public:
  explicit WebSocketThread(std::string authority) : queue_(&MainQueue::Get()), authority_(std::move(authority)) {}

  // --- from any thread ---
  void Add(std::function<void()> task) {
    std::lock_guard lock(mutex_);
    tasks_.push_back(std::move(task));
    // Waking happens under the lock: Serve() clears awake_ under the same one before it destroys
    // the context, so a context that is going away is never woken.
    if (awake_) lws_cancel_service(awake_);
  }
  void Tell(std::function<void()> work) {
    std::lock_guard lock(mutex_);
    if (queue_) queue_->Post(std::move(work));
  }
  void EndTelling() {
    std::lock_guard lock(mutex_);
    queue_ = nullptr;
  }
  void HangUp() {  // without a goodbye
    std::lock_guard lock(mutex_);
    hungUp_ = true;
    if (awake_) lws_cancel_service(awake_);
  }

  // --- on the thread ---
  void Serve();  // until there is no connection left
  lws_context* context = nullptr;
  std::vector<std::shared_ptr<WebSocketLink>> links;

 private:
  bool RunTasks();  // false when nothing is left to do
  lws_context* MakeContext();

  std::mutex mutex_;
  MainQueue* queue_;
  std::vector<std::function<void()>> tasks_;
  bool hungUp_ = false;
  lws_context* awake_ = nullptr;  // the context, while it may be woken
  const std::string authority_;
};

// One connection, shared by its owner and the thread.
class WebSocketLink : public std::enable_shared_from_this<WebSocketLink> {
 public:
  using Time = std::chrono::steady_clock;
  WebSocketLink(WebSocket* socket, std::shared_ptr<WebSocketThread> thread)
      : owner(socket), thread_(std::move(thread)) {}
  std::atomic<Time::time_point> heard = Time::now();

  // --- main thread ---
  WebSocket* owner;  // none once it has closed
  bool open = false;

  // --- on the thread ---
  void Connect(const std::string& address);
  void Send(std::string text) {
    outgoing_.push_back(std::move(text));
    if (established_) lws_callback_on_writable(connection_);
  }
  void Close() {
    closing_ = true;
    if (established_) {
      lws_callback_on_writable(connection_);
    } else if (connection_) {
      // Still connecting, so there is nobody to say goodbye to: the library is asked to drop the
      // attempt later, from its own loop.
      lws_set_timeout(connection_, PENDING_TIMEOUT_USER_REASON_BASE, LWS_TO_KILL_ASYNC);
    }
  }
  int Handle(lws* wsi, lws_callback_reasons reason, const char* bytes, size_t count);

 private:
  // Has one of the owner's callbacks called. It may close or end the owner.
  template <class... Args>
  void Tell(bool nowOpen, Callback<void(Args...)> WebSocket::*callback, std::decay_t<Args>... args) {
    // The work runs on the main thread, where the owner may be gone by then; hence the check in
    // there. self keeps the link alive, and the callback is copied first because the owner, which
    // holds the original, may be destroyed by the call. open changes before the call, so that
    // IsOpen() is already right inside it.
    thread_->Tell([self = shared_from_this(), nowOpen, callback, args...] {
      if (!self->owner) return;
      self->open = nowOpen;
      auto call = self->owner->*callback;
      call(args...);
    });
  }
  void End() {
    // Without its user data, later callbacks of this connection find no link, so one that has
    // closed or failed is not reported a second time by LWS_CALLBACK_WSI_DESTROY.
    if (connection_) lws_set_opaque_user_data(connection_, nullptr);
    connection_ = nullptr;
    established_ = false;
    std::erase(thread_->links, shared_from_this());
  }
  int Receive(const char* bytes, size_t count);
  int Write();

  std::shared_ptr<WebSocketThread> thread_;
  lws* connection_ = nullptr;
  bool established_ = false, closing_ = false;
  std::deque<std::string> outgoing_;
  std::string incoming_, goodbye_;
};

// --- The thread ---

lws_context* WebSocketThread::MakeContext() {
  lws_set_log_level(0, nullptr);
  static const lws_protocols protocols[] = {
      {"messages",
       [](lws* wsi, lws_callback_reasons reason, void*, void* bytes, size_t count) {
         void* link = wsi ? lws_get_opaque_user_data(wsi) : nullptr;
         if (!link) return 0;
         // The extra reference keeps the link alive through Handle(), where End() may drop the
         // last other one.
         return static_cast<WebSocketLink*>(link)->shared_from_this()->Handle(wsi, reason,
                                                                              static_cast<const char*>(bytes), count);
       },
       0, 0, 0, nullptr, 0},
      {}};
  lws_context_creation_info info{};
  info.port = CONTEXT_PORT_NO_LISTEN;
  info.protocols = protocols;
  info.options = LWS_SERVER_OPTION_DO_SSL_GLOBAL_INIT;
  info.gid = gid_t(-1);
  info.uid = uid_t(-1);
  if (!authority_.empty()) {
    // With an authority of its own the system's certificates are switched off, so a server signed
    // only by one of those no longer passes.
    info.options |= LWS_SERVER_OPTION_DISABLE_OS_CA_CERTS;
    info.client_ssl_ca_mem = authority_.data();
    info.client_ssl_ca_mem_len = unsigned(authority_.size());
  }
  return lws_create_context(&info);
}

bool WebSocketThread::RunTasks() {
  std::vector<std::function<void()>> tasks;
  {
    std::lock_guard lock(mutex_);
    tasks.swap(tasks_);
    if (hungUp_) return false;
  }
  // Outside the lock, because a task may call Tell(), which takes the same mutex.
  for (auto& task : tasks) task();
  // Goes round once more after any tasks, even without links, to catch those added meanwhile.
  return !tasks.empty() || !links.empty();
}

void WebSocketThread::Serve() {
  {
    std::lock_guard lock(mutex_);
    if (hungUp_) tasks_.clear();
    if (tasks_.empty()) return;
  }
  context = MakeContext();
  {
    std::lock_guard lock(mutex_);
    awake_ = context;
  }
  while (RunTasks()) {
    // Sleeps until a connection needs something or Add() or HangUp() wakes it. Without links it is
    // skipped: there is nothing to wait for, and the context is null when MakeContext() failed.
    if (!links.empty()) lws_service(context, 0);
  }
  {
    std::lock_guard lock(mutex_);
    awake_ = nullptr;
  }
  if (context) lws_context_destroy(context);
  context = nullptr;
}

// --- A connection ---

void WebSocketLink::Connect(const std::string& text) {
  auto address = ReadAddress(text);
  if (!address || !thread_->context) {
    return Tell(false, &WebSocket::onError, {.text = address ? "no connection can be made" : "not a wss address"});
  }
  thread_->links.push_back(shared_from_this());
  lws_client_connect_info info{};
  info.context = thread_->context;
  info.address = info.host = info.origin = address->host.c_str();
  info.port = address->port;
  info.path = address->path.c_str();
  info.ssl_connection = LCCSCF_USE_SSL;
  info.local_protocol_name = "messages";
  info.opaque_user_data = this;
  info.pwsi = &connection_;
  info.retry_and_idle_policy = &kPatience;
  // A failure shows in one of two ways: Handle() was already called from within and took this link
  // off the list, or null comes back with the link still on it. Only the second has yet to be told
  // here.
  if (lws_client_connect_via_info(&info) ||
      !std::count(thread_->links.begin(), thread_->links.end(), shared_from_this())) {
    return;  // on its way, or Handle has told of the failure
  }
  connection_ = nullptr;
  Tell(false, &WebSocket::onError, {.text = "no connection can be made"});
  End();
}

int WebSocketLink::Handle(lws* wsi, lws_callback_reasons reason, const char* bytes, size_t count) {
  switch (reason) {
    case LWS_CALLBACK_CLIENT_ESTABLISHED:
      established_ = true;
      heard = Time::now();
      Tell(true, &WebSocket::onOpen);
      lws_callback_on_writable(wsi);
      break;
    case LWS_CALLBACK_CLIENT_RECEIVE_PONG:
      heard = Time::now();
      break;
    case LWS_CALLBACK_CLIENT_RECEIVE:
      heard = Time::now();
      return Receive(bytes, count);
    case LWS_CALLBACK_CLIENT_WRITEABLE:
      return Write();
    case LWS_CALLBACK_WS_PEER_INITIATED_CLOSE:
      // A payload of 03 E8 and "bye" has a count of 5 and leaves "bye"; a bare code leaves the
      // reason empty.
      if (count > 2) goodbye_.assign(bytes + 2, count - 2);  // behind the two bytes of a code
      break;
    case LWS_CALLBACK_CLIENT_CLOSED:
      Tell(false, &WebSocket::onClosed, goodbye_);
      End();
      break;
    case LWS_CALLBACK_CLIENT_CONNECTION_ERROR: {
      WebSocketError error{.text = bytes ? std::string(bytes, count) : "no connection"};
      error.status = int(lws_http_client_http_response(wsi));
      char line[200];  // "403 Forbidden"
      int length = lws_hdr_copy(wsi, line, sizeof(line), WSI_TOKEN_HTTP);
      // Of "403 Forbidden", 13 characters, the 9 from the fifth on are kept. A negative length, as
      // when the line does not fit, leaves the reason empty.
      if (length > 4) error.reason.assign(line + 4, size_t(length - 4));
      Tell(false, &WebSocket::onError, std::move(error));
      End();
      break;
    }
    case LWS_CALLBACK_WSI_DESTROY:
      // Given up without a word, as after a handshake that the server never answered.
      Tell(false, &WebSocket::onError, {.text = "no answer"});
      End();
      break;
    default:
      break;
  }
  return 0;
}

int WebSocketLink::Receive(const char* bytes, size_t count) {
  // Checked before appending, so incoming_ never grows past the limit of 16,777,216 bytes: with
  // 16,777,000 held, 216 more are taken and 217 are refused.
  if (incoming_.size() + count > kLargestMessage) {
    // Killed from outside: asked to close in here, the library waits for ever for the rest of the message.
    lws_set_timeout(connection_, PENDING_TIMEOUT_USER_REASON_BASE, LWS_TO_KILL_ASYNC);
    Tell(false, &WebSocket::onError, {.text = "a message is too large"});
    End();
    return 0;
  }
  incoming_.append(bytes, count);
  // A message may come in several frames and a frame in several pieces; it is whole when the last
  // frame has no bytes left.
  if (lws_is_final_fragment(connection_) && !lws_remaining_packet_payload(connection_)) {
    auto callback = lws_frame_is_binary(connection_) ? &WebSocket::onBinary : &WebSocket::onText;
    Tell(true, callback, std::exchange(incoming_, {}));
  }
  return 0;
}

int WebSocketLink::Write() {
  // Closing waits until the queue is empty, so texts sent before Close() go out first. Returning
  // -1 makes the library close the connection.
  if (outgoing_.empty()) {
    if (!closing_) return 0;
    lws_close_reason(connection_, LWS_CLOSE_STATUS_NORMAL, nullptr, 0);
    return -1;
  }
  std::string frame(LWS_PRE, '\0');  // room for the library's header
  frame += outgoing_.front();
  outgoing_.pop_front();
  auto* text = reinterpret_cast<unsigned char*>(frame.data()) + LWS_PRE;
  if (lws_write(connection_, text, frame.size() - LWS_PRE, LWS_WRITE_TEXT) < 0) return -1;
  // One frame for each turn: the next turn sends the next text or, with none left, looks at
  // closing_.
  lws_callback_on_writable(connection_);
  return 0;
}

// --- The owner's side ---

void WebSocket::Connect(const std::string& address) {
  Close();
  WebSockets& sockets = WebSockets::Get();
  // Each attempt gets a new link, so late events of the one before cannot be mistaken for those of
  // this one.
  link_ = std::make_shared<WebSocketLink>(this, sockets.thread_);
  sockets.Do([link = link_, address] { link->Connect(address); });
}

bool WebSocket::IsOpen() const { return link_ && link_->open; }

double WebSocket::SecondsOfSilence() const {
  if (!link_) return 0;
  return std::chrono::duration<double>(WebSocketLink::Time::now() - link_->heard.load()).count();
}

void WebSocket::Send(std::string text) {
  if (!IsOpen() || !WebSockets::Exists()) return;
  WebSockets::Get().Do([link = link_, text = std::move(text)]() mutable { link->Send(std::move(text)); });
}

void WebSocket::Close() {
  if (!link_) return;
  // Set first, on the main thread, so that work already posted for this link does nothing when it
  // runs.
  link_->owner = nullptr;
  if (WebSockets::Exists()) WebSockets::Get().Do([link = link_] { link->Close(); });
  link_.reset();
}

WebSockets::WebSockets(std::string authority) : thread_(std::make_shared<WebSocketThread>(std::move(authority))) {}

void WebSockets::Do(std::function<void()> task) {
  // The task goes in before the thread starts or wakes, since Serve() returns at once when it
  // finds none.
  thread_->Add(std::move(task));
  if (worker_) return worker_->Wake();
  worker_ = std::make_unique<Worker>("websockets", std::chrono::hours(1), [thread = thread_] {
    thread->Serve();
    return false;
  });
}

WebSockets::~WebSockets() {
  if (!worker_) return;
  thread_->EndTelling();
  Do([thread = thread_] {
    for (auto& link : std::vector(thread->links)) link->Close();
  });
  if (!worker_->Finish(kLastGoodbye)) thread_->HangUp();
  worker_->Join(kHangsUp);
}

}  // namespace engine
