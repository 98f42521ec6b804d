#include "sdk/local_publisher.h"

#include "engine/device.h"
#include "engine/files.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/threads.h"
#include "save/extra.h"

using namespace engine;

namespace {

constexpr size_t kLongestList = 1 << 20;

// What a code brings; null when there is no such code.
Json Gift(const std::string& code) {
  std::string path = Files::Get().Path(LocalPublisher::kGiftCodes), text, fault;
  if (!FileExists(path)) return {};
  if (auto error = ReadFile(path, text, kLongestList)) fault = error.message();
  auto codes = fault.empty() ? ParseJson(text, &fault) : std::nullopt;
  if (!codes) Log(LogKind::Warning, path + " cannot be read: " + fault);
  return codes ? (*codes)[code] : Json();
}

// Once for each account. The mark lies beside what the code brings, so that the disk has both or neither; that of older
// saves is a setting.
std::string Redeem(const std::string& code) {
  LocalSave::LocalSaveExtra& marks = LocalSave::SaveExtra();
  bool used = marks.giftcodes.contains(code) || Settings::Get().Has("gift_code_used_" + code);
  Json gift = used ? Json() : Gift(code);
  if (!gift.IsList()) return R"({"status":0,"msg":"no such code"})";
  marks.giftcodes.insert(code);
  marks.Refresh();
  return WriteJson(Json::Object{{"status", 1}, {"msg", ""}, {"data", gift}});
}

BridgeValue ExitGame(BridgeArguments) {
  Device::Get().Quit();
  return {};
}

// The code, and the object that waits for the answer. A code is used up in the moment in which its answer is heard:
// whoever leaves before that can type it again.
BridgeValue GetCDKeyWithCallback(BridgeArguments arguments) {
  MainQueue::Get().Post([code = ArgumentAt<std::string>(arguments, 0), to = ArgumentAt<std::string>(arguments, 1)] {
    if (Scene::Get().Find(to)) Scene::Get().Message(to, "OnResult", Redeem(code));
  });
  return {};
}

}  // namespace

LocalPublisher::LocalPublisher()
    : service_(kClass, {{"exitGame", ExitGame}, {"getCDKeyWithCallback", GetCDKeyWithCallback}}) {}
