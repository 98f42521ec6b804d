// The player's settings kept at the first publisher, to go on playing on another phone. Only its own platform has such
// a place: elsewhere nothing answers.
#pragma once

#include "sdk/qtessmar.h"

namespace CloudArchive {

void Upload(int vipLevel, sdk::Answer callback);  // hears "" when there is nowhere to put it

// Takes over what is kept under `key`; a second file that is kept with it goes to `binFilePath`. The answer is that of
// the publisher, with what went wrong as "sdk_code". The game has to start anew afterwards.
void Download(std::string_view key, const std::string& binFilePath, QTessmar::Result callback);

}  // namespace CloudArchive
