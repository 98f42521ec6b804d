// Plain requests and pings.
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/device.h"
#include "engine/settings.h"
#include "server/http_get_client.h"
#include "server/pings.h"
#include "tests/harness/game.h"

namespace {

// Tries plain HTTP requests and pings against sockets on this machine. The tests count seconds as
// frames of the game, 60 to each, while the sockets live in real time, so Until runs the frames
// and pauses a little at each check. Silent plays a server that accepts and reads but answers only
// when a test writes to one of its open sockets.
struct PlainTest : GameTest {
  template <class F>
  bool Until(double seconds, F holds) {
    return play.Until(int(seconds * 60), [&] {
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      return holds();
    });
  }
};

// Takes connections and says nothing by itself.
struct Silent {
  int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::string address;
  // Accepted connections stay here until the end; closing one early would tell the client
  // something, and it would no longer be silence.
  std::vector<int> open;

  Silent() {
    sockaddr_in at{};
    at.sin_family = AF_INET;
    at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof(at);
    bind(listener, reinterpret_cast<sockaddr*>(&at), length);
    listen(listener, 5);
    // The port was left at 0, so the system chose a free one at bind; only now can the address be
    // put together.
    getsockname(listener, reinterpret_cast<sockaddr*>(&at), &length);
    address = "http://127.0.0.1:" + std::to_string(ntohs(at.sin_port)) + "/";
  }
  ~Silent() {
    for (int one : open) close(one);
    close(listener);
  }
  std::string Next() {  // the request of the next connection; empty when nobody comes
    pollfd ready{listener, POLLIN, 0};
    if (poll(&ready, 1, 5000) <= 0) return {};
    open.push_back(accept(listener, nullptr, nullptr));
    char text[2000];
    ssize_t length = read(open.back(), text, sizeof(text));
    return std::string(text, length > 0 ? size_t(length) : 0);
  }
};

TEST_F(PlainTest, ASilentServerIsAskedAgainAndAnErrorIsAnAnswer) {
  Silent server;
  std::vector<std::string> texts;
  auto take = [&](const std::string& text) { texts.push_back(text); };
  HTTPGetClient::SendPost(server.address, {{"a", "b c"}}, take);
  HTTPGetClient::SendGet("http://127.0.0.1:1/", take);
  // By 9.9 seconds only the request to port 1, where no one is expected to listen, has come back,
  // with an empty text. The other is still waiting, and the 0.2 seconds further down carry it past
  // ten, when it is sent again.
  Until(9.9, [] { return false; });
  EXPECT_EQ(texts, std::vector<std::string>{""});
  EXPECT_TRUE(server.Next().ends_with("\r\n\r\na=b+c"));
  Until(0.2, [] { return false; });
  EXPECT_TRUE(server.Next().ends_with("\r\n\r\na=b+c")) << "once more";
  std::string answer = "HTTP/1.1 404 Gone\r\nContent-Length: 5\r\n\r\nhello";
  // The last open socket belongs to the repeated request, so that is the one answered.
  EXPECT_GT(write(server.open.back(), answer.data(), answer.size()), 0);
  ASSERT_TRUE(Until(9, [&] { return texts.size() == 2; }));
  EXPECT_EQ(texts[1], "hello");
}

TEST_F(PlainTest, OnePingAtATime) {
  std::vector<int> times;
  auto take = [&](int time) { times.push_back(time); };
  EnginePing::CreatePing("any", take);
  EnginePing::CreatePing("any", [&](int) { ADD_FAILURE() << "one is on its way"; });
  // Without an address the ping gives up with -1 between 2.1 and 2.6 seconds after it began.
  Until(2.1, [] { return false; });
  EXPECT_TRUE(times.empty()) << "no address is set";
  ASSERT_TRUE(Until(0.5, [&] { return times.size() == 1; }));
  EXPECT_EQ(times[0], -1);

  engine::Settings::Get().SetText(EnginePing::kAddress, "127.0.0.1");
  play.Frames(2);
  EnginePing::CreatePing("any", take);
  ASSERT_TRUE(Until(20, [&] { return times.size() == 2; }));
  EXPECT_GE(times[1], 0);

  auto& test = engine::Object::Make("Ping").Add<PingTest>();  // goes on and on; nobody lives at no address
  ASSERT_TRUE(Until(4, [&] { return test.DelayTime() == 999; }));
  test.IP = "127.0.0.1";
  ASSERT_TRUE(Until(4, [&] { return test.DelayTime() < 999; }));

  // With no network the ping must report -1 within a second, even though an address is set by now.
  engine::Device::Get().reachability = [] { return engine::Reachability::None; };
  play.Frames(2);
  EnginePing::CreatePing("any", take);
  ASSERT_TRUE(Until(1, [&] { return times.size() == 3; }));
  EXPECT_EQ(times[2], -1);
}

}  // namespace
