/*
 * Runs a TLS server on the loopback interface inside the calling process. One thread accepts
 * connections and gives each its own thread, where Serve does the handshake, reads the request
 * head and then stays mute, hands over to Echo for a WebSocket, or calls the handler once. Tell
 * only queues frames; the connection's own thread fetches them through Take, so no other thread
 * writes to its SSL object. mutex_ guards the state these threads share, while talking_ lets one
 * talk callback run at a time. Shutdown depends on order: stop accepting, wake the connections,
 * join them, and only then close the descriptors.
 */
#include "props/local_server.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/sha.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <signal.h>
#include <sys/socket.h>
#include <unistd.h>

namespace test {
namespace {

// Key and certificate are made once per process; the context serves them, and der and pem hold the
// same certificate in two encodings.
struct Identity {
  SSL_CTX* context = SSL_CTX_new(TLS_server_method());
  std::string der, pem;

  Identity() {
    EVP_PKEY* key = EVP_RSA_gen(2048);
    X509* certificate = X509_new();
    // Versions count from zero, so 2 means X.509 v3, which the extension below needs.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1,
                               0);
    // Issuer and subject are the same, so the certificate is self-signed and a client can trust it
    // by taking pem as its authority.
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
    // The certificate stores a copy of the extension, which is why ours is freed right after.
    X509_add_ext(certificate, names, -1);
    X509_EXTENSION_free(names);
    // The signature covers the fields set above, so a change made after this would invalidate it.
    X509_sign(certificate, key, EVP_sha256());
    // The context takes its own references to certificate and key, so both can be freed at the
    // end.
    SSL_CTX_use_certificate(context, certificate);
    SSL_CTX_use_PrivateKey(context, key);

    unsigned char* bytes = nullptr;
    // Given a null pointer, i2d_X509 allocates the buffer itself and leaves it to the caller to
    // free.
    int length = i2d_X509(certificate, &bytes);
    der.assign(reinterpret_cast<char*>(bytes), size_t(length));
    OPENSSL_free(bytes);
    BIO* memory = BIO_new(BIO_s_mem());
    PEM_write_bio_X509(memory, certificate);
    char* text = nullptr;
    // text points into the BIO's own memory, so it must be copied before BIO_free.
    long size = BIO_get_mem_data(memory, &text);
    pem.assign(text, size_t(size));
    BIO_free(memory);
    X509_free(certificate);
    EVP_PKEY_free(key);
  }
  ~Identity() { SSL_CTX_free(context); }
  static const Identity& Get() {
    static const Identity identity;
    return identity;
  }
};

// A connection that reads exactly what is asked for; false once the peer has gone.
struct Stream {
  SSL* ssl;

