/*
 * Sends HTTP requests through libcurl's multi interface, with one worker thread for each Http.
 * Send puts a request into an exchange that the caller's HttpCall and the thread share; the thread
 * makes a Transfer of it, fills in the answer and posts to the main queue, where `done` is set.
 * HttpCall shows nothing of the answer before that, so the answer needs no lock. Aborting goes the
 * other way, by a flag that the thread looks at when woken.
 */
#include "engine/http.h"

#include <curl/curl.h>
#include <openssl/ssl.h>

#include <atomic>
#include <mutex>
#include <optional>

#include "engine/log.h"
#include "engine/threads.h"

namespace engine {
namespace {

constexpr size_t kLargestAnswer = 16 << 20;
constexpr long kConnectionsAHost = 50;

// Works byte by byte, so "é" in UTF-8 becomes %C3%A9 and "a b&c" becomes a+b%26c. The bytes are
// unsigned, or those from 0x80 on could index the digits with a negative number.
std::string ToFormText(std::string_view text) {
  static constexpr std::string_view kPlain = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-._*";
  std::string encoded;
  for (unsigned char c : text) {
    if (kPlain.find(char(c)) != kPlain.npos) {
      encoded += char(c);
    } else if (c == ' ') {
      encoded += '+';
    } else {
      encoded += {'%', "0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15]};
    }
  }
  return encoded;
}

// The first field whose name is equal but for case, or null. The pointer leads into `fields` and
// is good as long as they stay unchanged.
const std::string* Find(const HttpFields& fields, std::string_view name) {
  for (auto& [one, value] : fields) {
    if (curl_strequal(one.c_str(), std::string(name).c_str())) return &value;
  }
  return nullptr;
}

}  // namespace

HttpRequest HttpRequest::PostForm(std::string url, const HttpFields& fields) {
  HttpRequest request{.method = "POST", .url = std::move(url)};
  request.headers = {{"Content-Type", "application/x-www-form-urlencoded"}};
  for (auto& [name, value] : fields) {
    // A field adds at least its "=", so the body is empty only before the first one.
    if (!request.body.empty()) request.body += '&';
    request.body += ToFormText(name) + "=" + ToFormText(value);
  }
  return request;
}

// --- One call ---

// The thread fills the answer and then posts `done`; from there on only the main thread looks at it.
struct HttpExchange {
  HttpRequest request;
  // Keeps the thread object alive for Abort, even after the Http is gone.
  std::shared_ptr<HttpThread> thread;
  std::atomic<bool> aborted = false;

  bool done = false;
  HttpAnswer answer;
  std::string error;
};

// Runs all transfers.
class HttpThread {
 public:
  explicit HttpThread(MainQueue& queue) : queue_(queue) {}

  void Add(std::shared_ptr<HttpExchange> exchange) {
    std::lock_guard lock(mutex_);
    arriving_.push_back(std::move(exchange));
    if (!worker_) {
      worker_.emplace("http", std::chrono::hours(1), [this] {
        Run();
        return false;
      });
    }
    // A wake-up that comes before the thread waits is remembered, so the request is not left lying
    // for a minute.
    curl_multi_wakeup(multi_);
  }
  void Wake() { curl_multi_wakeup(multi_); }

  // Calls still under way are dropped without an answer and do not turn `done`.
  void End() {
    {
      std::lock_guard lock(mutex_);
      ending_ = true;
    }
    Wake();
    if (worker_) worker_->Join(std::chrono::hours(1));
    // Exchanges own this object; left in the list they would form a ring that is never freed.
    arriving_.clear();
  }
  ~HttpThread() { curl_multi_cleanup(multi_); }

 private:
  struct Transfer;

  void Run();
  void Finish(Transfer& transfer, CURLcode result);

