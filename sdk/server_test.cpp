/*
 * Posts a form to the publisher's server from the editor and hands the body of the reply to the
 * caller when the call is done.
 */
#include "sdk/server_test.h"

#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/routine.h"
#include "sdk/qtessmar.h"

QServerTest* QServerTest::Instance() {
  QServerTest* here = Single::Instance();
  if (!here && sdk::inEditor) {
    engine::Log(engine::LogKind::Error,
                "你可以在场景中挂载QServerTest脚本，用来在PC上测试服务器的一些访问请求,手机无效");
  }
  return here;
}

void QServerTest::getFromServer(std::string_view url, const engine::HttpFields& datas, sdk::Answer callback) {
  // Outside the editor nothing is sent, and `callback` is not called either.
  if (!sdk::inEditor || !callback) return;
  auto* publisher = QTessmar::Instance();
  engine::HttpFields form = {{"channel_id", QTessmar::getChannelID()},
                             {"app_id", engine::ToText(publisher ? publisher->appId : 0)},
                             {"guid", QTessmar::UID()},
                             {"version", version},
                             {"unlock", "1"}};
  // These are added behind the five fields above, so a name used in both is there twice and not
  // replaced.
  form.insert(form.end(), datas.begin(), datas.end());
  auto call = std::make_shared<engine::HttpCall>(
      engine::Http::Get().Send(engine::HttpRequest::PostForm(address + std::string(url), form)));
  // Both steps hold the call, which has to outlive this function.
  engine::Routine::Start(*this).Until([call] { return call->Done(); }).Call([call, callback] {
    callback(call->Body());
  });
}
