// Waiting for what an outside service has to say later: it is told the name of an object, and calls that object's
// methods with one text each.
//
//   auto& receiver = OnStringResult::Wait("getMailList_Callback_", [](const std::string& mails) { … });
//   Bridge::Get().Call("com.maker.Mail", "getAllMailListT", {std::string(receiver.Name())});
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/object.h"

namespace sdk {

using Answer = std::function<void(const std::string& text)>;

// A new object for one answer. Its name begins with the tag, and no other object has it.
engine::Object& MakeReceiver(std::string_view tag);

}  // namespace sdk

// Hears "OnResult" once and goes.
class OnStringResult : public engine::Component {
 public:
  static constexpr const char* kMethod = "OnResult";
  static constexpr const char* kShared = "SDKLinkUI";  // an object that stays and hears more than one answer

  static OnStringResult& Wait(std::string_view tag, sdk::Answer callback);  // on an object of its own
  // On the shared object, which the other side knows anyhow: it is told only the method.
  static OnStringResult& WaitOnShared(sdk::Answer callback);

  sdk::Answer callback;
  bool autoDestroy = true;

  void OnResult(const std::string& text);
  void Forget();  // the answer is not wanted any more
  void Fields(engine::Fields& f) { f.Method(kMethod, &OnStringResult::OnResult); }
};
using QSDK_StringCallback = OnStringResult;