  // Appends to what is already in bytes. After a failure the string keeps its full new length,
  // padded with zero bytes; a count of 0 succeeds without touching the connection.
  bool Read(std::string& bytes, size_t count) {
    size_t had = bytes.size();
    bytes.resize(had + count);
    for (size_t got = 0; got < count;) {
      int read = SSL_read(ssl, bytes.data() + had + got, int(count - got));
      if (read <= 0) return false;
      got += size_t(read);
    }
    return true;
  }
  void Write(const std::string& bytes) {
    if (!bytes.empty()) SSL_write(ssl, bytes.data(), int(bytes.size()));
  }
};

// Matching is case-sensitive and starts at a line break, so the request line is never taken for a
// header. The 4 skips the line break and the ": ": for "Upgrade" the value begins 7 + 4 = 11
// characters after the match. A missing header gives an empty string.
std::string Header(const std::string& head, const std::string& name) {
  size_t at = head.find("\r\n" + name + ": ");
  if (at == head.npos) return {};
  at += name.size() + 4;
  return head.substr(at, head.find("\r\n", at) - at);
}

// Builds one final, unmasked frame. Up to 125 bytes the length fits in the second byte; beyond
// that come 127, four zero bytes and a 32-bit big-endian length, so 300 ends in 0, 0, 1, 44.
std::string Frame(int kind, const std::string& text) {
  std::string frame = {char(0x80 | kind)};
  if (text.size() < 126) {
    frame += char(text.size());
  } else {
    frame += {char(127), 0, 0, 0, 0};
    for (int shift = 24; shift >= 0; shift -= 8) frame += char(text.size() >> shift);
  }
  return frame + text;
}

// Echoes texts as texts. "binary" comes back as bytes, "flood" brings more than anybody takes, and "bye" closes with a
// reason.
// `talk`: who answers in its place. Between two frames `idle` says what else is to be sent.
void Echo(Stream& stream, const std::string& head, const std::function<void(const std::string&)>& note, bool talk,
          const std::function<std::string()>& idle) {
  std::string key = Header(head, "Sec-WebSocket-Key") + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
  unsigned char digest[SHA_DIGEST_LENGTH], accept[40];
  SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
  // The 20 digest bytes become 28 characters and a terminating zero, which the string built from
  // accept below relies on.
  EVP_EncodeBlock(accept, digest, sizeof(digest));
  stream.Write(
      "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
      std::string(reinterpret_cast<char*>(accept)) + "\r\n\r\n");
  // Collects the fragments of one message, so it has to outlive a single frame.
  std::string message;
  while (true) {
    std::string start, length, mask, text;
    // With a talk callback the thread must not block in Read, or queued frames would wait for the
    // client to speak. It sends what is queued, then polls for 5 ms at a time. SSL_pending comes
    // first because bytes already decrypted no longer show up in poll.
    for (pollfd ready{SSL_get_fd(stream.ssl), POLLIN, 0}; talk && SSL_pending(stream.ssl) == 0;) {
      stream.Write(idle());
      if (poll(&ready, 1, 5) != 0) break;
    }
    if (!stream.Read(start, 2)) return;
    // The top bit only says that a mask follows, as it does in client frames; 126 and 127 announce
    // a longer length field.
    size_t size = start[1] & 127;
    if (size >= 126) {
      if (!stream.Read(length, size == 126 ? 2 : 8)) return;
      size = 0;
      // Big-endian: the bytes 1 and 44 give 1 * 256 + 44 = 300. Unsigned, so that bytes above 127
      // aren't sign-extended.
      for (unsigned char c : length) size = size << 8 | c;
    }
    if (!stream.Read(mask, 4) || !stream.Read(text, size)) return;
    for (size_t i = 0; i < size; ++i) text[i] ^= mask[i % 4];
    int kind = start[0] & 15;
    if (kind == 8) {
      note("goodbye");
      return stream.Write(Frame(8, text));
    }
    // A ping may arrive between two fragments, so it is answered without touching message.
    if (kind == 9) {
      stream.Write(Frame(10, text));
      continue;
    }
    message += text;
    if (!(start[0] & 0x80)) continue;
    note(message);
    // note has already passed the message to the callback, whose answers travel through the
    // outbox.
    if (talk) {
      message.clear();
      continue;
    }
    if (message == "flood") {
      stream.Write(Frame(1, std::string(17 << 20, 'x')));
    } else if (message == "bye") {
      // The first two bytes are the close code, 0x03e8 = 1000. The loop goes on, so that the
      // client's own close is still read and noted.
      stream.Write(Frame(8,
                         "\x03\xe8"
                         "so long"));
    } else {
      stream.Write(Frame(message == "binary" ? 2 : 1, message));
    }
    message.clear();
  }
}

}  // namespace

const std::string& LocalServer::Certificate() { return Identity::Get().der; }
const std::string& LocalServer::Authority() { return Identity::Get().pem; }

