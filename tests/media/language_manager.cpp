/*
 * Checks that texts come out in the right language, with their placeholders filled, and that what
 * does not fit is reported. The tests run on a small table in memory with one column for each
 * language. A test sets the device's language and then makes the manager anew, like a fresh start
 * of the game; a language the player chose earlier outlives that. Reports and notifications are
 * collected, so a test can also show that there were none.
 */
#include "media/language_manager.h"

#include "core/error_reports.h"
#include "core/player_prefs.h"
#include "core/screen_doors.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "media/short_number.h"
#include "tables/pack.h"
#include "tables/registry.h"

namespace {

struct Told : core::Answers<core::Screens> {
  void SendNotification(std::string_view name) override { notes.emplace_back(name); }
  std::vector<std::string> notes;
};

class LanguageTest : public ::testing::Test {
 protected:
  // The device's language is set first, because the new manager goes by it unless a choice is
  // stored. Calling this again in a test replaces the manager but leaves stored choices alone.
  void StartWith(int deviceLanguage) {
    engine::Device::Get().language = deviceLanguage;
    languages.emplace();
  }
  std::string Text(const char* id) { return languages->GetLanguageByTID(id); }
  // Taking the reports also empties the list, so each check sees only what came since the last
  // one.
  std::vector<std::string> Reports() {
    std::vector<std::string> messages;
    for (auto& report : reports.Take()) messages.push_back(report.title + ":" + report.message);
    return messages;
  }

