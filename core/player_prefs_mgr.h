// Counters that live in memory and reach the enciphered settings only when somebody flushes them.
#pragma once

#include <string>

#include "core/player_prefs.h"
#include "core/singletons.h"

class PlayerPrefsMgr : public CInstance<PlayerPrefsMgr> {
 public:
  class PrefDataInt {
   public:
    explicit PrefDataInt(const char* name)
        : value(PlayerPrefsEncrypt::GetInt(std::string("PlayerPrefsMgr_") + name)),
          key_(std::string("PlayerPrefsMgr_") + name) {}
    int value;
    void flush() { PlayerPrefsEncrypt::SetInt(key_, value); }

   private:
    std::string key_;
  };

  PrefDataInt gametime{"gametime"};  // seconds played
  PrefDataInt apptime{"apptime"};
};
