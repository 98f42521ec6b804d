#include "sdk/qtessmar.h"

void QTessmar::GetCDKeyDataAndDealByGame(std::string_view, CDKeyResult callback) { callback(false, {}); }
