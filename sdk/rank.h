// The player's best results, of today and ever, and the list of the best players that the first publisher keeps.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct QRankUser {
  std::string nickName = "--", userId, score = "0";
  int rank = 0;
  bool mySelf = false;
  void LogShow() const;
};
struct QRankData {
  std::string overTime, userCount, imageUrl;
  QRankUser mSelf;
  std::vector<QRankUser> rankUsers;
};

namespace QRank {

void Initialize();  // a new day begins without a best

int highestScore();  // today
int highestDistance();
float MaxScore();  // ever
float MaxDistance();

// True for a new best of today.
bool SaveScore(int score);
bool SaveDistance(int dis);
void submitRankScore(int score);              // for the publisher's list
void HandlePlayerScoreOnGameOver(int score);  // both

// `callBack` hears it once, unless nobody answers.
void GetGameRank(std::function<void(const QRankData&)> callBack);
QRankData Parse(std::string_view answer);
std::string GetTimeFormatStr(int time);  // of seconds: "1天2时3分"

}  // namespace QRank