  // The order of the members matters: the engine and the tables stand before a manager is made,
  // and the manager, declared last, is destroyed first.
  engine::Engine engine{{}};
  // number_short holds the decimal mark and then units led by their count of zeros: 6M is a
  // million, 4万 ten thousand. The two chapters have 20 and 30 rooms. Skill 7 has icon 70, and its
  // name is found under the icon's number, not its own.
  TableTool::LocalModelManager tables{
      TableTool::TablesFromCsv({{"jsonFromXlsx",
                                 "TID,CN_s,CN_t,EN,ALB,JP,RU\n"
                                 "hi,你好,妳好,Hello,قُوة 12,こんにちは,Привет\n"
                                 "number_short,.|4万|8亿,.|4萬,.|6M|9B,a,a,\",|6 млн\"\n"
                                 "twice,a,a,%s1 and %s1 of %s2,a,a,a\n"
                                 "ten,a,a,%s1 %s10,a,a,a\n"
                                 "lines,a,a,one\\ntwo,a,a,a\n"
                                 "stagelist_stage_layer,a,a,%s1-%s2,a,a,a\n"
                                 "技能名称70,a,a,Sharper,a,a,a\n"
                                 "装备特性描述5,a,a,raw\\n%s1,a,a,a\n"},
                                {"Stage_Level_chapter1", "RoomID\n{1..20}\n"},
                                {"Stage_Level_chapter2", "RoomID\n{1..30}\n"},
                                {"Skill_skill", "SkillID,SkillIcon\n7,70\n"}})};
  core::CaughtReports reports;
  Told told;
  std::optional<LanguageManager> languages;
};

// Digits are cut, not rounded: 99'950'000 is 99.9M and not 100M. One decimal is shown below 100 of
// a unit and none above, and a zero is left out, as in 7B. Russian has no unit above the million
// here, hence 1234 млн.
TEST_F(LanguageTest, LongNumbersOfAFightAreWrittenShort) {
  struct {
    int device;
    int64_t number;
    const char* text;
  } cases[] = {
      {21, 999'999, "999999"},   {21, 1'000'000, "1M"},     {21, -1'299'999, "-1.2M"},      {21, 99'950'000, "99.9M"},
      {21, 345'678'901, "345M"}, {21, 7'000'000'000, "7B"}, {21, -999'999, "-999999"},      {6, 1'234'567, "123万"},
      {6, 123'456'789, "1.2亿"}, {3, 1'234'567, "1,2 млн"}, {3, 1'234'567'890, "1234 млн"},
  };
  for (auto& [device, number, text] : cases) {
    StartWith(device);
    EXPECT_EQ(ShortNumber(number), text);
  }
}

TEST_F(LanguageTest, FollowsTheDeviceUntilThePlayerChooses) {
  struct Case {
    int device;
    const char *code, *text;
  };
  for (Case one :
       {Case{6, "CN_s", "你好"}, Case{41, "CN_t", "妳好"}, Case{21, "EN", "Hello"}, Case{22, "JP", "こんにちは"},
        Case{38, "EN", "Hello"}, Case{3, "RU", "Привет"}, Case{42, "EN", "Hello"}}) {
    StartWith(one.device);
    EXPECT_EQ(languages->GetLanguageString(), one.code) << one.device;
    EXPECT_EQ(Text("hi"), one.text) << one.device;
  }
  StartWith(6);
  EXPECT_EQ(languages->GetLanguage(), 40);
  EXPECT_FALSE(PlayerPrefsEncrypt::HasKey("LocalLanguage")) << "the device's language is not stored";

  // A code that no column has is ignored, without a notification.
  languages->ChangeLanguage("XX");
  EXPECT_TRUE(told.notes.empty());
  languages->ChangeLanguage("RU");
  EXPECT_EQ(told.notes, std::vector<std::string>{"PUB_LANGUAGE_UPDATE"});
  // This device alone would give English, as the other tests show; the stored choice wins.
  StartWith(10);
  EXPECT_EQ(languages->GetLanguage(), 3) << "the first language that reads Russian";
  EXPECT_EQ(Text("hi"), "Привет");
}

TEST_F(LanguageTest, FillsPlaceholdersAndReportsWhatDoesNotFit) {
  StartWith(10);
  // A placeholder is filled wherever it occurs, and numbers and texts may be mixed.
  EXPECT_EQ(languages->GetLanguageByTID("twice", 5, "six"), "5 and 5 of six");
  EXPECT_EQ(Text("lines"), "one\ntwo");
  EXPECT_TRUE(Reports().empty());
  // A placeholder without a value stays in the text, and one report is made.
  EXPECT_EQ(languages->GetLanguageByTID("twice", 5), "5 and 5 of %s2");
  EXPECT_EQ(Reports(), std::vector<std::string>{"LanguageManager.GetLanguageByTID: tid:twice need more args!!!!"});
  // Filling %s1 also hits the start of %s10, so 7 is followed by the 0 that is left.
  EXPECT_EQ(languages->GetLanguageByTID("ten", 7), "7 70") << "a longer number begins like a shorter one";
  EXPECT_EQ(languages->GetLanguageByTID("hi", 1), "Hello");
  EXPECT_EQ(Reports(), std::vector<std::string>{"LanguageManager.GetLanguageByTID:English tid:hi dont have %s1"});
  EXPECT_EQ(Text("none"), "");
  EXPECT_EQ(Reports(), std::vector<std::string>{"GetLanguageByTID:TID:[none] is not invalid."});

  EXPECT_EQ(languages->GetEquipSpecialInfo(5), "raw\\n%s1") << "as it stands";
  // These lookups answer an unknown id with an empty text and no report, unlike GetLanguageByTID.
  EXPECT_EQ(languages->GetEquipSpecialInfo(6), "");
  EXPECT_EQ(languages->GetSkillName(1), "");
  EXPECT_TRUE(Reports().empty());
  // 13 has no numeral here and gives an empty text, so the sum is that of 9 alone.
  EXPECT_EQ(LanguageManager::GetRomanNumber(9) + LanguageManager::GetRomanNumber(13), "IX");
}

TEST_F(LanguageTest, NamesRoomsAndSkills) {
  StartWith(10);
  EXPECT_EQ(languages->GetStageLayer(20), "1-20") << "a chapter's last room belongs to it";
  EXPECT_EQ(languages->GetStageLayer(21), "2-1");
  EXPECT_EQ(languages->GetStageLayer(1000), "6-0") << "beyond the last chapter: its last room";
  EXPECT_EQ(languages->GetSkillName(7), "Sharper");
}

TEST_F(LanguageTest, ArabicLettersAreJoinedAndStayInLogicalOrder) {
  StartWith(1);
  // The letters are replaced by the shapes they take beside their neighbours and the vowel mark is
  // dropped, while their order and the digits stay.
  EXPECT_EQ(Text("hi"), "ﻗﻮﺓ 12");
}

TEST_F(LanguageTest, WithoutATableTheIdsAreShown) {
  // While this second set of tables lives, it is the one that is asked, and it has no rows. The id
  // is then followed by the values, so the text can still be traced.
  TableTool::LocalModelManager none{TableTool::TableFiles::InMemory({{"JsonCfg/jsonFromXlsx", "{\"_BeanList\":[]}"}})};
  StartWith(10);
  EXPECT_EQ(languages->GetLanguageByTID("hi", 5), "hi 5");
}

}  // namespace
