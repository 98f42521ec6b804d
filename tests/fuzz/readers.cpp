// Any bytes in a table, a save file, the configuration, the stored settings, a map, a weapon, an answer of the game
// server, its certificate or the messages of a match: the game starts and goes on. The first byte of the input chooses
// the reader.
#include "core/attribute_doors.h"
#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/player_prefs.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/parts.h"
#include "engine/random.h"
#include "engine/resources.h"
#include "engine/settings.h"
#include "maps/room_map.h"
#include "modes/match/match_connection.h"
#include "modes/match/match_mode.h"
#include "props/local_server.h"
#include "save/local_save.h"
#include "save/login.h"
#include "server/net_caches.h"
#include "server/net_config.h"
#include "server/net_response.h"
#include "tables/config.h"
#include "tables/goods.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/shop.h"
#include "tests/save/hour.h"
#include "weapons/shot_pattern.h"

namespace {

using namespace LocalSave;
using TableTool::LocalModelManager;

// The order carries meaning. kMain to kQueue are places in kSaves, kMain to kConfig are the kinds
// that the mutator treats as JSON, and kReaders at the end is their number. The values are also
// the first bytes of stored inputs.
enum Reader : uint8_t {
  kTable,
  kMain,
  kEquip,
  kRun,
  kQueue,
  kConfig,
  kSettings,
  kSecret,
  kMap,
  kPattern,
  kReply,
  kMatch,
  kCertificate,
  kReaders
};
// In the order of kMain, kEquip, kRun and kQueue.
const char* const kSaves[] = {"localsave.txt", "localequip.txt", "0-battle.txt", "0-netcache.txt"};

// Members are made in the order they stand: the settings need a path from the files, and the
// tables need the content and the configuration, so these come first.
struct World {
  engine::Files files{""};
  engine::Settings settings{files.Path("settings.xml")};
  engine::Clock clock;
  core::ServerClock server;
  engine::MainQueue queue;
  engine::Random random;
  TableTool::TableFiles content =
      TableTool::TableFiles::InMemory(TableTool::PackTables("content/tables", "content/text").files);
  std::string config;
  // The copy asks this world for the configuration at the time of reading, so a later change of
  // config counts. It holds a pointer to the world, which therefore must not move. For other
  // folders it answers that nothing was downloaded.
  TableTool::TableFiles WithConfig() {
    TableTool::TableFiles all = content;
    all.downloaded = [this](const std::string& folder, const std::string&) {
      return folder == "data/config" ? std::optional(config) : std::nullopt;
    };
    return all;
  }
  LocalModelManager tables{WithConfig()};
  FileUtils utils;
};

void Play() {
  Player player;
  player.InitData();
  Vyx::Net::NetCaches queue;
  queue.IsEmpty();
  PlayAnHour(player);
}

void ReadTable(std::string_view bytes) {
  if (bytes.empty()) return;
  // The cast matters where char is signed: a byte written as 200 would be negative, and the
  // remainder would lead to another table than the one the seed was made for.
  const auto& entry = LocalModelManager::Entries()[uint8_t(bytes[0]) % LocalModelManager::Entries().size()];
  auto table = entry.make();
  std::string text(bytes.substr(1));
  (void)(entry.Binary() ? ReadBinary(text, *table) : ReadJson(text, *table));
  // The result of reading is dropped above, so a table that was read only in part goes through
  // these two steps as well, in this order.
  table->ArrangeBeans();
  table->Init();
}

void ReadMap(std::string_view bytes) {
  RoomMap room;
  const auto& goods = Tables().Goods_goods();
  // Each kind of goods is entered under its own number, so a number in a map's cell can be the ID
  // itself. After that the raw input is added as text to the same table.
  for (const auto& row : goods.GetAllBeans()) room.TileMap2Goods.Add(row.GoodID, row.GoodID);
  room.TileMap2Goods.Add(std::string(bytes));
  auto map = ReadMapText(bytes);
  if (!map) return;
  // One room takes the layers in turn, so each Read meets what the layer before has left.
  for (const auto& layer : map->layers) {
    room.Read(layer.cells, goods);
    engine::Vec3 from = room.RandomPosition(), to = room.RandomItem(from, 2);
    room.FindingPath(from, to);
    room.HasWayOut(room.RandomRoomXY());
    room.RandomOutPositions();
    room.GetRoundNotSame(to, 1, 5);
    room.BombRun().BombRun_get_safe_near(to);
  }
}

// What any server may make of an account.
void ReadAnswer(std::string_view bytes) {
  constexpr uint16_t kTypes[] = {4, 7, 8, 10, 19};
  if (bytes.size() < 2) return;
  // The first byte chooses the type, the lowest bit of the second is a flag and the rest is the
  // packet. The login seed begins with 2 and 0: kTypes[2] is 8, the type it was built with.
  auto reply = Vyx::Net::ReadReply(kTypes[uint8_t(bytes[0]) % std::size(kTypes)], bytes.substr(2), bytes[1] & 1);
  Player player;
  player.InitData();
  if (auto* items = reply.response.Get<GameProtocol::CRespItemPacket>()) SetEquips(items->m_arrayEquipItems);
  if (auto* login = reply.response.Get<GameProtocol::CRespUserLoginPacket>()) {
    // The same login comes twice, so the second meets an account that the first has already
    // changed.
    DoLoginCallBack(login, {});
    DoLoginCallBack(login, {});
  }
  if (auto* mails = reply.response.Get<GameProtocol::CRespMailList>()) {
    for (auto& mail : mails->mailList) Mail().AddMail(mail);
  }
  // Ordinary acts afterwards, on whatever account the answer has left.
  Modify_Gold(100);
  GiveLevels(1);
  Equip_GetWeapon();
}

void ReadPattern(std::string_view bytes) {
  // An AssetFault is the proper refusal of a bad file. Any other exception leaves the function and
  // ends the run.
  try {
    auto pattern = ReadShotPattern({"Weapon1", "weapon", std::string(bytes), "w.xml", 1});
    for (const shot::Step& step : pattern->steps) {
      // The last angle has the highest valid index, Count() - 1.
      if (auto* shots = std::get_if<shot::Shots>(&step.what)) shots->Angle(shots->Count() - 1);
    }
  } catch (const engine::AssetFault&) {
  }
}

// What the other player sends, one message a line.
void ReadMatch(std::string_view bytes) {
  ChallengeMode106 match;
  while (!bytes.empty()) {
    // Takes one line off the front, which also brings the loop to its end. A line that can't be
    // read is passed over, and the ones after it still count.
    auto message = ReadMatchMessage(std::string(engine::TakePart(bytes, '\n')));
    if (!message) continue;
    match.SendEvent(NotifyConst::MatchDefenceTime::set_random_seed, int64_t(message->argint));
    match.SendEvent(NotifyConst::MatchDefenceTime::other_updatescore, int(message->argint));
    match.GetEvent(NotifyConst::MatchDefenceTime::get_random_int);
  }
}

void Read(World& world, Reader reader, std::string_view bytes) {
  switch (reader) {
    case kTable:
      return ReadTable(bytes);
    case kConfig:
      // Set before the values are asked for, since the tables get their downloaded configuration
      // from this member.
      world.config = bytes;
      world.tables.Config_config().maxkeycount = -1;
      for (const char* name : {"key_max", "key_recover_second"}) {
        int value = 0;
        TableTool::Config_configModel().TryGet_Game(name, value);
      }
      return;
    case kSettings: {
      std::string path = world.files.Path("other.xml");
      (void)engine::WriteFile(path, bytes);
      // The input lies in a file beside the world's own settings and is imported from there.
      // DeleteAll then clears it away for the next input.
      world.settings.Import(path);
      PlayerPrefsEncrypt::GetLong("Currency_Key_Time");
      world.settings.DeleteAll();
      return;
    }
    case kMap:
      return ReadMap(bytes);
    case kPattern:
      return ReadPattern(bytes);
    case kReply:
      return ReadAnswer(bytes);
    case kMatch:
      return ReadMatch(bytes);
    case kCertificate:
      if (Vyx::Net::NetConfig::CTolvanSSLCertVerify().ValidateCertificate(std::string(bytes))) std::abort();  // no pins
      return;
    case kSecret:
      // Puts the raw bytes where the encrypted value of "key" would lie, then reads them as each
      // of three types. The name must be hashed in the same way as the getters do it.
      world.settings.SetText(PlayerPrefsEncrypt::GetHash("key"), bytes);
      PlayerPrefsEncrypt::GetLong("key");
      PlayerPrefsEncrypt::GetFloat("key");
      PlayerPrefsEncrypt::GetString("key");
      return;
    default:
      // All four files go first, so that the chosen one isn't mixed with those of an earlier
      // input.
      for (const char* name : kSaves) (void)engine::DeleteFile(world.utils.GetFullPath(name));
      (void)engine::WriteFile(world.utils.GetFullPath(kSaves[reader - kMain]), bytes);
      // The second round starts from what the first has left behind.
      Play();
      Play();
  }
}

// A player's own files and some tables.
void WriteSeeds(World& world, const std::string& folder) {
  // Playing first gives the save files something to hold before they are copied.
  Play();
  // The reader's number stands in the file's name for people and as the first byte for the fuzzer.
  auto write = [&](int reader, const std::string& name, const std::string& bytes) {
    (void)engine::WriteFile(folder + "/" + std::to_string(reader) + name, char(reader) + bytes);
  };
  for (int i = 0; i < 3; ++i) write(kMain + i, "save", world.utils.GetXmlFileString(kSaves[i]));
  GameProtocol::CReqItemPacket packet;
  packet.arrayEquipItems = {{"id", 0, 1010101, 1, 1}};
  std::string entry = R"({"sendcode":7,"trycount":2,"data":)" + engine::WriteJson(packet.ToJson()) + "}";
  write(kQueue, "queue", R"({"serveruserid":0,"mList":[)" + entry + R"(,{"sendcode":19,"trycount":0,"data":{}}]})");
  GameProtocol::CRespUserLoginPacket login;
  login.m_arrayEquipData = {{"id", 5, 1010101, 1, 1}, {"card", 6, 101, 1, 1}};
  login.m_arrayRestoreData.resize(5);
  login.m_arrayTimestampData = {1'600'000'000, 1'600'000'000};
  login.m_nUserRawId = 77;
  write(kReply, "login", std::string("\2\0", 2) + BuildPacket(8, login));
  write(kReply, "mails", std::string("\0\0", 2) + BuildPacket(4, GameProtocol::CRespMailList{{{}, {}}}));
  write(kReply, "items",
        std::string("\1\0", 2) + BuildPacket(7, GameProtocol::CRespItemPacket{{}, {{"a", 1, 1010101, 1, 1}}}));
  write(kCertificate, "certificate", test::LocalServer::Certificate());
  write(kConfig, "config", R"({"key_max": 30, "key_recover_second": 7.5})");
  // The seed is taken from the file and not from memory, so the settings are flushed before it is
  // read.
  std::string settings;
  (void)world.settings.Flush();
  (void)engine::ReadFile(world.settings.Path(), settings);
  write(kSettings, "settings", settings);
  // Stored in the usual way and then fetched raw, so the seed is just what kSecret puts back under
  // the same hash.
  PlayerPrefsEncrypt::SetLong("key", 1234567890123);
  write(kSecret, "secret", world.settings.GetText(PlayerPrefsEncrypt::GetHash("key")));
  write(kMap, "map",
        "<map width=\"3\" height=\"2\"><layer name=\"a\"><data>\n1002,0,1007\n1012,0,0\n</data></layer></map>");
  write(kPattern, "weapon",
        "<weapon name='a' follow='1'><repeat times='3' wait='0.1'><shots angles='1|2'/></repeat></weapon>");
  write(kMatch, "match", R"({"nickname":"Ada","userid":"17","msgtype":10,"argint":-5,"time":0})");
  for (size_t i = 0; i < LocalModelManager::Entries().size(); ++i) {
    std::string bytes = world.content.builtIn(LocalModelManager::Entries()[i].file).value_or("");
    // Larger tables are left out. The number in front is the byte by which ReadTable finds the
    // table again.
    if (bytes.size() < 20'000) write(kTable, std::to_string(i), char(i) + bytes);
  }
}

// Made on the first call. A global would be made before LLVMFuzzerInitialize could set TMPDIR.
World& TheWorld() {
  static World world;
  return world;
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
  setenv("TMPDIR", "/dev/shm", 1);  // thousands of files a second
  engine::SetLogOutput(false);
  if (*count == 3 && std::string((*arguments)[1]) == "--seeds") {
    WriteSeeds(TheWorld(), (*arguments)[2]);
    std::exit(0);
  }
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  World& world = TheWorld();
  // The same seed for each input, so that an input which fails can be repeated with the same
  // random numbers.
  world.random.Seed(1);
  if (size) Read(world, Reader(data[0] % kReaders), {reinterpret_cast<const char*>(data) + 1, size - 1});
  return 0;
}

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t most);

// Half of the time other values where some stand in a JSON: blind changes seldom leave the text readable.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t most, unsigned seed) {
  // Seeded with what the fuzzer gives, so the same seed makes the same changes.
  engine::Generator chance(seed);
  int reader = size ? data[0] % kReaders : 0;
  // The upper bound isn't included, so the chance is 0 or 1. An empty input counts as kTable and
  // goes to the usual changes.
  if (reader < kMain || reader > kConfig || chance.Int(0, 2)) return LLVMFuzzerMutate(data, size, most);
  std::string text(reinterpret_cast<char*>(data), size);
  const char* values[] = {"null",
                          "-1",
                          "0",
                          "2147483647",
                          "-2147483648",
                          "9223372036854775807",
                          "-9223372036854775808",
                          "1e308",
                          "\"x\"",
                          "[]",
                          "{}",
                          "true",
                          "1001",
                          "1020101",
                          "4294967295"};
  for (int change = chance.Int(1, 30); change > 0; --change) {
    // From a random place it takes the next colon and replaces what stands before the following
    // comma or brace: {"a":5,"b":6} may become {"a":null,"b":6}. Without such a colon or end
    // nothing changes. The first byte stays, as only text after a colon is replaced, and so the
    // input keeps its reader.
    size_t at = text.find(':', size_t(chance.Int(0, int(text.size()))));
    size_t end = at == text.npos ? at : text.find_first_of(",}", at);
    if (end != text.npos) text.replace(at + 1, end - at - 1, values[chance.Int(0, int(std::size(values)))]);
  }
  // A text that has outgrown the buffer is dropped, and the input stays as it was.
  if (text.size() > most) return size;
  std::copy(text.begin(), text.end(), data);
  return text.size();
}
