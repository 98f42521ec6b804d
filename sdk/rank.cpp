/*
 * Keeps the player's best score and distance, for the day and for all time, and exchanges scores
 * and the ranking with the publisher. The values live in QPlayerUtils: the day's as encoded text,
 * the lasting ones as floats under a key of their own. Initialize has to run before the day's
 * bests are read, or those of an earlier day would still count.
 */
#include "sdk/rank.h"

#include "core/game_time.h"
#include "core/local_date.h"
#include "core/text.h"
#include "engine/log.h"
#include "sdk/opt_json.h"
#include "sdk/player_utils.h"
#include "sdk/qlog.h"
#include "sdk/qtessmar.h"
#include "sdk/scramble.h"

using engine::Json, engine::Log, engine::LogKind;
using namespace Vyx::Util::Utils;

void QRankUser::LogShow() const {
  QLog::d(GetString("nickName:", nickName, " userId:", userId, " rank:", rank, " score:", score));
}

namespace QRank {
namespace {

constexpr const char *kDay = "highestScoreDay", *kScore = "highestScore", *kDistance = "highestDistance";

int Today() { return int(unsigned(core::LocalDate().day())); }

// A stored text that gives no number counts as 0, so the first positive result is a record.
int Best(const char* key) { return engine::ParseNumber(sdk::Decode(QPlayerUtils::GetString(key)), 0); }
void SetBest(const char* key, int value) { QPlayerUtils::Save(key, sdk::Encode(engine::ToText(value))); }
std::string Ever(const char* key) { return std::string(key) + "_keep"; }

bool SaveBest(const char* key, std::string_view name, int value) {
  int best = Best(key);
  Log(LogKind::Info, GetString("Save", name, ": ", key, ":", best, " new ", name, ":", value));
  // Comes before the return below, so the lasting best is judged on its own. With a day's best of
  // 50 and a lasting one of 900, a 70 replaces only the 50.
  if (float(value) > QPlayerUtils::GetFloat(Ever(key))) QPlayerUtils::Save(Ever(key), float(value));
  // Equalling the best is no record.
  if (value <= best) return false;
  Log(LogKind::Info, GetString("New Record:", value));
  QPlayerUtils::Save(kDay, Today());
  SetBest(key, value);
  return true;
}

}  // namespace

void Initialize() {
  // On a new day only the day's bests go back to 0; the "_keep" values stay.
  if (QPlayerUtils::GetInt(kDay) == Today()) return;
  QPlayerUtils::Save(kDay, Today());
  SetBest(kScore, 0);
  SetBest(kDistance, 0);
}

int highestScore() { return Best(kScore); }
int highestDistance() { return Best(kDistance); }
float MaxScore() { return QPlayerUtils::GetFloat(Ever(kScore)); }
float MaxDistance() { return QPlayerUtils::GetFloat(Ever(kDistance)); }
bool SaveScore(int score) { return SaveBest(kScore, "Score", score); }
bool SaveDistance(int dis) { return SaveBest(kDistance, "Distance", dis); }

void submitRankScore(int score) {
  auto* publisher = QTessmar::Instance();
  if (!publisher || !publisher->IsHaveInternet()) return;
  int64_t now = GetLocalTime();
  // The remainder by 86400 is the time of day in seconds: 90061 gives 3661.
  publisher->Call(
      "submitRankScore",
      {WriteJson(Json::Object{{"score", score},
                              {"startTime", "0"},
                              {"nickname", QTessmar::NickName()},
                              {"distance", GetString(NormalizeTimpstamp0(now), " ", GetSecond3String(now % 86400))}})});
}

void HandlePlayerScoreOnGameOver(int score) {
  Log(LogKind::Info, GetString("uploadScore:highestScore:", highestScore(), " score:", score));
  // The score is sent whether or not it was a record.
  SaveScore(score);
  submitRankScore(score);
}

std::string GetTimeFormatStr(int time) {
  // Days appear only from 86400 seconds on, and left-over seconds are dropped: 93784 gives 1天2时3分.
  std::string days = time >= 86400 ? GetString(time / 86400, "天") : "";
  return GetString(days, time % 86400 / 3600, "时", time % 3600 / 60, "分");
}

QRankData Parse(std::string_view answer) {
  QRankData read;
  Json json = sdk::ParseObject(answer);
  const Json& data = json["data"];
  if (sdk::optString(json, "status") != "1" || !data.IsObject()) {
    if (!json.IsObject()) Log(LogKind::Info, "allRankJson error.");
    return read;
  }
  if (auto time = engine::ParseNumber<int>(sdk::optString(data, "time"))) read.overTime = GetTimeFormatStr(*time);
  // Filled even when the answer has no count, so GetGameRank can take an empty userCount as the
  // mark of an unusable answer.
  read.userCount = sdk::optString(data, "count", "100000+");
  read.imageUrl = sdk::optString(data, "images");
  if (const Json& own = data["myrank"]; own.IsObject()) {
    read.mSelf = {"我", "", sdk::optString(own, "score"), sdk::optInt(own, "rank"), true};
  }
  for (const Json& user : data["rank"].Items()) {
    read.rankUsers.push_back({sdk::optString(user, "nickname"), sdk::optString(user, "uid"),
                              sdk::optString(user, "score"), sdk::optInt(user, "rank"), false});
  }
  return read;
}

// The callback is not called without a publisher object, without a network or on an empty answer.
void GetGameRank(std::function<void(const QRankData&)> callBack) {
  auto* publisher = QTessmar::Instance();
  if (!publisher) return;
  if (!publisher->IsHaveInternet()) {
    if (publisher->mInf()) publisher->mInf()->ShowAlertTip("网络异常");
    return;
  }
  publisher->Call("GetGameRank", {}, [callBack = std::move(callBack)](const std::string& answer) {
    if (answer.empty()) return;
    QRankData read = Parse(answer);
    // Who is not on the list yet is put there with today's best.
    if (!read.userCount.empty() && !read.mSelf.mySelf) HandlePlayerScoreOnGameOver(highestScore());
    // What is passed on was read before the score was sent, so a player just added is still
    // missing from it.
    if (callBack) callBack(read);
  });
}

}  // namespace QRank