// headers is inserted as it stands, so each line in it must bring its own line break.
std::string LocalServer::Reply(int status, const std::string& headers, const std::string& body) {
  return "HTTP/1.1 " + std::to_string(status) + " Said So\r\n" + headers +
         "Connection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

LocalServer::LocalServer(Handler handler, int port, Talk talk) : handler_(std::move(handler)), talk_(std::move(talk)) {
  // Writing to a peer that has gone would otherwise end the whole process; this setting is
  // process-wide.
  signal(SIGPIPE, SIG_IGN);
  Identity::Get();
  listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(uint16_t(port));
  int on = 1;
  setsockopt(listener_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
  socklen_t length = sizeof(address);
  bind(listener_, reinterpret_cast<sockaddr*>(&address), length);
  listen(listener_, 100);
  // With port 0 the system picks a free one in bind, and its number can be read back only here.
  getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &length);
  port_ = ntohs(address.sin_port);
  accepter_ = std::thread([this] { Accept(); });
}

LocalServer::~LocalServer() {
  // Wakes the accepter from its blocking accept4, which then fails and ends the loop.
  shutdown(listener_, SHUT_RDWR);
  accepter_.join();  // no new connections from here on
  HangUp();
  // Joined without holding mutex_, because threads that are still finishing may need it.
  for (std::thread& one : threads_) one.join();
  for (int one : sockets_) close(one);
  close(listener_);
}

// Sent only by a connection that has a talk callback, since Echo doesn't ask for queued frames
// otherwise.
void LocalServer::Tell(int to, const std::string& message) {
  std::lock_guard lock(mutex_);
  outbox_[to] += Frame(1, message);
}
void LocalServer::HangUp() {
  // Cleared first, or a thread held up in Take would never notice that its socket is shut.
  silent = 0;
  std::lock_guard lock(mutex_);
  for (int one : sockets_) shutdown(one, SHUT_RDWR);
}
std::string LocalServer::Take(int socket) {
  while (silent == socket) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  // Locked only after the wait, so a silent connection doesn't block Tell or HangUp.
  std::lock_guard lock(mutex_);
  return std::exchange(outbox_[socket], {});
}

std::string LocalServer::Messages() {
  std::lock_guard lock(mutex_);
  return messages_;
}

void LocalServer::Accept() {
  for (int one; (one = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
    ++connections;
    // Socket and thread are recorded under one lock, so HangUp never walks the list while it
    // grows.
    std::lock_guard lock(mutex_);
    sockets_.push_back(one);
    threads_.emplace_back([this, one] { Serve(one); });
  }
}

void LocalServer::Serve(int socket) {
  Stream stream{SSL_new(Identity::Get().context)};
  SSL_set_fd(stream.ssl, socket);
  if (SSL_accept(stream.ssl) == 1) {
    Request request;
    // One byte at a time, so nothing of the body or the first frame is swallowed. If the peer
    // leaves early, the failed read adds a zero byte, the head no longer ends in a blank line, and
    // no handler is called.
    while (!request.head.ends_with("\r\n\r\n") && stream.Read(request.head, 1)) {
    }
    if (request.head.find("/silent") != std::string::npos) {
      stream.Read(request.body, 1);  // says nothing until the other side gives up
    } else if (!Header(request.head, "Upgrade").empty() && request.head.find("/refused") == std::string::npos) {
      auto note = [this, socket](const std::string& message) {
        {
          std::lock_guard lock(mutex_);
          messages_ += message + ";";
        }
        // mutex_ is released by now: the callback may call Tell, which locks it again.
        std::lock_guard lock(talking_);
        if (talk_) talk_(socket, message);
      };
      Echo(stream, request.head, note, talk_ != nullptr, [this, socket] { return Take(socket); });
    } else if (request.head.ends_with("\r\n\r\n")) {
      std::string length = Header(request.head, "Content-Length");
      if (stream.Read(request.body, length.empty() ? 0 : std::stoul(length))) stream.Write(handler_(request));
    }
    SSL_shutdown(stream.ssl);
  }
  SSL_free(stream.ssl);
  shutdown(socket, SHUT_RDWR);  // closed by the server itself, so that no number is used twice
}

}  // namespace test
