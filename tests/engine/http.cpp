/*
 * Sends requests through the HTTP client to a local TLS server and checks what goes out, what
 * counts as an answer and whose certificate is accepted. The server echoes head and body by
 * default, so a test reads from the answer what was sent. The end of the path picks other
 * behaviour, such as waiting, a missing page or too large a body. Calls are finished by Wait,
 * which keeps running the main queue until they are done.
 */
#include "engine/http.h"

#include <future>

#include "engine/certificate.h"
#include "engine/threads.h"
#include "props/local_server.h"

namespace engine {
namespace {

using test::LocalServer;

// The server's handler uses the gate and the counters, so they are declared before the server and
// outlive it.
class HttpTest : public ::testing::Test {
 protected:
  // Frames until every call is done.
  template <class... Calls>
  void Wait(const Calls&... calls) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!(calls.Done() && ...)) {
      // Keeps a lost call from hanging the run. A failure here leaves only Wait, and the test goes
      // on after it.
      ASSERT_LT(std::chrono::steady_clock::now(), end);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      queue.Run();
    }
  }

  MainQueue queue;
  Http http;
  std::promise<void> gate;
  // Shared, because several handlers can wait at the one gate.
  std::shared_future<void> opened = gate.get_future().share();
  std::atomic<int> atOnce = 0, most = 0;
  LocalServer server{[this](const LocalServer::Request& request) {
    int now = ++atOnce;
    // Raises the maximum without a lock. If most is 3, now is 5 and another thread stores 4 in
    // between, the exchange fails, reloads seen as 4 and tries again.
    for (int seen = most; now > seen && !most.compare_exchange_weak(seen, now);) {
    }
    // Keeps the method in front, as in "PUT /game", so only the end of it is compared.
    std::string path = request.head.substr(0, request.head.find(" HTTP"));
    if (path.ends_with("/wait")) opened.wait();
    if (path.ends_with("/slow")) std::this_thread::sleep_for(std::chrono::milliseconds(30));
    --atOnce;
    if (path.ends_with("/large")) return LocalServer::Reply(200, "", std::string((16 << 20) + 1, 'x'));
    // One byte over 16 MiB and sent without a length, so the client can notice the excess only
    // while reading.
    if (path.ends_with("/endless")) return "HTTP/1.1 200 OK\r\n\r\n" + std::string((16 << 20) + 1, 'x');
    if (path.ends_with("/missing")) return LocalServer::Reply(404, "", "not here");
    return LocalServer::Reply(200, "X-Marked:  so \r\n", request.head + request.body);
  }};
  std::string url = "https://" + server.Address();
};

TEST_F(HttpTest, ThePutIsSentAsGivenAndTheAnswerComesWithAFrame) {
  std::string seen, read;
  // The odd headers are deliberate. A given host replaces the one from the address, and a line
  // break inside a value is dropped, so "X-Three" cannot become a header of its own.
  HttpCall call = http.Send({.method = "PUT",
                             .url = url + "/game",
                             .headers = {{"VantrelTime", "123"}, {"host", "203.0.113.9"}, {"X-Two", "a\r\nX-Three: b"}},
                             .body = std::string("\r\0\xff", 3),
                             .check =
                                 [&](const std::string& certificate) {
                                   seen = certificate;
                                   return true;
                                 },
                             .reader =
                                 [&, main = std::this_thread::get_id()](const HttpAnswer& answer) {
                                   // The reader works off the main thread, before the call is
                                   // done.
                                   EXPECT_NE(std::this_thread::get_id(), main);
                                   read = answer.Header("X-MARKED") + answer.body;
                                 }});
  EXPECT_FALSE(call.Done());
  Wait(call);
  EXPECT_EQ(read, "so" + call.Body());
  EXPECT_EQ(call.Status(), 200) << call.Error();
  EXPECT_EQ(call.Header("x-marked"), "so");
  EXPECT_EQ(call.Header("other"), "");
  EXPECT_TRUE(call.Body().starts_with("PUT /game HTTP/1.1\r\n")) << call.Body();
  // The length is given because the zero byte would otherwise end the string early.
  EXPECT_TRUE(call.Body().ends_with(std::string("\r\n\r\n\r\0\xff", 7)));
  for (const char* header : {"\r\nVantrelTime: 123\r\n", "\r\nHost: 203.0.113.9\r\n", "\r\nContent-Length: 3\r\n",
                             "\r\nX-Two: aX-Three: b\r\n"}) {
    EXPECT_NE(call.Body().find(header), std::string::npos) << header << call.Body();
  }
  EXPECT_EQ(call.Body().find("localhost"), std::string::npos);

  EXPECT_EQ(seen, LocalServer::Certificate());
  EXPECT_EQ(CertificateKey(seen).size(), 270u) << "modulus and exponent of 2048 bits";
  EXPECT_EQ(CertificateFingerprint(seen).size(), 20u);
  EXPECT_EQ(CertificateKey("no certificate") + CertificateFingerprint("no certificate"), "");
}

