/*
 * Checks preferences kept enciphered in a settings file under the hash of their name. The form of
 * both is pinned, since entries already saved must stay readable. Text that cannot be deciphered
 * gives the caller's fallback and one report, while a value of the wrong type gives 0 and no
 * report.
 */
#include "core/player_prefs.h"

#include "core/error_reports.h"
#include "core/password.h"
#include "engine/files.h"

namespace {

namespace Prefs = PlayerPrefsEncrypt;

struct PlayerPrefs : testing::Test {
  engine::Files files{""};
  engine::Settings settings{files.Path("settings.xml")};
  core::CaughtReports reports;
};

TEST_F(PlayerPrefs, KeepTheirFormAndTheirRulesForOddEntries) {
  Prefs::SetLong("Currency_Key_Time", 637506720000000000);
  EXPECT_EQ(Prefs::GetHash("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Prefs::GetLong("Currency_Key_Time"), 637506720000000000);
  EXPECT_EQ(Prefs::GetInt("Currency_Key_Time", 5), 0) << "no int: 0, not the fallback";
  EXPECT_EQ(Prefs::GetInt("missing", 5), 5);
  Prefs::SetString("text", "金 sixteen bytes!");
  EXPECT_EQ(Prefs::GetString("text"), "金 sixteen bytes!");
  Prefs::SetString("empty", "");
  EXPECT_EQ(settings.GetText(Prefs::GetHash("empty"), "?"), "");
  EXPECT_EQ(Prefs::GetString("empty", "?"), "");
  Prefs::SetBool("bool", true);
  Prefs::SetFloat("float", 0.1f);
  EXPECT_TRUE(Prefs::GetBool("bool"));
  EXPECT_EQ(Prefs::GetFloat("float"), 0.1f);
  EXPECT_TRUE(reports.Take().empty());
}

TEST_F(PlayerPrefs, WhatDoesNotDecipherCountsAsMissingAndIsReported) {
  // These fail at different stages: the first is not Base64, the second is too short for a block,
  // and the third is a whole block that does not decipher properly.
  for (auto bytes : {"not Base64", "AAAA", "AAAAAAAAAAAAAAAAAAAAAA=="}) {
    settings.SetText(Prefs::GetHash("gametime"), bytes);
    EXPECT_EQ(Prefs::GetInt("gametime", 7), 7) << bytes;
    EXPECT_EQ(reports.Take().size(), 1u) << bytes;
  }
}

TEST_F(PlayerPrefs, AChangedKeyStillReadsOlderEntriesAndOutlivesDeleteAll) {
  Prefs::SetInt("old", 1);
  // Entries written from here on use the new key, while the one above still needs the earlier key
  // to be tried.
  settings.SetText(core::kSettingsKey.setting, "another key of thirty-two bytes!");
  Prefs::SetInt("new", 2);
  EXPECT_EQ(Prefs::GetInt("old"), 1);
  EXPECT_EQ(Prefs::GetInt("new"), 2);
  Prefs::DeleteAll();
  EXPECT_FALSE(Prefs::HasKey("old"));
  // The key lies in the same settings as the entries, so DeleteAll has to spare it.
  EXPECT_EQ(core::kSettingsKey.Current(), "another key of thirty-two bytes!");
  EXPECT_TRUE(reports.Take().empty());
}

}  // namespace
