/*
 * Passes sign-in and page logs on to SdkManager and PayAndAdUtils, cutting their answers down to
 * what the lower rooms' interfaces accept.
 */
#include "sdk/answers.h"

#include "sdk/pay_and_ad_utils.h"
#include "sdk/sdk_manager.h"

void SdkAnswers::Login(std::function<void()> done) {
  // The login data is dropped here: whoever needs the id and name asks through TryLogin.
  SdkManager::Login([done = std::move(done)](const SdkManager::LoginData&) { done(); });
}

void SdkAnswers::TryLogin(std::function<void(std::string_view id, std::string_view name)> done) {
  SdkManager::TryLogin([done = std::move(done)](LocalSave::LoginType, const SdkManager::LoginData& data) {
    done(data.userid, data.username);
  });
}

void SdkAnswers::doSendPageLog(int isPage, std::string_view from, std::string_view to, std::string_view mark) {
  SDKTool::PayAndAdUtils::doSendPageLog(isPage, from, to, mark);
}
