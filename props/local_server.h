// A small TLS server of our own on the loopback interface: answers HTTP requests and echoes WebSocket messages.
#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace test {

class LocalServer {
 public:
  struct Request {
    std::string head, body;  // head: request line and headers
  };
  // Answers the whole reply. Called on threads of the server, for one request a connection.
  using Handler = std::function<std::string(const Request&)>;

  // What the connection `from` says, also "goodbye" for a proper close. Called on threads of the server, one message
  // at a time; it may Tell any of them something.
  using Talk = std::function<void(int from, const std::string& message)>;

  explicit LocalServer(Handler handler, int port = 0, Talk talk = {});  // 0: one that is free; no talk: an echo
  ~LocalServer();

  std::string Address() const { return "localhost:" + std::to_string(port_); }
  int Port() const { return port_; }
  static std::string Reply(int status, const std::string& headers, const std::string& body);

  // The server's own certificate, made for this run and the name "localhost": DER, and PEM to be trusted.
  static const std::string& Certificate();
  static const std::string& Authority();

  std::atomic<int> connections = 0;
  void Tell(int to, const std::string& message);
  std::atomic<int> silent = 0;  // this connection is there, but nothing comes through, either way
  void HangUp();                // on everybody, without a word
  std::string Messages();       // all that came over WebSockets, each with a ";", and "goodbye;" for a proper close

 private:
  void Accept();
  void Serve(int socket);
  std::string Take(int socket);

  Handler handler_;
  Talk talk_;
  int listener_ = -1;
  int port_ = 0;
  std::mutex mutex_;
  std::string messages_;
  std::mutex talking_;
  std::map<int, std::string> outbox_;  // frames, by connection
  std::vector<int> sockets_;
  std::vector<std::thread> threads_;  // one a connection
  std::thread accepter_;
};

}  // namespace test
