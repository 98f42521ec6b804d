// A small game server for tests. It speaks the real protocol over TLS, keeps what it is told, and can be told to be
// slow, deaf, wrong or gone.
//
//   test::GameServer server;
//   Phone phone{folder, server.Settings()};    // a game that finds and trusts it
//   server.mood = test::GameServer::Deaf;
//   …
//   EXPECT_EQ(server.Player("ann").gold, 120u);
#pragma once

#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>

#include "core/cipher.h"
#include "core/text.h"
#include "engine/certificate.h"
#include "engine/gzip.h"
#include "net/messages.h"
#include "props/local_server.h"
#include "server/net_config.h"

namespace test {

// LocalServer hands each request to Answer, which plays the mood, checks signature and frame, and
// lets Reply read the packet and change the sender's account. Tests reach the same accounts
// through Player and Change. mutex_ guards accounts, counts and faults between the two sides,
// while mood, deafTo and time are atomic and can be set at any moment. Whatever a game should not
// have sent is collected as a fault and does not by itself stop the answer.
class GameServer {
 public:
  enum Mood {
    Well,
    Slow,     // answers after a moment
    Late,     // answers what was true a moment ago
    Deaf,     // never answers, and keeps nothing
    Forgets,  // keeps it, but the answer is lost
    Babbles,  // answers nonsense, each time another
    Refuses,  // "not now", in one form or the other
    Breaks,   // a fault of its own: status 500
    Unnamed,  // its logins name no account
  };
  std::atomic<Mood> mood = Well;
  std::atomic<int> deafTo = 0;  // to requests of this type alone
  // Sent with each login as the server's clock. It stands still until a test sets it.
  std::atomic<int64_t> time = 1'615'104'000;

  struct Account {
    uint64_t id = 0;
    // lastTrans is the highest transaction number among the item packets, and a login gives it
    // back.
    uint32_t gold = 0, diamonds = 1000, exp = 0, lastTrans = 0;
    int64_t mask = 0;
    uint16_t rooms = 0, level = 1;                               // how far it has got
    std::map<std::string, GameProtocol::CEquipmentItem> things;  // by the id that the game gave them
    std::map<uint32_t, GameProtocol::CReqItemPacket> won;        // by transaction
    std::set<uint32_t> bought;                                   // with diamonds, by transaction
    std::vector<GameProtocol::CMailInfo> mails;
    int logins = 0, repeated = 0;  // repeated: what came a second time
  };

  GameServer() { Start(); }

  // port_ keeps the number of the first start, so after Stop and Start the server is asked for at
  // the same place and settings handed out earlier still hold. The accounts outlive a stop as
  // well.
  void Start() {
    auto answer = [this](const LocalServer::Request& request) { return Answer(request); };
    server_ = std::make_unique<LocalServer>(answer, port_);
    port_ = server_->Port();
  }
  void Stop() {  // nobody listens any more, and whoever waits for an answer hears none
    // Frees the requests that Answer holds back in its waiting loop. It is taken back afterwards,
    // so that a server started again can be deaf again.
    stopping_ = true;
    server_.reset();
    stopping_ = false;
  }
  ~GameServer() { Stop(); }

  // What the game's settings have to say to find it.
  std::map<std::string, std::string> Settings() const {
    namespace Config = Vyx::Net::NetConfig;
    return {{Config::kHost, "localhost:" + std::to_string(port_)},
            {Config::kSalt, kSalt},
            {Config::kIPs[0], "127.0.0.1"},
            {Config::kIPs[1], "127.0.0.1"},
            {Config::kPublicKey, Hex(engine::CertificateKey(LocalServer::Certificate()))},
            {Config::kFingerprint, Hex(engine::CertificateFingerprint(LocalServer::Certificate()))}};
  }

  // Gives a copy, which later requests do not change. Somebody unknown gets an empty account with
  // id 0 and no bow; Find fills it when that player first appears.
  Account Player(const std::string& user) {
    std::lock_guard lock(mutex_);
    return accounts_[user];
  }
  template <class F>
  void Change(const std::string& user, F change) {
    // The lock is held while change runs, so change must not call Player, Change, Faults or Types:
    // they take the same mutex and would never get it.
    std::lock_guard lock(mutex_);
    change(Find(user));
  }
  std::vector<std::string> Faults() {  // what no game should send
    std::lock_guard lock(mutex_);
    // Handing the list over empties it, so each fault is seen by one caller only.
    return std::exchange(faults_, {});
  }
  std::atomic<int> requests = 0;
  // Counts only what got as far as being read, whereas requests also counts those that met Deaf,
  // Breaks or Babbles.
  std::map<int, int> Types() {  // how many came of each type
    std::lock_guard lock(mutex_);
    return types_;
  }

