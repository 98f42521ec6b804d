// Whatever publishers and advertising networks may send: the game hears it and goes on. The first byte of the input
// chooses who hears it.
#include "ads/ad_video_callback.h"
#include "ads/ads_request_helper.h"
#include "ads/local_ads.h"
#include "ads/mediation.h"
#include "ads/module/ad_pools.h"
#include "core/lzma.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "sdk/config_file.h"
#include "sdk/item_store.h"
#include "sdk/local_publisher.h"
#include "sdk/pack_file.h"
#include "sdk/play_game_user.h"
#include "sdk/player_utils.h"
#include "sdk/push.h"
#include "sdk/qsdk_android.h"
#include "sdk/qtessmar.h"
#include "sdk/rank.h"
#include "sdk/res_model.h"
#include "sdk/scramble.h"
#include "sdk/zyqsdk_link.h"

namespace {

struct Method {
  const char *object, *name;
};
// These 18 places answer to the first bytes 0 to 17; the functions in kReaders follow from 18 on.
// Adding or moving an entry gives stored inputs another receiver.
constexpr Method kMethods[] = {
    {"JavaCallback11", "onGotCDKey"},
    {"JavaCallback11", "reduceUserItems"},
    {"JavaCallback11", "onGotPackListData"},
    {"JavaCallback11", "onMailCountChanged"},
    {"JavaCallback11", "commonMethod"},
    {"__dynamic_event__", "onLoadSuccess"},
    {"__dynamic_event__", "onLoadFail"},
    {"__dynamic_event__", "onStartShow"},
    {"__dynamic_event__", "onPlaySuccess"},
    {"__dynamic_event__", "onPlayFail"},
    {"__dynamic_event__", "onClose"},
    {"Services", "giveUserReward"},
    {"Services", "reduceUserItems"},
    {"Services", "onGotPackageListData"},
    {"Services", "OnUIDChanged"},
    {"Services", "CertificatioinCallback"},
    {"Services", "LeShiLoginStatus"},
    {"Services", "handleResult"},
};

// One world serves all inputs of the process, so what a reader changes outside its own variables
// is still there for the next input. That is why some readers below clear or reset things at their
// end.
struct World {
  World() {
    auto& publisher = engine::Object::Make("Services").Add<QTessmar>();
    publisher.appId = 100100;  // its own side answers
    publisher.RegisterSDKInf(std::make_unique<QSDKInf>());
    // An empty std::function would throw when called; this one does nothing.
    publisher.GetObject().Add<AdVedioCallBack>().callbackFunction = [] {};
    engine.Frame();
    AdsRequestHelper::Init();
    for (int i = 0; i < 5; ++i) engine.Frame();
  }
  // Members are made before the constructor's body runs, so the engine is there for the object
  // made in it. Being first, it is also destroyed last.
  engine::Engine engine{{PACKED_CONTENT, {}}};
  // Both kinds of advertisement end at once, and as a success.
  LocalAds ads{[](AdEnded ended) { ended(true); }};
  LocalMediation mediation{[](AdEnded ended) { ended(true); }};
};

// Each of its advertisements comes and goes.
void ReadConfig(std::string_view text) {
  // Text that isn't JSON goes on as an empty Json, so the pools are started in that case too.
  QAdModule::AdPools pools;
  (void)ReadAdConfig(engine::ParseJson(text).value_or(engine::Json()), pools);
  pools.Start();
  for (auto& [type, pool] : pools.pools) {
    for (auto& unit : pool.units) {
      // The unit's description is written and parsed again, so the event takes the same way as one
      // that arrives as text.
      auto event = QAdModule::EventData::Parse(WriteJson(unit->Description()));
      // Each unit first fails and then succeeds, with loading, playing and closing in that order
      // both times.
      for (bool good : {false, true}) pools.Loaded(good, event), pools.Played(good, 1, event), pools.Closed(event);
    }
    pools.CanPlayToday(1, type);
  }
}

// Answers at once whoever waits under the name that stands at that place of the call.
auto AnswerWith(std::string_view text, size_t place) {
  // The text is copied into the function, as the view might not live as long as the function does.
  return [text = std::string(text), place](engine::BridgeArguments given) {
    // The answer is given inside the call, so the caller hears it before its own request has
    // returned.
    auto* waits = engine::Scene::Get().Find(engine::ArgumentAt<std::string>(given, place));
    waits->Get<OnStringResult>()->OnResult(text);
    return engine::BridgeValue();
  };
}

// An archive as it is downloaded, or what it unpacks to.
void ReadPack(std::string_view bytes) {
  std::string path = engine::Files::Get().Path("packed/pack");
  // In an LZMA header the dictionary's size fills the bytes 1 to 4, lowest first. A zero in byte 4
  // therefore means less than 16 MiB.
  bool small = bytes.size() > 4 && !bytes[4];  // the dictionary that it asks for: a large one takes a fifth of a second
  // Bytes that don't unpack are used as they are. So the pack reader is reached by plain text too,
  // without the need to hit on a valid archive.
  std::string unpacked = (small ? core::UnpackLzma(bytes, 1 << 20) : std::nullopt).value_or(std::string(bytes));
  bool validate;
  // Both calls give something true when they fail, so the pack is read only after both have
  // worked.
  if (!engine::MakeFolders(engine::Files::Get().Path("packed")) && !engine::WriteFile(path, unpacked)) {
    QUtil::unZipFile(path, validate);
  }
}

// A downloaded list of items, and what is stored of one.
void ReadItems(std::string_view text) {
  std::string path = QFileUtil::PathOf("items");
  if (engine::MakeFolders(path.substr(0, path.rfind('/'))) || engine::WriteFile(path, text)) return;
  QItemManager items;
  items.LoadConfig();
  for (auto& [id, item] : items.getItems()) {
    // The same input serves twice: as the downloaded list and as the stored value of each item in
    // it. The key is scrambled, while the value is the raw input.
    engine::Settings::Get().SetText(sdk::Encode(QPlayerUtils::GetKey("itemNum" + std::to_string(id))), text);
    QItem(item).Init();
    // Seven are used after five were added, so more is taken than was just given.
    items.AddItem(id, 5), items.UseItem(id, 7), items.UpgradeItemTo(id, 3);
  }
  items.GetItemDataString();
  // Without this the next input would meet the values stored here.
  engine::Settings::Get().DeleteAll();
}

// One answer to a gift code from either publisher, whatever is sent.
void ReadGift(std::string_view text) {
  // The first publisher's call says nothing by itself; its answer follows as a message to
  // "Services". The second one is answered inside the call, through the receiver named by argument
  // 1.
  auto nothing = [](engine::BridgeArguments) { return engine::BridgeValue(); };
  engine::OutsideClass own(std::string(QSDK::kSdkApi), {{"getCDKeyT", nothing}});
  engine::OutsideClass account(LocalPublisher::kClass, {{"getCDKeyWithCallback", AnswerWith(text, 1)}});
  engine::Device::Get().reachability = [] { return engine::Reachability::Local; };
  int answers = 0;
  QTessmar::Instance()->GetCDKeyDataAndDealByGame("", [&](bool, const auto&) { ++answers; });
  engine::Scene::Get().Message("Services", "OnGotCDKeyData", std::string(text));
  ZYQSDK::getCDKey("", [&](const std::string&, const auto&) { ++answers; });
  // Each of the two requests is to be answered once, even when the text is nonsense. Any other sum
  // aborts, which the fuzzer takes for a crash and keeps the input.
  if (answers != 2) std::abort();
}

// What the first publisher's side knows of the player and the phone.
void ReadAnswers(std::string_view text) {
  auto say = [text = std::string(text)](engine::BridgeArguments) { return engine::BridgeValue(text); };
  // These classes are local, so they are gone when the function returns. Only the first character
  // goes to doInit, and an empty text gives an empty answer.
  engine::OutsideClass own(std::string(QSDK::kSdkApi), {{"getPhoneScreenInfo", say},
                                                        {"getAccount", say},
                                                        {"doInit", AnswerWith(text.substr(0, 1), 1)},
                                                        {"checkInvalidContentT", AnswerWith(text, 1)}});
  engine::OutsideClass accounts("com.tessm.gamecenter.sdk.acc.AccInterface",
                                {{"doGameServerLogin", AnswerWith(text, 2)}});
  QTessmar::Instance()->getPhoneScreenInfo();
  QTessmar::Instance()->doGameServerLogin("", "", [](const auto&) {});
  QSDK::ITess& tess = QSDKControl::getTess();
  tess.doInit(0, [](const auto&) {});
  tess.checkInvalidWord("", [](bool) {});
  QTessmar::Instance()->UpdateNickName("", "", [](bool, const std::string&) {});
  // The message has to come after the request above, so that somebody is waiting for it. The same
  // holds for the shared receiver below.
  engine::Scene::Get().Message("Services", "IsNameOK", std::string(text));
  ZYQSDK::updateUserInfo("", "", [](bool, const std::string&) {});
  engine::Scene::Get().Message(OnStringResult::kShared, OnStringResult::kMethod, std::string(text));
}

// Settings from afar, and what the game makes of them.
void ReadRemoteSettings(std::string_view text) {
  QTessmar::Instance()->onGotPackageListData(std::string(text));
  auto& told = QSDKControl::Instance().serverDynamicData;
  // Each value is asked for as a bool, an int, a float and a string, whatever it looks like.
  for (const auto& [key, value] : told) {
    QBaseData::GetServerParamB(key, true), QBaseData::GetServerParamI(key, 1);
    QBaseData::GetServerParamF(key, 1), QBaseData::GetServerParamS(key, "");
  }
  // The dictionary belongs to a shared instance, so the keys of this input would otherwise stay
  // for the next.
  told.clear();
}

// How the phone's push service says that a show has ended.
void ReadShowResult(std::string_view text) {
  int answers = 0;
  for (const char* message : {"OnSuccess", "OnCD", "OnZYQWallReward"}) {
    auto answer = [&](engine::BridgeArguments given) {
      std::string receiver = engine::ArgumentAt<std::string>(given, 1);
      // The phone reports twice, and before the show's call has returned. Still only one answer
      // may reach the game: three kinds of message make 3 answers, where counting the repetition
      // would make 6.
      for (int i = 0; i < 2; ++i) engine::Scene::Get().Message(receiver, message, std::string(text));
      return engine::BridgeValue(true);
    };
    engine::OutsideClass phone("com.solvane.gp.sdks.ad.AdSDKApi", {{"ShowWithCallbackName", answer}});
    ZYQSDKPUSH::ShowAdAndVideo(-1, [&](bool, PushType, AdPlayResultCode, int) { ++answers; });
  }
  if (answers != 3) std::abort();
}

// Place n here is chosen by the first byte 18 + n, so byte 20 means ReadItems. The seeds are
// numbered in the same way.
constexpr void (*kReaders[])(std::string_view text) = {
    ReadConfig,
    ReadPack,
    ReadItems,
    ReadGift,
    ReadAnswers,
    ReadRemoteSettings,
    ReadShowResult,
    [](std::string_view text) { ZYQSDKPUSH::Parse(text); },
    [](std::string_view text) {
      auto& videos = AdsRequestHelper::getRewardedAdapter();
      videos.UpdateConfig(text);
      videos.Show();
    },
    [](std::string_view text) {
      for (const QRankUser& user : QRank::Parse(text).rankUsers) user.LogShow();
    },
    [](std::string_view text) { (void)QResModel::parse(text), (void)PlayGameUserInfo::Parse(text); },
    [](std::string_view text) {
      // The flag is global: it is set back below, or the later inputs would also run as if in the
      // editor.
      sdk::inEditor = true;
      engine::OutsideClass editor("QSDK_Account",
                                  {{"doGameLogin", AnswerWith(text, 0)}, {"doGameServerLogin", AnswerWith(text, 2)}});
      QSDK::Account::AccountAPI::doGameLogin([](int, const std::string&, const auto&) {});
      QSDK::Account::AccountAPI::doGameServerLogin("", "", [](int, const std::string&, const auto&) {});
      sdk::inEditor = false;
    },
    [](std::string_view text) {
      // Any text must survive being encoded and decoded. Decoding the raw input may give anything,
      // as long as it returns.
      if (sdk::Decode(sdk::Encode(text)) != text) std::abort();
      (void)sdk::Decode(text);
    },
};

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
  setenv("TMPDIR", "/dev/shm", 1);  // thousands of files a second
  engine::SetLogOutput(false);
  // In a normal run the world isn't made here but with the first input.
  if (*count != 3 || std::string((*arguments)[1]) != "--seeds") return 0;
  std::string pack = "51--------------\n2\n1|||a\n2|||b\n0123456789876543210\nabc";
  const std::string seeds[] = {
      R"({"status":1,"data":["1_50001_500","3_-1_0"],"param":{"a":1,"b":{"c":"2"}},"method":"m"})",
      "5002_30",
      R"({"status":1001,"msg":"no: 42","data":{"map":{"a":1},"servers":[{"id":3}],"last_login_server":{"id":1}}})",
      R"({"old":{"uid":"1","changed":1,"archive":{}},"new":{"uid":2}})",
      R"({"revert":{"channel":"Local","unit":"film","type":1,"pool":1},"code":3,"msg":"no fill"})",
      R"([{"id":12,"title":"Game","screen":1}])",
      "M20,M",
      "1_30.5",
      R"({"status":1,"data":{"time":90061,"myrank":{"score":5,"rank":1},"rank":[{"uid":1,"rank":"2"}]}})",
      pack,
      core::PackLzma(pack).value_or(""),
      sdk::Encode("25"),
      R"([{"id":1,"name":"Key","tag":"a"}])",
      R"({"status":0,"width":720,"height":1280,"density":2.5,"densityDpi":400,"uid":"7","archive":{"time":"x"}})",
      R"({"status":1,"coverParam":[{"position":1,"rate":100,"limit":2}],"data":[{"pool_type":1,"retryTimes":3,"batchSize":3,"ad_detail":["Local|a|none|film|1|999|1"]}]})"};
  int number = 0;
  // Each seed goes to each receiver, whether it suits it or not: 15 seeds for 31 receivers make
  // 465 files, named by their number. The first byte is the receiver's place.
  for (const std::string& seed : seeds) {
    for (size_t reader = 0; reader < std::size(kMethods) + std::size(kReaders); ++reader) {
      (void)engine::WriteFile(std::string((*arguments)[2]) + "/" + std::to_string(number++), char(reader) + seed);
    }
  }
  std::exit(0);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static World world;
  if (!size) return 0;
  std::string text(reinterpret_cast<const char*>(data) + 1, size - 1);
  // The remainder makes every byte valid: 40 % 31 is 9, which is onPlayFail.
  size_t reader = data[0] % (std::size(kMethods) + std::size(kReaders));
  if (reader < std::size(kMethods)) {
    engine::Bridge::Send(kMethods[reader].object, kMethods[reader].name, std::move(text));
  } else {
    kReaders[reader - std::size(kMethods)](text);
  }
  // These frames also let the consequences fall to the input that caused them and not to the next
  // one.
  for (int i = 0; i < 6; ++i) world.engine.Frame();  // what a show leads to comes one a frame
  return 0;
}
