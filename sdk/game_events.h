// What the second publisher likes to know of any game, in its own words: a count, mostly an event for the social
// network too, and a note on the screens of testers. This game tells it by page logs instead (sdk/pay_and_ad_utils.h).
#pragma once

#include <string_view>

namespace GameEvents {

// Once in the life of an installation.
void sendEnterMainPage();
void sendEnterLevelPage();
void sendEnterRolePage();

void sendStartTutorial();
void sendEndTutorial();
void sendGameStart(int level);
void sendGameResult(int level, bool result);
void sendLevelUp(std::string_view character, int64_t level);
void sendSpendVirtualCurrency(std::string_view itemName, std::string_view virtualCurrencyName, double value);
void sendEarnVirtualCurrency(std::string_view virtualCurrencyName, double value);

}  // namespace GameEvents