  MainQueue& queue_;
  CURLM* multi_ = curl_multi_init();
  std::mutex mutex_;
  std::vector<std::shared_ptr<HttpExchange>> arriving_;
  bool ending_ = false;
  std::vector<std::unique_ptr<Transfer>> transfers_;  // of the thread alone
  std::optional<Worker> worker_;
};

HttpCall& HttpCall::operator=(HttpCall&& other) {
  if (this != &other) {
    Abort();
    exchange_ = std::move(other.exchange_);
  }
  return *this;
}

// Empty, moved-from and aborted calls count as done too, with status 0 and no text.
bool HttpCall::Done() const { return !exchange_ || exchange_->done; }
int HttpCall::Status() const { return exchange_ && exchange_->done ? exchange_->answer.status : 0; }

std::string HttpAnswer::Header(std::string_view name) const {
  const std::string* value = Find(headers, name);
  return value ? *value : std::string();
}
std::string HttpCall::Header(std::string_view name) const {
  return exchange_ && exchange_->done ? exchange_->answer.Header(name) : std::string();
}

static const std::string kNoText;
const std::string& HttpCall::Body() const { return exchange_ && exchange_->done ? exchange_->answer.body : kNoText; }
const std::string& HttpCall::Error() const { return exchange_ && exchange_->done ? exchange_->error : kNoText; }

// A finished call keeps its answer. Otherwise the call lets go at once, while the thread holds its
// own share until it has taken the transfer out.
void HttpCall::Abort() {
  if (Done()) return;
  exchange_->aborted = true;
  exchange_->thread->Wake();
  exchange_.reset();
}

// --- One transfer of the library ---

struct HttpThread::Transfer {
  std::shared_ptr<HttpExchange> exchange;
  CURL* easy = curl_easy_init();
  curl_slist* headers = nullptr;
  char error[CURL_ERROR_SIZE] = {};

  ~Transfer() {
    // The handle goes first, because it still refers to the header list.
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }
  void AddHeader(const std::string& name, std::string value) {
    std::erase_if(value, [](char c) { return c == '\r' || c == '\n' || c == '\0'; });  // would begin another header
    // libcurl drops a header written "Name:" and sends one without a value for "Name;".
    headers = curl_slist_append(headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
  }

  explicit Transfer(std::shared_ptr<HttpExchange> given) : exchange(std::move(given)) {
    const HttpRequest& request = exchange->request;
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_ERRORBUFFER, error);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // a slow name server must not hold up the others, nor the end of the app
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_TIMEOUT, long(std::max(1, request.timeout)));
    set(CURLOPT_MAXFILESIZE_LARGE, curl_off_t(kLargestAnswer));
    // libcurl does not copy a body given as CURLOPT_POSTFIELDS: it stays in the exchange, which
    // this Transfer keeps alive. The size is given separately, as the body may hold zero bytes.
    if (request.method != "GET" || !request.body.empty()) {
      set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
      set(CURLOPT_POSTFIELDS, request.body.data());
      if (!Find(request.headers, "Content-Type")) AddHeader("Content-Type", "application/octet-stream");
      headers = curl_slist_append(headers, "Expect:");  // no asking first whether a large body is welcome
    }
    set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    for (auto& [name, value] : request.headers) AddHeader(name, value);
    set(CURLOPT_HTTPHEADER, headers);

    set(CURLOPT_WRITEDATA, &exchange->answer);
    set(CURLOPT_WRITEFUNCTION, &TakeBody);
    set(CURLOPT_HEADERDATA, &exchange->answer);
    set(CURLOPT_HEADERFUNCTION, &TakeHeader);

    if (request.check) {
      // Every request asks its own check: no connection and no session of an earlier one is used again.
      set(CURLOPT_FRESH_CONNECT, 1L);
      set(CURLOPT_FORBID_REUSE, 1L);
      set(CURLOPT_SSL_SESSIONID_CACHE, 0L);
      set(CURLOPT_CAINFO, static_cast<char*>(nullptr));
      set(CURLOPT_CAPATH, static_cast<char*>(nullptr));
      set(CURLOPT_SSL_VERIFYHOST, 0L);
      set(CURLOPT_SSL_VERIFYPEER, 1L);  // else a refusal would be ignored
      set(CURLOPT_SSL_CTX_DATA, exchange.get());
      set(CURLOPT_SSL_CTX_FUNCTION, &UseCheck);
    } else if (!request.authority.empty()) {
      curl_blob blob{const_cast<char*>(request.authority.data()), request.authority.size(), CURL_BLOB_COPY};
      set(CURLOPT_CAINFO_BLOB, &blob);
      set(CURLOPT_CAPATH, static_cast<char*>(nullptr));
    }
  }

  static size_t TakeBody(char* bytes, size_t, size_t count, HttpAnswer* answer) {
    // The limit also holds for answers that do not announce their length. The transfer then fails,
    // and Finish throws away what had come.
    if (answer->body.size() + count > kLargestAnswer) return 0;  // ends the transfer
    answer->body.append(bytes, count);
    return count;
  }