// The same server gets three verdicts. A check that throws counts as a refusal, and a refused call
// has status 0, an error text and no body.
TEST_F(HttpTest, EveryRequestAsksItsOwnCertificateCheck) {
  std::pair<CertificateCheck, bool> cases[] = {
      {[](const std::string&) { return true; }, true},
      {[](const std::string&) { return false; }, false},
      {[](const std::string&) -> bool { throw std::runtime_error("(expected here)"); }, false},
  };
  for (auto& [check, good] : cases) {
    HttpCall call = http.Send({.method = "PUT", .url = url, .body = "secret", .check = check});
    Wait(call);
    EXPECT_EQ(call.Status(), good ? 200 : 0);
    EXPECT_EQ(call.Error().empty(), good);
    EXPECT_EQ(call.Body().empty(), !good);
  }
}

TEST_F(HttpTest, WithoutACheckNameAndSignerCount) {
  HttpCall unknown = http.Send({.url = url});
  HttpCall trusted = http.Send({.url = url, .authority = LocalServer::Authority()});
  std::string port = url.substr(url.rfind(':'));
  // The same server and signer, reached by an address instead of the name, so only the name can be
  // what fails.
  HttpCall misnamed = http.Send({.url = "https://127.0.0.1" + port, .authority = LocalServer::Authority()});
  Wait(unknown, trusted, misnamed);
  EXPECT_EQ(unknown.Status(), 0);
  EXPECT_EQ(trusted.Status(), 200) << trusted.Error();
  EXPECT_EQ(misnamed.Status(), 0);
}

TEST_F(HttpTest, FormsAndAnswersOfEveryStatus) {
  // Covers each kind of escape: a space becomes a plus, "&" and "=" become %26 and %3D, and the
  // two bytes of one letter become %C3%A4.
  HttpRequest form = HttpRequest::PostForm(url, {{"name", "a b&c"}, {"\xc3\xa4", "1=2"}});
  HttpRequest missing{.url = url + "/missing"};
  form.authority = missing.authority = LocalServer::Authority();
  HttpCall posted = http.Send(form), got = http.Send(missing);
  Wait(posted, got);
  EXPECT_TRUE(posted.Body().starts_with("POST / ")) << posted.Error();
  EXPECT_TRUE(posted.Body().ends_with("\r\n\r\nname=a+b%26c&%C3%A4=1%3D2")) << posted.Body();
  EXPECT_NE(posted.Body().find("Content-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);
  EXPECT_EQ(got.Status(), 404);
  EXPECT_EQ(got.Body(), "not here");
}

TEST_F(HttpTest, AbortTimeOutLimitsAndDeadServersGiveNoAnswer) {
  HttpRequest request{.url = url + "/wait", .timeout = 1, .authority = LocalServer::Authority()};
  HttpCall late = http.Send(request);
  request.timeout = 100;
  HttpCall aborted = http.Send(request);
  while (server.connections < 2) std::this_thread::yield();
  // Both connections are open by now, so this ends a call under way and not one still to be
  // started.
  aborted.Abort();
  EXPECT_TRUE(aborted.Done());
  EXPECT_EQ(aborted.Status(), 0);
  request.url = url + "/large";
  HttpCall large = http.Send(request);
  request.url = url + "/endless";
  HttpCall endless = http.Send(request);
  HttpCall dead = http.Send({.url = "https://127.0.0.1:1"});
  HttpCall file = http.Send({.url = "file:///etc/hostname"});
  Wait(late, large, endless, dead, file);
  for (const HttpCall* call : {&late, &large, &endless, &dead, &file}) {
    EXPECT_EQ(call->Status(), 0);
    EXPECT_NE(call->Error(), "");
    EXPECT_EQ(call->Body(), "");
  }
  HttpCall left = http.Send({.url = url + "/wait", .authority = LocalServer::Authority()});  // ends with the service
  // Frees the handlers still waiting at the gate, so that the server can end.
  gate.set_value();
}

TEST_F(HttpTest, FiftyConnectionsAHost) {
  std::vector<HttpCall> calls;
  for (int i = 0; i < 80; ++i)
    calls.push_back(http.Send({.url = url + "/slow", .authority = LocalServer::Authority()}));
  for (HttpCall& call : calls) {
    Wait(call);
    EXPECT_EQ(call.Status(), 200) << call.Error();
  }
  // The handler sleeps 30 ms, so the 80 calls overlap. The upper limit shows the cap and the lower
  // one that calls really run side by side.
  EXPECT_LE(most, 50);
  EXPECT_GT(most, 2);
}

}  // namespace
}  // namespace engine
