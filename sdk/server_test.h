// Asks the first publisher's server from the makers' editor, where there is no phone that could. Does nothing
// elsewhere.
#pragma once

#include <string>
#include <string_view>

#include "core/single.h"
#include "engine/http.h"
#include "sdk/receiver.h"

class QServerTest : public core::Single<QServerTest> {
 public:
  static QServerTest* Instance();  // optional in the start scene

  std::string address;  // of the publisher's server; what is asked for comes behind it
  std::string version = "1";

  // `callback` hears the reply, "" when there is none.
  void getFromServer(std::string_view url, const engine::HttpFields& datas, sdk::Answer callback);

  void Fields(engine::Fields& f) { f(FIELDS(address, version)); }
};
