/*
 * Runs sockets against a server in the same process and checks what the callbacks tell. Each
 * callback appends a short record to one string; Next() empties it, then runs the main queue until
 * something arrives, so the tests compare exact records and notice a missing or a doubled one.
 * Callbacks come only while the queue runs, which is why nothing is told right after a call. The
 * cases cover echoes, refused connections, closing at awkward moments and one socket that connects
 * again after an error.
 */
#include "engine/websocket.h"

#include "engine/threads.h"
#include "props/local_server.h"

namespace engine {
namespace {

using test::LocalServer;

class WebSocketTest : public ::testing::Test {
 protected:
  WebSocketTest() {
    socket->onOpen = [this] { told += "open;"; };
    socket->onText = [this](const std::string& text) { told += "text " + text + ";"; };
    socket->onBinary = [this](const std::string& text) { told += "bytes " + text + ";"; };
    socket->onClosed = [this](const std::string& reason) { told += "closed " + reason + ";"; };
    socket->onError = [this](const WebSocketError& error) {
      told += "error " + std::to_string(error.status) + " " + error.reason + ";";
      errorText = error.text;
    };
  }
  // Frames until something has been told; answers it.
  std::string Next() {
    // Whatever came since the last call is dropped here. After 10000 rounds of a millisecond it
    // gives up and answers "", which fails the comparison.
    told.clear();
    for (int i = 0; i < 10000 && told.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      queue.Run();
    }
    return told;
  }

  MainQueue queue;
  // Declared before the socket and so destroyed after it.
  std::unique_ptr<WebSockets> sockets = std::make_unique<WebSockets>(LocalServer::Authority());
  LocalServer server{[](const LocalServer::Request&) { return LocalServer::Reply(403, "", "no"); }};
  std::string url = "wss://" + server.Address();
  std::string told, errorText;
  std::unique_ptr<WebSocket> socket = std::make_unique<WebSocket>();
};

TEST_F(WebSocketTest, EchoesWholeMessagesAndTellsAGoodbye) {
  socket->Connect(url + "/matching");
  // Sent before the connection is open, this is lost: the first echo below is that of the later
  // text.
  socket->Send("too early");
  EXPECT_EQ(told, "");
  EXPECT_EQ(Next(), "open;") << errorText;
  EXPECT_TRUE(socket->IsOpen());
  socket->Send("h\xc3\xa9llo");
  EXPECT_EQ(Next(), "text h\xc3\xa9llo;");
  socket->Send("binary");
  EXPECT_EQ(Next(), "bytes binary;");
  std::string large(300'000, 'x');
  socket->Send(large);
  EXPECT_EQ(Next(), "text " + large + ";");
  socket->Send("bye");
  EXPECT_EQ(Next(), "closed so long;");
  EXPECT_FALSE(socket->IsOpen());
}

TEST_F(WebSocketTest, RefusesStrangersAndNamesTheServersAnswer) {
  // Only the port is kept from the address, so the same server is asked for by number instead of
  // by name.
  socket->Connect("wss://127.0.0.1" + url.substr(url.rfind(':')));
  EXPECT_EQ(Next(), "error 0 ;") << "another name";
  socket->Connect("ws" + url.substr(3));
  EXPECT_EQ(Next(), "error 0 ;") << "without TLS";
  socket->Connect(url + "/refused");
  EXPECT_EQ(Next(), "error 403 Said So;") << errorText;

  socket->Connect("wss://127.0.0.1:1");
  EXPECT_EQ(Next(), "error 0 ;") << "nobody there";

  // Reset first, or the new one would be made while the old one still lives. The new one isn't
  // given the local authority.
  sockets.reset();
  sockets = std::make_unique<WebSockets>();
  socket->Connect(url);
  EXPECT_EQ(Next(), "error 0 ;") << "signed by nobody the system knows";
}

TEST_F(WebSocketTest, NothingIsToldAfterClosingAndWhatWasSentStillGoesOut) {
  socket->Connect(url);
  socket->Close();
  socket->Connect(url);
  ASSERT_EQ(Next(), "open;") << errorText;
  // The echo of "b" must not be told, since the socket is gone by then. Its reset also destroys
  // the function, so it has to be the last step.
  socket->onText = [this](const std::string& text) {
    told += text;
    socket->Send("leaving");
    socket.reset();  // in the middle of its own callback
  };
  socket->Send("a");
  socket->Send("b");
  EXPECT_EQ(Next(), "a");
  // Nothing is left to tell, so this waits for the server's own record, five seconds or a little
  // more.
  for (int i = 0; i < 5000 && !server.Messages().ends_with("goodbye;"); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    queue.Run();
  }
  EXPECT_EQ(server.Messages(), "a;b;leaving;goodbye;");
  EXPECT_EQ(told, "a");
}

// A server that took the connection and then said nothing: no error came, and closing afterwards crashed.
TEST_F(WebSocketTest, ASilentServerIsOneErrorAndNoCrash) {
  socket->Connect(url + "/silent");
  EXPECT_EQ(Next(), "error 0 ;");
  socket->Close();
  socket->Connect(url);
  EXPECT_EQ(Next(), "open;");
}

// It left the thread spinning, and every later connection deaf.
TEST_F(WebSocketTest, AMessageBeyondTheLimitEndsItsConnectionOnly) {
  socket->Connect(url);
  ASSERT_EQ(Next(), "open;");
  socket->Send("flood");
  EXPECT_EQ(Next(), "error 0 ;");
  EXPECT_EQ(errorText, "a message is too large");
  socket->Connect(url);
  EXPECT_EQ(Next(), "open;");
}

}  // namespace
}  // namespace engine