 private:
  using Text = std::string;
  static constexpr const char* kSalt = "0123456789ABCDEF0123456789ABCDEF01234";

  static Text Hex(const Text& bytes) {
    return Vyx::Util::Utils::ToHexString({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  }
  static Text Header(const Text& head, const Text& name) {
    // The line break in front keeps the name from being found in the middle of a line. It and the
    // colon with its space are the 4 characters skipped below.
    size_t at = head.find("\r\n" + name + ": ");
    if (at == head.npos) return {};
    at += name.size() + 4;
    return head.substr(at, head.find("\r\n", at) - at);
  }
  // The type follows the tag byte, low byte first: 0x03 0x01 is 0x0103, or 259. A body too short
  // to hold it gives 0.
  static uint16_t Type(const Text& body) {
    return body.size() > 2 ? uint16_t(uint8_t(body[1]) | uint8_t(body[2]) << 8) : 0;
  }
  // The caller must hold mutex_. An id of 0 marks an account that was never filled; the first one
  // filled gets 1001.
  Account& Find(const Text& user) {
    Account& account = accounts_[user];
    if (!account.id) {      // a new player begins with a bow
      account.id = ++ids_;  // not how many there are: who is only asked about is among them
      account.things["first"] = {"first", ++rows_, 1010201, 1, 1};
    }
    return account;
  }

  Text Answer(const LocalServer::Request& request) {
    using namespace GameProtocol;
    ++requests;
    // Read once, so that a request is treated by one mood from here on even if a test sets another
    // meanwhile.
    Mood now = mood;
    if (now == Slow) std::this_thread::sleep_for(std::chrono::milliseconds(30));
    bool deaf = now == Deaf || Type(request.body) == deafTo;
    // Looks at mood and deafTo afresh each time, so a test ends the wait by changing them or by
    // Stop. A request that came while the server was deaf still gets no answer, as deaf was
    // settled before.
    while ((mood == Deaf || Type(request.body) == deafTo) && !stopping_)
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    if (deaf) return {};
    if (now == Breaks) return LocalServer::Reply(500, "", "");
    if (now == Babbles) return Nonsense(request.body);
    // Taken only after the waiting, so a request that is held back blocks neither the others nor
    // the test.
    std::unique_lock lock(mutex_);
    auto fault = [&](const Text& what) { faults_.push_back(what); };
    if (!request.head.starts_with("PUT / HTTP/1.1\r\n")) fault("request: " + request.head);
    // The signature is the SHA-256, in hex, of salt, time header and body in a row. A change to
    // any of the three shows here.
    if (Header(request.head, "VantrelCheck") !=
        Hex(core::Hash(core::Digest::Sha256, kSalt + Header(request.head, "VantrelTime") + request.body)))
      fault("a wrong signature");

    CustomBinaryReader reader(request.body);
    uint8_t tag = 0;
    uint16_t type = 0, length = 0;
    reader.Read(tag), reader.Read(type), reader.Read(length);
    // The length counts what follows it, without the tag, the type and itself.
    if (tag != MSG_HEADER_TAG || length != reader.Left()) fault("a broken frame");
    // Comes before Reply, which picks the form of a refusal by this count.
    ++types_[type];
    Text reply = Reply(reader, type, now == Refuses, fault);
    // Reply must have used up the body exactly. This is why its cases read their packet before
    // they refuse.
    if (!reader.Good() || reader.Left()) fault("a body of another length, type " + std::to_string(type));
    // Only here, after Reply has changed the account, so that the game's next try meets what is
    // already kept.
    if (now == Forgets) return {};
    // Every other request of a type is answered compressed, beginning with the first, so both ways
    // get used. The count is read while the lock is still held.
    bool zip = types_[type] % 2;
    lock.unlock();
    // The reply is already built, so whatever changes during these 100 ms is missing from it.
    if (now == Late) std::this_thread::sleep_for(std::chrono::milliseconds(100));
    return LocalServer::Reply(200, zip ? "Vantrel: tolvane_zip\r\n" : "", zip ? engine::Gzip(reply) : reply);
  }

  static Text Say(uint16_t status) {
    return GameProtocol::BuildPacket(GameProtocol::MSG_RESP_RETURN_MESSAGE,
                                     GameProtocol::CCommonRespMsg{status, "said the server"});
  }

  template <class Fault>
  Text Reply(GameProtocol::CustomBinaryReader& reader, uint16_t type, bool refuses, Fault& fault) {
    using namespace GameProtocol;
    // Reads any kind of packet and checks the header that they share: version 2 and a device id of
    // 32 characters.
    auto read = [&]<class T>(T packet) {
      packet.ReadFromStream(reader);
      if (packet.header.m_nSoftVersion != 2 || packet.header.m_strDeviceID.size() != 32) fault("a wrong header");
      return packet;
    };
    // The device stands for whoever has not signed in.
    auto account = [&](const CommonHeader& header) -> Account& {
      Account& found = Find(header.m_strUserID.empty() ? header.m_strDeviceID : header.m_strUserID);
      // A token is either "0" or the account's id in decimals, such as 1001, which LoginReply
      // hands out. A login itself is not held to this.
      if (type != MSG_REQ_USER_LOGIN && header.m_strAccessToken != "0" &&
          header.m_strAccessToken != std::to_string(found.id))
        fault("sent as " + header.m_strUserID + " with the token of " + header.m_strAccessToken);
      return found;
    };
    switch (type) {
      case MSG_REQ_USER_LOGIN: {
        CUserLoginPacket packet = read(CUserLoginPacket());
        if (refuses) return Say(CCommonRespMsg::MSG_USER_LOGIN_FAILED);
        return BuildPacket(type, LoginReply(account(packet.header)));
      }
      case MSG_REQ_ITEM_PACKET: {
        CReqItemPacket packet = read(CReqItemPacket());
        // The first refusal is a general message, the second an item reply with a failing status,
        // and so on by turns.
        if (refuses && types_[type] % 2) return Say(CCommonRespMsg::MSG_SELECT_DATA_FAILED);
        if (refuses) return BuildPacket(type, CRespItemPacket{{CCommonRespMsg::MSG_SELECT_DATA_FAILED, "not now"}, {}});
        return TakeWon(account(packet.header), packet, fault);
      }
      case MSG_REQ_DIAMOND_TO_COIN: {
        CDiamondToCoin packet = read(CDiamondToCoin());
        Account& player = account(packet.header);
        // Settled before the price is looked at: who spent the last diamonds and asks again gets
        // the balance, not a refusal. With 1000 diamonds and a price of 100, both the first
        // request and its repetition answer 900.
        bool repeated = !refuses && player.bought.contains(packet.m_nTransID);
        if (repeated) return BuildPacket(type, CRespDimaonToCoin{player.gold, player.diamonds});
        if (refuses || player.diamonds < packet.m_nDiamonds) return Say(CCommonRespMsg::MSG_NOT_ENOUGH_CURRENCY);
        player.diamonds -= packet.m_nDiamonds;
        player.gold += packet.m_nCoins;
        player.bought.insert(packet.m_nTransID);
        return BuildPacket(type, CRespDimaonToCoin{player.gold, player.diamonds});
      }
      case MSG_REQ_MAIL_LIST: {
        CReqAnnonceMailList packet = read(CReqAnnonceMailList());
        CRespMailList reply;
        for (const CMailInfo& mail : account(packet.header).mails) {
          // Only mails with a higher id than the last one the game knows; if there are none, the
          // answer is a failing status instead of an empty list.
          if (mail.m_nMailID > packet.m_nLastMailID) reply.mailList.push_back(mail);
        }
        return reply.mailList.empty() ? Say(CCommonRespMsg::MSG_SELECT_DATA_FAILED) : BuildPacket(type, reply);
      }
      case MSG_SYNC_GAME_SYSTEM_MASK: {
        CReqSyncGameSystemMask packet = read(CReqSyncGameSystemMask());
        if (refuses) return Say(CCommonRespMsg::MSG_SELECT_DATA_FAILED);
        // Sets one bit for each code, so code 3 adds 8. The & 63 keeps the shift within the 64
        // bits of the mask.
        account(packet.header).mask |= int64_t(1) << (packet.m_syncMsg.m_nStatusCode & 63);
        return Say(CCommonRespMsg::MSG_RESPONSE_OK);
      }
      default:
        fault("nobody sends type " + std::to_string(type));
        return Say(CCommonRespMsg::MSG_ARG_INVALID);
    }
  }

  // What a run brought, once for each transaction number.
  template <class Fault>
  Text TakeWon(Account& player, const GameProtocol::CReqItemPacket& packet, Fault& fault) {
    using namespace GameProtocol;
    player.lastTrans = std::max(player.lastTrans, packet.m_nTransID);
    // A number that is known adds nothing again, whatever the packet holds. The two are compared
    // as JSON, so a difference in any field written there is a fault.
    if (auto known = player.won.find(packet.m_nTransID); known != player.won.end()) {
      ++player.repeated;
      if (engine::WriteJson(known->second.ToJson()) != engine::WriteJson(packet.ToJson()))
        fault("two things under one transaction number");
      return Say(CCommonRespMsg::MSG_RESP_DATA_EXIST);
    }
    player.won.emplace(packet.m_nTransID, packet);
    player.gold += packet.m_nCoinAmount;
    player.diamonds += packet.m_nDiamondAmount;
    player.exp += packet.m_nExperince;
    if (packet.m_nPacketType == packet.EBattleType) {
      // An older run that arrives late cannot lower how far the player has got.
      player.rooms = std::max(player.rooms, uint16_t(packet.m_nExtraInfo));
    }
    CRespItemPacket reply;
    for (CEquipmentItem item : packet.arrayEquipItems) {
      // Ids below 1'000'000 share one entry for each kind, so 3 and then 4 fragments of 30101 make
      // 7. Other things are kept one by one under the unique id that the game gave them.
      bool stacked = item.m_nEquipID < 1'000'000;
      auto [thing, isNew] = player.things.emplace(stacked ? std::to_string(item.m_nEquipID) : item.m_nUniqueID, item);
      if (isNew) {
        thing->second.m_nRowID = ++rows_;
      } else if (stacked) {
        thing->second.m_nFragment += item.m_nFragment;
      } else {
        fault("one thing twice");
      }
      // The entry as it is kept now, with its row and the whole sum of fragments, not just what
      // this packet brought.
      reply.m_arrayEquipItems.push_back(thing->second);
    }
    return BuildPacket(MSG_REQ_ITEM_PACKET, reply);
  }

  GameProtocol::CRespUserLoginPacket LoginReply(Account& player) {
    GameProtocol::CRespUserLoginPacket reply;
    ++player.logins;
    for (auto& [id, thing] : player.things) reply.m_arrayEquipData.push_back(thing);
    // Read once, so that all times in the reply agree even if a test changes time meanwhile.
    const int64_t now = time;
    reply.m_arrayTimestampData = {now, now};
    reply.m_arrayRestoreData.assign(5, {5, 20, now});
    reply.m_nTransID = player.lastTrans;
    reply.m_nCoins = player.gold;
    reply.m_nDiamonds = player.diamonds;
    reply.m_nExperince = player.exp;
    reply.m_nMaxLayer = player.rooms;
    reply.m_nLevel = player.level;
    reply.m_nUserRawId = mood == Unnamed ? 0 : player.id;
    reply.m_nGameSystemMask = player.mask;
    return reply;
  }

  Text Nonsense(const Text& body) {
    using GameProtocol::BuildPacket, GameProtocol::CCommonRespMsg;
    uint16_t type = Type(body);
    // The first call takes case 1, and the sixth comes round to case 0. This runs without the
    // lock, hence the atomic counter.
    switch (++babbled_ % 6) {
      case 0:
        return LocalServer::Reply(200, "", "");
      case 1:
        return LocalServer::Reply(200, "Vantrel: tolvane_zip\r\n", "no gzip at all");
      case 2:
        // A sound frame, but with a type that was not asked for.
        return LocalServer::Reply(200, "", BuildPacket(uint16_t(type + 1), CCommonRespMsg()));
      case 3:
        return LocalServer::Reply(200, "", "\x0d\x06");
      case 4:
        return LocalServer::Reply(200, "", Text(100'000, '\xff'));
      default:
        return "HTTP/1.1 nonsense\r\n\r\n";
    }
  }

  int port_ = 0;
  std::mutex mutex_;
  std::map<Text, Account> accounts_;
  std::map<int, int> types_;
  std::vector<Text> faults_;
  uint64_t rows_ = 0, ids_ = 1000;
  std::atomic<int> babbled_ = 0;
  std::atomic<bool> stopping_ = false;
  std::unique_ptr<LocalServer> server_;
};

}  // namespace test
