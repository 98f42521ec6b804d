#include "sdk/zyqsdk.h"

#include "ads/ad_film.h"
#include "core/text.h"
#include "engine/bridge.h"
#include "engine/log.h"
#include "sdk/local_publisher.h"

namespace ZYQSDK {

// The game's own film stands at every position.
void ShowAdAndVideo(int position, ShowResult resultCB) {
  ShowAdFilm([type = position < 0 ? PushType::Video : PushType::AD, resultCB = std::move(resultCB)](bool seen) {
    if (resultCB) resultCB(seen, type, seen ? AdPlayResultCode::成功 : AdPlayResultCode::未知, 0);
  });
}

void SendStreamEvent(std::string_view eventName, std::string_view param, bool newUserEvent) {
  engine::Log(engine::LogKind::Error,
              Vyx::Util::Utils::FormatString("SendStreamEvent:{0}, {1}, {2}", eventName, param, newUserEvent));
}

void ExitGame() { engine::Bridge::Get().Call(LocalPublisher::kClass, "exitGame"); }

}  // namespace ZYQSDK