  // libcurl passes one whole line at a time. "Content-Length: 12\r\n" gives "Content-Length" and
  // "12"; lines without a colon are left out. Names that repeat stay separate, and Header finds
  // the first.
  static size_t TakeHeader(char* bytes, size_t, size_t count, HttpAnswer* answer) {
    std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) answer->headers.clear();  // an interim answer came before
    size_t colon = line.find(':');
    if (colon != line.npos) {
      std::string_view value = line.substr(colon + 1);
      size_t first = value.find_first_not_of(" \t\r\n"), last = value.find_last_not_of(" \t\r\n");
      value = first == value.npos ? std::string_view() : value.substr(first, last - first + 1);
      answer->headers.emplace_back(line.substr(0, colon), value);
    }
    return count;
  }

  static CURLcode UseCheck(CURL*, void* context, void* exchange) {
    SSL_CTX_set_cert_verify_callback(static_cast<SSL_CTX*>(context), &Check, exchange);
    return CURLE_OK;
  }
  // Asks the request's own check about the server's certificate, on the transfer thread. Without a
  // certificate, or if it cannot be encoded, `accepted` stays false. i2d_X509 allocates the bytes
  // itself when given null, so they are freed here.
  static int Check(X509_STORE_CTX* store, void* exchange) {
    X509* certificate = X509_STORE_CTX_get0_cert(store);
    unsigned char* bytes = nullptr;
    int length = certificate ? i2d_X509(certificate, &bytes) : 0;
    bool accepted = false;
    if (length > 0) {
      std::string der(reinterpret_cast<char*>(bytes), size_t(length));
      Guarded("certificate check", [&] { accepted = static_cast<HttpExchange*>(exchange)->request.check(der); });
    }
    OPENSSL_free(bytes);
    if (!accepted) X509_STORE_CTX_set_error(store, X509_V_ERR_APPLICATION_VERIFICATION);
    return accepted;
  }
};

// --- The thread ---

void HttpThread::Run() {
  curl_multi_setopt(multi_, CURLMOPT_MAX_HOST_CONNECTIONS, kConnectionsAHost);
  while (true) {
    {
      // Held just to take over what has arrived, not while transfers run, so Add does not wait for
      // the network.
      std::lock_guard lock(mutex_);
      if (ending_) break;
      for (auto& exchange : arriving_) {
        transfers_.push_back(std::make_unique<Transfer>(std::move(exchange)));
        curl_multi_add_handle(multi_, transfers_.back()->easy);
      }
      arriving_.clear();
    }
    std::erase_if(transfers_, [&](auto& transfer) {
      if (!transfer->exchange->aborted) return false;
      // The easy handle has to leave the multi handle before the Transfer's destructor frees it.
      curl_multi_remove_handle(multi_, transfer->easy);
      return true;
    });
    int running = 0, left = 0;
    curl_multi_perform(multi_, &running);
    while (CURLMsg* message = curl_multi_info_read(multi_, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      Transfer* transfer = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
      // Read before the handle is removed, as the message is no longer valid after that.
      CURLcode result = message->data.result;
      curl_multi_remove_handle(multi_, transfer->easy);
      Finish(*transfer, result);
      std::erase_if(transfers_, [&](auto& one) { return one.get() == transfer; });
    }
    curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);  // until something comes, is sent or is aborted
  }
  for (auto& transfer : transfers_) curl_multi_remove_handle(multi_, transfer->easy);
  transfers_.clear();
}

// An answer with any status counts as success here, so a 404 comes with its status and body and
// without an error. The reader runs on this thread before `done` is posted, so the main thread
// sees the answer as the reader left it.
void HttpThread::Finish(Transfer& transfer, CURLcode result) {
  HttpExchange& exchange = *transfer.exchange;
  if (result == CURLE_OK) {
    long status = 0;
    curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
    exchange.answer.status = int(status);
    if (exchange.request.reader) Guarded("an answer's reader", [&] { exchange.request.reader(exchange.answer); });
  } else {
    exchange.answer = {};
    exchange.error = *transfer.error ? transfer.error : curl_easy_strerror(result);
  }
  // The copied pointer keeps the exchange alive if the call has let go of it meanwhile.
  queue_.Post([done = transfer.exchange] { done->done = true; });
}

// --- The service ---

Http::Http() {
  // Once for the whole process, and before HttpThread makes its first libcurl handle.
  static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
  (void)once;
  thread_ = std::make_shared<HttpThread>(MainQueue::Get());
}

Http::~Http() { thread_->End(); }

HttpCall Http::Send(HttpRequest request) {
  HttpCall call;
  call.exchange_ = std::make_shared<HttpExchange>();
  call.exchange_->request = std::move(request);
  call.exchange_->thread = thread_;
  // From here on the thread may read the request at any time, so it has to be complete.
  thread_->Add(call.exchange_);
  return call;
}

}  // namespace engine
